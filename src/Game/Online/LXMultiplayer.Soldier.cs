namespace Lorvex;

/// <summary>What the player's soldier will carry: chosen here before a battle, and the same at the next one.</summary>
public sealed partial class LXMultiplayer
{
    const string PrimaryKey = "lx.primary", PistolKey = "lx.pistol", GearKey = "lx.gear";

    /// <summary>As told to this host last; it doesn't say it back.</summary>
    static LXGear? toldGear;

    static LXWeaponDef[] Rack(int side, bool pistols) => LXWeaponList.Issued(pistols ? LXWeaponList.Pistols : LXWeaponList.Primaries, side);

    /// <summary>The one he chose last, or his side's usual one.</summary>
    static LXWeaponDef Chosen(int side, bool pistol)
    {
        var rack = Rack(side, pistol);
        var usual = pistol ? LXWeaponList.DefaultPistol : LXWeaponList.DefaultPrimary;
        var wanted = Prefs.GetString(pistol ? PistolKey : PrimaryKey, usual);
        return rack.FirstOrDefault(weapon => weapon.Id == wanted) ?? rack.FirstOrDefault(weapon => weapon.Id == usual) ?? rack[0];
    }

    static LXGear ChosenGear => (LXGear)Prefs.GetInt(GearKey) & LXGear.All;

    /// <summary>The host hears of it when it differs from what he knows.</summary>
    static void TellSoldier(LXPlayer me)
    {
        var (primary, pistol, gear) = (Chosen(me.Team, pistol: false).Id, Chosen(me.Team, pistol: true).Id, ChosenGear);
        if ((primary, pistol, gear) == (me.Primary, me.Pistol, toldGear)) return;
        (me.Primary, me.Pistol, toldGear) = (primary, pistol, gear);
        LXNet.Request(LXAsk.Kit, body =>
        {
            body.Write(me.Role);
            body.Write(primary);
            body.Write(pistol);
            body.Write([(byte)me.Jacket, (byte)me.Helmet, (byte)me.Vest, (byte)gear]);
        });
    }

    /// <summary>As he will stand in the battle; his clothes are changed before the armory's mirror.</summary>
    static void DrawSoldier(Rect room, LXPlayer me)
    {
        const float Cards = 132, Button = 60;
        Gui.Label(room with { Height = 30 }, LXLang.T("YOUR SOLDIER"), head);
        LXPreview.Draw(new Rect(room.X, room.Y + 38, room.Width, room.Height - 38 - 2 * Cards - Button - 3 * Gap), me.Team,
            Chosen(me.Team, pistol: false));
        LXTap.Button(new Rect(room.X, room.Bottom - 2 * Cards - Button - 2 * Gap, room.Width, Button), "UNIFORM · HELMET · VEST", plain,
            () => LXArmory.Open(me.Team));
        var half = (room.Width - Gap) / 2;
        var (upper, lower) = (new Rect(room.X, room.Bottom - 2 * Cards - Gap, room.Width, Cards),
            new Rect(room.X, room.Bottom - Cards, half, Cards));
        Pick(upper, me.Team, pistol: false);
        Pick(lower, me.Team, pistol: true);
        DrawGear(lower with { X = lower.Right + Gap });
    }

    /// <summary>Side by side: a weapon, a pistol, and what he may take along.</summary>
    static void DrawKit(Rect room, int side)
    {
        var each = (room.Width - 2 * Gap) / 3;
        Pick(room with { Width = each }, side, pistol: false);
        Pick(room with { X = room.X + each + Gap, Width = each }, side, pistol: true);
        DrawGear(room with { X = room.X + 2 * (each + Gap), Width = each });
    }

    static void DrawGear(Rect room)
    {
        var each = (room.Width - Gap) / 2;
        Take(room with { Width = each }, LXGear.Launcher, "rocket", "RPG-7");
        Take(room with { X = room.X + each + Gap, Width = each }, LXGear.ExtraPack, "backpack", LXLang.T("Backpack"));

        static void Take(Rect at, LXGear thing, string icon, string name) => LXCards.Draw(at, LXIcons.Get(icon), name, "", () =>
        {
            Prefs.SetInt(GearKey, (int)(ChosenGear ^ thing));
            Prefs.Save();
        }, ChosenGear.HasFlag(thing));
    }

    /// <summary>One of those his side issues.</summary>
    static void Pick(Rect at, int side, bool pistol)
    {
        const float Arrow = 44;
        var now = Chosen(side, pistol);
        LXTap.Button(at with { Width = Arrow }, "<", plain, () => Next(-1));
        LXCards.Draw(new Rect(at.X + Arrow, at.Y, at.Width - 2 * Arrow, at.Height), now, pictured: true, "", () => Next(1), chosen: false);
        LXTap.Button(new Rect(at.Right - Arrow, at.Y, Arrow, at.Height), ">", plain, () => Next(1));

        void Next(int step)
        {
            var rack = Rack(side, pistol);
            var next = rack[(Array.IndexOf(rack, now) + step + rack.Length) % rack.Length];
            Prefs.SetString(pistol ? PistolKey : PrimaryKey, next.Id);
            Prefs.Save();
        }
    }
}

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
        LXNet.Request(4, body =>
        {
            body.Write(me.Role);
            body.Write(primary);
            body.Write(pistol);
            body.Write([(byte)me.Jacket, (byte)me.Helmet, (byte)me.Vest, (byte)gear]);
        });
    }

    /// <summary>Three things side by side: a weapon, a pistol, a launcher or none.</summary>
    static void DrawKit(Rect room, int side)
    {
        var each = (room.Width - 2 * Gap) / 2.5f;
        Pick(room with { Width = each }, pistol: false);
        Pick(room with { X = room.X + each + Gap, Width = each }, pistol: true);
        var tube = room with { X = room.X + 2 * (each + Gap), Width = each / 2 };
        LXCards.Draw(tube, LXIcons.Get("rocket"), "RPG-7", "", () =>
        {
            Prefs.SetInt(GearKey, (int)(ChosenGear ^ LXGear.Launcher));
            Prefs.Save();
        }, ChosenGear.HasFlag(LXGear.Launcher));

        void Pick(Rect at, bool pistol)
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
}

using System.Text;

namespace Lorvex;

/// <summary>The player's own mods: what he has bought and put on, and his lamp. He tells the host when they change.</summary>
[Order(LXOrder.Attachments)]
public sealed partial class LXMods
{
    /// <summary>In this order they have always been written; what is new comes first.</summary>
    const string Written = "srotlhqagbikpc";

    static readonly LXAttachment[] inOrder = [.. LXAttachment.All.OrderBy(static one => Written.IndexOf(one.Letter))];

    public static bool LightOn { get; private set; }

    LXBrain? toldFor;
    double nextTelling;

    /// <summary>What the host knows of this machine's player.</summary>
    sealed class Telling
    {
        public string Told = "";
    }

    static Telling Mine => LXNet.Session.Own<Telling>();

    // ---- what he has ----

    public static bool Owned(string weapon, char letter) => LXAttachment.Get(letter) is { } one && LXCatalog.Bought(one.ItemFor(weapon));

    public static bool Has(string weapon, char letter) => Owned(weapon, letter) && Prefs.GetInt(Switch(weapon, letter)) == 0;

    /// <summary>All that he has put on a weapon, a letter each.</summary>
    public static string Mounted(string weapon) =>
        string.Concat(inOrder.Select(static one => one.Letter).Where(letter => Has(weapon, letter)));

    static string Switch(string weapon, char letter) => $"lx.modoff.{weapon}.{letter}";

    /// <summary>What would be in its way comes off.</summary>
    public static void SetOn(string weapon, char letter, bool on)
    {
        Prefs.SetInt(Switch(weapon, letter), on ? 0 : 1);
        if (on)
            foreach (var other in LXAttachment.All)
                if (other.Letter != letter && other.On == LXAttachment.Get(letter)?.On && Owned(weapon, other.Letter))
                    Prefs.SetInt(Switch(weapon, other.Letter), 1);
        Prefs.Save();
    }

    /// <summary>Where tape can be on a rifle: a choice is its place in this row.</summary>
    public static readonly string[] GunTapeNames = ["NONE", "HANDGUARD", "MAGAZINE", "HANDGUARD + MAG"];

    /// <summary>The player's choice, for all his rifles.</summary>
    public static int GunTape
    {
        get => Math.Clamp(Prefs.GetInt("lx.tape.gun", 1), 0, GunTapeNames.Length - 1);
        set
        {
            Prefs.SetInt("lx.tape.gun", Math.Clamp(value, 0, GunTapeNames.Length - 1));
            Prefs.Save();
        }
    }

    /// <summary>What <see cref="Dress"/> shows of his weapon: all that he has put on it, and his tape.</summary>
    public static string Adorned(string weapon) => Mounted(weapon) + TapeLetters($"{GunTape}");

    /// <summary>Night-vision goggles are before his eyes.</summary>
    const string Goggles = "nv:1";

    public static string LocalMods()
    {
        var tokens = new List<string>();
        if (LXOverrides.Now.TestMods is not "" and var held) tokens.Add(held);
        foreach (var weapon in LXWeaponList.All)
            foreach (var letter in Mounted(weapon.Id))
                tokens.Add($"{weapon.Id}:{letter}");
        if (LXLocker.EquippedGear("g:pack")) tokens.Add("pack:1");
        if (LightOn && LXBattle.Instance?.OnFoot.Soldier?.Body.Rifle is { } lit
            && Has(lit.Def.Id, LXAttachment.Lamp)) tokens.Add(lit.Def.Id + ":L");
        if (LXNvg.Lowered) tokens.Add(Goggles);
        tokens.Add($"tp:{LXSkin.TapeMask}:{LXSkin.HelmStyle}");
        for (var side = 0; side < 2; side++)
            if (LXLook.Code(side) is not "" and var look)
                tokens.Add($"lk{side}:{look}");
        tokens.Add($"gt:{GunTape}");
        return string.Join(',', tokens);
    }

    protected override void Frame()
    {
        Speak();
        if (LXNet.IsHost) Relay();
        if (!Engine.Headless) DressAll();
    }

    void Speak()
    {
        var player = LXBattle.Instance?.OnFoot.Soldier;
        if (!player)
        {
            toldFor = null;
            return;
        }
        if (player.Alive && !LXPiloting.Busy && LXActions.Light.Pressed) SwitchLamp(player.Body.Rifle);
        if (player == toldFor && Time.Unscaled < nextTelling) return;

        const double Pause = 0.5;
        var mine = LocalMods();
        SetMods(player, mine);
        if (player != toldFor || mine != Mine.Told) LXNet.Request(LXAsk.Mods, body => body.Write(mine));
        toldFor = player;
        Mine.Told = mine;
        nextTelling = Time.Unscaled + Pause;
    }

    void SwitchLamp(LXGun? weapon)
    {
        if (!weapon) return;
        if (!Has(weapon.Def.Id, LXAttachment.Lamp))
        {
            LXNotice.Show("No flashlight on this weapon - buy one in the Armory (MODS)");
            return;
        }
        LightOn = !LightOn;
        nextTelling = 0;
    }

    // ---- over the network ----

    const int LongestMods = 4096;

    [LXRequest(LXAsk.Mods)]
    static void Hear(LXPlayer player, LXNet.PacketReader body)
    {
        var mods = body.Text(LongestMods);
        // no game writes them so, and other alphabets take three times the room on everybody's line
        if (!Ascii.IsValid(mods)) throw new InvalidDataException("mods in another alphabet");
        player.Silenced = mods;
        SetMods(player.Soldier, player.Silenced);
        Tell(player);
    }

    double nextRelay;

    /// <summary>A player's next soldier has the same on his weapons, and who joins late hears of it.</summary>
    void Relay()
    {
        const double Every = 3;
        var tells = Time.Unscaled >= nextRelay;
        if (tells) nextRelay = Time.Unscaled + Every;
        foreach (var player in LXNet.Players)
        {
            if (player.Soldier is not { Alive: true }) continue;
            SetMods(player.Soldier, player.Silenced);
            if (tells) Tell(player);
        }
    }

    /// <summary>The host tells everybody what is on a player's weapons.</summary>
    public static void Tell(LXPlayer player)
    {
        if (LXCopies.Soldiers.Numbers.Of(player.Soldier) is > 0 and var id)
            LXNet.Broadcast(LXTell.Mods, body =>
            {
                body.Write(id);
                body.Write(player.Silenced);
            }, repeated: true);
    }

    [LXMessage(LXTell.Mods, OfSoldier = true)]
    static void HearMods(LXNet.PacketReader body)
    {
        var soldier = LXCopies.Soldiers.Numbers.Find(body.ReadUInt16());
        var mods = body.Text(LongestMods);
        // of his own the player knows best: what the host didn't hear he tells again
        if (soldier && soldier == LXNet.MySoldier) Mine.Told = mods;
        else SetMods(soldier, mods);
    }
}

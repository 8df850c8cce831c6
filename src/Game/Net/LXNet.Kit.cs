using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>What soldiers carry and wear: changed at a supply crate or taken from the dead, and told to everybody.</summary>
public static partial class LXNet
{
    /// <summary>Metres from the crate at which the host still believes it.</summary>
    const float CrateReach = 6;

    /// <summary>What an extra pack holds goes into a soldier's pouches once.</summary>
    static readonly ConditionalWeakTable<LXBrain, object> packed = [];

    // ---- another kit at the crate ----

    /// <summary>Other weapons for the player of this machine, from now on.</summary>
    public static void AskReequip(string primary, string pistol, LXGear gear)
    {
        if (Me is not { } me) return;
        // what isn't chosen at the crate stays on him
        gear |= me.Gear & (LXGear.NightVision | LXGear.Parachute);
        Request(LXAsk.NewKit, body =>
        {
            body.Write(primary);
            body.Write(pistol);
            body.Write((byte)me.Jacket);
            body.Write((byte)me.Helmet);
            body.Write((byte)me.Vest);
            body.Write((byte)gear);
        });
        (me.Primary, me.Pistol, me.Gear) = (primary, pistol, gear);
    }

    [LXRequest(LXAsk.NewKit, LXHeard.Alive)]
    internal static void ServeKit(LXPlayer player, PacketReader body)
    {
        var (primary, pistol) = (body.Text(), body.Text());
        var (jacket, helmet, vest) = (body.ReadByte(), body.ReadByte(), body.ReadByte());
        var gear = (LXGear)body.ReadByte() & LXGear.All;
        var soldier = player.Soldier!;
        if (!LXBaseCrate.Near(soldier.Team, soldier.Here, CrateReach) || !LXWeaponList.Primaries.Contains(LXWeaponList.Get(primary))
            || LXWeaponList.Get(pistol) is not { Pistol: true }) return;
        (player.Primary, player.Pistol, player.Gear) = (primary, pistol, gear);
        (player.Jacket, player.Helmet, player.Vest) = (jacket, helmet, vest);
        Reequip(soldier, player);
        TellKitOf(player);
    }

    static void Reequip(LXBrain soldier, LXPlayer player) =>
        Reequip(soldier, player.Primary, player.Pistol, player.Gear,
            new(player.Team, player.Squad, player.Jacket, player.Helmet, player.Vest));

    internal static void Reequip(LXBrain soldier, string primary, string pistol, LXGear gear, LXOutfit outfit)
    {
        soldier.Equip(primary, pistol, Math.Max(soldier.GrenadesIssued, UsualGrenades));
        LXFactions.Apply(soldier, outfit.Side, outfit.Squad, outfit.Jacket, outfit.Helmet, outfit.Vest);
        Equip(soldier, gear);
    }

    /// <summary>What he carries besides weapons and clothes.</summary>
    internal static void Equip(LXBrain soldier, LXGear gear)
    {
        if (gear.HasFlag(LXGear.Launcher)) soldier.EquipLauncher(1 + LXBaseCrate.Rockets);
        else if (soldier.Duty != LXBrain.Role.Grenadier) soldier.GiveLauncherBack();
        LXSkin.SetPack(soldier, gear.HasFlag(LXGear.ExtraPack));
        if (!gear.HasFlag(LXGear.ExtraPack) || !packed.TryAdd(soldier, soldier)) return;
        soldier.Grenades += 2;
        soldier.Bandages += 2;
        soldier.Tourniquets++;
        soldier.Injectors++;
    }

    /// <summary>Everybody sees it on his soldier.</summary>
    static void TellKitOf(LXPlayer player)
    {
        if (HostIdOf(player.Soldier) is not (> 0 and var id)) return;
        var gear = player.Soldier!.Launcher ? player.Gear | LXGear.Launcher : player.Gear & ~LXGear.Launcher;
        Broadcast(LXTell.Kit, body =>
        {
            body.Write(id);
            body.Write(player.Primary);
            body.Write(player.Pistol);
            body.Write([(byte)player.Team, (byte)player.Squad, (byte)player.Jacket, (byte)player.Helmet, (byte)player.Vest, (byte)gear]);
        });
    }

    [LXMessage(LXTell.Kit)]
    static void HearKit(PacketReader body)
    {
        var (id, primary, pistol) = (body.ReadUInt16(), body.Text(), body.Text());
        var outfit = new LXOutfit(body.ReadByte(), body.ReadByte(), body.ReadByte(), body.ReadByte(), body.ReadByte());
        var gear = (LXGear)body.ReadByte() & LXGear.All;
        if (ClientBrain(id) is { } soldier && soldier) Reequip(soldier, primary, pistol, gear, outfit with { Side = soldier.Team });
    }

    // ---- from the dead ----

    /// <summary>The player of this machine takes something of what a dead soldier has.</summary>
    public static void AskLootOf(LXBrain dead, string what)
    {
        var id = IsHost ? HostIdOf(dead) : PuppetIdOf(dead);
        if (id == 0) return;
        Request(LXAsk.Loot, body =>
        {
            body.Write(id);
            body.Write(what);
        });
    }

    [LXRequest(LXAsk.Loot, LXHeard.Alive)]
    static void ServeLoot(LXPlayer player, PacketReader body)
    {
        if (HostBrain(body.ReadUInt16()) is not { } dead || !dead || !LXInv.Loot(player.Soldier!, dead, body.Text())) return;
        var soldier = player.Soldier!;
        (player.Primary, player.Pistol) = (soldier.Primary?.Def.Id ?? player.Primary, soldier.Sidearm?.Def.Id ?? player.Pistol);
        TellKitOf(player);
    }
}

namespace Lorvex;

/// <summary>A guest's soldier is simulated by the host: once a second he tells him what is left in his pouches.</summary>
public sealed partial class LXInv
{
    const double TellSeconds = 1;

    /// <summary>After his own shot a guest counts for himself for so long: what the host says then is older.</summary>
    const double OwnCountSeconds = 0.6;

    const int Most = 30000;

    /// <summary>In place of its rounds.</summary>
    const int NoWeapon = -2;

    [Flags]
    enum Carried : byte { Launcher = 1, DroneKit = 2, Jammer = 4 }

    /// <summary>So many are always told.</summary>
    const int FirstCounts = 8;

    double nextTold;

    protected override void Frame()
    {
        if (!LXNet.IsHost || !LXNet.InBattle || Time.Unscaled < nextTold) return;
        nextTold = Time.Unscaled + TellSeconds;
        foreach (var player in LXNet.Players)
            if (player is { Conn: not null, Soldier: { Alive: true } soldier } && soldier)
                LXNet.ToOwner(soldier, LXTell.Inventory, body => Write(body, soldier));
    }

    internal static void Write(BinaryWriter body, LXBrain soldier)
    {
        body.Write(soldier.Primary ? soldier.Primary!.Def.Id : "");
        body.Write(soldier.Sidearm ? soldier.Sidearm!.Def.Id : "");
        body.Write((byte)((soldier.Launcher ? Carried.Launcher : 0) | (LXDrones.HasKit(soldier) ? Carried.DroneKit : 0)
            | (LXJammers.HasJammer(soldier) ? Carried.Jammer : 0)));
        ReadOnlySpan<int> counts =
        [
            soldier.Rockets, soldier.Grenades, soldier.Bandages, soldier.Tourniquets, soldier.Injectors, soldier.Drones,
            soldier.Ammo, soldier.Magazine,
            soldier.Seals, soldier.Splints, soldier.FluidBags, soldier.Needles, soldier.SpareRounds < 0
                ? soldier.SpareFull : soldier.SpareRounds,
            soldier.Primary ? soldier.Primary!.Loaded : NoWeapon, soldier.Sidearm ? soldier.Sidearm!.Loaded : NoWeapon, soldier.Smokes,
        ];
        for (var i = 0; i < counts.Length; i++) Write(body, counts[i], least: i is 13 or 14 ? NoWeapon : i == 15 ? 0 : -1);
        WritePouches(body, NearCorpse(soldier));
    }

    static void Write(BinaryWriter body, int count, int least = 0) => body.Write((short)Math.Clamp(count, least, Most));

    /// <summary>What the dead man at his feet has left: others may have searched him before.</summary>
    static void WritePouches(BinaryWriter body, LXBrain? dead)
    {
        body.Write(LXCopies.Soldiers.Numbers.Of(dead));
        if (dead == null) return;
        foreach (var count in (ReadOnlySpan<int>)[dead.Grenades, dead.Bandages, dead.Tourniquets, dead.Injectors,
            dead.Drones, dead.Rockets]) Write(body, count);
    }

    static void ReadPouches(LXNet.PacketReader body)
    {
        if (!body.More || body.ReadUInt16() is not (> 0 and var id)) return;
        Span<int> counts = stackalloc int[6];
        foreach (ref var count in counts) count = body.ReadInt16();
        if (LXCopies.Soldiers.Numbers.Find(id) is not { } dead || !dead) return;
        dead.Grenades = counts[0];
        dead.Bandages = counts[1];
        dead.Tourniquets = counts[2];
        dead.Injectors = counts[3];
        dead.Drones = counts[4];
        dead.Rockets = counts[5];
    }

    [LXMessage(LXTell.Inventory, OfSoldier = true)]
    static void Hear(LXNet.PacketReader body)
    {
        if (LXNet.MySoldier is { } me && me) Read(body, me);
    }

    /// <summary>All of it is read before anything changes.</summary>
    internal static void Read(LXNet.PacketReader body, LXBrain me)
    {
        var (primary, sidearm, _) = (body.Text(), body.Text(), body.ReadByte());
        Span<int> counts = stackalloc int[16];
        // what isn't told stays as it is
        counts.Fill(-1);
        counts[13] = counts[14] = NoWeapon;
        for (var i = 0; i < counts.Length && (i < FirstCounts || body.More); i++) counts[i] = body.ReadInt16();
        ReadPouches(body);

        me.Rockets = counts[0];
        me.Grenades = counts[1];
        me.Bandages = counts[2];
        me.Tourniquets = counts[3];
        me.Injectors = counts[4];
        me.Drones = counts[5];
        if (counts[8] >= 0)
        {
            me.Seals = counts[8];
            me.Splints = counts[9];
            me.FluidBags = counts[10];
            me.Needles = counts[11];
        }
        if (counts[12] >= 0) me.SpareRounds = counts[12];
        me.Smokes = Math.Max(counts[15], 0);
        SyncRounds(me, me.Primary, primary, counts[13]);
        SyncRounds(me, me.Sidearm, sidearm, counts[14]);
        // the tube's own rocket is told as what he holds
        if (me.OnLauncher && counts[7] == me.Launcher!.Def.Magazine) SyncRounds(me, me.Launcher, me.Launcher.Def.Id, counts[6]);
    }

    /// <param name="rounds">-1: nobody has counted them yet, so the magazine is full.</param>
    static void SyncRounds(LXBrain me, LXGun? weapon, string id, int rounds)
    {
        if (!weapon || weapon!.Def.Id != id || rounds <= NoWeapon || weapon.ReloadProgress > 0 || me.Body.Rifle == weapon
            && Time.Now - me.LastShotTime <= OwnCountSeconds) return;
        weapon.Rounds = Math.Min(rounds, weapon.Def.Magazine);
    }
}

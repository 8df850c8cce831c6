namespace Lorvex;

/// <summary>A client's battle: the host's soldiers are puppets here, and the player looks through the eyes of his own.</summary>
public static partial class LXNet
{
    /// <summary>
    /// Seconds that soldiers are shown behind the host, at least and at most; it grows with a bad link faster than it shrinks.
    /// </summary>
    const float ShortestDelay = 0.12f, LongestDelay = 0.3f, DelayRise = 0.06f, DelayFall = 0.015f;

    /// <summary>On a perfect link, and what each percent of lost snapshots adds.</summary>
    const float PlainDelay = 0.11f, DelayPerLoss = 0.003f;

    /// <summary>Seconds; a clock that differs more was set anew.</summary>
    const float ClockJump = 0.6f;

    static readonly Dictionary<ushort, Puppet> puppets = [];
    static readonly Queue<byte[]> pendingSpawns = [];
    static ushort mySoldierId;

    /// <summary>The host's clock minus this one's, and how late snapshots come.</summary>
    static double clockOffset = double.NaN;

    static float lateness;

    /// <summary>How far behind the host soldiers are shown, in seconds.</summary>
    public static float SoldierDelay { get; private set; } = ShortestDelay;

    public static ushort PuppetIdOf(LXBrain? soldier)
    {
        foreach (var (id, puppet) in puppets)
            if (puppet.Brain == soldier)
                return id;
        return 0;
    }

    public static LXBrain? ClientBrain(ushort id) => puppets.GetValueOrDefault(id)?.Brain;

    // ---- who is there ----

    internal static void WriteSpawn(BinaryWriter body, ushort id, LXBrain soldier)
    {
        var player = PlayerOf(soldier);
        body.Write(id);
        body.Write((byte)Math.Clamp(soldier.Team, 0, 1));
        body.Write((byte)soldier.Duty);
        body.Write(soldier.Primary ? soldier.Primary.Def.Id : "akm");
        body.Write(soldier.Sidearm ? soldier.Sidearm.Def.Id : "");
        body.Write(soldier.Name);
        body.Write(player?.Id ?? -1);
        body.Vec(soldier.Here);
        body.Write((byte)(player?.Squad ?? LXSkin.OutfitOf(soldier).Squad));
        body.Write([(byte)(player?.Jacket ?? 0), (byte)(player?.Helmet ?? 0), (byte)(player?.Vest ?? 0), (byte)(player?.Gear ?? 0)]);
    }

    /// <summary>He may come while the map is still being built.</summary>
    [LXMessage(LXTell.Soldier)]
    static void HearSpawn(PacketReader body) => pendingSpawns.Enqueue(body.Rest());

    [LXMessage(LXTell.SoldierGone)]
    static void HearGone(PacketReader body)
    {
        if (puppets.Remove(body.ReadUInt16(), out var puppet)) Despawn(puppet.Brain);
    }

    internal static void CreatePuppet(LXBattle battle, PacketReader body)
    {
        var (id, side, role) = (body.ReadUInt16(), body.ReadByte(), (LXBrain.Role)body.ReadByte());
        var (primary, pistol, name) = (body.Text(), body.Text(), body.Text());
        var (owner, at) = (body.ReadInt32(), body.Vec());
        if (puppets.ContainsKey(id) || SpawnBeyondLimit(battle, Math.Min((int)side, 1), at, role) is not { } soldier) return;
        soldier.Node.Name = name;
        var outfit = new LXOutfit(soldier.Team, body.ReadByte(), body.ReadByte(), body.ReadByte(), body.ReadByte());
        Reequip(soldier, primary, pistol, (LXGear)body.ReadByte() & LXGear.All, outfit);
        Lead(id, soldier, owner);
        if (owner != MyId) return;
        if (id != mySoldierId) ForgetOwnShots();
        mySoldierId = id;
    }

    /// <summary>From now on the host's word moves him.</summary>
    internal static void Lead(ushort id, LXBrain soldier, int owner) => puppets[id] = new Puppet(soldier, owner);

    /// <summary>Of all soldiers near him, the player has heard so many.</summary>
    public static int StepsHeard => puppets.Values.Sum(static puppet => puppet.Steps);

    // ---- each frame ----

    static void ClientBattle(LXBattle battle)
    {
        if (battleStartedAt < 0) return;
        while (pendingSpawns.TryDequeue(out var spawn))
        {
            using var reader = Borrow(spawn);
            CreatePuppet(battle, reader.It);
        }
        RepeatDigs();
        UpdateDelay();
        ShowPuppets();
        if (MySoldier is { Alive: true } mine && battle.Possessed != mine
            && LXGameState.Current == LXGameState.State.Playing) battle.Possess(mine);
    }

    /// <summary>On the host's clock, the moment that soldiers are shown at.</summary>
    internal static float ShownMoment => (float)(Time.Now + clockOffset - SoldierDelay);

    internal static void ShowPuppets()
    {
        foreach (var (id, puppet) in puppets) puppet.Show(ShownMoment, id == mySoldierId);
    }

    static void UpdateDelay()
    {
        var wanted = Math.Clamp(PlainDelay + Math.Clamp(lateness, 0, 0.2f) + Math.Clamp(LossPct, 0, 25) * DelayPerLoss, ShortestDelay,
            LongestDelay);
        SoldierDelay = Smooth.Toward(SoldierDelay, wanted,
            MathF.Min(Time.UnscaledDelta, 0.1f) * (wanted > SoldierDelay ? DelayRise : DelayFall));
    }

    // ---- snapshots ----

    internal static void HearSnapshot(ReadOnlySpan<byte> snapshot)
    {
        if (!InBattle || snapshot.Length < SnapshotHead || snapshot[0] != (byte)Datagram.Soldiers) return;
        using var reader = Borrow(snapshot[1..]);
        var body = reader.It;
        quality.TakeSnapshot(body.ReadUInt32());
        var at = body.ReadSingle();
        FollowClock(at);
        for (var left = body.ReadByte(); left > 0; left--) ReadBlock(body, at);
    }

    /// <summary>The snapshots that come soonest tell the time best.</summary>
    static void FollowClock(float at)
    {
        var offset = at - Time.Now;
        if (!(Math.Abs(offset - clockOffset) < ClockJump)) clockOffset = offset;
        else clockOffset += (offset - clockOffset) * (offset > clockOffset ? 0.06 : 0.02);
        var late = (float)(Time.Now + clockOffset - at);
        lateness += (late - lateness) * (late > lateness ? 0.25f : 0.02f);
    }

    static void ReadBlock(PacketReader body, float at)
    {
        var (id, shown) = (body.ReadUInt16(), (Shown)body.ReadByte());
        // riders need a vehicle to sit in: there is none yet
        if ((shown & Shown.Seated) != 0) body.ReadUInt16();
        var (root, count) = (body.Vec(), body.ReadByte());
        var puppet = puppets.GetValueOrDefault(id);
        var sample = puppet != null && puppet.Brain ? puppet.Begin(at) : null;
        for (var i = 0; i < count; i++) ReadPose(body, root, sample, i < sample?.Places.Length - 1 ? i : -1);
        if ((shown & Shown.Weapon) != 0) ReadPose(body, root, sample, sample != null ? sample.Places.Length - 1 : -1);
        if (sample != null) puppet!.Add(sample);

        var (shots, progress, duration) = (shown & Shown.WeaponState) != 0
            ? (body.ReadByte(), body.ReadByte() / 255f, body.ReadByte() / ReloadTicks) : default;
        var hands = (shown & Shown.Hands) != 0 ? (HandBits)body.ReadByte() : default;
        if (sample == null) return;
        // first which weapon it is, then what it does
        if ((shown & Shown.Hands) != 0) ShowHands(puppet!, hands);
        if ((shown & Shown.WeaponState) != 0) ShowWeapon(puppet!, shots, progress, duration, id == mySoldierId);
        if ((shown & Shown.Alive) == 0) puppet!.Die();
    }

    static void ReadPose(PacketReader body, Vector3 root, Sample? sample, int slot)
    {
        var (place, turn) = (root + ReadMillimetres(body), UnpackQuat(body.ReadUInt32()));
        if (slot >= 0) (sample!.Places[slot], sample.Turns[slot]) = (place, turn);
    }

    /// <summary>
    /// Shots shake his weapon, and he changes magazines when he does on the host. His own player has seen his shots already.
    /// </summary>
    static void ShowWeapon(Puppet puppet, byte shots, float progress, float duration, bool own)
    {
        if (puppet.Brain.Body.Rifle is not { } weapon || !weapon) return;
        const int mostAtOnce = 3;
        if (puppet.Shots >= 0 && !own)
            for (var left = Math.Min((shots - puppet.Shots) & 255, mostAtOnce); left > 0; left--)
                weapon.Fired(1);
        puppet.Shots = shots;
        if (own && Time.Now - weapon.LastShotAt > EchoSeconds) weapon.Recount(shots);

        // a snapshot that was under way when he had finished doesn't start it anew
        var justDone = progress > 0.35f && Time.Now > puppet.ReloadEnd - 0.1 && Time.Now < puppet.ReloadEnd + 0.9;
        if (progress <= 0.01f || duration <= 0.1f || weapon.ReloadProgress > 0 || justDone) return;
        weapon.BeginReload(duration);
        weapon.ReloadStartTime = Time.Now - progress * duration;
        puppet.ReloadEnd = weapon.ReloadStartTime + duration;
        puppet.Reloading = weapon;
    }

    static void ShowHands(Puppet puppet, HandBits hands)
    {
        var (soldier, body) = (puppet.Brain, puppet.Brain.Body);
        LXWeaponPose.SetMode(soldier, (int)hands >> 3 & 3);
        if ((hands & HandBits.HasLauncher) == 0) soldier.PartWithLauncher();
        else if (!soldier.Launcher) soldier.EquipLauncher(3);
        (puppet.Throwing, puppet.HandsFree) = ((hands & HandBits.Throwing) != 0, (hands & HandBits.HandsFree) != 0);
        var wanted = (hands & HandBits.Sidearm) != 0 ? soldier.Sidearm : (hands & HandBits.Launcher) != 0 ? soldier.Launcher
            : soldier.Primary;
        if (!wanted) wanted = soldier.Primary;
        if (puppet.HandsFree || puppet.Throwing || LXEmote.Holstering(soldier)) wanted = null;
        foreach (var weapon in (ReadOnlySpan<LXGun?>)[soldier.Primary, soldier.Sidearm, soldier.Launcher])
            if (weapon && weapon != wanted)
                weapon.Stow();
        if (!wanted) return;
        if (wanted != body.Rifle) puppet.Shots = -1;
        wanted.Unstow();
        body.Rifle = wanted;
    }
}

namespace Lorvex;

/// <summary>Near each side's base stands a tent where one gets a vehicle. The host says whether there is one to be had.</summary>
public sealed class LXCarTent : Component
{
    // Metres: from the base toward the middle of the map, from the tent to where vehicles appear, and the places beside that.
    const float FromBase = 32;
    const float Ahead = 9;

    static readonly float[] asides = [0, 6, -6, 12, -12];

    // Metres around the tent in which its use key works, one may go on choosing, and up to which what was chosen there is given.
    public const float Reach = 7;
    public const float PanelReach = 10;
    const float GivenWithin = 9;

    // So near its place a vehicle is in the way; the place itself is flat and free for any of them.
    const float InTheWay = 5;
    const float InTheWayOfBots = 6;
    const float Uneven = 0.8f;
    const float Level = 0.94f;

    // Kilograms from which a vehicle appears higher, and how many metres.
    const float Heavy = 8000;
    const float HeavyUp = 0.4f;

    const string InTheWayText = "Move the vehicle out of the way first";

    static readonly Vector3 room = new(3.2f, 2, 6);

    sealed class Memory
    {
        public readonly LXCarTent?[] Tents = new LXCarTent?[2];
    }

    static Memory Now => Scenes.Own<Memory>();

    static readonly Color[] boards = [new(0.2f, 0.45f, 0.95f), new(0.85f, 0.2f, 0.18f)];

    static readonly Color band = new(0.09f, 0.09f, 0.08f), post = new(0.25f, 0.2f, 0.14f);

    public int Team { get; private set; }

    /// <summary>In the log.</summary>
    string Side => Team == 0 ? "UA" : "RU";

    public Vector3 Spot { get; private set; }
    public Quaternion Turned { get; private set; }

    public static LXCarTent? Of(int side) => side is 0 or 1 && Now.Tents[side] is { } tent && tent ? tent : null;

    public static LXCarTent? Near(Vector3 at, float reach)
    {
        foreach (var tent in Now.Tents)
            if (tent && (tent!.Node.Position - at).Flat.Length() < reach)
                return tent;
        return null;
    }

    // ---- where it stands ----

    /// <summary>Each side's, when its field is there.</summary>
    internal static void Pitch()
    {
        for (var side = 0; side < 2; side++)
            if (Of(side) == null && LXSafeZone.BaseOf(side, out var home)) Build(side, home - home.Flat.Normalised * FromBase, -home.Flat);
    }

    internal static LXCarTent Build(int side, Vector3 at, Vector3 way)
    {
        var node = new Node(side == 0 ? "LX car tent UA" : "LX car tent RU");
        node.SetPose(at with { Y = LXTrenchField.Now.HeightAt(at) }, Rotations.Look(way));
        var tent = Now.Tents[side] = node.Add(new LXCarTent { Team = side, Turned = node.Rotation });
        tent.FindSpot();
        node.Add(new NavBlock { Center = new(0, 0.55f, 0), Size = new(2.6f, 1.2f, 1.7f) });
        LXAmmoCrates.Box(node, "crate", new(2.2f, 1.1f, 1.3f), default);
        if (!Engine.Headless) tent.Sign();
        return tent;
    }

    protected override void Destroyed()
    {
        if (Now.Tents[Team] == this) Now.Tents[Team] = null;
    }

    void FindSpot()
    {
        Spot = Node.PointToWorld(new(0, 0.6f, Ahead));
        foreach (var aside in asides)
        {
            var above = Node.PointToWorld(new(aside, 40, Ahead));
            if (!Physics.Ray(above, -Vector3.UnitY, 80, out var ground) || MathF.Abs(ground.Point.Y - Node.Position.Y) > Uneven
                || ground.Normal.Y < Level
                || Physics.AnyInBox(ground.Point + new Vector3(0, 1.4f, 0), room, Turned, LXLayers.Ground)) continue;
            Spot = ground.Point + new Vector3(0, 0.6f, 0);
            return;
        }
    }

    void Sign()
    {
        foreach (var x in (ReadOnlySpan<float>)[-0.75f, 0.75f])
            LXAmmoCrates.Bar(Node, new(x, 0.55f, 0), new(0.08f, 1.12f, 1.32f), band);
        LXAmmoCrates.Bar(Node, new(0, 1.12f, 0), new(2.24f, 0.06f, 1.34f), band);
        // up to the board: before it the post would hide a letter
        LXAmmoCrates.Bar(Node, new(1.35f, 0.89f, 0), new(0.08f, 1.78f, 0.08f), post);
        LXAmmoCrates.Bar(Node, new(1.35f, 2.05f, 0), new(0.05f, 0.55f, 1.1f), boards[Team]);
        foreach (var side in (int[])[-1, 1])
        {
            var words = new Node("label", Node);
            words.SetLocalPose(new(1.35f + 0.04f * side, 2.05f, 0), Rotations.Euler(0, -90 * side, 0));
            words.Add(new TextRenderer
            {
                Text = "VEHICLE",
                Font = LXUiSkin.FontBold,
                Bold = true,
                Size = 0.24f,
                Color = Color.White,
                Shadows = ShadowMode.Off,
            });
        }
    }

    // ---- getting one ----

    /// <summary>The use key beside it: into what stands ready, or to the choice. False: there is nothing for him here.</summary>
    public static bool TryTake(LXBrain soldier)
    {
        if (Near(soldier.Here, Reach) is not { } tent || tent.Team != soldier.Team) return false;
        var ready = tent.Standing();
        if (ready && ready!.Takes(soldier)) return ready.GetIn(soldier);
        if (ready is { Riders: > 0 })
        {
            soldier.Notice(InTheWayText);
            return true;
        }
        if (!soldier.PlayerControlled) return LXVehKind.ForTeam(tent.Team) is [var first, ..] && TakeKind(soldier, first);
        if (LXNet.PlayerOf(soldier) is { Conn: { } conn })
            LXNet.Send(conn, LXTell.ChooseVehicle, static body => body.Write(LXNet.Session.AmongFriends));
        else LXVehPanel.Show(LXNet.Session.AmongFriends);
        return true;
    }

    [LXMessage(LXTell.ChooseVehicle)]
    static void Choose(LXNet.PacketReader body) => LXVehPanel.Show(amongFriends: body.More && body.ReadBoolean());

    [LXRequest(LXAsk.Vehicle, LXHeard.Alive)]
    static void Asked(LXPlayer player, LXNet.PacketReader body) => TakeKind(player.Soldier!, LXVehKind.Get(body.Text()));

    LXCar? Standing(float near = InTheWay) =>
        LXCar.Cars.Find(car => car && !car.Puppet && !car.Wrecked && Vector3.Distance(car.Node.Position, Spot) < near);

    Vector3 SpotFor(LXVehKind kind) => Spot + new Vector3(0, kind.Mass > Heavy ? HeavyUp : 0, 0);

    /// <summary>First all is looked at, then room is made, then he gets it: who is refused loses nothing.</summary>
    internal static bool TakeKind(LXBrain soldier, LXVehKind kind)
    {
        if (Near(soldier.Here, GivenWithin) is not { } tent || tent.Team != soldier.Team || LXCar.CarOf(soldier) || LXHealth.IsDown(soldier)
            || (tent.Team == 0 ? kind.ModelUA : kind.ModelRU) == null) return false;
        if (!LXVehKind.MapAllowed(kind)) return Refuse("This vehicle is not available on this map");
        if (kind.Heli && !LXVehKind.HeliAllowed(tent.Team)) return false;
        var at = tent.SpotFor(kind);
        var turned = tent.Turned;
        var inWay = tent.Standing();
        var onPad = false;
        if (kind.Heli && LXTrenchField.Now.FreePad(out var pad, out var padTurn))
        {
            at = pad + new Vector3(0, 0.4f, 0);
            turned = padTurn;
            inWay = null;
            onPad = true;
        }
        else if (kind.Heli && LXTrenchField.Now.Active) return Refuse("All helipads are busy");
        if (inWay is { Riders: > 0 }) return Refuse(InTheWayText);
        var leaves = inWay ? 1 : 0;
        if (LXMotorPool.CountAll() - leaves >= LXMotorPool.MaxTotal
            || LXMotorPool.CountTeam(tent.Team) - (inWay?.Team == tent.Team ? 1 : 0) >= LXMotorPool.MaxPerTeam)
            return Refuse($"Too many vehicles in game (max {LXMotorPool.MaxTotal}, {LXMotorPool.MaxPerTeam} per side). "
                + "Empty vehicles disappear after 2 minutes.");

        if (inWay) inWay!.Node.DestroyNow();
        // nobody waits until what has burnt out there is gone
        foreach (var wreck in LXCar.Cars.FindAll(car => car.Wrecked && !car.Puppet && car.Away(at) < InTheWay)) wreck.Node.DestroyNow();
        if (LXCar.Spawn(kind.Id, at, turned, tent.Team) is { } car) car.GetIn(soldier, LXCar.Driver);
        Log.Info(onPad ? $"[LX] hélicoptère sorti sur un hélipad : {kind.Id}" : $"[LX] véhicule sorti : {kind.Id} ({tent.Side})");
        return true;

        bool Refuse(string why)
        {
            soldier.Notice(why);
            return true;
        }
    }

    /// <summary>For bots, in a war against them. They leave some for players.</summary>
    public static LXCar? BotSpawn(int side)
    {
        const int ofASide = 2;
        const int inAll = 6;
        if (!LXNet.Session.Offline || Of(side) is not { } tent || tent.Standing(InTheWayOfBots)
            || LXMotorPool.CountTeam(side) > ofASide || LXMotorPool.CountAll() > inAll) return null;
        var kinds = LXVehKind.ForTeam(side).FindAll(static kind => kind.ForBots);
        if (kinds.Count == 0) return null;
        var kind = kinds[Rand.Range(0, kinds.Count)];
        if (LXCar.Spawn(kind.Id, tent.SpotFor(kind), tent.Turned, side) is not { } car) return null;
        Log.Info($"[LX] véhicule des bots sorti : {kind.Id} ({tent.Side})");
        return car;
    }
}

/*
 * Opens a canopy over a soldier who leaves a helicopter high enough, and closes it when he lands,
 * sits, dies or time runs out. The host decides: leaving a helicopter enters him in Open, and Tidy
 * takes him out again. Both go through Tell, which shows the change here and broadcasts it;
 * elsewhere Heard leads to the same Show. Show makes or removes the canopy and the pack, and a
 * canopy then follows its man's chest by itself in Late.
 */
using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>Who leaves a helicopter high up floats down under a canopy. The host opens and closes it; everybody sees it.</summary>
public sealed class LXChute : Component
{
    /// <summary>Metres over the ground from which a canopy opens.</summary>
    public const float MinHeight = 7;

    // Seconds: it stays open at least and at most so long.
    const double Least = 0.8;
    const double Most = 120;

    // Metres: the canopy's radius and height, and over its man's chest.
    const float Radius = 3.3f;
    const float High = 1.4f;
    const float Above = 3.4f;

    /// <summary>Metres from who hangs on it at which he sees its cords.</summary>
    const float BeforeEyes = 1.4f;

    /// <summary>
    /// How finely the dome is cut: 20 steps of 18 degrees around, 6 of 15 degrees from crown to
    /// rim.
    /// </summary>
    const int Segments = 20;
    const int Rings = 6;
    const int Cords = 8;

    sealed class Memory
    {
        /// <summary>
        /// When each canopy opened. Tidy measures the least and the longest time from it, and
        /// Introduce reads from it who hangs on one.
        /// </summary>
        public readonly Dictionary<LXBrain, double> Open = [];
        public readonly Dictionary<LXBrain, LXChute> Canopies = [];

        // go with their soldiers
        public readonly ConditionalWeakTable<LXBrain, Node> Packs = [];
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>
    /// Built when first needed and then shared by the canopies and packs, so a change to one of
    /// them shows on all.
    /// </summary>
    static Mesh? dome, padded;
    static Material? cloth, canvas, webbing;

    // ---- on the host ----

    internal static void OnHeliExit(LXBrain soldier, Vector3 exit)
    {
        if (!soldier.Alive || Now.Open.ContainsKey(soldier)) return;
        // The ray starts half a metre above the exit, which is taken off again: a hit at 7.2 m
        // means 6.7 m, too low to open. With no ground within 400 m he counts as 100 m up.
        var high = Physics.Ray(exit + 0.5f * Vector3.UnitY, -Vector3.UnitY, 400, out var ground, LXLayers.Ground) ? ground.Distance - 0.5f
            : 100;
        if (high < MinHeight) return;
        Now.Open[soldier] = Time.Now;
        soldier.Body.Steering.Chute = true;
        Log.Info($"[LX] parachute : {soldier.Name} ouvre sa voile à {high:0} m");
        Tell(soldier, true);
    }

    /// <summary>Each step of the host: who stands on the ground, sits in his seat again or is dead has no canopy any more.</summary>
    internal static void Tidy()
    {
        var memory = Now;
        if (memory.Open.Count == 0) return;
        // Walks a copy, as entries are removed on the way.
        foreach (var (soldier, since) in memory.Open.ToArray())
        {
            var lasted = Time.Now - since;
            // Ground under his feet counts only after 0.8 seconds; being dead, seated or gone
            // counts at once. A soldier who no longer exists just loses his entry, as there is
            // nobody left to tell about.
            if (soldier && soldier.Alive && !soldier.Seated && lasted < Most && !(lasted > Least && soldier.Body.IsGrounded)) continue;
            memory.Open.Remove(soldier);
            if (!soldier) continue;
            soldier.Body.Steering.Chute = false;
            Tell(soldier, false);
        }
    }

    static void Tell(LXBrain soldier, bool opens)
    {
        Show(soldier, opens);
        // Without a number above 0 he can't be named to others, so the change stays on this
        // machine.
        if (!LXNet.IsHost || LXCopies.Soldiers.Numbers.Of(soldier) is not (> 0 and var id)) return;
        LXNet.Broadcast(LXTell.Parachute, body => Write(body, id, opens));
    }

    static void Write(BinaryWriter body, ushort soldier, bool opens)
    {
        body.Write(soldier);
        // 1 opens, 2 closes; Heard passes over any other value.
        body.Write((byte)(opens ? 1 : 2));
    }

    /// <summary>To somebody who comes late: nobody floats down on nothing.</summary>
    internal static void Introduce(LXConn newcomer)
    {
        foreach (var soldier in Now.Open.Keys)
            if (LXCopies.Soldiers.Numbers.Of(soldier) is > 0 and var id)
                LXNet.Send(newcomer, LXTell.Parachute, body => Write(body, id, opens: true));
    }

    [LXMessage(LXTell.Parachute, OfSoldier = true)]
    static void Heard(LXNet.PacketReader body)
    {
        var soldier = LXCopies.Soldiers.Numbers.Find(body.ReadUInt16());
        var what = body.ReadByte();
        if (soldier && what is 1 or 2) Show(soldier!, what == 1);
    }

    // ---- what one sees ----

    static void Show(LXBrain soldier, bool opens)
    {
        // The old canopy goes first in either case, so opening twice leaves one and not two.
        if (Now.Canopies.Remove(soldier, out var old) && old) old.Node.Destroy();
        ShowPack(soldier, opens);
        if (!opens || Engine.Headless) return;
        // Soldier and chest are set before the component is added, because Wake already follows
        // the chest.
        Now.Canopies[soldier] = new Node("LX chute canopy")
            .Add(new LXChute { soldier = soldier, chest = soldier.Body.Skeleton.Chest.Node });
    }

    /// <summary>On his back, until he has landed. A canopy opens without one, too.</summary>
    internal static void ShowPack(LXBrain soldier, bool on)
    {
        var memory = Now;
        // A pack that is still there is kept when asked for again. Otherwise its entry must go,
        // even if its node is already gone, since adding the same key twice to this table throws.
        if (memory.Packs.TryGetValue(soldier, out var old))
        {
            if (on && old) return;
            if (old) old.Destroy();
            memory.Packs.Remove(soldier);
        }
        if (!on || Engine.Headless) return;
        if (!padded) padded = (Mesh)Padded().Keep();
        if (!canvas) canvas = (Material)new Material("Standard") { Color = new(0.27f, 0.29f, 0.2f) }.Keep();
        if (!webbing) webbing = (Material)new Material("Standard") { Color = new(0.12f, 0.13f, 0.09f) }.Keep();
        // Pieces are measured in shares of this scale: a strap 1.04 deep on a pack of 0.17 m
        // stands out about 3 mm on each side, the cross strap at 1.06 about 5 mm, so it lies over
        // the other two.
        var pack = new Node("LX chute pack", soldier.Body.Skeleton.Chest.Node) { LocalScale = new(0.34f, 0.44f, 0.17f) };
        pack.SetLocalPose(new(0, -0.04f, -0.2f), Quaternion.Identity);
        Piece(default, Vector3.One, canvas!);
        // two straps down, one across
        Piece(new(-0.27f, 0, 0), new(0.12f, 1.03f, 1.04f), webbing!);
        Piece(new(0.27f, 0, 0), new(0.12f, 1.03f, 1.04f), webbing!);
        Piece(new(0, 0.14f, 0), new(1.03f, 0.09f, 1.06f), webbing!);
        memory.Packs.Add(soldier, pack);

        void Piece(Vector3 at, Vector3 size, Material material)
        {
            var piece = new Node("piece", pack) { LocalScale = size };
            piece.SetLocalPose(at, Quaternion.Identity);
            piece.Add(new MeshRenderer { Mesh = padded!, Material = material });
        }
    }

    LXBrain? soldier;
    Node? chest;
    readonly LineRenderer[] cords = new LineRenderer[Cords];
    float sway;

    protected override void Wake()
    {
        if (!cloth) cloth = (Material)new Material("Standard") { Color = new(0.36f, 0.38f, 0.26f), TwoSided = true }.Keep();
        if (!dome) dome = (Mesh)Dome().Keep();
        Node.Add(new MeshRenderer { Mesh = dome, Material = cloth! });
        for (var i = 0; i < Cords; i++)
            cords[i] = new Node("LX chute line", Node).Add(new LineRenderer
            {
                Points = new Vector3[2],
                StartWidth = 0.015f,
                EndWidth = 0.015f,
                StartColor = cloth!.Color,
                EndColor = cloth.Color,
                Shadows = ShadowMode.Off,
            });
        // Placed at once, so that it isn't seen where it was made before the first Late.
        Follow();
    }

    protected override void Late()
    {
        // With the chest gone there is nothing to hang on, so the canopy removes itself.
        if (!chest) Node.Destroy();
        else Follow();
    }

    protected override void Destroyed()
    {
        // Only its own entry: when a newer canopy has taken its place, that one must stay listed.
        if (soldier != null && Now.Canopies.GetValueOrDefault(soldier) == this) Now.Canopies.Remove(soldier);
    }

    void Follow()
    {
        // Seconds, not an angle. The two swings take about 4.8 and 7 seconds, so they drift apart
        // and don't look like one steady beat.
        sway += Time.Delta;
        var at = chest!.Position;
        // Takes only the heading from the chest, so the canopy stays level, but for its swing,
        // when the man leans.
        Node.SetPose(at + Above * Vector3.UnitY, Rotations.Euler(0, chest.Forward.Heading, 0)
            * Rotations.Euler(4 * MathF.Sin(1.3f * sway), 0, 5 * MathF.Sin(0.9f * sway)));
        var harness = at + 0.25f * chest.Up;
        // before his own eyes a cord would be as wide as a sail
        var unseen = Camera.Main is { } eye ? MathF.Max(BeforeEyes - Vector3.Distance(eye.Node.Position, harness), 0) : 0;
        for (var i = 0; i < Cords; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Cords);
            // Just inside the rim, whose half widths are 3.3 and about 2.5 m, and a little above
            // it, so the cords end under the cloth.
            var top = Node.PointToWorld(new(3.1f * cos, 0.25f, 2.3f * sin));
            cords[i].Points[0] = top;
            // The lower end is drawn up along the cord by what the eye lacks to 1.4 m: at 0.5 m
            // from the harness the cord begins 0.9 m further up, from 1.4 m on at the harness
            // itself.
            cords[i].Points[1] = harness + unseen * (top - harness).Normalised;
        }
    }

    /// <summary>A cube without edges: a ball that is blown up into its corners.</summary>
    static Mesh Padded()
    {
        var ball = Shapes.Sphere;
        // Divides each point by the sixth root of its summed sixth powers. The middle of a side
        // stays at 0.5, while a point on the diagonal moves from 0.29 to 0.42 on each axis, which
        // fills the corners but leaves them round.
        Vector3[] places = [.. ball.Positions.Select(static at =>
            at / MathF.Pow(MathF.Pow(2 * at.X, 6) + MathF.Pow(2 * at.Y, 6) + MathF.Pow(2 * at.Z, 6), 1 / 6f))];
        var mesh = new Mesh
        {
            Name = "LX chute pack", Positions = places, Parts = ball.Parts,
            Normals = [.. places.Select(static at =>
                new Vector3(MathF.Pow(2 * at.X, 5), MathF.Pow(2 * at.Y, 5), MathF.Pow(2 * at.Z, 5)).Normalised)],
        };
        mesh.Changed();
        return mesh;
    }

    /// <summary>Half an ellipsoid, open below.</summary>
    static Mesh Dome()
    {
        var places = new List<Vector3>();
        var faces = new List<int>();
        for (var ring = 0; ring <= Rings; ring++)
            for (var segment = 0; segment <= Segments; segment++)
            {
                // Ring 0 is the crown, where all points of the ring fall together; the last is the
                // rim at height 0. The last segment lies on the first again and closes the round.
                var ((down, up), (sin, cos)) = (MathF.SinCos(ring * MathF.PI / 2 / Rings), MathF.SinCos(segment * MathF.Tau / Segments));
                places.Add(new(Radius * down * cos, High * up, 0.75f * Radius * down * sin));
                // The rim and the closing segment have no neighbour beyond them, so no face starts
                // there.
                if (ring == Rings || segment == Segments) continue;
                // A ring holds 21 points, not 20: ring 1, segment 2 is point 23, and the one below
                // it 44.
                var here = ring * (Segments + 1) + segment;
                var below = (ring + 1) * (Segments + 1) + segment;
                faces.AddRange([here, here + 1, below, here + 1, below + 1, below]);
            }
        var mesh = new Mesh
        {
            Name = "LX chute dome", Positions = [.. places], Parts = [[.. faces]],
            Normals = [.. places.Select(static at =>
                new Vector3(at.X / (Radius * Radius), at.Y / (High * High), at.Z / (Radius * Radius)).Normalised)],
        };
        mesh.Changed();
        return mesh;
    }
}

using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// Soldiers find their way through a shelled village: along the trench, over its bridge,
/// through doors, around what is put in their way.
/// </summary>
public sealed class PathsStage : Stage
{
    const int TrenchArea = 3;
    const float Deep = 2.15f;

    static readonly Vector2[] trench = [new(-27, -7), new(-18, -5.5f), new(-12, -8), new(-5, -5), new(1, -7.5f), new(8, -4.5f),
        new(14, -7), new(25, -6)];

    /// <summary>From where, to where, and the colour of the way.</summary>
    static readonly (Vector2 From, Vector2 To, Color Color)[] errands =
    [
        (new(-26, -12), new(25, -1), new(1, 0.72f, 0.15f)),
        (new(-26, -1), new(25, -12), new(1, 0.45f, 0.12f)),
        (new(-10, 7), new(5.5f, 9), new(0.3f, 0.85f, 1)),
        (new(-2, -15), new(-3, 15), new(0.95f, 0.35f, 0.75f)),
        (new(17, 14), new(-20, 12), new(0.55f, 0.95f, 0.35f)),
    ];

    readonly List<Errand> walkers = [];
    readonly List<Node> overlays = [];
    Playground ground = null!;
    Material bricks = null!, plaster = null!, planks = null!;

    public override string Shows => "soldiers find their way through a village with a trench; a click puts a crate in their way";

    public override void Build()
    {
        ground = new Playground(84, 0.25f, Height);
        var grain = StandIns.Grain(new(0.7f, 0.68f, 0.64f), new(1, 0.98f, 0.94f), 12, 0.7f, 8);
        bricks = Playground.Paint(new Color(0.55f, 0.3f, 0.22f), grain: grain);
        plaster = Playground.Paint(new Color(0.8f, 0.78f, 0.72f), grain: grain);
        planks = Playground.Paint(new Color(0.5f, 0.4f, 0.29f), grain: grain);
        BuildVillage();
        Surroundings.Scene.FogDensity = 0.004f;

        var solids = new List<Collider>();
        var box = new Bounds(new Vector3(-32, -5, -22), new Vector3(32, 8, 22));
        Physics.FindStanding(box, solids);
        Nav.SetCost(0, 4);
        Nav.SetCost(TrenchArea, 1);
        Check(Nav.Build(box, new Walker(), solids, [.. TrenchBoxes()]), "there is no mesh");
        overlays.Add(Overlay(0, new Color(0.75f, 0.95f, 1, 0.2f)));
        overlays.Add(Overlay(TrenchArea, new Color(0.35f, 1, 0.3f, 0.5f)));

        foreach (var (from, to, color) in errands)
        {
            var soldier = LXSoldierTemplate.Spawn(ground.On(from.X, from.Y), from.X < 0 ? 90 : -90, "walker");
            LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(walkers.Count % 2));
            LXGun.Equip(soldier.Body, LXWeaponList.All.First(weapon => weapon.Id == "ak74n"));
            var errand = soldier.Node.Add<Errand>();
            errand.Go(soldier, ground, ground.On(to.X, to.Y), color);
            walkers.Add(errand);
        }
        ground.Eye.Clicked = (hit, _) => PutDown(hit.Point);
        Overview();
    }

    void Overview() => ground.Eye.Look(new Vector3(0, 46, -25), new Vector3(0, 0, -0.8f), 38);

    // ---- the village ----

    /// <summary>Almost level, with a trench that rises to the ground at both ends.</summary>
    static float Height(float x, float z)
    {
        var land = (Perlin.Noise(x * 0.07f, z * 0.07f) - 0.5f) * 0.5f;
        var away = float.MaxValue;
        for (var i = 1; i < trench.Length; i++)
        {
            var from = trench[i - 1];
            var way = trench[i] - trench[i - 1];
            var at = from + way * Math.Clamp(Vector2.Dot(new Vector2(x, z) - from, way) / way.LengthSquared(), 0, 1);
            away = MathF.Min(away, Vector2.Distance(at, new Vector2(x, z)));
        }
        var end = MathF.Min(x - trench[0].X, trench[^1].X - x);
        var floor = -Deep * Smooth.Step(end / 6.5f);
        var bank = 0.35f * Smooth.Step(1 - MathF.Abs(away - 1.7f) / 0.8f) * Smooth.Step((end - 4) / 3);
        return float.Lerp(floor, land + bank, Smooth.Step((away - 0.75f) / 0.45f));
    }

    static IEnumerable<NavBox> TrenchBoxes()
    {
        for (var i = 1; i < trench.Length; i++)
        {
            var (from, to) = (new Vector3(trench[i - 1].X, -1, trench[i - 1].Y), new Vector3(trench[i].X, -1, trench[i].Y));
            yield return new NavBox((from + to) / 2, Rotations.Look(to - from),
                new Vector3(2, 2.4f, Vector3.Distance(from, to) + 1), TrenchArea);
        }
    }

    void BuildVillage()
    {
        var random = new Random(12);
        Ruin(new(-10, 6.5f), new(8, 6), 4, plaster, "s3 n1 e0", random);
        Ruin(new(4.5f, 8), new(9, 7), -6, bricks, "s5 w3", random);
        Ruin(new(17, 6), new(6, 8), 8, plaster, "w2 s1", random);
        Ruin(new(-12, -15), new(8, 5), -8, bricks, "n4 w2", random);
        Ruin(new(9, -14), new(7, 6), 5, plaster, "n2 e3", random);

        // a bridge over the trench, yards behind fences
        var bridge = new Vector2(-1.9f, -6.3f);
        for (var i = 0; i < 9; i++)
            Playground.Block("plank", new Vector3(bridge.X + (i - 4) * 0.2f, ground.On(bridge.X, bridge.Y - 2.6f).Y + 0.12f, bridge.Y),
                new Vector3(0.19f, 0.06f, 5.4f), planks);
        Fence(new(-21, 2.5f), new(-15.5f, 3), random);
        Fence(new(-21, 2.5f), new(-22, 10), random);
        Fence(new(10.5f, 1.5f), new(10.5f, 4), random);
        Fence(new(-2.5f, 3), new(-3.4f, 11), random);
        Fence(new(1, -18), new(1.5f, -11), random);
    }

    /// <summary>
    /// Walls without a roof, a metre at a time. Doors are named by side and place: "s3" is the fourth metre of the south wall.
    /// </summary>
    void Ruin(Vector2 at, Vector2 size, float heading, Material material, string doors, Random random)
    {
        var turn = Rotations.Euler(0, heading, 0);
        var foot = ground.On(at.X, at.Y);
        foreach (var (side, from, along, length) in new[]
        {
            ('s', new Vector3(-size.X, 0, -size.Y) / 2, Vector3.UnitX, size.X),
            ('n', new Vector3(-size.X, 0, size.Y) / 2, Vector3.UnitX, size.X),
            ('w', new Vector3(-size.X, 0, -size.Y) / 2, Vector3.UnitZ, size.Y),
            ('e', new Vector3(size.X, 0, -size.Y) / 2, Vector3.UnitZ, size.Y),
        })
            for (var metre = 0; metre < length; metre++)
            {
                if (doors.Contains($"{side}{metre}")) continue;
                var corner = metre == 0 || metre >= length - 1;
                var high = !corner && metre % 3 == 1 ? 0.95f : 1.6f + random.NextSingle() * (corner ? 1.5f : 1);
                var middle = foot + Vector3.Transform(from + along * (metre + 0.5f), turn);
                Playground.Block("wall", middle + new Vector3(0, high / 2 - 0.3f, 0), new Vector3(0.28f, high + 0.6f, 0.28f)
                    + along * 0.73f, material, turn);
            }
    }

    void Fence(Vector2 from, Vector2 to, Random random)
    {
        var way = to - from;
        var turn = Rotations.Look(new Vector3(way.X, 0, way.Y));
        for (var s = 0f; s < way.Length(); s += 0.16f)
        {
            var at = from + way * (s / way.Length());
            if (random.NextSingle() < 0.08f) continue;
            Playground.Block("board", ground.On(at.X, at.Y) + new Vector3(0, 0.55f, 0),
                new Vector3(0.03f, 1.2f + random.NextSingle() * 0.15f, 0.13f), planks, turn);
        }
    }

    /// <summary>A crate falls from a little above; once it lies still, it is in the way.</summary>
    Node PutDown(Vector3 at)
    {
        var size = new Vector3(1.7f, 1.3f, 1.7f);
        var crate = Playground.Show(new Node("crate") { Position = at + new Vector3(0, 1.2f, 0), Rotation = Rotations.Euler(0, 25, 0) },
            Shapes.Cube, size, Playground.Paint(new Color(0.85f, 0.2f, 0.12f)));
        crate.Add<BoxCollider>().Size = size;
        crate.Add(new Body { Mass = 400, Interpolated = true });
        crate.Add<NavBlock>().Size = size;
        return crate;
    }

    static Node Overlay(int area, Color color)
    {
        var corners = new List<Vector3>();
        Nav.AddTriangles(area, corners);
        var mesh = new Mesh { Positions = [.. corners], Parts = [[.. Enumerable.Range(0, corners.Count)]] };
        mesh.RecalculateNormals();
        mesh.Changed();
        var renderer = new Node("mesh").Add(new MeshRenderer
        {
            Mesh = mesh,
            Material = new Material("Unlit") { Color = color, Blend = Blend.Fade },
            Shadows = ShadowMode.Off,
        });
        return renderer.Node;
    }

    // ---- who walks ----

    /// <summary>Leads a soldier to his goal and back again, and draws the way that is left.</summary>
    sealed class Errand : Component
    {
        readonly Vector3[] corners = new Vector3[32];
        LXBrain soldier = null!;
        Playground ground = null!;
        LineRenderer line = null!;
        double planAgain;
        int count, next;

        Vector3 goal, home;

        public bool Arrived;
        public PathKind Kind;
        public float Deepest;

        public Vector3 Feet => soldier.Here with { Y = soldier.Body.GroundHeight };

        public void Go(LXBrain soldier, Playground ground, Vector3 goal, Color color)
        {
            this.soldier = soldier;
            this.ground = ground;
            this.goal = goal;
            home = soldier.Node.Position;
            line = new Node("way").Add(new LineRenderer
            {
                StartColor = color,
                EndColor = color,
                StartWidth = 0.16f,
                EndWidth = 0.16f,
            });
            Playground.Show(new Node("goal") { Position = goal }, Shapes.Cylinder, new Vector3(0.9f, 0.03f, 0.9f),
                new Material("Unlit") { Color = color }, new Vector3(0, 0.05f, 0));
        }

        protected override void Step()
        {
            if (Time.Now >= planAgain) Plan();
            var feet = Feet;
            Deepest = MathF.Min(Deepest, feet.Y);
            if ((feet - goal).Flat.Length() < 0.7f)
            {
                (goal, home, Arrived) = (home, goal, true);
                Plan();
            }
            while (next < count - 1 && (corners[next] - feet).Flat.Length() < 0.5f) next++;
            var toward = next < count ? corners[next] : goal;
            soldier.Body.Orders = new LXOrders { Active = true, Move = true, MoveTo = feet + (toward - feet).Flat.Normalised * 2.5f,
                Speed = 3, Carry = LXCarry.LowReady };
        }

        /// <summary>Leaves a thin line where the way is now.</summary>
        public void Remember()
        {
            new Node("old way").Add(new LineRenderer
            {
                Points = line.Points,
                StartWidth = 0.05f,
                EndWidth = 0.05f,
                StartColor = line.StartColor,
                EndColor = line.EndColor,
            });
        }

        /// <summary>How near the way comes to a point.</summary>
        public float PassesBy(Vector3 point) => line.Points.Min(at => (at - point).Flat.Length());

        public void Plan()
        {
            planAgain = Time.Now + 0.5;
            Kind = Nav.Path(Feet, goal, corners, out count);
            next = Math.Min(1, count);

            // the line follows the ground
            var points = new List<Vector3>();
            for (var i = 1; i < count; i++)
                for (var t = 0f; t < 1; t += 0.3f / MathF.Max(Vector3.Distance(corners[i - 1], corners[i]), 0.3f))
                {
                    var at = Vector3.Lerp(corners[i - 1], corners[i], t);
                    points.Add(at with { Y = MathF.Max(ground.Grid.HeightAt(at), at.Y) + 0.15f });
                }
            line.Points = [.. points];
        }
    }

    public override IEnumerator Play()
    {
        yield return Wait.Seconds(0.3);
        Check(walkers.All(walker => walker.Kind == PathKind.Complete), "somebody doesn't know his way");
        yield return Picture("1-ways");
        foreach (var overlay in overlays) overlay.Active = false;

        // one crate falls into a doorway, one onto the way behind the houses; the old ways stay as thin lines
        yield return Wait.Seconds(0.5);
        Node[] crates = [PutDown(ground.On(-5.9f, 3.7f)), PutDown(ground.On(1.5f, 13.6f))];
        walkers[2].Remember();
        walkers[4].Remember();
        yield return Wait.Seconds(1.3);
        ground.Eye.Look(new Vector3(-3, 20, -9), new Vector3(-2.5f, 0, 7), 46);
        yield return Picture("2-around-crates");
        foreach (var crate in crates) Check(walkers.All(walker => walker.PassesBy(crate.Position) > 1.1f), "a way leads through a crate");

        while (walkers[0].Feet.X < -4) yield return null;
        var (leader, follower) = walkers[0].Feet.X > walkers[1].Feet.X ? (walkers[0], walkers[1]) : (walkers[1], walkers[0]);
        var back = (leader.Feet - follower.Feet).Flat.Normalised;
        ground.Eye.Look(follower.Feet - back * 3 + new Vector3(0, 3.4f, 0), leader.Feet + new Vector3(0, 0.6f, 0), 55);
        yield return Picture("3-trench");

        while (!walkers.All(walker => walker.Arrived) && Time.Now < 45) yield return null;
        Check(walkers.All(walker => walker.Arrived), "somebody got stuck");
        Check(leader.Deepest < -1.5f && follower.Deepest < -1.5f, "nobody took the trench");
        Result = $"all at their goals after {Time.Now:0} s";
    }
}

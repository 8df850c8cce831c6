using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.Dynamics.Constraints;
using Jitter2.LinearMath;

namespace Lorvex.Bench;

/// <summary>A battle's worth of bodies and rays, with the bare library beside them.</summary>
public sealed class PhysicsBench : Bench
{
    const float Step = 0.02f;

    public override void Run()
    {
        Open("-headless");
        Soldiers();
        Kinematics();
        Rays();
    }

    static void Fresh(string scene)
    {
        Scenes.Add(scene, () => { });
        Scenes.Load(scene);
        do Engine.RunFrame();
        while (Scenes.Loading);
    }

    /// <summary>Sixty figures that stand on their own muscles; none may fall asleep.</summary>
    static void Soldiers()
    {
        Fresh("soldiers");
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add(new BoxCollider { Size = new Vector3(200, 1, 200) });
        var men = Enumerable.Range(0, 60).Select(i => new Mannequin(new Vector3(i % 10 * 2, 0, i / 10 * 2))).ToArray();
        Engine.RunFrame();

        // the same in the library's own words: ball joints, servos for muscles, no limits
        var bare = new Jitter2.World { SubstepCount = Physics.Substeps, SolverIterations = Physics.Solver.SolverIterations };
        bare.AllowDeactivation = Physics.Solver.AllowDeactivation = false;
        var ground = bare.CreateRigidBody();
        ground.AddShape(new BoxShape(200, 1, 200));
        ground.Position = new JVector(0, -0.5f, 0);
        ground.MotionType = MotionType.Static;
        var family = new Dictionary<RigidBody, int>();
        bare.BroadPhaseFilter = new Strangers(family);
        foreach (var man in men)
        {
            var twins = new Dictionary<Body, RigidBody>();
            foreach (var part in man.Parts)
            {
                var twin = twins[part] = bare.CreateRigidBody();
                family[twin] = man.Root.Id;
                twin.AddShape(part.Node.Get<Collider>() switch
                {
                    CapsuleCollider capsule => new CapsuleShape(capsule.Radius, capsule.Height - 2 * capsule.Radius),
                    BoxCollider box => new BoxShape(box.Size),
                    _ => new SphereShape(0.1f),
                });
                twin.SetMassInertia(part.Mass);
                twin.Position = part.Position;
            }
            foreach (var joint in man.Joints)
            {
                var own = twins[joint.Own!];
                var to = joint.To ? twins[joint.To] : bare.NullBody;
                if (joint.To) bare.CreateConstraint<BallSocket>(to, own).Initialize(joint.WorldAnchor);
                var servo = bare.CreateConstraint<AngularServo>(to, own);
                servo.Initialize();
                servo.MaximumTorque = joint.Muscle.Strongest;
            }
        }

        Compare("a step of 60 soldiers on their muscles", () =>
        {
            Physics.BeginStep();
            Physics.Simulate(Step);
            Physics.ShowPoses(0.5f);
        }, "the bare library", () => bare.Step(Step), rounds: 60);
        Console.WriteLine($"    widest joint {men.Max(man => man.WidestGap) * 1000:0.00} mm, lowest head "
            + $"{men.Min(man => man.Parts[2].Position.Y):0.00} m");
        bare.Dispose();
        Physics.Solver.AllowDeactivation = true;

        // the same soldiers walking on rails: posed anew every step
        foreach (var man in men)
            foreach (var part in man.Parts)
                part.Kinematic = true;
        var there = men.SelectMany(man => man.Parts.Select(part => (Part: part, At: part.Position))).ToArray();
        var loose = there.Select(_ => new Node("loose")).ToArray();
        var way = 0f;
        Compare("a step of 900 kinematic parts, each moved", () =>
        {
            way += 0.03f;
            Physics.BeginStep();
            foreach (var (part, at) in there) part.MoveTo(at + new Vector3(0, 0, MathF.Sin(way)), Quaternion.Identity);
            Physics.Simulate(Step);
            Physics.ShowPoses(0.5f);
        }, "writing and reading as many plain nodes", () =>
        {
            for (var i = 0; i < loose.Length; i++)
            {
                loose[i].Position = there[i].At;
                _ = loose[i].ToWorld;
            }
        }, rounds: 60);
    }

    sealed class Strangers(Dictionary<RigidBody, int> family) : Jitter2.Collision.IBroadPhaseFilter
    {
        public bool Filter(Jitter2.Collision.IDynamicTreeProxy a, Jitter2.Collision.IDynamicTreeProxy b) =>
            a is RigidBodyShape one && b is RigidBodyShape two
            && (!family.TryGetValue(one.RigidBody, out var first) || !family.TryGetValue(two.RigidBody, out var second) || first != second);
    }

    /// <summary>A thousand bodies moved by code, and a ray that must see the last of them.</summary>
    static void Kinematics()
    {
        Fresh("kinematics");
        var moved = new Body[1000];
        var bare = new Jitter2.World();
        var twins = new RigidBody[moved.Length];
        for (var i = 0; i < moved.Length; i++)
        {
            var node = new Node("moved") { Position = new Vector3(i % 32 * 2, 0, i / 32 * 2) };
            node.Add<BoxCollider>();
            moved[i] = node.Add<Body>();
            moved[i].Kinematic = true;
            twins[i] = bare.CreateRigidBody();
            twins[i].AddShape(new BoxShape(1));
            twins[i].MotionType = MotionType.Kinematic;
            twins[i].Position = node.Position;
        }
        var lift = 0f;
        Compare("1,000 bodies moved by code, seen by a ray, and a step", () =>
        {
            lift += 0.05f;
            for (var i = 0; i < moved.Length; i++) moved[i].Node.Position = new Vector3(i % 32 * 2, MathF.Sin(lift), i / 32 * 2);
            if (!Physics.Ray(new Vector3(0, 5, 0), -Vector3.UnitY, 10, out var hit)
                || MathF.Abs(hit.Point.Y - MathF.Sin(lift) - 0.5f) > 0.001f) throw new InvalidOperationException("not seen");
            Physics.BeginStep();
            Physics.Simulate(Step);
            Physics.ShowPoses(0.5f);
        }, "the bare library", () =>
        {
            lift += 0.05f;
            for (var i = 0; i < twins.Length; i++) twins[i].Position = new Vector3(i % 32 * 2, MathF.Sin(lift), i / 32 * 2);
            bare.DynamicTree.RayCast(new JVector(0, 5, 0), -JVector.UnitY, null, null, out _, out _, out _);
            bare.Step(Step);
        }, rounds: 60);
        bare.Dispose();
    }

    /// <summary>Rolling ground of a million triangles, two hundred houses of a thousand triangles, thousands of boxes.</summary>
    static void Rays()
    {
        Fresh("rays");
        var grid = new HeightGrid(640, 640, 0.7f);
        for (var i = 0; i < grid.Rows; i++)
            for (var j = 0; j < grid.Columns; j++)
                grid[i, j] = MathF.Sin(i * 0.05f) * 2 + MathF.Cos(j * 0.07f) * 2 + MathF.Sin(i * j * 0.3f) * 0.05f;
        grid.Changed();
        new Node("ground").Add<GroundCollider>().Grid = grid;

        var random = new Random(1);
        var house = Wavy(30, 5);
        var bare = new Jitter2.World();
        for (var i = 0; i < 200; i++)
        {
            var node = new Node("house") { Position = Somewhere(random, grid), Rotation = Rotations.Euler(0, random.Next(360), 0) };
            node.Add<MeshCollider>().Mesh = house;
        }
        for (var i = 0; i < 5000; i++)
        {
            var node = new Node("box") { Position = Somewhere(random, grid), Rotation = Rotations.Euler(0, random.Next(360), 0) };
            node.Add<BoxCollider>();
            var twin = bare.CreateRigidBody();
            twin.AddShape(new BoxShape(1));
            twin.Position = node.Position;
            twin.Orientation = node.Rotation;
            twin.MotionType = MotionType.Static;
        }
        Physics.Synchronise();

        // the path of a bullet in one hundred-and-twentieth of a second
        var rays = Enumerable.Range(0, 10_000).Select(_ => (From: Somewhere(random, grid) + new Vector3(0, 1.5f, 0),
            Direction: new Vector3(random.NextSingle() - 0.5f, (random.NextSingle() - 0.6f) * 0.1f,
            random.NextSingle() - 0.5f).Normalised)).ToArray();
        var met = 0;
        void Cast(float length)
        {
            foreach (var (from, direction) in rays)
                if (Physics.Ray(from, direction, length, out _))
                    met++;
        }
        void Bare(float length)
        {
            foreach (var (from, direction) in rays)
                if (bare.DynamicTree.RayCast(from, direction, length, null, null, out _, out _, out _))
                    met++;
        }
        Compare("a ray of 7 m among a million triangles", () => Cast(7), "the bare library, boxes alone", () => Bare(7), rays.Length);
        Compare("a ray of 300 m", () => Cast(300), "the bare library, boxes alone", () => Bare(300), rays.Length);
        Compare("a capsule on its way, 0.1 m", () =>
        {
            foreach (var (from, direction) in rays)
                if (Physics.Capsule(from - new Vector3(0, 0.8f, 0), from, 0.24f, direction, 0.1f, out _))
                    met++;
        }, "a ray as long", () => Cast(0.1f), rays.Length);
        Compare("a foot that feels for the ground: a sphere, 2 m down", () =>
        {
            foreach (var (from, _) in rays)
                if (Physics.Sphere(from, 0.16f, -Vector3.UnitY, 2, out _))
                    met++;
        }, "a ray as long", () =>
        {
            foreach (var (from, _) in rays) Physics.Ray(from, -Vector3.UnitY, 2, out _);
        }, rays.Length);
        Compare("a sphere on its way, 200 m", () =>
        {
            foreach (var (from, direction) in rays.AsSpan(0, 500))
                if (Physics.Sphere(from + new Vector3(0, 2, 0), 0.3f, direction, 200, out _))
                    met++;
        }, "a ray as long", () =>
        {
            foreach (var (from, direction) in rays.AsSpan(0, 500)) Physics.Ray(from + new Vector3(0, 2, 0), direction, 200, out _);
        }, 500);
        Compare("10,000 rays of 100 m from all cores", () => Parallel.For(0, 8, part =>
        {
            for (var i = part; i < rays.Length; i += 8) Physics.Ray(rays[i].From, rays[i].Direction, 100, out _);
        }), "from one", () => Cast(100), rays.Length);

        var battlefield = Wavy(708, 500);
        Compare($"cooking a mesh of {battlefield.Parts[0].Length / 3:N0} triangles", () => _ = new CookedMesh(battlefield),
            "sorting as many numbers",
            () => Array.Sort(battlefield.Parts[0].Select(index => battlefield.Positions[index].Y).ToArray()), rounds: 2);
        bare.Dispose();
    }

    static Vector3 Somewhere(Random random, HeightGrid grid)
    {
        var at = new Vector3(20 + random.NextSingle() * 400, 0, 20 + random.NextSingle() * 400);
        return at with { Y = grid.HeightAt(at) };
    }

    static Mesh Wavy(int cells, float size)
    {
        var mesh = new Mesh { Positions = new Vector3[(cells + 1) * (cells + 1)] };
        var faces = new List<int>();
        for (var i = 0; i <= cells; i++)
            for (var j = 0; j <= cells; j++)
            {
                mesh.Positions[i * (cells + 1) + j] =
                    new Vector3(i * size / cells, MathF.Sin(i * 0.3f) * MathF.Cos(j * 0.3f), j * size / cells);
                if (i == cells || j == cells) continue;
                var at = i * (cells + 1) + j;
                faces.AddRange([at, at + 1, at + cells + 2, at, at + cells + 2, at + cells + 1]);
            }
        mesh.Parts = [[.. faces]];
        mesh.Changed();
        return mesh;
    }
}

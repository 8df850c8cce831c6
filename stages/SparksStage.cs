using System.Collections;

namespace Lorvex.Stages;

/// <summary>What burns, smokes and flies: muzzle flashes, dust, an explosion, a smoke screen, rain.</summary>
public sealed class SparksStage : Stage
{
    Texture puffs = null!;
    Material smoke = null!, fire = null!, spark = null!;

    public override string Shows => "muzzle flashes, dust, an explosion, smoke that soldiers vanish in, rain, tracers";

    public override void Build()
    {
        var eye = new Node("eye");
        eye.Position = new Vector3(0, 1.65f, -9);
        eye.Rotation = Rotations.Euler(2, 0, 0);
        eye.Add<Camera>().FieldOfView = 42;

        var sun = new Node("sun").Add<Light>();
        sun.Kind = LightKind.Sun;
        sun.Shadows = true;
        sun.Color = new Color(1, 0.84f, 0.66f);
        sun.Intensity = 1.5f;
        sun.Node.Rotation = Rotations.Euler(18, -62, 0);
        Surroundings.Scene.Fog = FogKind.Exponential;
        Surroundings.Scene.FogDensity = 0.006f;

        Put(Shapes.Cube, new Vector3(0, -0.5f, 0), new Vector3(600, 1, 600), new Color(0.3f, 0.26f, 0.21f));
        Put(Shapes.Cube, new Vector3(-6, 1.2f, 9), new Vector3(5, 2.4f, 0.4f), new Color(0.5f, 0.42f, 0.36f));
        Put(Shapes.Cube, new Vector3(9, 1.5f, 16), new Vector3(6, 3, 5), new Color(0.48f, 0.45f, 0.4f));

        puffs = Puffs();
        smoke = new Material("Particle") { Texture = puffs };
        smoke.Set("_Soft", 0.8f);
        fire = new Material("Particle") { Texture = puffs };
        fire.Set("_Lit", 0);
        fire.Set("_Glow", 6);
        fire.Set("_Soft", 0.3f);
        spark = new Material("Particle") { Texture = Dot() };
        spark.Set("_Lit", 0);
        spark.Set("_Glow", 14);
        spark.Set("_Soft", 0.02f);

        var sign = new Node("sign") { Position = new Vector3(-6, 1.6f, 8.78f) }.Add<TextRenderer>();
        (sign.Text, sign.Size, sign.Color) = ("МІНИ  MINES", 0.55f, new Color(0.75f, 0.12f, 0.08f));
        sign.Material = new Material("Standard") { Blend = Blend.Fade };
        sign.Material.Set("_Glossiness", 0.1f);

        var (model, walk) = (Dummy.Make(), Dummy.Walk());
        for (var i = 0; i < 5; i++)
        {
            var soldier = model.Spawn();
            soldier.Position = new Vector3(i * 1.9f - 4.2f, 0, 3.5f + i % 2 * 2.2f);
            soldier.Rotation = Rotations.Euler(0, 160 + i * 23, 0);
            new Rig(soldier).Pose(walk, i * 0.27f);
        }
    }

    static void Put(Mesh mesh, Vector3 place, Vector3 size, Color color)
    {
        var renderer = new Node(mesh.Name).Add<MeshRenderer>();
        renderer.Mesh = mesh;
        renderer.Material = new Material("Standard") { Color = color };
        renderer.Material.Set("_Glossiness", 0.1f);
        renderer.Node.Position = place;
        renderer.Node.LocalScale = size;
    }

    // ---- the effects ----

    Particles New(string name, Node? under, Material material)
    {
        var particles = new Node(name, under).Add<Particles>();
        particles.Material = material;
        (particles.Columns, particles.Rows, particles.PicksPicture) = (2, 2, true);
        return particles;
    }

    /// <summary>Thrown earth, a ball of fire, a ring of dust, lumps that trail smoke, and the cloud that stays.</summary>
    Node Explosion(Vector3 place)
    {
        var root = new Node("explosion", active: false) { Position = place };

        var flash = New("flash", root, fire);
        (flash.Loops, flash.Rate, flash.Life, flash.Speed, flash.Size) = (false, 0, (0.08f, 0.14f), 2, (2.2f, 3.6f));
        (flash.Bursts, flash.Color, flash.Turn) = ([new(0, 5)], new Color(1, 0.86f, 0.6f), (0, 360));
        flash.ColorOverLife = new((0, Color.White), (1, new Color(1, 0.5f, 0.2f, 0)));

        var ball = New("fire", root, fire);
        (ball.Loops, ball.Rate, ball.Life, ball.Speed, ball.Size, ball.Drag) = (false, 0, (0.25f, 0.6f), (2, 9), (0.9f, 2), 4);
        (ball.Bursts, ball.Shape, ball.ShapeTurn, ball.ShapeSize, ball.Turn, ball.Spin) = ([new(0, 26)], EmitShape.HalfSphere, new(-90, 0, 0), new(0.5f), (0, 360), (-90, 90));
        (ball.Color, ball.OtherColor, ball.Shine, ball.ShineRange) = (new Color(1, 0.92f, 0.75f), new Color(0.62f, 0.42f, 0.3f, 0.9f), 26, 24);
        ball.SizeOverLife = new((0, 0.5f), (0.3f, 1.2f), (1, 1.6f));
        ball.ColorOverLife = new((0, new Color(1, 0.8f, 0.5f)), (0.4f, new Color(0.7f, 0.42f, 0.18f, 0.85f)), (1, new Color(0.1f, 0.06f, 0.04f, 0)));

        // earth goes straight up in spikes, and comes down again
        var earth = New("earth", root, smoke);
        (earth.Loops, earth.Rate, earth.Life, earth.Speed, earth.Size, earth.Drag, earth.Gravity) = (false, 0, (1.2f, 2.6f), (5, 21), (0.5f, 1.3f), 1.1f, 0.9f);
        (earth.Bursts, earth.Angle, earth.ShapeTurn, earth.ShapeSize, earth.Turn, earth.Spin) = ([new(0, 110)], 24, new(-90, 0, 0), new(0.7f), (0, 360), (-60, 60));
        (earth.Color, earth.OtherColor, earth.Most) = (new Color(0.13f, 0.1f, 0.075f, 0.95f), new Color(0.24f, 0.2f, 0.16f, 0.85f), 200);
        earth.SizeOverLife = new((0, 0.4f), (0.25f, 1), (1, 2.3f));
        earth.ColorOverLife = new((0, Color.White), (0.5f, new Color(1, 1, 1, 0.8f)), (1, new Color(1, 1, 1, 0)));

        var ring = New("dust", root, smoke);
        (ring.Loops, ring.Rate, ring.Life, ring.Speed, ring.Size, ring.Drag) = (false, 0, (1.5f, 3.2f), (5, 12), (1, 2), 2.4f);
        (ring.Bursts, ring.Shape, ring.ShapeTurn, ring.ShapeSize, ring.Turn, ring.Spin) = ([new(0, 60)], EmitShape.Circle, new(90, 0, 0), new(0.8f), (0, 360), (-20, 20));
        (ring.Color, ring.OtherColor, ring.Drift) = (new Color(0.42f, 0.37f, 0.3f, 0.4f), new Color(0.5f, 0.46f, 0.4f, 0.3f), new(0.3f, 0.35f, 0));
        ring.SizeOverLife = new((0, 0.4f), (0.4f, 1.4f), (1, 2.4f));
        ring.ColorOverLife = new((0, new Color(1, 1, 1, 0)), (0.05f, Color.White), (1, new Color(1, 1, 1, 0)));

        var cloud = New("cloud", root, smoke);
        (cloud.Loops, cloud.Rate, cloud.Life, cloud.Speed, cloud.Size, cloud.Drag) = (false, 0, (4, 8), (0.5f, 4.5f), (1.6f, 3.2f), 1.3f);
        (cloud.Bursts, cloud.Shape, cloud.ShapeTurn, cloud.ShapeSize, cloud.Turn, cloud.Spin) = ([new(0.05f, 34)], EmitShape.HalfSphere, new(-90, 0, 0), new(1.2f), (0, 360), (-14, 14));
        (cloud.Color, cloud.OtherColor, cloud.Drift, cloud.DriftVaries) = (new Color(0.17f, 0.155f, 0.145f, 0.75f), new Color(0.33f, 0.31f, 0.29f, 0.6f), new(0.7f, 1.3f, 0.1f), new(0.2f, 0.5f, 0.2f));
        cloud.SizeOverLife = new((0, 0.5f), (0.2f, 1), (1, 2.1f));
        cloud.ColorOverLife = new((0, new Color(1, 1, 1, 0)), (0.06f, Color.White), (0.4f, new Color(1, 1, 1, 0.7f)), (1, new Color(1, 1, 1, 0)));

        var trails = New("trails", root, smoke);
        (trails.StartsItself, trails.Rate, trails.Life, trails.Speed, trails.Size, trails.Turn, trails.Most) = (false, 30, (0.7f, 1.8f), 0.2f, (0.2f, 0.4f), (0, 360), 500);
        trails.Color = new Color(0.3f, 0.27f, 0.24f, 0.5f);
        trails.SizeOverLife = new((0, 0.6f), (1, 2.6f));
        trails.ColorOverLife = new((0, Color.White), (1, new Color(1, 1, 1, 0)));

        var lumps = New("lumps", root, new Material("Standard") { Color = new Color(0.16f, 0.12f, 0.09f) });
        (lumps.Look, lumps.Mesh, lumps.Loops, lumps.Rate, lumps.Life, lumps.Speed, lumps.Size) = (ParticleLook.Mesh, Shapes.Cube, false, 0, (1, 2.2f), (6, 17), (0.05f, 0.17f));
        (lumps.Bursts, lumps.Angle, lumps.ShapeTurn, lumps.Gravity, lumps.Spin, lumps.Trailing) = ([new(0, 16)], 50, new(-90, 0, 0), 1, (-700, 700), [trails]);

        var sparks = New("sparks", root, spark);
        (sparks.Columns, sparks.Rows, sparks.Look, sparks.LengthBySpeed, sparks.Sorted) = (1, 1, ParticleLook.Stretched, 0.025f, false);
        (sparks.Loops, sparks.Rate, sparks.Life, sparks.Speed, sparks.Size, sparks.Gravity, sparks.Drag) = (false, 0, (0.3f, 1.1f), (8, 28), (0.02f, 0.05f), 1, 1.6f);
        (sparks.Bursts, sparks.Angle, sparks.ShapeTurn, sparks.Color) = ([new(0, 70)], 75, new(-90, 0, 0), new Color(1, 0.62f, 0.25f));
        sparks.ColorOverLife = new((0, Color.White), (0.6f, new Color(1, 0.6f, 0.4f)), (1, new Color(1, 0.3f, 0.1f, 0)));

        root.Active = true;
        return root;
    }

    /// <summary>Three hundredths of a second of burning powder, and the breath of smoke behind it.</summary>
    void Shot(Vector3 muzzle, Vector3 way)
    {
        var root = new Node("shot", active: false) { Position = muzzle, Rotation = Rotations.Look(way) };
        var flame = New("flame", root, fire);
        (flame.Look, flame.Length, flame.Loops, flame.Rate, flame.Life, flame.Speed, flame.Size, flame.Angle) = (ParticleLook.Stretched, 4, false, 0, (0.03f, 0.05f), (1, 5), (0.04f, 0.085f), 10);
        (flame.Bursts, flame.ShapeSize, flame.Color, flame.OtherColor) = ([new(0, 16)], new(0.015f), new Color(1, 0.88f, 0.62f), new Color(1, 0.66f, 0.3f, 0.8f));
        flame.ShapeAt = new Vector3(0, 0, 0.24f);
        var glow = New("glow", root, spark);
        (glow.Columns, glow.Rows, glow.Loops, glow.Rate, glow.Life, glow.Speed, glow.Size) = (1, 1, false, 0, 0.04f, 2, (0.3f, 0.4f));
        (glow.Bursts, glow.Color) = ([new(0, 1)], new Color(1, 0.75f, 0.42f, 0.05f));
        (glow.Shine, glow.ShineRange) = (9, 6);
        var breath = New("breath", root, smoke);
        (breath.Loops, breath.Rate, breath.Life, breath.Speed, breath.Size, breath.Drag, breath.Angle) = (false, 0, (0.5f, 1.3f), (0.6f, 4), (0.12f, 0.25f), 5, 14);
        (breath.Bursts, breath.Turn, breath.Color) = ([new(0, 9)], (0, 360), new Color(0.62f, 0.62f, 0.63f, 0.22f));
        breath.SizeOverLife = new((0, 0.5f), (1, 3));
        breath.ColorOverLife = new((0, Color.White), (1, new Color(1, 1, 1, 0)));
        root.Active = true;
        root.DestroyAfter(2);
    }

    /// <summary>A streak of light on its way, for one picture or two.</summary>
    static void Tracer(Vector3 from, Vector3 to)
    {
        var line = new Node("tracer").Add<LineRenderer>();
        (line.Points, line.StartWidth, line.EndWidth) = ([from, to], 0.012f, 0.02f);
        (line.StartColor, line.EndColor) = (new Color(1, 0.6f, 0.3f, 0), new Color(1, 0.8f, 0.5f, 0.9f));
        line.Material = new Material("Line");
        line.Material.Set("_Glow", 6);
        line.Node.DestroyAfter(0.05f);
    }

    /// <summary>Soot on the wall and on whatever stands before it.</summary>
    void Soot(Vector3 place, Vector3 way, float size)
    {
        var soot = new Node("soot") { Position = place, Rotation = Rotations.Look(way) }.Add<Decal>();
        soot.Size = new Vector3(size, size, 0.8f);
        soot.Material = new Material("Decal") { Texture = Dot(), Color = new Color(0.07f, 0.06f, 0.055f, 0.9f) };
    }

    /// <summary>What a bullet throws up from dry ground.</summary>
    void Dust(Vector3 place)
    {
        var root = new Node("dust", active: false) { Position = place, Rotation = Rotations.Euler(-90, 0, 0) };
        var jet = New("jet", root, smoke);
        (jet.Loops, jet.Rate, jet.Life, jet.Speed, jet.Size, jet.Drag, jet.Angle, jet.Gravity, jet.ShapeSize) = (false, 0, (0.4f, 1.1f), (0.6f, 6), (0.08f, 0.2f), 3.5f, 11, 0.25f, new(0.03f));
        (jet.Bursts, jet.Turn, jet.Color, jet.OtherColor) = ([new(0, 22)], (0, 360), new Color(0.42f, 0.36f, 0.28f, 0.6f), new Color(0.3f, 0.25f, 0.2f, 0.8f));
        jet.SizeOverLife = new((0, 0.5f), (1, 3.2f));
        jet.ColorOverLife = new((0, Color.White), (1, new Color(1, 1, 1, 0)));
        root.Active = true;
        root.DestroyAfter(3);
    }

    Node Screen(Vector3 place)
    {
        var root = new Node("smoke screen", active: false) { Position = place };
        foreach (var (up, box, rate, size, rise) in new[] { (0.3f, new Vector3(1.5f, 0.5f, 1.5f), 14f, (3.6f, 5.6f), 0.5f), (1f, new Vector3(7, 1.8f, 7), 11f, (4.6f, 7.2f), 0.22f) })
        {
            var part = New("smoke", root, smoke);
            part.Node.LocalPosition = new Vector3(0, up, 0);
            (part.Shape, part.ShapeSize, part.Scatter, part.Rate, part.Size, part.Life, part.Speed, part.Most) = (EmitShape.Box, box, 0.6f, rate, size, (9, 13), (0.2f, 0.9f), 220);
            (part.Color, part.OtherColor, part.Drift, part.Turn, part.Spin) = (new Color(0.78f, 0.79f, 0.8f, 0.95f), new Color(0.9f, 0.9f, 0.9f, 0.9f), new Vector3(0.3f, rise, 0.2f), (0, 360), (-8, 8));
            part.Drag = 0.8f;
            part.SizeOverLife = new((0, 0.5f), (0.35f, 1.25f), (1, 1.9f));
            part.ColorOverLife = new((0, new Color(1, 1, 1, 0)), (0.1f, Color.White), (0.6f, new Color(0.95f, 0.95f, 0.95f, 0.85f)), (1, new Color(0.92f, 0.92f, 0.92f, 0)));
        }
        root.Active = true;
        return root;
    }

    Particles Rain()
    {
        var rain = new Node("rain").Add<Particles>();
        rain.Node.Position = new Vector3(0, 15, -3);
        rain.Material = new Material("Particle") { Color = new Color(0.75f, 0.78f, 0.85f, 0.32f), Texture = Dot() };
        (rain.Shape, rain.ShapeSize, rain.Rate, rain.Life, rain.Speed, rain.Size, rain.Most) = (EmitShape.Box, new(36, 1, 36), 2400, 1.1f, 0, 0.025f, 3000);
        (rain.Drift, rain.Look, rain.LengthBySpeed, rain.Sorted, rain.Warm) = (new(-1.2f, -17, 0.6f), ParticleLook.Stretched, 0.035f, false, true);
        return rain;
    }

    // ---- pictures for them ----

    /// <summary>Four clouds side by side, each heaped up from balls: as thick as a ray through them is long.</summary>
    static Texture Puffs()
    {
        const int half = 256;
        var texture = new Texture(half * 2, half * 2) { Name = "puffs", Repeats = false };
        var chance = new Random(5);
        for (var cloud = 0; cloud < 4; cloud++)
        {
            var balls = new List<(Vector3 At, float Radius)>();
            for (var i = 0; i < 90; i++)
            {
                var out_ = MathF.Sqrt(chance.NextSingle()) * 0.62f;
                var (sin, cos) = MathF.SinCos(chance.NextSingle() * MathF.Tau);
                balls.Add((new Vector3(sin * out_, cos * out_, chance.NextSingle() * 0.5f), (0.1f + 0.2f * chance.NextSingle()) * (1.15f - out_)));
            }
            for (var y = 0; y < half; y++)
                for (var x = 0; x < half; x++)
                {
                    var (u, v) = (x / (half / 2f) - 1, y / (half / 2f) - 1);
                    // torn edges
                    u += (Perlin.Noise(u * 5 + cloud * 9, v * 5 + 3) - 0.5f) * 0.16f + (Perlin.Noise(u * 13 + cloud * 9, v * 13 + 3) - 0.5f) * 0.07f;
                    v += (Perlin.Noise(u * 5 + cloud * 9 + 50, v * 5) - 0.5f) * 0.16f + (Perlin.Noise(u * 13 + cloud * 9 + 50, v * 13) - 0.5f) * 0.07f;
                    var (thick, top) = (0f, 0f);
                    foreach (var (at, radius) in balls)
                    {
                        var inside = radius * radius - (u - at.X) * (u - at.X) - (v - at.Y) * (v - at.Y);
                        if (inside <= 0) continue;
                        thick += inside / radius;
                        top = MathF.Max(top, at.Z + MathF.Sqrt(inside));
                    }
                    var alpha = 1 - MathF.Exp(-thick * 4.5f);
                    var tone = (byte)(175 + 80 * Math.Clamp(top * 1.5f, 0, 1));
                    var pixel = ((y + cloud / 2 * half) * half * 2 + x + cloud % 2 * half) * 4;
                    (texture.Pixels[pixel], texture.Pixels[pixel + 1], texture.Pixels[pixel + 2], texture.Pixels[pixel + 3]) = (tone, tone, tone, (byte)(alpha * 255));
                }
        }
        return texture;
    }

    static Texture Dot()
    {
        var texture = new Texture(32, 32) { Name = "dot", Repeats = false };
        for (var i = 0; i < 32 * 32; i++)
        {
            var radius = new Vector2(i % 32 - 15.5f, i / 32 - 15.5f).Length() / 15.5f;
            texture.Pixels.AsSpan(i * 4, 3).Fill(255);
            texture.Pixels[i * 4 + 3] = (byte)(255 * Smooth.Step((1 - radius) * 1.4f));
        }
        return texture;
    }

    public override IEnumerator Play()
    {
        var eye = World.First<Camera>()!;
        yield return Wait.Seconds(0.3);

        // somebody fires to the right, into the ground
        for (var i = 0; i < 4; i++)
        {
            Shot(new Vector3(-1.3f, 1.45f, -5.5f), new Vector3(1, -0.02f, 0.25f));
            Dust(new Vector3(0.6f + i * 0.35f, 0, -4.6f + i * 0.2f));
            Tracer(new Vector3(-1, 1.44f, -5.4f), new Vector3(0.4f + i * 0.35f, 0.1f, -4.6f + i * 0.2f));
            Tracer(new Vector3(20, 2 + i, 60), new Vector3(-6, 1 + i * 0.6f, 30));
            if (i == 3) yield return Picture("shot");
            yield return Wait.Seconds(0.1);
        }
        yield return Picture("dust");

        var explosion = Explosion(new Vector3(1.5f, 0, 4));
        foreach (var (name, seconds) in new[] { ("blast0", 0.04), ("blast1", 0.1), ("blast2", 0.3), ("blast3", 0.6), ("blast4", 1.2), ("blast5", 2.5) })
        {
            yield return Wait.Seconds(seconds);
            yield return Picture(name);
        }
        explosion.Destroy();
        Soot(new Vector3(1.5f, 0, 4), -Vector3.UnitY, 4);
        Soot(new Vector3(6, 1, 13.5f), new Vector3(0.4f, 0, 1), 2.5f);
        yield return Picture("soot");

        Screen(new Vector3(0, 0, 5));
        yield return Wait.Seconds(2);
        yield return Picture("screen0");
        yield return Wait.Seconds(8);
        yield return Picture("screen1");
        Check(World.All<Particles>().ToList().Sum(one => one.Count) > 200, "there is hardly any smoke");
        eye.Node.Position = new Vector3(1, 1.65f, 1);
        yield return Picture("inside");
        eye.Node.Position = new Vector3(0, 1.65f, -9);

        foreach (var one in World.All<Particles>().ToList()) one.Node.Destroy();
        Rain();
        yield return Wait.Seconds(1);
        yield return Picture("rain");
    }
}

using System.Collections;

namespace Lorvex.Stages;

/// <summary>A workshop hall under the ground, lit by forty lamps and by no sun.</summary>
public sealed class RoomStage : Stage
{
    const float Long = 30;
    const float Wide = 16;
    const float High = 4.6f;
    const float Wall = 0.25f;
    const float Door = 2.2f;

    public override string Shows => "an indoor hall with 40 lamps, and nothing black";

    Camera eye = null!;
    int lamps;

    public override void Build()
    {
        var air = Surroundings.Scene;
        air.AmbientSky = new(0.2f, 0.205f, 0.21f);
        air.AmbientMiddle = new(0.2f, 0.195f, 0.185f);
        air.AmbientGround = new(0.17f, 0.16f, 0.145f);
        eye = new Node("eye").Add(new Camera { Clear = CameraClear.Color, FieldOfView = 62, Near = 0.03f });
        BuildWalls();
        BuildThings();
        BuildLamps();
        Look(new Vector3(-13.6f, 1.7f, -6.6f), new Vector3(4, 1.3f, 2.2f));
    }

    void Look(Vector3 from, Vector3 at) => eye.Node.SetPose(from, Rotations.Look(at - from));

    // ---- the building ----

    void BuildWalls()
    {
        var plaster = Made("plaster", new Color(0.84f, 0.85f, 0.82f));
        var floor = Made("concrete", new Color(0.6f, 0.59f, 0.56f), 0.5f);
        var low = Made("plaster", new Color(0.33f, 0.43f, 0.38f), 0.4f);
        Box(new(0, -0.1f, 0), new(Long + 12, 0.2f, Wide), floor);
        Box(new(0, High + 0.1f, 0), new(Long + 12, 0.2f, Wide), plaster);
        foreach (var side in new[] { -1, 1 })
        {
            Box(new(0, High / 2, side * (Wide + Wall) / 2), new(Long + 12, High, Wall), plaster);
            Box(new(0, 0.7f, side * (Wide - 0.02f) / 2), new(Long, 1.4f, 0.03f), low);
        }
        // at one end a guard's room with an open door
        Box(new(-Long / 2 - 6, High / 2, 0), new(Wall, High, Wide), plaster);
        Box(new(Long / 2, High / 2, 0), new(Wall, High, Wide), plaster);
        Box(new(-Long / 2, High / 2, -(Wide + Door) / 4 - 1.5f), new(Wall, High, (Wide - Door) / 2 - 3), plaster);
        Box(new(-Long / 2, High / 2, (Wide + Door) / 4 - 1.5f), new(Wall, High, (Wide - Door) / 2 + 3), plaster);
        Box(new(-Long / 2, High - 1.1f, -3), new(Wall, 2.2f, Door + 0.2f), plaster);
        for (var i = 0; i < 4; i++)
            foreach (var z in new[] { -2.9f, 2.9f })
            {
                Box(new(i * 7 - 10.5f, High / 2, z), new(0.45f, High, 0.45f), plaster);
                Box(new(i * 7 - 10.5f, 0.7f, z), new(0.47f, 1.4f, 0.47f), low);
            }
        for (var i = 0; i < 9; i++) Box(new(i * 3.5f - 14, High - 0.18f, 0), new(0.22f, 0.36f, Wide), plaster);
    }

    /// <summary>One of the workshop's finishes, in a colour.</summary>
    static Material Made(string of, Color color, float smoothness = 0.2f, float metallic = 0)
    {
        var material = new Material("Worn") { Color = color, Texture = Resources.Get<Texture>("Lorvex/Surfaces/" + of) };
        material.Set("_BumpMap", Resources.Get<Texture>($"Lorvex/Surfaces/{of}_normal"));
        material.Set("_Glossiness", smoothness);
        material.Set("_Metallic", metallic);
        return material;
    }

    /// <summary>With its picture equally large on every side: a mesh of its own.</summary>
    static void Box(Vector3 centre, Vector3 size, Material material)
    {
        var mesh = Shapes.Cube.Copy();
        for (var i = 0; i < mesh.Positions.Length; i++)
        {
            var at = mesh.Positions[i] * size;
            var outside = Vector3.Abs(mesh.Normals[i]);
            mesh.Positions[i] = at;
            at += centre;
            mesh.Uv[i] = (outside.X > 0.5f ? new Vector2(at.Z, at.Y) : outside.Y > 0.5f ? new Vector2(at.X, at.Z) : new Vector2(at.X, at.Y))
                * 0.3f;
        }
        mesh.RecalculateTangents();
        mesh.Changed();
        new Node("box") { Position = centre }.Add(new MeshRenderer { Mesh = mesh, Material = material });
    }

    static void BuildThings()
    {
        var wood = Made("planks", new Color(0.6f, 0.46f, 0.31f));
        var olive = Made("wood", new Color(0.36f, 0.39f, 0.24f), 0.3f);
        var steel = Made("steel", new Color(0.5f, 0.51f, 0.52f), 0.6f, 0.8f);
        var random = new Random(5);
        for (var i = 0; i < 5; i++)
        {
            var x = i * 4.4f - 7;
            Box(new(x, 0.84f, Wide / 2 - 0.7f), new(2.6f, 0.08f, 0.9f), wood);
            foreach (var leg in new[] { -1.15f, 1.15f }) Box(new(x + leg, 0.4f, Wide / 2 - 0.7f), new(0.1f, 0.8f, 0.8f), steel);
            var rifle = Resources.Need<Model>("Lorvex/Weapons/" + new[] { "ak74n", "akm", "g3", "kar98k", "asval" }[i]).Spawn();
            rifle.SetPose(new Vector3(x, 0.91f, Wide / 2 - 0.7f), Rotations.Euler(0, 80 + random.Next(20), 90));
        }
        for (var i = 0; i < 22; i++)
        {
            var size = new Vector3(0.9f, 0.42f, 0.55f);
            Box(new(9.5f + i % 4 * 1.15f, 0.21f + i / 8 * 0.43f, -5 + i / 4 % 2 * 0.7f), size, i % 3 == 0 ? wood : olive);
        }
        foreach (var (x, z, heading, side) in new[] { (-4.6f, 4.9f, 20f, 0), (-3.4f, 5.2f, 250, 0),
            (1.2f, -0.4f, 300, 0), (6.5f, 4.6f, 10, 0) })
        {
            var soldier = LXWardrobe.Make(side, (int)heading);
            soldier.SetPose(new Vector3(x, 0, z), Rotations.Euler(0, heading, 0));
            new Rig(soldier).Pose(Recruits.Move("idle"), x);
        }
    }

    // ---- the light ----

    void BuildLamps()
    {
        // tubes under the ceiling, bowls along the walls, a lamp over each bench, a red one above the door
        for (var i = 0; i < 16; i++)
            Lamp(new(i / 2 * 3.5f - 12.2f, High - 0.42f, i % 2 * 5.8f - 2.9f), new Color(0.93f, 0.97f, 1), 0.8f, 8.5f,
                new(1.25f, 0.05f, 0.14f));
        for (var i = 0; i < 16; i++)
            Lamp(new(i / 2 * 3.9f - 13.6f, 2.7f, (i % 2 * 2 - 1) * (Wide / 2 - 0.22f)), new Color(1, 0.78f, 0.5f), 0.45f, 5,
                new(0.16f, 0.16f, 0.16f));
        for (var i = 0; i < 5; i++)
        {
            var lamp = Lamp(new(i * 4.4f - 7, 2, Wide / 2 - 0.8f), new Color(1, 0.85f, 0.62f), 1.6f, 4.5f, new(0.3f, 0.06f, 0.3f));
            lamp.Kind = LightKind.Spot;
            lamp.SpotAngle = 105;
            lamp.Node.Rotation = Rotations.Euler(90, 0, 0);
        }
        Lamp(new(-Long / 2 + 0.3f, 2.9f, -3), new Color(1, 0.12f, 0.06f), 1.2f, 4, new(0.12f, 0.1f, 0.2f));
        Lamp(new(-Long / 2 - 3, 2.6f, -3), new Color(1, 0.8f, 0.55f), 1.1f, 9, new(0.18f, 0.18f, 0.18f));
        Lamp(new(12.5f, 2.4f, -Wide / 2 + 0.3f), new Color(0.4f, 1, 0.5f), 0.7f, 3.5f, new(0.3f, 0.14f, 0.06f));
    }

    Light Lamp(Vector3 at, Color color, float strength, float range, Vector3 size)
    {
        lamps++;
        var lamp = new Node("lamp") { Position = at - new Vector3(0, size.Y / 2 + 0.03f, 0) }.Add(new Light
        {
            Color = color,
            Intensity = strength,
            Range = range,
        });
        new Node("glass") { Position = at, LocalScale = size }.Add(new MeshRenderer
        {
            Mesh = size.X == size.Y ? Shapes.Sphere : Shapes.Cube,
            Shadows = ShadowMode.Off,
            Material = new Material("Unlit") { Color = color * 1.6f },
        });
        return lamp;
    }

    public override IEnumerator Play()
    {
        yield return null;
        yield return Picture("hall");
        Look(new Vector3(-2.2f, 1.65f, 3), new Vector3(-6.8f, 1, 7.6f));
        yield return Picture("bench");
        Look(new Vector3(9, 1.7f, -6), new Vector3(-15, 1.4f, -2.6f));
        yield return Picture("door");

        Check(lamps == 40, $"{lamps} lamps");
        var (hall, dark) = Measure(new Vector3(-13.6f, 1.7f, -6.6f), new Vector3(4, 1.3f, 2.2f));
        Check(dark < 0.01f, $"{dark:p0} of the hall is black");
        Result = $"{lamps} lamps, mean brightness {hall:0}";
    }

    /// <summary>Mean brightness, 0 to 255, and how much of the picture is black.</summary>
    (float Mean, float Black) Measure(Vector3 from, Vector3 at)
    {
        Look(from, at);
        var seen = BrightnessOf(eye);
        return ((float)seen.Average(static light => light), (float)seen.Count(static light => light < 10) / seen.Length);
    }
}

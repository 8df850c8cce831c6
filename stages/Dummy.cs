namespace Lorvex.Stages;

/// <summary>A person of clay for stages about many people: 16 bones, five pieces that hang on them, a walk.</summary>
static class Dummy
{
    // bone, parent, joint
    static readonly (string Name, string Parent, Vector3 At)[] bones =
    [
        ("Hips", "", new(0, 1, 0)), ("Spine", "Hips", new(0, 1.1f, 0)), ("Head", "Spine", new(0, 1.52f, 0)),
        .. Both("Arm", "Spine", new(0.2f, 1.44f, 0)), .. Both("ForeArm", "Arm", new(0.24f, 1.13f, 0)), .. Both("Hand", "ForeArm", new(0.26f, 0.86f, 0)),
        .. Both("UpLeg", "Hips", new(0.1f, 0.94f, 0)), .. Both("Leg", "UpLeg", new(0.1f, 0.51f, 0)), .. Both("Foot", "Leg", new(0.1f, 0.09f, 0)),
    ];

    static IEnumerable<(string, string, Vector3)> Both(string name, string parent, Vector3 at) =>
        new[] { ("Left", -1), ("Right", 1) }.Select(side => (side.Item1 + name, parent is "Hips" or "Spine" ? parent : side.Item1 + parent, at with { X = at.X * side.Item2 }));

    /// <summary>Jacket, trousers, head, helmet and vest: five renderers on one skeleton.</summary>
    public static Model Make()
    {
        var model = new Model { Parts = [new() { Name = "figure" }] };
        foreach (var (name, parent, at) in bones)
            model.Parts.Add(new()
            {
                Name = name, Parent = parent == "" ? 0 : 1 + Array.FindIndex(bones, bone => bone.Name == parent),
                Position = parent == "" ? at : at - bones.First(bone => bone.Name == parent).At,
            });

        var (cloth, skin) = (new Material("Standard") { Name = "cloth" }, new Material("Standard") { Name = "skin" });
        cloth.Set("_Glossiness", 0.15f);
        skin.Set("_Glossiness", 0.35f);
        var (olive, sand, steel) = (new Color(0.38f, 0.39f, 0.27f), new Color(0.48f, 0.41f, 0.3f), new Color(0.3f, 0.32f, 0.25f));

        var jacket = new Clay(olive);
        jacket.Roll(Vector3.UnitX * 1.35f, (0.93f, 0.125f, "Hips"), (1.08f, 0.12f, "Spine"), (1.25f, 0.135f, "Spine"), (1.4f, 0.14f, "Spine"), (1.47f, 0.1f, "Spine"), (1.51f, 0.045f, "Spine"));
        foreach (var side in new[] { "Left", "Right" })
            jacket.Limb((side + "Arm", 0.075f), (side + "ForeArm", 0.05f), (side + "Hand", 0.038f));
        var trousers = new Clay(sand);
        trousers.Roll(Vector3.UnitX * 1.35f, (0.84f, 0.03f, "Hips"), (0.87f, 0.09f, "Hips"), (0.94f, 0.118f, "Hips"), (1.06f, 0.11f, "Hips"));
        foreach (var side in new[] { "Left", "Right" })
        {
            trousers.Limb((side + "UpLeg", 0.098f), (side + "Leg", 0.066f), (side + "Foot", 0.05f));
            trousers.Ball(side + "Foot", new Vector3(0, -0.045f, 0.06f), new Vector3(0.05f, 0.05f, 0.145f), new Color(0.2f, 0.17f, 0.14f));
        }
        var head = new Clay(new Color(0.78f, 0.6f, 0.48f));
        head.Ball("Head", new Vector3(0, 0.14f, 0.01f), new Vector3(0.078f, 0.115f, 0.098f));
        head.Ball("Head", new Vector3(0, 0.115f, 0.105f), new Vector3(0.013f, 0.02f, 0.017f));
        head.Ball("Head", new Vector3(0, 0.01f, -0.01f), new Vector3(0.052f, 0.08f, 0.055f));
        foreach (var side in new[] { "Left", "Right" }) head.Ball(side + "Hand", new Vector3(0, -0.07f, 0.01f), new Vector3(0.03f, 0.085f, 0.045f));
        var helmet = new Clay(steel);
        helmet.Ball("Head", new Vector3(0, 0.185f, -0.008f), new Vector3(0.112f, 0.1f, 0.13f));
        var vest = new Clay(steel);
        vest.Roll(Vector3.UnitX * 1.2f, (1.1f, 0.13f, "Spine"), (1.11f, 0.155f, "Spine"), (1.4f, 0.16f, "Spine"), (1.42f, 0.13f, "Spine"));
        for (var i = -1; i <= 1; i++) vest.Ball("Spine", new Vector3(i * 0.09f, 0.08f, 0.16f), new Vector3(0.042f, 0.07f, 0.03f), sand);

        foreach (var (name, clay, material) in new[] { ("jacket", jacket, cloth), ("trousers", trousers, cloth), ("head", head, skin), ("helmet", helmet, cloth), ("vest", vest, cloth) })
            model.Parts.Add(new() { Name = name, Parent = 0, Mesh = clay.Mesh(name), Materials = [material], Bones = [.. Enumerable.Range(1, bones.Length)] });
        return model;
    }

    /// <summary>Two steps in a second, 1.4 m/s.</summary>
    public static Clip Walk()
    {
        const int frames = 30;
        var tracks = new Dictionary<string, Quaternion[]>();
        var hips = new Vector3[frames + 1];
        for (var i = 0; i <= frames; i++)
        {
            var t = i * MathF.Tau / frames;
            hips[i] = new Vector3(0.018f * MathF.Sin(t), 0.985f + 0.018f * MathF.Cos(2 * t + 0.4f), 0);
            Turn("Hips", 0, -6 * MathF.Sin(t), 2 * MathF.Sin(t));
            Turn("Spine", 4, 11 * MathF.Sin(t), -2 * MathF.Sin(t));
            Turn("Head", -3, -5 * MathF.Sin(t), 0);
            foreach (var (side, phase) in new[] { ("Left", 0f), ("Right", MathF.PI) })
            {
                var s = t + phase;
                // forward is a negative pitch for what hangs down
                Turn(side + "UpLeg", -6 - 25 * MathF.Sin(s), 0, 0);
                Turn(side + "Leg", 8 + 52 * MathF.Pow(MathF.Max(0, MathF.Cos(s - 0.35f)), 1.6f), 0, 0);
                Turn(side + "Foot", -4 + 14 * MathF.Sin(s + 0.6f), 0, 0);
                Turn(side + "Arm", 4 + 22 * MathF.Sin(s), 0, side == "Left" ? -2 : 2);
                Turn(side + "ForeArm", -24 + 10 * MathF.Sin(s), 0, 0);
            }

            void Turn(string bone, float pitch, float yaw, float roll)
            {
                if (!tracks.TryGetValue(bone, out var keys)) tracks[bone] = keys = new Quaternion[frames + 1];
                keys[i] = Rotations.Euler(pitch, yaw, roll);
            }
        }
        return new Clip { Name = "walk", Length = 1, Tracks = [.. tracks.Select(track => new Clip.Track(track.Key, track.Value, track.Key == "Hips" ? hips : []))] };
    }

    /// <summary>Rings of corners between soft ends, each ring on its bones.</summary>
    sealed class Clay(Color usual)
    {
        const int Around = 14;

        readonly List<Vector3> positions = [];
        readonly List<Vector4> colors = [];
        readonly List<BoneWeight> weights = [];
        readonly List<int> triangles = [];

        static int Bone(string name) => Array.FindIndex(bones, bone => bone.Name == name);

        void Ring(Vector3 centre, Vector3 right, Vector3 forward, BoneWeight weight, Color color, bool first)
        {
            var start = positions.Count;
            for (var i = 0; i < Around; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / Around);
                positions.Add(centre + right * cos + forward * sin);
                colors.Add(color.ToLinear());
                weights.Add(weight);
                if (first) continue;
                var (a, b) = (start + i, start + (i + 1) % Around);
                triangles.AddRange([a - Around, a, b - Around, b - Around, a, b]);
            }
        }

        /// <summary>Upright, wider than deep: heights, radii and bones from below.</summary>
        public void Roll(Vector3 wide, params (float Height, float Radius, string Bone)[] rings)
        {
            for (var i = 0; i < rings.Length; i++)
                Ring(new Vector3(0, rings[i].Height, 0), Vector3.UnitX * rings[i].Radius * wide.X, Vector3.UnitZ * rings[i].Radius, BoneWeight.Only(Bone(rings[i].Bone)), usual, i == 0);
        }

        /// <summary>Along three joints; the rings around the middle one belong to both bones.</summary>
        public void Limb((string Bone, float Radius) start, (string Bone, float Radius) middle, (string Bone, float Radius) end)
        {
            var (a, b, c) = (bones[Bone(start.Bone)].At, bones[Bone(middle.Bone)].At, bones[Bone(end.Bone)].At);
            for (var i = -2; i <= 12; i++)
            {
                var t = Math.Clamp(i / 5f, 0, 2);
                var at = t < 1 ? Vector3.Lerp(a, b, t) : Vector3.Lerp(b, c, t - 1);
                var radius = t < 1 ? float.Lerp(start.Radius, middle.Radius, t) : float.Lerp(middle.Radius, end.Radius, t - 1);
                // round shoulders and hips, calves
                if (i < 0) (at, radius) = (at + Vector3.UnitY * start.Radius * (i == -2 ? 0.75f : 0.45f), radius * (i == -2 ? 0.3f : 0.85f));
                if (t is > 1 and < 1.7f) radius *= 1.1f;
                if (i > 10) (at, radius) = (at - Vector3.UnitY * 0.01f * (i - 10), radius * (i == 12 ? 0.1f : 0.8f));
                var lower = Smooth.Step((t - 0.8f) / 0.4f);
                Ring(at, Vector3.UnitX * radius, Vector3.UnitZ * radius, new BoneWeight(Bone(start.Bone), Bone(middle.Bone), 0, 0, new Vector4(1 - lower, lower, 0, 0)), usual, i == -2);
            }
        }

        public void Ball(string bone, Vector3 centre, Vector3 size, Color? color = null)
        {
            for (var i = 0; i <= 10; i++)
            {
                var (sin, cos) = MathF.SinCos((i / 10f * 0.98f + 0.01f) * MathF.PI);
                Ring(bones[Bone(bone)].At + centre - Vector3.UnitY * size.Y * cos, Vector3.UnitX * size.X * sin, Vector3.UnitZ * size.Z * sin, BoneWeight.Only(Bone(bone)), color ?? usual, i == 0);
            }
        }

        public Mesh Mesh(string name)
        {
            var mesh = new Mesh
            {
                Name = name, Positions = [.. positions], Colors = [.. colors], Weights = [.. weights], Parts = [[.. triangles]],
                BindPoses = [.. bones.Select(bone => Matrix4x4.CreateTranslation(-bone.At))],
            };
            mesh.RecalculateNormals();
            mesh.Changed();
            return mesh;
        }
    }
}

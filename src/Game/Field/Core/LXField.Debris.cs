namespace Lorvex;

/// <summary>Lying logs, stumps and branches: cover for whoever lies behind them, so a server has them too.</summary>
public sealed partial class LXField
{
    void PlantDebris()
    {
        if (debris.Count == 0) return;
        var node = new Node("LX debris", root);
        var scatter = new Scatter(this);
        var small = debris.FindAll(model => model.Name.StartsWith("lx_branch_", StringComparison.Ordinal));
        var large = debris.Except(small).ToList();
        var count = 0;
        for (var tries = Plan.Plants.Debris; tries > 0; tries--)
        {
            var kinds = small.Count == 0 ? large : large.Count == 0 || Draw() < 0.45f ? small : large;
            var kind = kinds[rng.Next(kinds.Count)];
            var u = Draw() < 0.6f ? F0 + 10 + (F1 - F0 - 20) * Draw() : uMin + 25 + (uMax - uMin - 50) * Draw();
            var v = vMin + 16 + (vMax - vMin - 32) * Draw();
            var size = SizeOf(kind);
            var half = MathF.Max(size.X, size.Z) / 2;
            if (OnRoad(u, v, half + 1) || NearHouse(u, v, half + 1.5f) || NearProps(u, v, half + 1)
                || InTrench(World(u, v, 0), half + 1.2f)) continue;

            var yaw = Draw() * 360;
            var (low, high) = Around(u, v, 0.8f * half);
            if (high - low > 1.2f) continue;
            var scale = 0.85f + 0.3f * Draw();
            var place = World(u, v, low - (kinds == small ? 0.05f : 0.12f));
            if (!Headless) scatter.Add(kind, Placed(place, yaw, scale));
            AddSolid(kind, "LX debris collider", node, place, yaw, scale);
            Occupy(place);
            Remember(place, yaw);
            count++;
        }
        scatter.Emit(node, "LX debris", shadows: true);
        Log.Info($"[LX] champ de tranchées : {count} souches, troncs couchés et branches");
    }

    /// <summary>The lowest and highest ground at a place and on a circle about it.</summary>
    (float Low, float High) Around(float u, float v, float radius)
    {
        var (low, high) = (HeightAt(u, v), HeightAt(u, v));
        for (var k = 0; k < 8; k++)
        {
            var angle = k * MathF.PI / 4;
            var h = HeightAt(u + radius * DetMath.Cos(angle), v + radius * DetMath.Sin(angle));
            (low, high) = (MathF.Min(low, h), MathF.Max(high, h));
        }
        return (low, high);
    }

    static Matrix4x4 Placed(Vector3 place, float yaw, float scale) =>
        Matrix4x4.CreateScale(scale) * Matrix4x4.CreateRotationY(yaw * Angles.ToRadians) * Matrix4x4.CreateTranslation(place);

    /// <summary>Plants are drawn by the thousand, but each one that stops a bullet has its own shape.</summary>
    static void AddSolid(Model kind, string name, Node parent, Vector3 place, float yaw, float scale)
    {
        if (kind.Parts[0].Solids is not [{ } solid, ..]) return;
        var node = new Node(name, parent) { Static = true, LocalScale = new Vector3(scale) };
        node.SetLocalPose(place, Rotations.Euler(0, yaw, 0));
        if (solid.Shape == Model.SolidShape.Box)
        {
            var box = node.Add<BoxCollider>();
            (box.Center, box.Size) = (solid.Centre, solid.Size);
        }
        else
        {
            var trunk = node.Add<CapsuleCollider>();
            (trunk.Center, trunk.Radius, trunk.Height) = (solid.Centre, solid.Size.X / 2, solid.Size.Y);
        }
    }

    /// <summary>A model's measured size, else that of its mesh.</summary>
    static Vector3 SizeOf(Model model) =>
        model.Numbers.TryGetValue("SizeX", out var x)
            ? new Vector3(x, model.Numbers.GetValueOrDefault("SizeY"), model.Numbers.GetValueOrDefault("SizeZ"))
        : model.Parts is [{ Mesh: { } mesh }, ..] ? mesh.Bounds.Size : new Vector3(20, 20, 15);

    // ---- what two machines compare ----

    /// <summary>Of the ground and everything that stands on it: equal on every machine, or something is wrong.</summary>
    public ulong Fingerprint
    {
        get
        {
            var sum = fingerprint;
            if (H != null)
                foreach (var grid in fine.OfType<HeightGrid>().Prepend(H))
                    foreach (var height in grid.Heights)
                        sum = Mixed(sum, height);
            return sum;
        }
    }

    void Remember(Vector3 place, float more) => fingerprint = Mixed(Mixed(Mixed(Mixed(fingerprint, place.X), place.Y), place.Z), more);

    static ulong Mixed(ulong sum, float value) => (sum ^ BitConverter.SingleToUInt32Bits(value)) * 0x100000001B3 + 0x9E3779B9;
}

using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>
/// The assault pack that hangs on a soldier's back, over his plates. Whatever he is dressed from, it fits: it is a model of its own with
/// the same bones. Cloth in shades of grey, because each side dyes it.
/// </summary>
static class Backpack
{
    static readonly float[] shares = [1, 0.3f];

    [Recipes]
    static IEnumerable<Recipe> Recipes() =>
    [
        new("Lorvex/Soldier2/SK_Military_Backpack1", work => work.Save(Build()), 3),
        new("Lorvex/Soldier2/backpack", work => work.Save(pack.Value.Sheet.Paint((_, spot) => Paint(spot), raised: true), solid: true), 3),
    ];

    static Model Build()
    {
        var model = Skeleton.ToModel("SK_Military_Backpack1");
        Mesh? mesh = null;
        foreach (var shape in pack.Value.Levels.Reverse())
        {
            var finer = shape.Copy().Change(corner => corner with { Weight = Figure.Stiff("Spine2") }).ToMesh("backpack", Figure.BindPoses);
            finer.Rougher = mesh;
            mesh = finer;
        }
        model.Parts.Add(new Model.Part { Name = "Backpack__backpack", Parent = 0, Bones = [.. Enumerable.Range(1, Skeleton.Bones.Length)],
            Mesh = mesh, Materials = [new Material("Standard") { Name = "backpack" }] });
        return model;
    }

    static readonly Shared<(Shape[] Levels, Sheet Sheet)> pack = new(() =>
    {
        var cut = Unrolls.Parcel;
        var near = Surface.Of(Form, new Bounds(new(-0.24f, 0.94f, -0.48f), new(0.24f, 1.60f, 0.24f)), 0.0040f, steep: 3)
            .Simplify(1900).Smooth(70);
        var levels = shares.Select((share, i) => i == 0 ? near : near.Copy().Weld().Simplify((int)(near.TriangleCount * share)).Smooth(75))
            .ToArray();
        var sheet = new Sheet(1024);
        sheet.Add(new("pack", near, cut, Form));
        sheet.Pack();
        foreach (var level in levels[1..]) sheet.Lay("pack", level, cut);
        return (levels, sheet);
    });

    // ---- form ----

    const float Back = -0.178f;

    static float Form(Vector3 p)
    {
        var q = new Vector3(MathF.Abs(p.X), p.Y, p.Z);
        return MathF.Min(Bag(p, q), Harness(p, q));
    }

    /// <summary>Stuffed full: flat against the back, round behind, with a lid and pockets.</summary>
    static float Bag(Vector3 p, Vector3 q)
    {
        // it sags: wider below
        var low = Smooth(1.45f, 1.10f, p.Y);
        var main = Fields.Box(q, new(0, 1.255f, Back - 0.055f), new(0.132f + 0.018f * low, 0.215f, 0.107f + 0.012f * low), 0.046f);
        var pocket = Fields.Box(q, new(0, 1.170f, Back - 0.190f), new(0.108f, 0.098f, 0.036f), 0.026f);
        var side = Fields.Box(q, new(0.163f, 1.150f, Back - 0.080f), new(0.030f, 0.092f, 0.056f), 0.024f);
        var all = MathF.Min(Fields.Blend(main, pocket, 0.010f), side);
        if (all > 0.05f) return all;
        // it leans on his plates and takes their shape
        if (p.Z > Back - 0.03f) all = Fields.Cut(all, Vest.Armour.Form(p) - 0.003f, 0.006f);
        // the lid lies over its mouth
        var lid = Fields.Box(q, new(0, 1.452f, Back - 0.084f), new(0.142f, 0.044f, 0.090f), 0.034f);
        all = MathF.Min(all, lid + 0.0016f * Noise.Hills(p * 30));
        // cloth: broad hollows, short creases toward the seams
        all += 0.0052f * Noise.Hills(p * new Vector3(11, 15, 11)) + 0.0020f * Noise.Hills(p * new Vector3(30, 46, 30));
        // a zip around the pocket, webbing sewn across it
        all += 0.0020f * MathF.Exp(-MathF.Pow((pocket - 0.002f) / 0.0022f, 2)) * Smooth(Back - 0.16f, Back - 0.17f, p.Z);
        var row = (p.Y - 1.095f) / 0.038f;
        if (p.Z < Back - 0.205f && q.X < 0.090f && row is > 0 and < 4 && MathF.Abs(row - MathF.Floor(row) - 0.5f) < 0.32f)
            all -= MathF.Abs(p.X / 0.038f - MathF.Floor(p.X / 0.038f) - 0.5f) > 0.44f ? 0.0006f : 0.0026f;
        // two straps pull it together from the lid down
        return all - 0.0030f * Smooth(0.0135f, 0.0118f, MathF.Abs(q.X - 0.118f)) * Smooth(Back - 0.06f, Back - 0.09f, p.Z);
    }

    /// <summary>Padded over the shoulders, then webbing back under the arms; a loop to carry it by.</summary>
    static float Harness(Vector3 p, Vector3 q)
    {
        var loop = MathF.Max(Fields.Shell(new Vector2(p.X, p.Y - 1.478f).Length() - 0.040f, 0.0090f),
            MathF.Abs(p.Z - Back + 0.004f) - 0.012f);
        loop = MathF.Max(loop, 1.47f - p.Y);
        var worn = Vest.Armour.Form(p);
        if (MathF.Abs(worn) > 0.06f) return MathF.Min(loop, MathF.Max(0.02f, MathF.Abs(worn) - 0.03f));
        var strap = MathF.Max(Fields.Shell(worn - 0.0085f, 0.013f), MathF.Abs(q.X - 0.104f - 0.05f * MathF.Max(0, 1.36f - p.Y)) - 0.0290f);
        strap = MathF.Max(strap, (p.Z > 0 ? 1.235f : 1.40f) - p.Y);
        var tail = MathF.Max(Fields.Shell(worn - 0.0055f, 0.0095f),
            MathF.Abs(p.Y - 1.215f - 0.35f * (q.X - 0.11f) * (p.Z > 0 ? -1 : 0)) - 0.0125f);
        tail = MathF.Max(tail, 0.095f - q.X);
        return MathF.Min(loop, MathF.Min(strap, tail));
    }

    // ---- cloth ----

    static Vector3 Paint(Spot spot)
    {
        var thread = MathF.Min(MathF.Abs(spot.Flat.X / 0.004f % 1), MathF.Abs(spot.Flat.Y / 0.004f % 1));
        var cloth = new Vector3(0.45f, 0.45f, 0.43f) * (thread < 0.14f ? 0.97f : 1);
        // straps and loops are a little darker than the bag
        if (spot.At.Z > Back + 0.01f || MathF.Abs(MathF.Abs(spot.At.X) - 0.118f) < 0.012f && spot.At.Z < Back - 0.08f) cloth *= 0.78f;
        return Dyes.Weathered(cloth, spot, 0, 1.1f);
    }
}

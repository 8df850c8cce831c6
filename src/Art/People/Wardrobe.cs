using System.Collections.Concurrent;

namespace Lorvex.Art;

/// <summary>
/// Everything that soldiers can wear: what it is made of, how it is laid out on textures, which of it belongs to which module.
/// New clothes are a row here and a form in <see cref="Cloth"/> or <see cref="Headgear"/>.
/// </summary>
static class Wardrobe
{
    public const int SheetSize = 1024, Levels = 3;

    /// <summary>Share of the triangles that is left at each distance.</summary>
    static readonly float[] shares = [1, 0.36f, 0.11f];

    /// <summary>One piece in three degrees of detail, with its place on a texture.</summary>
    public sealed record Piece(Shape[] Shapes, Sheet Sheet);

    // ---- forms ----

    /// <summary>A row of the wardrobe. Bounds are those of the right side where <paramref name="Twin"/> is set.</summary>
    /// <param name="Like">It looks so much like this other row that it shares its place on the texture.</param>
    sealed record Row(string Name, string Sheet, Func<Shape> Make, Unroll Unroll, Func<Vector3, float>? Form = null, bool Twin = false, float Room = 1, string? Like = null);

    static Vector3 J(string joint) => Figure.At(joint);

    /// <summary>Sculpted finely, then taken down to so many triangles.</summary>
    static Func<Shape> Sculpt(Func<Vector3, float> form, Vector3 min, Vector3 max, float cell, int triangles, bool limbs = false, Predicate<Vector3>? hidden = null, float crease = 180, Func<Vector3, float>? care = null, bool fingers = false) => () =>
    {
        var shape = Surface.Of(form, new Bounds(min, max), cell);
        if (hidden != null) shape.Drop(hidden).Weld();
        if (limbs) shape.ScoreLimbs();
        if (fingers) shape.ScoreFingers();
        return shape.Simplify(triangles, care).Smooth(crease);
    };

    static readonly Vector3 handMin = Vector3.Min(J("RightHand"), J("RightHandPinky4")) - new Vector3(0.05f, 0.03f, 0.06f);
    static readonly Vector3 handMax = Vector3.Max(J("RightHand"), J("RightHandMiddle4")) + new Vector3(0.04f, 0.10f, 0.10f);

    static readonly Vector3 along = (J("RightHandMiddle1") - J("RightHand")).Normalised;
    static readonly Unroll handHalves = Unrolls.Halves(Vector3.Cross(along, Vector3.UnitZ.OnPlane(along).Normalised), along);

    /// <summary>Shoulders and upper arms go together, like a raglan; forearms, and the trunk.</summary>
    static readonly Unroll shirtOutside = Unrolls.Split(p => MathF.Abs(p.X) - 0.150f < (1.42f - p.Y) * 0.28f ? 0 : (p.X > 0 ? 1 : 2) + (BelowElbow(p) ? 2 : 0),
        Unrolls.Bottle(new(0, 0.8f, 0), new(0, 1.6f, 0), Vector3.UnitZ, 0.155f),
        Unrolls.Bottle(J("RightArm") * 2 - J("RightForeArm"), J("RightForeArm"), Vector3.UnitZ, 0.060f),
        Unrolls.Bottle(J("LeftArm") * 2 - J("LeftForeArm"), J("LeftForeArm"), Vector3.UnitZ, 0.060f),
        Unrolls.Bottle(J("RightForeArm"), J("RightHand"), Vector3.UnitZ, 0.052f),
        Unrolls.Bottle(J("LeftForeArm"), J("LeftHand"), Vector3.UnitZ, 0.052f));

    static bool BelowElbow(Vector3 p)
    {
        var (shoulder, elbow, wrist) = (J("RightArm"), J("RightForeArm"), J("RightHand"));
        return Vector3.Dot(new Vector3(MathF.Abs(p.X), p.Y, p.Z) - elbow, (elbow - shoulder).Normalised + (wrist - elbow).Normalised) > 0.02f;
    }

    static readonly Unroll collarInside = Unrolls.Bottle(new(0, 1.4f, 0), new(0, 1.6f, 0), Vector3.UnitZ, 0.07f, 30);

    static readonly Unroll shirtCut = (corner, centre, normal) =>
        (centre.Y > 1.46f && MathF.Abs(centre.X) < 0.12f && Vector3.Dot(normal.Flat, centre.Flat) < 0 ? collarInside : shirtOutside)(corner, centre, normal);

    static readonly Unroll trouserCut = Unrolls.Split(p => p.X > 0 ? 0 : 1,
        Unrolls.Bottle(new(0.075f, 1.05f, 0), J("RightFoot"), new(0.5f, 0, 1), 0.085f), Unrolls.Bottle(new(-0.075f, 1.05f, 0), J("LeftFoot"), new(-0.5f, 0, 1), 0.085f));

    static readonly Unroll vestLabel = Unrolls.Bottle(new(0, 1, 0), new(0, 1.6f, 0), Vector3.UnitZ, 0.165f);
    static readonly Unroll headLabel = Unrolls.Bottle(new(0, 1.5f, 0.01f), new(0, 1.8f, 0.01f), Vector3.UnitZ, 0.080f);

    /// <summary>Around the trunk like a label, the shoulders seen from above.</summary>
    static readonly Unroll vestCut = (corner, centre, normal) =>
        centre.Y > 1.44f && normal.Y > 0.5f ? (corner.X > 0 ? 1 : 2, new(corner.X, corner.Z * 1.2f)) : vestLabel(corner, centre, normal);

    /// <summary>The shaft with the heel is one tube, the foot another.</summary>
    static readonly Unroll bootCut = Unrolls.Split(p => p.Y > J("RightFoot").Y - 0.015f + 0.5f * p.Z ? 0 : 1,
        Unrolls.Bottle(J("RightFoot"), J("RightFoot") + Vector3.UnitY, Vector3.UnitZ, 0.050f),
        Unrolls.Bottle(J("RightFoot") + new Vector3(0, -0.062f, -0.1f), J("RightFoot") + new Vector3(0, -0.062f, 0.2f), Vector3.UnitY, 0.048f));

    static bool InHead(Vector3 p) => p.Y < 1.50f;

    static readonly Row[] rows =
    [
        new("shirt", "shirt", Sculpt(p => Cloth.Shirt(p, true), new(-0.62f, 0.97f, -0.18f), new(0.62f, 1.58f, 0.26f), 0.0065f, 1640, limbs: true, hidden: p => p.Y < 0.985f), shirtCut, p => Cloth.Shirt(p, true)),
        new("jacket", "jacket", Sculpt(p => Cloth.Shirt(p, false), new(-0.62f, 0.84f, -0.20f), new(0.62f, 1.58f, 0.26f), 0.0065f, 1900, limbs: true), shirtCut, p => Cloth.Shirt(p, false)),
        new("rolled", "shirt", Sculpt(p => Cloth.Shirt(p, true, true), new(-0.62f, 0.97f, -0.18f), new(0.62f, 1.58f, 0.26f), 0.0065f, 1700, limbs: true, hidden: p => p.Y < 0.985f), shirtCut, Like: "shirt"),
        new("rolledjacket", "jacket", Sculpt(p => Cloth.Shirt(p, false, true), new(-0.62f, 0.84f, -0.20f), new(0.62f, 1.58f, 0.26f), 0.0065f, 1850, limbs: true), shirtCut, Like: "jacket"),
        new("trousers", "trousers", Sculpt(p => Cloth.Trousers(p), new(-0.35f, 0.12f, -0.2f), new(0.35f, 1.06f, 0.2f), 0.0065f, 1900, limbs: true), trouserCut, p => Cloth.Trousers(p)),
        new("inboots", "trousers", Sculpt(p => Cloth.Trousers(p, true), new(-0.35f, 0.18f, -0.2f), new(0.35f, 1.06f, 0.2f), 0.0065f, 1800, limbs: true), trouserCut, Like: "trousers"),
        new("kneepads", "trousers", Sculpt(Cloth.KneePad, new(0.04f, 0.38f, 0), new(0.28f, 0.64f, 0.2f), 0.0045f, 130, crease: 60), Unrolls.Parcel, Cloth.KneePad, Twin: true),
        new("boots", "trousers", Sculpt(Cloth.Boot, new(0.08f, -0.01f, -0.12f), new(0.30f, 0.26f, 0.22f), 0.0038f, 480, limbs: true, crease: 60), bootCut, Cloth.Boot, Twin: true, Room: 0.9f),
        new("gloves", "gloves", Sculpt(p => Flesh.Hand(p, 0.0014f), handMin, handMax, 0.0030f, 640, limbs: true, fingers: true), handHalves, p => Flesh.Hand(p, 0.0014f), Twin: true),
        new("knuckles", "gloves", Sculpt(Flesh.Knuckles, handMin, handMax, 0.0022f, 70, hidden: p => Flesh.Hand(p, 0.001f) < 0, crease: 60), Unrolls.Parcel, Flesh.Knuckles, Twin: true),
        new("forearms", "arms", Sculpt(Flesh.Forearm, Vector3.Min(J("RightHand"), J("RightForeArm")) - new Vector3(0.06f), Vector3.Max(J("RightHand"), J("RightForeArm")) + new Vector3(0.06f), 0.0050f, 160, limbs: true),
            Unrolls.Bottle(J("RightForeArm"), J("RightHand"), Vector3.UnitZ, 0.040f), Flesh.Forearm, Twin: true, Room: 0.5f),
        new("hands", "arms", Sculpt(p => Flesh.Hand(p, 0), handMin, handMax, 0.0030f, 720, limbs: true, fingers: true), handHalves, p => Flesh.Hand(p, 0), Twin: true),

        new("head", "face", Sculpt(Flesh.Head, new(-0.1f, 1.47f, -0.13f), new(0.1f, 1.82f, 0.15f), 0.0026f, 2400, limbs: true, hidden: InHead, care: p => p.Z > 0.05f && p.Y > 1.6f ? 6 : MathF.Abs(p.X) > 0.073f ? 8 : 1), headLabel, Flesh.Head),
        // what a mask leaves of a face
        new("eyes", "face", Sculpt(Flesh.Head, new(-0.1f, 1.64f, 0.02f), new(0.1f, 1.76f, 0.15f), 0.0025f, 400, hidden: p => Fields.Egg(new(MathF.Abs(p.X), p.Y, p.Z), Flesh.Centre + new Vector3(0, 0.006f, 0.090f), new(0.0605f, 0.0205f, 0.064f)) > 0 || Headgear.Balaclava(p) < -0.0025f, care: p => MathF.Abs(p.Y - 1.70f) < 0.012f ? 5 : 1), headLabel, Flesh.Head),
        new("upperhead", "face", Sculpt(Flesh.Head, new(-0.1f, 1.58f, -0.13f), new(0.1f, 1.82f, 0.15f), 0.0026f, 1600, hidden: Headgear.UnderDrawn, care: p => p.Z > 0.05f ? 6 : MathF.Abs(p.X) > 0.073f ? 8 : 1), headLabel, Like: "head"),
        new("openface", "face", Sculpt(Flesh.Head, new(-0.1f, 1.58f, 0.0f), new(0.1f, 1.78f, 0.15f), 0.0026f, 1300, hidden: p => Headgear.Balaclava(p, Headgear.Opening.Face) < -0.0025f, care: p => MathF.Abs(p.Y - 1.70f) < 0.012f ? 5 : 1), headLabel, Like: "head"),
        new("eyeball", "eye", () => Solids.Lathe(8, [.. Enumerable.Range(0, 6).Select(i => (MathF.Sin(i * MathF.PI / 8) * 0.0122f, MathF.Cos(i * MathF.PI / 8) * 0.0122f)).Reverse()])
            .Move(Flesh.Centre + new Vector3(Flesh.EyeSide, Flesh.EyeHeight, Flesh.EyeAhead)), (corner, _, _) => (0, new(-corner.X, corner.Y)), Twin: true),
        new("balaclava", "head", Sculpt(p => Headgear.Balaclava(p), new(-0.12f, 1.46f, -0.15f), new(0.12f, 1.83f, 0.16f), 0.0038f, 820, limbs: true, hidden: InHead), headLabel, p => Headgear.Balaclava(p)),
        .. new[] { Headgear.Opening.Holes, Headgear.Opening.Face, Headgear.Opening.Head }.Select(opening => new Row("balaclava" + opening, "head",
            Sculpt(p => Headgear.Balaclava(p, opening), new(-0.12f, 1.46f, -0.15f), new(0.12f, 1.83f, 0.16f), 0.0038f, opening == Headgear.Opening.Head ? 480 : 820, limbs: true, hidden: p => InHead(p) || opening == Headgear.Opening.Head && Flesh.Head(p) < -0.004f), headLabel, Like: "balaclava")),
        new("cap", "head", Sculpt(p => Headgear.Cap(p, true), new(-0.12f, 1.68f, -0.14f), new(0.12f, 1.84f, 0.2f), 0.0022f, 520, hidden: p => Flesh.Head(p) < -0.004f), Dome(), p => Headgear.Cap(p, true), Room: 0.7f),
        new("knitcap", "head", Sculpt(p => Headgear.Cap(p, false), new(-0.12f, 1.68f, -0.14f), new(0.12f, 1.85f, 0.14f), 0.0040f, 320, hidden: p => Flesh.Head(p) < -0.002f), Dome(), Like: "cap"),
        new("lamp", "head", HelmetParts.Lamp, Unrolls.Parcel, Room: 0.5f),
        new("goggles", "head", Sculpt(Headgear.Goggles, new(-0.1f, 1.65f, 0.02f), new(0.1f, 1.75f, 0.15f), 0.0022f, 240, crease: 60), Unrolls.Parcel, Headgear.Goggles, Room: 0.7f),
        new("lens", "glass", Sculpt(Headgear.Lens, new(-0.1f, 1.65f, 0.02f), new(0.1f, 1.75f, 0.15f), 0.0018f, 110, crease: 60), Unrolls.Parcel),
        new("nightvision", "head", HelmetParts.NightVision, Unrolls.Parcel, Room: 0.7f),
        new("boom", "head", HelmetParts.Boom, Unrolls.Parcel, Room: 0.4f),        new("helmet", "head", Sculpt(p => Headgear.Helmet(p, true), new(-0.14f, 1.64f, -0.15f), new(0.14f, 1.87f, 0.17f), 0.0038f, 600, crease: 50), Dome(), p => Headgear.Helmet(p, true)),
        new("cover", "head", Sculpt(Headgear.HelmetCover, new(-0.14f, 1.64f, -0.15f), new(0.14f, 1.87f, 0.17f), 0.0040f, 480, hidden: Headgear.UnderCover), Dome(), Headgear.HelmetCover),
        new("cups", "head", Sculpt(Headgear.EarCup, new(0.07f, 1.62f, -0.05f), new(0.14f, 1.78f, 0.06f), 0.0024f, 200, crease: 50), Unrolls.Parcel, Headgear.EarCup, Twin: true),
        new("frame", "head", Sculpt(Headgear.Frame, new(-0.1f, 1.66f, -0.06f), new(0.1f, 1.74f, 0.15f), 0.0020f, 130, crease: 60), Unrolls.Parcel, Headgear.Frame),
        new("pane", "glass", Sculpt(Headgear.Pane, new(-0.1f, 1.65f, 0.02f), new(0.1f, 1.74f, 0.15f), 0.0018f, 130, crease: 60), Unrolls.Parcel),
        new("chinstrap", "head", Straps.Chin, Unrolls.Parcel),
        new("bowl", "bowl", Sculpt(p => Headgear.Helmet(p, false), new(-0.14f, 1.62f, -0.15f), new(0.14f, 1.87f, 0.17f), 0.0038f, 850, crease: 50), Dome(), p => Headgear.Helmet(p, false)),
        new("bowlstrap", "bowl", Straps.Chin, Unrolls.Parcel),

        new("carrier", "vest", Sculpt(Vest.Carrier.Form, new(-0.26f, 1.06f, -0.22f), new(0.26f, 1.56f, 0.24f), 0.0055f, 1200, hidden: Beneath, crease: 60), vestCut, Vest.Carrier.Form),
        new("armour", "armour", Sculpt(Vest.Armour.Form, new(-0.26f, 1.02f, -0.22f), new(0.26f, 1.58f, 0.24f), 0.0055f, 1350, hidden: Beneath, crease: 60), vestCut, Vest.Armour.Form),
        .. new[] { ("assault", Vest.Assault, 1700), ("light", Vest.Light, 1150), ("rig", Vest.Rig, 800), ("highrig", Vest.HighRig, 900) }.Select(row => new Row(row.Item1, "armour",
            Sculpt(row.Item2.Form, new(-0.34f, 1.02f, -0.22f), new(0.34f, 1.58f, 0.24f), 0.0055f, row.Item3, hidden: Beneath, crease: 60), vestCut, Like: "armour")),
        new("belt", "vest", Straps.Belt, Unrolls.Bottle(new(0, 0.9f, 0), new(0, 1.1f, 0), Vector3.UnitZ, 0.175f)),

        new("magpouch", "pouch", () => Pouches.Magazine(true).Weld().Simplify(96).Smooth(60), Unrolls.Parcel),
        new("closedpouch", "pouch", () => Pouches.Magazine(false).Weld().Simplify(110).Smooth(60), Unrolls.Parcel),
        new("utility", "pouch", () => Pouches.Utility().Weld().Simplify(130).Smooth(60), Unrolls.Parcel),
        new("papers", "pouch", () => Pouches.Papers().Weld().Simplify(96).Smooth(60), Unrolls.Parcel),
        new("medical", "pouch", () => Pouches.Medical().Weld().Simplify(120).Smooth(60), Unrolls.Parcel),
        new("radio", "pouch", () => Pouches.Radio().Weld().Simplify(190).Smooth(60), Unrolls.Parcel),
        new("grenade", "pouch", () => Pouches.Grenade().Weld().Simplify(96).Smooth(60), Unrolls.Parcel),
        new("apron", "pouch", () => Pouches.Apron().Weld().Simplify(110).Smooth(60), Unrolls.Parcel, Room: 0.7f),
        new("speaker", "pouch", Pouches.Speaker, Unrolls.Parcel),
        new("patch", "patch", Pouches.Patch, Unrolls.Parcel),
        new("magazine", "akmag", Pouches.AkMagazine, Unrolls.Parcel),
    ];

    static Unroll Dome() => (corner, centre, normal) => Vector3.Dot(normal, centre - new Vector3(0, 1.70f, 0.01f)) > 0
        ? Unrolls.Dome(new(0, 1.715f, 0.010f), 0.13f)(corner, centre, normal)
        // the lining is hardly seen
        : (1, new(corner.X * 0.25f, corner.Z * 0.25f));

    static bool Beneath(Vector3 p) => Cloth.Trunk(p) < -0.006f;

    // ---- made ----

    static readonly ConcurrentDictionary<string, Lazy<Sheet>> sheets = new();
    static readonly ConcurrentDictionary<string, Lazy<Shape[]>> shapes = new();

    /// <summary>The texture's layout with everything on it.</summary>
    public static Sheet SheetOf(string name) => sheets.GetOrAdd(name, _ => new(() =>
    {
        var mine = rows.Where(row => row.Sheet == name).ToArray();
        Parallel.ForEach(mine, row => ShapesOf(row));
        var sheet = new Sheet(name == "glass" ? 128 : SheetSize);
        foreach (var row in mine)
            if (row.Like == null) sheet.Add(new(row.Name, ShapesOf(row)[0], row.Unroll, row.Form, row.Room));
        sheet.Pack();
        foreach (var row in mine)
            for (var level = row.Like == null ? 1 : 0; level < Levels; level++) sheet.Lay(row.Like ?? row.Name, ShapesOf(row)[level], row.Unroll);
        return sheet;
    })).Value;

    static Shape[] ShapesOf(Row row) => shapes.GetOrAdd(row.Name, _ => new(() =>
    {
        var levels = new Shape[Levels];
        levels[0] = row.Make();
        for (var level = 1; level < Levels; level++)
        {
            levels[level] = levels[level - 1].Copy();
            var count = (int)(levels[0].TriangleCount * shares[level]);
            // corners were doubled for hard edges: shared again before anything is taken away
            levels[level].Change(corner => corner with { Marks = level == 1 ? corner.Marks : 0 }).Weld().Simplify(Math.Max(count, 12)).Smooth(75);
        }
        return levels;
    })).Value;

    /// <summary>A row's mesh, both sides of it, with uv.</summary>
    public static Shape Of(string name, int level)
    {
        var row = rows.First(one => one.Name == name);
        SheetOf(row.Sheet);
        var shape = ShapesOf(row)[level].Copy();
        return row.Twin ? shape.Add(shape.Copy().Mirror()) : shape;
    }
}

/*
 * Turns a table of named trees into models. For each one a TreeSkeleton is grown from its seed,
 * and Flesh covers it with tubes of bark, splinters at the breaks and flat pictures of twigs; Tree
 * then adds a fallen top or burns it where the table says so. This runs once for near and once for
 * far, and as the skeleton knows nothing of the distance, both versions have the same limbs.
 * Timber borrows the materials, Flesh, Tube, Splinters and the torn-wood part of the bark picture.
 */
namespace Lorvex.Art;

/// <summary>
/// Poplars, birches, oaks and pines as the winter and the shells left them. A skeleton grows first; from it comes the tree as it
/// is seen up close, and once more with less for far away.
/// </summary>
static class Trees
{
    // The part of a bark's picture that goes round the tree; beside it lies torn wood.
    public const float Round = 0.75f;
    /// <summary>
    /// The torn wood takes up 0.8 to 0.97 across the picture. Splinters and Timber's saw cut must
    /// keep inside that strip, or bark shows on broken wood.
    /// </summary>
    public const float Torn = 0.8f;
    public const float TornWide = 0.17f;

    static readonly Growth
        Poplar = new("poplar", "poplar", 0.0135f, 0.16f, 44, (26, 16), (0.24f, 0.25f, 0.1f), 0.5f, 0.16f, 5, 3, 1.15f),
        Birch = new("birch", "birch", 0.0105f, 0.3f, 30, (52, 26), (0.24f, 0.27f, 0.1f), 0.2f, 0.2f, 6, 3, 1.2f, Hang: 0.5f),
        Oak = new("oak", "oak", 0.019f, 0.22f, 20, (68, 30), (0.4f, 0.42f, 0.2f), 0.3f, 0.42f, 6, 4, 1.05f),
        Willow = new("oak", "poplar", 0.017f, 0.14f, 20, (48, 20), (0.42f, 0.4f, 0.22f), 0.35f, 0.34f, 6, 3, 1.1f),
        Pine = new("pine", "pine", 0.013f, 0.55f, 21, (92, 38), (0.2f, 0.19f, 0.1f), 0.2f, 0.3f, 5, 5, 0.85f, Flat: true, Stubs: 5,
            Red: 0.35f);

    /// <summary>
    /// Broken is the share of the trunk left standing, Stripped the share of limbs torn off, Burnt
    /// how dark the fire made it. With Hangs, the part above the break is grown as a second tree
    /// and hung from the stump.
    /// </summary>
    sealed record Kind(Growth Growth, float Tall, int Seed, float Broken = 1, float Stripped = 0, float Burnt = 0, bool Hangs = false);

    /// <summary>
    /// Must stay below the growths: static fields are filled from top to bottom, and above them
    /// Poplar, Oak and the others would still be null.
    /// </summary>
    static readonly Dictionary<string, Kind> kinds = new()
    {
        ["lx_tree_birch_pk1"] = new(Birch, 8.5f, 3),
        ["lx_tree_birch_pk4"] = new(Birch, 13, 11),
        ["lx_tree_oak_pk10"] = new(Oak, 12, 5),
        ["lx_tree_oak_pk3"] = new(Oak with { Limbs = 15, Branches = 4, Sprays = 3, Spray = 0.95f }, 7.5f, 8),
        ["lx_tree_pine_pk1"] = new(Pine, 9, 4),
        ["lx_tree_pine_pk4"] = new(Pine, 14, 9),
        ["lx_tree_poplar_pk10"] = new(Poplar, 15, 2),
        ["lx_tree_poplar_pk4"] = new(Poplar, 13, 7),
        ["lx_tree_snapped_pk1"] = new(Birch, 9, 21, Broken: 0.36f, Stripped: 0.4f, Hangs: true),
        ["lx_tree_torn_pk10"] = new(Poplar, 15, 14, Broken: 0.7f, Stripped: 0.6f, Burnt: 0.5f),
        ["lx_tree_torn_pk3"] = new(Oak, 9, 17, Broken: 0.72f, Stripped: 0.65f, Burnt: 0.7f),
        ["lx_tree_willow_pk1"] = new(Willow, 7, 31),
    };

    [Recipes]
    static IEnumerable<Recipe> All() => LXMeasures.Nature.Where(plant => kinds.ContainsKey(plant.Name))
        .Select(plant => new Recipe("Lorvex/Models/Nature/" + plant.Name, work => Make(work, plant, kinds[plant.Name]), 0.5f));

    static void Make(Work work, LXMeasures.Plant plant, Kind kind)
    {
        Plants.Save(work, plant, Materials(work, kind.Growth.Bark, kind.Growth.Twigs), Tree(kind, far: false), Tree(kind, far: true));
    }

    /// <summary>For the two parts that <see cref="Flesh"/> makes.</summary>
    public static Material[] Materials(Work work, string bark, string twigs)
    {
        var wood = new Material("Plant") { Name = "tree bark", Texture = work.Texture("Lorvex/Nature/bark_" + bark) };
        wood.Set("_Sway", 0.004f);
        wood.Set("_Through", 0);
        wood.Set("_Level", 0.13f);
        // Bark first, then twigs, in the order in which Flesh opens its two parts.
        return [wood, Plants.Leaves(work, "twigs_" + twigs, 0.004f)];
    }

    static Shape Tree(Kind kind, bool far)
    {
        var tree = Flesh(new TreeSkeleton(kind.Growth, kind.Tall, kind.Seed, kind.Broken, kind.Stripped), far, kind.Seed);
        if (kind.Hangs)
        {
            // the top came down, its end still on the stump
            var top = new TreeSkeleton(kind.Growth with { Clear = 0.08f }, kind.Tall * (1 - kind.Broken), kind.Seed + 1, 1, 0.25f);
            // For the snapped birch, 9 m tall and broken at 0.36, the hinge is 2.99 m up, a little
            // below the break at 3.24 m.
            var hinge = new Vector3(0, kind.Tall * kind.Broken - 0.25f, 0);
            // The top turns about its own foot at the origin, so it has to be turned before it is
            // moved. At 123 degrees it points below level: its 5.76 m come down by some 3.1 m,
            // which brings the tip to about the ground. The bend below then keeps all of it above
            // zero, with height 0 going to 0.30 m and 0.5 m staying put.
            var fallen = Flesh(top, far, kind.Seed + 1).Turn(Rotations.Euler(0, 40, 0) * Rotations.Euler(123, 0, 0)).Move(hinge);
            // what lies on the ground is pressed flat
            tree.Add(fallen.Bend(at => at with { Y = at.Y < 0.5f ? 0.5f * MathF.Exp(at.Y - 0.5f) : at.Y }));
        }
        // the fire came from one side and went up
        if (kind.Burnt > 0)
            tree.Change(at =>
            {
                // The +x side burns most, with noise to break up the edge. Full burning at 0.7
                // leaves about 0.4 of the colour; alpha is kept, so the twigs' cut-outs do not
                // change.
                var burnt = Paints.Smooth(-0.3f, 0.5f, Noise.Rough(at.Position * 0.7f, 2) + at.Normal.X * 0.3f + 0.15f) * kind.Burnt;
                return at with { Color = at.Color * new Vector4(new Vector3(1 - 0.85f * burnt), 1) };
            });
        return tree;
    }

    /// <summary>Wood and twigs on a skeleton: one part of bark, one of cut-out pictures.</summary>
    public static Shape Flesh(TreeSkeleton skeleton, bool far, int seed)
    {
        var shape = new Shape().Use("bark");
        // Used for the splinters alone. The skeleton has its own generator and is finished by now,
        // so changes here cannot move a limb.
        var random = new Random(seed);
        foreach (var wood in skeleton.Woods)
        {
            // From afar the small branches and dead stubs go without wood, but the twigs that grew
            // on them are still drawn further down.
            if (far && wood.Order == 2) continue;
            Tube(shape, wood, (wood.Order, far) switch { (0, false) => 10, (0, true) => 5, (1, false) => 5, _ => 3 }, far ? 2 : 1);
            if (wood.Torn) Splinters(shape, wood, random, far);
        }

        // The skeleton puts the trunk first in Woods, so this is the height that still stands.
        var tall = skeleton.Woods[0].Path[^1].Y;
        // Done before any twigs are added, so that only the bark is tinted. With the pine's 0.35
        // the red begins at 35 percent of the height and is full at 60.
        if (skeleton.Red < 1)
            shape.Change(corner => corner with { Color = corner.Color * Vector4.Lerp(Vector4.One, new(1.3f, 0.88f, 0.62f, 1),
                Paints.Smooth(skeleton.Red, skeleton.Red + 0.25f, corner.Position.Y / tall)) });

        shape.Use("twigs");
        var crown = Bounds.None;
        foreach (var spray in skeleton.Sprays) crown.Add(spray.Foot);
        // Far trees keep one picture in three and make it 1.45 times as long and wide, which saves
        // about 70 percent of the area, enough for the crown not to look bare.
        var step = far ? 3 : 1;
        for (var i = 0; i < skeleton.Sprays.Count; i += step)
        {
            var (foot, way, side, length, picture) = skeleton.Sprays[i];
            if (far) length *= 1.45f;
            // they catch the light as the whole crown does
            var outward = ((foot - crown.Centre) / Vector3.Max(crown.Size, new Vector3(0.5f)) + new Vector3(0, 0.35f, 0)
                + way * 0.45f).Normalised;
            var row = shape.Corners.Count;
            // The four pictures lie two by two, so picture 3 starts at (0.5, 0.5). Each is read
            // 0.004 inside its edges to keep its neighbours from bleeding in.
            var corner = new Vector2(picture % 2, picture / 2) / 2;
            // Twigs deep in the crown are darkened to 0.72, those near its edge keep their full
            // light. The distance is a share of the crown's size, taken as at least 0.5 m so that
            // a flat or tiny crown cannot divide by zero.
            var deep = 0.72f + 0.28f * Paints.Smooth(0.1f, 0.5f, ((foot - crown.Centre) / Vector3.Max(crown.Size, new Vector3(0.5f)))
                .Length());
            foreach (var (u, v) in new[] { (0, 0), (1, 0), (1, 1), (0, 1) })
                shape.Corners.Add(new Corner(foot + way * length * v + side * length * (u - 0.5f), outward,
                    corner + new Vector2(0.004f + u * 0.492f, 0.004f + v * 0.492f)) { Color = new Vector4(new Vector3(deep), 1) });
            shape.Quad(row, row + 3, row + 2, row + 1);
        }
        return shape;
    }

    public static void Tube(Shape shape, TreeSkeleton.Wood wood, int sides, int skip)
    {
        var rings = new List<int>();
        for (var i = 0; i < wood.Path.Length; i += skip) rings.Add(i);
        // Skipping may step over the end, and without it the tube would stop short of the
        // splinters: four points with a skip of 2 give 0, 2 and then 3.
        if (rings[^1] != wood.Path.Length - 1) rings.Add(wood.Path.Length - 1);

        var first = shape.Corners.Count;
        var v = 0f;
        var above = Vector3.UnitX;
        foreach (var i in rings)
        {
            var along = (wood.Path[Math.Min(i + 1, wood.Path.Length - 1)] - wood.Path[Math.Max(i - 1, 0)]).Normalised;
            // Carrying the last ring's direction over to the next keeps the tube from twisting. If
            // the wood runs along that very direction nothing is left of it, and the next line
            // picks a new one.
            above = above.OnPlane(along).Normalised;
            if (above == Vector3.Zero) above = Vector3.Cross(along, Vector3.UnitZ).Normalised;
            var beside = Vector3.Cross(along, above);
            // The bark's scale follows the radius at the foot: at 0.2 m the picture repeats every
            // 3.4 m. Thin wood is held to 0.5 m, or the pattern would be squeezed.
            if (i > 0) v += Vector3.Distance(wood.Path[i], wood.Path[Math.Max(0, i - skip)]) / MathF.Max(wood.Radii[0] * 17, 0.5f);
            // One corner more than there are sides: the last lies exactly on the first, thanks to
            // the remainder, but ends the picture at Round where the first begins it at 0.
            for (var k = 0; k <= sides; k++)
            {
                var (sin, cos) = MathF.SinCos(k % sides * MathF.Tau / sides);
                var outward = above * cos + beside * sin;
                // Only a trunk is altered from here on. Its foot swells to between 1.15 and 1.85
                // times the radius, in three lobes, and the rings above get a slight unevenness.
                var radius = wood.Radii[i];
                // roots spread where the trunk meets the ground
                if (wood.Order == 0 && i == 0) radius *= 1.5f + 0.35f * MathF.Cos(k % sides * 3 * MathF.Tau / sides);
                else if (wood.Order == 0) radius *= 1 + 0.1f * Noise.Hills(cos * 1.5f + i * 0.4f, sin * 1.5f, 0, 3);
                var shade = wood.Order == 0 && i == 0 ? 0.6f : 1;
                shape.Corners.Add(new Corner(wood.Path[i] + outward * radius, outward,
                    new Vector2(Round * k / sides, v)) { Color = new Vector4(shade, shade, shade, 1) });
            }
        }
        for (var ring = 0; ring < rings.Count - 1; ring++)
            for (var k = 0; k < sides; k++)
            {
                // Each ring holds sides + 1 corners, so a + sides + 1 is the corner right above a.
                var a = first + ring * (sides + 1) + k;
                shape.Quad(a, a + 1, a + sides + 2, a + sides + 1);
            }
    }

    /// <summary>Fibres stand up where it was torn apart, long on one side.</summary>
    public static void Splinters(Shape shape, TreeSkeleton.Wood wood, Random random, bool far)
    {
        // Needs a path of at least two points, as the last stretch gives the direction of the
        // fibres.
        var top = wood.Path[^1];
        var thick = wood.Radii[^1];
        var along = (top - wood.Path[^2]).Normalised;
        // The helper axis changes for wood that runs nearly along x, such as logs, where the cross
        // product with x would vanish.
        var above = Vector3.Cross(along, MathF.Abs(along.X) > 0.8f ? Vector3.UnitZ : Vector3.UnitX).Normalised;
        var beside = Vector3.Cross(along, above);
        // the broken face, a little hollow
        var first = shape.Corner(top - along * thick * 0.25f, new(Torn + TornWide / 2, 0.1f), along);
        for (var i = 0; i <= 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            shape.Corner(top + (above * cos + beside * sin) * thick * 0.99f,
                new(Torn + TornWide / 2 * (1 + cos), 0.1f + sin * thick), along);
            if (i > 0) shape.Triangle(first, first + i + 1, first + i);
        }
        var count = thick < 0.03f ? 2 : far ? 6 : 16;
        // The two limits meet at a radius of 0.1 m, giving 0.24 m; thicker wood gains length more
        // slowly. It is a measure and not a maximum, as a fibre can grow to about twice this.
        var longest = MathF.Min(thick * 2.4f, 0.16f + thick * 0.8f);
        for (var i = 0; i < count; i++)
        {
            // most of them along the rim, where the bark held on
            var (sin, cos) = MathF.SinCos(i * 2.4f + random.NextSingle() * 0.5f);
            var outward = above * cos + beside * sin;
            // The foot sits 0.3 of the radius below the break, so that its open underside is
            // hidden in the wood.
            var foot = top + outward * thick * (i % 3 == 0 ? 0.45f : 0.82f) - along * thick * 0.3f;
            var wide = thick * (0.2f + random.NextSingle() * 0.28f);
            var flat = thick * 0.1f;
            // Squaring the random number makes short fibres more common. The cosine stretches them
            // up to 1.8 times on one side and cuts them to 0.3 on the other.
            var tall = longest * (0.15f + MathF.Pow(random.NextSingle(), 2)) * (1.05f + 0.75f * cos);
            var tip = foot + along * (tall + thick * 0.3f)
                + (outward * 0.12f + Vector3.Cross(along, outward) * (random.NextSingle() - 0.5f) * 0.3f) * tall;
            var row = shape.Corners.Count;
            // Starts at 0.902 at most, and the widest corner adds 0.051, so the fibre ends at
            // 0.953, still within the torn wood.
            var u = Torn + TornWide * random.NextSingle() * 0.6f;
            var across = Vector3.Cross(along, outward);
            shape.Corner(foot + across * wide, new(u, 0), (outward + across).Normalised);
            shape.Corner(foot - across * wide, new(u + TornWide * 0.3f, 0), (outward - across).Normalised);
            shape.Corner(foot - outward * flat * 2, new(u + TornWide * 0.15f, 0), -outward);
            shape.Corner(tip + across * wide * 0.15f, new(u + TornWide * 0.12f, 0.1f + tall), outward);
            shape.Corner(tip - across * wide * 0.12f - along * tall * 0.12f, new(u + TornWide * 0.18f, 0.1f + tall), outward);
            // The broad outer face comes first, then three triangles that close the sides towards
            // the inner corner of the foot.
            shape.Quad(row, row + 3, row + 4, row + 1);
            shape.Triangle(row + 1, row + 4, row + 2);
            shape.Triangle(row + 4, row + 3, row + 2);
            shape.Triangle(row + 3, row, row + 2);
        }
    }
}

namespace Lorvex;

/// <summary>What makes a wood of trees that stand apart: brushwood, young pines, crowns that were shot down. It stops nobody.</summary>
sealed partial class Planting
{
    // Metres: how far a thicket reaches, and what stays free beside trenches and around the flag of a point.
    const float ThicketWide = 5.5f;
    const float ClearOfDitch = 1.8f;
    const float ClearOfFlag = 8;

    /// <summary>It isn't frosted like the trees: dark against the snow it makes the wood.</summary>
    internal const string Undergrowth = "LX undergrowth";

    const string Pine = "lx_tree_pine", Brush = "lx_tree_willow";

    /// <summary>Chances of its own: a machine without a screen grows none.</summary>
    public void GrowThickets()
    {
        var brush = Kinds(Brush);
        var pines = Kinds(Pine);
        if (LXField.Headless || Field.Plan.Plants.Thickets == 0 || brush.Count == 0 || pines.Count == 0) return;
        var random = new Random(Field.Plan.GrassSeed);
        var scatter = new Scatter(Field);
        for (var i = 0; i < Field.Plan.Plants.Thickets; i++)
        {
            var centre = new DetVec2(Field.uMin + 16 + (Field.uMax - Field.uMin - 32) * LXField.Draw(random),
                Field.vMin + 16 + (Field.vMax - Field.vMin - 32) * LXField.Draw(random));
            // where the sides face each other little is left
            if (centre.X > Field.F0 && centre.X < Field.F1 && LXField.Draw(random) < 0.6f) continue;
            // in every third a crown lies
            if (i % 3 == 0) Grow(pines, centre, 0.4f + 0.25f * LXField.Draw(random), lies: true);
            for (var shrubs = 5 + random.Next(6); shrubs > 0; shrubs--)
            {
                var at = centre + new DetVec2(LXField.Draw(random) - 0.5f, LXField.Draw(random) - 0.5f) * (2 * ThicketWide);
                if (shrubs % 3 == 0) Grow(pines, at, 0.18f + 0.2f * LXField.Draw(random), lies: false);
                else Grow(brush, at, 0.22f + 0.2f * LXField.Draw(random), lies: false);
            }
        }
        grasses.AddRange(scatter.Emit(new Node(Undergrowth, Field.root), Undergrowth, shadows: true));

        void Grow(List<Model> kinds, DetVec2 at, float scale, bool lies)
        {
            var kind = kinds[random.Next(kinds.Count)];
            var yaw = 360 * LXField.Draw(random);
            var room = lies ? 0.5f * scale * SizeOf(kind).Y : 0.4f;
            if (Field.InTrench(Field.World(at.X, at.Y, 0), room + ClearOfDitch) || Settlement.OnRoad(at.X, at.Y, room + 0.6f)
                || Settlement.NearPoint(at, ClearOfFlag) || Field.NearBase(at, BaseClearing)
                || Settlement.NearHouse(at.X, at.Y, room + 1) || lies && Field.NearProps(at.X, at.Y, room + 0.5f)) return;
            // its trunk is pressed into the ground by its limbs' weight, most of them broke below it
            var place = Field.World(at.X, at.Y, Field.Around(at.X, at.Y, 0.5f).Low + (lies ? 0.3f : -0.08f));
            var stands = Placed(place, yaw, scale);
            scatter.Add(kind, lies ? Matrix4x4.CreateRotationX(84 * Angles.ToRadians) * stands : stands);
        }
    }

    List<Model> Kinds(string name) => [.. trees.Distinct().Where(tree => tree.Name.StartsWith(name, StringComparison.Ordinal))];
}

namespace Lorvex;

/// <summary>Belts of trees between the fields beyond the map, and here and there a wood.</summary>
sealed partial class Planting
{
    /// <summary>Belts of trees between the fields out there, and here and there a wood.</summary>
    public void CountryTrees()
    {
        var growing = trees.Distinct().Where(tree => !tree.Name.StartsWith(SnagName, StringComparison.Ordinal)).ToList();
        if (growing.Count == 0) return;
        var random = new Random(7720);
        var scatter = new Scatter(Field);
        if (Field.Plan.Plants.GoesOn) WoodAround(scatter, growing, random);
        for (var belt = 0; belt < 46 && !Field.Plan.Plants.GoesOn; belt++)
        {
            // along the field or across it, like the belts that people planted
            var away = 40 + 900 * LXField.Draw(random) * LXField.Draw(random);
            var length = 120 + 380 * LXField.Draw(random);
            var (u, v) = (Field.uMin - away + (Field.uMax - Field.uMin + 2 * away) * LXField.Draw(random),
                Field.vMin - away + (Field.vMax - Field.vMin + 2 * away) * LXField.Draw(random));
            var alongU = LXField.Draw(random) < 0.5f;
            if (alongU) v = LXField.Draw(random) < 0.5f ? Field.vMin - away : Field.vMax + away;
            else u = LXField.Draw(random) < 0.5f ? Field.uMin - away : Field.uMax + away;
            var wide = belt % 6 == 0 ? 45 : 5;
            for (var s = -length / 2; s < length / 2; s += (2.2f + 2 * LXField.Draw(random)) * (belt % 6 == 0 ? 0.35f : 1))
            {
                var aside = wide * (2 * LXField.Draw(random) - 1);
                var (tu, tv) = alongU ? (u + s, v + aside) : (u + aside, v + s);
                var kind = growing[random.Next(growing.Count)];
                var size = 0.8f + 0.4f * LXField.Draw(random);
                var yaw = 360 * LXField.Draw(random);
                if (tu > Field.uMin - 12 && tu < Field.uMax + 12 && tv > Field.vMin - 12 && tv < Field.vMax + 12) continue;
                scatter.Add(kind, Placed(Field.World(tu, tv, Field.OrigAt(tu, tv) - 0.3f), yaw, size));
            }
        }
        var name = Field.Plan.Plants.GoesOn ? Undergrowth : "LX country decor";
        scatter.Emit(new Node(name, Field.root), name, shadows: false);
    }
}

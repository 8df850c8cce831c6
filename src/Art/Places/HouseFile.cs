namespace Lorvex.Art;

/// <summary>From the bench to the file: one part for each kind of stuff, so that a bullet knows by its name what it hits.</summary>
static class HouseFile
{
    /// <param name="wearMap">Pixels of the picture of its own that tells light, dirt and wear.</param>
    public static void Save(Work work, House house, string name, int wearMap, bool burnt = false)
    {
        var wear = HouseWear.Bake(house, wearMap, burnt);
        house.MakeCopies();
        var model = new Model();
        var materials = new Dictionary<string, Material>();
        foreach (var part in house.Whole.Parts.Keys.Select(PartOf).Distinct())
        {
            var shape = new Shape { Corners = house.Whole.Corners };
            foreach (var (key, triangles) in house.Whole.Parts)
            {
                if (PartOf(key) != part) continue;
                var (surface, color) = HouseFinishes.Of(burnt && key.EndsWith("|timber") ? "charred" : key.Split('|')[1]);
                foreach (var corner in triangles) house.Whole.Corners[corner] = house.Whole.Corners[corner] with { Color = color };
                shape.Use(surface);
                shape.Parts[surface].AddRange(triangles);
            }
            // the walls come first: they are the house, and the rest hangs on them
            var first = model.Parts.Count == 0;
            var (at, on) = house.Pivots.GetValueOrDefault(part);
            var parent = first ? -1 : Math.Max(0, model.Parts.FindIndex(one => one.Name == on));
            model.Parts.Add(new Model.Part
            {
                Name = first ? name : part, Parent = parent, Position = on == null ? at : at - house.Pivots[on].At, Mesh = House.ToMesh(at == default ? shape : shape.Copy().Move(-at), part),
                Materials = [.. shape.Parts.Keys.Select(MaterialOf)], Solids = [.. house.Solids.Where(solid => PartOf(solid.Part) == part).Select(solid => solid.Solid)],
            });
            // heaps are climbed as they lie
            if (part.StartsWith("rubble")) model.Parts[^1].Solids.Add(new(Model.SolidShape.Mesh, default, Quaternion.Identity, Vector3.One, model.Parts[^1].Mesh));
        }
        work.Save(model);

        Material MaterialOf(string surface) => materials.TryGetValue(surface, out var known) ? known : materials[surface] = HouseFinishes.MaterialOf(surface, work, wear, burnt);
    }

    /// <summary>All that is of wood is one part; each wheel is one, and so are heaps.</summary>
    static string PartOf(string key) => key.Split('|')[0] is var name && (name.StartsWith("roof") || name.StartsWith("Wheel") || name.StartsWith("rubble")) ? name : name.Split(' ')[0];
}

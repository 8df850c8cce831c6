namespace Lorvex.Art;

/// <summary>
/// From the bench to the file. What one sees is a single mesh, so that a village costs few draw calls; what is solid hangs beside it, one
/// part for each kind of stuff: by the name a bullet knows what it hits. Heaps are climbed as they lie.
/// </summary>
static class HouseFile
{
    /// <param name="wearMap">Pixels of the picture of its own that tells light, dirt and wear.</param>
    public static void Save(Work work, House house, string name, int wearMap, bool burnt = false)
    {
        var wear = HouseWear.Bake(house, wearMap, burnt);
        house.MakeCopies();
        var model = new Model();
        var materials = new Dictionary<string, Material>();

        model.Parts.Add(new Model.Part { Name = name });
        var stuffs = house.Whole.Parts.Keys.Select(StuffOf).Distinct().ToList();
        foreach (var stuff in stuffs)
        {
            List<Model.Solid> solids = [.. house.Solids.Where(solid => StuffOf(solid.Part) == stuff).Select(solid => solid.Solid)];
            // by all its words: clay alone could be the ground
            if (solids.Count > 0) model.Parts.Add(new Model.Part { Name = house.Whole.Parts.Keys.First(key => StuffOf(key) == stuff)
                .Split('|')[0], Parent = 0, Solids = solids });
        }
        static bool Alone(string stuff) => stuff.StartsWith("rubble");
        See("look", stuff => !Alone(stuff));
        foreach (var stuff in stuffs.Where(Alone))
        {
            var part = See(stuff, other => other == stuff);
            part.Solids.Add(new(Model.SolidShape.Mesh, default, Quaternion.Identity, Vector3.One, part.Mesh));
        }
        work.Save(model);

        Model.Part See(string part, Predicate<string> belongs)
        {
            var shape = new Shape { Corners = house.Whole.Corners };
            // panes come last: all before them throws one shadow
            foreach (var (key, triangles) in house.Whole.Parts.OrderBy(part => part.Key.EndsWith("|glass")))
            {
                if (!belongs(StuffOf(key))) continue;
                var (surface, color) = HouseFinishes.Of(burnt && key.EndsWith("|timber") ? "charred" : key.Split('|')[1]);
                color.W = HouseWear.Alpha(key);
                foreach (var corner in triangles) house.Whole.Corners[corner] = house.Whole.Corners[corner] with { Color = color };
                shape.Use(surface);
                shape.Parts[surface].AddRange(triangles);
            }
            model.Parts.Add(new Model.Part { Name = part, Parent = 0, Mesh = House.ToMesh(shape, part),
                Materials = [.. shape.Parts.Keys.Select(MaterialOf)] });
            return model.Parts[^1];
        }

        Material MaterialOf(string surface) => materials.TryGetValue(surface, out var known) ? known
            : materials[surface] = HouseFinishes.MaterialOf(surface, work, wear, burnt);
    }

    /// <summary>All that is of wood is one, whatever it was made into.</summary>
    static string StuffOf(string key) => key.Split('|')[0] is var name
        && (name.StartsWith("roof") || name.StartsWith("rubble")) ? name : name.Split(' ')[0];
}

namespace Lorvex.Art;

/// <summary>
/// The home under the front. Its rooms lie on one floor; north is +z. Marks tell the game where people arrive, where lamps hang and what can
/// be done where: they are empty nodes whose names begin with "LX_".
/// </summary>
static class Bunker
{
    /// <summary>Metres of earth and concrete between two rooms.</summary>
    public const float Thick = 0.3f;

    [Recipes]
    static IEnumerable<Recipe> All() => [new("Lorvex/Bunker/bunker", Make, 40)];

    static void Make(Work work)
    {
        var marks = new Dictionary<string, Vector3>(BunkerPlan.Marks);
        var rooms = BunkerPlan.Build();
        foreach (var (number, lamp) in BunkerPlan.Lamps.Index()) marks[$"LX_lamp_{number:00}"] = lamp;
        var light = new BunkerLight(rooms, BunkerPlan.Lamps);

        var model = new Model { Parts = [new() { Name = "bunker" }] };
        var pictures = new Texture[rooms.Count];
        Parallel.For(0, rooms.Count, i => pictures[i] = light.Finish(rooms[i]));
        foreach (var (room, wear) in rooms.Zip(pictures))
        {
            var materials = new Dictionary<string, Material>();
            foreach (var stuff in Enum.GetValues<Stuff>())
            {
                var shape = new Shape { Corners = room.Whole.Corners };
                foreach (var (part, triangles) in room.Whole.Parts)
                    if (part.StartsWith(stuff + "|"))
                    {
                        shape.Use(part.Split('|')[1]);
                        shape.Parts[part.Split('|')[1]].AddRange(triangles);
                    }
                if (shape.TriangleCount == 0) continue;
                model.Parts.Add(new()
                {
                    Name = $"{stuff} {room.Name}", Parent = 0, Mesh = shape.Copy().Compact().ToMesh($"{stuff} {room.Name}"),
                    Materials = [.. shape.Parts.Keys.Select(finish => materials.TryGetValue(finish, out var known) ? known
                        : materials[finish] = BunkerFinishes.MaterialOf(finish, wear))],
                });
            }
        }
        foreach (var (name, at) in marks) model.Parts.Add(new() { Name = name, Parent = 0, Position = at });
        work.Save(model);
    }
}

namespace Lorvex.Art;

/// <summary>
/// The home under the front. Its rooms lie on one floor; north is +z. Marks tell the game where people arrive, where lamps hang and what
/// can
/// be done where: they are empty nodes whose names begin with "LX_".
/// </summary>
static class Bunker
{
    /// <summary>Metres of earth and concrete between two rooms.</summary>
    public const float Thick = 0.3f;

    [Recipes]
    static IEnumerable<Recipe> All() => [new("Lorvex/Bunker/bunker", Make, 40), new("Lorvex/Bunker/tools", MakeTools, 0.5f)];

    static void Make(Work work)
    {
        var marks = new Dictionary<string, Vector3>(BunkerPlan.Marks);
        var rooms = BunkerPlan.Build();
        foreach (var (number, lamp) in BunkerPlan.Lamps.Index()) marks[$"LX_lamp_{number:00}"] = lamp;
        var light = new BunkerLight(rooms, BunkerPlan.Lamps);

        var model = new Model { Parts = [new() { Name = "bunker" }] };
        var pictures = new Texture[rooms.Count];
        Parallel.For(0, rooms.Count, i => pictures[i] = light.Finish(rooms[i]));
        foreach (var (room, wear) in rooms.Zip(pictures)) Add(model, room, wear);
        foreach (var (name, at) in marks) model.Parts.Add(new() { Name = name, Parent = 0, Position = at });
        work.Save(model);
    }

    /// <summary>One part for each stuff, one material for each finish.</summary>
    static void Add(Model model, BunkerRoom room, Texture? wear)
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

    /// <summary>What lies on an armourer's bench and hangs over it: the bench stands at the origin, its wall toward +z.</summary>
    static void MakeTools(Work work)
    {
        var bench = new BunkerRoom("tools", 0, 0, 0, 0, 3, 0);
        bench.Tools();
        bench.Whole.Change(static corner => corner with { Uv = corner.Uv2 / HouseFinishes.Repeat, Uv2 = default });
        var model = new Model { Parts = [new() { Name = "tools" }] };
        Add(model, bench, null);
        work.Save(model);
    }
}

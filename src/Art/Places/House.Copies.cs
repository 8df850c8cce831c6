namespace Lorvex.Art;

/// <summary>
/// A block has a hundred windows and forty rooms. A few of a kind are built and get a place on the picture of wear; the others are copies
/// that share it.
/// </summary>
sealed partial class House
{
    /// <summary>What was built between two moments: triangles by finish, and solid bodies.</summary>
    sealed record Built(Dictionary<string, (int From, int To)> Faces, List<(string Part, Model.Solid Solid)> Solids, Vector3 Foot,
        float Heading);

    readonly Dictionary<string, List<Built>> known = [];
    readonly List<(Built Thing, Vector3 Foot, float Heading)> copies = [];

    /// <summary>
    /// Builds one more of a kind at a place, or copies one of the first <paramref name="variants"/>. What <paramref name="build"/> makes
    /// must
    /// belong to its foot and heading (degrees about y) alone.
    /// </summary>
    public void Repeat(string kind, int variants, Vector3 foot, float heading, Action build)
    {
        var all = known.TryGetValue(kind, out var some) ? some : known[kind] = [];
        if (all.Count >= variants)
        {
            var thing = all[Random.Next(all.Count)];
            copies.Add((thing, foot, heading));
            var turn = Rotations.Euler(0, heading - thing.Heading, 0);
            // half turns leave a box as it is
            var upright = MathF.Abs(heading - thing.Heading) % 180 < 1 ? Quaternion.Identity : turn;
            Solids.AddRange(thing.Solids.Select(one => (one.Part, one.Solid with { Centre = foot + turn * (one.Solid.Centre - thing.Foot),
                Rotation = (one.Solid.Rotation == Quaternion.Identity ? upright : turn) * one.Solid.Rotation })));
            return;
        }
        var before = Whole.Parts.ToDictionary(part => part.Key, part => part.Value.Count);
        var solid = Solids.Count;
        build();
        all.Add(new(Whole.Parts.Select(part => (part.Key, From: before.GetValueOrDefault(part.Key), To: part.Value.Count))
            .Where(part => part.To > part.From).ToDictionary(part => part.Key, part => (part.From, part.To)),
            Solids[solid..], foot, heading));
    }

    /// <summary>Called when the first of each kind have their places on the picture.</summary>
    public void MakeCopies()
    {
        foreach (var (thing, foot, heading) in copies)
        {
            var turn = Rotations.Euler(0, heading - thing.Heading, 0);
            foreach (var (finish, (from, to)) in thing.Faces)
            {
                var triangles = Whole.Parts[finish];
                var made = new Dictionary<int, int>();
                for (var i = from; i < to; i++)
                {
                    if (!made.TryGetValue(triangles[i], out var corner))
                    {
                        var one = Whole.Corners[triangles[i]];
                        made[triangles[i]] = corner = Whole.Corners.Count;
                        Whole.Corners.Add(one with { Position = foot + turn * (one.Position - thing.Foot), Normal = turn * one.Normal });
                    }
                    triangles.Add(corner);
                }
            }
        }
    }
}

namespace Lorvex.Art;

/// <summary>A hole in a roof: where it is on the plan, and how wide.</summary>
readonly record struct Shelled(float X, float Z, float Wide);

/// <summary>Rafters, laths, and sheets laid over them one by one, so that some can be missing.</summary>
static class HouseRoof
{
    /// <param name="a">The eave, as seen from outside from left...</param>
    /// <param name="b">... to right.</param>
    /// <param name="c">The upper edge above a.</param>
    /// <param name="d">The upper edge above b; the same point for a triangle.</param>
    /// <param name="sheet">Width and length of one sheet.</param>
    /// <param name="bare">The share of sheets that the wind and blasts took.</param>
    public static void Slope(this House house, string finish, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector2 sheet, Shelled[] holes,
        float bare)
    {
        var along = (b - a).Normalised;
        var up = (c - a).OnPlane(along).Normalised;
        var outward = Vector3.Cross(up, along).Normalised;
        if (outward.Y < 0) outward = -outward;
        var wide = Vector3.Distance(a, b);
        var tall = Vector3.Dot(c - a, up);
        // how far in the slope begins and ends, so many metres up
        float Left(float v) => Vector3.Dot(c - a, along) * v / tall;
        float Right(float v) => wide + Vector3.Dot(d - b, along) * v / tall;
        Vector3 At(float u, float v, float lift = 0) => a + along * u + up * v + outward * lift;
        float Gone(Vector3 at) => holes.Length == 0
            ? 9 : holes.Min(hole => new Vector2(at.X - hole.X, at.Z - hole.Z).Length() / hole.Wide * 2);

        // timber first: it stays when the sheets go, broken where the shell went through
        for (var u = 0.12f; u < wide; u += 0.95f)
        {
            var end = tall;
            while (end > 0.1f && (Left(end) > u || Right(end) < u)) end -= 0.1f;
            var start = 0f;
            for (var v = 0f; v <= end; v += 0.25f)
            {
                if (Gone(At(u, v)) > 0.75f && v + 0.25f <= end) continue;
                if (v - start > 0.4f) house.Beam("wood rafters|timber", At(u, start, -0.1f), At(u, v - house.Chance(0, 0.2f), -0.1f), 0.06f,
                    0.15f, outward);
                start = v + 0.5f;
            }
        }
        // laths only where one sees them
        for (var v = 0.25f; v < tall; v += MathF.Max(sheet.Y / 2, 0.5f))
            for (var u = Left(v); u < Right(v) - 0.2f; u += 2.4f)
            {
                var to = MathF.Min(u + 2.4f, Right(v));
                if (Gone(At((u + to) / 2, v)) is > 1.1f and var near && (near < 3 || bare > 0.5f)) house.Beam("wood rafters|timber",
                    At(u, v, -0.012f), At(to, v, -0.012f), 0.1f, 0.025f, outward);
            }

        for (var row = 0; row * sheet.Y < tall - 0.05f; row++)
        {
            var (low, high) = (row * sheet.Y - 0.06f, MathF.Min((row + 1) * sheet.Y + 0.05f, tall));
            for (var column = 0; column * sheet.X < wide; column++)
            {
                var (left, right) = (column * sheet.X, (column + 1) * sheet.X + 0.01f);
                var ll = Math.Clamp(left, Left(low), Right(low));
                var lr = Math.Clamp(right, Left(low), Right(low));
                var hl = Math.Clamp(left, Left(high), Right(high));
                var hr = Math.Clamp(right, Left(high), Right(high));
                if (lr - ll + hr - hl < 0.02f) continue;
                var lost = house.Random.NextSingle();
                var slip = house.Random.NextSingle();
                var torn = Gone(At((ll + lr) / 2, (low + high) / 2));
                if (lost < bare || torn < 1 + 0.25f * lost) continue;
                // near the hole they hang crooked, elsewhere some have slipped
                var loose = torn < 1.8f ? 0.1f : slip > 0.94f ? 0.05f : 0.008f;
                var lift = 0.022f + house.Chance(0, loose);
                var shift = house.Chance(-loose, loose);
                var p = At(ll, low + shift, lift);
                var q = At(lr, low - shift, lift + house.Chance(0, loose));
                var r = At(hr, high - shift, 0.004f);
                var s = At(hl, high + shift, 0.004f);
                house.Quad(finish, p, q, r, s, outward);
                house.Quad(finish, p - outward * 0.012f, q - outward * 0.012f, r - outward * 0.012f, s - outward * 0.012f, -outward);
                house.Quad(finish, p, q, q - outward * 0.012f, p - outward * 0.012f, -up);
            }
        }

        // one flat body stops bullets; where the roof is gone, nothing does
        var middle = (a + b + c + d) / 4;
        var half = (wide + Right(tall) - Left(tall)) / 2;
        if (bare < 0.5f) house.Stop(finish, middle - outward * 0.04f, new Vector3(half, 0.08f, tall), Rotations.Look(up, outward));
    }

    /// <summary>Two slopes that meet over the length of the house, with boards along the gables.</summary>
    public static void Gable(this House house, string finish, float wide, float deep, float eave, float pitch, Vector2 sheet,
        Shelled[] holes, float bare = 0.015f, float over = 0.45f)
    {
        var (x, z) = (wide / 2 + over, deep / 2 + over);
        var (low, high) = (eave - over * pitch, eave + deep / 2 * pitch);
        house.Slope(finish, new(-x, low, z), new(x, low, z), new(-x, high, 0), new(x, high, 0), sheet, holes, bare);
        house.Slope(finish, new(x, low, -z), new(-x, low, -z), new(x, high, 0), new(-x, high, 0), sheet, holes, bare);
        if (bare > 0.5f) return;
        foreach (var side in new[] { -1, 1 })
            foreach (var front in new[] { -1, 1 })
                house.Beam("wood rafters|trim", new(x * side, low - 0.02f, z * front), new(x * side, high - 0.02f, 0), 0.03f, 0.17f);
        house.Beam(finish, new(-x, high + 0.035f, 0), new(x, high + 0.035f, 0), 0.28f, 0.03f);
    }

    /// <summary>Four slopes.</summary>
    public static void Hip(this House house, string finish, float wide, float deep, float eave, float pitch, Vector2 sheet, Shelled[] holes,
        float bare = 0.015f, float over = 0.5f)
    {
        var (x, z) = (wide / 2 + over, deep / 2 + over);
        var low = eave - over * pitch;
        var high = eave + deep / 2 * pitch;
        var ridge = (wide - deep) / 2;
        house.Slope(finish, new(-x, low, z), new(x, low, z), new(-ridge, high, 0), new(ridge, high, 0), sheet, holes, bare);
        house.Slope(finish, new(x, low, -z), new(-x, low, -z), new(ridge, high, 0), new(-ridge, high, 0), sheet, holes, bare);
        house.Slope(finish, new(x, low, z), new(x, low, -z), new(ridge, high, 0), new(ridge, high, 0), sheet, holes, bare);
        house.Slope(finish, new(-x, low, -z), new(-x, low, z), new(-ridge, high, 0), new(-ridge, high, 0), sheet, holes, bare);
        if (bare > 0.5f) return;
        house.Beam(finish, new(-ridge, high + 0.03f, 0), new(ridge, high + 0.03f, 0), 0.24f, 0.03f);
        foreach (var side in new[] { -1, 1 })
            foreach (var front in new[] { -1, 1 })
                house.Beam(finish, new(x * side, low + 0.03f, z * front), new(ridge * side, high + 0.03f, 0), 0.2f, 0.03f);
    }
}

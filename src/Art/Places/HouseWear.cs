namespace Lorvex.Art;

/// <summary>
/// What years and shells did to one house, on a picture of its own: red where the coat came off, green how open to the sky it lies, blue
/// where dirt and soot settled.
/// </summary>
static class HouseWear
{
    /// <summary>Metres. A room is dark because walls are near on all sides.</summary>
    const float Reach = 7;

    /// <summary>
    /// Rooms aren't caves: light comes back from floor and walls, and only corners stay dark. How light it is without any sky, what each
    /// share of it adds, up to which share, and beyond that.
    /// </summary>
    public static readonly Vector4 Daylight = new(0.58f, 1.4f, 0.22f, 0.14f);

    /// <summary>Most of what comes back reaches the ceiling: its corners tell the shader by their alpha.</summary>
    public static float Alpha(string part) => part.Contains("ceiling") ? 0.85f : 1;

    public static Texture Bake(House house, int size, bool burnt)
    {
        var shape = house.Whole;
        // hidden timber needs less room than walls
        shape.Unwrap(size, gap: 4, care: part => part.StartsWith("wood rafters") ? 0.4f : part.StartsWith("brick walls")
            || part.StartsWith("clay walls") ? 1.2f : 0.75f);
        var rays = new Rays(shape);
        var sky = new Painting(size / 2)
            .Bake(shape, (at, _) => new Vector4(rays.Openness(at.Position + at.Normal * 0.02f, at.Normal, Reach, 18)), 3);
        var map = new Painting(size).Bake(shape, (at, part) =>
        {
            var open = sky.Sample(at.Uv.X, at.Uv.Y).X;
            // wallpaper burns first
            var lost = Lost(house, at, part) + (burnt && part.EndsWith("paper") ? 0.45f : 0);
            return new Vector4(lost, open, Dirt(house, at, part, open, burnt), 1);
        }, 3);
        // the picture that repeats comes first, this one second
        shape.Change(corner => corner with { Uv = corner.Uv2 / HouseFinishes.Repeat, Uv2 = corner.Uv });
        return map.ToTexture("wear", linear: true);
    }

    /// <summary>Rising damp takes it from below, rain from above, splinters around every hole.</summary>
    static float Lost(House house, Corner at, string part)
    {
        var p = at.Position;
        var patch = Noise.Rough(p * 0.8f, 5);
        var lost = 0.22f + patch * 0.75f;
        if (!part.Contains("walls")) return lost + 0.1f;
        lost += 0.34f * Paints.Smooth(0.9f, 0, p.Y) + 0.1f * Paints.Smooth(2.2f, 2.9f, p.Y);
        foreach (var wound in house.Wounds)
        {
            var away = Vector3.Distance(p, new(wound.X, wound.Y, wound.Z)) / wound.W;
            if (away > 4.5f) continue;
            lost += 0.7f * Paints.Smooth(1.8f, 0.9f, away + patch + Noise.Rough(p * 2.3f, 3) * 1.7f);
            // splinters went on from there
            lost += 0.55f * Paints.Smooth(0.42f, 0.55f, Noise.Hills(p * 5.5f)) * Paints.Smooth(4.5f, 1.2f, away);
        }
        // a crack runs where two patches meet
        var cracked = Paints.Smooth(0, 0.2f, Noise.Hills(p * 0.4f));
        return cracked == 0 ? lost
            : lost + 0.3f * Paints.Smooth(0.012f, 0.004f, MathF.Abs(Noise.Rough(p * 0.55f + new Vector3(9, 3, 5), 4))) * cracked;
    }

    static float Dirt(House house, Corner at, string part, float open, bool burnt)
    {
        var p = at.Position;
        var cloud = Noise.Rough(p * 1.7f + new Vector3(5), 4);
        // the ground splashes up, rain runs down in streaks
        var streak = MathF.Abs(at.Normal.Y) < 0.5f ? Noise.Rough(new Vector3(p.X * 5, p.Y * 0.45f, p.Z * 5), 3) : 0;
        var dirt = 0.24f + cloud * 0.5f + MathF.Max(streak, 0) * 0.55f
            + 0.5f * Paints.Smooth(0.55f, -0.2f, p.Y) * (part.StartsWith("wood floor") ? 0.6f : 1);
        if (house.Soot is { } soot) dirt += soot(p);
        if (!burnt) return dirt;
        foreach (var flame in house.Smoked)
        {
            var aside = MathF.Abs(p.X - flame.X);
            var up = p.Y - flame.Y;
            if (MathF.Abs(p.Z - flame.Z) < 0.3f && up > -0.5f) dirt +=
                1.1f * Paints.Smooth(flame.W * (1.25f + up * 0.3f), flame.W * 0.5f, aside + cloud * 0.4f) * Paints.Smooth(2.4f, 0.3f, up);
        }
        // inside, smoke gathers under the ceiling; below it the plaster burnt pale, and what lies under the floor saw none
        var high = MathF.Max((p.Y - house.Floors.First) / house.Floors.High, 0);
        var sooty = part.Contains("ceiling") ? 1 : Paints.Smooth(0.5f, 0.95f, high - MathF.Floor(high) + cloud * 0.35f);
        return dirt + 0.75f * sooty * Paints.Smooth(0.75f, 0.45f, open);
    }
}

/*
 * Turns light, one Vector3 per pixel stored row by row, into a finished picture. Calm evens out
 * noise and hands back a new array in the same layout, which Develop can take as input; neither
 * changes the light it is given. Develop adds the glow of bright places, squeezes the range,
 * darkens towards the corners and puts the grain on last.
 */
namespace Lorvex.Art;

/// <summary>Where the light that a <see cref="Photo"/> caught becomes a picture.</summary>
static class Darkroom
{
    /// <summary>Mixes neighbours that differ no more than chance makes them differ; edges stay.</summary>
    public static Vector3[] Calm(Vector3[] light, int width, int height)
    {
        var calm = new Vector3[light.Length];
        Parallel.For(0, height, y =>
        {
            for (var x = 0; x < width; x++)
            {
                var own = light[y * width + x];
                // The tolerance grows with brightness; the constant keeps the division below
                // possible for black.
                var near = 0.18f * own.Length() + 0.012f;
                var sum = Vector3.Zero;
                var weight = 0f;
                for (var j = Math.Max(y - 1, 0); j <= Math.Min(y + 1, height - 1); j++)
                    for (var i = Math.Max(x - 1, 0); i <= Math.Min(x + 1, width - 1); i++)
                    {
                        var other = light[j * width + i];
                        var off = Vector3.Distance(own, other) / near;
                        // A neighbour at off 1 counts half, at off 2 only 1/17. The pixel itself
                        // counts 1, so weight can't be zero.
                        var share = 1 / (1 + off * off * off * off);
                        sum += other * share;
                        weight += share;
                    }
                calm[y * width + x] = sum / weight;
            }
        });
        return calm;
    }

    /// <summary>As film would show it: bright places spill over, the corners are darker, and there is a grain.</summary>
    public static Painting Develop(Vector3[] light, int width, int height)
    {
        // what is too bright spills over: on a smaller picture with room around it
        const int part = 4;
        const int room = 60;
        // Only light beyond 0.8 gets in, and the margin starts empty. A width of 1920 gives 480
        // plus twice 60, blurred by 8 and then 20.
        var spill = new Painting(width / part + 2 * room, height / part + 2 * room).Change((_, x, y) =>
        {
            var (column, row) = (Math.Clamp((x - room) * part, 0, width - 1), Math.Clamp((y - room) * part, 0, height - 1));
            var inside = x >= room && y >= room && x < width / part + room && y < height / part + room;
            return inside ? new Vector4(Vector3.Max(light[row * width + column] - new Vector3(0.8f), Vector3.Zero), 1) : default;
        }).Blur(width / part / 60).Blur(width / part / 24);
        var picture = new Painting(width, height);
        var random = new Random(5);
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                var i = y * width + x;
                var color = (light[i] + spill.Sample((x / (float)part + room) / spill.Width, (y / (float)part + room) / spill.Height)
                    .AsVector3() * 0.3f) * 0.8f;
                // Rises steeply, then flattens: 0 stays 0, 1 becomes about 0.80, and very bright
                // values pass 1 slightly, hence the clamp below.
                color = color * (color * 2.51f + new Vector3(0.03f)) / (color * (color * 2.43f + new Vector3(0.59f)) + new Vector3(0.14f));
                var off = new Vector2((x + 0.5f) / width - 0.55f, ((y + 0.5f) / height - 0.5f) * 0.75f).Length();
                color *= 1 - 0.55f * Smooth.Step((off - 0.2f) * 1.6f);
                // One number for all three channels, so grain shifts brightness by at most 0.007.
                // The fixed seed and pixel order make it repeatable.
                var grain = (random.NextSingle() - 0.5f) * 0.014f;
                var shown = Color.OfLinear(new Vector4(Vector3.Clamp(color, Vector3.Zero, Vector3.One), 1));
                picture.Pixels[i] = new Vector4(shown.R + grain, shown.G + grain, shown.B + grain, 1);
            }
        return picture;
    }
}

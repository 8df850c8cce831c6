using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>Colours of cloth by name, and what months outdoors do to them.</summary>
static class Dyes
{
    /// <summary>Worn cloth at a place: <paramref name="block"/> is the middle of the little square it belongs to.</summary>
    public delegate Vector3 Dye(Vector3 at, Vector3 block);

    public static readonly Dictionary<string, Dye> Cloth = new()
    {
        // squares of grass, clay and shade on a pale ground
        ["mm14"] = (_, p) => Blots(Stretch(p), Hex(0x8A8A6E), (Hex(0x6B7152), 0.44f, 0.10f), (Hex(0x5A4D3C), 0.20f, 0.07f),
            (Hex(0x3D4432), 0.18f, 0.055f)),
        // soft tan, green and brown that run into each other
        ["mc"] = (p, _) =>
        {
            var tone = Noise.Rough(Stretch(p) / 0.16f, 2);
            var ground = Mix(Hex(0x93866A), Hex(0x6D7150), Smooth(-0.14f, 0.14f, tone));
            return Blots(Stretch(p) + new Vector3(3), ground, (Hex(0x5A6142), 0.22f, 0.07f), (Hex(0x5C4936), 0.20f, 0.055f),
                (Hex(0xA79D84), 0.11f, 0.04f));
        },
        ["khaki"] = (p, _) => Mix(Hex(0x6F6A50), Hex(0x5E5B43), 0.5f + Noise.Rough(p * 6, 3)),
        // small squares, dark and green
        ["emr"] = (_, p) => Blots(Stretch(p) + new Vector3(7), Hex(0x626A4C), (Hex(0x424C33), 0.44f, 0.085f), (Hex(0x4C3F30), 0.18f, 0.06f),
            (Hex(0x23271F), 0.17f, 0.045f)),
        // light and dark tufts, speckled like a forest floor
        ["moss"] = (p, _) =>
        {
            var tuft = Noise.Rough(Stretch(p) / 0.11f + new Vector3(11), 3);
            var speck = Noise.Rough(p / 0.017f, 2);
            var ground = Mix(Hex(0x59613C), Hex(0x3F4A2C), Smooth(-0.10f, 0.12f, tuft + speck * 0.22f));
            ground = Mix(ground, Hex(0x252B1D), Smooth(0.17f, 0.24f, Noise.Rough(Stretch(p) / 0.07f + new Vector3(5), 3) + speck * 0.20f));
            ground = Mix(ground, Hex(0x57452F), Smooth(0.20f, 0.27f, Noise.Rough(Stretch(p) / 0.09f - new Vector3(9), 3) + speck * 0.24f));
            return Mix(ground, Hex(0x83845A), Smooth(0.30f, 0.36f, speck) * 0.55f);
        },
        ["tan"] = (p, _) => Mix(Hex(0x8A7857), Hex(0x75654A), 0.5f + Noise.Rough(p * 8, 3)),
        ["olive"] = (p, _) => Mix(Hex(0x4C5136), Hex(0x3F442F), 0.5f + Noise.Rough(p * 8, 3)),
        ["black"] = (p, _) => Mix(Hex(0x35352F), Hex(0x2A2A26), 0.5f + Noise.Rough(p * 8, 3)),
    };

    // spots lie: wider than high
    static Vector3 Stretch(Vector3 p) => p with { Y = p.Y * 1.5f };

    static readonly Vector3 wetMud = Hex(0x3A2F22), dryMud = Hex(0x75664F), dust = Hex(0x8C8069);

    /// <summary>Light and shade of the folds, faded crests, mud from below, dust from above.</summary>
    /// <param name="mud">Height in metres up to which it is muddy; 0: clean.</param>
    public static Vector3 Weathered(Vector3 color, Spot spot, float mud = 0, float dusty = 1)
    {
        var patch = Noise.Rough(spot.At * 7, 3);
        var fine = Noise.Hills(spot.At * 160);
        // washed out on crests, sweat and grease in the folds
        color = Mix(color, color * 1.16f + new Vector3(0.025f), Smooth(0.15f, 0.9f, spot.Edge) * 0.6f);
        color *= 1 + patch * 0.16f + fine * 0.045f;
        if (mud > 0)
        {
            var (deep, high) = (Smooth(mud, mud * 0.22f, spot.At.Y + patch * 0.26f), Smooth(mud * 1.9f, mud * 0.8f, spot.At.Y));
            if (deep > 0) color = Mix(color, Mix(wetMud, dryMud, Smooth(-0.10f, 0.30f, Noise.Rough(spot.At * 13, 4) + 0.06f)),
                deep * (0.72f + 0.5f * patch));
            if (high > 0) color = Mix(color, dryMud,
                Smooth(0.26f, 0.34f, Noise.Hills(spot.At * 95) * 0.5f + Noise.Rough(spot.At * 24, 3) * 0.6f) * high * 0.75f);
        }
        color = Mix(color, dust, Smooth(0.35f, 0.95f, spot.Normal.Y) * dusty * (0.24f + patch * 0.3f));
        return Shaded(color, spot);
    }

    /// <summary>Folds are seen by their shade: it is painted in, because far and near meshes are too coarse for them.</summary>
    public static Vector3 Shaded(Vector3 color, Spot spot, float depth = 0.78f)
    {
        var light = 1 - depth + depth * Math.Clamp(spot.Shade, 0, 1.35f);
        // shade is a little warm: light comes through cloth and off skin
        return new Vector3(color.X * MathF.Pow(light, 0.92f), color.Y * light, color.Z * MathF.Pow(light, 1.05f));
    }
}

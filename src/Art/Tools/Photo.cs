using System.Collections.Concurrent;

namespace Lorvex.Art;

/// <summary>What a surface is like at one place: colour as light, how clear it mirrors, how much shines through from behind.</summary>
public readonly record struct Seen(Vector3 Color, float Gloss = 0, float Through = 0);

/// <summary>
/// A still picture, followed ray by ray: a low sun, light from the whole sky, shadows in the haze. Too slow for a game, and worth
/// waiting for in a poster. Needs no graphics card.
/// </summary>
public sealed class Photo
{
    /// <param name="at">In the world.</param>
    /// <param name="uv">Of the mesh.</param>
    public delegate Seen Paint(Vector3 at, Vector2 uv, ref Vector3 normal);

    struct Face
    {
        public Vector3 NormalA, NormalB, NormalC;
        public Vector2 A, B, C;
        public Paint Paint;
        public Func<Vector2, bool>? Solid;
    }

    readonly List<(Vector3, Vector3, Vector3)> corners = [];
    readonly List<Face> faces = [];
    Rays rays = null!;
    Face[] all = [];
    readonly Rays.Solid solid;

    public Photo() => solid = IsSolid;

    public Vector3 Eye, Sun = Vector3.UnitY, SunColor = Vector3.One;

    /// <summary>Light from each direction, without the sun's own disc.</summary>
    public Func<Vector3, Vector3> Sky = static _ => Vector3.One;

    /// <summary>The same in broad strokes, for what it lights: asked for far more often.</summary>
    public Func<Vector3, Vector3> Glow = static _ => Vector3.One;

    /// <summary>How much of the light a metre of air takes away.</summary>
    public float Haze = 0.004f;

    /// <summary>Metres to what is sharp, and half the width of the lens.</summary>
    public float Focus = 5, Lens;

    /// <summary>Parts without paint are left out; <paramref name="solid"/> says where on its picture a leaf is.</summary>
    public void Add(Mesh mesh, Matrix4x4 place, Func<int, Paint?> paintOf, Func<Vector2, bool>? solid = null)
    {
        for (var part = 0; part < mesh.Parts.Length; part++)
        {
            if (paintOf(part) is not { } paint) continue;
            var list = mesh.Parts[part];
            for (var i = 0; i < list.Length; i += 3)
            {
                var (a, b, c) = (list[i], list[i + 1], list[i + 2]);
                corners.Add((Vector3.Transform(mesh.Positions[a], place), Vector3.Transform(mesh.Positions[b], place),
                    Vector3.Transform(mesh.Positions[c], place)));
                faces.Add(new Face { NormalA = Turned(a), NormalB = Turned(b), NormalC = Turned(c), A = Uv(a), B = Uv(b), C = Uv(c),
                    Paint = paint, Solid = solid });
            }
        }
        Vector3 Turned(int corner) => Vector3.TransformNormal(mesh.Normals[corner], place).Normalised;
        Vector2 Uv(int corner) => mesh.Uv.Length > corner ? mesh.Uv[corner] : default;
    }

    /// <summary>
    /// Linear light for every pixel, row 0 at the bottom; a look along <paramref name="heading"/> with this vertical angle.
    /// </summary>
    public Vector3[] Take(int width, int height, Quaternion heading, float lens, int samples)
    {
        rays = new Rays(corners);
        all = [.. faces];
        var picture = new Vector3[width * height];
        var slope = MathF.Tan(lens * Angles.ToRadians / 2);
        Parallel.ForEach(Partitioner.Create(0, height, 4), rows =>
        {
            for (var y = rows.Item1; y < rows.Item2; y++)
                for (var x = 0; x < width; x++)
                {
                    var sum = Vector3.Zero;
                    for (var i = 0; i < samples; i++)
                    {
                        // spread over the pixel, and over the lens
                        var chance = new Chance((uint)(y * width + x), i);
                        var inside = chance.Pair();
                        var round = chance.Pair();
                        var way = heading * new Vector3(((x + inside.X) * 2 - width) / height * slope,
                            ((y + inside.Y) * 2 / height - 1) * slope, 1);
                        var (sin, cos) = MathF.SinCos(round.X * MathF.Tau);
                        var from = Eye + heading * new Vector3(cos, sin, 0) * (MathF.Sqrt(round.Y) * Lens);
                        // one bright speck doesn't fill a pixel
                        sum += Vector3.Min(See(from, (Eye + way * Focus - from).Normalised, ref chance, 0), new Vector3(6));
                    }
                    picture[y * width + x] = sum / samples;
                }
        });
        return picture;
    }

    Vector3 See(Vector3 from, Vector3 way, ref Chance chance, int bounce)
    {
        var (distance, at, normal, coat) = Meet(from, way);
        if (distance == float.PositiveInfinity) return Sky(way) + Shafts(from, way, 120, ref chance, bounce);

        // shadows are soft because the sun is a disc; cloth and skin catch a rim of its light from behind
        var toSun = (Sun + chance.Ball() * 0.02f).Normalised;
        var lit = Vector3.Dot(normal, toSun);
        var caught = MathF.Max(lit, 0) + coat.Through * MathF.Max(-lit, 0)
            + 0.9f * MathF.Pow(1 - MathF.Max(Vector3.Dot(normal, -way), 0), 4) * MathF.Max(Vector3.Dot(way, toSun), 0);
        var light = caught > 0.02f ? SunColor * (caught * Open(at + normal * 0.006f, toSun)) : Vector3.Zero;

        // thin things get their part of the sky without asking
        var around = (normal + chance.Ball() * 0.99f).Normalised;
        var dark = bounce == 0 && coat.Through == 0 ? Meet(at + normal * 0.006f, around, 12)
            : (float.PositiveInfinity, default, default, default);
        light += dark.Distance == float.PositiveInfinity ? Glow(around) * (1 - coat.Through * 0.4f)
            : dark.Look.Color * Glow(new Vector3(0, 0.5f, 0.866f)) * 0.35f;
        var seen = coat.Color * light;

        if (coat.Gloss > 0 && bounce == 0)
        {
            var back = Vector3.Reflect(way, normal);
            var mirror = coat.Gloss * (0.04f + 0.96f * MathF.Pow(1 - MathF.Max(Vector3.Dot(-way, normal), 0), 5));
            if (mirror > 0.01f) seen = Vector3.Lerp(seen, See(at + normal * 0.004f, back, ref chance, 1), mirror);
        }
        var clear = MathF.Exp(-distance * Haze);
        return seen * clear + Glow((way with { Y = MathF.Max(way.Y, 0) + 0.03f }).Normalised) * (1 - clear) * 0.8f
            + Shafts(from, way, distance, ref chance, bounce);
    }

    /// <summary>Sunlight that the haze scatters on the way, but where something stands in it.</summary>
    Vector3 Shafts(Vector3 from, Vector3 way, float distance, ref Chance chance, int bounce)
    {
        if (bounce > 0) return default;
        var reach = MathF.Min(distance, 70);
        var toward = MathF.Max(Vector3.Dot(way, Sun), 0);
        var glow = 0.12f + 1.6f * MathF.Pow(toward, 12);
        return SunColor * (Open(from + way * reach * chance.Next(), Sun) * glow * (1 - MathF.Exp(-reach * Haze)) * 0.35f);
    }

    float Open(Vector3 from, Vector3 way) => rays.Find(from, way, out _, out _, 60, solid, any: true) == float.PositiveInfinity ? 1 : 0;

    bool IsSolid(int number, Vector2 place) => all[number].Solid is not { } there || there(UvOf(all[number], place));

    static Vector2 UvOf(in Face face, Vector2 place) => face.A * (1 - place.X - place.Y) + face.B * place.X + face.C * place.Y;

    (float Distance, Vector3 At, Vector3 Normal, Seen Look) Meet(Vector3 from, Vector3 way, float reach = float.PositiveInfinity)
    {
        var distance = rays.Find(from, way, out var number, out var place, reach, solid);
        if (number < 0) return (float.PositiveInfinity, default, default, default);
        ref readonly var face = ref all[number];
        var at = from + way * distance;
        var normal = (face.NormalA * (1 - place.X - place.Y) + face.NormalB * place.X + face.NormalC * place.Y).Normalised;
        if (Vector3.Dot(normal, way) > 0) normal = -normal;
        var look = face.Paint(at, UvOf(face, place), ref normal);
        return (distance, at, normal, look);
    }

    /// <summary>
    /// The same for every run. The samples of one pixel spread evenly over whatever they are asked for, instead of falling where
    /// they like: half the noise for the same work.
    /// </summary>
    struct Chance(uint pixel, int sample)
    {
        uint asked = pixel * 2654435769;

        float Start()
        {
            asked += 0x9E3779B9;
            var mixed = (asked ^ asked >> 16) * 0x85EBCA6B;
            mixed = (mixed ^ mixed >> 13) * 0xC2B2AE35;
            return ((mixed ^ mixed >> 16) >> 8) / 16777216f;
        }

        static float Rest(float value) => value - MathF.Floor(value);

        public float Next() => Rest(Start() + sample * 0.618034f);
        public Vector2 Pair() => new(Rest(Start() + sample * 0.7548777f), Rest(Start() + sample * 0.5698403f));

        public Vector3 Ball()
        {
            var pair = Pair();
            var height = pair.X * 2 - 1;
            var turn = pair.Y * MathF.Tau;
            var flat = MathF.Sqrt(1 - height * height);
            return new Vector3(MathF.Cos(turn) * flat, height, MathF.Sin(turn) * flat);
        }
    }
}

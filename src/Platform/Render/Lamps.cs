using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Which lamps reach which part of the view. The picture is cut into tiles and its depth into slices that double their
/// distance; each such cell gets a list, so a pixel looks only at the few lamps near it, however many there are.
/// </summary>
static unsafe class Lamps
{
    public const int Across = 16;
    public const int Up = 9;
    public const int Slices = 16;

    // Metres at which the first slice ends, and slices for each doubling.
    public const float Nearest = 1;
    public const float SlicesPerDoubling = 1.6f;

    const int Most = 512;

    static readonly List<(Light Light, float Weight)> lit = [];
    static readonly Vector4[] lamps = new Vector4[Most * 3];
    /// <summary>Away: how far the lamp is from the middle of the cell, as a share of its range.</summary>
    internal static readonly List<(int Cell, int Lamp, float Away)> entries = [];
    static uint[] grid = new uint[8192];

    /// <summary>Numbers in a row, as in Shaders/Lamps.glsl.</summary>
    const int Row = 256;

    static readonly GpuTable lampTable = new(ShaderProgram.LampUnit, Row, InternalFormat.Rgba32f, PixelFormat.Rgba, PixelType.Float);
    static readonly GpuTable gridTable = new(ShaderProgram.LampGridUnit, Row, InternalFormat.R32ui, PixelFormat.RedInteger,
        PixelType.UnsignedInt);

    /// <summary>How many reach the view that was gathered last.</summary>
    public static int Count { get; private set; }

    public static void Gather(Camera camera, View view, in Matrix4x4 worldToView, in Matrix4x4 viewToClip)
    {
        lit.Clear();
        foreach (var light in World.All<Light>())
        {
            if (light.Kind == LightKind.Sun || light.Intensity <= 0 || (light.Layers & camera.Layers) == 0) continue;
            var place = light.Node.Position;
            if (!view.Sees(Bounds.Around(place, new Vector3(light.Range * 2)))) continue;
            lit.Add((light, light.Intensity * light.Range / MathF.Max(Vector3.Distance(place, view.Eye), 1)));
        }
        // the weakest machines keep only the strongest
        var most = Math.Min(Quality.Lamps, Most);
        var each = Math.Clamp(Quality.LampsPerPixel, 1, 255);
        lit.Sort(static (a, b) => b.Weight.CompareTo(a.Weight));
        if (lit.Count > most) lit.RemoveRange(most, lit.Count - most);
        Count = lit.Count;
        if (Count == 0 && lampTable.Made) return;

        entries.Clear();
        for (var i = 0; i < Count; i++)
        {
            var light = lit[i].Light;
            var place = light.Node.Position;
            lamps[i * 3] = new Vector4(place, MathF.Max(light.Range, 0.01f));
            lamps[i * 3 + 1] = light.Color.ToLinear() * light.Intensity;
            lamps[i * 3 + 2] = new Vector4(light.Node.Forward, light.Kind == LightKind.Spot
                ? MathF.Cos(light.SpotAngle / 2 * Angles.ToRadians) : -1);
            FindCells(i, Vector3.Transform(place, worldToView), light.Range, viewToClip);
        }
        // where not all may shine, those do that reach a place best
        entries.Sort(static (a, b) => a.Cell != b.Cell ? a.Cell.CompareTo(b.Cell) : a.Away.CompareTo(b.Away));

        // first a number for each cell (where its list begins, and how long it is), then the lists
        const int cells = Across * Up * Slices;
        if (grid.Length < cells + entries.Count) grid = new uint[(cells + entries.Count) * 3 / 2];
        Array.Clear(grid, 0, cells);
        for (var i = 0; i < entries.Count; i++)
        {
            var (cell, lamp, _) = entries[i];
            if (grid[cell] == 0) grid[cell] = (uint)(cells + i) << 8;
            if ((grid[cell] & 255) < each) grid[cell]++;
            grid[cells + i] = (uint)lamp;
        }

        lampTable.Send<Vector4>(lamps.AsSpan(0, Count * 3));
        gridTable.Send<uint>(grid.AsSpan(0, cells + entries.Count));
    }

    /// <summary>All cells that the ball of light may touch; a few too many don't hurt.</summary>
    internal static void FindCells(int lamp, Vector3 place, float range, in Matrix4x4 viewToClip)
    {
        var (near, far) = (place.Z - range, place.Z + range);
        if (far <= 0) return;
        var (left, right) = (0, Across - 1);
        var (low, high) = (0, Up - 1);
        if (viewToClip.M34 == 0)
        {
            // no perspective: the same size at every distance
            (left, right) = Reach((place.X - range) * viewToClip.M11, (place.X + range) * viewToClip.M11, Across);
            (low, high) = Reach((place.Y - range) * viewToClip.M22, (place.Y + range) * viewToClip.M22, Up);
        }
        else if (near > 0.05f)
        {
            (left, right) = Reach(viewToClip.M11 * MathF.Min((place.X - range) / near, (place.X - range) / far),
                viewToClip.M11 * MathF.Max((place.X + range) / near, (place.X + range) / far), Across);
            (low, high) = Reach(viewToClip.M22 * MathF.Min((place.Y - range) / near, (place.Y - range) / far),
                viewToClip.M22 * MathF.Max((place.Y + range) / near, (place.Y + range) / far), Up);
        }
        var (first, last) = viewToClip.M34 == 0 ? (0, 0) : (Slice(near), Slice(far));
        // from the middle of a tile to its corner, a metre ahead
        var corner = new Vector2(1 / (viewToClip.M11 * Across), 1 / (viewToClip.M22 * Up)).Length();
        for (var slice = first; slice <= last; slice++)
        {
            var depth = viewToClip.M34 == 0 ? place.Z : Nearest * MathF.Pow(2, (slice + 0.5f) / SlicesPerDoubling);
            var wide = viewToClip.M34 == 0 ? 1 : depth;
            // the first slice begins at the eye, the last one never ends
            var deep = viewToClip.M34 == 0 ? 0 : slice == 0 ? 1 : slice == Slices - 1 ? float.PositiveInfinity : HalfSlice;
            for (var y = low; y <= high; y++)
                for (var x = left; x <= right; x++)
                {
                    var middle = new Vector3(((x + 0.5f) / Across * 2 - 1) * wide / viewToClip.M11,
                        ((y + 0.5f) / Up * 2 - 1) * wide / viewToClip.M22, depth);
                    var away = Vector3.Distance(middle, place);
                    if (away > range + deep * middle.Length() + (1 + deep) * wide * corner) continue;
                    entries.Add((x + Across * (y + Up * slice), lamp, away / range));
                }
        }
    }

    /// <summary>How much farther than its middle a slice reaches, as a share of the way there.</summary>
    static readonly float HalfSlice = MathF.Pow(2, 0.5f / SlicesPerDoubling) - 1;

    static int Slice(float depth) => Math.Clamp((int)(MathF.Log2(MathF.Max(depth / Nearest, 1)) * SlicesPerDoubling), 0, Slices - 1);

    static (int, int) Reach(float from, float to, int tiles) =>
        ((int)Math.Clamp((from * 0.5f + 0.5f) * tiles, 0, tiles), (int)Math.Clamp((to * 0.5f + 0.5f) * tiles, -1, tiles - 1));
}

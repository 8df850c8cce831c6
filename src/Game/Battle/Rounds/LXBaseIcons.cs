namespace Lorvex;

/// <summary>A small sign that floats above the supply crate of one's own base, so that it is found.</summary>
public sealed class LXBaseIcons : Component
{
    // Metres: from the eye, above the crate, up and down, and across.
    const float Seen = 60;
    const float Above = 2.4f;
    const float Bob = 0.06f;
    const float Metres = 0.9f;

    const float ScanSeconds = 2;
    const int Pixels = 64;

    readonly record struct Icon(Node Sign, int Team, Vector3 At);

    static Material? picture;

    readonly List<Icon> icons = [];
    double nextScan;

    void Clear()
    {
        foreach (var icon in icons) icon.Sign.Destroy();
        icons.Clear();
    }

    void Scan()
    {
        Clear();
        for (var side = 0; side < 2; side++)
            if (LXBaseCrate.Placed[side]) Add(side, LXBaseCrate.At[side] + Vector3.UnitY * Above);
    }

    void Add(int team, Vector3 at)
    {
        var sign = new Node("LX base icon") { LocalScale = new Vector3(Metres), Position = at };
        sign.Add(new MeshRenderer { Mesh = Shapes.Quad, Material = Picture(), Shadows = ShadowMode.Off });
        icons.Add(new(sign, team, at));
    }

    protected override void Late()
    {
        if (!LXBattle.Instance)
        {
            if (icons.Count > 0) Clear();
            return;
        }
        if (Time.Unscaled >= nextScan)
        {
            nextScan = Time.Unscaled + ScanSeconds;
            Scan();
        }
        var side = LXBattle.Instance!.OnFoot.Soldier is { } own && own ? own.Team : -1;
        foreach (var icon in icons)
        {
            var shown = Camera.Main && icon.Team == side && !LXRealism.DeadScreen
                && Vector3.DistanceSquared(Camera.Main!.Node.Position, icon.At) < Seen * Seen;
            if (icon.Sign.Active != shown) icon.Sign.Active = shown;
            if (!shown) continue;
            var at = icon.At + Vector3.UnitY * (Bob * MathF.Sin((float)Time.Now * 1.6f + icon.At.X));
            icon.Sign.SetPose(at, Rotations.Look(at - Camera.Main!.Node.Position));
        }
    }

    // ---- the picture: a pale sign with a dark rim on a dark disc ----

    static Material Picture()
    {
        if (picture) return picture;
        var texture = new Texture(Pixels, Pixels) { Name = "base icon", Repeats = false };
        for (var j = 0; j < Pixels; j++)
            for (var i = 0; i < Pixels; i++)
            {
                var (u, v) = ((i + 0.5f) / Pixels * 2 - 1, (j + 0.5f) / Pixels * 2 - 1);
                var glyph = Rounds(u, v);
                var rim = 0.85f * MathF.Max(Rounds(0.9f * u, 0.9f * v), MathF.Max(Rounds(u + 0.06f, v), Rounds(u - 0.06f, v)));
                var cover = rim + glyph * (1 - rim);
                var disc = Math.Clamp((0.98f - MathF.Sqrt(u * u + v * v)) * 20, 0, 1) * 0.35f;
                var color = cover < disc
                    ? new Color(0.12f, 0.14f, 0.1f, disc)
                    : new Color(0.05f + 0.88f * glyph, 0.06f + 0.84f * glyph, 0.05f + 0.73f * glyph, cover);
                var pixel = texture.Pixels.AsSpan((j * Pixels + i) * 4, 4);
                pixel[0] = (byte)(color.R * 255);
                pixel[1] = (byte)(color.G * 255);
                pixel[2] = (byte)(color.B * 255);
                pixel[3] = (byte)(color.A * 255);
            }
        var material = new Material("Sprite") { Name = texture.Name, Texture = (Texture)texture.Keep() };
        return picture = (Material)material.Keep();
    }

    static float Box(float u, float v, float x0, float y0, float x1, float y1) => u >= x0 && u <= x1 && v >= y0 && v <= y1 ? 1 : 0;
    static float Disc(float u, float v, float x, float y, float r) => (u - x) * (u - x) + (v - y) * (v - y) <= r * r ? 1 : 0;

    /// <summary>Three cartridges side by side.</summary>
    static float Rounds(float u, float v)
    {
        foreach (var c in (ReadOnlySpan<float>)[-0.42f, 0, 0.42f])
        {
            var bullet = MathF.Abs(u - c) < (0.55f - v) * 0.13f / 0.35f + 0.02f && Box(u, v, c - 0.06f, 0.2f, c + 0.06f, 0.55f) > 0;
            if (bullet || Box(u, v, c - 0.13f, -0.6f, c + 0.13f, 0.2f) > 0 || v > 0.2f && Disc(u, v, c, 0.2f, 0.13f) > 0) return 1;
        }
        return 0;
    }
}

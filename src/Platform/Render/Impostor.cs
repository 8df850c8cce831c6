using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Pictures of a thing from all around, also from above, colour and shape: from afar one lit card with them looks the same.
/// </summary>
sealed partial class Impostor
{
    // A row of pictures from eight sides for each height that they are taken from.
    const int Sides = 8;
    const int Rows = 3;

    /// <summary>Degrees from one row to the next.</summary>
    const float Rise = 37.5f;

    /// <summary>Pixels upwards: as many as a thing fills when its picture takes over, on a screen 1080 high.</summary>
    const int Tall = 192;

    /// <summary>Share of its height in which a tree has the middle of its crown: the pictures turn around that.</summary>
    const float Middle = 0.6f;

    static readonly Dictionary<(Mesh, Material?), Impostor> all = [];
    static readonly List<Impostor> waiting = [];
    static readonly View view = new();
    static Mesh? card;

    readonly Mesh mesh;
    readonly Material?[] materials;
    readonly Picture colors, shapes;

    /// <summary>Metres: from its axis outwards, from the middle of its crown down and up.</summary>
    readonly float reach, below, above;

    /// <summary>Pixels of one side: as many to a metre as upwards, or the picture is blurred.</summary>
    readonly int wide;

    int taken;

    public readonly Material Material = new("Hidden/Impostor") { Blend = Blend.CutOut, TwoSided = true };

    /// <summary>Taken once for each thing, and kept for as long as its mesh lives. Any thread may ask.</summary>
    public static Impostor Of(Mesh mesh, Material?[] materials)
    {
        lock (all)
        {
            foreach (var (known, old) in all.Where(static one => !one.Key.Item1).ToList())
            {
                old.Free();
                all.Remove(known);
            }
            var key = (mesh, materials.FirstOrDefault());
            if (all.TryGetValue(key, out var impostor)) return impostor;
            all[key] = impostor = new Impostor(mesh, materials);
            if (Engine.Headless) return impostor;
            impostor.kept = Task.Run(impostor.FindKept);
            waiting.Add(impostor);
            return impostor;
        }
    }

    Impostor(Mesh mesh, Material?[] materials)
    {
        this.mesh = mesh;
        this.materials = materials;
        var height = mesh.Bounds.Size.Y;
        below = height * Middle;
        above = height * (1 - Middle);
        foreach (var corner in mesh.Positions) reach = MathF.Max(reach, new Vector2(corner.X, corner.Z).Length());
        wide = Math.Clamp((int)MathF.Ceiling(Tall / 32 * reach * 2 / MathF.Max(height, 0.01f)), 1, Tall / 32) * 32;
        colors = Sheet();
        colors.Name = Material.Name = "far " + mesh.Name;
        shapes = Sheet();
        Material.Keep();
        Material.Set("_Size", new Vector4(reach, below, above, mesh.Bounds.Min.Y));
        Material.Set("_Pictures", new Vector4(Sides, Rows, Rise * Angles.ToRadians, Tall));
        Material.Set("_MainTex", colors);
        Material.Set("_BumpMap", shapes);

        // light as it is, not as screens want it: the sampler decodes what the copy encodes
        Picture Sheet() => (Picture)new Picture(wide * Sides, Tall * Rows) { MipMaps = true, Anisotropy = 1 }.Keep();
    }

    /// <summary>1 wide, 1 below and 1 above the middle of the crown; the shader gives it its size.</summary>
    public static Mesh Card
    {
        get
        {
            if (card) return card;
            card = new Mesh
            {
                Name = "card",
                Positions = [new(-1, -1, 0), new(1, -1, 0), new(-1, 0, 0), new(1, 0, 0), new(-1, 1, 0), new(1, 1, 0)],
                Parts = [[0, 2, 1, 1, 2, 3, 2, 4, 3, 3, 4, 5]],
            };
            card.Keep();
            card.Changed();
            return card;
        }
    }

    Scattered.Level? crossed;

    /// <summary>Its pictures from the front and from the right on two crossed cards, as other programs know far trees.</summary>
    public Scattered.Level Crossed => crossed ??= new(new Mesh
    {
        Name = mesh.Name,
        Positions = [.. Corners(new(-reach, 0, 0)), .. Corners(new(0, 0, reach))],
        Uv = [.. Views(0), .. Views(Sides / 4)],
        Parts = [[0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7]],
    }, [Material], 0);

    Vector3[] Corners(Vector3 right)
    {
        var foot = new Vector3(0, mesh.Bounds.Min.Y, 0);
        var top = new Vector3(0, below + above, 0);
        return [foot - right, foot + right, foot + top - right, foot + top + right];
    }

    static Vector2[] Views(int side)
    {
        var left = (float)side / Sides;
        var right = (side + 1f) / Sides;
        var top = 1f / Rows;
        return [new(left, 0), new(right, 0), new(left, top), new(right, top)];
    }

    /// <summary>Takes one picture of a thing that lacks some. False: there is no such thing left.</summary>
    /// <param name="patient">Nobody needs them yet: those that are still looked for on the disk come later.</param>
    public static bool TakeNext(bool patient = false)
    {
        lock (all)
        {
            if (waiting.Count == 0) return false;
            if (patient && waiting.FindIndex(static one => one.kept is not { IsCompleted: false }) is var found)
            {
                if (found < 0) return true;
                (waiting[found], waiting[^1]) = (waiting[^1], waiting[found]);
            }
            var impostor = waiting[^1];
            if (impostor.taken == 0 && impostor.ShowKept())
            {
                waiting.RemoveAt(waiting.Count - 1);
                return true;
            }
            if (impostor.TakeOne()) waiting.RemoveAt(waiting.Count - 1);
            return true;
        }
    }

    /// <summary>True: that was its last one.</summary>
    bool TakeOne()
    {
        if (!mesh || !colors) return true;
        var next = taken++;
        if (next % 2 == 0) Take(next / 2, colors, Shader.Find("Hidden/BakeColor")!);
        else Take(next / 2, shapes, Shader.Find("Hidden/BakeShape")!);
        if (next < Sides * Rows * 2 - 1) return false;
        Keep();
        return true;
    }

    void Take(int which, Picture into, Shader eyes)
    {
        Arrivals.Begin(null);
        var gl = Window.GL;
        // twigs thinner than a pixel leave a trace in some of its samples, as they do on the screen
        var canvas = Canvas.Borrow(wide, Tall, 4);
        canvas.Bind();
        gl.Viewport(0, 0, (uint)canvas.Width, (uint)canvas.Height);
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);

        // from this side and height, looking back at the thing
        var side = which % Sides;
        var row = which / Sides;
        var turn = Rotations.Euler(row * Rise, side * 360f / Sides + 180, 0);
        var (sin, cos) = MathF.SinCos(row * Rise * Angles.ToRadians);
        var down = below * cos + reach * sin;
        var up = above * cos + reach * sin;
        var away = reach + below + above;
        var eye = new Vector3(0, mesh.Bounds.Min.Y + below, 0) + Vector3.Transform(new Vector3(0, (up - down) / 2, -away), turn);
        var worldToView = Projection.ToView(eye, turn);
        var worldToClip = worldToView * Projection.Orthographic(reach * 2, down + up, 0.01f, away * 2);
        view.Begin(eye, worldToClip, uint.MaxValue, forShadow: false, 1, 1, eyes);
        for (var part = 0; part < mesh.Parts.Length; part++)
            view.Add(mesh, part, part < materials.Length ? materials[part] : materials.FirstOrDefault(), Matrix4x4.Identity);
        view.Finish();
        Renderer.SetFrame(new FrameValues
        {
            WorldToClip = worldToClip, WorldToView = worldToView, Eye = new Vector4(eye, 0.01f), SunDirection =
                new Vector4(0, 1, 0, away * 2),
            FogReach = new Vector4(0, 0, 0, canvas.Covered),
        });
        view.Draw(Pass.Opaque, Pass.Fade);
        Renderer.CopyPlain(canvas, into, (side * wide, row * Tall, wide, Tall));
        canvas.Return();
        if (which == Sides * Rows - 1) into.MakeMipMaps();
    }

    void Free()
    {
        colors.Destroy();
        shapes.Destroy();
        Material.Destroy();
    }
}

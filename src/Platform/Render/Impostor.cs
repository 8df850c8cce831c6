using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>Pictures of a thing from eight sides, colour and shape: from afar one lit card with them looks the same.</summary>
sealed class Impostor
{
    const int Sides = 8, Tall = 256;

    /// <summary>Drawn larger first, so that twigs thinner than a pixel leave a trace.</summary>
    const int Finer = 2;

    static readonly Dictionary<(Mesh, Material?), Impostor> all = [];
    static readonly List<Impostor> waiting = [];
    static readonly View view = new();
    static Mesh? card;

    readonly Mesh mesh;
    readonly Material?[] materials;
    readonly Picture colors, normals;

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
            if (!all.TryGetValue(key, out var impostor)) all[key] = impostor = new Impostor(mesh, materials);
            return impostor;
        }
    }

    Impostor(Mesh mesh, Material?[] materials)
    {
        (this.mesh, this.materials) = (mesh, materials);
        var (width, height) = Size;
        wide = Math.Clamp((int)MathF.Ceiling(Tall / 64 * width / height), 1, Tall / 64) * 64;
        (colors, normals) = (Strip(), Strip());
        colors.Keep();
        normals.Keep();
        Material.Keep();
        Material.Set("_Size", new Vector4(width, height, mesh.Bounds.Min.Y, 0));
        Material.Set("_MainTex", colors);
        Material.Set("_BumpMap", normals);
        if (!Engine.Headless) waiting.Add(this);
    }

    /// <summary>1 wide, 1 high, standing on the ground.</summary>
    public static Mesh Card
    {
        get
        {
            if (card) return card;
            card = new Mesh
            {
                Name = "card",
                Positions = [new(-0.5f, 0, 0), new(0.5f, 0, 0), new(0.5f, 1, 0), new(-0.5f, 1, 0)],
                Uv = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)],
                Parts = [[0, 2, 1, 0, 3, 2]],
            };
            card.Keep();
            card.Changed();
            return card;
        }
    }

    Picture Strip() => new(wide * Sides, Tall) { Linear = true, MipMaps = true, Anisotropy = 1 };

    (float Width, float Height) Size
    {
        get
        {
            var (min, max) = (mesh.Bounds.Min, mesh.Bounds.Max);
            var reach = Vector2.Max(Vector2.Abs(new Vector2(min.X, min.Z)), Vector2.Abs(new Vector2(max.X, max.Z))).Length();
            return (reach * 2, max.Y - min.Y);
        }
    }

    /// <summary>Takes one picture of a thing that lacks some. False: there is no such thing left.</summary>
    public static bool TakeNext()
    {
        lock (all)
        {
            if (waiting.Count == 0) return false;
            var impostor = waiting[^1];
            var side = impostor.taken++;
            if (side == Sides * 2 - 1 || !impostor.mesh) waiting.RemoveAt(waiting.Count - 1);
            if (!impostor.mesh || !impostor.colors) return true;
            if (side < Sides) impostor.Take(side, impostor.colors, Shader.Find("Hidden/BakeColor")!);
            else impostor.Take(side - Sides, impostor.normals, Shader.Find("Hidden/BakeNormal")!);
            return true;
        }
    }

    void Take(int side, Picture into, Shader eyes)
    {
        var gl = Window.GL;
        var (width, height) = Size;
        var canvas = Canvas.Borrow(wide * Finer, Tall * Finer);
        canvas.Bind();
        gl.Viewport(0, 0, (uint)canvas.Width, (uint)canvas.Height);
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);

        // from this heading, looking back at the thing
        var heading = side * MathF.Tau / Sides;
        var (sin, cos) = MathF.SinCos(heading);
        var eye = new Vector3(0, mesh.Bounds.Centre.Y, 0) + new Vector3(sin, 0, cos) * (width + 1);
        var worldToView = Projection.ToView(eye, Quaternion.CreateFromAxisAngle(Vector3.UnitY, heading + MathF.PI));
        var worldToClip = worldToView * Projection.Orthographic(width, height, 0.01f, width * 2 + 2);
        view.Begin(eye, worldToClip, uint.MaxValue, forShadow: false, 1, 1, eyes);
        for (var part = 0; part < mesh.Parts.Length; part++)
            view.Add(mesh, part, part < materials.Length ? materials[part] : materials.FirstOrDefault(), Matrix4x4.Identity);
        view.Finish();
        Renderer.SetFrame(new FrameValues { WorldToClip = worldToClip, WorldToView = worldToView, Eye = new Vector4(eye, 0.01f), SunDirection = new Vector4(0, 1, 0, width * 2 + 2) });
        view.Draw(Pass.Opaque, Pass.Fade);
        Renderer.CopyPlain(canvas, into, (side * wide, 0, wide, Tall));
        canvas.Return();
        if (side == Sides - 1) into.MakeMipMaps();
    }

    void Free()
    {
        colors.Destroy();
        normals.Destroy();
        Material.Destroy();
    }
}

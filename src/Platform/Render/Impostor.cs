using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>Pictures of a thing from eight sides, colour and shape: from afar one lit card with them looks the same.</summary>
sealed class Impostor
{
    const int Sides = 8, Wide = 128, Tall = 256;

    /// <summary>Drawn larger first, so that twigs thinner than a pixel leave a trace.</summary>
    const int Finer = 2;

    static readonly Dictionary<(Mesh, Material?), Impostor> all = [];
    static readonly List<Impostor> waiting = [];
    static readonly View view = new();
    static Mesh? card;

    readonly Mesh mesh;
    readonly Material?[] materials;
    readonly Picture colors = Strip(), normals = Strip();
    bool colored;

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
        colors.Keep();
        normals.Keep();
        Material.Keep();
        var (width, height) = Size;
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

    static Picture Strip() => new(Wide * Sides, Tall) { Linear = true, MipMaps = true, Anisotropy = 1 };

    (float Width, float Height) Size
    {
        get
        {
            var (min, max) = (mesh.Bounds.Min, mesh.Bounds.Max);
            var reach = Vector2.Max(Vector2.Abs(new Vector2(min.X, min.Z)), Vector2.Abs(new Vector2(max.X, max.Z))).Length();
            return (reach * 2, max.Y - min.Y);
        }
    }

    /// <summary>Takes one picture of a thing that lacks one. False: there is no such thing left.</summary>
    public static bool TakeNext()
    {
        lock (all)
        {
            if (waiting.Count == 0) return false;
            var impostor = waiting[^1];
            var colored = impostor.colored;
            impostor.colored = true;
            if (colored || !impostor.mesh) waiting.RemoveAt(waiting.Count - 1);
            if (!impostor.mesh || !impostor.colors) return true;
            if (colored) impostor.Take(impostor.normals, Shader.Find("Hidden/BakeNormal")!);
            else impostor.Take(impostor.colors, Shader.Find("Hidden/BakeColor")!);
            return true;
        }
    }

    void Take(Picture into, Shader eyes)
    {
        var gl = Window.GL;
        var (width, height) = Size;
        var canvas = Canvas.Borrow(into.Width * Finer, into.Height * Finer);
        canvas.Bind();
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        for (var side = 0; side < Sides; side++)
        {
            // from this heading, looking back at the thing
            var (sin, cos) = MathF.SinCos(side * MathF.Tau / Sides);
            var middle = new Vector3(0, mesh.Bounds.Centre.Y, 0);
            var eye = middle + new Vector3(sin, 0, cos) * (width + 1);
            var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, side * MathF.Tau / Sides + MathF.PI);
            var worldToView = Projection.ToView(eye, turn);
            var worldToClip = worldToView * Projection.Orthographic(width, height, 0.01f, width * 2 + 2);
            canvas.Bind();
            gl.Viewport(side * Wide * Finer, 0, Wide * Finer, Tall * Finer);
            view.Begin(eye, worldToClip, uint.MaxValue, forShadow: false, 1, 1, eyes);
            for (var part = 0; part < mesh.Parts.Length; part++)
                view.Add(mesh, part, part < materials.Length ? materials[part] : materials.FirstOrDefault(), Matrix4x4.Identity);
            view.Finish();
            Renderer.SetFrame(new FrameValues { WorldToClip = worldToClip, WorldToView = worldToView, Eye = new Vector4(eye, 0.01f), SunDirection = new Vector4(0, 1, 0, width * 2 + 2) });
            view.Draw(Pass.Opaque, Pass.Fade);
        }
        Renderer.CopyPlain(canvas, into);
        canvas.Return();
        into.MakeMipMaps();
    }

    void Free()
    {
        colors.Destroy();
        normals.Destroy();
        Material.Destroy();
    }
}

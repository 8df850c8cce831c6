/*
 * Collects rectangles in one growing array and hands them to the GPU as instances. Begin starts a
 * frame, Add appends pieces while SetDepth marks where each depth starts, and Show sorts them into
 * batches, uploads and draws them. Gui.Into runs the same path between Interrupt and Dispose: its
 * pieces go after the frame's own in the same array, and have to be shown before Dispose moves the
 * end back. A piece carries its number in the shared picture list until Sort swaps that for a
 * texture slot. PixelArea is the clip that goes with each piece.
 */
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Lorvex.Platform;

/// <summary>
/// Everything flat that a frame shows: slanted rectangles of a picture, or of a sign. They are noted while the screens
/// run, put in order by depth once, and drawn in as few calls as there are handfuls of pictures.
/// </summary>
static unsafe class Painter
{
    /// <summary>Every driver can read sixteen pictures at once. One without a GPU would do so for every single pixel.</summary>
    static readonly int MostPictures = Gpu.Software ? 1 : 15;

    // beside the number of the picture: its slanted edges are softened; its colours come as light
    const uint Soft = 1 << 16;
    const uint Light = 1 << 17;

    /// <summary>
    /// The bytes go to the GPU as they lie here, 56 for each piece. Whoever changes a field or its
    /// order must change the offsets in Point too.
    /// </summary>
    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    struct Piece
    {
        public Vector2 Corner, Across, Down;
        public Vector4 Source;
        public uint Tint;
        public uint Picture;
        public ushort Left, Top, Right, Bottom;
    }

    /// <summary>Pieces noted one after the other at the same depth.</summary>
    readonly record struct Layer(float Depth, int First) : IComparable<Layer>
    {
        /// <summary>
        /// The greater depth comes first and so lies underneath. At equal depth the layer noted
        /// earlier comes first, so later pieces cover earlier ones.
        /// </summary>
        public int CompareTo(Layer other) => Depth != other.Depth ? other.Depth.CompareTo(Depth) : First.CompareTo(other.First);
    }

    static Piece[] pieces = new Piece[1024];
    /// <summary>
    /// The pieces from first up to count belong to the current drawing; those before first belong
    /// to one that was interrupted.
    /// </summary>
    static int first, count;
    static Piece[] sorted = new Piece[1024];
    static List<Layer> layers = [];
    static readonly List<int> ends = [];
    static readonly List<object> pictures = [];
    static readonly List<int> slots = [];
    static object? lastPicture;
    static uint lastNumber;

    /// <summary>False in frames that nobody will see: the screens run, but nothing is noted.</summary>
    public static bool Drawing { get; private set; }

    public static int Count => count - first;

    public static void Begin(bool drawing)
    {
        Drawing = drawing;
        first = count = 0;
        layers.Clear();
        pictures.Clear();
        lastPicture = null;
        SetDepth(0);
    }

    static List<Layer> spare = [];

    /// <summary>For something in between: what was noted so far is left alone, and goes on when this is disposed.</summary>
    public static Interrupted Interrupt()
    {
        // The picture list is kept, not cleared: the numbers in the pieces put aside still point
        // into it. There is one spare list of layers, so there is room for one interruption at a
        // time.
        var before = new Interrupted(first, count, Drawing);
        (layers, spare) = (spare, layers);
        layers.Clear();
        first = count;
        Drawing = true;
        SetDepth(0);
        return before;
    }

    public readonly struct Interrupted(int first, int count, bool drawing) : IDisposable
    {
        public void Dispose()
        {
            (layers, spare) = (spare, layers);
            Painter.first = first;
            Painter.count = count;
            Drawing = drawing;
        }
    }

    public static void SetDepth(float depth)
    {
        // A layer without pieces is replaced, so no two layers start at the same piece. Depth 0
        // and then 5 with nothing added between leaves only the layer for 5.
        if (layers.Count > 0 && (layers[^1].Depth == depth || layers[^1].First == count))
        {
            if (layers[^1].Depth == depth) return;
            layers.RemoveAt(layers.Count - 1);
        }
        layers.Add(new Layer(depth, count));
    }

    /// <summary>The picture is a <see cref="Texture"/> or a <see cref="GlyphPage"/>; clip is left, top, right, bottom in pixels.</summary>
    public static void Add(Vector2 corner, Vector2 across, Vector2 down, object picture, in Vector4 source, uint tint,
        in PixelArea clip, bool soft = false)
    {
        // A tint whose top byte is 0 is dropped: 0x00FFFFFF is not noted, 0x01FFFFFF is.
        if (!Drawing || (tint & 0xFF000000) == 0) return;
        if (picture != lastPicture)
        {
            // Leaves before lastPicture is set, so a texture that isn't here yet is asked again at
            // the next piece.
            if (picture is Texture { IsHere: false }) return;
            var number = pictures.IndexOf(picture);
            if (number < 0)
            {
                number = pictures.Count;
                pictures.Add(picture);
            }
            lastPicture = picture;
            lastNumber = (uint)number;
        }
        if (count == pieces.Length) Array.Resize(ref pieces, count * 2);
        ref var piece = ref pieces[count++];
        piece.Corner = corner;
        piece.Across = across;
        piece.Down = down;
        piece.Source = source;
        piece.Tint = tint;
        // The number has the low 16 bits to itself, the flags lie above it: picture 3 with soft
        // edges becomes 0x10003.
        piece.Picture = lastNumber | (soft ? Soft : 0) | (picture is Texture { Linear: false } ? Light : 0);
        (piece.Left, piece.Top) = (clip.Left, clip.Top);
        (piece.Right, piece.Bottom) = (clip.Right, clip.Bottom);
    }

    // ---- drawing ----

    static uint program, array, buffer;
    static int screen;

    /// <summary>Into a framebuffer; 0 is the window.</summary>
    public static void Show(uint frame, int width, int height)
    {
        // With nothing noted the framebuffer isn't even bound, and what it holds stays.
        if (count == first) return;
        var gl = Window.GL;
        if (program == 0) Prepare(gl);

        Sort();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, frame);
        gl.Viewport(0, 0, (uint)width, (uint)height);
        gl.Disable(EnableCap.DepthTest);
        gl.Disable(EnableCap.CullFace);
        gl.Disable(EnableCap.ScissorTest);
        gl.Disable(EnableCap.FramebufferSrgb);
        gl.Enable(EnableCap.Blend);
        gl.BlendEquation(BlendEquationModeEXT.FuncAdd);
        // Alpha has its own factors so that coverage adds up in a picture that starts out clear:
        // 0.5 over 0 gives 0.5, where the colour's factors would give 0.25.
        gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        gl.UseProgram(program);
        gl.Uniform2(screen, 2f / width, -2f / height);
        // Clipping by distance instead of by scissor lets pieces with different clips share one
        // call.
        for (var edge = 0; edge < 4; edge++) gl.Enable(EnableCap.ClipDistance0 + edge);
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        fixed (Piece* start = sorted)
            gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(Count * sizeof(Piece)), start, BufferUsageARB.StreamDraw);

        // as many pieces at once as their pictures allow
        var from = 0;
        for (var batch = 0; batch < ends.Count; batch++)
        {
            for (var slot = 0; slot < MostPictures; slot++)
            {
                var number = slots[batch * MostPictures + slot];
                if (number < 0) break;
                var handle = pictures[number] is GlyphPage page ? page.Handle : ((Texture)pictures[number]).Handle;
                gl.ActiveTexture(TextureUnit.Texture0 + slot);
                gl.BindTexture(TextureTarget.Texture2D, handle);
                // A sampler object left bound here would override the texture's own filtering and
                // wrapping.
                gl.BindSampler((uint)slot, 0);
            }
            Point(gl, from);
            gl.DrawArraysInstanced(PrimitiveType.TriangleStrip, 0, 4, (uint)(ends[batch] - from));
            from = ends[batch];
        }

        // Left on, these would make the result undefined for later shaders that write no clip
        // distances.
        for (var edge = 0; edge < 4; edge++) gl.Disable(EnableCap.ClipDistance0 + edge);
        gl.ActiveTexture(TextureUnit.Texture0);
        gl.BindVertexArray(0);
        gl.UseProgram(0);
        gl.Disable(EnableCap.Blend);
    }

    /// <summary>Puts the layers in order, the farthest first, and gives each piece the place its picture will have.</summary>
    static void Sort()
    {
        if (sorted.Length < Count) sorted = new Piece[pieces.Length];
        ends.Clear();
        slots.Clear();
        Span<int> slotOf = stackalloc int[pictures.Count];
        slotOf.Fill(-1);
        var placed = 0;
        var used = 0;

        var order = CollectionsMarshal.AsSpan(layers);
        Span<int> stops = stackalloc int[order.Length];
        // The ends are taken while the layers still stand in the order they were noted: a layer
        // ends where the next begins. They are then sorted along with the layers, whose neighbours
        // change.
        for (var i = 0; i < order.Length; i++) stops[i] = i + 1 < order.Length ? order[i + 1].First : count;
        order.Sort(stops);

        for (var layer = 0; layer < order.Length; layer++)
        {
            for (var i = order[layer].First; i < stops[layer]; i++)
            {
                ref readonly var piece = ref pieces[i];
                var number = (int)(piece.Picture & 0xFFFF);
                if (slotOf[number] < 0)
                {
                    // A new batch starts at the first piece and when a further picture finds all
                    // slots taken. With 15 slots, if piece 40 brings the sixteenth picture, 40
                    // goes into ends, 15 empty slots are appended, and that picture gets slot 0.
                    // All slots are forgotten, so pictures of the last batch are entered anew when
                    // they return.
                    if (used == MostPictures || placed == 0)
                    {
                        if (placed > 0) ends.Add(placed);
                        for (var slot = 0; slot < MostPictures; slot++) slots.Add(-1);
                        slotOf.Fill(-1);
                        used = 0;
                    }
                    slots[slots.Count - MostPictures + used] = number;
                    slotOf[number] = used++;
                }
                sorted[placed] = piece;
                sorted[placed++].Picture = (uint)slotOf[number] | piece.Picture & (Soft | Light);
            }
        }
        ends.Add(placed);
    }

    static void Prepare(GL gl)
    {
        program = Compile();
        gl.UseProgram(program);
        screen = gl.GetUniformLocation(program, "screen");
        for (var slot = 0; slot < MostPictures; slot++) gl.Uniform1(gl.GetUniformLocation(program, $"picture{slot}"), slot);
        buffer = gl.GenBuffer();
        array = gl.GenVertexArray();
        gl.BindVertexArray(array);
        // The divisor moves each attribute on once per instance, so all four corners of a strip
        // read the same piece.
        for (var field = 0u; field < 5; field++)
        {
            gl.EnableVertexAttribArray(field);
            gl.VertexAttribDivisor(field, 1);
        }
    }

    static void Point(GL gl, int from)
    {
        // Each batch starts at its own byte offset, so instance 0 is its first piece: from 40
        // gives 2240. Tint and picture go in as integers to keep their bits; the clip stays
        // unnormalized, so 300 arrives as 300.
        var start = (byte*)(from * sizeof(Piece));
        gl.VertexAttribPointer(0, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Piece), start);
        gl.VertexAttribPointer(1, 2, VertexAttribPointerType.Float, false, (uint)sizeof(Piece), start + 16);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Piece), start + 24);
        gl.VertexAttribIPointer(3, 2, VertexAttribIType.UnsignedInt, (uint)sizeof(Piece), start + 40);
        gl.VertexAttribPointer(4, 4, VertexAttribPointerType.UnsignedShort, false, (uint)sizeof(Piece), start + 48);
    }

    static uint Compile()
    {
        var pictures = "";
        var choices = "";
        for (var slot = 0; slot < MostPictures; slot++)
        {
            pictures += $"uniform sampler2D picture{slot}; ";
            // Each sampler gets its own case because pieces of one call differ in slot, and GLSL
            // doesn't let a sampler index vary like that. The gradients are passed in because
            // implicit ones are undefined inside such a branch.
            choices += $"case {slot}u: color = textureGrad(picture{slot}, place, dx, dy); break; ";
        }
        return ShaderProgram.Link("Gui", $"#define PICTURES {pictures}\n#define CHOICES {choices}\n{Shader.File("Gui")}");
    }
}

/// <summary>A part of the screen in whole pixels, from the top left.</summary>
readonly record struct PixelArea(ushort Left, ushort Top, ushort Right, ushort Bottom)
{
    public static PixelArea Of(Rect area)
    {
        var (left, top) = (Whole(area.X), Whole(area.Y));
        // Right and bottom never fall below left and top, so a negative size becomes an empty
        // area.
        return new(left, top, Math.Max(Whole(area.Right), left), Math.Max(Whole(area.Bottom), top));
    }

    static ushort Whole(float pixels) => (ushort)Math.Clamp(MathF.Round(pixels), 0, 60000);

    public PixelArea Common(PixelArea other)
    {
        var (left, top) = (Math.Max(Left, other.Left), Math.Max(Top, other.Top));
        // Areas that don't meet give an empty one: 0 to 100 with 200 to 300 starts and ends at
        // 200.
        return new(left, top, Math.Max(Math.Min(Right, other.Right), left), Math.Max(Math.Min(Bottom, other.Bottom), top));
    }

    public Rect Area => new(Left, Top, Right - Left, Bottom - Top);
    public bool Empty => Right <= Left || Bottom <= Top;
}

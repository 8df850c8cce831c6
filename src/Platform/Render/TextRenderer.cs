namespace Lorvex.Platform;

/// <summary>
/// Words that stand in the world and hide behind walls: signs, names, numbers on doors. Read from -z, their middle on the
/// node. Without a material they shine by themselves; one of "Standard" that fades makes them paint.
/// </summary>
public sealed class TextRenderer : VisibleComponent
{
    const int PixelsPerLine = 64;

    public string Text = "";
    public Font? Font;
    public bool Bold;
    public Color Color = Color.White;

    /// <summary>Height of a line, in metres.</summary>
    public float Size = 0.2f;

    static Material? plain;
    [NotCopied] Texture? picture;
    [NotCopied] (string, Font?, bool) pictureOf;
    readonly Overrides values = new();

    public override Bounds WorldBounds => Picture() is { } shown ? Bounds.Around(Vector3.Zero, SizeOf(shown)).Transformed(Node.ToWorld)
        : Bounds.None;

    Vector3 SizeOf(Texture shown) => new(shown.Width * Size / PixelsPerLine, shown.Height * Size / PixelsPerLine, 0.001f);

    protected internal override void Draw(View view)
    {
        if (view.ForShadow || Picture() is not { } shown) return;
        if (!plain) plain = (Material)new Material("Sprite").Keep();
        values.Set("_Color", Color);
        view.Add(Shapes.Quad, 0, Material ? Material : plain, Matrix4x4.CreateScale(SizeOf(shown)) * Node.ToWorld, values, Extra);
    }

    /// <summary>The letters as the screens set them, put together in a texture of their own.</summary>
    Texture? Picture()
    {
        if (picture && pictureOf == (Text, Font, Bold)) return picture;
        picture?.Destroy();
        picture = null;
        pictureOf = (Text, Font, Bold);
        if (Text.Length == 0 || Engine.Headless) return null;

        var letters = Letters.Of(Text, new Setting(Font ?? Font.Default, PixelsPerLine, Bold));
        picture = new Texture((int)letters.Width + 8, (int)letters.Height + 8) { Name = Text, Repeats = false };
        var pixels = picture.Pixels;
        for (var i = 0; i < pixels.Length; i += 4) pixels.AsSpan(i, 3).Fill(255);
        foreach (var line in letters.Lines)
            for (var i = line.First; i < line.First + line.Count; i++)
            {
                var letter = letters.All[i];
                var (left, top) = ((int)(letter.X + (letters.Width - line.Width) / 2) + 4, (int)(line.Baseline + letter.Y) + 4);
                for (var y = 0; y < letter.Spot.Height; y++)
                    for (var x = 0; x < letter.Spot.Width; x++)
                    {
                        var (column, row) = (left + x, picture.Height - 1 - top - y);
                        if ((uint)column >= (uint)picture.Width || (uint)row >= (uint)picture.Height) continue;
                        ref var ink = ref pixels[(row * picture.Width + column) * 4 + 3];
                        ink = Math.Max(ink, letter.Spot.InkAt(x, y));
                    }
            }
        values.Set("_MainTex", picture);
        return picture;
    }

    protected override void Destroyed() => picture?.Destroy();
}

namespace Lorvex.Platform;

/// <summary>Left, right, top, bottom: room inside or outside of something, or the rim of a picture.</summary>
public readonly record struct Edges(float Left, float Right, float Top, float Bottom)
{
    public Edges(float sides, float ends) : this(sides, sides, ends, ends) { }
    public static implicit operator Edges(float all) => new(all, all, all, all);

    public float Across => Left + Right;
    public float Down => Top + Bottom;
    public Rect Inside(Rect room) => new(room.X + Left, room.Y + Top, MathF.Max(room.Width - Across, 0), MathF.Max(room.Height - Down, 0));
}

/// <summary>A picture for the screens. Its rim, in pixels, keeps its size while the middle stretches.</summary>
public sealed class Sprite(Texture texture, Edges border = default) : Asset
{
    public Texture Texture => texture;
    public Edges Border => border;
}

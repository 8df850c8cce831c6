namespace Lorvex.Platform;

/// <summary>A rectangle on a screen or in a picture: x to the right, y downward.</summary>
public record struct Rect(float X, float Y, float Width, float Height)
{
    public readonly float Right => X + Width;
    public readonly float Bottom => Y + Height;
    public readonly Vector2 Corner => new(X, Y);
    public readonly Vector2 Size => new(Width, Height);
    public readonly Vector2 Center => new(X + Width / 2, Y + Height / 2);

    public static Rect Around(Vector2 center, float width, float height) => new(center.X - width / 2, center.Y - height / 2, width, height);
    public static Rect Between(Vector2 from, Vector2 to) => new(from.X, from.Y, to.X - from.X, to.Y - from.Y);

    /// <summary>The left and top edges belong to it, the right and bottom ones to its neighbours.</summary>
    public readonly bool Contains(Vector2 point) => point.X >= X && point.X < Right && point.Y >= Y && point.Y < Bottom;

    public readonly Rect Moved(float x, float y) => this with { X = X + x, Y = Y + y };

    /// <summary>Smaller by this on every side; larger when negative.</summary>
    public readonly Rect Scaled(float by) => new(X * by, Y * by, Width * by, Height * by);
    public readonly Rect Inset(float by) => new(X + by, Y + by, Width - 2 * by, Height - 2 * by);

    /// <summary>What both have in common; without width or height when that is nothing.</summary>
    public readonly Rect Common(Rect other)
    {
        var (x, y) = (MathF.Max(X, other.X), MathF.Max(Y, other.Y));
        return new(x, y, MathF.Max(MathF.Min(Right, other.Right) - x, 0), MathF.Max(MathF.Min(Bottom, other.Bottom) - y, 0));
    }

    public readonly bool Meets(Rect other) => X < other.Right && other.X < Right && Y < other.Bottom && other.Y < Bottom;

    /// <summary>The largest rectangle of this proportion (width / height) inside, centred; or the smallest around.</summary>
    public readonly Rect Fitted(float proportion, bool covering = false)
    {
        var wide = Width > Height * proportion;
        return wide != covering ? Around(Center, Height * proportion, Height) : Around(Center, Width, Width / proportion);
    }
}

namespace Lorvex;

/// <summary>The home under the front: nobody is hurt there, and shots are for its firing range.</summary>
public static class LXBunker
{
    /// <summary>Metres behind the line from which one shoots, to each side of the range, and above or below it.</summary>
    const float Behind = 1.7f, Aside = 2.7f, Height = 3;

    public static bool On => LXScene.Bunker;

    /// <summary>Where one stands to shoot, and where the range ends. None while the home has no range: then there are no rules.</summary>
    public static (Vector3 Line, Vector3 End)? Range { get; set; }

    /// <summary>May who stands here shoot?</summary>
    public static bool CanFire(Vector3 at)
    {
        if (!On || Range is not { } range) return true;
        var way = (range.End - range.Line).Flat;
        if (way.Length() < 1) return true;
        var (ahead, from) = (way.Normalised, at - range.Line);
        var along = Vector3.Dot(from, ahead);
        return along > -Behind && along < way.Length() && (from.Flat - along * ahead).Length() < Aside && MathF.Abs(from.Y) < Height;
    }
}

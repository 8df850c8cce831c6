namespace Lorvex.Platform;

/// <summary>A value that changes along the way, straight from key to key; before the first and after the last it stays.</summary>
public sealed class Curve(params (float At, float Value)[] keys)
{
    public ReadOnlySpan<(float At, float Value)> Keys => keys;

    public float this[float at]
    {
        get
        {
            for (var i = 0; i < keys.Length; i++)
                if (at < keys[i].At)
                    return i == 0 ? keys[0].Value : float.Lerp(keys[i - 1].Value, keys[i].Value,
                        (at - keys[i - 1].At) / (keys[i].At - keys[i - 1].At));
            return keys.Length > 0 ? keys[^1].Value : 0;
        }
    }
}

/// <summary>A colour that changes along the way.</summary>
public sealed class Gradient(params (float At, Color Color)[] keys)
{
    readonly Vector4[] light = [.. keys.Select(key => key.Color.ToLinear())];

    public ReadOnlySpan<(float At, Color Color)> Keys => keys;

    public Color this[float at] => Color.OfLinear(Light(at));

    /// <summary>The light it stands for, mixed as light mixes.</summary>
    public Vector4 Light(float at)
    {
        for (var i = 0; i < keys.Length; i++)
            if (at < keys[i].At)
                return i == 0 ? light[0] : Vector4.Lerp(light[i - 1], light[i], (at - keys[i - 1].At) / (keys[i].At - keys[i - 1].At));
        return keys.Length > 0 ? light[^1] : Vector4.One;
    }
}

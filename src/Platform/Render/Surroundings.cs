namespace Lorvex.Platform;

public enum FogKind { None, Linear, Exponential, Squared }

/// <summary>
/// The light from all sides, the air and the sky: of the scene, or of one camera that has its own. Plain values, also
/// there without a window: bots look through the same fog.
/// </summary>
public sealed class Surroundings
{
    /// <summary>The scene's; the weather writes it.</summary>
    public static Surroundings Scene { get; } = new();

    public Color AmbientSky = new(0.52f, 0.56f, 0.62f);
    public Color AmbientMiddle = new(0.47f, 0.47f, 0.46f);
    public Color AmbientGround = new(0.26f, 0.24f, 0.21f);

    public FogKind Fog;
    public Color FogColor = new(0.72f, 0.74f, 0.74f);
    public float FogDensity = 0.001f;
    public float FogStart;
    public float FogEnd = 1000;

    /// <summary>Metres of it that lie on the land: who looks down from higher up has clear air before him. 0: up to the sky.</summary>
    public float FogDepth;

    /// <summary>How thick it is between the land and an eye at this height.</summary>
    public float DensityFrom(float height) => FogDepth > 0 && height > FogDepth ? FogDensity * FogDepth / height : FogDensity;

    /// <summary>None: a plain one.</summary>
    public Material? Sky;

    /// <summary>None: the brightest sun or moon there is.</summary>
    public Light? Sun;

    // ---- values that all shaders know: how wet, how much snow, which palette ----

    internal readonly Vector4[] Globals = new Vector4[16];

    public void Set(string name, float value)
    {
        var place = Shader.GlobalPlace(name);
        if (place >= 0) Globals[place].X = value;
    }

    public float Get(string name) => Shader.GlobalPlace(name) is >= 0 and var place ? Globals[place].X : 0;

    /// <summary>The same values: to change a few for one camera.</summary>
    public Surroundings Copy()
    {
        var copy = new Surroundings
        {
            AmbientSky = AmbientSky, AmbientMiddle = AmbientMiddle, AmbientGround = AmbientGround,
            Fog = Fog, FogColor = FogColor, FogDensity = FogDensity, FogStart = FogStart, FogEnd = FogEnd, FogDepth = FogDepth,
            Sky = Sky, Sun = Sun,
        };
        Globals.CopyTo(copy.Globals, 0);
        return copy;
    }
}

namespace Lorvex;

/// <summary>The way of a drone's picture to its pilot: an analog one snows and tears as the radio fails, a digital one freezes.</summary>
public sealed class LXDroneFeed : CameraEffect
{
    /// <summary>Of a hundred: a link above this is clean.</summary>
    const float Clean = 45;

    /// <summary>A second: it neither breaks off nor comes back at once.</summary>
    const float Changes = 2;

    static Material? glass;

    /// <summary>0 clean, 1 nothing comes through.</summary>
    public float Lost { get; private set; }

    public bool Digital;

    /// <summary>What a link of this quality, in the presence of jammers, leaves of a picture.</summary>
    public static float LostAt(LXDrone drone) => drone.Kind.Fibre ? 0
        : MathF.Max(Math.Clamp(1 - drone.Link.Quality / Clean, 0, 1), LXJammers.JamStrength(drone.Node.Position, drone.Team));

    internal void Follow(float lost) => Lost = Smooth.Toward(Lost, lost, Changes * Time.UnscaledDelta);

    internal void Cut(float lost) => Lost = lost;

    protected override void Apply(Picture from, Picture to)
    {
        if (!glass) glass = (Material)new Material("Hidden/Lorvex/DroneFeed").Keep();
        glass!.Set("_Lost", Lost);
        glass.Set("_Seed", (float)(Time.Unscaled % 100));
        glass.Set("_Blocks", Digital ? 1 : 0);
        Renderer.Copy(from, to, glass);
    }
}

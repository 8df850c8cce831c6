namespace Lorvex;

/// <summary>The way of a drone's picture to its pilot: it snows while an enemy's jammer is near.</summary>
public sealed class DroneFeed : CameraEffect
{
    /// <summary>A second: it neither breaks off nor comes back at once.</summary>
    const float Changes = 2;

    static Material? glass;

    /// <summary>0 clean, 1 nothing comes through.</summary>
    public float Lost { get; private set; }

    /// <summary>It comes from the small camera that a racer has.</summary>
    public bool Cheap;

    /// <summary>What jammers take of a picture.</summary>
    public static float LostAt(LXDrone drone) => drone.Kind.Fibre ? 0 : LXJammers.JamStrength(drone.Node.Position, drone.Team);

    internal void Follow(float lost) => Lost = Smooth.Toward(Lost, lost, Changes * Time.UnscaledDelta);

    internal void Cut(float lost) => Lost = lost;

    protected override void Apply(Picture from, Picture to)
    {
        if (!glass) glass = (Material)new Material("Hidden/Lorvex/DroneFeed").Keep();
        glass!.Set("_Lost", Lost);
        glass.Set("_Seed", (float)(Time.Unscaled % 100));
        glass.Set("_Cheap", Cheap ? 1 : 0);
        Renderer.Copy(from, to, glass);
    }
}

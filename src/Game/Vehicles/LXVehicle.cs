namespace Lorvex;

/// <summary>What every vehicle has in common.</summary>
public class LXVehicle : Component
{
    /// <summary>The side it fights for.</summary>
    public int Team;

    /// <summary>Shot to pieces: nobody drives it any more.</summary>
    public bool Wrecked;
}

namespace Lorvex;

/// <summary>The player of this machine in this battle.</summary>
public sealed partial class LXBattle
{
    /// <summary>A free camera, or the eyes of the soldier that the player controls.</summary>
    public enum ViewMode { Spectator, Possessed }

    public LXBattle() => OnFoot = new(this);

    /// <summary>The player as his soldier.</summary>
    public LXOnFoot OnFoot { get; }

    public ViewMode Mode => OnFoot.On ? ViewMode.Possessed : ViewMode.Spectator;

    /// <summary>The player has his hands up.</summary>
    public static bool Surrendering => Instance is { OnFoot.Surrenders: true };
}

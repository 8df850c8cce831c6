namespace Lorvex;

/// <summary>A camera drone carries grenades; they fall as they would from a hand.</summary>
public sealed partial class LXDrone
{
    const int FullLoad = 4;

    /// <summary>Seconds between two, and metres below it where they leave.</summary>
    const double DropSeconds = 0.6;

    const float Below = 0.25f;

    double nextDrop;

    public int Load { get; private set; } = FullLoad;

    public void Drop()
    {
        if (!Kind.Camera || Load < 1 || Time.Now < nextDrop) return;
        Load--;
        nextDrop = Time.Now + DropSeconds;
        LXGrenade.Throw(Pilot ? Pilot!.Body : null, smoke: false, Node.Position - new Vector3(0, Below, 0), Quaternion.Identity, Velocity);
    }
}

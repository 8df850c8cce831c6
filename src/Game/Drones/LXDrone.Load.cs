namespace Lorvex;

/// <summary>A camera drone carries grenades; they fall as they would from a hand.</summary>
public sealed partial class LXDrone
{
    const int FullLoad = 4;

    // Metres below it where they leave, and metres a second that they are thrown down.
    const float Below = 0.3f;
    const float ThrownDown = 1.5f;

    public int Load { get; private set; } = FullLoad;

    public void Drop()
    {
        if (!Kind.Camera || Load < 1) return;
        Load--;
        // a guest's falls from his host's
        if (Puppet) return;
        LXGrenade.Throw(Pilot ? Pilot!.Body : null, smoke: false, Node.Position - Vector3.UnitY * Below, Quaternion.Identity,
            Velocity - Vector3.UnitY * ThrownDown);
    }
}

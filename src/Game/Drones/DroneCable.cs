namespace Lorvex;

/// <summary>
/// The fibre behind a drone that flies on one: it hangs from where it rose, and lies there for a while when the drone is gone.
/// </summary>
sealed class DroneCable
{
    const int Points = 24;
    const float StaysSeconds = 90;

    // Metres, at the spool and at the drone: so that it is seen from afar, and isn't a beam before the pilot's lens.
    const float Thick = 0.008f;
    const float Thin = 0.0008f;

    // Metres above the ground: while it is pulled along, and when it has come to rest.
    const float Dragged = 0.03f;
    const float Laid = 0.04f;

    // How much of its length it sags, and metres it never sags more than its drone rose.
    const float Slack = 0.06f;
    const float Loose = 2;

    static readonly Color glass = new(0.92f, 0.92f, 0.86f);

    readonly LineRenderer line;
    readonly Vector3 spool;

    public DroneCable(Vector3 from)
    {
        spool = from;
        line = new Node("LX fiber")
            .Add(new LineRenderer { Points = new Vector3[Points], StartWidth = Thick, EndWidth = Thin, Shadows = ShadowMode.Off });
        Follow(from);
    }

    public void Follow(Vector3 drone)
    {
        if (!line) return;
        // it doesn't glow in the dark, and yet it is seen
        line.StartColor = line.EndColor = glass * Math.Clamp(1.2f * Surroundings.Scene.FogColor.G, 0.3f, 1);
        var sag = 4 * MathF.Min(Slack * Vector3.Distance(drone, spool), MathF.Max(drone.Y - spool.Y, 0) + Loose);
        for (var i = 0; i < Points; i++)
        {
            var share = i / (Points - 1f);
            var at = Vector3.Lerp(spool, drone, share);
            at.Y -= sag * share * (1 - share) * (1 - 0.5f * share);
            if (share < 0.97f) at.Y = MathF.Max(at.Y, Ground(at) + Dragged);
            line.Points[i] = at;
        }
    }

    /// <summary>It wasn't one on a fibre.</summary>
    public void Remove() => line.Node.Destroy();

    /// <summary>Nobody winds it up.</summary>
    public void Lay()
    {
        if (!line) return;
        foreach (ref var point in line.Points.AsSpan()) point.Y = Ground(point) + Laid;
        line.Node.DestroyAfter(StaysSeconds);
    }

    static float Ground(Vector3 at) => LXTrenchField.Now.Active ? LXTrenchField.Now.HeightAt(at) : LXDrone.GroundBelow(at);
}

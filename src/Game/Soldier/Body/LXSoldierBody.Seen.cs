namespace Lorvex;

/// <summary>Who looks on? What nobody can see is spared.</summary>
public sealed partial class LXSoldierBody
{
    // Muscles work only so near a player, and only so near the camera is movement drawn smoothly.
    const float PhysicalRange = 45;
    const float InterpolationRange = 60;

    sealed partial class Memory
    {
        public int ViewFrame = -1;
        public Vector3? Viewer;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>So near the camera that small things are seen.</summary>
    static bool NearView(Vector3 point)
    {
        var now = Now;
        if (now.ViewFrame != Time.FrameCount)
        {
            now.ViewFrame = Time.FrameCount;
            now.Viewer = Camera.Main?.Node.Position;
        }
        return now.Viewer is { } eye && Vector3.DistanceSquared(eye, point) < 30 * 30;
    }

    bool NearPlayer()
    {
        var players = false;
        foreach (var other in LXBrain.All)
        {
            if (!other.PlayerControlled || !other.Alive) continue;
            if (Near(other.Here)) return true;
            players = true;
        }
        // nobody plays: whoever looks on counts
        return !players && (Camera.Main is not { } eye || Near(eye.Node.Position));

        // phones spare themselves what isn't seen
        bool Near(Vector3 player)
        {
            var distance = Vector3.Distance(player, Skeleton.Pelvis.Rigid.Position);
            return Device.Mobile
                ? distance < 8 || (distance < 25 && LXSkin.Of(Skeleton) is not { SeenNow: false })
                : distance < PhysicalRange;
        }
    }

    double nextInterpolation = -1;
    bool uninterpolated;

    /// <summary>Nobody sees whether a far soldier moves in steps. Who comes into view moves smoothly at once.</summary>
    void ChooseInterpolation()
    {
        if (Frozen || (!uninterpolated && Time.Now < nextInterpolation)) return;
        // spread over half a second, so that not all ask at once
        nextInterpolation = Time.Now + 0.5 + (nextInterpolation < 0 ? (Id & 15) / 32.0 : 0);
        var off = Engine.Headless ? LXServer.Empty : !Skeleton.Dead && !Played && Camera.Main is { } eye
            && (Vector3.Distance(eye.Node.Position, Skeleton.Pelvis.Node.Position) > InterpolationRange
                || LXSkin.Of(Skeleton) is { SeenNow: false });
        if (off == uninterpolated) return;
        uninterpolated = off;
        foreach (var part in Skeleton.Parts) part.Rigid.Interpolated = !off;
    }
}

namespace Lorvex;

/// <summary>Notes for the log: is the player as fast as he wants to be, and does his head ever jerk back?</summary>
sealed class WalkLog
{
    // A line after so many seconds of walking, and so many about his head in all.
    const float LineSeconds = 4;
    const float MostHeadLines = 6;

    float walked, speeds, slowest = 99, fastest, headSlowest = 99;

    /// <summary>Where he was one step ago, from the ground up: his root, hips, chest and head; and how he was turned.</summary>
    (Vector3 Root, Vector3 Hips, Vector3 Chest, Vector3 Head) last;

    Quaternion lastHeading;
    int steps, slowSteps, headJerks, headLines;

    public void NoteSpeed(LXSoldierBody who, float wanted, float speed, float dt)
    {
        if (wanted >= 0.5f)
        {
            walked += dt;
            steps++;
            speeds += speed;
            (slowest, fastest) = (MathF.Min(slowest, speed), MathF.Max(fastest, speed));
            if (speed < 0.5f * wanted) slowSteps++;
            if (walked < LineSeconds) return;
            Log.Info($"[LX] marche {who.Name} : voulue {wanted:0.00} m/s, "
                + $"moyenne {speeds / steps:0.00}, min {slowest:0.00}, max {fastest:0.00}, "
                + $"pas lents {slowSteps}/{steps}, tête : à-coups {headJerks}, "
                + $"min {(headSlowest > 90 ? "-" : headSlowest.ToString("0.00"))}{(who.IsGrounded ? "" : " (en l'air)")}");
            headSlowest = 99;
            headJerks = 0;
        }
        walked = speeds = fastest = 0;
        steps = slowSteps = 0;
        slowest = 99;
    }

    public void NoteHead(LXSoldierBody who, Pose pose, float dt)
    {
        var now = (who.Footing.Root, pose.Places[LXMoveLib.Pelvis], pose.Places[LXMoveLib.Chest], pose.Places[LXMoveLib.Head]);
        var pace = who.Footing.Pace;
        var speed = pace.Length();
        var head = Along(now.Item4, last.Head);
        if (speed > 0.8f && last.Head != default)
        {
            headSlowest = MathF.Min(headSlowest, head / speed);
            if (head < 0.25f * speed) headJerks++;
            if (head < -speed && headLines++ < MostHeadLines)
                Log.Info($"[LX] tête recule {who.Name} : v {speed:0.00} tête {head:0.0} m/s | pied {Along(now.Root, last.Root):0.0} "
                    + $"bassin {Along(now.Item2, last.Hips):0.0} buste {Along(now.Item3, last.Chest):0.0} | "
                    + $"cap {Rotations.Angle(lastHeading, who.Heading):0}° u {who.Gait.Stride:0.00} air {(who.IsGrounded ? 0 : 1)} "
                    + $"move {who.Leap.Kind} visée {who.Arms.Aiming} accroupi {who.Steering.Crouched:0.0} |{Gait.Mixture}");
        }
        last = now;
        lastHeading = who.Heading;

        float Along(Vector3 to, Vector3 from) => Vector3.Dot(pace.Normalised, to - from) / dt;
    }
}

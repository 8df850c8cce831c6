namespace Lorvex;

/// <summary>Notes for the log: is the player as fast as he wants to be, and does his head ever jerk back?</summary>
sealed class WalkLog
{
    // A line after so many seconds of walking, and so many about his head in all.
    const float LineSeconds = 4;
    const float MostHeadLines = 6;

    float walked, speeds, slowest = 99, fastest, headSlowest = 99;
    Vector3 lastHead;
    int steps, slowSteps, headJerks, headLines;

    public void NoteSpeed(LXSoldierBody who, float wanted, float speed, float dt)
    {
        if (wanted >= 0.5f)
        {
            walked = walked + dt;
            steps = steps + 1;
            speeds = speeds + speed;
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

    public void NoteHead(LXSoldierBody who, Vector3 head, Vector3 pace, float dt)
    {
        var speed = pace.Length();
        var ahead = Vector3.Dot(pace.Normalised, head - lastHead) / dt;
        if (speed > 0.8f && lastHead != default)
        {
            headSlowest = MathF.Min(headSlowest, ahead / speed);
            if (ahead < 0.25f * speed) headJerks++;
            if (ahead < -speed && headLines++ < MostHeadLines)
                Log.Info($"[LX] tête recule {who.Name} : v {speed:0.00} tête {ahead:0.0} m/s | "
                    + $"air {(who.IsGrounded ? 0 : 1)} move {who.Leap.Kind} visée {who.Arms.Aiming}");
        }
        lastHead = head;
    }
}

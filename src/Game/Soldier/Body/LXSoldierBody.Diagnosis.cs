namespace Lorvex;

/// <summary>Notes for the log: is the player as fast as he wants to be, and does his head ever jerk back?</summary>
public sealed partial class LXSoldierBody
{
    float walked, speeds, slowest = 99, fastest, headSlowest = 99;
    Vector3 lastHead;
    int walkSteps, slowSteps, headJerks, headLogs;

    /// <summary>Every four seconds of walking one line.</summary>
    void NoteSpeed(Vector3 velocity, float dt)
    {
        var (wanted, speed) = (requestedVelocity.Flat.Length(), velocity.Length());
        if (wanted >= 0.5f)
        {
            (walked, walkSteps, speeds) = (walked + dt, walkSteps + 1, speeds + speed);
            (slowest, fastest) = (MathF.Min(slowest, speed), MathF.Max(fastest, speed));
            if (speed < 0.5f * wanted) slowSteps++;
            if (walked < 4) return;
            Log.Info($"[LX] marche {Name} : voulue {wanted:0.00} m/s, moyenne {speeds / walkSteps:0.00}, min {slowest:0.00}, max {fastest:0.00}, pas lents {slowSteps}/{walkSteps}, "
                + $"tête : à-coups {headJerks}, min {(headSlowest > 90 ? "-" : headSlowest.ToString("0.00"))}{(airborne ? " (en l'air)" : "")}");
            (headSlowest, headJerks) = (99, 0);
        }
        (walked, speeds, walkSteps, slowSteps, slowest, fastest) = (0, 0, 0, 0, 99, 0);
    }

    void NoteHead(float speed, float dt)
    {
        var head = places[LXMoveLib.Head];
        var ahead = Vector3.Dot(pace.Normalised, head - lastHead) / dt;
        if (speed > 0.8f && lastHead != default)
        {
            headSlowest = MathF.Min(headSlowest, ahead / speed);
            if (ahead < 0.25f * speed) headJerks++;
            if (ahead < -speed && headLogs++ < 6)
                Log.Info($"[LX] tête recule {Name} : v {speed:0.00} tête {ahead:0.0} m/s | u {stride:0.00} air {(airborne ? 1 : 0)} move {move.Kind} visée {Aiming} accroupi {crouchBlend:0.0}");
        }
        lastHead = head;
    }
}

namespace Lorvex;

/// <summary>
/// A client's own steps are seen at once, though the host's word on them comes a moment later: the player's soldier is drawn
/// ahead of where the host had him, by as much as he has walked since. What was foretold wrongly is put right gently.
/// </summary>
sealed class LXPredict
{
    // Seconds, until a ping is known; and how fast it follows a new one.
    const float UsualLag = 0.21f;
    const float LagPerSecond = 0.3f;

    const float ShortestLag = 0.12f;
    const float LongestLag = 1;

    // Metres: who is farther off was moved by something else; and how far ahead he is drawn at most.
    const float Jumped = 2.5f;
    const float MostAhead = 1.2f;

    const float Remembered = 1.5f;
    const float Girth = 0.22f;

    // Metres: his shins, his hips and his head, counted from his hips; and how thin he is at least.
    static readonly float[] heights = [-0.45f, 0, 0.55f];
    const float Slim = 0.14f;

    /// <summary>Ground that rises before him is no wall.</summary>
    const float Walkable = 0.5f;

    /// <summary>How fast what was foretold is taken back while the host lifts him over something, a second.</summary>
    const float GivenUp = 8;

    readonly List<(double At, Vector3 Place)> path = [];
    double last;
    float lag = UsualLag;
    Vector3 place;
    Vector3 ahead;

    public void Stop()
    {
        path.Clear();
        ahead = default;
    }

    /// <summary>How far ahead to draw him whom the host had here.</summary>
    public Vector3 Ahead(LXBrain soldier, Vector3 told)
    {
        var dt = (float)Math.Clamp(Time.Now - last, 0, 0.1);
        last = Time.Now;
        lag = Smooth.Toward(lag, LXNet.LinkMs < 0 ? UsualLag
            : Math.Clamp(LXNet.LinkMs / 1000f + LXHostClock.Delay, ShortestLag, LongestLag), LagPerSecond * dt);
        if (!soldier.Alive || LXSuicide.LocalBusy)
        {
            Stop();
            return default;
        }
        // nobody knows here how he gets over it
        if (soldier.Body.Leap.Climbs)
        {
            path.Clear();
            return ahead *= 1 - Smooth.Share(GivenUp, dt);
        }
        if (path.Count == 0) place = told.Flat + ahead;
        place += Slide(place with { Y = told.Y }, VelocityOf(soldier) * dt);
        path.Add((Time.Now, place));
        while (path.Count > 2 && path[0].At < Time.Now - Remembered) path.RemoveAt(0);

        // what was foretold one lag ago against what the host says of then
        var then = path.FindLastIndex(step => step.At <= Time.Now - lag);
        var error = told.Flat - (then >= 0 ? path[then].Place : place);
        if (error.Length() > Jumped)
        {
            Stop();
            return default;
        }
        var correction = error * Smooth.Share(5, dt);
        place += correction;
        for (var i = 0; i < path.Count; i++) path[i] = (path[i].At, path[i].Place + correction);
        var wished = (place - told.Flat).Clamped(MostAhead);
        ahead = Free(told, wished);
        if (ahead != wished) place = told.Flat + ahead;
        return ahead;
    }

    static Vector3 VelocityOf(LXBrain soldier)
    {
        var now = soldier.Input;
        var body = soldier.Body;
        if (now.Move.Flat.LengthSquared() < 0.01f) return default;
        // on the host players are faster than bots
        var walk = body.WalkSpeed * LXPerf.WalkBoost;
        var run = body.RunSpeed * LXPerf.RunBoost;
        // who limps, or drags somebody, is slower there as well
        body.Pain.TakeStock();
        var speed = MathF.Min(Steering.PlayersPace * LXBrain.PaceOf(now, walk, run), Steering.PaceWithin(LXBrain.Ahead))
            * body.Steering.PaceOfLegs;
        if (now.Crouch && !now.Surrender) speed *= Steering.PaceCrouching(LXBrain.Crouching);
        return now.Move.Flat.Clamped(1) * speed;
    }

    /// <summary>Along walls, not into them.</summary>
    static Vector3 Slide(Vector3 from, Vector3 step)
    {
        if (step.LengthSquared() < 1e-8f || !Physics.Sphere(from, Girth, step, step.Length() + 0.05f, out var wall, LXLayers.Ground))
            return step;
        var away = wall.Normal.Flat;
        return away.LengthSquared() < 0.0001f ? step : step - Vector3.Dot(step, away.Normalised) * away.Normalised;
    }

    /// <summary>
    /// No farther than he could go from where the host has him: a jump lifts his hips to a window, yet neither his legs nor his head get
    /// through it; and a sphere that is in a wall already meets none.
    /// </summary>
    static Vector3 Free(Vector3 hips, Vector3 way)
    {
        var length = way.Length();
        if (length < 0.01f) return way;
        foreach (var height in heights)
            if (Physics.Sphere(hips + height * Vector3.UnitY, Slim, way, length, out var wall, LXLayers.Ground)
                && wall.Normal.Y < Walkable) length = MathF.Min(length, wall.Distance);
        return way.Clamped(length);
    }
}

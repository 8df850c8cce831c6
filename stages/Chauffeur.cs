namespace Lorvex.Stages;

/// <summary>A player's hands at the wheel: he takes the longest way that is free, by four keys.</summary>
sealed class Chauffeur
{
    readonly HashSet<Key> held = [];

    /// <summary>The longest free way from here, rather ahead and away from where he came from than back.</summary>
    public static (Vector3 Goal, float Free) Street(Vector3 from, Vector3 start, float reach)
    {
        var best = (from, 0f);
        var worth = float.MinValue;
        var ahead = LXNet.MyVehicle is { } car ? car.Node.Forward : Vector3.Zero;
        for (var heading = 0; heading < 360; heading += 10)
        {
            var turn = Rotations.Euler(0, heading, 0);
            var free = Physics.Box(from + new Vector3(0, 0.95f, 0), new(3, 1, 0.2f), turn, turn.Forward, reach, out var hit,
                LXLayers.Ground,
                fits: static hit => hit.Collider is not GroundCollider && LXCar.Of(hit.Collider) == null) ? hit.Distance - 4 : reach;
            // trenches and steep banks end it as walls do
            for (var (on, height) = (2f, Floor(from)); on < free; on += 2)
                if (Floor(from + turn.Forward * on) is var next && MathF.Abs(next - height) < 0.9f) height = next;
                else free = on - 4;
            var goal = from + turn.Forward * free;
            var value = free + 25 * Vector3.Dot(turn.Forward, ahead) + 0.3f * Vector3.Distance(goal, start);
            if (value > worth)
            {
                best = (goal with { Y = LXTrenchField.Now.HeightAt(goal) + 0.1f }, free);
                worth = value;
            }
        }
        return best;

        static float Floor(Vector3 at) =>
            Physics.Ray(at + new Vector3(0, 3, 0), -Vector3.UnitY, 9, out var floor, LXLayers.Ground) ? floor.Point.Y : at.Y - 9;
    }

    double steeredAt, movedAt, backsUntil;
    Vector3 movedTo;

    /// <summary>As somebody steers with four keys. Who stands before a wall backs off, the other way round.</summary>
    public void Steer(LXCar car, Vector3 goal)
    {
        // a copy of the host's vehicle has no speed of its own
        if (Time.Now - steeredAt > 1 || Time.Now < backsUntil || Vector3.Distance(car.Node.Position, movedTo) > 0.5f)
        {
            movedAt = Time.Now;
            movedTo = car.Node.Position;
        }
        else if (Time.Now - movedAt > 1.5) backsUntil = Time.Now + 2;
        steeredAt = Time.Now;
        var side = Angles.Difference(car.Node.Forward.Heading, (goal - car.Node.Position).Heading);
        var back = Time.Now < backsUntil;
        Press(Key.W, !back && (car.Speed < 8 || MathF.Abs(side) < 15));
        Press(Key.S, back);
        Press(Key.A, back ? side >= 0 : side < -4);
        Press(Key.D, back ? side < 0 : side > 4);
    }

    public void Press(Key key, bool down)
    {
        if (down ? held.Add(key) : held.Remove(key)) Inject.Hold(key, down);
    }

    public void LetGo()
    {
        foreach (var key in held) Inject.Hold(key, false);
        held.Clear();
    }
}

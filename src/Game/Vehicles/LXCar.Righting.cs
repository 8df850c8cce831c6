namespace Lorvex;

/// <summary>
/// What lies on its side or its roof is rolled back onto its wheels, and what is stuck is drawn out, as a crew does it with ropes and
/// poles.
/// </summary>
public sealed partial class LXCar
{
    const float RightingSeconds = 1.8f;

    /// <summary>Where the middle of its hull is, and how high the ground would be on which it lies like that.</summary>
    readonly record struct Lying(Vector3 Middle, float Ground, Quaternion Turn);

    Lying lay, stands;

    /// <summary>0..1; at 1 nobody rolls it.</summary>
    float righted = 1;

    void BeginRighting(Vector3 place, Quaternion upright)
    {
        lay = As(Body.Position, Body.Rotation);
        stands = As(place, upright);
        righted = 0;
    }

    /// <summary>It rolls over the ground and never through it. False when there is nothing to do.</summary>
    bool RollsBack()
    {
        if (righted >= 1) return false;
        righted = MathF.Min(righted + Time.StepDelta / RightingSeconds, 1);
        var share = Smooth.Step(righted);
        var turn = Quaternion.Slerp(lay.Turn, stands.Turn, share);
        var middle = Vector3.Lerp(lay.Middle, stands.Middle, share);
        middle.Y = float.Lerp(lay.Ground, stands.Ground, share) + HalfHeight(turn);
        // what it leans against would throw it about meanwhile
        Body.Kinematic = righted < 1;
        Place(middle - turn * BodyBox.Centre, turn);
        return true;
    }

    Lying As(Vector3 place, Quaternion turn)
    {
        var middle = place + turn * BodyBox.Centre;
        return new(middle, middle.Y - HalfHeight(turn), turn);
    }

    /// <summary>Of its hull, turned like this.</summary>
    float HalfHeight(Quaternion turn)
    {
        var half = BodyBox.Size / 2;
        return MathF.Abs((turn * Vector3.UnitX).Y) * half.X + MathF.Abs((turn * Vector3.UnitY).Y) * half.Y
            + MathF.Abs((turn * Vector3.UnitZ).Y) * half.Z;
    }
}

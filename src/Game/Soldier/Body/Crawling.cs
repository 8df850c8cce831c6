namespace Lorvex;

/// <summary>How a wounded man gets along: on his belly, one arm after the other pulls him, and his legs trail.</summary>
public sealed class Crawling
{
    // Seconds to turn onto his belly, and for a pull with each arm.
    const float Turning = 1.3f;
    const float Pulls = 2.1f;

    // The share of that in which a hand reaches out anew, and how far that is, in metres.
    const float Reaching = 0.35f;
    const float Reach = 0.4f;

    const float Speed = Reach / ((1 - Reaching) * Pulls);
    const float TurnSpeed = 45;

    /// <summary>Degrees: his shoes lie on their tips, stretched behind him.</summary>
    const float ToesBack = 130;

    /// <summary>Degrees: his knees point outward along the ground, not into it.</summary>
    const float KneeUp = 25;

    readonly Pose found = new();
    Vector3 place;
    Quaternion facing;
    float turned, pulled;

    public void Begin(Muscles muscles)
    {
        found.Read(muscles.Parts);
        turned = 0;
        pulled = 0;
        place = muscles.Skeleton.Pelvis.Node.Position;
        facing = Rotations.Look((muscles.Skeleton.Chest.Node.Position - place).Flat);
    }

    /// <summary>Where he should be after so many seconds more on his way in a direction.</summary>
    public void Go(Pose pose, ReadOnlySpan<LXBone> parts, Vector3 way, float seconds)
    {
        facing = Rotations.Toward(facing, Rotations.Look(way.Flat), TurnSpeed * seconds);
        turned = MathF.Min(turned + seconds / Turning, 1);
        if (turned >= 1)
        {
            pulled += seconds / Pulls;
            // something holds him back
            var ahead = facing.Forward * (Speed * seconds);
            if ((place + ahead - parts[0].Rigid.Position).Flat.Length() < 0.25f) place += ahead;
        }
        place.Y = parts[0].Rigid.Position.Y;

        var (left, right) = (Hand(pulled), Hand(pulled + 0.5f));
        var push = MathF.Sin(MathF.Tau * pulled);
        var posture = new Posture(new(0, 0.15f, 0), new(84, 5 * push), new(76, 9 * push), 42)
        {
            KneesOut = 75, OnElbows = true,
            Ahead = new(0.2f, 0.12f, -0.75f - 0.04f * push), AheadBent = new(ToesBack, KneeUp), AheadHand = left,
            Behind = new(0.14f, 0.12f, -0.78f), BehindBent = new(ToesBack, KneeUp), BehindHand = right,
        };
        posture.Put(pose, place, facing, 1);
        if (turned < 1) pose.ComeFrom(found, Smooth.Step(turned), parts);
    }

    /// <summary>Out through the air, then back along the ground, where it holds while he slides past it.</summary>
    static Vector3 Hand(float cycle)
    {
        // beside his head, not below his shoulder: no elbow folds so far
        const float Near = 0.66f;
        const float Aside = 0.3f;
        var now = cycle - MathF.Floor(cycle);
        if (now >= Reaching) return new Vector3(Aside, 0.05f, Near + Reach * (1 - now) / (1 - Reaching));
        var gone = now / Reaching;
        return new Vector3(Aside + 0.06f * MathF.Sin(MathF.PI * gone), 0.05f + 0.1f * MathF.Sin(MathF.PI * gone),
            Near + Reach * Smooth.Step(gone));
    }
}

namespace Lorvex;

/// <summary>
/// How a man comes to his feet. From his belly he presses himself up onto hands and knees, from his back he sits up and leans
/// on his hands; then one foot comes forward, he kneels on the other knee, and pushes himself up.
/// </summary>
public sealed class Rising
{
    static readonly Posture pressing = new(new(0, 0.15f, 0), new(86, 0), new(80, 0), 40)
    {
        KneesOut = 70,
        Ahead = new(0.16f, 0.08f, -0.72f), AheadBent = new(75, -20), AheadHand = new(0.3f, 0.05f, 0.42f),
        Behind = new(0.14f, 0.08f, -0.75f), BehindBent = new(75, -20), BehindHand = new(0.3f, 0.05f, 0.42f),
    };

    static readonly Posture onAllFours = new(new(0, 0.47f, -0.06f), new(74, 0), new(76, 0), 36)
    {
        Ahead = new(0.13f, 0.08f, -0.4f), AheadBent = new(62, -65), AheadHand = new(0.24f, 0.05f, 0.5f),
        Behind = new(0.13f, 0.08f, -0.42f), BehindBent = new(62, -65), BehindHand = new(0.24f, 0.05f, 0.5f),
    };

    static readonly Posture curled = new(new(0, 0.14f, 0), new(-74, 0), new(-62, 8), -20)
    {
        Ahead = new(0.13f, 0.1f, 0.42f), AheadBent = new(0, 60), AheadHand = new(0.36f, 0.06f, -0.2f),
        Behind = new(0.15f, 0.1f, 0.46f), BehindBent = new(0, 60), BehindHand = new(0.42f, 0.05f, -0.34f),
    };

    static readonly Posture sitting = new(new(0, 0.15f, 0.02f), new(-16, 8), new(12, 14), 2)
    {
        Ahead = new(0.13f, 0.1f, 0.4f), AheadBent = new(0, 60), AheadHand = new(0.2f, 0.42f, 0.3f),
        Behind = new(0.2f, 0.09f, 0.3f), BehindBent = new(10, 35), BehindHand = new(0.4f, 0.05f, -0.16f),
    };

    static readonly Posture kneeling = new(new(0, 0.5f, 0.08f), new(16, 0), new(36, 0), -4)
    {
        Ahead = new(0.13f, 0.1f, 0.4f), AheadBent = new(0, 25), AheadHand = new(0.16f, 0.56f, 0.42f),
        Behind = new(0.11f, 0.09f, -0.3f), BehindBent = new(58, -50), BehindHand = new(0.28f, 0.33f, 0.3f),
    };

    static readonly Posture pushing = new(new(0, 0.74f, 0.3f), new(26, 0), new(40, 0), -8)
    {
        Ahead = new(0.13f, 0.1f, 0.4f), AheadBent = new(0, 10), AheadHand = new(0.17f, 0.6f, 0.5f),
        Behind = new(0.12f, 0.14f, 0.02f), BehindBent = new(34, 0), BehindHand = new(0.28f, 0.54f, 0.56f),
    };

    static readonly Posture standing = new(new(0, 0.905f, 0.36f), new(2, 0), new(4, 0), 0)
    {
        Ahead = new(0.13f, 0.1f, 0.4f), AheadBent = new(0, 0), AheadHand = new(0.29f, 0.8f, 0.42f),
        Behind = new(0.13f, 0.1f, 0.32f), BehindBent = new(0, 0), BehindHand = new(0.29f, 0.8f, 0.42f),
    };

    /// <summary>Seconds to each posture, and what he is doing until he has it.</summary>
    static readonly (float Seconds, LXBodyPhase Phase, Posture Posture)[]
        fromBelly = [(0.4f, LXBodyPhase.Tucking, pressing), (0.5f, LXBodyPhase.Tucking, onAllFours), .. toHisFeet],
        fromBack = [(0.4f, LXBodyPhase.Tucking, curled), (0.5f, LXBodyPhase.Tucking, sitting), .. toHisFeet];

    static (float, LXBodyPhase, Posture)[] toHisFeet =>
        [(0.65f, LXBodyPhase.Kneeling, kneeling), (0.5f, LXBodyPhase.Standing, pushing), (0.5f, LXBodyPhase.Standing, standing)];

    readonly Pose found = new();
    (float Seconds, LXBodyPhase Phase, Posture Posture)[] way = fromBelly;
    Vector3 place;
    Quaternion facing;
    int step, kneels;
    float done;

    public Quaternion Facing => facing;
    public LXBodyPhase Phase => way[Math.Min(step, way.Length - 1)].Phase;
    public bool Done => step >= way.Length;

    /// <param name="kneels">The side of the knee that he kneels on.</param>
    public void Begin(Muscles muscles, int kneels)
    {
        var pelvis = muscles.Skeleton.Pelvis.Node;
        var chest = muscles.Skeleton.Chest.Node;
        found.Read(muscles.Parts);
        step = 0;
        done = 0;
        this.kneels = kneels;
        place = pelvis.Position;
        var onBack = chest.Forward.Y > 0;
        way = onBack ? fromBack : fromBelly;
        // he comes up to where his head lies, from his back to where his feet lie; who sits keeps facing where he faces
        var ahead = pelvis.Up.Flat * (onBack ? -1 : 1) + pelvis.Forward.Flat * 0.5f;
        facing = Rotations.Look(ahead.LengthSquared() > 0.01f ? ahead : pelvis.Forward.Flat);
    }

    public void Shift(Vector3 offset)
    {
        place += offset;
        found.Shift(offset);
    }

    /// <summary>While he comes up he turns to this, so that he needn't do it at once when he stands.</summary>
    public void TurnTo(Vector3 direction, float seconds)
    {
        if (step == 0 || Done || direction.Flat.LengthSquared() < 0.01f) return;
        var left = way[step].Seconds * (1 - done);
        for (var later = step + 1; later < way.Length; later++) left += way[later].Seconds;
        facing = Rotations.Slerp(facing, Rotations.Look(direction.Flat), MathF.Min(2 * seconds / left, 1));
    }

    /// <summary>Where he should be after so many seconds more.</summary>
    public void Go(Pose pose, ReadOnlySpan<LXBone> parts, float seconds)
    {
        done += seconds / way[step].Seconds;
        if (done >= 1)
        {
            step++;
            done = 0;
        }
        var now = Math.Min(step, way.Length - 1);
        // he hardly stops between them
        var share = step > now ? 1 : float.Lerp(done, Smooth.Step(done), 0.7f);
        var posture = now == 0 ? way[0].Posture : Posture.Between(way[now - 1].Posture, way[now].Posture, share);
        posture.Put(pose, place, facing, kneels);
        if (now == 0) pose.ComeFrom(found, share, parts);
    }
}

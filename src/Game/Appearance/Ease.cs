namespace Lorvex;

/// <summary>
/// What nobody who stands can help: he breathes, rests now on one leg and now on the other, and looks about. It follows from the time
/// and from who he is, so that no two do it together.
/// </summary>
/// <param name="Breath">-1 empty, 1 full.</param>
/// <param name="Weight">-1 all on the left leg, 1 all on the right one.</param>
/// <param name="Aside">Degrees that he looks to the right.</param>
/// <param name="Down">Degrees that he looks down.</param>
readonly record struct Ease(float Breath, float Weight, float Aside, float Down)
{
    // seconds
    const float BreathLasts = 3.9f;
    const float LegRests = 7.3f;
    const float LegChanges = 1.7f;
    const float LooksFor = 3.1f;
    const float HeadTurns = 0.55f;

    // Degrees.
    const float FarAside = 26;
    const float FarDown = 9;

    public static Ease At(double time, int who)
    {
        var own = time + Math.Abs(who % 97) * 5.31;
        // in is quicker than out, and then there is a pause
        var phase = (float)(own / BreathLasts % 1);
        var breath = phase < 0.4f ? Smooth.Step(phase / 0.4f) : 1 - Smooth.Step((phase - 0.4f) / 0.5f);
        var (leg, changed) = Phase(own, LegRests, LegChanges);
        var (look, turned) = Phase(own, LooksFor, HeadTurns);
        var sway = 0.06f * MathF.Sin((float)(own * 1.9 % MathF.Tau));
        return new(2 * breath - 1, float.Lerp(Leg(leg - 1, who), Leg(leg, who), changed) + sway,
            FarAside * float.Lerp(Aim(look - 1, who), Aim(look, who), turned),
            FarDown * float.Lerp(Chance(look - 1, who + 23), Chance(look, who + 23), turned));
    }

    /// <summary>How often he has changed it, and how much of the last change is done.</summary>
    static (int Times, float Done) Phase(double time, float every, float takes) =>
        ((int)(time / every), Smooth.Step((float)(time % every) / takes));

    static float Leg(int times, int who) => (times % 2 == 0 ? 1 : -1) * (0.75f + 0.25f * Chance(times, who));

    /// <summary>Mostly he looks ahead.</summary>
    static float Aim(int times, int who) => Chance(times, who + 11) is var way && MathF.Abs(way) < 0.45f ? 0.1f * way : way;

    /// <summary>-1..1, always the same for these two.</summary>
    static float Chance(int n, int who)
    {
        var mixed = unchecked((uint)(n * 73856093 ^ who * 19349663) * 2654435761u);
        return (mixed >> 8) / (float)(1 << 23) - 1;
    }
}

/// <summary>The bones that somebody stands with.</summary>
sealed class StandingBones(Func<string, Node> bone)
{
    readonly Node hips = bone("Hips"), waist = bone("Spine1"), head = bone("Head");
    readonly Node[] shoulders = [bone("LeftShoulder"), bone("RightShoulder")];

    readonly Node[][] legs = [[bone("LeftUpLeg"), bone("LeftLeg"), bone("LeftFoot")],
        [bone("RightUpLeg"), bone("RightLeg"), bone("RightFoot")]];

    public readonly Node Chest = bone("Spine2");

    // Metres and degrees when all his weight is on one leg.
    const float HipsAside = 0.038f;
    const float HipsTilt = 4.2f;
    const float HipsTurn = 2.5f;
    const float ShouldersTilt = -1.6f;

    // Degrees of a deep breath.
    const float ChestRises = 1.3f;
    const float ShouldersRise = 2.2f;

    /// <summary>On top of the pose that he has. His feet stay where they are.</summary>
    /// <param name="share">0..1: how much of it.</param>
    public void Lay(in Ease ease, float share, bool looks)
    {
        var ahead = hips.Forward;
        var turned = head.Rotation;
        var weight = ease.Weight * share;
        Span<(Vector3 At, Quaternion Turn)> feet = [(legs[0][2].Position, legs[0][2].Rotation), (legs[1][2].Position, legs[1][2].Rotation)];

        // the hip that carries him is higher, the shoulder above it lower
        var chest = Chest.Rotation;
        hips.SetPose(hips.Position + hips.Right * (HipsAside * weight) - Vector3.UnitY * (0.004f * MathF.Abs(weight)),
            Rotations.Around(ahead, HipsTilt * weight) * Rotations.Around(Vector3.UnitY, HipsTurn * weight) * hips.Rotation);
        waist.Rotation = Rotations.Around(ahead, -0.6f * HipsTilt * weight) * waist.Rotation;
        Chest.Rotation = Rotations.Around(ahead, ShouldersTilt * weight) * Rotations.Around(Chest.Right, -ChestRises * ease.Breath * share)
            * chest;
        for (var side = 0; side < 2; side++)
            shoulders[side].LocalRotation = Rotations.Euler(0, 0, (side == 0 ? -1 : 1) * ShouldersRise * (ease.Breath - 0.5f) * share);
        if (looks) turned = Rotations.Around(Vector3.UnitY, ease.Aside * share) * turned * Rotations.Euler(ease.Down * share, 0, 0);
        head.Rotation = turned;

        // he comes up until one leg is straight
        var room = MathF.Min(Room(0, feet[0].At), Room(1, feet[1].At));
        hips.Position += Vector3.UnitY * (share * Math.Clamp(room, -0.04f, 0.04f));
        for (var side = 0; side < 2; side++)
        {
            var (leg, (at, turn)) = (legs[side], feet[side]);
            Limb.Reach(leg[0], leg[1], leg[2], at, turn.Forward + 0.5f * ahead);
            leg[2].Rotation = turn;
        }
    }

    /// <summary>Metres by which this leg could still be longer.</summary>
    float Room(int side, Vector3 ankle) =>
        0.9985f * (LXBodyPlan.ThighLength + LXBodyPlan.ShinLength) - Vector3.Distance(legs[side][0].Position, ankle);
}

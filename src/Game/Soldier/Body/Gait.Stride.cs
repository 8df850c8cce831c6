namespace Lorvex;

/// <summary>When he lifts which foot, and where the clips would have it: all gaits in the mix go by one stride.</summary>
public sealed partial class Gait
{
    /// <summary>What the clips want of a foot: places in the world, and the seconds until it stands.</summary>
    readonly record struct Wish(Vector3 Place, Vector3 Landing, float Turn, float Roll, float Lift, float Left, bool Stands);

    /// <summary>When a foot lands in the stride, for what share of it it stands, and how far the clips go meanwhile.</summary>
    readonly record struct Beat(float Land, float Stand, float Way)
    {
        /// <summary>Where in its own step the foot is: 0 when it lands.</summary>
        public float At(float stride) => stride - Land - MathF.Floor(stride - Land);
    }

    /// <summary>0..1: where in its two steps every gait is.</summary>
    public float Stride { get; private set; }

    double idleTime;

    /// <summary>He goes; else he stands, and steps only to put his feet right.</summary>
    bool going;

    /// <summary>0..1: his feet are where he stands at ease, and not where he walks.</summary>
    float settled = 1;

    /// <summary>Turns of the stride in a second.</summary>
    float strideRate = 1;

    /// <summary>Metres by which a step takes him up or down where he has the time for it.</summary>
    const float EasyRise = 0.3f;

    // The most steps a second that he makes on a slope, and how many more for each metre a second.
    const float QuickSteps = 2.4f;
    const float QuickerSteps = 0.35f;

    /// <summary>The steps are as quick as the way needs them.</summary>
    void KeepStep(float speed, float dt)
    {
        var weight = 0f;
        var quickness = 0f;
        var clipSpeed = 0f;
        foreach (ref readonly var share in mix.AsSpan(0, mixed))
        {
            if (share.Stance) continue;
            weight += share.Weight;
            quickness += share.Weight / share.Clip.Length;
            clipSpeed += share.Weight * share.Clip.Speed;
        }
        idleTime += dt;
        settled = Smooth.Toward(settled, going ? 0 : 1, 4 * dt);
        if (weight > 0.001f)
        {
            // who goes slowly makes shorter steps too
            var pace = clipSpeed > 0.3f * weight ? speed * weight / clipSpeed : 1;
            var rate = Math.Clamp(pace < 1 ? MathF.Sqrt(pace) : pace, 0.55f, 1.7f);
            strideRate = tempo * quickness / weight * rate * (1 - 0.2f * walk.Limp);
            // on stairs and slopes everybody does, but nobody's feet whirl: up the wall of a trench he takes large steps
            var uphill = MathF.Min(MathF.Abs(walk.Climb) / EasyRise, QuickSteps + QuickerSteps * speed) / 2;
            strideRate = MathF.Max(strideRate, tempo * uphill) * (1 + 1.5f * hurry);
        }
        if (!going && speed > 0.15f && weight > 0.001f) SetOut();
        // a foot in the air comes down first
        else if (speed < 0.1f && Stands(0) && Stands(1)) going = false;
        if (!going) return;
        Stride += strideRate * dt;
        Stride -= MathF.Floor(Stride);

        bool Stands(int side) => BeatOf(side) is var beat && beat.At(Stride) < beat.Stand;
    }

    /// <summary>The first step is that of the foot on whose side he goes, or else of the one that is farther behind.</summary>
    void SetOut()
    {
        going = true;
        var first = feet[0].Planted != feet[1].Planted ? feet[0].Planted ? 1 : 0 : Behind(0) > Behind(1) ? 0 : 1;
        var beat = BeatOf(first);
        Stride = beat.Land + beat.Stand + (1 - beat.Stand) * (feet[first].Planted ? 0 : feet[first].Done);
        Stride -= MathF.Floor(Stride);

        float Behind(int side) => Vector3.Dot(walk.Pace, walk.Heading.Right * (0.5f * Pose.Side(side))
            - (feet[side].Place - walk.Root).Flat);
    }

    Beat BeatOf(int side)
    {
        var land = 0f;
        var stand = 0f;
        var way = Vector3.Zero;
        var weight = 0f;
        foreach (ref readonly var share in mix.AsSpan(0, mixed))
        {
            if (share.Stance) continue;
            var tread = share.Clip.Treads[side];
            var start = tread.Land - share.Clip.Offset;
            // the nearest way round
            if (weight > 0) start += MathF.Round(land / weight - start);
            land += start * share.Weight;
            stand += tread.Stand * share.Weight;
            way += share.Clip.Velocity * (share.Clip.Length * tread.Stand * share.Weight);
            weight += share.Weight;
        }
        if (weight <= 0.001f) return new Beat(0, 1, 0);
        // slow steps are not slow in the air
        return new Beat(land / weight, MathF.Max(stand / weight, 1 - 0.45f * strideRate), way.Length() / weight);
    }

    /// <summary>The share of the time for which it should stand: until then, a foot in the air is one that comes down late.</summary>
    const float StillLate = 0.35f;

    /// <summary>
    /// In some gaits feet stand longer than in others: each clip is asked for its own moment, so that in all of them the foot stands
    /// or none.
    /// </summary>
    Wish Ask(int side, float speed)
    {
        var beat = BeatOf(side);
        var now = beat.At(Stride);
        // one that was left behind, and lifted before its time, goes on to the next step; one that comes down late is still on its way
        var early = feet[side] is { Planted: false, Own: false } && now > StillLate * beat.Stand && GoesDown < 0.5f;
        var stands = now < beat.Stand && !early || !going;
        var part = stands ? now / beat.Stand : MathF.Max(now - beat.Stand, 0) / (1 - beat.Stand);

        // sums of places and turns: of gaits, of the middles of their steps, of stances
        Vector3 step = default, middle = default, rest = default;
        Vector2 stepTurn = default, restTurn = default;
        var gaits = 0f;
        var stances = 0f;
        foreach (ref readonly var share in mix.AsSpan(0, mixed))
        {
            var clip = share.Clip;
            var tread = share.Clip.Treads[side];
            var weight = share.Weight;
            var phase = share.Stance ? (float)(idleTime / clip.Length % 1)
                : tread.Land + (stands ? part * tread.Stand : tread.Stand + part * (1 - tread.Stand));
            var (place, turn) = tread.Sample(clip.At(phase));
            if (share.Stance)
            {
                rest += place * weight;
                restTurn += turn * weight;
                stances += weight;
            }
            else
            {
                step += place * weight;
                middle += tread.Middle * weight;
                stepTurn += turn * weight;
                gaits += weight;
            }
        }
        if (gaits > 0)
        {
            step /= gaits;
            middle /= gaits;
            stepTurn /= gaits;
        }
        if (stances > 0)
        {
            rest /= stances;
            restTurn /= stances;
        }
        if (walk.Throws) rest.Z += side == 0 ? 0.3f : -0.1f;
        var calm = gaits <= 0 ? 1 : stances <= 0 ? 0 : settled;

        // steps as long as the way that he goes while the foot stands
        var seconds = beat.Stand / strideRate;
        var length = beat.Way > 0 ? speed * seconds / beat.Way : 0;
        var centre = walk.Root + walk.Heading * Vector3.Lerp(middle, rest, calm).Flat;
        var wanted = centre + walk.Heading * (step - middle).Flat * length;
        var left = stands ? 0 : (1 - now) / strideRate;
        // who brakes comes less far
        var soon = 2 * walk.PaceNow - walk.Pace;
        if (soon.Length() > speed) soon = walk.Pace;
        // down stairs, his foot comes down nearly below him: no leg reaches farther
        var until = left + seconds / 2 * (1 - 0.7f * GoesDown);
        // the wall of a trench doesn't go on into the air
        var rise = Math.Clamp(walk.Climb * until, -HighestStep, HighestStep);
        var landing = stands ? wanted : centre + soon * until + Vector3.UnitY * rise;

        var lift = float.Lerp(step.Y * Math.Clamp(0.4f + 0.6f * length, 0, 1.2f), rest.Y, calm);
        var turned = float.Lerp(stepTurn.X, restTurn.X, calm);
        var roll = float.Lerp(stepTurn.Y * Math.Clamp(length, 0, 1), restTurn.Y, calm);
        return new Wish(wanted, landing, walk.Heading.Forward.Heading + turned, roll, MathF.Max(lift, 0), left, stands);
    }
}

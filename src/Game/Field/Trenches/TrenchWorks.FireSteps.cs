namespace Lorvex;

/// <summary>
/// Fire steps: niches in the wall of a trench that looks at the enemy. Whoever stands on one shoots over the parapet; whoever
/// crouches on it is hidden.
/// </summary>
sealed partial class TrenchWorks
{
    /// <summary>Where one stands, which way he looks, and how high the parapet before him is.</summary>
    internal readonly record struct FireStep(DetVec2 At, DetVec2 Ahead, float Parapet);

    public readonly List<FireStep> fireSteps = [];

    /// <summary>With those whose trench the map maker took away: others keep off them all the same.</summary>
    readonly List<FireStep> plannedSteps = [];

    /// <summary>The parapet above the step: a rifle at the shoulder clears it, the helmet of a man on one knee doesn't.</summary>
    const float ParapetTall = 1.33f;

    // A step's middle is so far from the middle of its trench; half of it is flat. Metres.
    public const float StepAside = 1.5f;
    public const float StepHalf = 0.7f;

    // It rises from here on, so steeply at most. Metres from the middle of the trench, and above its floor.
    const float StepFoot = HalfBottom;
    const float StepTall = 0.42f;

    // Where it ends, and half its width, in metres.
    const float StepTop = 1.6f;
    const float StepWide = 1.2f;

    // The least way between two steps, and between one and the end of its stretch of trench.
    const float StepsApart = 7;
    const float StepFromEnd = 3.2f;

    /// <summary>Farther than this a stretch that runs toward the enemy is watched to one side.</summary>
    const float FlankLong = 40;

    // The ground before a step is kept low for so many metres, and looked over for so many.
    const float Levelled = 6;
    const float Overlooked = 16;

    public void DigFireSteps()
    {
        foreach (var line in dugLines)
        {
            var room = LXField.LengthOf(line) - 2 * StepFromEnd;
            if (room < 0) continue;
            var steps = 1 + (int)(room / StepsApart);
            for (var i = 0; i < steps; i++)
            {
                var at = LXField.Along(line, StepFromEnd + room * (steps == 1 ? 0.5f : (float)i / (steps - 1)), out var way);
                if (Watched(at, way, room) is { } ahead && MaySee(at, ahead, out var parapet))
                    plannedSteps.Add(new(at + ahead * StepAside, ahead, parapet));
            }
        }
        FollowTable();
        fireSteps.AddRange(plannedSteps.Where(step => !Field.Fine.Filled(step.At - step.Ahead * StepAside)));
        foreach (var step in fireSteps)
        {
            var floor = step.Parapet - ParapetTall;
            var below = FloorAt(step.At - step.Ahead * StepAside);
            // one walks up to it: no edge that stops feet, and bots
            Field.Fine.Sink(step.At, StepAside + 0.2f, from =>
            {
                var away = DetVec2.Dot(from, step.Ahead) + StepAside;
                var aside = MathF.Abs(DetVec2.Dot(from, step.Ahead.Side));
                return away < StepFoot || away > StepTop || aside > StepWide
                    ? float.MaxValue : below + (floor - below) * (away - StepFoot) / (StepTop - StepFoot);
            });
            for (var aside = -StepHalf; aside <= StepHalf; aside += 0.5f * Field.Cell)
                Carve(step.At + step.Ahead.Side * aside, StepHalf + Wall, away => floor
                    + ParapetTall * Smooth.Step((away - StepHalf) / Wall));
            for (var away = 2f; away < Levelled; away += LXField.PropCell)
                Field.Occupy(Field.World(step.At.X + step.Ahead.X * away, step.At.Y + step.Ahead.Y * away, Field.y0));
        }
        Log.Info($"[LX] tranchées creusées : {fireSteps.Count} banquettes de tir");
    }

    /// <summary>The side of a trench from which the enemy is expected.</summary>
    DetVec2? Watched(DetVec2 at, DetVec2 way, float length)
    {
        var enemy = at.X < Field.Mid ? 1 : -1;
        var toward = way.Side.X * enemy;
        if (MathF.Abs(toward) > 0.5f) return toward > 0 ? way.Side : -way.Side;
        return length > FlankLong ? -LXField.North(way) : null;
    }

    /// <summary>Somebody who stands there would look over open, level ground, and no trench, road or house is in his way.</summary>
    bool MaySee(DetVec2 at, DetVec2 ahead, out float parapet)
    {
        var step = at + ahead * StepAside;
        var (low, high) = (float.MaxValue, float.MinValue);
        for (var aside = -1; aside <= 1; aside++)
            for (var away = 1.4f; away < 3; away += 0.7f)
            {
                var ground = Field.HeightAt(step.X + ahead.X * away + ahead.Side.X * aside, step.Y + ahead.Y * away + ahead.Side.Y * aside);
                (low, high) = (MathF.Min(low, ground), MathF.Max(high, ground));
            }
        // a hand of earth lies on the edge; where the ground is high, some of it is scraped off
        var floor = FloorAt(at) + ParapetTall;
        parapet = MathF.Min((low + high) / 2 + 0.1f, floor + StepTall);
        if (high - low > 0.35f || parapet < floor || high > parapet + 0.25f) return false;
        if (plannedSteps.Exists(other => DetVec2.Distance(other.At, step) < 0.7f * StepsApart)) return false;
        if (dugEnds.Exists(end => DetVec2.Distance(end, at) < (dugShelters.Exists(shelter => shelter.At == end) ? 5 : RampLength + 1.5f)))
            return false;
        for (var away = 1f; away < Overlooked; away++)
        {
            var place = step + ahead * away;
            if (Field.HeightAt(place.X, place.Y) > parapet + 0.15f) return false;
            if (away < Levelled && (Settlement.OnRoad(place.X, place.Y, 0.5f) || Settlement.NearHouse(place.X, place.Y, 1.5f)
                || away > 1 && NearDug(place, 1.9f))) return false;
        }
        return true;
    }

    /// <summary>The earth that was thrown out is level before each step, and lies as a bank on both its sides.</summary>
    void LevelParapets()
    {
        foreach (var step in fireSteps)
            for (var away = 0f; away < Levelled; away += 0.5f * Field.Cell)
                for (var aside = -0.9f - 0.5f * away; aside <= 0.9f + 0.5f * away; aside += 0.5f * Field.Cell)
                {
                    var place = step.At + step.Ahead * (StepHalf + Wall + away) + step.Ahead.Side * aside;
                    var node = Field.NodeAt(place.X, place.Y);
                    ref var height = ref Field.H!.Heights[node];
                    Field.Fine.lowered![node] = false;
                    height = away < 1.2f && MathF.Abs(aside) < 1.4f ? step.Parapet : MathF.Min(height, step.Parapet);
                }
    }
}

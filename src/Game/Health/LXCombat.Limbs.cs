namespace Lorvex;

/// <summary>What an explosion tears off.</summary>
public sealed partial class LXCombat
{
    // Metres at power 1; only in the inner half of it anything comes off.
    const float SeverReach = 2.6f;
    const float SeverFrom = 0.5f;

    /// <summary>Chance of a hand or a foot in the middle of the blast is more than one, of a thigh or the head less.</summary>
    const float SeverChance = 2.6f;

    sealed partial class Memory
    {
        public readonly List<(LXBone Part, float Score)> Torn = [];
    }

    static void Sever(LXSoldierBody soldier, Vector3 centre, float power, LXSoldierBody? thrower)
    {
        // who can't be hurt keeps his limbs
        if (soldier.Brain is { Alive: true } victim && LXHealth.Spared(thrower?.Brain, victim, bullet: false)) return;

        var reach = SeverReach * MathF.Pow(power, 0.8f);
        var now = Now;
        now.Torn.Clear();
        foreach (var part in soldier.Skeleton.Parts)
        {
            if (part.Lost || !part.Joint || part.Region is LXBodyPart.Chest or LXBodyPart.Pelvis) continue;
            var score = Math.Clamp(1 - Vector3.Distance(part.Shape.NearestPoint(centre), centre) / reach, 0, 1)
                - (part.Region == LXBodyPart.Head ? 0.12f : 0);
            var ease = part.Region is LXBodyPart.Head or LXBodyPart.UpperArm or LXBodyPart.Thigh ? 0.55f : 1.2f;
            if (score > SeverFrom && Rand.Value < ease * (score - SeverFrom) * SeverChance) now.Torn.Add((part, score));
        }
        now.Torn.Sort(static (one, other) => other.Score.CompareTo(one.Score));

        var left = power >= 1.4f ? 3 : 2;
        foreach (var (part, _) in now.Torn)
        {
            // it went with what it hung on
            if (part.Lost) continue;
            TearOff(soldier, part, centre, power, thrower);
            if (--left == 0) break;
        }
    }

    /// <summary>One part, and all that hangs on it.</summary>
    public static void TearOff(LXSoldierBody? soldier, LXBone? part, Vector3 centre, float power, LXSoldierBody? thrower)
    {
        if (!soldier || !part || part.Lost || !part.Joint) return;
        var at = part.Joint.WorldAnchor;
        var way = (part.Rigid.WorldCenterOfMass - centre).Normalised;
        // how far it flies
        part.BlastFrom = centre;
        part.BlastPower = MathF.Max(power, 0.3f);
        soldier.Skeleton.Sever(part);
        LXHealth.SeverNet(soldier, part, centre, power);
        if (!soldier.Skeleton.Dead) LXHealth.LimbLost(soldier, part, thrower);
        LXVfx.Blood(at, way, way);
    }
}

namespace Lorvex;

/// <summary>Who digs holds his shovel with both hands; each stroke goes into the ground and throws the earth aside.</summary>
public sealed partial class LXEmote
{
    /// <summary>Seconds of a stroke, and the share of it in which the blade goes down.</summary>
    const float Stroke = 0.8f, Thrust = 0.25f;

    /// <summary>He thrusts his shovel into the ground.</summary>
    public static void Swing(LXBrain? soldier)
    {
        if (soldier is null || !running.TryGetValue(soldier, out var now)) return;
        running[soldier] = now with { Swung = Time.Now };
        LXAudio.Dig(soldier.Here);
    }

    /// <summary>Somebody has dug there: the digger who stands nearest, unless he is at it already.</summary>
    public static void SwingNear(Vector3 at)
    {
        const float Reach = 3.5f;
        var nearest = running.Where(one => one.Value.Kind == Kind.Dig && one.Key && Vector3.Distance(one.Key.Here, at) < Reach)
            .OrderBy(one => Vector3.Distance(one.Key.Here, at)).FirstOrDefault();
        if (nearest.Key && Time.Now - nearest.Value.Swung > 0.5) Swing(nearest.Key);
    }

    static void PoseDigging(LXSkin skin, LXBrain soldier)
    {
        var share = (float)(Time.Now - running[soldier].Swung) / Stroke;
        var thrust = share is < 0 or >= 1 ? 0 : share < Thrust ? share / Thrust : MathF.Max(0, 1 - (share - Thrust) / 0.2f);
        var thrown = share is < Thrust or >= 1 ? 0 : 1.15f * MathF.Sin(MathF.PI * (share - Thrust) / (1 - Thrust));

        var (left, right) = (skin.Bone("LeftArm")!.Position, skin.Bone("RightArm")!.Position);
        var (aside, up) = ((right - left).Flat.Normalised, Vector3.UnitY);
        var ahead = Vector3.Cross(aside, up);
        var hand = right + 0.22f * ahead + 0.05f * aside + (0.3f * thrown - 0.42f - 0.12f * thrust) * up;
        var blade = soldier.Here + (0.85f - 0.15f * thrust) * ahead + (0.75f * thrown - 0.85f - 0.15f * thrust) * up
            + 0.35f * thrown * aside;
        var shaft = (blade - hand).Normalised;
        skin.Grasp(1, hand, (ahead - aside).OnPlane(shaft), -shaft, aside - 0.5f * up);
        skin.Grasp(0, hand + 0.38f * shaft, (ahead + aside).OnPlane(shaft), -shaft, -aside - 0.5f * up);
        LXDig.Hold(soldier, (hand, blade));
    }
}

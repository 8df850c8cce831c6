namespace Lorvex;

/// <summary>Who digs holds his shovel with both hands; each stroke goes into the ground and throws the earth aside.</summary>
public sealed partial class LXEmote
{
    // Seconds of a stroke, and the share of it in which the blade goes down.
    const float Stroke = 0.8f;
    const float Thrust = 0.25f;

    // Seconds in which he reaches over his shoulder, and in which the shovel comes from there into both hands.
    const float Reaches = 0.3f;
    const float Draws = 0.4f;

    /// <summary>Metres from the upper hand to the lower one.</summary>
    const float HandsApart = 0.42f;

    /// <summary>He thrusts his shovel into the ground.</summary>
    public static void Swing(LXBrain? soldier)
    {
        if (soldier is null || !Now.Acts.TryGetValue(soldier, out var act)) return;
        act.SwingAt = Time.Now;
        LXAudio.Dig(soldier.Here);
    }

    /// <summary>Seconds after which news of a stroke can be about a stroke that is seen already.</summary>
    const double StrokeNews = 0.5;

    /// <summary>Somebody has dug there: the digger who stands nearest, unless he is at it already.</summary>
    public static void SwingNear(Vector3 at, float reach = 3.5f)
    {
        // the player sees his own strokes when he makes them
        var own = LXDig.Digger;
        var nearest = (LXBrain?)null;
        var least = reach;
        foreach (var (soldier, act) in Now.Acts)
            if (act.Kind == Kind.Dig && soldier && Vector3.Distance(soldier.Here, at) is var away && away < least)
            {
                nearest = soldier;
                least = away;
            }
        if (nearest && nearest != own && Time.Now - Now.Acts[nearest!].SwingAt > StrokeNews) Swing(nearest);
    }

    /// <summary>On his back until his hand is there, then as his hands have it.</summary>
    static void HoldShovel(LXSkin skin, LXBrain soldier, Act act, float since)
    {
        var hand = skin.HeldBy(1);
        LXDig.Hold(soldier, since < Reaches ? null : (hand, since < Reaches + Draws ? hand + act.Shaft : skin.HeldBy(0)));
    }

    static void Shovel(LXSkin skin, LXBrain soldier, Act act, Vector3 shoulder, Quaternion facing, float since)
    {
        var share = (float)(Time.Now - act.SwingAt) / Stroke;
        var thrust = share is < 0 or >= 1 ? 0 : share < Thrust ? share / Thrust : MathF.Max(0, 1 - (share - Thrust) / 0.2f);
        var thrown = share is < Thrust or >= 1 ? 0 : 1.15f * MathF.Sin(MathF.PI * (share - Thrust) / (1 - Thrust));

        var hand = shoulder + facing * new Vector3(0.05f, 0.3f * thrown - 0.42f - 0.12f * thrust, 0.22f);
        var blade = soldier.Here + facing * new Vector3(0.35f * thrown, 0.75f * thrown - 0.85f - 0.15f * thrust, 0.85f - 0.15f * thrust);
        var shaft = (blade - hand).Normalised;
        var other = hand + HandsApart * shaft;
        if (since < Reaches + Draws)
        {
            // it swings past his right side
            var drawn = Smooth.Step((since - Reaches) / Draws);
            var behind = LXDig.Behind(soldier);
            var aside = MathF.Sin(MathF.PI * drawn) * (facing * Vector3.UnitX);
            hand = Vector3.Lerp(behind.Grip, hand, drawn) + 0.15f * aside;
            shaft = (Vector3.Lerp(behind.Shaft, shaft, drawn) + 1.2f * aside).Normalised;
            other = Vector3.Lerp(shoulder + facing * new Vector3(-0.35f, -0.35f, 0.25f), other, drawn * drawn);
        }
        act.Shaft = shaft;
        skin.Grasp(1, hand, Along(new(-1, 0, 1)), -shaft, facing * new Vector3(1, -0.5f, 0));
        skin.Grasp(0, other, Along(new(1, 0, 1)), -shaft, facing * new Vector3(-1, -0.5f, 0));

        Vector3 Along(Vector3 way) => (facing * way).OnPlane(shaft);
    }
}

namespace Lorvex;

/// <summary>
/// Who lies wounded doesn't lie still: he clutches at his chest and at the ground, draws up his legs, rolls and raises his
/// head. It comes in bursts, and he grows weaker the longer he lies.
/// </summary>
public sealed class LXStruggle
{
    /// <summary>0 none, 3 the most.</summary>
    public static float Power = 2.4f;

    double since, until;
    bool bursts;

    public void Begin()
    {
        since = Time.Now;
        until = Time.Now + 0.6;
        bursts = false;
    }

    /// <summary>0 he lies still, 1 he throws himself about.</summary>
    public float Strength
    {
        get
        {
            if (Time.Now > until)
            {
                bursts = !bursts;
                until = Time.Now + (bursts ? Rand.Range(1.5f, 4) : Rand.Range(0.35f, 1.1f));
            }
            return Power / 2.4f * (bursts ? 1 : 0.3f) * (1 - 0.4f * Math.Clamp((float)(Time.Now - since) / 90, 0, 1));
        }
    }

    /// <param name="man">Every man moves to a noise of his own.</param>
    public static void Writhe(Muscles muscles, int man, float power)
    {
        // every man and every limb moves to a noise of its own
        var time = (float)(2.3 * Time.Now % 4096) + (man & 0x3FF) * 0.731f;
        var body = muscles.Skeleton;
        var chest = body.Chest.Node;
        var twist = Noise(0.5f, 0) - 0.5f;
        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            var own = 17.3f * (side + 1);
            // legs that can't carry him still kick
            var drawn = Smooth.Step(1.7f * Noise(0.45f, own) - 0.4f);
            muscles.Tense(body.Thighs[side],
                Rotations.Euler(-8 - 85 * drawn, 0, 12 * Noise(0.3f, own + 3) * sx - 30 * twist), 0.12f, 0.5f * power);
            muscles.Tense(body.Shins[side], Rotations.Euler(12 + 100 * drawn, 0, 0), 0.12f, 0.4f * power);
            muscles.Tense(body.Feet[side], Rotations.Euler(30 * Noise(0.6f, own + 5), 0, 0), 0.12f, 0.5f * power);

            var clutches = Smooth.Step(2.4f * Noise(0.35f, own + 7) - 0.7f);
            var wound = new Vector3(0.04f * sx, -0.12f, 0.2f);
            var ground = new Vector3((0.42f + 0.15f * Noise(0.7f, own + 9)) * sx, 0.5f * Noise(0.5f, own + 11) - 0.2f, 0.1f);
            if (!muscles.SolveArm(side, chest.Position + chest.Rotation * Vector3.Lerp(ground, wound, clutches),
                out var arm, out var elbow))
                continue;
            muscles.Tense(body.UpperArms[side], arm, 0.12f, 0.5f * power);
            muscles.Tense(body.Forearms[side], Rotations.Euler(elbow, 0, 0), 0.12f, 0.6f * power);
            muscles.Tense(body.Hands[side], Rotations.Euler(-35 * clutches, 0, 0), 0.12f, 0.5f * power);
        }
        muscles.Tense(body.Chest, Rotations.Euler(2 + 30 * Noise(0.6f, 21), 44 * twist, 30 * (Noise(0.4f, 23) - 0.5f)), 0.15f,
            0.5f * power);
        muscles.Tense(body.Head, Rotations.Euler(30 * Noise(0.5f, 25) - 8, 50 * (Noise(0.6f, 27) - 0.5f), 0), 0.12f, 0.4f * power);

        float Noise(float pace, float own) => Perlin.Noise(pace * time, own + 0.5f);
    }
}

namespace Lorvex;

/// <summary>Who lies wounded doesn't lie still: he clutches at his chest and at the ground, draws up his legs, rolls and raises his head.</summary>
public sealed partial class LXSoldierBody
{
    readonly LXStruggle struggle = new();

    void Struggle(float strength)
    {
        // every man and every limb moves to a noise of its own
        var time = (float)(2.3 * Time.Now % 4096) + (Id & 0x3FF) * 0.731f;
        var (chest, twist) = (Body.Chest.Node, Noise(0.5f, 0) - 0.5f);
        for (var side = 0; side < 2; side++)
        {
            var (sx, own) = (Side(side), 17.3f * (side + 1));
            // legs that can't carry him still kick
            var drawn = Smooth.Step(1.7f * Noise(0.45f, own) - 0.4f);
            Tense(Body.Thighs[side], Rotations.Euler(-8 - 85 * drawn, 0, 12 * Noise(0.3f, own + 3) * sx - 30 * twist), 0.12f, 0.5f * strength);
            Tense(Body.Shins[side], Rotations.Euler(12 + 100 * drawn, 0, 0), 0.12f, 0.4f * strength);
            Tense(Body.Feet[side], Rotations.Euler(30 * Noise(0.6f, own + 5), 0, 0), 0.12f, 0.5f * strength);

            var clutches = Smooth.Step(2.4f * Noise(0.35f, own + 7) - 0.7f);
            var wound = new Vector3(0.04f * sx, -0.12f, 0.2f);
            var ground = new Vector3((0.42f + 0.15f * Noise(0.7f, own + 9)) * sx, 0.5f * Noise(0.5f, own + 11) - 0.2f, 0.1f);
            if (!SolveArm(side, chest.Position + chest.Rotation * Vector3.Lerp(ground, wound, clutches), out var arm, out var elbow)) continue;
            Tense(Body.UpperArms[side], arm, 0.12f, 0.5f * strength);
            Tense(Body.Forearms[side], Rotations.Euler(elbow, 0, 0), 0.12f, 0.6f * strength);
            Tense(Body.Hands[side], Rotations.Euler(-35 * clutches, 0, 0), 0.12f, 0.5f * strength);
        }
        Tense(Body.Chest, Rotations.Euler(2 + 30 * Noise(0.6f, 21), 44 * twist, 30 * (Noise(0.4f, 23) - 0.5f)), 0.15f, 0.5f * strength);
        Tense(Body.Head, Rotations.Euler(30 * Noise(0.5f, 25) - 8, 50 * (Noise(0.6f, 27) - 0.5f), 0), 0.12f, 0.4f * strength);

        float Noise(float pace, float own) => Perlin.Noise(pace * time, own + 0.5f);
    }
}

namespace Lorvex;

/// <summary>Knobs that a game master turns while the battle runs. They act on every soldier at once.</summary>
public sealed partial class LXSoldierBody
{
    public static readonly string[] TuneNames = ["LEGS", "CHEST", "HEAD", "ARMS", "HIT POWER", "PHYSICS ON", "STRUGGLE"];

    /// <summary>What a press changes; 0 for what is on or off.</summary>
    public static float TuneStep(int knob) => knob switch
    {
        4 or 6 => 0.25f,
        5 => 0,
        _ => 0.05f,
    };

    public static float GetTune(int knob) => knob switch
    {
        0 => Muscles.Grip[LXMoveLib.Thigh],
        1 => Muscles.Grip[LXMoveLib.Chest],
        2 => Muscles.Grip[LXMoveLib.Head],
        3 => Muscles.Grip[LXMoveLib.UpperArm],
        4 => Pain.HitPower,
        5 => Muscles.Physical ? 1 : 0,
        6 => LXStruggle.Power,
        _ => 0,
    };

    public static void SetTune(int knob, float value)
    {
        if (float.IsNaN(value)) return;
        value = Math.Clamp(value, 0, knob is 4 or 6 ? 3 : 1);
        switch (knob)
        {
            case 0:
                Strengthen(LXMoveLib.Thigh, value);
                Strengthen(LXMoveLib.Shin, value + 0.06f);
                break;
            case 1:
                Muscles.Grip[LXMoveLib.Chest] = value;
                break;
            case 2:
                Muscles.Grip[LXMoveLib.Head] = value;
                break;
            case 3:
                Strengthen(LXMoveLib.UpperArm, value);
                Strengthen(LXMoveLib.Forearm, value + 0.08f);
                Strengthen(LXMoveLib.Hand, value + 0.2f);
                break;
            case 4:
                Pain.HitPower = value;
                break;
            case 5:
                Muscles.Physical = value >= 0.5f;
                break;
            case 6:
                LXStruggle.Power = value;
                break;
        }
        Log.Info($"[LX] corps physique : {TuneNames[Math.Clamp(knob, 0, TuneNames.Length - 1)]} = {value:0.00}");

        static void Strengthen(int pair, float strength) => Muscles.Grip[pair] = Muscles.Grip[pair + 1] = MathF.Min(strength, 1);
    }
}

using System.Globalization;

namespace Lorvex;

/// <summary>How the player likes to hold his weapon: small moves in centimetres, the tilt in degrees.</summary>
public sealed partial class LXVaskView
{
    // ---- to tune; metres and degrees, x right, y up, z away from the eye ----

    // Where the bore is above the right hand, and how the weapon is turned, in degrees: from the hip and when held ready.
    public static Vector3 HoldAt = new(0.152f, -0.118f, 0.315f), ReadyAt = new(0.105f, -0.175f, 0.28f);
    public static float HoldToe = 2, HoldRise = 7, ReadyPitch = 0, ReadyCant = 30;

    /// <summary>From the grip to what the weapon swings about.</summary>
    public static Vector3 StockFromGrip;

    /// <summary>How much of its lead over the view is shown.</summary>
    public static float LeadVisual = 1;

    // Right, up, away; muzzle and stock up; muzzle and stock to the right; tilt.
    static readonly string[] UserKeys = ["x", "y", "z", "mu", "su", "mr", "sr", "tilt"];
    public static readonly float[] DefN = [-5.5f, 0, 1.5f, -3, 3, 0, 0, 0];
    public static readonly float[] DefR = [-3.5f, 3.5f, 0, -1, 3, -0.5f, 0, -7];

    /// <summary>Of the normal hold, and of the weapon held ready.</summary>
    public static readonly float[] UserN = Load("lx.wp.n.", DefN), UserR = Load("lx.wp.r.", DefR);

    /// <summary>The settings show the weapon held ready, so that it can be adjusted.</summary>
    public static bool PreviewReady { get; set; }

    static float[] Load(string start, float[] usual) => [.. UserKeys.Select((key, i) => Prefs.GetFloat(start + key, usual[i]))];

    public static void UserSave()
    {
        for (var i = 0; i < UserKeys.Length; i++)
        {
            Prefs.SetFloat("lx.wp.n." + UserKeys[i], UserN[i]);
            Prefs.SetFloat("lx.wp.r." + UserKeys[i], UserR[i]);
        }
        Prefs.Save();
    }

    /// <summary>What the eight adjustments mean. Muzzle and stock are two points half a metre apart.</summary>
    public static (Vector3 Move, Quaternion Turn) UserPose(float[] u)
    {
        const float Apart = 50;
        return (new Vector3(u[0] + (u[5] + u[6]) / 2, u[1] + (u[3] + u[4]) / 2, u[2]) / 100,
            Rotations.Euler(-MathF.Atan((u[3] - u[4]) / Apart) * Angles.ToDegrees,
                MathF.Atan((u[5] - u[6]) / Apart) * Angles.ToDegrees, -u[7]));
    }

    /// <summary>
    /// "-lxhold 0.1,-0.2,0.15,5,3": place, yaw and pitch of the normal hold; "-lxready": place, pitch and cant of the other.
    /// </summary>
    public static void HoldArgs(string[] arguments)
    {
        for (var i = 1; i < arguments.Length; i++)
        {
            if (arguments[i - 1] is not ("-lxhold" or "-lxready")) continue;
            var numbers = new List<float>();
            foreach (var word in arguments[i].Split(','))
                if (float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)) numbers.Add(number);
                else break;
            if (numbers.Count < 5) continue;
            var at = new Vector3(numbers[0], numbers[1], numbers[2]);
            if (arguments[i - 1] == "-lxhold")
            {
                HoldAt = at;
                HoldToe = numbers[3];
                HoldRise = numbers[4];
            }
            else
            {
                ReadyAt = at;
                ReadyPitch = numbers[3];
                ReadyCant = numbers[4];
            }
        }
    }
}

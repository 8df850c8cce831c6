namespace Lorvex;

/// <summary>How the player likes to hold his weapon: small moves in centimetres, the tilt in degrees.</summary>
public static partial class LXVaskView
{
    /// <summary>Right, up, away; muzzle and stock up; muzzle and stock to the right; tilt.</summary>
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
}

namespace Lorvex;

/// <summary>
/// Home: rooms under the front in which the game begins and to which one comes back after each battle. Nobody is hurt there, and shots are
/// for its range. This file says whether one is there, and whose home it is.
/// </summary>
[NoLayoutPass]
public sealed partial class LXBunker : Component
{
    const string SideKey = "lx.bunker.side";

    static LXBunker? inst;

    /// <summary>0 Ukraine, 1 Russia: whose flag hangs on the wall.</summary>
    public static int Side
    {
        get => Math.Clamp(Prefs.GetInt(SideKey, Prefs.GetInt("lx.off.team")), 0, 1);
        set
        {
            Prefs.SetInt(SideKey, Math.Clamp(value, 0, 1));
            Prefs.Save();
        }
    }

    string toast = "";
    double toastUntil;

    protected override void Wake() => inst = this;

    void Say(string text, float seconds)
    {
        toast = text;
        toastUntil = Time.Unscaled + seconds;
    }
}

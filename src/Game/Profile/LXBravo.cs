namespace Lorvex;

/// <summary>What the player has bought.</summary>
public static class LXBravo
{
    public static bool Owns(string item) => Prefs.GetInt("lx.own." + item) == 1;
}

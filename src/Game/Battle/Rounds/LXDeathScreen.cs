namespace Lorvex;

/// <summary>How long a player looks through the eyes of his fallen soldier. It draws nothing itself.</summary>
public static class LXDeathScreen
{
    public enum Kind { None, Headshot, FadeOut, Dark }

    static readonly float[] seconds = [0, 2, 1.8f, 1.1f];

    static Kind playing;
    static double since;

    public static void Play(Kind kind) => (playing, since) = (kind, Time.Unscaled);
    public static void Stop() => playing = Kind.None;
    public static float Remaining => MathF.Max(seconds[(int)playing] - (float)(Time.Unscaled - since), 0);
}

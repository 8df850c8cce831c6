namespace Lorvex;

/// <summary>Texts for players.</summary>
public static partial class LXNet
{
    /// <summary>To one player, wherever he plays.</summary>
    public static void Tell(LXPlayer? player, string text)
    {
        if (player == null) return;
        if (player.Conn == null) LXNotice.Show(text);
        else TellPlayer(player, text);
    }

    /// <summary>To one player, unless he plays on the host itself.</summary>
    public static void TellPlayer(LXPlayer? player, string text)
    {
    }

    public static void TellPlayerOf(LXBrain? soldier, string text) => TellPlayer(PlayerOf(soldier), text);

    public static void TellTeam(int side, string text)
    {
        foreach (var player in Players)
            if (player.Team == side)
                TellPlayer(player, text);
    }

    /// <summary>To everybody.</summary>
    public static void Notice(string text)
    {
        Status = text;
        if (Dedicated) Log.Info($"[LX] {text}");
        LXNotice.Show(text);
    }
}

namespace Lorvex;

/// <summary>How fast soldiers are, and how much worse bots shoot than they could.</summary>
public static class LXMove
{
    public const float Walk = 1.5f, Run = 2.9f;

    const float BotSpread = 2.2f, BotReaction = 1.8f, BotSettle = 1.7f;

    /// <summary>Handicaps a bot, once.</summary>
    public static void Nerf(LXBrain? bot)
    {
        if (!bot || bot.PlayerControlled || bot.Nerfed) return;
        bot.Nerfed = true;
        bot.Accuracy *= BotSpread;
        bot.ReactionTime *= BotReaction;
        bot.AimSettle *= BotSettle;
    }

    /// <summary>Nobody is slower than this; who is faster stays so.</summary>
    public static void Apply(LXBrain soldier)
    {
        var body = soldier.Body;
        (body.WalkSpeed, body.RunSpeed) = (MathF.Max(body.WalkSpeed, Walk), MathF.Max(body.RunSpeed, Run));
    }
}

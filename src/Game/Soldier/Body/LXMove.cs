namespace Lorvex;

/// <summary>How fast soldiers are.</summary>
public static class LXMove
{
    public const float Walk = 1.5f;
    public const float Run = 2.9f;

    /// <summary>Handicaps a bot, once.</summary>
    public static void Nerf(LXBrain? bot)
    {
        if (bot && !bot.PlayerControlled) bot.Skill.Nerf();
    }

    /// <summary>Nobody is slower than this; who is faster stays so.</summary>
    public static void Apply(LXBrain soldier)
    {
        var body = soldier.Body;
        body.WalkSpeed = MathF.Max(body.WalkSpeed, Walk);
        body.RunSpeed = MathF.Max(body.RunSpeed, Run);
    }
}

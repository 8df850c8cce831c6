namespace Lorvex.Tests;

/// <summary>For <see cref="LXOverrides.Clock"/>.</summary>
sealed class Watch : TimeProvider
{
    /// <summary>Since 1970; at first a day in January 2027.</summary>
    public double Minutes = 30_000_000;

    public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch.AddMinutes(Minutes);
}

namespace Lorvex;

/// <summary>What has no plan yet: a call to it does nothing.</summary>
public sealed partial class LXField
{
    /// <summary>The hub below the earth.</summary>
    partial void BuildBunker();
}

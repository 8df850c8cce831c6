namespace Lorvex.Platform;

/// <summary>
/// Mesh, texture, material, clip: data that nodes share. What is made while a scene lives goes with that scene, so a
/// server can change maps for weeks; <see cref="Keep"/> hands it to the process instead. Test static caches with
/// <c>if (!icon) icon = ...</c>, or keep what is in them.
/// </summary>
public abstract class Asset : Thing
{
    private protected readonly bool Counted;

    protected Asset()
    {
        Counted = Scenes.Adopt(this);
        if (Counted) Counters.Live(this, 1);
    }

    internal bool Kept { get; private set; }

    /// <summary>Lives on when the scene changes.</summary>
    public virtual Asset Keep()
    {
        Kept = true;
        return this;
    }

    public override void Destroy()
    {
        if (Dead) return;
        Dead = true;
        if (Counted) Counters.Live(this, -1);
        Freed();
    }

    /// <summary>Give back what lies outside the garbage collector's sight. May be called on any thread.</summary>
    protected virtual void Freed() { }
}

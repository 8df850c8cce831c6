using System.Diagnostics.CodeAnalysis;

namespace Lorvex.Platform;

/// <summary>
/// Whatever can be destroyed while others still hold on to it: nodes, components, meshes, textures, materials.
/// <c>if (body)</c> is true only while it lives; a dead one stays harmless in lists and as a dictionary key.
/// </summary>
public abstract class Thing
{
    static int made;

    string name = "";

    protected Thing() => Id = Mix((uint)Interlocked.Increment(ref made));

    /// <summary>Unique for the process, never used again, well mixed in its low bits; may be negative.</summary>
    public int Id { get; }

    /// <summary>Names are game data: they steer dressing, armour and sounds.</summary>
    public virtual string Name
    {
        get => name;
        set => name = value;
    }

    internal bool Dead { get; private protected set; }

    public static implicit operator bool([NotNullWhen(true)] Thing? thing) => thing is { Dead: false };

    /// <summary>Reads as "none" at once; callbacks and freeing follow at the end of the frame.</summary>
    public abstract void Destroy();

    public override string ToString() => Name.Length > 0 ? $"{GetType().Name} \"{Name}\"" : GetType().Name;

    // a reversible mix, so that no two counts meet in one number
    static int Mix(uint count)
    {
        count ^= count >> 16;
        count *= 0x85EBCA6B;
        count ^= count >> 13;
        count *= 0xC2B2AE35;
        count ^= count >> 16;
        return (int)count;
    }
}

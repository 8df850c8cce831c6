namespace Lorvex;

/// <summary>What somebody is to wear, as all who see him know it. Each wardrobe makes of it what it has.</summary>
/// <param name="Look">What he chose piece by piece (<see cref="LXLook"/>); none: he never chose.</param>
/// <param name="Tape">His squad's.</param>
/// <param name="Number">Decides what nobody chose, his face for one: the same for everybody who sees him.</param>
public readonly record struct Uniform(LXOutfit Outfit, IReadOnlyDictionary<string, int>? Look, Tape Tape, int Number = 0, bool Pack = false,
    bool Goggles = false);

/// <summary>The coloured tape by which sides and squads know one another.</summary>
/// <param name="Limbs">1 left arm, 2 right arm, 4 left leg, 8 right leg.</param>
/// <param name="Helmet">In which way it is wound around the helmet; 0 once around it.</param>
public readonly record struct Tape(int Limbs, int Helmet, Color Color)
{
    public static Tape Usual(int side) => new(15, 0, LXLook.TapeColorFor(side, 0));
}

/// <summary>What one soldier has on: pieces of a wardrobe by name, and the cloth that each is cut from.</summary>
public abstract class Attire
{
    protected readonly HashSet<string> modules = [];

    public IReadOnlyCollection<string> Modules => modules;

    /// <summary>Narrow or broad, short or long: all that he wears on it fits.</summary>
    public Vector3 Head { get; protected init; } = Vector3.One;

    public abstract Cloth.Cut Of(string module, string slot);

    /// <summary>What he sees of it on his own arms.</summary>
    public abstract Sleeves Sleeves { get; }

    protected void Add(string parts)
    {
        foreach (var module in parts.Split('+', StringSplitOptions.RemoveEmptyEntries)) modules.Add(module);
    }
}

/// <param name="Cloth">As in the names of the pictures that his eyes see.</param>
/// <param name="Gloves">Likewise.</param>
public readonly record struct Sleeves(string Cloth, bool TurnedUp, string Gloves);

/// <summary>Which part of somebody a piece covers. What is worn on the head stands last.</summary>
public enum Covers { Trunk, Back, Legs, Feet, Head, Helmet, Goggles }

namespace Lorvex;

/// <summary>
/// One of the parts that a brain is made of: his eyes, his aim, his wits, the way he takes. Each owns what it needs to
/// remember; the others ask it.
/// </summary>
public abstract class Faculty(LXBrain self)
{
    /// <summary>Whose it is.</summary>
    protected LXBrain Self { get; } = self;

    protected LXSoldierBody Body => Self.Body;
    protected Vector3 Here => Self.Here;

    protected Skill Skill => Self.Skill;
    protected Eyes Eyes => Self.Eyes;
    protected Aim Aim => Self.Aim;
    protected Shelter Shelter => Self.Shelter;
    protected Route Route => Self.Route;
    protected Wits Wits => Self.Wits;

    protected Random Chance => Self.Chance;

    protected float Range(float from, float to) => from + (to - from) * Chance.NextSingle();
}

/// <summary>
/// What leads a bot away from the war: a wounded comrade, the weapon he lost, a drone. A new one is a class beside what it is
/// about, and a row in <see cref="Wits"/>.
/// </summary>
public abstract class Errand(LXBrain self) : Faculty(self)
{
    /// <summary>What he is about when he follows it; none while nothing calls him.</summary>
    public abstract LXBrain.Mode? Wanted();

    /// <summary>Every physics step while he is about it.</summary>
    public abstract void Step(ref LXOrders orders);
}

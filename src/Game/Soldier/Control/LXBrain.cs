namespace Lorvex;

/// <summary>Who gives a soldier's body its orders: a player, a bot, or a script.</summary>
public sealed class LXBrain : Component
{
    /// <summary>All soldiers, the dead ones too.</summary>
    public static readonly List<LXBrain> All = [];

    public LXSoldierBody Body = null!;
    public bool PlayerControlled;

    /// <summary>How far a bot aims off, and the seconds it needs to notice somebody and to settle its aim.</summary>
    public float Accuracy = 0.45f, ReactionTime = 0.45f, AimSettle = 0.9f;

    /// <summary>Those three were made worse already.</summary>
    public bool Nerfed;

    public bool Alive => Body && Body.Body && !Body.Body.Dead;

    /// <summary>Where he is: the middle of his pelvis.</summary>
    public Vector3 Here => Body.Body.Pelvis.Body.Position;

    protected override void SwitchedOn() => All.Add(this);
    protected override void SwitchedOff() => All.Remove(this);
}

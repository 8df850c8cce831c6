namespace Lorvex;

/// <summary>How the weapon is carried. The numbers travel over the network.</summary>
public enum LXCarry { LowReady, HighReady, Aim, Loose, Hip, Sprint }

/// <summary>
/// What a soldier's body is asked to do in one physics step. Players and bots fill in the same record; the body keeps a
/// copy and never writes it. All zero means: no orders, stroll about.
/// </summary>
public record struct LXOrders
{
    public bool Active;

    /// <summary>Walk toward <see cref="MoveTo"/>, a point a short way ahead, at <see cref="Speed"/>.</summary>
    public bool Move;

    /// <summary>Turn toward <see cref="FaceTo"/> and look at it.</summary>
    public bool Face;

    /// <summary>Bring the right hand to <see cref="ReachTo"/>, with <see cref="TwoHands"/> both.</summary>
    public bool Reach;

    /// <summary>Keep facing <see cref="FaceTo"/> while walking elsewhere.</summary>
    public bool Strafe;

    public bool TwoHands, HandsUp;
    public Vector3 MoveTo, FaceTo, ReachTo;

    /// <summary>Metres a second over the ground.</summary>
    public float Speed;

    /// <summary>0 upright, 1 kneeling.</summary>
    public float Crouch;

    /// <summary>0..1: how far the upper body stoops.</summary>
    public float Hunch;

    /// <summary>-1..1, to the side.</summary>
    public float Lean;

    public LXCarry Carry;
}

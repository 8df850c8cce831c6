namespace Lorvex;

/// <summary>The region of a body part. The numbers travel over the network.</summary>
public enum LXBodyPart { Head, Chest, Pelvis, UpperArm, Forearm, Hand, Thigh, Shin, Foot }

/// <summary>One rigid part of a soldier.</summary>
public sealed class LXBone : Component
{
    public LXSkeleton Owner = null!;
    public Body Rigid = null!;

    /// <summary>Hangs it on its parent part; none on the pelvis.</summary>
    public Joint? Joint;

    public SolidCollider Shape = null!;
    public LXBodyPart Region;

    /// <summary>Kilograms of him that it is; for the solver it may weigh more.</summary>
    public float Weight;

    /// <summary>Its place in <see cref="LXSkeleton.Parts"/>.</summary>
    public int Index;

    /// <summary>This part itself was cut off.</summary>
    public bool Severed;

    /// <summary>A part above it was cut off.</summary>
    public bool Detached;

    /// <summary>The last explosion that tore at it.</summary>
    public Vector3 BlastFrom;

    public float BlastPower;

    /// <summary>0..1: how much of its muscle it can use.</summary>
    public float Strength = 1;

    /// <summary>How it is turned against its parent part in the rest pose.</summary>
    public Quaternion RestRelative = Quaternion.Identity;

    [NotCopied] double supportedAt = double.MinValue;

    /// <summary>It has begun to touch something.</summary>
    public event ContactHandler? Collision;

    public bool Lost => Severed || Detached;
    public bool IsLeg => Region >= LXBodyPart.Thigh;

    /// <summary>It rests on something, right now.</summary>
    public bool HasSupport => Time.StepNow - supportedAt <= 1.5f * Time.StepDelta;

    public Vector3 SupportPoint { get; private set; }

    /// <summary>Only who lives and is moved by physics must feel what he touches.</summary>
    public bool Feels
    {
        set
        {
            Rigid.Touching -= Touched;
            if (value) Rigid.Touching += Touched;
        }
    }

    protected override void Wake() => Shape.Owner = this;

    void Touched(in Contact contact)
    {
        // other soldiers are no ground to stand on
        if (contact.Other.Node.Layer != LXLayers.Soldiers)
            foreach (var point in contact.Points)
                if (point.Normal.Y > 0.55f)
                {
                    supportedAt = Time.StepNow;
                    SupportPoint = point.Point;
                    break;
                }
        if (contact.Began) Collision?.Invoke(contact);
    }
}

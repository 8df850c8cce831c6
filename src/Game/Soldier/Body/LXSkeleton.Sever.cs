namespace Lorvex;

/// <summary>Limbs that were cut off stay in their place, light and untouchable: what is seen of them is hidden by others.</summary>
public sealed partial class LXSkeleton
{
    /// <summary>In the order they were lost; none until the first one.</summary>
    public List<LXBone>? LostOrder;

    public bool LegLost => LostOrder != null && LostOrder.Exists(static part => part.IsLeg);

    /// <summary>Cuts a part off, and with it all that hangs on it. The trunk stays, whatever a host tells.</summary>
    public void Sever(LXBone part)
    {
        if (!part || !part.Joint || part.Lost || part == Chest) return;
        part.Severed = true;
        var lost = LostOrder ??= [];
        var first = lost.Count;
        lost.Add(part);
        Below(part, lost);
        for (var i = first; i < lost.Count; i++)
        {
            if (i > first) lost[i].Detached = true;
            TotalMass = MathF.Max(TotalMass - Stow(lost[i]), 1);
        }
    }

    /// <summary>Every part that hangs on this one, directly or not.</summary>
    public void Below(LXBone root, List<LXBone> into)
    {
        foreach (var part in Parts)
        {
            if (part.Joint?.To != root.Rigid || into.Contains(part)) continue;
            into.Add(part);
            Below(part, into);
        }
    }

    /// <summary>Fixes a lost part to its parent; what it no longer weighs comes back.</summary>
    static float Stow(LXBone part)
    {
        Limit(part.Joint!, 0, 0, 0, 0);
        part.Joint!.Muscle = Muscle.Limp;
        part.Shape.Enabled = false;
        part.Rigid.Mass = MathF.Max(part.Weight * 0.15f, 0.05f);
        part.Rigid.Velocity = Vector3.Zero;
        part.Rigid.Spin = Vector3.Zero;
        return part.Weight * 0.85f;
    }

    /// <summary>Clips don't move lost parts: they follow what they hung on.</summary>
    protected override void Late()
    {
        if (LostOrder == null) return;
        foreach (var part in LostOrder)
            if (part.Rigid.Kinematic && part.Joint is { To: { } parent } joint)
            {
                var rotation = parent.Node.Rotation * part.RestRelative;
                part.Node.SetPose(parent.Node.Position + parent.Node.Rotation * joint.ToAnchor - rotation * joint.Anchor, rotation);
            }
    }
}

namespace Lorvex.Stages;

/// <summary>Hangs a soldier's skin on a <see cref="Mannequin"/>.</summary>
sealed class Clothed : Component
{
    /// <summary>The bones that follow each part of the body; of two the first one goes half of the way.</summary>
    static readonly (string Bone, int Part)[] plan =
    [
        ("Hips", 0), ("Spine", 1), ("Spine1", 1), ("Neck", 2), ("Head", 2),
        ("LeftArm", 3), ("LeftForeArm", 4), ("LeftHand", 5), ("LeftUpLeg", 6), ("LeftLeg", 7), ("LeftFoot", 8),
        ("RightArm", 9), ("RightForeArm", 10), ("RightHand", 11), ("RightUpLeg", 12), ("RightLeg", 13), ("RightFoot", 14),
    ];

    Mannequin man = null!;
    (Node Bone, Node Part)[] bones = [];
    float hipsBelow;

    public static void Dress(Mannequin man, int side)
    {
        var skin = Recruits.Make(side);
        var clothed = skin.Add<Clothed>();
        clothed.man = man;
        clothed.bones = [.. plan.Select(row => (skin.Find(row.Bone)!, man.Parts[row.Part].Node))];
        clothed.hipsBelow = LXBodyPlan.PelvisAt.Y - clothed.bones[0].Bone.Position.Y;
    }

    protected override void Late()
    {
        bones[0].Bone.Position = man.Pelvis.Node.PointToWorld(new Vector3(0, -hipsBelow, 0));
        for (var i = 0; i < bones.Length; i++)
        {
            var (bone, part) = bones[i];
            var half = i + 1 < bones.Length && bones[i + 1].Part == part;
            bone.Rotation = half ? Rotations.Slerp(bone.Parent!.Rotation, part.Rotation, 0.5f) : part.Rotation;
        }
    }
}

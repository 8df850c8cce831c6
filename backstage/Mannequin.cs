namespace Lorvex.Backstage;

/// <summary>
/// A soldier's physical body without any will of its own: it holds the pose it is given, or hangs limp. For looking at
/// bodies, joints and muscles, and for measuring them.
/// </summary>
public sealed class Mannequin
{
    public readonly Node Root;
    public readonly LXSkeleton Skeleton;
    public readonly Body[] Parts;

    /// <summary>Entry 0 holds the pelvis upright in the world.</summary>
    public readonly Joint[] Joints;

    public Body Pelvis => Parts[0];
    public Body Chest => Parts[1];

    /// <summary>Stands on his soles at this point, facing along the heading.</summary>
    public Mannequin(Vector3 at, float heading = 0, string name = "mannequin")
    {
        Root = new Node(name, active: false) { Position = at, Rotation = Rotations.Euler(0, heading, 0) };
        Skeleton = Root.Add<LXSkeleton>();
        Skeleton.Assemble();
        Parts = [.. Skeleton.Parts.Select(part => part.Rigid)];
        foreach (var part in Parts) part.Kinematic = false;
        var balance = Pelvis.Node.Add<Joint>();
        balance.Connect(null, Pelvis.Node.Position);
        balance.Moving = Freedom.Free;
        balance.Turning = Freedom.Free;
        Joints = [balance, .. Skeleton.Parts.Skip(1).Select(part => part.Joint!)];
        Root.Active = true;
        Hold();
    }

    /// <summary>Muscles on, toward the pose that the joints are asked for.</summary>
    public void Hold(float strength = 1)
    {
        Joints[0].Muscle = LXMuscle.Build(7200, 720, 2000, strength);
        foreach (var part in Skeleton.Parts)
        {
            var (spring, damper, strongest) = part.Region switch
            {
                LXBodyPart.Chest => (680, 58, 230),
                LXBodyPart.Head => (110, 15, 38),
                LXBodyPart.UpperArm => (220, 22, 80),
                LXBodyPart.Forearm => (140, 16, 60),
                LXBodyPart.Hand => (50, 9, 20),
                LXBodyPart.Thigh => (1000, 62, 300),
                LXBodyPart.Shin => (1150, 62, 290),
                _ => (620, 36, 170),
            };
            LXMuscle.Apply(part, part.RestRelative, spring, damper, strongest, strength);
        }
    }

    /// <summary>No will left, only what flesh resists.</summary>
    public void GoLimp()
    {
        Joints[0].Muscle = Muscle.Limp;
        foreach (var joint in Joints.AsSpan(1)) joint.Muscle = new Muscle(0, joint.Own!.Mass * 0.32f, 1000);
        foreach (var part in Parts)
        {
            part.SpinDrag = 1.6f;
            part.SleepThreshold = 0.08f;
        }
    }

    /// <summary>How far the worst joint is pulled open, in metres.</summary>
    public float WidestGap => Joints.Skip(1).Max(joint => Vector3.Distance(joint.WorldAnchor, joint.WorldToAnchor));
}

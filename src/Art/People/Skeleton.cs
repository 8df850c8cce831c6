namespace Lorvex.Art;

/// <summary>
/// The one skeleton of all people: joints where the body plan has them, arms hanging, palms inward. No joint is turned at
/// rest, so what a move turns is what you see.
/// </summary>
public static class Skeleton
{
    /// <summary>Narrower than the physical body, which wears a vest.</summary>
    const float Shoulders = 0.188f;

    public sealed record Bone(string Name, int Parent, Vector3 At);

    public static readonly Bone[] Bones = [.. Build()];

    static readonly Dictionary<string, int> places = Bones.Select((bone, i) => (bone.Name, i))
        .ToDictionary(pair => pair.Name, pair => pair.i);

    public static int Place(string name) => places[name];

    /// <summary>Where a joint is at rest.</summary>
    public static Vector3 At(string name) => Bones[places[name]].At;

    static List<Bone> Build()
    {
        var bones = new List<Bone>();
        Add("Hips", "", 0, 0.96f, 0);
        Add("Spine", "Hips", 0, 1.04f, 0);
        Add("Spine1", "Spine", 0, 1.13f, 0);
        Add("Spine2", "Spine1", 0, 1.25f, 0);
        Add("Neck", "Spine2", 0, LXBodyPlan.Neck, 0);
        Add("Head", "Neck", 0, 1.595f, 0.015f);
        Add("HeadTop_End", "Head", 0, 1.81f, 0.015f);
        foreach (var (side, s) in (ReadOnlySpan<(string, float)>)[("Left", -1), ("Right", 1)])
        {
            Add(side + "Shoulder", "Spine2", 0.035f * s, 1.435f, 0.01f);
            Add(side + "Arm", side + "Shoulder", Shoulders * s, LXBodyPlan.Shoulder, 0);
            Add(side + "ForeArm", side + "Arm", LXBodyPlan.ArmSide * s, LXBodyPlan.Elbow, 0);
            Add(side + "Hand", side + "ForeArm", LXBodyPlan.ArmSide * s, LXBodyPlan.Wrist, 0);
            // four joints a finger, the last one at its tip: how far below the wrist, how far forward
            Finger("Thumb", (0.024f, 0.022f, 0.010f), (0.062f, 0.041f, 0.024f), (0.095f, 0.049f, 0.032f), (0.121f, 0.052f, 0.036f));
            Finger("Index", (0.090f, 0.025f, 0), (0.133f, 0.0255f, 0.001f), (0.158f, 0.0245f, 0.002f), (0.180f, 0.0235f, 0.003f));
            Finger("Middle", (0.093f, 0.002f, 0), (0.140f, 0.002f, 0.002f), (0.168f, 0.002f, 0.002f), (0.191f, 0.002f, 0.003f));
            Finger("Ring", (0.089f, -0.020f, 0), (0.132f, -0.0205f, 0.002f), (0.159f, -0.0195f, 0.002f), (0.181f, -0.0185f, 0.003f));
            Finger("Pinky", (0.082f, -0.040f, 0), (0.115f, -0.041f, 0.002f), (0.135f, -0.0395f, 0.004f), (0.155f, -0.038f, 0.003f));
            Add(side + "UpLeg", "Hips", LXBodyPlan.HipSide * s, LXBodyPlan.Hip, 0);
            Add(side + "Leg", side + "UpLeg", LXBodyPlan.HipSide * s, LXBodyPlan.Knee, 0);
            Add(side + "Foot", side + "Leg", LXBodyPlan.HipSide * s, LXBodyPlan.Ankle, 0);
            Add(side + "ToeBase", side + "Foot", LXBodyPlan.HipSide * s, LXBodyPlan.Ankle + LXBodyPlan.ToesFromAnkle.Y,
                LXBodyPlan.ToesFromAnkle.Z);
            Add(side + "Toe_End", side + "ToeBase", LXBodyPlan.HipSide * s, 0.02f, 0.17f);

            void Finger(string name, params ReadOnlySpan<(float Below, float Forward, float Inward)> joints)
            {
                for (var i = 0; i < joints.Length; i++)
                    Add($"{side}Hand{name}{i + 1}", i == 0 ? side + "Hand" : $"{side}Hand{name}{i}",
                        (LXBodyPlan.ArmSide - joints[i].Inward) * s, LXBodyPlan.Wrist - joints[i].Below, joints[i].Forward);
            }
        }
        return bones;

        void Add(string name, string parent, float x, float y, float z) =>
            bones.Add(new Bone(name, bones.FindIndex(bone => bone.Name == parent), new Vector3(x, y, z)));
    }

    /// <summary>The joints as parts of a model, below a root at the soles.</summary>
    public static Model ToModel(string root, string prefix = "")
    {
        var model = new Model { Parts = [new Model.Part { Name = root, Parent = -1 }] };
        foreach (var bone in Bones)
            model.Parts.Add(new Model.Part { Name = prefix + bone.Name, Parent = bone.Parent + 1,
                Position = bone.At - (bone.Parent < 0 ? default : Bones[bone.Parent].At) });
        return model;
    }

    /// <summary>A pose: how each joint is turned against its parent, and where the hips are.</summary>
    public sealed class Pose
    {
        public readonly Quaternion[] Local = Enumerable.Repeat(Quaternion.Identity, Bones.Length).ToArray();
        public Vector3 Hips = Bones[0].At;

        readonly Quaternion[] turned = new Quaternion[Bones.Length];
        readonly Vector3[] placed = new Vector3[Bones.Length];

        public Quaternion this[string bone]
        {
            get => Local[places[bone]];
            set => Local[places[bone]] = value;
        }

        /// <summary>Works out where everything is. Parents stand before their children.</summary>
        public Pose Settle()
        {
            for (var i = 0; i < Bones.Length; i++)
            {
                var parent = Bones[i].Parent;
                turned[i] = parent < 0 ? Local[i] : Quaternion.Normalize(turned[parent] * Local[i]);
                placed[i] = parent < 0 ? Hips : placed[parent] + turned[parent] * (Bones[i].At - Bones[parent].At);
            }
            return this;
        }

        public Vector3 At(string bone) => placed[places[bone]];
        public Quaternion Turn(string bone) => turned[places[bone]];

        /// <summary>Turns a joint in the world. Its parents must be settled.</summary>
        public void TurnTo(string bone, Quaternion world)
        {
            var i = places[bone];
            Local[i] = Quaternion.Normalize(turned[Bones[i].Parent].Inverted * world);
            Settle();
        }

        public Matrix4x4 Matrix(int bone) => Matrix4x4.CreateFromQuaternion(turned[bone]) * Matrix4x4.CreateTranslation(placed[bone]);
    }
}

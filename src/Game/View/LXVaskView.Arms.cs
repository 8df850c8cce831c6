namespace Lorvex;

/// <summary>The arms: their model, and how they reach from the shoulders to wherever the hands are on the weapon.</summary>
public static partial class LXVaskView
{
    const string Folder = "Lorvex/Vask/";

    /// <summary>The eyes, as the standing skeleton has them.</summary>
    static readonly Vector3 eyes = new(0, 1.70f, 0.096f);

    /// <summary>Shoulders come along once an arm is stretched so far.</summary>
    const float Stretched = 0.965f;

    sealed partial class Memory
    {
        /// <summary>The camera's place; below it the arms, and the weapon as it is carried.</summary>
        public Node? Root, Arms, Carry, Weapon;

        /// <summary>Left and right: upper arm, forearm, hand.</summary>
        public readonly Node[][] Limbs = new Node[2][];

        public readonly Vector3[] Shoulders = new Vector3[2];
        public SkinnedRenderer[] Clothes = [];

        /// <summary>What he chose to wear arrives a moment after he does.</summary>
        public string DressedIn = "";
    }

    static readonly Dictionary<string, Material> cloths = [];
    static bool missing;

    /// <summary>On any thread, before the first life: later that would be felt.</summary>
    public static void Read() => Resources.Get<Model>(Folder + "arms");

    /// <summary>The arms are there; they are made for the first weapon of each scene.</summary>
    public static bool Ready()
    {
        var now = Now;
        if (now.Root) return true;
        if (missing) return false;
        if (Resources.Get<Model>(Folder + "arms") is not { } model)
        {
            missing = true;
            Log.Info("[LX] bras FPS : absents");
            return false;
        }
        HoldArgs(Environment.GetCommandLineArgs());
        now.Root = new Node("LX FP Rig");
        now.Root.Add<Runner>();
        now.Arms = model.Spawn(now.Root);
        now.Arms.SetLocalPose(-eyes, Quaternion.Identity);
        now.Carry = new Node("Carry", now.Root);
        now.Weapon = null;
        now.Clothes = [.. now.Arms.GetAllBelow<SkinnedRenderer>()];
        foreach (var piece in now.Clothes)
        {
            piece.Held = true;
            piece.Shadows = ShadowMode.Off;
        }
        for (var side = 0; side < 2; side++)
        {
            var name = side == 0 ? "Left" : "Right";
            now.Limbs[side] = [now.Arms.Find(name + "Arm")!, now.Arms.Find(name + "ForeArm")!, now.Arms.Find(name + "Hand")!];
            now.Shoulders[side] = now.Limbs[side][0].LocalPosition;
        }
        return true;
    }

    /// <summary>Gloves of his side, and sleeves from the same cloth as his jacket.</summary>
    static void Dress(LXBrain me)
    {
        var now = Now;
        now.DressedIn = LXMods.LookCode(me, me.Team);
        var (cloth, ending, turnedUp) = LXSkin.JacketOf(me);
        foreach (var piece in now.Clothes)
        {
            piece.Enabled = piece.Name switch { "sleeve" => !turnedUp, "rolled" or "skin" => turnedUp, _ => true };
            piece.Material = piece.Name switch
            {
                "glove" => Cut("glove", $"glove{Math.Clamp(me.Team, 0, 1)}"), "skin" => Cut("skin", "skin"),
                _ => Cut("sleeve", $"sleeve_{cloth}{ending}"),
            };
        }
    }

    static Material Cut(string piece, string picture)
    {
        if (cloths.TryGetValue(picture, out var made)) return made;
        var material = new Material("Standard") { Texture = Resources.Get<Texture>(Folder + picture) };
        if (piece != "skin") material.Set("_BumpMap", Resources.Get<Texture>(Folder + piece + "_normal"));
        material.Set("_Glossiness", piece == "glove" ? 0.22f : 0.12f);
        return cloths[picture] = (Material)material.Keep();
    }

    /// <summary>Both wrists go to where the weapon has them.</summary>
    static void PoseArms()
    {
        var now = Now;
        if (now.Brain && LXMods.LookCode(now.Brain, now.Brain!.Team) != now.DressedIn) Dress(now.Brain);
        for (var side = 0; side < 2; side++)
        {
            var upper = now.Limbs[side][0];
            var lower = now.Limbs[side][1];
            var hand = now.Limbs[side][2];
            var wrist = now.Wrists[side]!;
            var outward = side == 0 ? -1 : 1;
            upper.SetLocalPose(now.Shoulders[side], Quaternion.Identity);
            lower.LocalRotation = Quaternion.Identity;

            // the shoulder comes along
            var (from, to) = (upper.Position, wrist.Position);
            var reach = (LXBodyPlan.Shoulder - LXBodyPlan.Wrist) * Stretched;
            var way = to - from;
            if (way.Length() > reach) upper.Position = from + way.Normalised * (way.Length() - reach);

            hand.Rotation = wrist.Rotation;
            // with the eye at the sights the hand is close: an elbow that stood out would be in the picture
            var elbow = Vector3.Lerp(new(0.8f * outward, -0.55f, -0.25f), new(0.2f * outward, -1, -0.2f), Smooth.Step(1 - now.Hip));
            Limb.Reach(upper, lower, hand, to, now.Root!.DirectionToWorld(elbow), 0.04f);

            // what the hand is turned about the arm, all of the arm turns along, or the sleeve would be wrung
            var above = upper.Rotation;
            var below = lower.Rotation;
            var turn = wrist.Rotation;
            var twist = (below.Inverted * turn).Split(Vector3.UnitY).Twist;
            var wrung = MathF.IEEERemainder(2 * MathF.Atan2(twist.Y, twist.W) * Angles.ToDegrees, 360);
            upper.Rotation = above * Rotations.Around(lower.LocalPosition, -0.2f * wrung);
            lower.Rotation = below * Rotations.Around(Vector3.UnitY, 0.65f * wrung);
            hand.Rotation = turn;
        }
    }
}

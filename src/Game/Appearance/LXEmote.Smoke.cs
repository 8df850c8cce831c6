namespace Lorvex;

/// <summary>A cigarette: between two fingers, at the mouth, and what he breathes out when he takes it from there.</summary>
public sealed partial class LXEmote
{
    /// <summary>Seen from the joint of the head: where the lips are.</summary>
    static readonly Vector3 lips = new(0, 0.042f, 0.108f);

    // Metres: as long as one is, how thick, how far its end reaches behind the fingers, and how near the lips he draws on it.
    const float CigaretteLong = 0.07f;
    const float Thick = 0.008f;
    const float Behind = 0.018f;
    const float Near = 0.12f;

    static readonly LXSkin.Fingers scissors = new(16, 13, 55, 62, LXSkin.Thumb.Rests) { Spread = 3 };

    static void HoldCigarette(LXSkin skin, Quaternion facing, float since)
    {
        LXAnimPose.Apply(skin, LXAnimPose.Smoking, since);
        skin.Bend(1, scissors);
        // the hand that comes near the mouth finds it, however he holds his head
        var (at, _) = BetweenFingers(skin);
        var away = skin.Bone("Head")!.PointToWorld(lips) + facing * new Vector3(0, 0, Behind) - at;
        var near = Smooth.Step(1.6f - away.Length() / 0.11f);
        if (near <= 0) return;
        skin.MoveHand(1, near * away, facing * new Vector3(1, -1.5f, 0));
    }

    /// <summary>Where it is held, and the way to its glowing end: out of the back of the hand.</summary>
    static (Vector3 At, Vector3 Way) BetweenFingers(LXSkin skin)
    {
        var index = skin.Bone("RightHandIndex2")!;
        var middle = skin.Bone("RightHandMiddle2")!;
        return ((index.Position + middle.Position) / 2, skin.Bone("RightHand")!.Right);
    }

    static void Smoke(LXSkin skin, Act act, Quaternion facing)
    {
        if (!act.Props) act.Props = Cigarette();
        var (at, way) = BetweenFingers(skin);
        act.Props!.SetPose(at - way * Behind, Rotations.Look(way));

        var mouth = skin.Bone("Head")!.PointToWorld(lips);
        var near = Vector3.Distance(at, mouth) < Near;
        if (act.AtMouth && !near) Puff(mouth + 0.05f * facing.Forward, facing.Forward);
        act.AtMouth = near;
    }

    // ---- what it is made of ----

    static Material? paper, ember;

    static Node Cigarette()
    {
        if (!paper) paper = Painted(new(0.95f, 0.94f, 0.9f), 0.2f);
        if (!ember)
        {
            ember = Painted(new(1, 0.35f, 0.05f), 0.1f);
            ember.Set("_EmissionColor", new Color(2, 0.7f, 0.1f));
        }
        var whole = new Node("LX cigarette");
        Piece(whole, Shapes.Cylinder, paper!, new(0, 0, CigaretteLong / 2), new(Thick, CigaretteLong / 2, Thick));
        Piece(whole, Shapes.Cylinder, ember!, new(0, 0, CigaretteLong + 0.002f), new(Thick * 1.03f, 0.003f, Thick * 1.03f));
        return whole;
    }

    static Material Painted(Color color, float gloss)
    {
        var material = (Material)new Material("Standard") { Color = color }.Keep();
        material.Set("_Glossiness", gloss);
        return material;
    }

    /// <summary>Lying along z.</summary>
    static void Piece(Node under, Mesh mesh, Material material, Vector3 at, Vector3 large)
    {
        var piece = new Node(mesh.Name, under) { LocalPosition = at, LocalScale = large, LocalRotation = Rotations.Euler(90, 0, 0) };
        piece.Add(new MeshRenderer { Mesh = mesh, Material = material, Shadows = ShadowMode.Off });
    }

    // ---- smoke ----

    /// <summary>Of which he breathes out so many at once.</summary>
    const int Clouds = 6;

    static readonly Color smokeColor = new(0.85f, 0.85f, 0.85f, 0.35f);

    sealed partial class Memory
    {
        /// <summary>Kept for everybody who smokes.</summary>
        public Particles? Smoke;
    }

    static void Puff(Vector3 at, Vector3 way)
    {
        var smoke = Now.Smoke ??= Emitter();
        smoke.Node.SetPose(at, Rotations.Look(way));
        smoke.Emit(Clouds);
    }

    static Particles Emitter()
    {
        var smoke = LXVfx.Smoke(new Node("LX cigarette smoke"), default, smokeColor, smokeColor);
        smoke.StartsItself = false;
        smoke.Loops = false;
        smoke.Rate = 0;
        smoke.Shape = EmitShape.Cone;
        smoke.Angle = 25;
        smoke.ShapeSize = new(0.003f);
        smoke.Size = (0.07f, 0.07f);
        smoke.Speed = (0.25f, 0.25f);
        smoke.Life = (2.2f, 2.2f);
        smoke.Gravity = -0.03f;
        smoke.SizeOverLife = new((0, 1), (1, 5));
        return smoke;
    }
}

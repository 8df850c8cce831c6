namespace Lorvex;

/// <summary>A cigarette: between two fingers, at the mouth, and what rises from both.</summary>
public sealed partial class LXEmote
{
    /// <summary>Seen from the joint of the head: where the lips are.</summary>
    static readonly Vector3 lips = new(0, 0.042f, 0.108f);

    // Metres: as long as one is, how thick, how far its end reaches behind the fingers, and how near the lips it counts.
    const float CigaretteLong = 0.07f;
    const float Thick = 0.0078f;
    const float Behind = 0.018f;
    const float Near = 0.045f;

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
        var near = Vector3.Distance(at - way * Behind, mouth) < Near;
        if (act.AtMouth && !near) act.Exhaled = Time.Now;
        act.AtMouth = near;
        Rise(act, at + way * (CigaretteLong - Behind), mouth, facing.Forward);
    }

    // ---- what it is made of ----

    static Material? paper, ember;

    static Node Cigarette()
    {
        if (!paper) paper = Painted(new(0.93f, 0.92f, 0.88f), 0.2f);
        if (!ember)
        {
            ember = Painted(new(0.9f, 0.3f, 0.06f), 0.1f);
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
        var shown = piece.Add<MeshRenderer>();
        shown.Mesh = mesh;
        shown.Material = material;
        shown.Shadows = ShadowMode.Off;
    }

    // ---- smoke ----

    // A thin thread from what glows, and a cloud from his mouth: seconds between two puffs, and how long he breathes out.
    const float ThreadEvery = 0.07f;
    const float BreathEvery = 0.03f;
    const float BreathLong = 1.5f;

    sealed partial class Memory
    {
        public Particles? Thread, Breath;
    }

    static void Rise(Act act, Vector3 tip, Vector3 mouth, Vector3 ahead)
    {
        var now = Now;
        if (!now.Thread)
        {
            now.Thread = Emitter(0.012f, 0.06f, 0.2f, 2.4f);
            now.Breath = Emitter(0.035f, 0.55f, 0.15f, 1.9f);
        }
        if (Time.Now >= act.NextThread)
        {
            act.NextThread = Time.Now + ThreadEvery;
            now.Thread!.Node.SetPose(tip, Rotations.Look(Vector3.UnitY, Vector3.UnitZ));
            now.Thread.Emit(1);
        }
        if (Time.Now - act.Exhaled > BreathLong || Time.Now < act.NextBreath) return;
        act.NextBreath = Time.Now + BreathEvery;
        now.Breath!.Node.SetPose(mouth + 0.02f * ahead, Rotations.Look(ahead - 0.25f * Vector3.UnitY));
        now.Breath.Emit(1);
    }

    /// <summary>Kept for everybody who smokes.</summary>
    static Particles Emitter(float size, float speed, float alpha, float life)
    {
        var place = new Node("LX cigarette smoke");
        var smoke = LXVfx.Smoke(place, default, new Color(0.86f, 0.87f, 0.9f, alpha), new Color(0.78f, 0.79f, 0.82f, alpha * 0.7f));
        smoke.StartsItself = false;
        smoke.Loops = false;
        smoke.Rate = 0;
        smoke.Most = 400;
        smoke.Shape = EmitShape.Cone;
        smoke.Angle = 7;
        smoke.ShapeSize = new(0.003f);
        smoke.Size = (size * 0.8f, size * 1.3f);
        smoke.Speed = (speed * 0.7f, speed * 1.2f);
        smoke.Life = (life * 0.7f, life * 1.2f);
        smoke.Drag = 1.6f;
        smoke.Gravity = -0.016f;
        smoke.Noise = 0.09f;
        smoke.NoiseDensity = 3;
        smoke.SizeOverLife = new((0, 0.6f), (0.3f, 2.4f), (1, 6));
        return smoke;
    }
}

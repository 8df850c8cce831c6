namespace Lorvex;

/// <summary>
/// How a soldier dies: a short shock in which trunk and legs still hold, then he gives way at knees, hips and back, each
/// man a little differently; then nothing holds him any more. It leaves him asleep where he came to rest.
/// </summary>
public sealed class LXRagdoll : Component
{
    static readonly PhysicsMaterial flesh = new()
    {
        StaticFriction = 0.9f, Friction = 0.75f, FrictionCombine = Combine.Greatest, BounceCombine = Combine.Least,
    };

    LXSkeleton body = null!;
    float age, shock, collapse, lean, aside, still, grown;
    bool limp, asleep;
    Thud thud;

    /// <summary>How far on his side he stays: 1 is all the way.</summary>
    float steepest;

    /// <summary>Degrees to which his legs fall apart.</summary>
    readonly float[] apart = [Rand.Range(2, 24f), Rand.Range(2, 24f)];

    /// <summary>The leg that gives first: on two equal ones he would go into a squat.</summary>
    int weaker;
    readonly List<(SolidCollider Collider, Vector3 Size)> shapes = [];

    /// <summary>A dead skeleton without one gets its own.</summary>
    public static void Take(LXSkeleton skeleton)
    {
        if (skeleton && skeleton.Dead && !skeleton.Get<LXRagdoll>()) skeleton.Node.Add<LXRagdoll>();
    }

    protected override void Wake()
    {
        body = Get<LXSkeleton>()!;
        shock = Rand.Range(0.1f, 0.3f);
        collapse = Rand.Range(0.45f, 0.95f);
        lean = Rand.Range(10, 30f);
        aside = Rand.Range(-22, 22f);
        weaker = Rand.Range(0, 2);
        steepest = Rand.Range(0.3f, 0.85f);
        // a forearm would stand on the edge of his chest, or lie below his hips like a log: it is the hand that comes to rest on him
        foreach (var forearm in body.Forearms)
            foreach (var trunk in (ReadOnlySpan<LXBone>)[body.Chest, body.Pelvis, .. body.Thighs])
                Physics.Ignore(forearm.Shape, trunk.Shape);
        Proportions();
        foreach (var part in body.Parts)
        {
            part.Rigid.Velocity = part.Rigid.Velocity.Clamped(3.5f);
            part.Rigid.Spin = part.Rigid.Spin.Clamped(6);
        }
        // nobody dies in balance: who stands sinks down or topples over, who runs or is thrown goes on
        var stands = 1 - Math.Clamp(body.CenterVelocity.Length(), 0, 1);
        var reels = Rotations.Euler(0, Rand.Range(0, 360f), 0).Forward * (Rand.Range(0, 1.6f) * stands);
        foreach (var part in body.Parts)
            if (!part.IsLeg)
                part.Rigid.AddForce(reels, Push.Velocity);
    }

    /// <summary>The share of a man's weight in each part.</summary>
    public static float Share(LXBodyPart region) => region switch
    {
        LXBodyPart.Head => 0.081f,
        LXBodyPart.Chest => 0.32f,
        LXBodyPart.Pelvis => 0.17f,
        LXBodyPart.UpperArm => 0.028f,
        LXBodyPart.Forearm => 0.016f,
        LXBodyPart.Hand => 0.006f,
        LXBodyPart.Thigh => 0.1f,
        LXBodyPart.Shin => 0.0465f,
        LXBodyPart.Foot => 0.0145f,
        _ => 0.02f,
    };

    void Proportions()
    {
        var total = body.Parts.Where(part => !part.Lost).Sum(part => part.Weight);
        if (total <= 1) return;
        foreach (var part in body.Parts)
        {
            if (part.Lost) continue;
            part.Rigid.Drag = 0.12f;
            part.Rigid.SpinDrag = 1.6f;
            part.Rigid.FastestSpin = 14;
            part.Rigid.SleepThreshold = 0.12f;
            part.Rigid.Mass = MathF.Max(total * Share(part.Region), 0.4f);
            if (part.Region != LXBodyPart.Foot) part.Shape.Material = flesh;
            shapes.Add((part.Shape, part.Shape is BoxCollider box ? box.Size : new Vector3(((CapsuleCollider)part.Shape).Radius)));
        }
    }

    /// <summary>How much a joint still holds, so many seconds after death.</summary>
    public static float Tone(LXBodyPart region, float age, float shock, float collapse)
    {
        var trunk = region is LXBodyPart.Head or LXBodyPart.Chest or LXBodyPart.Pelvis;
        if (age >= shock) return trunk ? MathF.Max(0.08f * (1 - (age - shock) / collapse), 0) : 0;
        var left = 1 - age / shock;
        return region switch
        {
            LXBodyPart.UpperArm or LXBodyPart.Forearm or LXBodyPart.Hand => 0.05f * left,
            LXBodyPart.Thigh or LXBodyPart.Shin => 0.22f * left,
            _ => 0.08f + 0.3f * left,
        };
    }

    /// <summary>Clothes and gear lie under him too: thin limbs would sink into the ground.</summary>
    void Grow(float share)
    {
        grown = share;
        foreach (var (collider, size) in shapes)
            if (collider is BoxCollider box) box.Size = size * new Vector3(1 + 0.12f * share, 1, 1 + 0.26f * share);
            else if (collider is CapsuleCollider capsule) capsule.Radius = size.X * (1 + 0.15f * share);
    }

    protected override void Step()
    {
        if (!body.Dead)
        {
            Revive();
            return;
        }
        age += Time.Delta;
        if (grown < 1) Grow(MathF.Min(age / 0.4f, 1));
        if (!limp) limp = !Collapse() && age > shock + collapse;
        if (age > shock && age < 3) body.TipOver(weaker);
        if (age > shock + collapse && age < 4) RollOver();
        if (asleep) return;
        thud.See(body.Chest.Node.Position, -body.Chest.Rigid.Velocity.Y);
        Settle();
    }

    /// <summary>True while any joint still holds.</summary>
    bool Collapse()
    {
        var held = false;
        foreach (var part in body.Parts)
        {
            if (!part.Joint || part.Lost) continue;
            var mass = part.Rigid.Mass;
            var tone = Tone(part.Region, age, shock, collapse);
            if (part == body.Thighs[weaker] || part == body.Shins[weaker]) tone *= 0.3f;
            var damping = mass * (part.Region is LXBodyPart.Head or LXBodyPart.Chest ? 0.5f : 0.32f);
            if (tone <= 0.001f)
            {
                // a straight elbow or knee would prop him up like a post, and one that stays bent would stand like a tent
                var (slack, open, spring) = part.Region switch
                {
                    LXBodyPart.Forearm => (-30, 0, 15),
                    LXBodyPart.Shin => (22, 0, 40),
                    LXBodyPart.Thigh when Array.IndexOf(body.Thighs, part) is var side => (0, apart[side] * Pose.Side(side), 14),
                    _ => (0, 0f, 0),
                };
                LXMuscle.Apply(part, Rotations.Euler(slack, 0, open) * part.RestRelative, spring, damping, 1000, 1);
                continue;
            }
            held = true;
            var bend = part.Region switch
            {
                LXBodyPart.Shin => 45,
                LXBodyPart.Thigh => -30,
                LXBodyPart.Chest => lean,
                _ => 0,
            };
            var roll = part.Region == LXBodyPart.Chest ? aside : 0;
            // no faster than he sinks, or he would pull up his feet
            var pose = Rotations.Slerp(Quaternion.Identity, Rotations.Euler(bend, roll / 2, roll), MathF.Min(age / 0.25f, 1));
            LXMuscle.Apply(part, pose * part.RestRelative, tone * mass * 260, damping, mass * 400, 1);
        }
        return held;
    }

    /// <summary>Few stay lying on their side: what is on top slides off, mostly backward.</summary>
    void RollOver()
    {
        const float Pull = 6;
        const float Backward = -0.25f;
        foreach (var trunk in (ReadOnlySpan<LXBone>)[body.Chest, body.Pelvis])
        {
            var at = trunk.Node;
            if (MathF.Abs(at.Right.Y) < steepest) continue;
            var way = at.Forward.Flat.Normalised * (at.Forward.Y > Backward ? -1 : 1);
            trunk.Rigid.AddForceAt(way * (Pull * trunk.Rigid.Mass), at.Position + Vector3.UnitY * 0.2f);
        }
    }

    void Settle()
    {
        still = LXCorpses.Motion(body) < 0.04f ? still + Time.Delta : 0;
        if (age > 1.5f && still > 1.2f)
        {
            LXCorpses.Sleep(body);
            asleep = true;
        }
        if (age > 25) asleep = true;
    }

    /// <summary>Somebody brought him back to life.</summary>
    void Revive()
    {
        Grow(0);
        foreach (var part in body.Parts)
        {
            part.Rigid.SpinDrag = 0.08f;
            part.Rigid.Drag = 0.06f;
            part.Rigid.FastestSpin = 24;
        }
        Destroy();
    }
}

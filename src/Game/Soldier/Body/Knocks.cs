namespace Lorvex;

/// <summary>What runs into him, or he into it: it pushes him down, makes him stagger, or fells him.</summary>
public sealed class Knocks(LXSoldierBody man)
{
    /// <summary>By his clock: the next blow counts from then on.</summary>
    float bumpsFrom;

    /// <summary>Metres that a bump or a landing still pushes him down.</summary>
    internal float Dip { get; private set; }

    // Seconds in which one thing reaches several parts of him, and after which the next knock counts.
    const float OneBlow = 0.1f;
    const float Between = 0.5f;

    /// <summary>The change of his speed by the blow that he is taking, in metres a second, and until when it lasts.</summary>
    float knock, blowUntil;

    // Seconds between two falls that are heard, the slowest of them in metres a second, and the fullest.
    const float NextThud = 0.3f;
    const float SlowestThud = 2;
    const float FullThud = 5;

    /// <summary>Kilograms of a part that falls with all its weight.</summary>
    const float HeavyPart = 10;

    double nextThud;

    internal void Forget() => bumpsFrom = blowUntil = Dip = 0;

    /// <summary>He comes down on his feet at so many metres a second: his knees take up what is too fast for them.</summary>
    internal void Land(float speed)
    {
        const float Hard = 4.5f;
        const float Deeper = 0.012f;
        if (speed > Hard) Dip = MathF.Max(Dip, Math.Clamp(Deeper * speed, 0.02f, 0.09f));
    }

    internal void Recover(float dt) => Dip -= Dip * Smooth.Share(1 / 0.42f, dt);

    /// <summary>He comes down on something that doesn't give way.</summary>
    void Thud(in Contact contact)
    {
        var speed = contact.Velocity.Length();
        if (Time.Now < nextThud || speed <= SlowestThud || contact.Other.Body
            || contact.Own.Owner is not LXBone { Region: not LXBodyPart.Foot } part || contact.Points.Length == 0) return;
        nextThud = Time.Now + NextThud;
        LXAudio.BodyFall(contact.Points[0].Point, speed / FullThud * MathF.Sqrt(part.Rigid.Mass / HeavyPart));
    }

    /// <summary>Something ran into him. Clips hold him upright, so it matters only while physics has him.</summary>
    internal void Feel(in Contact contact)
    {
        if (!Engine.Headless) Thud(contact);
        if (man.Skeleton.Dead || man.Animated || man.Age < 1 || man.Phase is LXBodyPhase.Falling or LXBodyPhase.OnGround) return;
        if (man.Age >= blowUntil)
        {
            if (man.Age < bumpsFrom) return;
            knock = 0;
            blowUntil = man.Age + OneBlow;
        }
        var speed = contact.Velocity.Length();
        if (contact.Other.Owner is LXBone bone && (bone.Owner == man.Skeleton || (man.Played && (!bone.Owner.Dead || speed <= 6)))) return;

        var push = contact.Impulse.Length() / man.Skeleton.TotalMass;
        if (speed < 2.5f || push < 6 && (contact.Other.Body is not { Kinematic: false } thing || thing.Velocity.Length() < 2)) return;
        knock += push;
        if (knock < 0.2f) return;
        bumpsFrom = man.Age + Between;
        Dip = MathF.Max(Dip, Math.Clamp(0.04f * knock, 0.015f, 0.06f));

        switch (After(knock, man.Played, man.IsRecovering))
        {
            case Knocked.Down:
                man.FallReason = "knocked by " + contact.Other.Node.Name;
                man.Enter(LXBodyPhase.Falling);
                break;
            case Knocked.Aside:
                man.Stagger();
                break;
        }
    }

    internal enum Knocked { No, Aside, Down }

    /// <summary>What a knock does to him. A player stands more of them, and nobody much while he gets up.</summary>
    internal static Knocked After(float knock, bool played, bool recovering)
    {
        if (recovering) return knock > 0.5f ? Knocked.Down : Knocked.No;
        if (played && knock < 1.8f) return knock > 0.6f ? Knocked.Aside : Knocked.No;
        return knock > 1.25f ? Knocked.Down : Knocked.Aside;
    }
}

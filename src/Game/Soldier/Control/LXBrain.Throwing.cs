namespace Lorvex;

/// <summary>Grenades in his hand: the weapon goes away, the pin is pulled, and it flies where he looks when he lets go.</summary>
public sealed partial class LXBrain
{
    /// <summary>The share of a throw at which the pin is out.</summary>
    const float PinPulled = 0.24f;

    Node? heldGrenade;

    /// <summary>In his hand, until he lets go.</summary>
    internal Node? HeldGrenade => heldGrenade;

    Vector3 throwAt;
    bool throwingSmoke;

    /// <summary>Players throw their smoke first.</summary>
    public void ThrowGrenade(Vector3 aim, bool human)
    {
        var smoke = human && Smokes > 0;
        if ((Grenades < 1 && !smoke) || Body.Throw.On || Switching || Body.Phase != LXBodyPhase.Walking) return;
        throwAt = aim;
        if (!Body.Throw.Begin(aim, LetGo)) return;
        throwingSmoke = smoke;
        if (smoke) Smokes--;
        else Grenades--;
        var hand = Body.Skeleton.Hands[1].Node;
        LXAudio.Throw(hand.Position);
        if (Body.Armed) Body.Rifle!.Stow();
        heldGrenade = LXGrenade.InHand(hand, smoke);
    }

    /// <summary>On a guest's machine: the host's soldier throws, and this is in his hand.</summary>
    internal Node ShowThrow()
    {
        Body.Throw.Show();
        LXAudio.Throw(Body.Skeleton.Hands[1].Node.Position);
        return heldGrenade = LXGrenade.InHand(Body.Skeleton.Hands[1].Node, PlayerControlled && Smokes > 0);
    }

    void LetGo(Vector3 hand, Vector3 handVelocity)
    {
        var turn = heldGrenade ? heldGrenade!.Rotation : Quaternion.Identity;
        if (heldGrenade) heldGrenade!.Destroy();
        heldGrenade = null;
        // who falls or dies while he throws just drops it
        var velocity = handVelocity / 2;
        if (Body.Phase == LXBodyPhase.Walking && !Body.Skeleton.Dead)
        {
            var way = throwAt - Body.Skeleton.Head.Rigid.Position;
            var far = MathF.Max(way.Length(), 1);
            var ahead = way.Normalised;
            var right = Vector3.Cross(Vector3.UnitY, ahead);
            right = right.LengthSquared() < 0.01f ? Body.Skeleton.Chest.Node.Right : right.Normalised;
            velocity = (8.5f + 8.5f * MathF.Min(far / 32, 1)) * (Rotations.Around(right, -16) * ahead)
                + 0.6f * Body.Skeleton.PelvisVelocity;
        }
        LXGrenade.Throw(Body, throwingSmoke, hand, turn, velocity);
    }

    void GrenadeStep()
    {
        var pin = heldGrenade ? heldGrenade!.Find(static part => part.Name.Contains("Ring")) : null;
        if (pin != null) pin.Active = Body.Throw.Progress < PinPulled;
        if (Body.Throw.On) Body.Throw.Steer(throwAt);
    }
}

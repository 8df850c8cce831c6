namespace Lorvex;

/// <summary>A player's input becomes orders for his soldier's body, and deeds of his hands.</summary>
public sealed partial class LXBrain
{
    /// <summary>How far ahead the point lies that a player's soldier walks toward, in metres.</summary>
    const float Ahead = 2.5f;

    /// <summary>Seconds for which a leap that was refused is tried again: he may just be landing.</summary>
    const float JumpPatience = 0.35f;

    /// <summary>Shares of the walking speed.</summary>
    const float AimingPace = 0.6f, FiringPace = 0.75f;

    /// <summary>A short text for the player whose soldier this is.</summary>
    internal void Notice(string text)
    {
        if (PlayerControlled) LXBattle.Instance?.Notice?.Invoke(text);
    }

    double jumpWantedUntil;
    LXGun? surrendered;

    void PlayerStep(ref LXOrders orders)
    {
        if (ForceKneel)
        {
            (orders.Strafe, orders.Speed) = (true, 0);
            (orders.Crouch, orders.Carry) = (1, LXCarry.LowReady);
            return;
        }
        var way = Input.Move.Flat;
        var moving = way.LengthSquared() > 0.01f;
        var shooting = Input.Fire || Input.Aim;

        (orders.Face, orders.FaceTo) = (true, Input.AimPoint);
        orders.Crouch = Input.Crouch ? 0.9f : 0;
        if (moving) (orders.Move, orders.MoveTo) = (true, Here + way.Normalised * Ahead);
        if (Input.Surrender)
        {
            (orders.HandsUp, orders.Crouch) = (true, 0);
            (orders.Carry, orders.Speed) = (LXCarry.LowReady, Body.WalkSpeed * AimingPace);
            if (Body.Rifle is { Held: true, Stowed: false } weapon)
            {
                weapon.Stow();
                surrendered = weapon;
            }
            return;
        }
        if (surrendered is { Stowed: true } && surrendered && surrendered == Body.Rifle) surrendered.Unstow();
        surrendered = null;

        orders.Carry = shooting && (Input.Aim || !Input.FirstPerson) ? LXCarry.Aim : Input.Run ? LXCarry.Sprint : Input.FirstPerson ? LXCarry.Hip : LXCarry.HighReady;
        // who shoots doesn't run
        if (shooting) (orders.Strafe, orders.Speed) = (true, Body.WalkSpeed * (Input.Aim ? AimingPace : FiringPace));
        else (orders.Strafe, orders.Speed) = (!Input.Run && (Input.FirstPerson || Body.Armed), Input.Run ? Body.RunSpeed : Body.WalkSpeed);
        (orders.Hunch, orders.Lean) = Input.Run ? (0.25f, 0f) : (0f, Math.Clamp(Input.Lean, -1, 1));
        if (moving && !orders.Strafe) orders.Face = false;

        Jump(moving ? way : Body.Body.Chest.Node.Forward.Flat);
    }

    void Jump(Vector3 way)
    {
        if (Input.Jump) jumpWantedUntil = Time.Now + JumpPatience;
        if (Time.Now < jumpWantedUntil && Body.TryMove(way, true)) jumpWantedUntil = 0;
    }
}

namespace Lorvex;

/// <summary>
/// What a player can want of his soldier, as it travels to the host. <see cref="LXActions"/> says by which key; whoever obeys asks
/// <see cref="LXInput.Wants"/>. The last bit is free, for a key that is held; one that is only pressed needs none
/// (<see cref="LXKeys.Action.Timed"/>).
/// </summary>
[Flags]
public enum LXWish : ushort
{
    Run = 1, Crouch = 2, Aim = 4, Fire = 8, Reload = 16, PickUp = 32, Drag = 64, FirstPerson = 128, Throw = 256, Jump = 512,
    Brake = 1024, SemiAuto = 2048, LeanLeft = 4096, LeanRight = 8192, Surrender = 16384,

    /// <summary>Asked for with a press and done once; the others last as long as a key is held. A datagram counts just these.</summary>
    Once = Reload | PickUp | Drag | Throw | Jump,
}

/// <summary>
/// What one player does with his soldier. Who plays on this machine fills it in each frame, everybody else's comes over
/// the link. All zero means: hands off.
/// </summary>
public record struct LXInput
{
    /// <summary>Where he wants to go, in the world, up to length 1.</summary>
    public Vector3 Move;

    /// <summary>The point in the world that he looks and aims at.</summary>
    public Vector3 AimPoint;

    public LXWish Wishes;

    public readonly bool Wants(LXWish wish) => (Wishes & wish) != 0;

    void Set(LXWish wish, bool on) => Wishes = on ? Wishes | wish : Wishes & ~wish;

    public bool Run { readonly get => Wants(LXWish.Run); set => Set(LXWish.Run, value); }
    public bool Crouch { readonly get => Wants(LXWish.Crouch); set => Set(LXWish.Crouch, value); }
    public bool Aim { readonly get => Wants(LXWish.Aim); set => Set(LXWish.Aim, value); }
    public bool Fire { readonly get => Wants(LXWish.Fire); set => Set(LXWish.Fire, value); }
    public bool FirstPerson { readonly get => Wants(LXWish.FirstPerson); set => Set(LXWish.FirstPerson, value); }
    public bool Brake { readonly get => Wants(LXWish.Brake); set => Set(LXWish.Brake, value); }
    public bool Surrender { readonly get => Wants(LXWish.Surrender); set => Set(LXWish.Surrender, value); }
    public bool Reload { readonly get => Wants(LXWish.Reload); set => Set(LXWish.Reload, value); }
    public bool PickUp { readonly get => Wants(LXWish.PickUp); set => Set(LXWish.PickUp, value); }
    public bool Throw { readonly get => Wants(LXWish.Throw); set => Set(LXWish.Throw, value); }
    public bool Jump { readonly get => Wants(LXWish.Jump); set => Set(LXWish.Jump, value); }

    /// <summary>-1 left, 1 right.</summary>
    public float Lean
    {
        readonly get => Wants(LXWish.LeanRight) ? 1 : Wants(LXWish.LeanLeft) ? -1 : 0;
        set
        {
            Set(LXWish.LeanLeft, value < -0.5f);
            Set(LXWish.LeanRight, value > 0.5f);
        }
    }

    /// <summary>1 primary, 2 sidearm, 3 launcher; 0 keeps what he has.</summary>
    public int Weapon;

    public int SeatTo;

    /// <summary>At the wheel, -1..1.</summary>
    public float Throttle, Steer;

    /// <summary>He looks where he looked, and does nothing. What he drives stops.</summary>
    public readonly LXInput AtRest() => new()
    {
        AimPoint = AimPoint, Wishes = Wishes & (LXWish.Crouch | LXWish.Surrender) | LXWish.Brake,
    };

    /// <summary>What was asked for once is done once.</summary>
    public void Taken()
    {
        Wishes = Wishes & ~LXWish.Once;
        Weapon = 0;
    }
}

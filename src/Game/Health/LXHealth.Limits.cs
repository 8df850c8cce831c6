namespace Lorvex;

/// <summary>What the wounded, the busy and the crippled can't do, and whom the player would help.</summary>
public sealed partial class LXHealth
{
    /// <summary>Metres in which the bandage key finds somebody.</summary>
    const float HelpReach = 2.8f;

    /// <summary>Share of his pace that is left to who drags somebody or has lost part of a leg.</summary>
    const float BurdenedPace = 0.45f;

    /// <summary>The player of this machine has his hands full, or lies.</summary>
    public static bool Busy => MenuOpen || Mine is { Down: true } or { Treating: true };

    /// <summary>He lies, or has his hands on a wound: he neither drives nor serves a gun.</summary>
    public static bool HandsFull(LXBrain? soldier) => IsDown(soldier) || IsTreating(soldier);

    /// <summary>The living ally within reach who lies or bleeds; who lies comes first.</summary>
    public static LXBrain? NearAlly()
    {
        if (Me is not { Alive: true } me) return null;
        var found = default(LXBrain);
        var least = float.MaxValue;
        foreach (var other in LXBrain.All)
        {
            if (other == me || !other || other.Team != me.Team || !other.Alive || !Near(me, other, HelpReach)) continue;
            var down = IsDown(other);
            if (!down && BleedMaskOf(other) == 0) continue;
            var distance = Vector3.Distance(me.Here, other.Here) + (down ? 0 : 2 * HelpReach);
            if (distance < least)
            {
                found = other;
                least = distance;
            }
        }
        return found;
    }

    /// <summary>
    /// An ally beside the player who lies on the ground. Who hangs in a vehicle's seat can't be dragged: there the key is for getting in.
    /// </summary>
    static LXBrain? Fallen() => !LXNet.MeSeated && NearAlly() is { } ally && IsDown(ally) && !LXCar.CarOf(ally) ? ally : null;

    static ushort IdOf(LXBrain? ally) => LXCopies.Soldiers.Numbers.Of(ally);

    /// <summary>The bandage key: for the ally who needs it more, else for himself; a second time it stops the treatment.</summary>
    public static void BandagePressed()
    {
        if (MenuOpen)
        {
            menu.Close();
            return;
        }
        if (Mine.Treating)
        {
            Send(Wish.Cancel);
            return;
        }
        OpenMenu(Needier());
    }

    /// <summary>The ally near him who needs the player's bandages more than he does himself.</summary>
    static LXBrain? Needier() => NearAlly() is { } ally && (IsDown(ally) || !Mine.Wounded) ? ally : null;

    /// <summary>Whom the bandage key would treat: 1 the player himself, 2 an ally, 0 nobody. Its button on the glass flashes.</summary>
    public static int MedicFlash => Me is not { Alive: true } || Mine is { Down: true } or { Treating: true } ? 0
        : Needier() ? 2 : Mine.Wounded ? 1 : 0;

    /// <summary>
    /// The key for wounds. In a vehicle numbers are seats, and its second key is left for it, unless the player has put something else
    /// there.
    /// </summary>
    public static Key KeyForCare => LXNet.MeSeated && LXKeys.Shown(LXActions.Bandage) is >= Key.Digit1 and <= Key.Digit9
        && !LXKeys.Taken(LXActions.Bandage.Also) ? LXActions.Bandage.Also : LXKeys.Shown(LXActions.Bandage);

    /// <summary>As a player reads it.</summary>
    public static string CareKey =>
        LXTouchControls.PadRecent ? LXPcHud.Key(LXActions.Bandage) : LXKeys.Label(KeyForCare).ToUpperInvariant();

    /// <summary>The key for use takes hold of an ally who lies beside the player, or lets go of him: before anything else.</summary>
    internal static bool UseIsForAlly => Me is { Alive: true } me && !Busy && (Drags(me) || Fallen());

    /// <summary>Whether there was one.</summary>
    public static bool DragPressed()
    {
        if (!UseIsForAlly) return false;
        Send(Wish.Drag, IdOf(Fallen()));
        return true;
    }

    /// <summary>The player of this machine, or on the host anybody.</summary>
    static bool Drags(LXBrain soldier) => LXNet.IsClient ? Now.MyDragging : Dragging(soldier);

    /// <summary>Takes out of a player's input what his soldier can't do now.</summary>
    public static void FilterInput(LXBrain? soldier, ref LXInput input)
    {
        if (!soldier || (LXNet.IsClient && soldier != Me)) return;
        var now = Now;
        var state = LXNet.IsClient ? now.Local : Peek(soldier);
        if ((soldier == Me && MenuOpen) || state is { Down: true } or { Treating: true })
        {
            input.Run = input.Throw = input.Jump = false;
            input.Aim = input.Fire = input.Reload = input.PickUp = false;
            soldier.TriggerPulled = -10;
            input.Move = Vector3.Zero;
            // one kneels to reach a leg, or somebody else
            if (state is { Treating: true }) input.Crouch = IsLeg(state.TreatZone) || (state.TreatTarget && state.TreatTarget != soldier);
        }
        // in a helicopter to crouch means down
        if (soldier.Body && soldier.Body.Skeleton && !LXCar.CarOf(soldier)) LimbRules(soldier.Body.Skeleton, ref input);
        if (!Drags(soldier)) return;
        input.Run = input.Aim = input.Fire = false;
        soldier.TriggerPulled = -10;
        // a guest's input goes through here twice
        input.Move = input.Move.Clamped(BurdenedPace);
    }

    static void LimbRules(LXSkeleton body, ref LXInput input)
    {
        foreach (var part in body.Parts)
        {
            if (!part.Lost) continue;
            if (part.Region is LXBodyPart.UpperArm or LXBodyPart.Forearm or LXBodyPart.Hand) input.Aim = false;
            if (!part.IsLeg) continue;
            input.Jump = false;
            input.Run = false;
            input.Crouch = true;
            input.Move = input.Move.Clamped(BurdenedPace);
        }
    }
}

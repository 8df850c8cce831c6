namespace Lorvex;

/// <summary>What a bot is about. Each physics step he chooses a mode, first reason first, and does what it says.</summary>
public sealed partial class LXBrain
{
    public enum Mode { Patrol, Alert, Retrieve, Down, Dead, Fight, Advance, Rescue, Treat, Captive, Defend, Pilot }

    public enum AlertStep { ToCover, InCover, Hold, Search }

    public Mode Current { get; private set; }

    /// <summary>What he does within a fight.</summary>
    public AlertStep Stage { get; private set; } = AlertStep.Hold;

    // seconds in the current mode, and in the current part of a fight
    float modeTime, stageTime;

    /// <summary>A hand so near above a weapon takes it, in metres.</summary>
    const float PickupReach = 0.5f;

    double nextPickup, giveUpRifleUntil;

    // ---- for the log ----

    bool lastMove;
    Vector3 lastMoveTo;
    float lastSpeed;

    partial void BotStep(ref LXOrders orders)
    {
        // bots know how to be these
        if (Duty is not (Role.Rifleman or Role.Medic or Role.Operator)) Duty = Role.Rifleman;
        modeTime += Time.Delta;
        stageTime += Time.Delta;
        MilsimTick();
        var mode = Choose();
        if (mode != Current) Enter(mode);
        switch (Current)
        {
            case Mode.Down: DragHimself(ref orders); break;
            case Mode.Alert: BeAlert(ref orders); break;
            case Mode.Retrieve: Retrieve(ref orders); break;
            case Mode.Fight: Fight(ref orders); break;
            case Mode.Advance: Advance(ref orders); break;
            case Mode.Rescue or Mode.Treat: RescueStep(ref orders); break;
            case Mode.Captive: Captured(ref orders); break;
            case Mode.Defend: Hold(ref orders); break;
            case Mode.Pilot: Pilot(ref orders); break;
            case Mode.Patrol: TopUp(); break;
        }
        if (!AtCover && Current is Mode.Fight or Mode.Advance or Mode.Defend or Mode.Alert) ClearLine(ref orders);
        if (orders.Move) Avoid(ref orders);
        // who stands still on purpose isn't stuck when he starts again
        else stuckSince = -1;
        (lastMove, lastMoveTo, lastSpeed) = (orders.Move, orders.MoveTo, orders.Speed);
    }

    /// <summary>The first reason that holds.</summary>
    internal Mode Choose()
    {
        if (Fallen) return Mode.Down;
        if (gaveUp) return Mode.Captive;
        if (RescueWanted(out var rescue)) return rescue;
        if (CanRetrieve) return Mode.Retrieve;
        if (launchAt > 0 || (LXDrones.InService && ReadyToLaunch)) return Mode.Pilot;
        if (EnemyKnown && Body.Armed && !FinishesRun)
        {
            // at the edge of his range he doesn't drop out of a fight again
            var range = MyEngageRange * (Current == Mode.Fight ? 1.25f : 1);
            if (EnemyRange < range || UnderFire) return Mode.Fight;
        }
        if (GoingToCar && HasObjective) return Mode.Advance;
        if (Time.Now - heardTime < 6 && !Attacking) return Mode.Alert;
        return Attacking && HasObjective ? Mode.Advance : HasHome ? Mode.Defend : Mode.Patrol;
    }

    internal void Enter(Mode mode)
    {
        if (mode == Mode.Fight)
        {
            // he may have been on his way to a post far off: nobody runs past an enemy to get there
            if (cover && (cover!.Position - Here).Flat.Length() > FarthestRun) LeaveCover();
            SetStage(AlertStep.Hold);
            nextPress = Time.Now + Range(3, 8);
        }
        else LeaveCover();
        (Current, modeTime) = (mode, 0);
        bounding = hasDestination = false;
    }

    void SetStage(AlertStep stage)
    {
        if (stage != Stage) (Stage, stageTime) = (stage, 0);
    }

    // ---- the quiet modes ----

    /// <summary>Wounded, and shots fall: to the nearest cover, with rests.</summary>
    void DragHimself(ref LXOrders orders)
    {
        const float Far = 7, Effort = 5, Rest = 3;
        if (!LXHealth.IsDown(this) || Time.Now - heardTime > 30) return;
        if (!cover && Time.Now >= nextCoverLook)
        {
            nextCoverLook = Time.Now + 3;
            if (NearCover(heardAt, Far) is { } place) TakeCover(place);
        }
        if (cover && !AtCover && modeTime % (Effort + Rest) > Rest) (orders.Move, orders.MoveTo) = (true, cover.Position);
    }

    /// <summary>A shot fell somewhere: into cover, eyes toward it. Who is far from his post goes there.</summary>
    void BeAlert(ref LXOrders orders)
    {
        (orders.Carry, orders.Crouch) = (LXCarry.HighReady, 0.5f);
        (orders.Face, orders.FaceTo) = (true, heardAt + Vector3.UnitY * 1.2f);
        var far = FarFromPost(Here);
        if (!far && !cover && Time.Now >= nextCoverLook)
        {
            nextCoverLook = Time.Now + 3;
            // from a place farther away he would only be called back
            if (NearCover(heardAt, 12) is { } place && !FarFromPost(place.Position)) TakeCover(place);
        }
        if (!far && cover && !AtCover)
        {
            (orders.Crouch, orders.Hunch, orders.Speed) = (0, 0.4f, Body.RunSpeed);
            Steer(cover.Position, ref orders);
        }
        else if (far)
        {
            (orders.Crouch, orders.Hunch, orders.Speed) = (0, 0.35f, Body.RunSpeed * 0.8f);
            Steer(HomeBase, ref orders);
            orders.Strafe = true;
        }
        TopUp();
    }

    bool FarFromPost(Vector3 at) => HasHome && (HomeBase - at).Flat.Length() > MathF.Max(HoldRadius + 4, 6);

    void Hold(ref LXOrders orders) => Hold(HomeBase, HoldRadius, ref orders);

    /// <summary>Stands guard somewhere around a point, and somewhere else after a while.</summary>
    void Hold(Vector3 around, float radius, ref LXOrders orders)
    {
        (orders.Carry, orders.Hunch) = (LXCarry.HighReady, 0.15f);
        if (!hasHoldSpot || Time.Now >= holdShiftAt || (holdSpot - around).Flat.Length() > radius + 6)
        {
            holdShiftAt = Time.Now + Range(25, 50);
            (holdSpot, hasHoldSpot) = (PickPost(around, MathF.Max(radius, 3)), true);
        }
        if (!Attacking && Marches(holdSpot))
        {
            March(holdSpot, ref orders);
            return;
        }
        if ((holdSpot - Here).Flat.Length() > AtSpot)
        {
            (orders.Hunch, orders.Speed) = (0.3f, Body.RunSpeed * 0.75f);
            Steer(holdSpot, ref orders);
            return;
        }
        var watched = Threat(around);
        (orders.Face, orders.FaceTo) = (true, watched + Vector3.UnitY * 1.2f);
        orders.Crouch = cover is { Low: true } ? 0.85f : 0.55f;
        TopUp();
    }

    /// <summary>He raised his hands.</summary>
    void Captured(ref LXOrders orders)
    {
        (orders.HandsUp, orders.Speed) = (true, 0);
        if (Body.Rifle is { Held: true, Stowed: false }) Body.Rifle.Stow();
        if (enemy is { Alive: true } && enemy) (orders.Face, orders.FaceTo) = (true, enemy.Here + Vector3.UnitY);
    }

    // ---- the weapon he lost ----

    bool CanRetrieve => Body.Rifle is { Held: false, Stowed: false } weapon && Time.Now >= giveUpRifleUntil && Body.CanHoldRifle
        && (Current == Mode.Retrieve || (weapon.Settled && (weapon.Node.Position - Here).Flat.Length() < 12));

    void Retrieve(ref LXOrders orders)
    {
        var weapon = Body.Rifle!;
        (orders.Carry, orders.Speed) = (LXCarry.Loose, EnemyKnown ? Body.RunSpeed * 0.8f : Body.WalkSpeed);
        var (at, way) = (weapon.Node.Position, (weapon.Node.Position - Here).Flat);
        if (way.Length() > 0.38f && !Body.PickingUp)
        {
            orders.Hunch = 0.3f;
            Steer(at - way.Normalised * 0.12f, ref orders);
        }
        else
        {
            (orders.Face, orders.FaceTo) = (true, at);
            var ahead = Body.Body.Pelvis.Node.Forward.Flat;
            if (!Body.PickingUp && Body.Phase == LXBodyPhase.Walking && Time.Now >= nextPickup
                && (way.Length() < 0.05f || Vectors.Angle(ahead, way) < 35))
            {
                Body.PickUp(at);
                nextPickup = Time.Now + 3.5;
            }
        }
        if (HandAt(weapon)) weapon.Restore(smooth: true);
        else if (modeTime > 14) giveUpRifleUntil = Time.Now + 25;
        else return;
        Enter(Mode.Patrol);
    }

    bool HandAt(LXGun weapon)
    {
        var way = Body.Body.Hands[1].Body.Position - weapon.Node.Position;
        return Body.PickingUp && way.Flat.Length() < PickupReach && (way.Y < PickupReach || Body.PelvisHeight < 0.62f);
    }
}

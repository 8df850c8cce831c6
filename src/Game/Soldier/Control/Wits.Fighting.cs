using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>A fight: into cover, up to shoot, down to reload, and after whoever has gone out of sight.</summary>
public sealed partial class Wits
{
    /// <summary>Seconds for which he fires at where an enemy was last seen; a machine gunner keeps him down.</summary>
    double Stubborn => Self.Duty == Role.Gunner ? 6 : Skill.Habits.Pins;

    void Fight(ref LXOrders orders)
    {
        var foe = Eyes.SeenPlace;
        var (visible, away, reloading) = (Eyes.EnemyVisible, Eyes.EnemyRange, Self.Reloading);
        (orders.Face, orders.FaceTo) = (true, foe);
        (orders.Carry, orders.Hunch) = (LXCarry.HighReady, 0.3f);
        if (PressOn()) return;
        LookForCover(foe, away);

        var mayShoot = true;
        switch (Stage)
        {
            case AlertStep.ToCover:
                mayShoot = RunToCover(foe, away < 15 && visible && !reloading, ref orders);
                break;
            case AlertStep.InCover:
                mayShoot = StayInCover(visible, reloading, ref orders);
                break;
            case AlertStep.Hold:
                // on one knee; who is shot at makes himself as small as he can
                orders.Crouch = Self.Suppression > 0.6f || reloading ? 1 : Kneeling;
                mayShoot = !reloading && !Dodge(foe, ref orders);
                GiveRoom(ref orders);
                break;
            case AlertStep.Search:
                (orders.Speed, orders.Strafe) = (Body.WalkSpeed, true);
                Route.Steer(foe, ref orders);
                if (visible) SetStage(AlertStep.Hold);
                else if (away < 3 || stageTime > 15)
                {
                    Eyes.Forget();
                    Enter(Self.Attacking ? Mode.Advance : Mode.Defend);
                    return;
                }
                mayShoot = visible;
                break;
        }

        if (!visible)
        {
            var gone = Time.Now - Eyes.SeenTime;
            if (gone > 5 && Self.Attacking && Stage != AlertStep.Search)
            {
                Shelter.LeaveCover();
                SetStage(AlertStep.Search);
            }
            if (gone > 1 && TryGrenade(foe)) return;
        }
        // who shows only his head is hard to hit
        else if (Eyes.SeenPart == 0 && TryGrenade(foe)) return;
        if (mayShoot && Body.Armed) Fire(visible, ref orders);
    }

    /// <summary>Nobody in a fight runs farther for a cover, in metres.</summary>
    const float FarthestRun = 45;

    void LookForCover(Vector3 foe, float away)
    {
        if (away <= 12) return;
        if (Shelter.Place && Shelter.Place.Protects(foe))
        {
            // he was on his way to it when the fight began
            if (IsNoCharge(Shelter.Place))
            {
                if (Stage == AlertStep.Hold) SetStage(AlertStep.ToCover);
                return;
            }
            Shelter.LeaveCover();
            SetStage(AlertStep.Hold);
        }
        if (!Shelter.LooksAgain()) return;
        var (cover, ditch) = away < 25 ? (7, 6) : (14, 12);
        var place = Shelter.NearCover(foe, cover, IsNoCharge);
        if (!place && !Shelter.Place && Stage != AlertStep.Search && Shelter.DitchNear(foe, ditch))
        {
            SetStage(AlertStep.ToCover);
            return;
        }
        // the longer he has been in the open, the farther he runs for it
        if (!place && away >= 25 && Stage == AlertStep.Hold && stageTime >= 5)
            place = Shelter.NearCover(foe, stageTime < 10 ? 26 : FarthestRun, IsNoCharge);
        if (!place) return;
        Shelter.TakeCover(place!);
        Shelter.Ditch = null;
        SetStage(AlertStep.ToCover);
    }

    /// <summary>Nobody runs at somebody he sees to hide from him.</summary>
    bool IsNoCharge(LXCover place)
    {
        const float most = 9;
        const double sawHim = 2;
        return Time.Now - Eyes.SeenTime > sawHim || Vector3.Dot(place.Position - Here, (Eyes.SeenPlace - Here).Flat.Normalised) < most;
    }

    /// <summary>He runs, unless the enemy is so near that he had better shoot on the way.</summary>
    bool RunToCover(Vector3 foe, bool shootOnTheWay, ref LXOrders orders)
    {
        if (Shelter.Place && Shelter.AtCover) SetStage(AlertStep.InCover);
        // on its edge he isn't there yet
        else if (!Shelter.Place && (Shelter.Ditch == null || stageTime > 10 || Shelter.InDitch(Here)))
        {
            Shelter.Ditch = null;
            SetStage(AlertStep.Hold);
        }
        else
        {
            (orders.Hunch, orders.Speed) = (Shelter.Place ? 0.45f : 0.5f, Body.RunSpeed);
            Route.Steer(Shelter.Place ? Shelter.Place.Position : Shelter.Ditch!.Value, ref orders);
            if (shootOnTheWay) (orders.Strafe, orders.Speed) = (true, Body.WalkSpeed * 0.9f);
            else orders.Face = false;
            return shootOnTheWay;
        }
        return false;
    }

    bool StayInCover(bool visible, bool reloading, ref LXOrders orders)
    {
        if (Shelter.Place is not { } place)
        {
            SetStage(AlertStep.Hold);
            return !reloading;
        }
        if (!Shelter.AtCover && (place.Low || !peeking)) Route.Steer(place.Position, ref orders);
        if (!visible) Self.TopUp();
        // up for a few bursts, then down again: who stays up is seen
        if (Time.Now >= peekChange)
        {
            peeking = !peeking;
            if (peeking && !place.Low && !PeekAround(place, Eyes.SeenPlace, out peekFrom)) Forsake();
            if (!Shelter.Place) return false;
            peekChange = Time.Now + (peeking ? Range(2.5f, 6) : Range(0.8f, 2.2f) * (1 + Self.Suppression));
        }
        var hidden = reloading || Self.Suppression > 0.7f || !peeking;
        if (place.Low) orders.Crouch = hidden ? 0.9f : place.FireStep ? 0 : HalfUp;
        else
        {
            // on one knee, out past the edge of the wall, and back behind it
            orders.Crouch = hidden ? 0.9f : Kneeling;
            var spot = hidden ? place.Position : peekFrom;
            if ((spot - Here).Flat.Length() is > 0.2f and < 2)
            {
                (orders.Move, orders.MoveTo) = (true, spot);
                (orders.Strafe, orders.Speed) = (true, Body.WalkSpeed);
            }
            if (!hidden)
                orders.Lean = Vector3.Dot(Vector3.Cross(Vector3.UnitY, place.Facing), peekFrom - place.Position) > 0 ? 0.6f : -0.6f;
        }
        return !hidden;
    }

    Vector3 peekFrom;

    /// <summary>One step to the side of a wall from which he sees where the enemy was.</summary>
    static bool PeekAround(LXCover wall, Vector3 foe, out Vector3 from)
    {
        var aside = Vector3.Cross(Vector3.UnitY, wall.Facing);
        if (Vector3.Dot(aside, foe - wall.Position) < 0) aside = -aside;
        foreach (var step in (ReadOnlySpan<float>)[0.75f, -0.75f, 1.2f, -1.2f])
        {
            from = wall.Position + aside * step;
            var eyes = from + Vector3.UnitY * 1.4f;
            if (Eyes.Visible(wall.Position + Vector3.UnitY * 1.4f, eyes) && Eyes.Visible(eyes, eyes + (foe - eyes).Clamped(8))) return true;
        }
        from = wall.Position;
        return false;
    }

    /// <summary>Nothing can be shot at from here: he looks for another place.</summary>
    public void Forsake()
    {
        Shelter.Forsake();
        SetStage(AlertStep.Hold);
    }

    double peekChange;
    bool peeking;

    void Fire(bool visible, ref LXOrders orders)
    {
        orders.Carry = LXCarry.Aim;
        if (!orders.Move && Body.Rifle is { Pistol: false }) Aim.RestOn((orders.FaceTo - Here).Flat, ref orders);
        if (visible || Time.Now - Eyes.SeenTime < Stubborn)
        {
            var aim = Aim.At(visible);
            orders.FaceTo = aim;
            Self.Firing.Shoot(aim);
        }
        SeePast(ref orders);
    }

    double nextDodge, dodgeUntil;
    Vector3 dodgeTo;

    /// <summary>Who is shot at and has no cover runs a few steps aside between his bursts: a man who stays is hit.</summary>
    bool Dodge(Vector3 foe, ref LXOrders orders)
    {
        const float farthest = 6;
        if (Time.Now >= nextDodge)
        {
            nextDodge = Time.Now + Range(2.5f, 4.5f);
            if (!Self.UnderFire || Shelter.Place || Self.Seated || Shelter.InDitch(Here)) return false;
            var aside = Vector3.Cross(Vector3.UnitY, (foe - Here).Flat.Normalised) * (Chance.Next(2) == 0 ? 1 : -1);
            if (!Nav.Nearest(Here + aside * Range(3, farthest), 1, out dodgeTo) || !Eyes.Visible(Here, dodgeTo with { Y = Here.Y }))
                return false;
            dodgeUntil = Time.Now + 1.8;
        }
        if (Time.Now >= dodgeUntil || (dodgeTo - Here).Flat.Length() < Shelter.AtSpot) return false;
        (orders.Move, orders.MoveTo, orders.Speed) = (true, dodgeTo, Body.RunSpeed);
        (orders.Face, orders.Crouch, orders.Hunch) = (false, 0, 0.4f);
        return true;
    }

    /// <summary>Two in one spot are one target: the younger one moves over.</summary>
    void GiveRoom(ref LXOrders orders)
    {
        if (Self.Seated || Shelter.TooNear(Here) is not { } other) return;
        var away = (Here - other.Here).Flat;
        (orders.Strafe, orders.Speed, orders.Crouch) = (true, Body.WalkSpeed, 0.3f);
        (orders.Move, orders.MoveTo) = (true, Here + (away.LengthSquared() > 0.01f ? away.Normalised : Self.Node.Right) * 1.5f);
    }

    /// <summary>How low a man is who shoots from one knee, and who shows no more than he must above a low wall.</summary>
    const float Kneeling = 0.85f, HalfUp = 0.45f;

    double blockedSince = -1, asideUntil, tallUntil;
    Vector3 aside;

    /// <summary>Something is in the way of his shots: he rises over it, and if that doesn't help he steps aside.</summary>
    void SeePast(ref LXOrders orders)
    {
        if (Time.Now < asideUntil)
        {
            (orders.Strafe, orders.Speed, orders.Crouch) = (true, Body.WalkSpeed, 0.2f);
            (orders.Move, orders.MoveTo) = (true, Here + aside);
            return;
        }
        // and stays up for a while: down there he saw nothing
        if (Time.Now < tallUntil) orders.Crouch = 0;
        if (Time.Now - Aim.Blocked >= 0.5)
        {
            blockedSince = -1;
            return;
        }
        tallUntil = Time.Now + Range(3, 6);
        orders.Crouch = 0;
        if (blockedSince < 0) blockedSince = Time.Now;
        if (Time.Now - blockedSince < 1.5 || orders.Move) return;
        if (Shelter.Place) Forsake();
        aside = Vector3.Cross(Vector3.UnitY, (orders.FaceTo - Here).Flat.Normalised) * (Chance.Next(2) == 0 ? 1.5f : -1.5f);
        (blockedSince, asideUntil) = (-1, Time.Now + Range(0.8f, 1.8f));
    }
}

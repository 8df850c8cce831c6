namespace Lorvex;

/// <summary>What the player sees of himself: his own arms and the weapon in them.</summary>
public sealed partial class LXBattle
{
    int shotsSeen;

    void ShowHands(LXBrain soldier, bool aiming, float ads, Quaternion line)
    {
        var (body, rifle) = (soldier.Body, soldier.Body.Rifle);
        var ready = FirstPerson && !surrenderOn && body.Armed && body.CanHoldRifle && !body.Throwing && rifle is { Held: true };
        var wish = new Vector2(LXTouch.GetAxisRaw("Horizontal"), LXTouch.GetAxisRaw("Vertical"));
        var runs = runOn && wish.LengthSquared() > 0.01f;
        var (yaw, pitch) = (Angles.Difference(lastYaw, camYaw), camPitch - lastPitch);
        (lastYaw, lastPitch) = (camYaw, camPitch);
        LXFpsFeel.Tick(yaw, pitch, wish, MathF.Min(wish.Length(), 1) * (runs ? 5 : 2.5f), ads, rifle ? rifle!.Mass : 3.5f, ready);

        var (eye, look) = (view!.Node.Position, view.Node.Rotation);
        if (ready && ads <= 0.001f && !runs && !soldier.Reloading && !LXHealth.Busy) LXBodycam.HoldInView(rifle!, eye, look);
        if (FirstPerson && body.Throwing && !surrenderOn) LXVaskView.Throw(soldier, rifle, eye, look, view.Node);
        else if (FirstPerson && body is { HandsFree: false, Moving: not LXSoldierBody.MoveKind.Jump }) LXVaskView.Climb(soldier, view.Node);
        else if (FirstPerson && !body.Armed && LXHealth.Tends(soldier, out var wound)) LXVaskView.Tend(soldier, view.Node, wound);
        // who digs has his hands elsewhere
        else if (LXDig.Digger != soldier && !LXVaskView.Drive(soldier, rifle, ready, eye, look, line, aiming, wish, runs, view.Node)
            && ready) HoldWithoutArms(rifle!, ads);
        if (!rifle) return;
        if (LXTouch.mouseScrollDelta.Y is var notches and not 0) LXBuiltinScope.Of(rifle)?.ChangeZoom(MathF.Sign(notches));
        if (rifle!.ShotsFired > shotsSeen)
        {
            if (!LXVaskView.Active) LXFpsFeel.Shot(rifle.Def.Recoil, ads, rifle.Pistol);
            LXVaskView.Shot(rifle);
        }
        shotsSeen = rifle.ShotsFired;
    }

    /// <summary>His own arms can't be shown: then he sees the weapon that his soldier holds, as heavy as the other.</summary>
    void HoldWithoutArms(LXGun rifle, float ads)
    {
        if (ads > 0) rifle.DriveToEye(view!.Node.Position, view.Node.Rotation);
        LXFpsFeel.Apply(rifle, view!.Node.Rotation);
        view.Node.Rotation *= LXFpsFeel.CamKick;
    }

    float lastYaw, lastPitch;
}

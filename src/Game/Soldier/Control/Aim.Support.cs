using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>A weapon that lies on something: a player lays it there himself, a bot whenever he shoots.</summary>
public sealed partial class Aim
{
    double nextRestLook, lastRestSeen = -100;
    bool restFound, restingByHand;
    Vector3 restSeen;

    /// <summary>He looks for a support before him, and lowers himself until the weapon lies on it.</summary>
    public void RestOn(Vector3 way, ref LXOrders orders)
    {
        if (Body.Rifle is not { Held: true, Def.Pistol: false } weapon) return;
        if (Time.Now >= nextRestLook)
        {
            nextRestLook = Time.Now + (Self.PlayerControlled ? 0.1 : 0.4);
            restFound = LXGun.FindRest(Shoulder, way, Body.GroundHeight, out restSeen);
        }
        if (restFound)
        {
            lastRestSeen = Time.Now;
            weapon.Rest(restSeen);
            orders.Crouch = Math.Clamp((Body.GroundHeight + 1.42f - (restSeen.Y + 0.12f)) / 0.3f, 0, 1);
        }
        else if (Self.PlayerControlled) restingByHand = Time.Now - lastRestSeen < 0.4;
    }

    Vector3 Shoulder => Body.Skeleton.Chest.Rigid.Position + Vector3.UnitY * 0.17f;

    /// <summary>Lays the weapon on what is before him, and takes it off again with the same key or by walking on.</summary>
    public void RestByHand(bool moving, ref LXOrders orders)
    {
        var way = (Self.Input.AimPoint - Here).Flat.Normalised;
        var pistol = Body.Rifle is { Def.Pistol: true };
        if (Self.Asks(LXActions.Rest))
        {
            Self.Serve(LXActions.Rest);
            if (restingByHand) restingByHand = false;
            else if (Body.Armed && !pistol && LXGun.FindRest(Shoulder, way, Body.GroundHeight, out _)) restingByHand = true;
            else Self.Notice(pistol ? "A pistol is not rested" : "Nothing to rest the weapon on here");
        }
        restingByHand &= !moving && Body.Armed && !pistol && Body.Phase == LXBodyPhase.Walking;
        if (restingByHand) RestOn(way, ref orders);
    }
}

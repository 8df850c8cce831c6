namespace Lorvex;

/// <summary>
/// What is held is near, and seen in a narrower view than the world, which would stretch it: so much less aside it has to be, to lie
/// before the same place of the world.
/// </summary>
public sealed class NearView(LXVaskView view)
{
    // Degrees in which he sees weapon and arms.
    const float HipView = 56;
    internal const float AimView = 48;

    /// <summary>Metres: nothing in his hands may be cut off.</summary>
    const float Nearest = 0.012f;

    /// <summary>In this frame he has this weapon before him, or only his hands.</summary>
    internal void Look(LXGun? rifle = null)
    {
        if (view.Eye is not { } camera) return;
        camera.Near = MathF.Min(camera.Near, Nearest);
        camera.HeldFieldOfView = rifle ? float.Lerp(HipView, AimViewOf(rifle!), view.Carrying.Aim) : HipView;
        if (rifle) NearBlur.Look(camera, BehindSight(rifle!), view.Carrying.Aim);
    }

    internal void Rest()
    {
        if (view.Eye is not { } camera) return;
        camera.HeldFieldOfView = 0;
        NearBlur.Look(camera, 0, 0);
    }

    /// <summary>Where the line of sight meets the eye.</summary>
    internal Vector3 EyeOn(LXGun rifle) => rifle.RearLocal - rifle.SightLocal * BehindSight(rifle);

    /// <summary>Metres from the sight that he looks at, or through, to his eye.</summary>
    float BehindSight(LXGun rifle) =>
        view.Weapon.Lens ? view.Weapon.Lens!.EyeRelief
        : rifle.Def.Launcher ? rifle.Def.EyeRelief
        : rifle.Def.Pistol ? PistolIrons : BehindIrons(rifle);

    // Metres from a rear sight to the eye: of a pistol, and of what lies at the shoulder.
    const float PistolIrons = 0.40f;
    const float NearestIrons = 0.10f;
    const float FarthestIrons = 0.24f;

    /// <summary>The cheek lies on the stock, so far from its end.</summary>
    static float BehindIrons(LXGun rifle)
    {
        const float CheekFromButt = 0.11f;
        return Math.Clamp(rifle.RearLocal.Z - rifle.RearZ - CheekFromButt, NearestIrons, FarthestIrons);
    }

    /// <summary>
    /// Sights that stand far ahead are seen through a narrower view: as large as near ones, and what lies between them and the eye
    /// doesn't fill the picture.
    /// </summary>
    internal float AimViewOf(LXGun rifle)
    {
        const float NearPistol = 0.33f;
        const float NearNotch = 0.145f;
        const float NearRing = 0.105f;
        // what one looks through may be larger than what one looks over
        var near = rifle.Def.Pistol ? NearPistol : rifle.Kit is { Notched: true } && !LXMods.HasOptic(rifle.Node) ? NearNotch : NearRing;
        if (view.Weapon.Lens || rifle.Def.Launcher || BehindSight(rifle) is var away && away <= near) return AimView;
        return 2 * MathF.Atan(Half(AimView) * near / away) * Angles.ToDegrees;
    }

    internal float Narrower => view.Eye is { HeldFieldOfView: > 0 } camera ? Half(camera.HeldFieldOfView) / Half(camera.FieldOfView) : 1;

    internal static float Half(float degrees) => MathF.Tan(degrees * Angles.ToRadians / 2);

    /// <summary>The place in the world that lies behind the same pixel.</summary>
    internal Vector3 InWorld(Vector3 held)
    {
        if (view.Eye is not { } camera) return held;
        var seen = camera.Node.PointToLocal(held);
        return camera.Node.PointToWorld(new(seen.X / Narrower, seen.Y / Narrower, seen.Z));
    }
}

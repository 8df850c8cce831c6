namespace Lorvex;

/// <summary>
/// Where the hands are while a weapon is loaded: a path past the magazine well and the hip, made anew from where both are now.
/// </summary>
public static class LXReload
{
    /// <summary>How far a magazine comes down before it is free, in metres.</summary>
    const float Pull = 0.13f;

    /// <summary>For each single cartridge the hand goes back to the pouch.</summary>
    static readonly LXGun.Repeat fromThePouch = new(First: 0.76f, Next: 0.43f, Returns: true, Close: 0.78f);

    readonly record struct Key(float At, Vector3 Place);

    /// <summary>0..1: how far the hands have left their places for it.</summary>
    public static float Away(float progress) => Smooth.Step(progress / 0.12f) * Smooth.Step((1 - progress) / 0.12f);

    /// <summary>How far the hand with the magazine is from where that belongs.</summary>
    public static Vector3 Brought(LXGun weapon, float progress)
    {
        var body = weapon.Owner.Skeleton;
        var well = weapon.Node.PointToWorld(weapon.WellLocal);
        return Hand(weapon.Owner, 0, progress, well, body.Chest.Node.Position, body.Chest.Node.Forward, body.Chest.Node.Right) - well;
    }

    /// <param name="side">0 brings the magazine, 1 keeps the grip.</param>
    /// <param name="rest">Where this hand would be otherwise: the path begins and ends there.</param>
    public static Vector3 Hand(LXSoldierBody soldier, int side, float progress, Vector3 rest, Vector3 chest, Vector3 ahead, Vector3 right)
    {
        if (!soldier.Rifle || !soldier.Skeleton) return rest;
        if (progress == 0) return rest;
        var weapon = soldier.Rifle;
        var up = Vector3.UnitY;
        progress = weapon.HandsAt(fromThePouch);
        if (side == 1) return rest + Away(progress) * (0.1f * up - 0.04f * ahead);
        if (weapon.Def.Launcher)
        {
            // a grenade from the back, then in from the front
            var behind = chest - 0.14f * ahead - 0.24f * right - 0.04f * up;
            var muzzle = weapon.Muzzle + 0.12f * weapon.Bore;
            return Along(progress, new(0.12f, rest), new(0.36f, behind), new(0.46f, behind), new(0.68f, muzzle),
                new(0.78f, muzzle - 0.1f * weapon.Bore), new(1, rest));
        }
        var well = weapon.Node.PointToWorld(weapon.WellLocal);
        var bolt = weapon.Node.PointToWorld(new(-0.035f, 0.01f, 0.06f));
        var pouch = soldier.Skeleton.Pelvis.Rigid.Position - 0.17f * right + 0.06f * ahead + 0.03f * up;
        return Along(progress,
            new(0, rest), new(0.12f, well), new(0.2f, well - Pull * weapon.Node.Up), new(0.38f, pouch), new(0.48f, pouch - 0.02f * up),
            new(0.66f, well - Pull * weapon.Node.Up), new(0.76f, well), new(0.8f, well + 0.025f * up), new(0.88f, bolt), new(1, rest));
    }

    static Vector3 Along(float progress, params ReadOnlySpan<Key> keys)
    {
        for (var i = 0; i < keys.Length; i++)
            if (progress <= keys[i].At)
                return i == 0 ? keys[0].Place : Vector3.Lerp(keys[i - 1].Place, keys[i].Place,
                    Smooth.Step((progress - keys[i - 1].At) / (keys[i].At - keys[i - 1].At)));
        return keys[^1].Place;
    }
}

namespace Lorvex;

/// <summary>Who stands about and is at ease lives: <see cref="Ease"/> is laid onto the pose of his body.</summary>
public sealed partial class LXSkin
{
    // Metres: hips lower than this above the lower foot kneel or sit; farther from the eye nobody sees it.
    const float Upright = 0.68f;
    const float EaseSeen = 45;

    /// <summary>Metres a second.</summary>
    const float StandsStill = 0.6f;

    /// <summary>Metres that the grip of a weapon is above the chest's middle when somebody aims.</summary>
    const float AtShoulder = 0.1f;

    // He comes to rest slowly, and is up again at once: shares a second.
    const float Settles = 2.5f;
    const float Wakes = 6;

    StandingBones? standing;
    Vector3? hipsWere;
    float hipsSpeed, idle;

    /// <summary>What the chest has moved by, with all that hangs on it.</summary>
    readonly record struct Moved(Vector3 From, Vector3 To, Quaternion Turn)
    {
        public Vector3 Of(Vector3 point) => To + Turn * (point - From);
    }

    bool AtEase(float seconds)
    {
        var hips = body.Pelvis.Node.Position;
        if (hipsWere is { } were)
            hipsSpeed += (MathF.Min((hips - were).Flat.Length() / seconds, 8) - hipsSpeed) * Smooth.Share(8, seconds);
        hipsWere = hips;
        return shown == View.Full && hipsSpeed < StandsStill && !body.Pelvis.Lost && !body.Feet[0].Lost && !body.Feet[1].Lost
            && hips.Y - MathF.Min(body.Feet[0].Node.Position.Y, body.Feet[1].Node.Position.Y) > Upright
            && owner!.Rifle is not { Held: true, ReloadProgress: > 0 }
            && (owner.Rifle is not { Held: true } rifle || rifle.Node.Position.Y < body.Chest.Node.Position.Y + AtShoulder)
            && (Now.Eye is not { } from || Vector3.DistanceSquared(from, hips) < EaseSeen * EaseSeen);
    }

    double idledAt;

    /// <summary>His weapon goes along; in the next step it is back where his body holds it.</summary>
    Moved? IdleStand()
    {
        if (!owner || body.Dead)
        {
            idle = 0;
            return null;
        }
        var seconds = (float)Math.Clamp(Time.Now - idledAt, 0.001, 0.2);
        idledAt = Time.Now;
        idle = AtEase(seconds) ? MathF.Min(idle + Settles * seconds, 1) : MathF.Max(idle - Wakes * seconds, 0);
        if (idle <= 0.001f) return null;

        standing ??= new(name => bones[name]);
        var from = standing.Chest.Position;
        var turn = standing.Chest.Rotation;
        standing.Lay(Ease.At(Time.Now, Id), Smooth.Step(idle), looks: false);
        var moved = new Moved(from, standing.Chest.Position, standing.Chest.Rotation * turn.Inverted);
        if (owner!.Rifle is { Held: true } rifle && rifle)
            rifle.ShowAt(moved.Of(rifle.Node.Position), moved.Turn * rifle.Node.Rotation);
        return moved;
    }
}

namespace Lorvex;

/// <summary>A gun that turns on a vehicle: where its parts are and where it points.</summary>
public sealed partial class LXTurret
{
    readonly LXCar car;
    readonly Node yaw;
    readonly Node? pitch;
    readonly Quaternion yawRest, pitchRest;

    /// <summary>Degrees to the right of straight ahead, and up.</summary>
    public float Yaw { get; private set; }

    public float Pitch { get; private set; }

    LXTurret(LXCar car, Node yaw, Node? pitch)
    {
        (this.car, this.yaw, this.pitch) = (car, yaw, pitch);
        (yawRest, pitchRest) = (yaw.LocalRotation, pitch?.LocalRotation ?? Quaternion.Identity);
    }

    /// <summary>None where the kind has no gun, or the model no turret.</summary>
    internal static LXTurret? Find(LXCar car)
    {
        if (!car.Kind.Armed) return null;
        if (car.Node.Find(car.Kind.YawNode) is { } yaw) return new(car, yaw, yaw.Find(car.Kind.PitchNode));
        Log.Warn($"[LX] véhicule {car.Kind.Id} : tourelle « {car.Kind.YawNode} » introuvable");
        return null;
    }

    /// <summary>At once, whatever it weighs.</summary>
    public void Set(float toYaw, float toPitch)
    {
        (Yaw, Pitch) = (toYaw, toPitch);
        yaw.LocalRotation = Rotations.Euler(0, toYaw, 0) * yawRest;
        if (pitch != null) pitch.LocalRotation = Rotations.Euler(-toPitch, 0, 0) * pitchRest;
    }

    // ---- points in the world ----

    /// <summary>What it rises and sinks about.</summary>
    public Vector3 Pivot => (pitch ?? yaw).Position;

    public Vector3 Direction => car.Node.Rotation * Rotations.Euler(-Pitch, Yaw, 0).Forward;
}

namespace Lorvex;

/// <summary>Where things are on it: muzzle, hands, sights and the eye behind them.</summary>
public sealed partial class LXGun
{
    // ---- in its own space ----

    public Vector3 MuzzleLocal => Kit?.Muzzle ?? new(0, 0.055f, 0.65f);

    /// <summary>Where the other hand holds it.</summary>
    public Vector3 SupportLocal => Kit?.Support ?? new(0, 0, 0.28f);

    public Vector3 PortLocal => Kit?.EjectionPort ?? new(0.018f, 0.06f, 0.15f);

    /// <summary>Where a hand takes hold of the magazine.</summary>
    public Vector3 WellLocal => magazine && Kit != null ? magazineHome + new Vector3(0, -0.02f, 0.02f) : new(0, -0.07f, 0.2f);

    public float BoltTravel => Kit?.BoltTravel ?? 0.09f;
    public float BoreHeight => MuzzleLocal.Y;
    public float Reach => Def.Pistol ? 0.05f : SupportLocal.Z;

    /// <summary>It was built with a telescope.</summary>
    public bool Optic => Kit is { HasOptic: true } && Def.Sight != LXSight.Iron;

    /// <summary>The line of sight: of what is mounted, of the telescope, or over the iron sights.</summary>
    (Vector3 Rear, Vector3 Front) Sights =>
        LXMods.EyeLine(this, out var rear, out var front) ? (rear, front)
        : Optic ? (Kit!.LensRear, Kit.LensRear + 0.3f * Vector3.UnitZ)
        : Kit != null ? (Kit.RearSight, Kit.FrontSight)
        : (new(0, 0.1086f, 0.19f), new(0, 0.1039f, 0.56f));

    public Vector3 RearLocal => Sights.Rear;
    public Vector3 SightLocal => (Sights.Front - Sights.Rear).Normalised;

    /// <summary>Where the eye is that aims.</summary>
    public Vector3 EyeLocal
    {
        get
        {
            // closer to the sights of a rifle than to the others, but never behind the stock, where the cheek can't be
            const float CloserToIrons = 0.03f;
            const float CheekFromButt = 0.11f;
            var rear = RearLocal;
            var line = SightLocal;
            if (Kit == null || Optic || Def.Pistol || Def.Sight != LXSight.Iron) return rear - line * Def.EyeRelief;
            if (Def.BehindPeep > 0) return rear - line * (Def.EyeRelief + Def.BehindPeep);
            var eye = rear - line * (Def.EyeRelief - CloserToIrons);
            var nearest = RearZ + CheekFromButt;
            return eye.Z < nearest && line.Z > 0.5f ? eye + line * ((nearest - eye.Z) / line.Z) : eye;
        }
    }

    float rearZ;
    LXWeaponKit? rearOf;

    /// <summary>Where it ends behind the shooter's hand.</summary>
    public float RearZ
    {
        get
        {
            if (Kit == null) return -0.3f;
            if (rearOf != Kit)
            {
                rearOf = Kit;
                rearZ = Math.Clamp(Kit.Pieces.Where(piece => piece.Name != "Bolt")
                    .Min(piece => piece.Position.Z + piece.Mesh.Bounds.Min.Z), -0.7f, 0);
            }
            return rearZ;
        }
    }

    // ---- in the world ----

    public Vector3 Bore => Node.Forward;
    public Vector3 Muzzle => Node.PointToWorld(MuzzleLocal);
    public Vector3 EjectionPort => Node.PointToWorld(PortLocal);
    public Vector3 GrenadeSeat => Kit is { Round: not null } ? Node.PointToWorld(Kit.RoundPosition) : Muzzle;
    public Vector3 SightEye => Node.PointToWorld(EyeLocal);
    public Vector3 SightLine => Node.DirectionToWorld(SightLocal);
}

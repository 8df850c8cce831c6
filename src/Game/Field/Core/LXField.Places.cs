namespace Lorvex;

/// <summary>Where things lie on each map, in field coordinates.</summary>
public sealed partial class LXField
{
    // ---- capture points ----

    /// <summary>Along a trench front: three on the way across it, one toward each flank.</summary>
    internal (string Label, DetVec2 At)[] FrontPoints()
    {
        var between = F1 - F0;
        return
        [
            ("A", new(F0 + 0.22f * between, -34)), ("B", new(Mid, 0)), ("C", new(F0 + 0.78f * between, 32)),
            ("D", new(F0 + 0.45f * between, -135)), ("E", new(F0 + 0.55f * between, 135)),
        ];
    }

    // ---- the main bases of the long maps ----

    /// <summary>0 around a base, 1 from 28 m on.</summary>
    internal float LevelAtBases(float u, float v)
    {
        var p = new DetVec2(u, v);
        return Clamp01((MathF.Min(DetVec2.Distance(p, baseUV0), DetVec2.Distance(p, baseUV1)) - 14) / 14);
    }

    // ---- helicopters ----

    /// <summary>Metres around a pad within which an intact vehicle keeps helicopters off it.</summary>
    const float PadClear = 12;

    /// <summary>A helipad near which at most wrecks stand, and how a helicopter is put there; false where there is none.</summary>
    public bool FreePad(out Vector3 at, out Quaternion rot)
    {
        foreach (var pad in Active ? Plan.Helipads : [])
        {
            var middle = OnGround(pad.X, pad.Y) + Vector3.UnitY * 0.3f;
            if (LXCar.Cars.Exists(car => car && !car.Wrecked && Vector3.Distance(car.Node.Position, middle) < PadClear)) continue;
            at = middle;
            rot = Rotations.Look(-U);
            return true;
        }
        at = Vector3.Zero;
        rot = Quaternion.Identity;
        return false;
    }
}

using System.Runtime.InteropServices;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

public sealed partial class Body
{
    /// <summary>Mass and its spread, once all changes to colliders are in.</summary>
    internal void Settle()
    {
        Physics.Synchronise();
        if (!MassStale || Rigid == null) return;
        MassStale = false;

        var volume = 0f;
        var middle = Vector3.Zero;
        foreach (var collider in CollectionsMarshal.AsSpan(Colliders))
        {
            if (collider.Trigger || collider.Lost) continue;
            var own = Bulk(collider, out _);
            var place = Spot(collider);
            volume += own;
            middle += place.Position * own;
        }
        Middle = center ?? (volume > 0 ? middle / volume : Vector3.Zero);

        // each collider's own spread, turned into the body and moved to the common middle
        var diagonal = Vector3.Zero;
        var mixed = Vector3.Zero;
        foreach (var collider in CollectionsMarshal.AsSpan(Colliders))
        {
            if (collider.Trigger || collider.Lost || volume <= 0) continue;
            var share = Bulk(collider, out var inertia) * mass / volume;
            var place = Spot(collider);
            var (x, y, z) = (Vector3.Transform(Vector3.UnitX, place.Rotation), Vector3.Transform(Vector3.UnitY, place.Rotation),
                Vector3.Transform(Vector3.UnitZ, place.Rotation));
            diagonal += share * (x * x * inertia.X + y * y * inertia.Y + z * z * inertia.Z);
            mixed += share * (Mixed(x) * inertia.X + Mixed(y) * inertia.Y + Mixed(z) * inertia.Z);
            var off = place.Position - Middle;
            diagonal += share * (new Vector3(off.LengthSquared()) - off * off);
            mixed -= share * Mixed(off);
        }
        // without colliders: a ball the size of a head
        if (volume <= 0) diagonal = new Vector3(0.01f * mass);
        // nothing is so thin that it spins for free, nor denser than lead: a limb that is scaled away would tear a body apart
        var lead = MathF.Cbrt(mass / (11_340 * MathF.PI * 4 / 3));
        diagonal = Vector3.Max(diagonal, new Vector3(MathF.Max(MathF.Max(diagonal.X, MathF.Max(diagonal.Y, diagonal.Z)) * 0.05f,
            0.4f * mass * lead * lead)));
        Rigid.SetMassInertia(new JSymmetricMatrix(diagonal.X, mixed.X, mixed.Y, diagonal.Y, mixed.Z, diagonal.Z), mass);
        Rigid.Data.Position = Now.ToWorld(Middle);
        reach = MathF.Sqrt(MathF.Max(diagonal.X, MathF.Max(diagonal.Y, diagonal.Z)) / mass);
        ApplySleep();
        foreach (var joint in Joints) joint.Fit();

        // xy, xz, yz
        static Vector3 Mixed(Vector3 v) => new(v.X * v.Y, v.X * v.Z, v.Y * v.Z);
    }

    static float Bulk(Collider collider, out Vector3 inertia)
    {
        if (collider is SolidCollider solid)
        {
            inertia = solid.Solid.Inertia;
            return solid.Solid.Volume;
        }
        // a mesh weighs like its box
        var size = collider.Around.Size;
        inertia = new Vector3(size.Y * size.Y + size.Z * size.Z, size.X * size.X + size.Z * size.Z, size.X * size.X + size.Y * size.Y) / 12;
        return size.X * size.Y * size.Z;
    }

    Pose Spot(Collider collider) => collider is SolidCollider ? collider.Inner
        : new Pose(Now.ToLocal(collider.Around.Centre), Quaternion.Identity);
}

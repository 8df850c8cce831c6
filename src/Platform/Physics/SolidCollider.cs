/*
 * Turns closed convex colliders into a Solid and answers rays, sweeps, overlaps and nearest points
 * from it. Measure calls the subclass's Shape, stores the result in the Solid field and returns
 * its pose in the node. The queries then read Solid together with Place, so Measure has to come
 * before them. Subclasses decide the form, size and turn, while Solid and Closeness do the
 * geometry.
 */
namespace Lorvex.Platform;

/// <summary>A closed convex shape.</summary>
public abstract class SolidCollider : Collider
{
    /// <summary>
    /// Already scaled but not placed, so it only makes sense beside Place. Measure replaces it; a
    /// new size or scale reaches the queries through that.
    /// </summary>
    [NotCopied] internal Solid Solid;

    /// <summary>The middle of the shape, in its node.</summary>
    public Vector3 Center { get; set => Set(ref field, value); }

    internal abstract Solid Shape(Vector3 scale, out Quaternion turn);

    internal override Pose Measure(Vector3 scale)
    {
        Solid = Shape(scale, out var turn);
        return new Pose(Center * scale, turn);
    }

    internal override Bounds BoxAt(in Pose place) => Solid.Box(place);

    public override Vector3 NearestPoint(Vector3 point)
    {
        Physics.Synchronise();
        return Closeness.Nearest(Solid, Place, point);
    }

    public override void AddTriangles(in Bounds box, List<Vector3> into)
    {
        // The box only decides whether to add anything: once it touches, the whole solid goes in.
        if (Around.Touches(box)) Solid.AddTriangles(Place, into);
    }

    internal override bool Meet(Vector3 from, Vector3 direction, float length, Also also, out Hit hit)
    {
        // The ray moves into the solid's own space, where the conjugate undoes a unit rotation.
        // Lengths survive this, so distance holds in both spaces and only the normal must be
        // turned back.
        var turn = Quaternion.Conjugate(Place.Rotation);
        var start = Vector3.Transform(from - Place.Position, turn);
        if (!Solid.Ray(start, Vector3.Transform(direction, turn), length, out var distance, out var normal))
        {
            hit = default;
            // After a miss, Also.Inside lets a start within the solid count as a hit at distance
            // 0, its normal facing back along the ray.
            if ((also & Also.Inside) == 0 || !Closeness.Contains(Solid, start)) return false;
            hit = new Hit(this, from, -direction, 0);
            return true;
        }
        hit = new Hit(this, from + direction * distance, Vector3.Transform(normal, Place.Rotation), distance);
        return true;
    }

    internal override bool Meet(in Solid moving, in Pose start, Vector3 direction, float length, Also also, out Hit hit, out bool inside)
    {
        hit = default;
        if (!Closeness.Sweep(Solid, Place, moving, start, direction, length, out var point, out var normal, out var distance,
            out inside)) return false;
        hit = new Hit(this, point, normal, distance);
        return true;
    }

    internal override bool Overlaps(in Solid other, in Pose place) => Closeness.Overlap(Solid, Place, other, place);
    internal override bool WayOut(in Solid other, in Pose place, out Vector3 direction, out float depth) =>
        Closeness.WayOut(Solid, Place, other, place, out direction, out depth);
}

public sealed class BoxCollider : SolidCollider
{
    public Vector3 Size { get; set => Set(ref field, value); } = Vector3.One;

    internal override Solid Shape(Vector3 scale, out Quaternion turn)
    {
        turn = Quaternion.Identity;
        return Solid.Box(Size * scale);
    }
}

public sealed class SphereCollider : SolidCollider
{
    public float Radius { get; set => Set(ref field, value); } = 0.5f;

    internal override Solid Shape(Vector3 scale, out Quaternion turn)
    {
        turn = Quaternion.Identity;
        // Mirroring makes a scale negative, which would spoil the maximum: (1, -3, 2) with radius
        // 0.5 has to give 1.5.
        scale = Vector3.Abs(scale);
        return Solid.Sphere(Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z)));
    }
}

public enum Axis { X, Y, Z }

/// <summary>What stands along one axis of its node: a capsule or a cylinder.</summary>
public abstract class PillarCollider : SolidCollider
{
    public float Radius { get; set => Set(ref field, value); } = 0.5f;

    /// <summary>From end to end.</summary>
    public float Height { get; set => Set(ref field, value); } = 2;
    public Axis Axis { get; set => Set(ref field, value); } = Axis.Y;

    internal abstract Solid Shape(float radius, float height);

    internal override Solid Shape(Vector3 scale, out Quaternion turn)
    {
        // The solid stands along Y, so the turn carries Y onto the chosen axis: -90 degrees about
        // Z leads to X, 90 degrees about X leads to Z.
        turn = Axis switch
        {
            Axis.X => Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -MathF.PI / 2),
            Axis.Z => Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI / 2),
            _ => Quaternion.Identity,
        };
        scale = Vector3.Abs(scale);
        // Scale is in the node's axes, before the turn. With Axis.X, radius 0.5, height 2 and
        // scale (2, 1, 3), the radius takes the larger side scale and becomes 1.5, the height
        // becomes 4.
        var (along, first, second) = Axis switch
        {
            Axis.X => (scale.X, scale.Y, scale.Z),
            Axis.Z => (scale.Z, scale.X, scale.Y),
            _ => (scale.Y, scale.X, scale.Z),
        };
        return Shape(Radius * MathF.Max(first, second), Height * along);
    }
}

public sealed class CapsuleCollider : PillarCollider
{
    internal override Solid Shape(float radius, float height) => Solid.Capsule(radius, height);
}

public sealed class CylinderCollider : PillarCollider
{
    internal override Solid Shape(float radius, float height) => Solid.Cylinder(radius, height);
}

/// <summary>The tight skin around the corners of a mesh.</summary>
public sealed class ConvexCollider : SolidCollider
{
    public Mesh? Mesh { get; set => Set(ref field, value); }

    internal override Solid Shape(Vector3 scale, out Quaternion turn)
    {
        turn = Quaternion.Identity;
        // No mesh or an empty skin ends in a sphere of radius 0, so Solid is set even then.
        var skin = Mesh ? Mesh.Cooked().Skin : [];
        // the shape stands around its own middle; Measure's offset brings it back
        return skin.Length == 0 ? Solid.Sphere(0) : Solid.Hull([.. skin.Select(point => (point - Mesh!.Cooked().SkinMiddle) * scale)]);
    }

    internal override Pose Measure(Vector3 scale)
    {
        var place = base.Measure(scale);
        // Adds back what Shape took away: with middle 4, scale 2 and a corner at 5, the hull holds
        // 2 and the offset is 8, together 10, which is 5 * 2.
        return Mesh ? new Pose(place.Position + Mesh.Cooked().SkinMiddle * scale, place.Rotation) : place;
    }
}

namespace Lorvex.Platform;

/// <summary>
/// The faces of a mesh, as they are: for houses, trenches, everything that stands. Hollow, and open from behind. After
/// editing the mesh, set it again.
/// </summary>
public sealed class MeshCollider : SurfaceCollider
{
    [NotCopied] CookedMesh? cooked;
    [NotCopied] Matrix4x4 toWorld;
    [NotCopied] Matrix4x4 toLocal;
    [NotCopied] Pose posedAt;
    [NotCopied] bool mirrored;

    public Mesh? Mesh { get; set => Set(ref field, value); }

    internal override Pose Measure(Vector3 scale)
    {
        cooked = Mesh ? Mesh.Cooked() : null;
        mirrored = scale.X * scale.Y * scale.Z < 0;
        posedAt = default;
        return Pose.None;
    }

    internal override Bounds BoxAt(in Pose place)
    {
        Follow(place);
        return cooked == null || cooked.Bounds.Empty ? new Bounds(place.Position, place.Position) : cooked.Bounds.Transformed(toWorld);
    }

    void Follow(in Pose place)
    {
        if (place == posedAt) return;
        posedAt = place;
        toWorld = Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(place.Rotation)
            * Matrix4x4.CreateTranslation(place.Position);
        // pressed flat it has no inside to look into: no ray has a direction there
        if (!Matrix4x4.Invert(toWorld, out toLocal)) toLocal = default;
    }

    internal override bool Meet(Vector3 from, Vector3 direction, float length, Also also, out Hit hit)
    {
        hit = default;
        // the direction keeps its length in the world's measure, so distances need no translation
        if (cooked == null || !cooked.Ray(Vector3.Transform(from, toLocal), Vector3.TransformNormal(direction, toLocal), length,
            (also & Also.BackFaces) != 0, out var distance, out var triangle))
            return false;
        hit = HitAt(from, direction, distance, triangle);
        return true;
    }

    Hit HitAt(Vector3 from, Vector3 direction, float distance, int triangle)
    {
        // normals go by the inverse, turned over
        var normal = Vector3.TransformNormal(cooked!.NormalOf(triangle),
            Matrix4x4.Transpose(toLocal with { Translation = Vector3.Zero })).Normalised;
        return new Hit(this, from + direction * distance, normal, distance);
    }

    internal override int MeetAll(Vector3 from, Vector3 direction, float length, Also also, Span<Hit> hits)
    {
        if (cooked == null) return 0;
        var start = Vector3.Transform(from, toLocal);
        var way = Vector3.TransformNormal(direction, toLocal);
        var count = 0;
        var passed = 0f;
        while (count < hits.Length && passed < length
            && cooked.Ray(start + way * passed, way, length - passed, (also & Also.BackFaces) != 0, out var distance, out var triangle))
        {
            hits[count++] = HitAt(from, direction, passed + distance, triangle);
            passed += distance + 1e-3f;
        }
        return count;
    }

    internal override void Gather(in Bounds box, Triangles into) => cooked?.Gather(box.Transformed(toLocal), toWorld, mirrored, into);
}

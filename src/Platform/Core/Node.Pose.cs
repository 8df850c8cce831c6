using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

/// <summary>
/// The pose. Writing marks what hangs below as moved, reading works it out once: if a node is marked, everything below
/// it is marked too, so a second write costs nothing and long chains of bones stay cheap.
/// </summary>
public sealed partial class Node
{
    Vector3 localPosition;
    Quaternion localRotation = Quaternion.Identity;
    Vector3 localScale = Vector3.One;
    Matrix4x4 world = Matrix4x4.Identity;
    Quaternion worldRotation = Quaternion.Identity;
    bool moved = true;

    /// <summary>Neither it nor anything above it is scaled: its inverse is a turn and a shift.</summary>
    bool unscaled;

    bool reported;
    int poseVersion;

    /// <summary>Set by whoever must hear of every move (physics): the node then turns up in <see cref="World.Moved"/>.</summary>
    internal bool Watched { get; set; }

    /// <summary>Differs whenever the world pose has changed: a cheap "did it move since?".</summary>
    public int PoseVersion
    {
        get
        {
            if (moved) Refresh();
            return poseVersion;
        }
    }

    public Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            localPosition = value;
            MarkMoved();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            localRotation = Whole(value);
            MarkMoved();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            localScale = value;
            MarkMoved();
        }
    }

    public void SetLocalPose(Vector3 position, Quaternion rotation)
    {
        localPosition = position;
        localRotation = Whole(rotation);
        MarkMoved();
    }

    public Vector3 Position
    {
        get => ToWorld.Translation;
        set
        {
            localPosition = parent == null ? value : parent.PointToLocal(value);
            MarkMoved();
        }
    }

    public Quaternion Rotation
    {
        get
        {
            if (moved) Refresh();
            return worldRotation;
        }
        set
        {
            localRotation = Whole(parent == null ? value : Quaternion.Conjugate(parent.Rotation) * value);
            MarkMoved();
        }
    }

    /// <summary>The scale that the world sees; exact as long as no turned node hangs below an unevenly scaled one.</summary>
    public Vector3 Scale
    {
        get
        {
            var scale = localScale;
            for (var node = parent; node != null; node = node.parent) scale *= node.localScale;
            return scale;
        }
    }

    public void SetPose(Vector3 position, Quaternion rotation)
    {
        if (parent == null)
        {
            localPosition = position;
            localRotation = Whole(rotation);
        }
        else
        {
            localPosition = parent.PointToLocal(position);
            localRotation = Whole(Quaternion.Conjugate(parent.worldRotation) * rotation);
        }
        MarkMoved();
    }

    /// <summary>Row vectors: <c>Vector3.Transform(point, node.ToWorld)</c>.</summary>
    public ref readonly Matrix4x4 ToWorld
    {
        get
        {
            if (moved) Refresh();
            return ref world;
        }
    }

    public Matrix4x4 ToLocal => ToWorld.Inverted;

    public Vector3 PointToWorld(Vector3 point) => Vector3.Transform(point, ToWorld);

    public Vector3 PointToLocal(Vector3 point)
    {
        if (moved) Refresh();
        return unscaled ? Vector3.Transform(point - world.Translation, Quaternion.Conjugate(worldRotation))
            : Vector3.Transform(point, ToLocal);
    }

    /// <summary>Turned, not scaled.</summary>
    public Vector3 DirectionToWorld(Vector3 direction) => Vector3.Transform(direction, Rotation);

    public Vector3 DirectionToLocal(Vector3 direction) => Vector3.Transform(direction, Quaternion.Conjugate(Rotation));

    public Vector3 Right => Rotation.Right;
    public Vector3 Up => Rotation.Up;
    public Vector3 Forward => Rotation.Forward;

    /// <summary>What is turned a little further every frame would grow or shrink by its rounding, within hours.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Quaternion Whole(Quaternion rotation)
    {
        var square = rotation.LengthSquared();
        return MathF.Abs(square - 1) < 1e-5f || square == 0 ? rotation : rotation * (1 / MathF.Sqrt(square));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    void MarkMoved()
    {
        if (!moved) MarkTree();
    }

    void MarkTree()
    {
        moved = true;
        if (Watched && !reported)
        {
            reported = true;
            World.Moved.Add(this);
        }
        foreach (var child in children)
            if (!child.moved)
                child.MarkTree();
    }

    internal void MoveHandled() => reported = false;

    /// <summary>Physics puts the node somewhere in the world: what hangs below hears of it, physics itself needn't.</summary>
    internal void Place(Vector3 position, Quaternion rotation)
    {
        var before = reported;
        reported = true;
        SetPose(position, rotation);
        reported = before;
        // a marked node tells of no further moves, so its pose is worked out at once
        if (localScale != Vector3.One || (parent != null && !parent.unscaled))
        {
            Refresh();
            return;
        }
        world = Matrices.Pose(position, rotation, Vector3.One);
        worldRotation = rotation;
        unscaled = true;
        moved = false;
        poseVersion++;
    }

    void Refresh()
    {
        if (parent is { moved: true }) parent.Refresh();
        worldRotation = parent == null ? localRotation : parent.worldRotation * localRotation;
        unscaled = localScale == Vector3.One && (parent == null || parent.unscaled);
        // written once, in one piece: another thread that works it out too must not meet half of it
        if (parent == null) world = Matrices.Pose(localPosition, localRotation, localScale);
        else if (unscaled) world = Matrices.Pose(Vector3.Transform(localPosition, parent.world), worldRotation, Vector3.One);
        else world = Matrices.Pose(localPosition, localRotation, localScale) * parent.world;
        moved = false;
        poseVersion++;
    }
}

using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>What code moved or changed is looked at once, before the next query or step.</summary>
public static partial class Physics
{
    /// <summary>A collider's shape or place changed: looked at before the next query.</summary>
    internal static void Changed(Collider collider)
    {
        if (collider.Stale) return;
        collider.Stale = true;
        touched.Add(collider);
    }

    /// <summary>
    /// Takes in everything that code moved or changed, in one go. Queries on the main thread do it by themselves; call it
    /// before worker threads ask.
    /// </summary>
    public static void Synchronise()
    {
        if (World.Moved.Count + touched.Count == 0 || synchronising || Environment.CurrentManagedThreadId != MainThread) return;
        synchronising = true;
        using var piece = Delays.Of("solid things come or move");
        BeginMany(World.Moved.Count);
        for (var i = 0; i < World.Moved.Count; i++)
        {
            var node = World.Moved[i];
            node.MoveHandled();
            // worked out now, so that the next write is heard again
            _ = node.ToWorld;
            if (node.Dead) continue;
            foreach (var component in node.Components)
            {
                if (component is Body { Slot: >= 0 } body) Follow(body);
                else if (component is Collider { Slot: >= 0 } collider) Follow(collider);
            }
        }
        World.Moved.Clear();
        EndMany();

        crowd = touched.Count > Crowd;
        for (var i = 0; i < touched.Count; i++)
        {
            var collider = touched[i];
            collider.Stale = false;
            if (collider.Slot >= 0) Fit(collider);
        }
        touched.Clear();
        if (crowd) standing.Rebuild();
        crowd = false;
        synchronising = false;
    }

    static bool synchronising;

    /// <summary>When so many come at once, as with a battlefield, their tree is built once, and well, at the end.</summary>
    const int Crowd = 200;

    static bool crowd;

    /// <summary>Code moved the node of a body: what it left alone stays where physics has it, not where it was drawn.</summary>
    static void Follow(Body body)
    {
        if (body.Above != body.Node.Parent) Nest(body);
        var (position, rotation) = (body.Node.Position, body.Node.Rotation);
        var stayed = Vector3.DistanceSquared(position, body.Written.Position) < 1e-8f;
        var kept = MathF.Abs(Quaternion.Dot(rotation, body.Written.Rotation)) > 0.9999999f;
        if (stayed && kept) return;
        Place(body, new Pose(stayed ? body.Now.Position : position, kept ? body.Now.Rotation : rotation));
        body.Written = new Pose(position, rotation);
    }

    static void Follow(Collider collider)
    {
        var carrier = collider.carrier;
        if (carrier != null && carrier.Node == collider.Node)
        {
            // the body takes it along; only another size matters
            if (!SameScale(collider)) Changed(collider);
            return;
        }
        if (carrier != CarrierOf(collider))
        {
            carrier?.Colliders.Remove(collider);
            if (carrier != null) carrier.MassStale = true;
            collider.carrier = CarrierOf(collider);
            collider.carrier?.Colliders.Add(collider);
        }
        else if (carrier != null && SameScale(collider))
        {
            // carried along with the body, or moved upon it?
            var inner = InnerOf(collider, carrier);
            if (Vector3.DistanceSquared(inner.Position, collider.Inner.Position) < 1e-7f
                && MathF.Abs(Quaternion.Dot(inner.Rotation, collider.Inner.Rotation)) > 0.999999f) return;
        }
        Changed(collider);
    }

    static bool SameScale(Collider collider) =>
        Vector3.DistanceSquared(ScaleOf(collider.Node), collider.Scale) < 1e-8f * collider.Scale.LengthSquared();

    static Vector3 ScaleOf(Node node)
    {
        ref readonly var matrix = ref node.ToWorld;
        var (x, y, z) = (new Vector3(matrix.M11, matrix.M12, matrix.M13), new Vector3(matrix.M21, matrix.M22, matrix.M23),
            new Vector3(matrix.M31, matrix.M32, matrix.M33));
        // a mirror in any direction: say it of x
        var side = Vector3.Dot(Vector3.Cross(x, y), z) < 0 ? -1 : 1;
        return new Vector3(x.Length() * side, y.Length(), z.Length());
    }

    static Pose InnerOf(Collider collider, Body carrier)
    {
        var node = collider.Node;
        var carrierNode = carrier.Node;
        var turn = Quaternion.Conjugate(carrierNode.Rotation);
        var place = new Pose(Vector3.Transform(node.Position - carrierNode.Position, turn), turn * node.Rotation);
        return place * collider.Offset;
    }

    /// <summary>Works out a collider's shape and puts it in its tree.</summary>
    static void Fit(Collider collider)
    {
        var slot = collider.Slot;
        var before = collider.Around;
        var body = collider.carrier;
        Measure(collider);
        if (body != null)
        {
            body.MassStale = true;
            Forget(body);
        }
        if (collider.Lost) Log.Warn($"{collider} is nowhere: it has no place or no size");

        var (tree, other) = body != null ? (moving, standing) : (standing, moving);
        if (other.Holds(slot)) other.Remove(slot);
        var known = tree.Holds(slot);
        if (known) tree.Change(slot, collider.Around);
        else if (crowd && tree == standing) tree.AddLoose(slot, collider.Around);
        else tree.Add(slot, collider.Around);

        // a dynamic body takes those along that lie on it
        if (body is { Kinematic: false }) return;
        if (known) WakeAround(before);
        WakeAround(collider.Around);
    }

    static void Measure(Collider collider)
    {
        var node = collider.Node;
        collider.Scale = ScaleOf(node);
        collider.Offset = collider.Measure(collider.Scale);
        if (collider.carrier is { } body)
        {
            collider.Inner = InnerOf(collider, body);
            collider.Place = body.Now * collider.Inner;
        }
        else collider.Place = new Pose(node.Position, node.Rotation) * collider.Offset;
        collider.Around = BoxOf(collider);
    }

    /// <summary>Far below everything.</summary>
    static readonly Pose Nowhere = new(new Vector3(0, -100_000, 0), Quaternion.Identity);

    /// <summary>A single box of "not a number" would spoil the tree for all others.</summary>
    static Bounds BoxOf(Collider collider)
    {
        var box = collider.BoxAt(collider.Place);
        collider.Lost = !float.IsFinite((box.Max - box.Min).LengthSquared());
        if (!collider.Lost) return box;
        var apart = Nowhere.Position with { X = collider.Slot };
        return new Bounds(apart, apart);
    }

    /// <summary>Says so when it isn't.</summary>
    internal static bool IsPlace(Body body, in Pose pose)
    {
        if (float.IsFinite(pose.Position.LengthSquared() + pose.Rotation.LengthSquared())) return true;
        Log.Warn($"{body}: there is no place {pose.Position}");
        return false;
    }

    /// <summary>Part of a standing surface changed by itself.</summary>
    internal static void Changed(Collider collider, in Bounds where)
    {
        Synchronise();
        collider.Around = BoxOf(collider);
        if (standing.Holds(collider.Slot)) standing.Change(collider.Slot, collider.Around);
        WakeAround(where);
    }

    /// <summary>Puts a body somewhere at once, with all it carries.</summary>
    internal static void Place(Body body, in Pose pose)
    {
        if (!IsPlace(body, pose)) return;
        body.Settle();
        // what slept on it must fall
        if (body.Kinematic) WakeAround(body);
        else Forget(body);
        body.Now = pose;
        body.Before = pose;
        body.Goal = null;
        body.Parked = null;
        ref var data = ref body.Rigid!.Data;
        data.Orientation = pose.Rotation;
        data.Position = pose.ToWorld(body.Middle);
        foreach (var joint in CollectionsMarshal.AsSpan(body.Joints)) joint.Feel(body);
        Carry(body);
    }

    /// <summary>Colliders follow their body.</summary>
    static void Carry(Body body)
    {
        foreach (var collider in CollectionsMarshal.AsSpan(body.Colliders))
        {
            if (collider.Stale) continue;
            collider.Place = body.Now * collider.Inner;
            collider.Around = BoxOf(collider);
            if (many) moving.Shift(collider.Slot, collider.Around);
            else moving.Change(collider.Slot, collider.Around);
        }
    }

    /// <summary>So many move that the tree is better put right once, at the end.</summary>
    static bool many;

    static void BeginMany(int count) => many = count > 40;

    static void EndMany()
    {
        if (many) moving.Tighten();
        many = false;
    }

    /// <summary>Contacts that a body had may not hold any more: they are found anew.</summary>
    internal static void Forget(Body body)
    {
        if (body.Rigid == null) return;
        body.Rigid.ClearContactCache();
        if (!body.Kinematic) body.WakeUp();
    }

    /// <summary>Something that stood here has gone, come or changed: what lay on it must feel that.</summary>
    public static void WakeAround(in Bounds where)
    {
        if (moving.Count == 0) return;
        foreach (var slot in moving.Find(where.Grown(0.05f)))
            if (colliders[slot]!.carrier is { Kinematic: false } body)
                Forget(body);
    }
}

using System.Runtime.InteropServices;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>
/// Rigid bodies, joints, muscles and queries. Jitter2 solves; which things touch, and what a ray meets, is found here:
/// colliders lie in two trees, one for what stands and one for what moves.
/// </summary>
public static partial class Physics
{
    internal const int Substeps = 4;

    internal static readonly Jitter2.World Solver = new() { SubstepCount = Substeps, SolverIterations = (4, 2) };

    static readonly int mainThread = Environment.CurrentManagedThreadId;

    static Physics()
    {
        Solver.PreSubStep += time => PushWheels(time.SubstepDt);
        Solver.PostSubStep += _ => SumImpulses();
    }

    // ---- what there is ----

    static Collider?[] colliders = new Collider?[1024];
    static int colliderCount;
    static readonly Stack<int> freeSlots = [];
    static readonly BoxTree standing = new();
    static readonly BoxTree moving = new();
    static readonly List<Collider> touched = [];

    static readonly List<Body> bodies = [];
    internal static readonly List<Body> Pushed = [];

    /// <summary>Metres a second, each second.</summary>
    public static Vector3 Gravity
    {
        get => Solver.Gravity;
        set => Solver.Gravity = value;
    }

    public static int BodyCount => bodies.Count;
    public static int ColliderCount => colliderCount - freeSlots.Count;

    // ---- layers ----

    public const uint AllLayers = uint.MaxValue;

    static readonly uint[] collides = [.. Enumerable.Repeat(AllLayers, 32)];

    /// <summary>Do things on these two layers bump into each other?</summary>
    public static void SetCollides(int layer, int other, bool yes)
    {
        foreach (var (a, b) in ((int, int)[])[(layer, other), (other, layer)])
            collides[a] = yes ? collides[a] | 1u << b : collides[a] & ~(1u << b);
        foreach (var body in bodies) Forget(body);
    }

    /// <summary>A bit for each layer that things on this one bump into.</summary>
    public static uint CollidesWith(int layer) => collides[layer];

    // ---- pairs that never touch ----

    static readonly HashSet<(ulong, ulong)> ignored = [];
    static readonly HashSet<ulong> ignorant = [];

    /// <summary>Lets two colliders pass through one another, or not any more. Forgotten when either is destroyed.</summary>
    public static void Ignore(Collider a, Collider b, bool yes = true)
    {
        if (!a || !b || a == b) return;
        var pair = Pair(a, b);
        if (yes)
        {
            if (!ignored.Add(pair)) return;
            ignorant.Add(pair.Item1);
            ignorant.Add(pair.Item2);
        }
        else if (!ignored.Remove(pair)) return;
        if (a.Body) Forget(a.Body);
        if (b.Body) Forget(b.Body);
    }

    public static bool Ignored(Collider a, Collider b) => ignored.Contains(Pair(a, b));

    static (ulong, ulong) Pair(Collider a, Collider b) => a.Serial < b.Serial ? (a.Serial, b.Serial) : (b.Serial, a.Serial);

    internal static void Gone(Collider collider)
    {
        if (ignorant.Remove(collider.Serial)) ignored.RemoveWhere(pair => pair.Item1 == collider.Serial || pair.Item2 == collider.Serial);
    }

    // ---- coming and going ----

    internal static void Add(Collider collider)
    {
        if (!freeSlots.TryPop(out var slot)) slot = colliderCount++;
        if (slot >= colliders.Length) Array.Resize(ref colliders, slot * 2);
        colliders[slot] = collider;
        collider.Slot = slot;
        collider.Node.Watched = true;
        _ = collider.Node.ToWorld;
        collider.carrier = CarrierOf(collider);
        collider.carrier?.Colliders.Add(collider);
        Changed(collider);
    }

    internal static void Remove(Collider collider)
    {
        var slot = collider.Slot;
        if (slot < 0) return;
        if (collider.carrier is { } body)
        {
            body.Colliders.Remove(collider);
            body.MassStale = true;
            Forget(body);
        }
        else if (standing.Holds(slot)) WakeAround(collider.Around);
        if (standing.Holds(slot)) standing.Remove(slot);
        if (moving.Holds(slot)) moving.Remove(slot);
        colliders[slot] = null;
        freeSlots.Push(slot);
        collider.Slot = -1;
        collider.carrier = null;
    }

    static Body? CarrierOf(Collider collider)
    {
        for (var node = collider.Node; node != null; node = node.Parent)
            if (node.Get<Body>() is { Slot: >= 0 } body)
                return body;
        return null;
    }

    internal static void Add(Body body)
    {
        var rigid = body.Rigid = Solver.CreateRigidBody();
        rigid.Tag = body;
        body.Slot = bodies.Count;
        bodies.Add(body);
        Nest(body);
        body.Node.Watched = true;
        var pose = new Pose(body.Node.Position, body.Node.Rotation);
        (body.Now, body.Before, body.Written) = (pose, pose, pose);
        rigid.Position = pose.Position;
        rigid.Orientation = pose.Rotation;
        rigid.MotionType = body.Kinematic ? MotionType.Kinematic : MotionType.Dynamic;
        rigid.AffectedByGravity = body.Gravity;
        body.ApplyDrag();
        body.ApplySleep();
        body.MassStale = true;
        if (!body.Kinematic) body.CatchUp();

        // colliders that were here first
        foreach (var collider in body.Node.GetAllBelow<Collider>())
        {
            if (collider.Slot < 0 || CarrierOf(collider) != body || collider.carrier == body) continue;
            collider.carrier?.Colliders.Remove(collider);
            collider.carrier = body;
            body.Colliders.Add(collider);
            Changed(collider);
        }
        foreach (var joint in body.Joints) joint.TryConnect();
    }

    internal static void Remove(Body body)
    {
        if (body.Rigid == null) return;
        foreach (var joint in body.Joints) joint.Disconnect();
        Solver.Remove(body.Rigid);
        body.Rigid = null;
        var last = bodies[^1];
        bodies[body.Slot] = last;
        last.Slot = body.Slot;
        bodies.RemoveAt(bodies.Count - 1);
        body.Slot = -1;
        if (body.Nested) nested.Remove(body);
        body.Nested = false;
        if (body.Pushed) Pushed.Remove(body);
        body.Pushed = false;
        (body.ForceNow, body.TorqueNow, body.Goal, body.Dozing) = (Vector3.Zero, Vector3.Zero, null, false);

        // what it carried stands still from now on
        foreach (var collider in body.Colliders)
        {
            collider.carrier = CarrierOf(collider);
            collider.carrier?.Colliders.Add(collider);
            Changed(collider);
        }
        body.Colliders.Clear();
    }

    /// <summary>Notes whether another body's node is above this one.</summary>
    static void Nest(Body body)
    {
        body.Above = body.Node.Parent;
        var now = body.Above?.GetAbove<Body>() != null;
        if (now == body.Nested) return;
        body.Nested = now;
        if (now) nested.Add(body);
        else nested.Remove(body);
    }

    static readonly List<Body> nested = [];

    internal static void Join(Joint joint)
    {
        if (!joint.On || joint.Own is not { } own) return;
        if (!own.Joints.Contains(joint)) own.Joints.Add(joint);
        if (joint.To && !joint.To.Joints.Contains(joint)) joint.To.Joints.Add(joint);
        joint.TryConnect();
    }

    // ---- changes by code ----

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
        if (World.Moved.Count + touched.Count == 0 || synchronising || Environment.CurrentManagedThreadId != mainThread) return;
        synchronising = true;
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

        for (var i = 0; i < touched.Count; i++)
        {
            var collider = touched[i];
            collider.Stale = false;
            if (collider.Slot >= 0) Fit(collider);
        }
        touched.Clear();
        synchronising = false;
    }

    static bool synchronising;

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
            if (Vector3.DistanceSquared(inner.Position, collider.Inner.Position) < 1e-7f && MathF.Abs(Quaternion.Dot(inner.Rotation, collider.Inner.Rotation)) > 0.999999f) return;
        }
        Changed(collider);
    }

    static bool SameScale(Collider collider) => Vector3.DistanceSquared(ScaleOf(collider.Node), collider.Scale) < 1e-8f * collider.Scale.LengthSquared();

    static Vector3 ScaleOf(Node node)
    {
        ref readonly var matrix = ref node.ToWorld;
        var (x, y, z) = (new Vector3(matrix.M11, matrix.M12, matrix.M13), new Vector3(matrix.M21, matrix.M22, matrix.M23), new Vector3(matrix.M31, matrix.M32, matrix.M33));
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
        var node = collider.Node;
        collider.Scale = ScaleOf(node);
        collider.Offset = collider.Measure(collider.Scale);
        var slot = collider.Slot;
        if (collider.carrier is { } body)
        {
            collider.Inner = InnerOf(collider, body);
            collider.Place = body.Now * collider.Inner;
            collider.Around = collider.BoxAt(collider.Place);
            if (standing.Holds(slot)) standing.Remove(slot);
            if (moving.Holds(slot)) moving.Change(slot, collider.Around);
            else moving.Add(slot, collider.Around);
            body.MassStale = true;
            Forget(body);
            return;
        }
        var before = collider.Around;
        var stood = standing.Holds(slot);
        collider.Place = new Pose(node.Position, node.Rotation) * collider.Offset;
        collider.Around = collider.BoxAt(collider.Place);
        if (moving.Holds(slot)) moving.Remove(slot);
        if (stood)
        {
            standing.Change(slot, collider.Around);
            WakeAround(before);
        }
        else standing.Add(slot, collider.Around);
        WakeAround(collider.Around);
    }

    /// <summary>Part of a standing surface changed by itself.</summary>
    internal static void Changed(Collider collider, in Bounds where)
    {
        Synchronise();
        collider.Around = collider.BoxAt(collider.Place);
        if (standing.Holds(collider.Slot)) standing.Change(collider.Slot, collider.Around);
        WakeAround(where);
    }

    /// <summary>Puts a body somewhere at once, with all it carries.</summary>
    internal static void Place(Body body, in Pose pose)
    {
        if (!float.IsFinite(pose.Position.LengthSquared() + pose.Rotation.LengthSquared()))
        {
            Log.Warn($"{body} stays: there is no place {pose.Position}");
            return;
        }
        body.Settle();
        if (body.Kinematic) WakeWhereItStood(body);
        else Forget(body);
        (body.Now, body.Before, body.Goal) = (pose, pose, null);
        ref var data = ref body.Rigid!.Data;
        (data.Orientation, data.Position) = (pose.Rotation, pose.ToWorld(body.Middle));
        foreach (var joint in CollectionsMarshal.AsSpan(body.Joints)) joint.Feel(body);
        Carry(body);
    }

    /// <summary>What slept on a body that code takes away must fall.</summary>
    static void WakeWhereItStood(Body body)
    {
        if (!sleepers) return;
        foreach (var own in CollectionsMarshal.AsSpan(body.Colliders))
            foreach (var slot in moving.Find(own.Around.Grown(0.02f)))
                if (colliders[slot]!.carrier is { Kinematic: false, Asleep: true } sleeper && Meets(own, colliders[slot]!))
                    sleeper.WakeUp();
    }

    /// <summary>Colliders follow their body.</summary>
    static void Carry(Body body)
    {
        foreach (var collider in CollectionsMarshal.AsSpan(body.Colliders))
        {
            if (collider.Stale) continue;
            collider.Place = body.Now * collider.Inner;
            collider.Around = collider.BoxAt(collider.Place);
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

    // ---- one step ----

    /// <summary>Before the step callbacks: nodes stand where physics has them, not where they were drawn.</summary>
    internal static void BeginStep()
    {
        Synchronise();
        foreach (var body in CollectionsMarshal.AsSpan(bodies))
            if (body.Shown)
            {
                body.Shown = false;
                Write(body, body.Now);
            }
        WriteNested();
    }

    /// <summary>One step of the whole world, after the step callbacks.</summary>
    internal static void Simulate(float seconds)
    {
        Synchronise();
        if (seconds != dragFor)
        {
            dragFor = seconds;
            foreach (var body in bodies) body.ApplyDrag();
        }
        standing.Tidy();
        // a thousand boxes that wander make a poor tree after a while
        if (++steps % 16 == 0) moving.Rebuild();

        foreach (var body in CollectionsMarshal.AsSpan(bodies))
        {
            if (body.MassStale) body.Settle();
            if (body.Kinematic) Steer(body, seconds);
        }
        FeelGround();
        foreach (var body in Pushed)
        {
            ref var data = ref body.Rigid!.Data;
            var substep = seconds / Substeps;
            data.DeltaVelocity += (JVector)(body.ForceNow * (substep / body.Mass));
            data.DeltaAngularVelocity += substep * JVector.Transform(body.TorqueNow, data.InverseInertiaWorld);
            (body.ForceNow, body.TorqueNow, body.Pushed) = (Vector3.Zero, Vector3.Zero, false);
        }
        Pushed.Clear();

        FindContacts(seconds);
        Solver.Step(seconds);

        BeginMany(bodies.Count);
        foreach (var body in CollectionsMarshal.AsSpan(bodies))
        {
            body.Before = body.Now;
            var rigid = body.Rigid!;
            ref var data = ref rigid.Data;
            if (body.Kinematic)
            {
                if (body.Goal == null) continue;
                // there to the hair, however the way was cut into pieces
                body.Now = body.Goal.Value;
                body.Goal = null;
                data.Position = body.Now.ToWorld(body.Middle);
                data.Orientation = body.Now.Rotation;
            }
            else
            {
                if (!data.IsActive) continue;
                body.Dozing = false;
                Vector3 spin = data.AngularVelocity;
                if (spin.LengthSquared() > body.FastestSpin * body.FastestSpin) data.AngularVelocity = spin * (body.FastestSpin / spin.Length());
                if (!IsSound(data))
                {
                    Revive(body);
                    continue;
                }
                Quaternion rotation = data.Orientation;
                body.Now = new Pose((Vector3)data.Position - Vector3.Transform(body.Middle, rotation), rotation);
            }
            Carry(body);
            Write(body, body.Now);
        }
        EndMany();
        WriteNested();
        TellContacts();
    }

    static bool IsSound(in RigidBodyData data) =>
        float.IsFinite(data.Position.LengthSquared() + data.Velocity.LengthSquared() + data.AngularVelocity.LengthSquared() + data.Orientation.LengthSquared());

    /// <summary>A push by "not a number" would spread to all that touch the body and never end: back to where it was.</summary>
    static void Revive(Body body)
    {
        Log.Warn($"{body} was pushed out of all numbers and put back");
        body.Stop();
        Place(body, body.Now);
    }

    static int steps;

    /// <summary>The length of step that the library's damping was worked out for.</summary>
    static float dragFor;

    /// <summary>A kinematic body on its way has a speed, so that it pushes and carries.</summary>
    static void Steer(Body body, float seconds)
    {
        if (body.Goal is { } goal)
        {
            var turn = goal.Rotation * Quaternion.Conjugate(body.Now.Rotation);
            if (turn.W < 0) turn = -turn;
            var axis = new Vector3(turn.X, turn.Y, turn.Z);
            var size = axis.Length();
            var spin = size > 1e-6f ? axis * (2 * MathF.Atan2(size, turn.W) / (size * seconds)) : axis * (2 / seconds);
            body.Rigid!.Velocity = (goal.ToWorld(body.Middle) - body.Now.ToWorld(body.Middle)) / seconds;
            body.Rigid.AngularVelocity = spin;
            body.HadGoal = true;
        }
        else if (body.HadGoal)
        {
            body.HadGoal = false;
            body.Stop();
        }
    }

    /// <summary>Physics moves a node: all below it go along, and nobody takes it for a move by code.</summary>
    internal static void Write(Body body, in Pose pose)
    {
        body.Node.Place(pose.Position, pose.Rotation);
        body.Written = pose;
    }

    /// <summary>Writes drawn poses to the nodes, mixed between the last two steps.</summary>
    internal static void ShowPoses(float between)
    {
        Synchronise();
        foreach (var body in CollectionsMarshal.AsSpan(bodies))
        {
            if (!body.Interpolated || body.Before == body.Now) continue;
            body.Shown = true;
            Write(body, new Pose(Vector3.Lerp(body.Before.Position, body.Now.Position, between), Quaternion.Slerp(body.Before.Rotation, body.Now.Rotation, between)));
        }
        WriteNested();
    }

    /// <summary>Dynamic bodies below other bodies' nodes were shifted with them: back to their own places.</summary>
    static void WriteNested()
    {
        foreach (var body in nested)
            if (!body.Kinematic)
                Write(body, body.Written);
    }
}

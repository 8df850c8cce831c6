/*
 * Keeps the books of the physics world: the Jitter2 world, the slots of colliders, the two trees,
 * the list of bodies and the pairs that ignore each other. Add and Remove keep these in step with
 * the nodes: a collider belongs to the nearest body in the world at or above its node, its
 * carrier, and is handed on when bodies come and go. The static constructor hooks the work between
 * substeps into the solver, so Solver.Step also drives wheels, impulses and kinematic bodies.
 */
namespace Lorvex.Platform;

/// <summary>
/// Rigid bodies, joints, muscles and queries. Jitter2 solves; which things touch, and what a ray meets, is found here:
/// colliders lie in two trees, one for what stands and one for what moves.
/// </summary>
public static partial class Physics
{
    /// <summary>
    /// Simulate divides by this too when it turns forces into changes of speed: a step of 0.02 s
    /// has substeps of 0.005 s. Both must use the same number.
    /// </summary>
    internal const int Substeps = 4;

    internal static readonly Jitter2.World Solver = new() { SubstepCount = Substeps, SolverIterations = (4, 2) };

    internal static int MainThread = Environment.CurrentManagedThreadId;

    static Physics()
    {
        // Handlers run in the order they are added: impulses are summed before Glide moves the
        // kinematic bodies.
        Solver.PreSubStep += time => PushWheels(time.SubstepDt);
        Solver.PostSubStep += _ => SumImpulses();
        Solver.PostSubStep += time => Glide(time.SubstepDt);
        Task.Run(WarmUp);
    }

    // ---- what there is ----

    static Collider?[] colliders = new Collider?[1024];
    /// <summary>
    /// Slots ever handed out, not colliders alive: with 10 handed out and 3 free again,
    /// ColliderCount is 7.
    /// </summary>
    static int colliderCount;
    static readonly Stack<int> freeSlots = [];
    static readonly BoxTree standing = new();
    static readonly BoxTree moving = new();
    static readonly List<Collider> touched = [];

    static readonly List<Body> bodies = [];
    /// <summary>
    /// Bodies with a force or torque waiting; Simulate turns these into speed and empties the list.
    /// A body's own Pushed flag goes with its place in here.
    /// </summary>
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

    // ---- pairs that never touch ----

    static readonly HashSet<(ulong, ulong)> ignored = [];
    /// <summary>
    /// Serials that were put into an ignored pair. It spares Gone the search through all pairs for
    /// the others; a serial may stay after its pair is lifted, which costs one search that finds
    /// nothing.
    /// </summary>
    static readonly HashSet<ulong> ignorant = [];

    /// <summary>Lets two colliders pass through one another, or not any more. Forgotten when either is destroyed.</summary>
    public static void Ignore(Collider a, Collider b, bool yes = true)
    {
        if (!a || !b || a == b) return;
        var pair = Pair(a, b);
        if (yes)
        {
            // A pair that is already as wished changes nothing, so nothing needs to be forgotten.
            if (!ignored.Add(pair)) return;
            ignorant.Add(pair.Item1);
            ignorant.Add(pair.Item2);
        }
        else if (!ignored.Remove(pair)) return;
        if (a.Body) Forget(a.Body);
        if (b.Body) Forget(b.Body);
    }

    /// <summary>
    /// The smaller serial comes first: 7 with 3 and 3 with 7 are both (3, 7), one entry in the set.
    /// </summary>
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
        // Such a collider has its slot but no carrier yet, and hasn't gone through Changed.
        if (collider.AwaitedAt == collider.Node.PoseVersion) return;
        collider.carrier = CarrierOf(collider);
        collider.carrier?.Colliders.Add(collider);
        Changed(collider);
    }

    internal static void Remove(Collider collider)
    {
        var slot = collider.Slot;
        // Without a slot it isn't in the world, so a second call does nothing.
        if (slot < 0) return;
        if (collider.carrier is { } body)
        {
            body.Colliders.Remove(collider);
            body.MassStale = true;
            Forget(body);
        }
        // True for colliders without a carrier and for those of kinematic bodies: others may rest
        // on them.
        if (collider.carrier is not { Kinematic: false }) WakeAround(collider.Around);
        if (standing.Holds(slot)) standing.Remove(slot);
        if (moving.Holds(slot)) moving.Remove(slot);
        colliders[slot] = null;
        // The next Add may take this slot at once, so by now neither tree may hold it.
        freeSlots.Push(slot);
        collider.Slot = -1;
        collider.carrier = null;
    }

    /// <summary>
    /// Goes up from the collider's own node. Bodies with a negative slot aren't in the world and
    /// are passed over.
    /// </summary>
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
        if (!IsPlace(body, pose)) pose = Nowhere;
        body.Now = pose;
        // The same as Now, so ShowPoses has nothing to mix before the first step.
        body.Before = pose;
        body.Written = pose;
        rigid.Position = pose.Position;
        rigid.Orientation = pose.Rotation;
        rigid.MotionType = Body.KindOf(body.Kinematic);
        rigid.AffectedByGravity = body.Gravity;
        body.ApplyDrag();
        body.ApplySleep();
        body.MassStale = true;
        if (!body.Kinematic) body.CatchUp();

        // colliders that were here first
        foreach (var collider in body.Node.GetAllBelow<Collider>())
        {
            // Takes only colliders for which this body is now the nearest one; those of a body
            // further down stay there.
            if (collider.Slot < 0 || CarrierOf(collider) != body || collider.carrier == body) continue;
            collider.carrier?.Colliders.Remove(collider);
            collider.carrier = body;
            body.Colliders.Add(collider);
            Changed(collider);
        }
        // Comes last, when the body has its rigid body and its slot. Join tries as well, so joint
        // and body may come in either order.
        foreach (var joint in body.Joints) joint.TryConnect();
    }

    internal static void Remove(Body body)
    {
        if (body.Rigid == null) return;
        foreach (var joint in body.Joints) joint.Disconnect();
        Solver.Remove(body.Rigid);
        body.Rigid = null;
        // The last body fills the gap: of five, removing slot 1 moves the one from slot 4 there.
        // If the body is itself the last, this writes its slot once more, so the -1 has to come
        // after.
        var last = bodies[^1];
        bodies[body.Slot] = last;
        last.Slot = body.Slot;
        bodies.RemoveAt(bodies.Count - 1);
        body.Slot = -1;
        if (body.Nested) nested.Remove(body);
        body.Nested = false;
        if (body.Pushed) Pushed.Remove(body);
        body.Pushed = false;
        body.ForceNow = Vector3.Zero;
        body.TorqueNow = Vector3.Zero;
        body.Goal = null;
        body.Dozing = false;

        // what it carried stands still from now on
        foreach (var collider in body.Colliders)
        {
            // The body's slot is already -1, so CarrierOf finds one further up or none, and the
            // list being walked isn't added to.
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
        // Only a change touches the list, so a body is in it once at most.
        if (now == body.Nested) return;
        body.Nested = now;
        if (now) nested.Add(body);
        else nested.Remove(body);
    }

    static readonly List<Body> nested = [];

    internal static void Join(Joint joint)
    {
        if (!joint.On || joint.Own is not { } own) return;
        // May be called again for the same joint: each body lists it once.
        if (!own.Joints.Contains(joint)) own.Joints.Add(joint);
        if (joint.To != null && !joint.To.Joints.Contains(joint)) joint.To.Joints.Add(joint);
        joint.TryConnect();
    }
}

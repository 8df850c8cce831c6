namespace Lorvex.Platform;

/// <summary>
/// What is there? From any thread, without garbage. Only the caller's mask decides about layers. A shape on its way meets
/// what it runs into, not what it starts in; asked for everything, it reports that too: at distance 0 and without a point.
/// </summary>
public static partial class Physics
{
    // ---- when ----

    /// <summary>
    /// What there is at this moment: for work that asks for so long on other threads that frames must go on meanwhile.
    /// </summary>
    public sealed class Moment
    {
        internal readonly BoxTree Standing, Moving = new();
        internal Collider?[] Colliders;

        /// <summary>On any thread: memory for so many solid things may take longer than a frame to come.</summary>
        public Moment(int room)
        {
            Standing = new(room);
            Colliders = new Collider?[room];
        }

        /// <summary>Now. Main thread only.</summary>
        public void Note()
        {
            Synchronise();
            Standing.Copy(standing);
            Moving.Copy(moving);
            if (Colliders.Length < colliderCount) Colliders = new Collider?[colliderCount];
            colliders.AsSpan(0, colliderCount).CopyTo(Colliders);
        }

        /// <summary>Until it is disposed of, all that this thread asks is answered as of then.</summary>
        public Asking Ask()
        {
            moment = this;
            return default;
        }

        public readonly ref struct Asking
        {
            public void Dispose() => moment = null;
        }
    }

    /// <summary>None: it is asked what there is now.</summary>
    [ThreadStatic] static Moment? moment;

    // ---- along a way ----

    /// <summary>The nearest thing on a ray; with <paramref name="fits"/> the nearest that fits.</summary>
    public static bool Ray(Vector3 from, Vector3 direction, float length, out Hit hit, uint layers = AllLayers, Also also = Also.Nothing,
        Predicate<Hit>? fits = null)
    {
        hit = default;
        return new Cast(from, direction, length, layers, also, fits, new Span<Hit>(ref hit)).Run() > 0;
    }

    /// <summary>Something on a ray that no body carries: whichever is found first, not always the nearest.</summary>
    public static Collider? Standing(Vector3 from, Vector3 direction, float length, uint layers = AllLayers)
    {
        Hit hit = default;
        var found = new Cast(from, direction, length, layers, Also.Nothing, null, new Span<Hit>(ref hit)) { AnyStanding = true }.Run() > 0;
        return found ? hit.Collider : null;
    }

    /// <summary>Is this on a ray? What was switched off is on none.</summary>
    public static bool Blocked(Collider by, Vector3 from, Vector3 direction, float length) =>
        by.Slot >= 0 && by.Meet(from, direction.Normalised, length, Also.Nothing, out var hit) && hit.Distance <= length;

    /// <summary>
    /// Is one of these on a ray? For dozens of short looks from one place, around which <see cref="FindStanding"/> has looked once.
    /// </summary>
    public static bool Blocked(List<Collider> among, Vector3 from, Vector3 direction, float length)
    {
        direction = direction.Normalised;
        var line = new BoxRay(from, direction);
        foreach (var solid in among)
            if (line.Enter(solid.Around.Min, solid.Around.Max, length) < float.MaxValue
                && solid.Meet(from, direction, length, Also.Nothing, out var hit) && hit.Distance <= length) return true;
        return false;
    }

    /// <summary>
    /// Everything on a ray, nearest first; when there is more than room for it, the farthest are left out. A surface that
    /// the ray passes several times is there several times: each wall of a house stops a bullet.
    /// </summary>
    public static int RayAll(Vector3 from, Vector3 direction, float length, Span<Hit> hits, uint layers = AllLayers,
        Also also = Also.Nothing) =>
        new Cast(from, direction, length, layers, also, null, hits) { All = true }.Run();

    public static bool Sphere(Vector3 from, float radius, Vector3 direction, float length, out Hit hit, uint layers = AllLayers,
        Also also = Also.Nothing, Predicate<Hit>? fits = null) =>
        Sweep(Solid.Sphere(radius), new Pose(from, Quaternion.Identity), direction, length, out hit, layers, also, fits);

    public static int SphereAll(Vector3 from, float radius, Vector3 direction, float length, Span<Hit> hits, uint layers = AllLayers,
        Also also = Also.Nothing) =>
        SweepAll(Solid.Sphere(radius), new Pose(from, Quaternion.Identity), direction, length, hits, layers, also);

    /// <summary>A capsule between the centres of its two ends.</summary>
    public static bool Capsule(Vector3 end, Vector3 otherEnd, float radius, Vector3 direction, float length, out Hit hit,
        uint layers = AllLayers, Also also = Also.Nothing, Predicate<Hit>? fits = null) =>
        Sweep(Between(end, otherEnd, radius, out var start), start, direction, length, out hit, layers, also, fits);

    public static bool Box(Vector3 centre, Vector3 size, Quaternion rotation, Vector3 direction, float length, out Hit hit,
        uint layers = AllLayers, Also also = Also.Nothing, Predicate<Hit>? fits = null) =>
        Sweep(Solid.Box(size), new Pose(centre, rotation), direction, length, out hit, layers, also, fits);

    static bool Sweep(in Solid moving, in Pose start, Vector3 direction, float length, out Hit hit, uint layers, Also also,
        Predicate<Hit>? fits)
    {
        hit = default;
        return new Cast(start.Position, direction, length, layers, also, fits, new Span<Hit>(ref hit)) { Moving = moving, Start = start,
            Sweeps = true }.Run() > 0;
    }

    static int SweepAll(in Solid moving, in Pose start, Vector3 direction, float length, Span<Hit> hits, uint layers, Also also) =>
        new Cast(start.Position, direction, length, layers, also, null, hits) { Moving = moving, Start = start, Sweeps = true, All = true }
        .Run();

    static Solid Between(Vector3 end, Vector3 otherEnd, float radius, out Pose pose)
    {
        var way = otherEnd - end;
        pose = new Pose((end + otherEnd) / 2, Rotations.FromTo(Vector3.UnitY, way));
        return Solid.Capsule(radius, way.Length() + radius * 2);
    }

    // ---- in one place ----

    /// <summary>Colliders that touch a ball, as many as there is room for.</summary>
    public static int InSphere(Vector3 centre, float radius, Span<Collider> into, uint layers = AllLayers, Also also = Also.Nothing) =>
        In(Solid.Sphere(radius), new Pose(centre, Quaternion.Identity), into, layers, also);

    public static int InCapsule(Vector3 end, Vector3 otherEnd, float radius, Span<Collider> into, uint layers = AllLayers,
        Also also = Also.Nothing) =>
        In(Between(end, otherEnd, radius, out var pose), pose, into, layers, also);

    public static int InBox(Vector3 centre, Vector3 size, Quaternion rotation, Span<Collider> into, uint layers = AllLayers,
        Also also = Also.Nothing) =>
        In(Solid.Box(size), new Pose(centre, rotation), into, layers, also);

    /// <summary>Is anything there at all?</summary>
    public static bool AnyInCapsule(Vector3 end, Vector3 otherEnd, float radius, uint layers = AllLayers, Also also = Also.Nothing)
    {
        Collider? one = null;
        return InCapsule(end, otherEnd, radius, new Span<Collider>(ref one!), layers, also) > 0;
    }

    public static bool AnyInBox(Vector3 centre, Vector3 size, Quaternion rotation, uint layers = AllLayers, Also also = Also.Nothing)
    {
        Collider? one = null;
        return InBox(centre, size, rotation, new Span<Collider>(ref one!), layers, also) > 0;
    }

    static int In(in Solid solid, in Pose place, Span<Collider> into, uint layers, Also also)
    {
        Synchronise();
        var box = solid.Box(place);
        var then = moment;
        var count = 0;
        var all = then?.Colliders ?? colliders;
        foreach (var tree in (ReadOnlySpan<BoxTree>)[then?.Standing ?? standing, then?.Moving ?? moving])
            foreach (var slot in tree.Find(box))
            {
                if (count == into.Length) return count;
                var collider = all[slot]!;
                if (Asked(collider, layers, also) && collider.Overlaps(solid, place)) into[count++] = collider;
            }
        return count;
    }

    /// <summary>
    /// How to move one collider, standing at a pose, out of another: a direction and a distance. The collider may be off.
    /// </summary>
    public static bool WayOut(SolidCollider collider, Vector3 position, Quaternion rotation, Collider of, out Vector3 direction,
        out float depth)
    {
        Synchronise();
        var offset = collider.Measure(ScaleOf(collider.Node));
        return of.WayOut(collider.Solid, new Pose(position, rotation) * offset, out direction, out depth);
    }

    /// <summary>
    /// What no push moves in a box, added to the caller's list; <see cref="Collider.AddTriangles"/> has its faces.
    /// </summary>
    public static void FindStanding(in Bounds box, List<Collider> into, uint layers = AllLayers)
    {
        Synchronise();
        var then = moment;
        var all = then?.Colliders ?? colliders;
        foreach (var tree in (ReadOnlySpan<BoxTree>)[then?.Standing ?? standing, then?.Moving ?? moving])
            foreach (var slot in tree.Find(box))
                if (all[slot]! is { Body: not { Kinematic: false } } collider && Asked(collider, layers, Also.Nothing))
                    into.Add(collider);
    }

    static bool Asked(Collider collider, uint layers, Also also) =>
        (layers >> collider.Node.Layer & 1) != 0 && (!collider.Trigger || (also & Also.Triggers) != 0) && !collider.Dead;

    // ---- how a way is searched ----

    ref struct Cast
    {
        readonly Vector3 from, direction;
        readonly uint layers;
        readonly Also also;
        readonly Predicate<Hit>? fits;
        readonly Span<Hit> hits;
        float length;
        int count;

        public Solid Moving;
        public Pose Start;
        public bool Sweeps, All, AnyStanding;

        [ThreadStatic] static Hit[]? crossings;

        public Cast(Vector3 from, Vector3 direction, float length, uint layers, Also also, Predicate<Hit>? fits, Span<Hit> hits)
        {
            Synchronise();
            this.from = from;
            this.direction = direction.Normalised;
            this.length = length;
            this.layers = layers;
            this.also = also;
            this.fits = fits;
            this.hits = hits;
        }

        public int Run()
        {
            if (direction == Vector3.Zero || hits.Length == 0 || !(length >= 0)) return 0;
            // a moving shape is a ray against boxes that are larger by its own
            var first = from;
            var grow = Vector3.Zero;
            if (Sweeps)
            {
                var box = Moving.Box(Start);
                first = box.Centre;
                grow = box.Size / 2 + new Vector3(1e-4f);
            }
            var line = new BoxRay(first, direction);
            var then = moment;
            if (then == null && vicinity is { } near && near.Knows(first, first + direction * length, grow, layers, out var few))
            {
                foreach (ref readonly var one in few)
                    if ((!AnyStanding || one.What.Body == null)
                        && line.Enter(one.Around.Min - grow, one.Around.Max + grow, length) < float.MaxValue) Try(one.What);
                return count;
            }
            var all = then?.Colliders ?? colliders;
            Search(then?.Standing ?? standing, all, line, grow);
            if (!AnyStanding) Search(then?.Moving ?? moving, all, line, grow);
            return count;
        }

        void Search(BoxTree tree, Collider?[] all, in BoxRay line, Vector3 grow)
        {
            if (tree.Count == 0) return;
            var nodes = tree.Nodes;
            Span<int> waiting = stackalloc int[BoxTree.Depth * 2];
            var left = 0;
            var at = 0;
            if (line.Enter(nodes[0].Min - grow, nodes[0].Max + grow, length) == float.MaxValue) return;
            while (true)
            {
                ref readonly var node = ref nodes[at];
                if (node.Count > 0)
                {
                    Try(all[node.First]!);
                    if (AnyStanding && count > 0) return;
                }
                else
                {
                    ref readonly var a = ref nodes[node.First];
                    ref readonly var b = ref nodes[node.First + 1];
                    var first = node.First;
                    var second = node.First + 1;
                    var one = line.Enter(a.Min - grow, a.Max + grow, length);
                    var two = line.Enter(b.Min - grow, b.Max + grow, length);
                    if (two < one) (first, second, one, two) = (second, first, two, one);
                    if (one < float.MaxValue)
                    {
                        if (two < float.MaxValue) waiting[left++] = second;
                        at = first;
                        continue;
                    }
                }
                if (left == 0) return;
                at = waiting[--left];
            }
        }

        void Try(Collider collider)
        {
            if (!Asked(collider, layers, also)) return;
            if (Sweeps)
            {
                if (collider.Meet(Moving, Start, direction, length, also, out var met, out var inside)) Offer(met);
                if (inside && (All || (also & Also.Inside) != 0)) Offer(new Hit(collider, Vector3.Zero, -direction, 0));
            }
            else if ((All || fits != null) && collider is SurfaceCollider surface)
            {
                // what doesn't fit may hide something that does; who decides may ask on his part, and then needs a list of his own
                var several = crossings ?? new Hit[64];
                crossings = null;
                var passes = surface.MeetAll(from, direction, length, also, several);
                for (var i = 0; i < passes; i++) Offer(several[i]);
                Array.Clear(several, 0, passes);
                crossings = several;
            }
            else if (collider.Meet(from, direction, length, also, out var hit)) Offer(hit);
        }

        /// <summary>Puts it in its place by distance.</summary>
        void Offer(in Hit hit)
        {
            if (hit.Distance > length || (fits != null && !fits(hit))) return;
            var place = count < hits.Length ? count++ : count - 1;
            while (place > 0 && hits[place - 1].Distance > hit.Distance)
            {
                hits[place] = hits[place - 1];
                place--;
            }
            hits[place] = hit;
            if (count == hits.Length) length = hits[^1].Distance;
        }
    }
}

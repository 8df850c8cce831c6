/*
 * Works out, for one step, which colliders touch and where, and hands each result to Register.
 * FindContacts gathers the awake dynamic bodies, lets moving kinematic ones wake sleepers, then
 * has FindTouches search both trees around the solid colliders of the gathered bodies. A candidate
 * pair goes through Try, where Meets may refuse it, MeetSolid or MeetSurface finds the points and
 * Add keeps at most four. The lists touches and awake and the field stepSeconds carry state
 * between these methods, so they must be filled in this order; FindContacts empties the lists at
 * its end.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>Who touches whom: only bodies that are awake and dynamic look around, so a thousand kinematic ones cost nothing.</summary>
public static partial class Physics
{
    /// <summary>One pair of colliders and the points at which they meet. Normals lead from the first into the second.</summary>
    struct Touch
    {
        /// <summary>
        /// Try puts the collider that looked into Own, so that one is a SolidCollider; Other may be
        /// a surface, or have no body.
        /// </summary>
        public Collider Own, Other;
        /// <summary>
        /// Only the first Count entries of Points are filled.
        /// </summary>
        public int Count;
        public Points Points;
    }

    /// <summary>
    /// Add and its Worth use the same 4 as a plain number: change them together.
    /// </summary>
    [InlineArray(4)]
    struct Points
    {
        public Meeting First;
    }

    struct Meeting
    {
        public Vector3 On, Into, Normal;
        /// <summary>
        /// On lies on the first collider, Into on the second. Overlap is positive, a gap negative:
        /// with Normal (0, -1, 0), On at height -0.01 and Into at 0 give 0.01.
        /// </summary>
        public readonly float Depth => Vector3.Dot(On - Into, Normal);
    }

    static readonly List<Touch> touches = [];
    static readonly List<Body> awake = [];
    static float stepSeconds;

    /// <summary>Does anything sleep?</summary>
    internal static bool Sleepers;

    static void FindContacts(float seconds)
    {
        Sleepers = false;
        foreach (var body in CollectionsMarshal.AsSpan(bodies))
        {
            if (body.Kinematic) continue;
            if (!body.Rigid!.IsActive)
            {
                Sleepers = true;
                continue;
            }
            awake.Add(body);
        }
        WakeWhereKinematicsCome();

        stepSeconds = seconds;
        FindTouches();

        told.Clear();
        // The loop runs over a span of the list's own array, so nothing called here may add to
        // touches.
        foreach (ref var touch in CollectionsMarshal.AsSpan(touches))
        {
            Register(ref touch);
            Feel(touch.Other.carrier);
        }
        // Meets refuses pairs that hang on one joint, so no touch would tell Feel about such a
        // partner.
        foreach (var body in CollectionsMarshal.AsSpan(awake))
            foreach (var joint in CollectionsMarshal.AsSpan(body.Joints))
                Feel(joint.Own == body ? joint.To : joint.Own);
        // whoever is remembered here keeps the whole scene of yesterday in memory
        touches.Clear();
        awake.Clear();
    }

    /// <summary>A walker wakes what he bumps into: as he sets out, then looked for in turns, every fourth body each step.</summary>
    static void WakeWhereKinematicsCome()
    {
        if (!Sleepers) return;
        // With steps at 10, the bodies at 2, 6 and 10 have their turn. A goal within 0.002 of the
        // present place counts as standing still.
        for (var i = 0; i < gliding.Count; i++)
        {
            var body = gliding[i];
            // who only breathes wakes nobody
            if ((body.SetsOut || (i + steps) % 4 == 0)
                && Vector3.DistanceSquared(body.Goal!.Value.Position, body.Now.Position) > 0.002f * 0.002f) WakeAround(body);
        }
    }

    /// <summary>Wakes sleepers that may touch a body.</summary>
    static void WakeAround(Body body)
    {
        // Searches around the boxes as they are now, which is why Place calls this before it moves
        // the body: sleepers are found at the place it leaves.
        if (!Sleepers) return;
        foreach (var own in CollectionsMarshal.AsSpan(body.Colliders))
            foreach (var slot in moving.Find(own.Around.Grown(0.02f)))
                if (colliders[slot]!.carrier is { Kinematic: false, Asleep: true } sleeper && Meets(own, colliders[slot]!))
                    sleeper.WakeUp();
    }

    static void FindTouches()
    {
        foreach (var body in CollectionsMarshal.AsSpan(awake))
        {
            // Only continuous bodies look ahead: at a speed of 60 and a step of 1/60 the way is 1
            // long.
            Vector3 way = body.Continuous ? body.Rigid!.Velocity * stepSeconds : default;
            foreach (var own in CollectionsMarshal.AsSpan(body.Colliders))
            {
                if (own.Trigger || own.Dead) continue;
                // a mesh in motion is felt by the others
                if (own is not SolidCollider solid) continue;
                // A way shorter than the shape's thinnest extent needs no look ahead. Beyond that
                // the shape could pass a thin wall between two steps, so the box is stretched over
                // the whole way.
                var ahead = way != Vector3.Zero && way.Length() > solid.Solid.Thinnest;
                var box = own.Around;
                if (ahead) box = new Bounds(Vector3.Min(box.Min, box.Min + way), Vector3.Max(box.Max, box.Max + way));

                foreach (var slot in standing.Find(box)) Try(solid, colliders[slot]!, ahead ? way : default);
                foreach (var slot in moving.Find(box))
                {
                    // Of two awake solid colliders with serials 3 and 7, both find each other, but
                    // only the pass of 3 goes on to Try. A sleeping, kinematic or surface partner
                    // has no such pass of its own, so it is tried whatever its serial.
                    var other = colliders[slot]!;
                    var carrier = other.carrier!;
                    // both look: the older one speaks
                    if (carrier == body || (!carrier.Kinematic && other is SolidCollider && other.Serial < own.Serial
                        && carrier.Rigid!.IsActive)) continue;
                    Try(solid, other, ahead ? way : default);
                }
            }
        }
    }

    static bool Meets(Collider a, Collider b)
    {
        if (a.Trigger || b.Trigger || a.Dead || b.Dead) return false;
        var layerA = a.Node.Layer;
        var layerB = b.Node.Layer;
        // One side is enough: a bit set in either mask for the other's layer lets the two pass.
        if ((a.PassesThrough >> layerB & 1) != 0 || (b.PassesThrough >> layerA & 1) != 0) return false;
        if (a.carrier is { } bodyA && b.carrier is { } bodyB)
            foreach (var joint in CollectionsMarshal.AsSpan(bodyA.Joints))
                if (joint.Hangs(bodyA) && joint.Hangs(bodyB))
                    return false;
        // The set of serials is a quick test that spares most pairs the building of a key; a pair
        // in ignored has no effect here unless the first collider's serial is in ignorant too.
        return ignorant.Count == 0 || !ignorant.Contains(a.Serial) || !ignored.Contains(Pair(a, b));
    }

    static void Try(SolidCollider own, Collider other, Vector3 way)
    {
        if (!Meets(own, other)) return;
        var touch = new Touch { Own = own, Other = other };
        if (other is SolidCollider solid) MeetSolid(own, solid, ref touch);
        else MeetSurface(own, (SurfaceCollider)other, ref touch);

        // nothing yet, but within this step there may be
        if (touch.Count == 0 && way != Vector3.Zero && way.Length() is var length
            && other.Meet(own.Place.Position, way / length, length + own.Solid.Thinnest, Also.Nothing, out var hit))
        {
            // The point of the shape that lies farthest along the way in is projected onto the
            // plane that was hit. A tip 0.3 above a floor gives a Depth of -0.3, so this touch
            // records a gap still to be closed, not an overlap.
            var normal = -hit.Normal;
            var tip = own.Place.ToWorld(own.Solid.Farthest(Vector3.Transform(normal, Quaternion.Conjugate(own.Place.Rotation))));
            Add(ref touch, new Meeting { On = tip, Into = tip - normal * Vector3.Dot(tip - hit.Point, normal), Normal = normal });
        }
        if (touch.Count > 0) touches.Add(touch);
    }

    static void MeetSolid(SolidCollider own, SolidCollider other, ref Touch touch)
    {
        var (a, b) = (own.Place, other.Place);
        if (!NarrowPhase.MprEpa(own.Solid, other.Solid, a.Rotation, b.Rotation, a.Position, b.Position, out var on, out var into,
            out var normal, out _)) return;
        // A ball touches at one point, so no area has to be worked out.
        if (own.Solid.Kind == SolidKind.Sphere || other.Solid.Kind == SolidKind.Sphere)
        {
            Add(ref touch, new Meeting { On = on, Into = into, Normal = normal });
            return;
        }
        // The memory is left unset to save clearing it: read nothing before BuildManifold has run,
        // and then only up to Count.
        Unsafe.SkipInit(out CollisionManifold area);
        area.BuildManifold(own.Solid, other.Solid, a.Rotation, b.Rotation, a.Position, b.Position, on, into, normal);
        for (var i = 0; i < area.Count; i++)
            Add(ref touch, new Meeting { On = area.ManifoldA[i], Into = area.ManifoldB[i], Normal = normal });
    }

    static void MeetSurface(SolidCollider own, SurfaceCollider other, ref Touch touch)
    {
        var place = own.Place;
        if (other is GroundCollider ground && ground.Buries(place.Position, out var depth, out var up))
        {
            // mostly under: straight up again, whatever face lies nearest
            var tip = place.ToWorld(own.Solid.Farthest(Vector3.Transform(-up, Quaternion.Conjugate(place.Rotation))));
            // Depth becomes that of the centre plus the reach of the tip below it: 0.2 and 0.5
            // make 0.7.
            Add(ref touch, new Meeting { On = tip, Into = tip + up * (depth + Vector3.Dot(place.Position - tip, up)), Normal = -up });
            return;
        }

        // Triangles are held relative to the shape's centre, so the sums below stay small and
        // exact far from the world's origin. Each point needs place.Position added again before it
        // goes to Add.
        var triangles = Triangles.Around(place.Position);
        other.Gather(own.Around, triangles);
        var here = place with { Position = Vector3.Zero };
        for (var i = 0; i < triangles.Count; i++)
        {
            ref readonly var triangle = ref triangles[i];
            // The centre is the origin here: a face looking up at height -0.4 gives -0.4 and is
            // kept, one at 0.1 lies above the centre and is skipped.
            var face = triangle.Normal;
            // solid from the front only
            if (Vector3.Dot(face, triangle.A) >= 0 || face == Vector3.Zero) continue;
            Vector3 tip = own.Solid.Farthest(Vector3.Transform(-face, Quaternion.Conjugate(here.Rotation)));
            tip = Vector3.Transform(tip, here.Rotation);
            // How far the lowest point has passed the face's plane: plane at -0.4, tip at -0.5,
            // 0.1 below. Without any, the costly test is spared.
            var below = Vector3.Dot(triangle.A - tip, face);
            if (below <= 0) continue;
            if (!NarrowPhase.MprEpa(own.Solid, triangle, here.Rotation, Quaternion.Identity, JVector.Zero, JVector.Zero, out var on,
                out var into, out var normal, out _)) continue;

            // over a seam between two level faces things slide as over one
            if (Vector3.Dot(normal, face) > -0.9999f && !Outstanding(triangle, into))
            {
                if (!Above(triangle, face, tip)) continue;
                on = tip;
                into = tip + face * below;
                normal = -face;
            }
            if (own.Solid.Kind == SolidKind.Sphere)
            {
                Add(ref touch, new Meeting { On = on + (JVector)place.Position, Into = into + (JVector)place.Position, Normal = normal });
                continue;
            }
            Unsafe.SkipInit(out CollisionManifold area);
            area.BuildManifold(own.Solid, triangle, here.Rotation, Quaternion.Identity, JVector.Zero, JVector.Zero, on, into, normal);
            // Without an area the single deepest pair still holds the shape up.
            if (area.Count == 0) Add(ref touch, new Meeting { On = on + (JVector)place.Position, Into = into + (JVector)place.Position,
                Normal = normal });
            for (var point = 0; point < area.Count; point++)
                Add(ref touch, new Meeting { On = area.ManifoldA[point] + (JVector)place.Position, Into = area.ManifoldB[point]
                    + (JVector)place.Position, Normal = normal });
        }
    }

    /// <summary>Does a point on the rim of a triangle lie on an edge that sticks out?</summary>
    static bool Outstanding(in Triangle triangle, Vector3 point)
    {
        // Bit 1 stands for edge AB, 2 for BC and 4 for CA. With none or all of them set, the
        // point's place needn't be looked at.
        if (triangle.Sharp == 0) return false;
        if (triangle.Sharp == 7) return true;
        return ((triangle.Sharp & 1) != 0 && Near(triangle.A, triangle.B, point))
            || ((triangle.Sharp & 2) != 0 && Near(triangle.B, triangle.C, point))
            || ((triangle.Sharp & 4) != 0 && Near(triangle.C, triangle.A, point));

        // The cross product is distance times edge length, so both sides scale alike and the limit
        // is a distance of 0.01 from the edge's line.
        static bool Near(Vector3 from, Vector3 to, Vector3 point) =>
            Vector3.Cross(point - from, to - from).LengthSquared() < 1e-4f * (to - from).LengthSquared();
    }

    /// <summary>Does a point stand over the triangle, seen along its normal?</summary>
    static bool Above(in Triangle triangle, Vector3 face, Vector3 point)
    {
        // The products grow with the edge: this allows 0.001 outside an edge of length 1, but
        // 0.0005 at length 2.
        const float Slack = -1e-3f;
        return Vector3.Dot(Vector3.Cross(triangle.B - triangle.A, point - triangle.A), face) >= Slack
            && Vector3.Dot(Vector3.Cross(triangle.C - triangle.B, point - triangle.B), face) >= Slack
            && Vector3.Dot(Vector3.Cross(triangle.A - triangle.C, point - triangle.C), face) >= Slack;
    }

    /// <summary>Keeps four points that lie well apart, the deepest among them.</summary>
    static void Add(ref Touch touch, in Meeting meeting)
    {
        const float Same = 0.02f * 0.02f;
        // A view of the touch's own storage, not a copy: writing to it changes the touch.
        var points = (Span<Meeting>)touch.Points;
        for (var i = 0; i < touch.Count; i++)
            if (Vector3.DistanceSquared(points[i].On, meeting.On) < Same)
            {
                if (meeting.Depth > points[i].Depth) points[i] = meeting;
                return;
            }
        if (touch.Count < 4)
        {
            points[touch.Count++] = meeting;
            return;
        }

        // a fifth one takes the place of the one that is missed least
        var worst = -1;
        // The newcomer competes too: if none of the four is worth less, worst stays -1 and it is
        // dropped.
        var least = Worth(points, -1, meeting);
        for (var i = 0; i < 4; i++)
            if (Worth(points, i, meeting) is var worth && worth < least)
            {
                worst = i;
                least = worth;
            }
        if (worst >= 0) points[worst] = meeting;

        // its distance from the nearest other one, and its depth
        static float Worth(Span<Meeting> points, int index, in Meeting newcomer)
        {
            var self = index < 0 ? newcomer : points[index];
            var nearest = index < 0 ? float.MaxValue : Vector3.DistanceSquared(self.On, newcomer.On);
            for (var i = 0; i < 4; i++)
                if (i != index)
                    nearest = MathF.Min(nearest, Vector3.DistanceSquared(self.On, points[i].On));
            // Depth weighs ten times as much as distance: 0.1 apart and 0.01 deep makes 0.2, which
            // outlasts a point 0.15 apart without depth.
            return MathF.Sqrt(nearest) + MathF.Max(self.Depth, 0) * 10;
        }
    }
}

/*
 * Carries touching pairs through one step: to the solver, and back to the bodies that listen.
 * Register gives a touch to Jitter2 as an arbiter with contacts and, if either body listens, notes
 * it in told. While the solver steps, SumImpulses runs after each substep and adds what the
 * contacts did. Once the step is over, TellContacts hands out the entries and empties the list.
 */
using System.Runtime.InteropServices;
using Jitter2.Dynamics;

namespace Lorvex.Platform;

/// <summary>Contacts go to the solver, and from there to whoever asked to be told.</summary>
public static partial class Physics
{
    struct Told
    {
        public Touch Touch;
        public Arbiter Arbiter;
        /// <summary>
        /// Swapped means that the arbiter's first body belongs to Touch.Other, so the solver's
        /// normal runs against the touch's.
        /// </summary>
        public bool Began, Swapped;
        /// <summary>
        /// Both are seen from Touch.Own; for the other side TellContacts turns their signs.
        /// </summary>
        public Vector3 Velocity, Impulse;
    }

    static readonly List<Told> told = [];

    static void Register(ref Touch touch)
    {
        var own = touch.Own;
        var other = touch.Other;
        var points = ((Span<Meeting>)touch.Points)[..touch.Count];
        var one = own.carrier!;
        var two = other.carrier;

        // one order for a pair, whoever found it
        var swapped = two != null && other.Serial < own.Serial;
        // What has no carrier stands still, and the solver's NullBody takes its place. The touch's
        // own side must have a carrier.
        var (first, second) = swapped ? (two!.Rigid!, one.Rigid!) : (one.Rigid!, two?.Rigid ?? Solver.NullBody);
        var (id, otherId) = swapped ? (other.Serial, own.Serial) : (own.Serial, other.Serial);

        var listened = one.Listened || two is { Listened: true };
        // Has to be asked before GetOrCreateArbiter: after that call the pair has an arbiter, and
        // no touch would look new.
        var began = listened && !Solver.GetArbiter(id, otherId, out _);
        Solver.GetOrCreateArbiter(id, otherId, first, second, out var arbiter);

        var velocity = one.VelocityNear(points[0].On) - (two?.VelocityNear(points[0].On) ?? Vector3.Zero);
        var (a, b) = (own.Material ?? PhysicsMaterial.Usual, other.Material ?? PhysicsMaterial.Usual);
        // Only the speed along the surface counts. Above 0.05 it takes the sliding friction, below
        // that the one that holds.
        var sliding = (velocity - points[0].Normal * Vector3.Dot(velocity, points[0].Normal)).LengthSquared() > 0.05f * 0.05f;
        ref var data = ref arbiter.Handle.Data;
        data.Friction = sliding
            ? PhysicsMaterial.Mix(a.Friction, a.FrictionCombine, b.Friction, b.FrictionCombine)
            : PhysicsMaterial.Mix(a.StaticFriction, a.FrictionCombine, b.StaticFriction, b.FrictionCombine);
        data.Restitution = PhysicsMaterial.Mix(a.Bounce, a.BounceCombine, b.Bounce, b.BounceCombine);

        // the solver mends a fifth of the depth in one step: no deeper than the body may be fast
        var deepest = 0.01f + MathF.Min(one.FastestWayOut, two is { Kinematic: false } ? two.FastestWayOut
            : float.MaxValue) * stepSeconds * 5;
        foreach (ref var point in points)
        {
            // With a way out of 3, steps of 0.02 s give 0.01 + 3 * 0.02 * 5 = 0.31, so a point 0.5
            // deep goes in as 0.31.
            var into = point.Depth > deepest ? point.On - point.Normal * deepest : point.Into;
            if (swapped) Solver.RegisterContact(arbiter, into, point.On, -point.Normal);
            else Solver.RegisterContact(arbiter, point.On, into, point.Normal);
        }
        if (listened) told.Add(new Told { Touch = touch, Arbiter = arbiter, Began = began, Swapped = swapped, Velocity = velocity });
    }

    /// <summary>After each part of a step: what the contacts did to the bodies, for those that are listened to.</summary>
    static void SumImpulses()
    {
        // By reference, so that the sum stays in the list from one substep to the next.
        foreach (ref var pair in CollectionsMarshal.AsSpan(told))
        {
            // Without a handle there is no contact data to read; the pair keeps what it has summed
            // so far.
            if (pair.Arbiter.Handle.IsZero) continue;
            ref var data = ref pair.Arbiter.Handle.Data;
            var sum = Vector3.Zero;
            if ((data.UsageMask & 1) != 0) sum += Sum(data.Contact0);
            if ((data.UsageMask & 2) != 0) sum += Sum(data.Contact1);
            if ((data.UsageMask & 4) != 0) sum += Sum(data.Contact2);
            if ((data.UsageMask & 8) != 0) sum += Sum(data.Contact3);
            // it pushes the solver's second body along the normal
            pair.Impulse += pair.Swapped ? sum : -sum;
        }

        static Vector3 Sum(in ContactData.Contact contact) =>
            contact.Normal * contact.Impulse + contact.Tangent1 * contact.TangentImpulse1 + contact.Tangent2 * contact.TangentImpulse2;
    }

    static void TellContacts()
    {
        Span<ContactPoint> points = stackalloc ContactPoint[4];
        // listeners may destroy, and even step by step change, what comes after them
        for (var i = 0; i < told.Count; i++)
        {
            var pair = told[i];
            var own = pair.Touch.Own;
            var other = pair.Touch.Other;
            var count = pair.Touch.Count;
            if (own.Dead || other.Dead) continue;
            for (var side = 0; side < 2; side++)
            {
                var body = side == 0 ? own.carrier : other.carrier;
                if (body is not { Listened: true }) continue;
                for (var point = 0; point < count; point++)
                {
                    var meeting = pair.Touch.Points[point];
                    // The touch's normal points from own to other; each listener gets it pointing
                    // towards himself.
                    points[point] = new ContactPoint(meeting.On, side == 0 ? -meeting.Normal : meeting.Normal);
                }
                try
                {
                    if (side == 0) body.Tell(new Contact(own, other, points[..count], pair.Impulse, pair.Velocity, pair.Began));
                    else body.Tell(new Contact(other, own, points[..count], -pair.Impulse, -pair.Velocity, pair.Began));
                }
                catch (Exception error)
                {
                    // One listener's failure must not keep the others from being told, nor the
                    // list from being emptied.
                    Log.Exception(error, $"{body}, touching");
                }
            }
        }
        told.Clear();
    }
}

using System.Runtime.InteropServices;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

/// <summary>One step of the world, and the poses that nodes show between two steps.</summary>
public static partial class Physics
{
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
            body.ForceNow = Vector3.Zero;
            body.TorqueNow = Vector3.Zero;
            body.Pushed = false;
        }
        Pushed.Clear();

        FindContacts(seconds);
        // two threads wait for each other as long as the second one helps, and much longer when somebody else has its core
        Solver.Step(seconds, multiThread: false);

        gliding.Clear();
        foreach (var body in felt) body.Felt = false;
        felt.Clear();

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
                if (spin.LengthSquared() > body.FastestSpin * body.FastestSpin) data.AngularVelocity =
                    spin * (body.FastestSpin / spin.Length());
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
        float.IsFinite(data.Position.LengthSquared() + data.Velocity.LengthSquared() + data.AngularVelocity.LengthSquared()
            + data.Orientation.LengthSquared());

    /// <summary>A push by "not a number" would spread to all that touch the body and never end: back to where it was.</summary>
    static void Revive(Body body)
    {
        Log.Warn($"{body} was pushed out of all numbers and put back");
        body.Stop();
        ref var data = ref body.Rigid!.Data;
        data.DeltaVelocity = default;
        data.DeltaAngularVelocity = default;
        foreach (var joint in body.Joints) joint.Ease();
        Place(body, body.Now);
        // how heavily it turns was worked out for a turn that is no number either
        body.MassStale = true;
    }

    static int steps;

    /// <summary>The length of step that the library's damping was worked out for.</summary>
    static float dragFor;

    /// <summary>Kinematic bodies on their way in this step.</summary>
    static readonly List<Body> gliding = [];

    /// <summary>Those of them that a dynamic body hangs on or touches: where the others are within a step, nobody asks.</summary>
    static readonly List<Body> felt = [];

    static void Feel(Body? body)
    {
        if (body is not { Kinematic: true, Goal: not null, Felt: false }) return;
        body.Felt = true;
        felt.Add(body);
    }

    /// <summary>A kinematic body on its way has a speed, so that it pushes and carries.</summary>
    static void Steer(Body body, float seconds)
    {
        if (body.Goal is { } goal)
        {
            var turn = goal.Rotation * Quaternion.Conjugate(body.Now.Rotation);
            if (turn.W < 0) turn = -turn;
            var axis = new Vector3(turn.X, turn.Y, turn.Z);
            var size = axis.Length();
            ref var data = ref body.Rigid!.Data;
            data.Velocity = (goal.ToWorld(body.Middle) - body.Now.ToWorld(body.Middle)) / seconds;
            data.AngularVelocity = size > 1e-6f ? axis * (2 * MathF.Atan2(size, turn.W) / (size * seconds)) : axis * (2 / seconds);
            body.SetsOut = !body.HadGoal;
            body.HadGoal = true;
            gliding.Add(body);
        }
        else if (body.HadGoal)
        {
            body.HadGoal = false;
            body.Stop();
        }
    }

    /// <summary>After each part of a step: takes kinematic bodies that others feel a part of their way.</summary>
    static void Glide(float seconds)
    {
        foreach (var body in CollectionsMarshal.AsSpan(felt))
        {
            ref var data = ref body.Rigid!.Data;
            data.Position += data.Velocity * seconds;
            Vector3 turn = data.AngularVelocity * (seconds / 2);
            if (turn != Vector3.Zero) data.Orientation = Quaternion.Normalize(new Quaternion(turn, 1) * (Quaternion)data.Orientation);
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
            Write(body, new Pose(Vector3.Lerp(body.Before.Position, body.Now.Position, between),
                Quaternion.Slerp(body.Before.Rotation, body.Now.Rotation, between)));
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

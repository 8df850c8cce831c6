/*
 * Runs a JointState inside Jitter2's solver. The constraint's own memory carries just the
 * library's header and a pointer, which the two static callbacks follow, handing over both bodies.
 * Joint sets the pointer after creating the constraint and frees the state after removing it.
 */
using System.Runtime.CompilerServices;
using Jitter2;
using Jitter2.Dynamics;
using Jitter2.Dynamics.Constraints;
using Jitter2.Unmanaged;

namespace Lorvex.Platform;

/// <summary>
/// The callbacks reinterpret the solver's raw memory as this struct, so the header fields must
/// match the library's in order and size.
/// </summary>
unsafe struct JointData
{
    // the library's own head of every constraint
    internal int Internal;
    internal uint DispatchId;
    internal ulong ConstraintId;
    internal JHandle<RigidBodyData> Body1;
    internal JHandle<RigidBodyData> Body2;

    public JointState* JointState;
}

sealed unsafe class JointConstraint : Constraint<JointData>
{
    static readonly uint Registered = RegisterSmallConstraint(&Prepare, &Iterate);

    protected override void Create()
    {
        DispatchId = Registered;
        base.Create();
    }

    static void Prepare(ref SmallConstraintData constraint, in TimeStep time)
    {
        ref var data = ref Unsafe.As<SmallConstraintData, JointData>(ref constraint);
        data.JointState->Prepare(ref data.Body1.Data, ref data.Body2.Data, time);
    }

    static void Iterate(ref SmallConstraintData constraint, in TimeStep time)
    {
        ref var data = ref Unsafe.As<SmallConstraintData, JointData>(ref constraint);
        data.JointState->Iterate(ref data.Body1.Data, ref data.Body2.Data);
    }
}

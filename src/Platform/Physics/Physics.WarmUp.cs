using System.Runtime.CompilerServices;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Lorvex.Platform;

public static partial class Physics
{
    /// <summary>
    /// The first body that falls on something needs hundreds of methods that were never compiled: a battle would stutter at
    /// its first death. So they are made ready on a worker while the program starts.
    /// </summary>
    static void WarmUp()
    {
        Code.MakeReady([.. typeof(Jitter2.World).Assembly.GetTypes(), typeof(Physics), typeof(Body), typeof(JointState)]);

        // those that are made for our shapes are called once
        var box = Solid.Box(Vector3.One);
        var face = new Triangle(-Vector3.One, Vector3.UnitZ, Vector3.UnitX, 0);
        Meet(box);
        Meet(face);

        void Meet<T>(in T other) where T : ISupportMappable
        {
            if (!NarrowPhase.MprEpa(box, other, JQuaternion.Identity, JQuaternion.Identity, new JVector(0, 0.2f, 0), JVector.Zero,
                out var on, out var into, out var normal, out _)) return;
            Unsafe.SkipInit(out CollisionManifold area);
            area.BuildManifold(box, other, JQuaternion.Identity, JQuaternion.Identity, new JVector(0, 0.2f, 0), JVector.Zero, on, into,
                normal);
        }
    }
}

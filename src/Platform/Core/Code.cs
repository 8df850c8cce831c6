using System.Reflection;
using System.Runtime.CompilerServices;

namespace Lorvex.Platform;

/// <summary>
/// Methods are compiled when they are first called. Whatever a battle calls for the first time, a soldier who appears, a body that
/// falls, would hold up a frame: so it is compiled before, on a thread that nobody waits for.
/// </summary>
public static class Code
{
    const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public
        | BindingFlags.NonPublic;

    /// <summary>All of the game, and of the engine. Returns at once.</summary>
    public static void MakeReady(Assembly game) => new Thread(() => Guard.Call(() =>
    {
        MakeReady(game.GetTypes());
        MakeReady(typeof(Code).Assembly.GetTypes());
    }, "code")) { Name = "code", IsBackground = true, Priority = ThreadPriority.BelowNormal }.Start();

    /// <summary>What is open to several types is compiled for each of them, so only when it is called.</summary>
    internal static void MakeReady(ReadOnlySpan<Type> types)
    {
        foreach (var type in types)
        {
            if (type.ContainsGenericParameters || type.IsSubclassOf(typeof(Delegate))) continue;
            foreach (var method in (IEnumerable<MethodBase>)[.. type.GetConstructors(Own), .. type.GetMethods(Own)])
                if (!method.ContainsGenericParameters && !method.IsAbstract)
                    RuntimeHelpers.PrepareMethod(method.MethodHandle);
        }
    }
}

using System.Collections;
using System.Reflection;
using System.Reflection.Emit;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Lorvex.Art;

/// <summary>
/// Says whether a recipe would do anything else than last time: a hash of the code that it can reach in the art and in the
/// game's tables, and of the values that it carries with it. So nobody has to count versions up, and a change to the tent
/// leaves the rifles alone.
/// </summary>
sealed partial class Fingerprint
{
    const BindingFlags Everything = BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic
        | BindingFlags.DeclaredOnly;

    sealed record Body(byte[] Hash, HashSet<MethodBase> Reaches);

    readonly Dictionary<MethodBase, Body> bodies = [];

    /// <summary>
    /// Code whose change changes files: art, the game's tables, how models are written. The rest of the engine doesn't, nor does how the
    /// ledger is kept.
    /// </summary>
    static bool Follows(Type? type) => type != null && type != typeof(Ledger) &&
        (type.Assembly == typeof(Fingerprint).Assembly || type.Assembly == typeof(LXBodyPlan).Assembly || type == typeof(ModelFile)
        // what a method keeps for its lambdas is a type within
        || Follows(type.DeclaringType));

    public string Of(Recipe recipe)
    {
        lock (bodies)
        {
            var reached = new HashSet<MethodBase>();
            var values = new StringBuilder();
            Describe(recipe.Make, values, reached, []);
            var hashes = reached.Select(method => Convert.ToHexString(Read(method).Hash)).Order(StringComparer.Ordinal);
            return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(values + string.Concat(hashes))))[..24];
        }
    }

    void Reach(MethodBase method, HashSet<MethodBase> reached)
    {
        var left = new Stack<MethodBase>([method]);
        while (left.TryPop(out var next))
            if (reached.Add(next))
                foreach (var further in Read(next).Reaches)
                    left.Push(further);
    }

    /// <summary>Writes down what a recipe's lambda captured: rows of tables, numbers, other lambdas.</summary>
    void Describe(object? value, StringBuilder text, HashSet<MethodBase> reached, HashSet<object> seen)
    {
        if (value is null or string or IFormattable or bool or char)
        {
            text.Append(value).Append('|');
            return;
        }
        if (!value.GetType().IsValueType && !seen.Add(value)) return;
        if (value is Delegate call)
        {
            Reach(call.Method, reached);
            Describe(call.Target, text, reached, seen);
        }
        else if (value is IEnumerable several)
            foreach (var one in several)
                Describe(one, text, reached, seen);
        else
            for (var type = value.GetType(); type != null && type != typeof(object); type = type.BaseType)
                // a lambda that was called before is kept in a field of the compiler's
                foreach (var field in type.GetFields(Everything & ~BindingFlags.Static)
                    .Where(static field => !field.Name.StartsWith("<>9", StringComparison.Ordinal)))
                    Describe(field.GetValue(value), text.Append(field.Name), reached, seen);
    }

    /// <summary>The instructions of one method with names in place of numbers, which shift with every build.</summary>
    Body Read(MethodBase method)
    {
        if (bodies.TryGetValue(method, out var known)) return known;
        var text = new StringBuilder(Name(method));
        var reaches = new HashSet<MethodBase>();
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        var types = method.DeclaringType is { IsGenericType: true } generic ? generic.GetGenericArguments() : null;
        var arguments = method.IsGenericMethod ? method.GetGenericArguments() : null;
        foreach (var (operation, start, end) in Code.Instructions(code))
        {
            text.Append(operation.Value).Append(' ');
            if (operation.OperandType == OperandType.InlineString)
                text.Append(method.Module.ResolveString(BitConverter.ToInt32(code, start)));
            else if (
                operation.OperandType
                    is OperandType.InlineMethod or OperandType.InlineField or OperandType.InlineType or OperandType.InlineTok)
            {
                var member = method.Module.ResolveMember(BitConverter.ToInt32(code, start), types, arguments)!;
                text.Append(Name(member));
                Follow(member, reaches);
            }
            else if (operation.OperandType != OperandType.InlineSig) text.Append(Convert.ToHexString(code, start, end - start));
        }
        return bodies[method] = new Body(SHA256.HashData(Encoding.UTF8.GetBytes(text.ToString())), reaches);
    }

    static void Follow(MemberInfo member, HashSet<MethodBase> reaches)
    {
        var type = member as Type ?? member.DeclaringType;
        if (!Follows(type)) return;
        if (member is MethodBase method) reaches.Add(method);
        // tables are filled by the type's own start
        if (member is FieldInfo { IsStatic: true } && type!.TypeInitializer is { } start) reaches.Add(start);
        // an object may be called through its base or an interface
        if (member is Type or ConstructorInfo && !type!.ContainsGenericParameters)
            reaches.UnionWith(type.GetMethods(Everything).Where(one => one.IsVirtual));
    }

    static string Name(MemberInfo member) => Counted().Replace($"{member.DeclaringType}.{member}", "");

    /// <summary>Lambdas are numbered through; one more above must not change those below.</summary>
    [GeneratedRegex(@"(?<=__|DisplayClass|>d__|>b__|>g__\w+\|)[0-9_]+")]
    private static partial Regex Counted();
}

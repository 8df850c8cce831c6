using System.Reflection;

namespace Lorvex.Backstage;

/// <summary>
/// What of a battle that is over is still held: every static field of ours is followed, through lists, tables and whatever else it
/// leads to, until something destroyed turns up.
/// </summary>
static class Leftovers
{
    const BindingFlags Own = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>.NET's own business, and what can't lead back to the game.</summary>
    static readonly string[] elsewhere = ["System.Reflection", "System.Threading", "System.Numerics", "System.IO", "System.Globalization"];

    static readonly Dictionary<Type, FieldInfo[]> fieldsOf = [];

    /// <summary>One line for each static field that leads to something dead, by the shortest way.</summary>
    public static List<string> Find()
    {
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        var found = new SortedDictionary<string, string>();
        var next = new Queue<(object Value, string Field, string Way)>();
        foreach (var field in typeof(LXStartUp).Assembly.GetTypes().Concat(typeof(Thing).Assembly.GetTypes())
            // the engine's lists of all that lives are long: they are tidied only now and then
            .Where(static type => !type.ContainsGenericParameters && type != typeof(World))
            .SelectMany(static type => type.GetFields(Own | BindingFlags.Static))
            .Where(static field => !field.IsLiteral && Leads(field.FieldType)))
            if (field.GetValue(null) is { } value)
                next.Enqueue((value, $"{field.DeclaringType!.FullName!.Replace("Lorvex.", "")}.{field.Name}", ""));

        while (next.TryDequeue(out var at))
        {
            if (at.Value is Thing thing and (Node or Component) && !thing) found.TryAdd(at.Field, $"{at.Field}{at.Way} holds {thing}");
            else if (!Plays(at.Value.GetType()) && (at.Value.GetType().IsValueType || seen.Add(at.Value)))
                foreach (var (value, step) in Inside(at.Value))
                    next.Enqueue((value, at.Field, at.Way + step));
        }
        return [.. found.Values];
    }

    /// <summary>A stage or a test may hold on to whom it likes.</summary>
    static bool Plays(Type type) =>
        type.Assembly.GetName().Name is "Lorvex.Stages" or "Lorvex.Backstage" or "Lorvex.Tests" or "Lorvex.Bench";

    static IEnumerable<(object Value, string Step)> Inside(object value)
    {
        if (value is Array array)
        {
            foreach (var item in array)
                if (item != null)
                    yield return (item, "[]");
            yield break;
        }
        if (!fieldsOf.TryGetValue(value.GetType(), out var fields)) fieldsOf[value.GetType()] = fields = [.. FieldsOf(value.GetType())];
        foreach (var field in fields)
            if (field.GetValue(value) is { } held)
                yield return (held, $".{field.Name}");
    }

    static IEnumerable<FieldInfo> FieldsOf(Type? type)
    {
        for (; type != null; type = type.BaseType)
            foreach (var field in type.GetFields(Own | BindingFlags.Instance))
                if (Leads(field.FieldType))
                    yield return field;
    }

    static readonly Dictionary<Type, bool> leads = [];

    /// <summary>A structure does if anything in it does: a mesh has millions of corners.</summary>
    static bool Leads(Type type)
    {
        if (leads.TryGetValue(type, out var known)) return known;
        return leads[type] = !type.IsPrimitive && !type.IsEnum && !type.IsPointer && !type.IsFunctionPointer && !type.IsByRefLike
            && type != typeof(string) && !typeof(MemberInfo).IsAssignableFrom(type)
            && !Array.Exists(elsewhere, room => type.Namespace?.StartsWith(room, StringComparison.Ordinal) == true)
            && (!type.IsValueType || FieldsOf(type).Any()) && (!type.IsArray || Leads(type.GetElementType()!));
    }
}

namespace Lorvex.Platform;

public static class Lists
{
    /// <summary>
    /// For a few values at a time: <c>AddRange([a, b, c])</c> leaves an array behind each time, millions of them while a field is built.
    /// </summary>
    public static void AddAll<T>(this List<T> list, params ReadOnlySpan<T> values) => list.AddRange(values);
}

namespace Lorvex.Platform;

/// <summary>
/// Things of which an owner has one each, made when somebody first asks. They go with their owner: nobody has to remember to clear them.
/// </summary>
public sealed class Belongings
{
    static int kinds;

    static class Place<T>
    {
        public static readonly int Number = Interlocked.Increment(ref kinds) - 1;
    }

    volatile object?[] things = new object?[64];

    public T Own<T>() where T : class, new()
    {
        var known = things;
        var place = Place<T>.Number;
        return place < known.Length && known[place] is { } thing ? (T)thing : Make<T>(place);
    }

    T Make<T>(int place) where T : class, new()
    {
        lock (this)
        {
            if (place < things.Length && things[place] is { } thing) return (T)thing;
            var made = new T();
            // whoever reads meanwhile keeps the old list
            var next = new object?[Math.Max(things.Length, place + 16)];
            things.CopyTo(next, 0);
            next[place] = made;
            things = next;
            return made;
        }
    }
}

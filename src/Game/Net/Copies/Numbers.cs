namespace Lorvex;

/// <summary>
/// The numbers by which a host and its players speak of the same soldier, vehicle or drone. The host gives one to each for as
/// long as it is there; 0 means none.
/// </summary>
public sealed class Numbers<T> where T : Component
{
    readonly Dictionary<T, ushort> numberOf = [];
    readonly Dictionary<ushort, T> thingOf = [];
    readonly List<T> gone = [];
    ushort last;

    /// <summary>In the order in which they came. Some may have been destroyed since the last look.</summary>
    public IReadOnlyDictionary<T, ushort> All => numberOf;

    public ushort Of(T? thing) => thing is not null && numberOf.TryGetValue(thing, out var number) ? number : (ushort)0;

    public T? Find(ushort number) => thingOf.GetValueOrDefault(number);

    /// <summary>A client's copy has the number that the host told.</summary>
    public void Put(T thing, ushort number)
    {
        numberOf[thing] = number;
        thingOf[number] = thing;
    }

    public void Remove(ushort number)
    {
        if (thingOf.Remove(number, out var thing)) numberOf.Remove(thing);
    }

    /// <summary>Takes the numbers from what isn't there any more.</summary>
    public void Drop(Predicate<T> isGone, Action<ushort> tell)
    {
        foreach (var thing in numberOf.Keys)
            if (isGone(thing))
                gone.Add(thing);
        foreach (var thing in gone)
        {
            var number = numberOf[thing];
            Remove(number);
            tell(number);
        }
        gone.Clear();
    }

    /// <summary>The number of something new; none if it has one. After the highest comes 1 again, and what is in use is left out.</summary>
    public bool Add(T thing, out ushort number)
    {
        if (numberOf.TryGetValue(thing, out number)) return false;
        do last++;
        while (last == 0 || thingOf.ContainsKey(last));
        Put(thing, number = last);
        return true;
    }
}

namespace Lorvex;

/// <summary>How something was at one moment, as the host told it.</summary>
public abstract class LXMoment
{
    /// <summary>On the host's clock.</summary>
    public float At;
}

/// <summary>
/// What the host told of one soldier, vehicle or drone, moment after moment. It is shown as it was between two of them, so that
/// late datagrams aren't seen.
/// </summary>
/// <param name="blank">Makes one to be filled; those that are over are filled again.</param>
/// <param name="most">So many are kept.</param>
/// <param name="movesOn">Seconds for which it goes on by itself when nothing comes.</param>
/// <param name="beyond">How far at most, counted from the last moment but one to the last.</param>
public sealed class Track<T>(Func<T> blank, int most, float movesOn, float beyond = float.MaxValue) where T : LXMoment
{
    /// <summary>Seconds; moments closer together tell of no movement.</summary>
    const float Instant = 0.001f;

    readonly List<T> moments = [];
    readonly Stack<T> spare = [];

    public T? Newest => moments.Count > 0 ? moments[^1] : null;

    /// <summary>To be filled and then added; none if what came is late, or came before.</summary>
    public T? Begin(float at)
    {
        if (Newest is { } newest && at <= newest.At) return null;
        var moment = spare.TryPop(out var used) ? used : blank();
        moment.At = at;
        return moment;
    }

    public void Add(T moment)
    {
        moments.Add(moment);
        if (moments.Count > most) Forget(moments.Count - most);
    }

    void Forget(int count)
    {
        for (var i = 0; i < count; i++) spare.Push(moments[i]);
        moments.RemoveRange(0, count);
    }

    /// <summary>
    /// The two moments around this one, and how far it is from the first to the second; beyond 1 if nothing newer has come. Ask only when
    /// there is a <see cref="Newest"/>.
    /// </summary>
    public (T From, T To, float Share) Around(float moment)
    {
        var newer = 0;
        while (newer < moments.Count && moments[newer].At <= moment) newer++;
        if (newer == 0) return (moments[0], moments[0], 0);
        if (newer < moments.Count)
        {
            // the one before stays, for when nothing comes after these two
            if (newer > 1) Forget(newer - 1);
            var (from, to) = (moments[0], moments[1]);
            return (from, to, (moment - from.At) / (to.At - from.At));
        }
        var last = moments[^1];
        var before = moments[Math.Max(moments.Count - 2, 0)];
        var between = last.At - before.At;
        return between < Instant ? (last, last, 0) : (before, last, MathF.Min(1 + MathF.Min(moment - last.At, movesOn) / between, beyond));
    }
}

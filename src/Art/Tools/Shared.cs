namespace Lorvex.Art;

/// <summary>Something large that several recipes need: the first one makes it, and when all are done it is put away.</summary>
sealed class Shared<T>(Func<T> make) : Shared
{
    Lazy<T> made = new(make);

    public T Value => made.Value;

    protected override void Forget() => made = new(make);
}

abstract class Shared
{
    static readonly List<Shared> all = [];

    protected Shared()
    {
        lock (all) all.Add(this);
    }

    protected abstract void Forget();

    public static void PutAway()
    {
        lock (all) all.ForEach(static one => one.Forget());
    }
}

using System.Reflection;
using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>All components that exist: found by type, called in order, buried at the end of the frame.</summary>
public static class World
{
    // ---- finding by type ----

    static readonly TypeList everyone = new();
    static readonly Dictionary<Type, TypeList> lists = new() { [typeof(Component)] = everyone };
    static readonly Dictionary<Type, TypeList[]> listsOf = [];

    /// <summary>
    /// Every living component of a class or interface in the loaded scenes, oldest first, from a list that is kept.
    /// Those that are off are left out unless asked for.
    /// </summary>
    public static Found<T> All<T>(bool inactive = false) where T : class
    {
        if (!lists.TryGetValue(typeof(T), out var list))
        {
            lists[typeof(T)] = list = new TypeList();
            listsOf.Clear();
            foreach (var component in everyone.Members)
                if (component is T && !component.Dead)
                    list.Members.Add(component);
        }
        return new Found<T>(list.Members, inactive);
    }

    /// <summary>The oldest one, or none.</summary>
    public static T? First<T>(bool inactive = false) where T : class
    {
        foreach (var found in All<T>(inactive)) return found;
        return null;
    }

    /// <summary>The one that there is, or a new one that stays for the whole run.</summary>
    public static T Begin<T>() where T : Component, new() => First<T>(inactive: true) ?? new Node(typeof(T).Name).Keep().Add<T>();

    public readonly struct Found<T>(List<Component> members, bool inactive) where T : class
    {
        public Enumerator GetEnumerator() => new(members, inactive);

        public int Count
        {
            get
            {
                var count = 0;
                foreach (var _ in this) count++;
                return count;
            }
        }

        public List<T> ToList()
        {
            var list = new List<T>();
            foreach (var one in this) list.Add(one);
            return list;
        }

        public struct Enumerator(List<Component> members, bool inactive)
        {
            // newcomers of this very loop are not visited
            readonly int count = members.Count;
            int next;

            public T Current { get; private set; } = null!;

            public bool MoveNext()
            {
                while (next < count && next < members.Count)
                {
                    var component = members[next++];
                    if (inactive ? component.Dead : !component.On) continue;
                    Current = (T)(object)component;
                    return true;
                }
                return false;
            }
        }
    }

    sealed class TypeList
    {
        public readonly List<Component> Members = [];
        public int Forgotten;

        /// <summary>Only now and then: the lists are long. Between frames, so that no loop loses its place.</summary>
        public void Tidy()
        {
            if (Forgotten >= 32 && Forgotten * 8 >= Members.Count) ForgetDead();
        }

        public void ForgetDead()
        {
            Members.RemoveAll(component => component.Dead);
            Forgotten = 0;
        }
    }

    internal static void Register(Component component)
    {
        foreach (var list in ListsOf(component.GetType())) list.Members.Add(component);
    }

    /// <summary>A scene went: nothing of it is held on to.</summary>
    internal static void ForgetDead()
    {
        foreach (var list in lists.Values) list.ForgetDead();
        doomed.RemoveAll(static one => one.Node.Dead);
    }

    static TypeList[] ListsOf(Type type) => listsOf.TryGetValue(type, out var fitting) ? fitting : listsOf[type] = FindLists(type);

    static TypeList[] FindLists(Type type) => [.. lists.Where(list => list.Key.IsAssignableFrom(type)).Select(list => list.Value)];

    internal static void Forget(Component component)
    {
        foreach (var list in ListsOf(component.GetType())) list.Forgotten++;
        foreach (var list in CallsOf(component.GetType())) list.Forget(component);
    }

    // ---- calling in order ----

    static readonly Dictionary<Type, int> orders = [];

    /// <summary>Of a component's type; usually 0.</summary>
    internal static int OrderOf(Type type)
    {
        if (!orders.TryGetValue(type, out var order))
            orders[type] = order = type.GetCustomAttribute<OrderAttribute>(inherit: true)?.Order ?? 0;
        return order;
    }

    internal static readonly CallList Starts = new("Start");
    internal static readonly CallList Steps = new("Step");
    internal static readonly CallList Frames = new("Frame");
    internal static readonly CallList Lates = new("Late");
    internal static readonly CallList Guis = new("DrawGui");

    static readonly CallList[] callLists = [Starts, Steps, Frames, Lates, Guis];

    /// <summary>While a scene loads, its components wait there instead: nothing of it starts before all of it is done.</summary>
    internal static void Enlist(Component component)
    {
        if (component.Dead || CallsOf(component.GetType()) is not { Length: > 0 } calls) return;
        if (component.Node.Scene.Held)
        {
            component.Node.Scene.Waiting.Add(component);
            return;
        }
        foreach (var list in calls) list.Add(component);
    }

    /// <summary>What a type wants to be called for. Most things in a scene want nothing: thousands of walls and trees.</summary>
    static CallList[] CallsOf(Type type) => callsOf.TryGetValue(type, out var calls) ? calls : callsOf[type] = FindCalls(type);

    static CallList[] FindCalls(Type type) => Array.FindAll(callLists, list => list.Concerns(type));

    static readonly Dictionary<Type, CallList[]> callsOf = [];

    /// <summary>The components that have one callback, by order and age.</summary>
    internal sealed class CallList(string callback)
    {
        readonly List<Entry> entries = [];
        readonly List<Entry> newcomers = [];
        readonly HashSet<Component> known = [];
        static long ages;
        int dead;

        readonly record struct Entry(Component Component, int Order, long Age) : IComparable<Entry>
        {
            public int CompareTo(Entry other) => Order != other.Order ? Order.CompareTo(other.Order) : Age.CompareTo(other.Age);
        }

        /// <summary>Does a type have this callback?</summary>
        public bool Concerns(Type type) => type.GetMethod(callback, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic,
            Type.EmptyTypes)!.DeclaringType != typeof(Component);

        public void Add(Component component)
        {
            if (known.Add(component)) newcomers.Add(new Entry(component, OrderOf(component.GetType()), ages++));
        }

        /// <summary>Calls everyone who is on. What is added meanwhile has its turn the next time.</summary>
        public void CallAll(Action<Component> call)
        {
            Settle();
            foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries))
            {
                var component = entry.Component;
                if (component is { Started: false, On: true }) component.EnsureStarted();
                if (!component.On) continue;
                using var piece = Delays.Of(component);
                try
                {
                    call(component);
                }
                catch (Exception error)
                {
                    Log.Exception(error, $"{component}, {callback}");
                }
            }
        }

        /// <summary>Starts everyone who is on and lets him go; whom a start creates starts in the same round.</summary>
        public void StartAll()
        {
            do
            {
                Settle();
                // many sleep for long
                var started = false;
                foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries))
                {
                    if (entry.Component.On) entry.Component.EnsureStarted();
                    started |= entry.Component.Started;
                }
                if (started)
                    entries.RemoveAll(entry =>
                    {
                        if (!entry.Component.Started && !entry.Component.Dead) return false;
                        known.Remove(entry.Component);
                        return true;
                    });
            } while (newcomers.Count > 0);
        }

        public void Forget(Component component)
        {
            if (known.Remove(component)) dead++;
        }

        public void Settle()
        {
            if (newcomers.Count > 0)
            {
                entries.AddRange(newcomers);
                newcomers.Clear();
                entries.Sort();
            }
            if (dead == 0) return;
            entries.RemoveAll(static entry => entry.Component.Dead);
            dead = 0;
        }
    }

    // ---- moved nodes ----

    /// <summary>Watched nodes that moved since they were last handled.</summary>
    internal static readonly List<Node> Moved = [];

    // ---- the dead ----

    static readonly Queue<Thing> graves = [];
    static readonly List<(Node Node, double At)> doomed = [];

    internal static void Bury(Thing thing) => graves.Enqueue(thing);
    internal static void BuryLater(Node node, float seconds) => doomed.Add((node, Time.Now + seconds));

    internal static void CondemnDue()
    {
        for (var i = doomed.Count - 1; i >= 0; i--)
        {
            if (doomed[i].At > Time.Now) continue;
            doomed[i].Node.Destroy();
            doomed.RemoveAt(i);
        }
    }

    internal static void BuryDead()
    {
        while (graves.TryDequeue(out var thing))
        {
            if (thing is Node node) node.Free();
            else if (thing is Component component) component.Free();
        }
        foreach (var list in lists.Values) list.Tidy();
        // a server calls no screens, which would strike the dead from their list
        if (Engine.Headless) Guis.Settle();
    }
}

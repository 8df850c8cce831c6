using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>A name, a place in the tree, a pose (see Node.Pose.cs) and the components that give it life.</summary>
public sealed partial class Node : Thing
{
    readonly List<Node> children = [];
    readonly List<Component> components = [];
    Node? parent;
    bool active = true;

    public Node(string name = "", Node? parent = null, bool active = true)
    {
        Name = name;
        this.active = active;
        Scene = parent?.Scene ?? Scenes.Current;
        if (parent != null)
        {
            this.parent = parent;
            parent.children.Add(this);
            Layer = parent.Layer;
            if (parent.Dead) Bury(this);
        }
        else Scene.Roots.Add(this);
        ActiveInTree = active && (parent?.ActiveInTree ?? Scene.Awake);
    }

    /// <summary>
    /// A root that is in no world yet, inactive: any one thread may build below it, with ordinary code, until it is
    /// <see cref="Join"/>ed to the scene.
    /// </summary>
    public static Node Apart(string name = "") => new(name, new Scene(name) { Apart = true, Awake = false });

    Node(string name, Scene scene)
    {
        Name = name;
        Scene = scene;
        active = false;
        scene.Roots.Add(this);
    }

    /// <summary>What was built apart enters the present scene. It wakes when it is activated, but never before this.</summary>
    public void Join()
    {
        Scene.Roots.Remove(this);
        Scenes.Current.Roots.Add(this);
        MoveToScene(Scenes.Current);
        RefreshActive();
    }

    /// <summary>0..31; masks of cameras, lamps and physics choose by it.</summary>
    public int Layer { get; set; }

    /// <summary>Never moves: may be batched, cooked and lit once.</summary>
    public bool Static { get; set; }

    public Scene Scene { get; private set; }

    public ReadOnlySpan<Node> Children => CollectionsMarshal.AsSpan(children);
    public ReadOnlySpan<Component> Components => CollectionsMarshal.AsSpan(components);

    // ---- place in the tree ----

    public Node? Parent
    {
        get => parent;
        set => SetParent(value, keepWorldPose: true);
    }

    public Node Root => parent?.Root ?? this;

    public void SetParent(Node? value, bool keepWorldPose)
    {
        // the dead stay where they were, so that all of them are freed together
        if (value == parent || Dead) return;
        if (value != null && value.IsWithin(this)) throw new InvalidOperationException($"{this} can't hang below itself");
        var (position, rotation, scale) = keepWorldPose ? (Position, Rotation, Scale) : default;

        if (parent != null) parent.children.Remove(this);
        else Scene.Roots.Remove(this);
        parent = value;
        if (value != null) value.children.Add(this);
        else Scene.Roots.Add(this);
        if (value != null && value.Scene != Scene) MoveToScene(value.Scene);

        if (keepWorldPose)
        {
            var above = value?.Scale ?? Vector3.One;
            localScale = new Vector3(Ratio(scale.X, above.X), Ratio(scale.Y, above.Y), Ratio(scale.Z, above.Z));
            MarkMoved();
            SetPose(position, rotation);
        }
        else MarkMoved();
        RefreshActive();
        if (value is { Dead: true }) Bury(this);

        static float Ratio(float own, float above) => above == 0 ? own : own / above;
    }

    /// <summary>Is this the given node, or anywhere below it?</summary>
    public bool IsWithin(Node other)
    {
        for (var node = this; node != null; node = node.parent)
            if (node == other)
                return true;
        return false;
    }

    /// <summary>Survives scene changes, with everything below it.</summary>
    public Node Keep()
    {
        if (Dead) return this;
        if (parent != null) SetParent(null, keepWorldPose: true);
        Scene.Roots.Remove(this);
        Scenes.Kept.Roots.Add(this);
        MoveToScene(Scenes.Kept);
        return this;
    }

    void MoveToScene(Scene scene)
    {
        var apart = Scene.Apart;
        Scene = scene;
        if (!scene.Apart)
        {
            if (apart && Dead) Bury(this);
            foreach (var component in components)
                if (!apart) World.Enlist(component);
                else if (component.Dead) Bury(component);
                else World.Register(component);
        }
        foreach (var child in children) child.MoveToScene(scene);
    }

    // ---- active or not ----

    /// <summary>The node's own switch. Components wake when it and all above it are first active.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value || Dead) return;
            active = value;
            RefreshActive();
        }
    }

    public bool ActiveInTree { get; private set; }

    void RefreshActive()
    {
        var now = active && (parent?.ActiveInTree ?? Scene.Awake) && !Dead;
        if (now == ActiveInTree) return;
        ActiveInTree = now;
        // callbacks may add parts while we are at it
        for (var i = 0; i < components.Count; i++) components[i].RefreshOn();
        for (var i = 0; i < children.Count; i++)
        {
            var child = children[i];
            child.RefreshActive();
            // one has left, so the others have moved up: whoever was asked already has nothing more to do
            if (i >= children.Count || children[i] != child) i = -1;
        }
    }

    // ---- components ----

    /// <summary>On an active node the component wakes at once; on an inactive one when the node is activated.</summary>
    public T Add<T>() where T : Component, new()
    {
        var component = new T();
        Attach(component);
        return component;
    }

    /// <summary>One that is complete already: <c>node.Add(new Light { Range = 3 })</c>. It never wakes half done.</summary>
    public T Add<T>(T component) where T : Component
    {
        Attach(component);
        return component;
    }

    public Component Add(Type type)
    {
        var component = (Component)Activator.CreateInstance(type)!;
        Attach(component);
        return component;
    }

    void Attach(Component component)
    {
        if (Dead) throw new InvalidOperationException($"{this} is destroyed");
        components.Add(component);
        component.Attach(this);
    }

    internal void Detach(Component component) => components.Remove(component);

    /// <summary>The first living component of this class or interface.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T wanted && !component.Dead)
                return wanted;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    public T? GetAbove<T>() where T : class
    {
        for (var node = this; node != null; node = node.parent)
            if (node.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>The first one on this node or below it, depth first.</summary>
    public T? GetBelow<T>(bool inactive = false) where T : class
    {
        if (!inactive && !ActiveInTree) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in children)
            if (child.GetBelow<T>(inactive) is { } found)
                return found;
        return null;
    }

    /// <summary>All on this node and below it, depth first, added to the caller's list.</summary>
    public void GetAllBelow<T>(List<T> into, bool inactive = false) where T : class
    {
        if (!inactive && !ActiveInTree) return;
        foreach (var component in components)
            if (component is T wanted && !component.Dead)
                into.Add(wanted);
        foreach (var child in children) child.GetAllBelow(into, inactive);
    }

    public List<T> GetAllBelow<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        GetAllBelow(found, inactive);
        return found;
    }

    // ---- finding by name ----

    public Node? Child(string name)
    {
        foreach (var child in children)
            if (!child.Dead && child.Name == name)
                return child;
        return null;
    }

    /// <summary>Any descendant with exactly this name, depth first.</summary>
    public Node? Find(string name) => Find(node => node.Name == name);

    /// <summary>Any descendant that fits, depth first.</summary>
    public Node? Find(Predicate<Node> fits)
    {
        foreach (var child in children)
        {
            if (child.Dead) continue;
            if (fits(child)) return child;
            if (child.Find(fits) is { } found) return found;
        }
        return null;
    }

    // ---- the end ----

    /// <summary>Everything below goes with it. All of it reads as "none" from now on.</summary>
    public override void Destroy()
    {
        if (Dead) return;
        MarkDead();
        Bury(this);
    }

    /// <summary>Frees it at the end of the frame; what is in no world yet, after it has joined one.</summary>
    internal void Bury(Thing thing)
    {
        if (!Scene.Apart) World.Bury(thing);
    }

    /// <summary>Callbacks and freeing too happen before this returns.</summary>
    public void DestroyNow()
    {
        if (!Dead) MarkDead();
        Free();
    }

    public void DestroyAfter(float seconds) => World.BuryLater(this, seconds);

    void MarkDead()
    {
        Dead = true;
        foreach (var component in components) component.MarkDead();
        foreach (var child in children) child.MarkDead();
    }

    internal void Free()
    {
        if (Freed) return;
        Freed = true;
        // it may have come here after the others had died
        Dead = true;
        ActiveInTree = false;
        for (var i = children.Count - 1; i >= 0; i--) children[i].Free();
        for (var i = components.Count - 1; i >= 0; i--) components[i].Free();
        if (parent is { Freed: false }) parent.children.Remove(this);
        else if (parent == null) Scene.Roots.Remove(this);
    }

    internal bool Freed { get; private set; }
}

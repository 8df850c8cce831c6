using System.Collections;

namespace Lorvex.Platform;

/// <summary>Callbacks run by this number, equal numbers by age; what has none runs at 0.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OrderAttribute(int order) : Attribute
{
    /// <summary>The engine's own: particles are born and drawn where their node has been moved to.</summary>
    public const int Particles = 31000;

    public int Order => order;
}

/// <summary>
/// What a node does. In this order: <see cref="Wake"/>, <see cref="SwitchedOn"/>, <see cref="Start"/>, then each frame
/// <see cref="Step"/> (0 to n times), <see cref="Frame"/>, <see cref="Late"/>, <see cref="DrawGui"/>, and at the end
/// <see cref="SwitchedOff"/>, <see cref="Destroyed"/>. An exception in one of them is logged and stops nothing else.
/// </summary>
public abstract class Component : Thing
{
    bool enabled = true;
    bool on;
    bool woken;
    bool freed;

    public Node Node { get; private set; } = null!;

    public override string Name
    {
        get => Node?.Name ?? "";
        set => Node.Name = value;
    }

    /// <summary>The component's own switch.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            enabled = value;
            if (Node != null) RefreshOn();
        }
    }

    /// <summary>Enabled, on an active node, alive: gets its callbacks.</summary>
    public bool On => on && !Dead;

    /// <summary>Once, when first on an active node. Others may not be there yet.</summary>
    protected virtual void Wake() { }

    protected virtual void SwitchedOn() { }

    /// <summary>Once, before the first step or frame; the world is complete.</summary>
    protected virtual void Start() { }

    /// <summary>Before each physics step; <see cref="Time.Now"/> is the step's time.</summary>
    protected virtual void Step() { }

    protected virtual void Frame() { }

    /// <summary>After all frame callbacks and tasks, before the cameras draw.</summary>
    protected virtual void Late() { }

    /// <summary>Once for every event of the immediate-mode GUI; <see cref="Platform.Gui"/> has what to draw with.</summary>
    protected virtual void DrawGui() { }

    protected virtual void SwitchedOff() { }
    protected virtual void Destroyed() { }

    public override void Destroy()
    {
        if (Dead) return;
        MarkDead();
        Node.Bury(this);
    }

    // ---- tasks ----

    /// <summary>
    /// Runs a task that is resumed every frame and dies with this component. It yields null for the next frame, or a
    /// <see cref="Wait"/>; its first part runs at once.
    /// </summary>
    public Routine Run(IEnumerator steps) => Routines.Run(this, steps);

    public void StopRoutines() => Routines.StopAll(this);

    // ---- short ways to the node ----

    public T? Get<T>() where T : class => Node.Get<T>();

    // ---- called by the engine ----

    internal void CallStep() => Step();
    internal void CallFrame() => Frame();
    internal void CallLate() => Late();
    internal void CallGui() => DrawGui();

    internal void Attach(Node node)
    {
        Node = node;
        if (node.Scene.Apart) return;
        World.Register(this);
        RefreshOn();
    }

    internal void RefreshOn()
    {
        var now = enabled && Node.ActiveInTree && !Dead;
        if (Node.ActiveInTree && !woken && !Dead)
        {
            woken = true;
            World.Enlist(this);
            Guard.Call(this, static component => component.Wake());
            // waking may have switched it
            now = enabled && Node.ActiveInTree && !Dead;
        }
        if (now == on) return;
        on = now;
        if (now) Guard.Call(this, static component => component.SwitchedOn());
        else Guard.Call(this, static component => component.SwitchedOff());
    }

    internal bool Started { get; private set; }

    internal void EnsureStarted()
    {
        if (Started) return;
        Started = true;
        Guard.Call(this, static component => component.Start());
    }

    internal void MarkDead() => Dead = true;

    internal void Free()
    {
        if (freed) return;
        freed = true;
        MarkDead();
        if (on)
        {
            on = false;
            Guard.Call(this, static component => component.SwitchedOff());
        }
        if (woken) Guard.Call(this, static component => component.Destroyed());
        if (!Node.Scene.Apart)
        {
            Routines.StopAll(this);
            World.Forget(this);
        }
        if (!Node.Freed) Node.Detach(this);
    }
}

namespace Lorvex.Platform;

public enum ShadowMode { On, Off, Only }

/// <summary>Whatever draws its node: how it looks is a list of materials, one for each part of the mesh.</summary>
public abstract partial class VisibleComponent : Component
{
    public Material?[] Materials = [];
    public ShadowMode Shadows = ShadowMode.On;
    public bool ReceivesShadows = true;

    /// <summary>In the player's own hands: nothing in the world cuts into it.</summary>
    public bool Held;

    /// <summary>Values of its own that go before the materials'.</summary>
    public Overrides? Overrides;

    public Material? Material
    {
        get => Materials.Length > 0 ? Materials[0] : null;
        set => Materials = [value];
    }

    /// <summary>Whatever it may be drawn with, near or far.</summary>
    public virtual IEnumerable<Material?> AllMaterials => Materials;

    // ---- forced off ----

    /// <summary>Of this one alone: a copy's would never let go of it.</summary>
    [NotCopied] object? hider;

    /// <summary>Not drawn, whatever else is set, until the same owner lets go: two hiders don't undo each other.</summary>
    public void ForceOff(object owner) => hider ??= owner;

    public void LetGo(object owner)
    {
        if (hider == owner) hider = null;
    }

    public bool ForcedOff => hider != null;

    // ---- seen or not ----

    internal int SeenFrame;

    /// <summary>Did any camera have it in view in the last drawn frame?</summary>
    public bool WasSeen => Visible.WasSeen(this);

    // ---- for those who draw ----

    /// <summary>Around all of it; right at once after a move. Empty: there is nothing to draw.</summary>
    public abstract Bounds WorldBounds { get; }

    /// <summary>What the lit shaders read from the instance: z is 1 where no shadow falls.</summary>
    protected internal Vector4 Extra => new(0, 0, ReceivesShadows ? 0 : 1, 0);

    /// <summary>
    /// Brings it a little nearer to the GPU, in the shape that this camera would see if it turned there. True: it is there.
    /// </summary>
    public virtual bool Approach(Camera eye) => true;

    /// <summary>Adds its pieces to what the view draws. Called only when the view sees its bounds.</summary>
    protected internal abstract void Draw(View view);
}

public sealed partial class MeshRenderer : VisibleComponent
{
    public Mesh? Mesh;

    [NotCopied] Bounds bounds;
    [NotCopied] (Mesh? Mesh, int Version, int Pose) boundsOf;

    public override Bounds WorldBounds
    {
        get
        {
            if (!Mesh) return Bounds.None;
            var now = (Mesh, Mesh.Version, Node.PoseVersion);
            if (boundsOf != now)
            {
                bounds = Mesh.Bounds.Transformed(Node.ToWorld);
                boundsOf = now;
            }
            return bounds;
        }
    }

    Mesh ShapeFor(View view, in Bounds around) =>
        Mesh!.Rougher == null ? Mesh : view.Rough(Mesh, around.Centre, around.Size.Length());

    public override bool Approach(Camera eye) =>
        !Mesh || WorldBounds is var around && !eye.View.Notices(around) || ShapeFor(eye.View, around).Approach();

    protected internal override void Draw(View view)
    {
        var around = WorldBounds;
        if (!Held && !view.Notices(around)) return;
        var mesh = ShapeFor(view, around);
        if (Arrivals.Wait && mesh.Waits)
        {
            var near = Held || Vector3.DistanceSquared(around.Centre, view.Eye) < Arrivals.Near * Arrivals.Near;
            if (mesh.Meanwhile(Mesh!, near) is not { } there)
            {
                Arrivals.Miss();
                return;
            }
            mesh = there;
        }
        for (var part = view.ForShadow ? view.AddShadow(mesh, Materials, Node.ToWorld, Overrides) : 0; part < mesh.PartCount; part++)
            view.Add(mesh, part, part < Materials.Length ? Materials[part] : Material, Node.ToWorld, Overrides, Extra, Held);
    }
}

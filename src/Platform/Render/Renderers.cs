namespace Lorvex.Platform;

public enum ShadowMode { On, Off, Only }

/// <summary>Whatever draws its node: how it looks is a list of materials, one for each part of the mesh.</summary>
public abstract partial class VisibleComponent : Component
{
    public Material?[] Materials = [];
    public ShadowMode Shadows = ShadowMode.On;
    public bool ReceivesShadows = true;

    public Material? Material
    {
        get => Materials.Length > 0 ? Materials[0] : null;
        set => Materials = [value];
    }
}

public sealed partial class MeshRenderer : VisibleComponent
{
    public Mesh? Mesh;
}

/// <summary>A mesh bent by bones: <see cref="Bones"/> in the order of the mesh's bind poses.</summary>
public sealed partial class SkinnedRenderer : VisibleComponent
{
    public Mesh? Mesh;
    public Node[] Bones = [];
}

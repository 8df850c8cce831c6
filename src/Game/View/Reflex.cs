namespace Lorvex;

/// <summary>The dot in the glass of a reflex sight: it lies where the weapon points, and is seen only through the glass.</summary>
[Order(LXOrder.Dots)]
sealed class Reflex : Component
{
    Material glass = null!;
    Node weapon = null!;
    bool ring;

    public static void Fit(Node sight, LXGun rifle, Node weapon, LXAttachment what)
    {
        if (sight.Find("glass")?.Get<MeshRenderer>() is not { } pane) return;
        var glass = new Material("Lorvex/Reflex");
        pane.Materials = [glass];
        pane.Node.Add(new Reflex { weapon = weapon, ring = what.Ring, glass = glass });
        if (what.Thermal) pane.Node.Add(new WarmGlass { Glass = glass, Rifle = rifle });
    }

    protected override void Late()
    {
        glass.Set("_Ahead", new Vector4(weapon.Forward, ring ? 1 : 0));
        glass.Set("_Right", new Vector4(weapon.Right, 0));
    }
}

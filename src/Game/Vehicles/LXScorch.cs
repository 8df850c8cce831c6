using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>How rust and fire change a vehicle: its paint, its panes, and what it stands on.</summary>
public static class LXScorch
{
    /// <summary>Of a wheel's height: when its tyre is gone, the rim stands on the ground.</summary>
    internal const float TyreShare = 0.24f;

    static readonly Color rust = Color.Hex(0x664433);

    /// <param name="Tint">Of the paint that is left.</param>
    /// <param name="Wear">How much of it is gone: rust shows there.</param>
    sealed record Look(string Name, Color Tint, float Wear, Color Glass)
    {
        public readonly ConditionalWeakTable<Material, Material> Painted = [];
    }

    static readonly Look rusty = new(" rusty", new(0.95f, 0.84f, 0.74f), 1.75f, new(0.3f, 0.28f, 0.24f, 0.55f)),
        burnt = new(" burnt", new(0.42f, 0.37f, 0.34f), 2.3f, default);

    /// <summary>Repaints all that is seen below a node. Gives the metres by which it has sunk: fire takes tyres and panes.</summary>
    public static float Spoil(Node vehicle, bool byFire)
    {
        var look = byFire ? burnt : rusty;
        var sunk = 0f;
        foreach (var part in vehicle.GetAllBelow<VisibleComponent>(inactive: true))
        {
            var wheel = byFire && part.Name.StartsWith("Wheel", StringComparison.Ordinal);
            if (wheel) sunk = MathF.Max(sunk, TyreShare * part.WorldBounds.Size.Y);
            part.Materials = [.. part.Materials.Select(paint => paint ? Painted(paint!, look, gone: wheel && paint!.Name == "rubber")
                : paint)];
            part.Shadows = ShadowMode.On;
        }
        return sunk;
    }

    static Material Painted(Material paint, Look look, bool gone)
    {
        if (gone) return Nothing();
        if (look.Painted.TryGetValue(paint, out var known) && known) return known;
        var copy = paint.Copy();
        copy.Name = paint.Name + look.Name;
        copy.Color = paint.Blend == Blend.Opaque ? look.Tint : look.Glass;
        copy.Set("_Glossiness", 0.06f);
        copy.Set("_Metallic", 0);
        copy.Set("_Wear", look.Wear);
        copy.Set("_Bare", rust);
        copy.Set("_BareMetallic", 0);
        look.Painted.AddOrUpdate(paint, copy);
        return copy;
    }

    static Material? nothing;

    /// <summary>What isn't there any more.</summary>
    static Material Nothing() => nothing
        ? nothing! : nothing = new Material("Unlit") { Name = "gone", Color = default, Blend = Blend.Fade };
}

namespace Lorvex;

/// <summary>Frost on trees and grass: in winter they are planted in white copies of their materials.</summary>
public static partial class LXWinter
{
    /// <summary>Pictures of grass show so many tufts side by side.</summary>
    const int TuftsAcross = 4;

    /// <summary>How much of a tree's colour goes under the frost.</summary>
    const float Pale = 0.62f;

    static readonly HashSet<string> frostNames = ["LX trees", "LX trees extra", "LX grass", "LX grass cards"];

    // one field is built at a time
    static readonly Dictionary<Material, Material> frosted = [];
    static readonly Dictionary<Texture, Texture> frostedTextures = [];

    /// <summary>What becomes of the materials of plants with this name; nothing if they stay as they are.</summary>
    internal static Func<Material, Material>? Frost(string plants)
    {
        if (Engine.Headless || !frostNames.Contains(plants) || !On()) return null;
        var grass = plants.StartsWith("LX grass", StringComparison.Ordinal);
        return material => Frosted(material, grass);
    }

    static Material Frosted(Material material, bool grass)
    {
        if (frosted.TryGetValue(material, out var known)) return known;
        // a map that makes trees of its own makes new ones for each battle
        foreach (var (gone, white) in frosted.Where(static pair => !pair.Key).ToList())
        {
            white.Destroy();
            frosted.Remove(gone);
        }
        var copy = material.Copy();
        copy.Name = material.Name + " frost";
        if (material.Texture is { } texture) copy.Texture = FrostTex(texture, grass);
        copy.Color = grass ? Color.Mix(material.Color, new(0.86f, 0.84f, 0.78f), 0.25f)
            : Color.Mix(material.Color, new(0.78f, 0.81f, 0.8f), 0.2f);
        if (copy.Has("_Glossiness")) copy.Set("_Glossiness", MathF.Min(copy.GetFloat("_Glossiness"), 0.25f));
        return frosted[material] = (Material)copy.Keep();
    }

    static Texture FrostTex(Texture source, bool grass)
    {
        if (frostedTextures.TryGetValue(source, out var known)) return known;
        var plant = Device.Mobile || Quality.Plain ? 256 : 512;
        var halvings = 0;
        while (Math.Max(source.Width, source.Height) >> halvings > plant * (grass ? TuftsAcross : 1)) halvings++;
        var white = new Texture(source.Width >> halvings, source.Height >> halvings, () => Whitened(source, halvings, grass ? 0.7f : Pale))
        {
            Name = source.Name + " frost", Repeats = source.Repeats,
        };
        return frostedTextures[source] = (Texture)white.Keep();
    }

    /// <summary>Pale and a little blue, yet what was darker stays darker.</summary>
    static byte[] Whitened(Texture source, int halvings, float strength)
    {
        var pixels = source.Smaller(halvings);
        source.LetGo();
        Parallel.For(0, pixels.Length / 4, i =>
        {
            var paint = pixels.AsSpan(i * 4, 3);
            var seen = new Vector3(paint[0], paint[1], paint[2]) / 255;
            var pale = Math.Clamp(0.75f * Vector3.Dot(seen, new(0.3f, 0.59f, 0.11f)) + 0.38f, 0, 1);
            var white = Vector3.Clamp(Vector3.Lerp(seen, pale * new Vector3(0.97f, 0.99f, 1.03f), strength), Vector3.Zero, Vector3.One);
            for (var channel = 0; channel < 3; channel++) paint[channel] = (byte)(white[channel] * 255);
        });
        return pixels;
    }
}

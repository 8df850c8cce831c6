namespace Lorvex;

/// <summary>Frost on trees and grass: each of their materials has a white copy that takes its place.</summary>
public static partial class LXWinter
{
    const int MostPasses = 6;
    const float PassSeconds = 3;

    /// <summary>Seconds of a frame after which the next picture waits for the next one.</summary>
    const double SliceSeconds = 0.03;

    /// <summary>Pictures of grass show so many tufts side by side.</summary>
    const int TuftsAcross = 4;

    static readonly HashSet<string> frostNames = ["LX trees", "LX trees extra", "LX grass", "LX grass cards", "LX country decor"];

    static readonly Dictionary<Material, Material> frosted = [];
    static readonly Dictionary<Texture, Texture?> frostedTextures = [];
    static readonly Material frost = (Material)new Material("Hidden/Frost").Keep();

    static LXBattle? frostedFor;
    static int passes;
    static bool any, late;
    static double nextPass;

    /// <summary>Some plants may still come after the first pass, so it looks again a few times.</summary>
    public static void Frost(LXBattle battle)
    {
        // while the field grows, its plants are in no scene
        if (Engine.Headless || !LXTrenchField.Active) return;
        if (battle != frostedFor)
        {
            (frostedFor, passes, nextPass, any) = (battle, 0, 0, false);
            read.Clear();
            foreach (var (gone, copy) in frosted.Where(static pair => !pair.Key).ToList())
            {
                copy.Destroy();
                frosted.Remove(gone);
            }
        }
        if (passes >= MostPasses || Time.Unscaled < nextPass) return;

        late = false;
        var changed = 0;
        foreach (var plants in World.All<Scattered>())
        {
            if (!frostNames.Contains(plants.Name)) continue;
            var grass = plants.Name.StartsWith("LX grass", StringComparison.Ordinal);
            if (plants.Repaint(material => Frosted(material, grass))) changed++;
        }
        any |= changed > 0;
        if (late) return;
        (nextPass, passes) = (Time.Unscaled + PassSeconds, passes + 1);
        if (changed > 0) Log.Info($"[LX] hiver : {changed} plantes / arbres givrés");
        else if (any) passes = MostPasses;
    }

    static Material Frosted(Material material, bool grass)
    {
        if (material.Name.EndsWith(" frost", StringComparison.Ordinal)) return material;
        if (frosted.TryGetValue(material, out var known) && known) return known;
        if (!Sent(material))
        {
            late = true;
            return material;
        }
        var copy = material.Copy();
        copy.Keep();
        copy.Name = material.Name + " frost";
        if (material.Texture is { } texture && FrostTex(texture, grass) is { } white) copy.Texture = white;
        copy.Color = grass ? Color.Mix(material.Color, new(0.86f, 0.84f, 0.78f), 0.25f)
            : Color.Mix(material.Color, new(0.78f, 0.81f, 0.8f), 0.2f);
        if (copy.Has("_Glossiness")) copy.Set("_Glossiness", MathF.Min(copy.GetFloat("_Glossiness"), 0.25f));
        return frosted[material] = copy;
    }

    static readonly Dictionary<Material, Task> read = [];

    /// <summary>The GPU has its picture: that is read on other threads, and sent in parts.</summary>
    static bool Sent(Material material)
    {
        if (!read.TryGetValue(material, out var reading)) read[material] = reading = Task.Run(() => Material.MakeReady([material]));
        if (!reading.IsCompleted) return false;
        while (Time.Spent < SliceSeconds)
            if (!material.Prepare()) return read.Remove(material);
        return false;
    }

    static Texture? FrostTex(Texture source, bool grass)
    {
        if (frostedTextures.TryGetValue(source, out var known)) return known;
        try
        {
            var plant = Device.Mobile || Quality.Plain ? 256f : 512f;
            var share = MathF.Min((grass ? TuftsAcross : 1) * plant / Math.Max(source.Width, source.Height), 1);
            var white = new Picture(Math.Max((int)(source.Width * share), 8), Math.Max((int)(source.Height * share), 8)) { MipMaps = true,
                Name = source.Name + " frost", Repeats = source.Repeats };
            white.Keep();
            frost.Set("_Strength", grass ? 0.7f : 0.62f);
            Renderer.Copy(source, white, frost);
            return frostedTextures[source] = white;
        }
        catch (Exception error)
        {
            Log.Warn($"[LX] hiver : texture givrée {source.Name} : {error.Message}");
            return frostedTextures[source] = null;
        }
    }
}

namespace Lorvex;

/// <summary>Materials of what soldiers wear. Whoever wears the same shares them: that is how many are drawn at once.</summary>
static partial class Cloth
{
    readonly record struct Cut(string Picture, float Gloss, Color Tint, bool Snow, string? Mask, Vector4 TapeOn, Color TapeColor);

    static readonly Dictionary<Cut, Material> cuts = [];

    public static Material Glass => Of("", 0.9f, new Color(0.06f, 0.07f, 0.08f));

    /// <param name="snow">Bleached for the winter.</param>
    /// <param name="mask">A picture that says where tape can be; its four channels are switched by <paramref name="tapeOn"/>.</param>
    public static Material Of(string picture, float gloss, Color tint, bool snow = false, string? mask = null, Vector4 tapeOn = default, Color? tapeColor = null)
    {
        var cut = new Cut(picture, gloss, tint, snow, tapeOn == default ? null : mask, tapeOn, tapeColor ?? default);
        if (cuts.TryGetValue(cut, out var made)) return made;

        var material = new Material(cut.Mask == null ? "Standard" : "Lorvex/Taped") { Name = $"LX3 {Path.GetFileName(picture)}", Color = tint };
        material.Set("_Glossiness", gloss);
        if (picture != "" && (snow ? Snow(picture) : Resources.Get<Texture>(picture)) is { } texture) material.Texture = texture;
        else if (picture != "")
        {
            // dull olive instead of white
            Log.WarnOnce($"[LXSkin] texture du nouveau soldat absente : {picture}");
            material.Color = new(0.42f * tint.R, 0.44f * tint.G, 0.34f * tint.B);
        }
        if (cut.Mask != null)
        {
            material.Set("_TapeMask", Resources.Get<Texture>(cut.Mask));
            material.Set("_TapeColor", cut.TapeColor);
            material.Set("_TapeOn", tapeOn);
        }
        return cuts[cut] = (Material)material.Keep();
    }
}

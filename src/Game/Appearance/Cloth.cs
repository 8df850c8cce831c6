namespace Lorvex;

/// <summary>Materials of what soldiers wear. Whoever wears the same shares them: that is how many are drawn at once.</summary>
public static class Cloth
{
    /// <param name="Mask">A picture that says where tape is; its four channels are switched by <paramref name="TapeOn"/>.</param>
    /// <param name="Dye">The picture is grey and is dyed first.</param>
    /// <param name="Folds">Another picture, where a whole man is on one: else its own alpha tells how high they lie.</param>
    public readonly record struct Cut(string Picture, float Gloss, Color Tint, string? Mask = null, Vector4 TapeOn = default,
        Color TapeColor = default, Dye? Dye = null, string? Folds = null);

    public static readonly Cut Glass = new("", 0.9f, new(0.06f, 0.07f, 0.08f));

    static readonly Dictionary<Cut, Material> cuts = [];

    public static Material Of(Cut cut)
    {
        if (cuts.TryGetValue(cut, out var made)) return made;
        var picture = cut.Picture;
        var tint = cut.Tint;
        var folds = cut.Folds == null ? null : Resources.Get<Texture>(cut.Folds);
        // what isn't taped is soaked by blood like the rest
        var material = new Material(picture == "" ? "Standard" : folds == null ? "Lorvex/Taped" : "Lorvex/Whole")
        {
            Name = $"LX3 {Path.GetFileName(picture)}", Color = tint,
        };
        material.Set("_Glossiness", cut.Gloss);
        if (picture != "" && (cut.Dye == null ? Resources.Get<Texture>(picture) : cut.Dye.On(picture)) is { } texture)
            material.Texture = texture;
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
            material.Set("_TapeOn", cut.TapeOn);
        }
        if (folds != null) material.Set("_BumpMap", folds);
        return cuts[cut] = (Material)material.Keep();
    }
}

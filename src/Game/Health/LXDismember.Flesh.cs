namespace Lorvex;

/// <summary>What a cut looks like: muscle in strands, a bone in the middle, darker toward the rim.</summary>
public static partial class LXDismember
{
    const int Across = 64;

    /// <summary>Where the bone lies, by the radius of the limb, and where its marrow ends.</summary>
    const float Bone = 0.23f, Marrow = 0.11f;

    static readonly Color muscle = new(0.33f, 0.085f, 0.07f), strand = new(0.22f, 0.045f, 0.04f), bone = new(0.45f, 0.3f, 0.24f), rim = new(0.2f, 0.035f, 0.03f);

    static Material? flesh;

    static Material Flesh
    {
        get
        {
            if (flesh) return flesh;
            flesh = (Material)new Material("Standard") { Name = "LX wound", Texture = (Texture)Paint().Keep() }.Keep();
            flesh.Set("_Glossiness", 0.3f);
            return flesh;
        }
    }

    static Texture Paint()
    {
        var picture = new Texture(Across, Across) { Name = "LX wound", Repeats = false };
        for (var i = 0; i < Across * Across; i++)
        {
            var at = new Vector2(i % Across + 0.5f, i / Across + 0.5f) / Across * 2 - Vector2.One;
            var away = at.Length() + (Perlin.Noise(at.X * 4 + 9, at.Y * 4 + 9) - 0.5f) * 0.12f;
            var color = Color.Mix(muscle, strand, Smooth.Step(Perlin.Noise(at.X * 9 + 20, at.Y * 9 + 20) * 2 - 0.5f));
            if (away < Bone) color = away < Marrow ? strand : bone;
            color = Color.Mix(color, rim, Smooth.Step((away - 0.6f) * 3));
            for (var channel = 0; channel < 4; channel++)
                picture.Pixels[i * 4 + channel] = (byte)(channel switch { 0 => color.R * 255, 1 => color.G * 255, 2 => color.B * 255, _ => 255 });
        }
        return picture;
    }
}

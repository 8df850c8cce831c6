namespace Lorvex.Platform;

public enum ShadowQuality { Off, Hard, Soft }

/// <summary>What a player trades for speed. Everything acts from the next frame on.</summary>
public static class Quality
{
    public static ShadowQuality Shadows { get; set; } = ShadowQuality.Soft;

    /// <summary>Metres.</summary>
    public static float ShadowDistance { get; set; } = 150;

    /// <summary>Pixels along each side.</summary>
    public static int ShadowSize { get; set; } = 2048;

    /// <summary>1, 2 or 4.</summary>
    public static int Cascades { get; set; } = 4;

    /// <summary>How many lamps may light one view.</summary>
    public static int Lamps { get; set; } = 256;

    /// <summary>How many lamps may light one pixel: 1 to 8 for the weakest machines.</summary>
    public static int LampsPerPixel { get; set; } = 255;

    /// <summary>How often the sides of the pictures on things are halved: 0, 1 or 2.</summary>
    public static int TextureHalvings { get; set; }

    /// <summary>How sharp pictures stay on ground that runs away from the eye: 1 not at all, up to 16.</summary>
    public static int Anisotropy { get; set; } = 8;

    /// <summary>2 sees every detail from twice as far.</summary>
    public static float Detail { get; set; } = 1;

    /// <summary>The finest shape of things that have several is left out.</summary>
    public static bool WithoutFinest { get; set; }

    /// <summary>Metres within which people keep theirs all the same.</summary>
    public static float FinestPeople { get; set; }

    /// <summary>Metres that cameras see into the world at most, fog hides the edge. 0: as far as each of them reaches.</summary>
    public static float ViewDistance { get; set; }

    /// <summary>Metres within which grass and other small growth is drawn. 0: as far as it reaches, less: none.</summary>
    public static float GrassDistance { get; set; }

    /// <summary>Share of the window's pixels along each side that are really drawn.</summary>
    public static float Resolution { get; set; } = 1;

    /// <summary>A larger window gets no more pixels than this, and a picture that is enlarged. 0: as many as it has.</summary>
    public static int MostPixels { get; set; }

    /// <summary>Samples for each pixel: 1, 2 or 4. More: smoother edges.</summary>
    public static int Samples { get; set; } = 4;

    /// <summary>How many bones may pull at one corner of a soldier: 4 or 2.</summary>
    public static int BonesPerCorner { get; set; } = 4;

    /// <summary>
    /// Surfaces read fewer pictures: ground has no soft seams, puddles show no clouds, and nothing has finer grain close to the eye. For
    /// drivers that work everything out on the processor.
    /// </summary>
    public static bool Plain { get; set; }

    /// <summary>Less light in corners, under things and between the grass.</summary>
    public static bool DarkCorners { get; set; } = true;

    /// <summary>Smoke fades where it meets the ground instead of being cut off.</summary>
    public static bool SoftParticles { get; set; } = true;
}

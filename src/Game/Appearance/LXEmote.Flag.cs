namespace Lorvex;

public sealed partial class LXEmote
{
    const int Columns = 4, Rows = 6;

    // from the bottom up
    static readonly Color[][] bands =
    [
        [new(1, 0.84f, 0), new(0, 0.34f, 0.72f)],
        [new(0.84f, 0.17f, 0.12f), new(0, 0.22f, 0.65f), Color.White],
    ];

    /// <summary>A side's flag, new with each call: blue over yellow, or white, blue and red.</summary>
    public static Texture FlagTex(int side)
    {
        var flag = new Texture(Columns, Rows) { Name = $"flag {side}", Filter = TextureFilter.Nearest, Repeats = false, MipMaps = false };
        var own = bands[side == 0 ? 0 : 1];
        for (var i = 0; i < Columns * Rows; i++)
        {
            var color = own[i / Columns * own.Length / Rows];
            (flag.Pixels[i * 4], flag.Pixels[i * 4 + 1], flag.Pixels[i * 4 + 2], flag.Pixels[i * 4 + 3]) =
                ((byte)MathF.Round(color.R * 255), (byte)MathF.Round(color.G * 255), (byte)MathF.Round(color.B * 255), 255);
        }
        return flag;
    }
}

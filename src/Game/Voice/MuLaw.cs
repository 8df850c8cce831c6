namespace Lorvex;

/// <summary>Speech in one byte a sample, as telephones have it: quiet sounds finely, loud ones coarsely.</summary>
public static class MuLaw
{
    const int Bias = 132;
    const int Loudest = 32635;

    static readonly float[] unpacked = [.. Enumerable.Range(0, 256).Select(static code =>
    {
        var bits = ~code & 255;
        var size = ((bits & 15) * 8 + Bias << (bits >> 4 & 7)) - Bias;
        return (code >= 128 ? size : -size) / 32768f;
    })];

    public static byte Pack(float sample)
    {
        var value = (int)MathF.Round(Math.Clamp(sample, -1, 1) * Loudest);
        var size = Math.Min(Math.Abs(value), Loudest) + Bias;
        var exponent = BitOperations.Log2((uint)size) - 7;
        return (byte)~((value < 0 ? 128 : 0) | exponent << 4 | size >> exponent + 3 & 15);
    }

    public static float Unpack(byte code) => unpacked[code];
}

namespace Lorvex;

/// <summary>Places and turns in few bytes.</summary>
public static partial class LXNet
{
    const float Millimetre = 0.001f;

    /// <summary>Up to 32 m.</summary>
    internal static void Millimetres(this BinaryWriter body, Vector3 metres)
    {
        body.Write(Short(metres.X));
        body.Write(Short(metres.Y));
        body.Write(Short(metres.Z));

        static short Short(float metres) => (short)Math.Clamp(MathF.Round(metres / Millimetre), -short.MaxValue, short.MaxValue);
    }

    internal static Vector3 Millimetres(this BinaryReader body) =>
        new Vector3(body.ReadInt16(), body.ReadInt16(), body.ReadInt16()) * Millimetre;

    /// <summary>Eight bytes: for what is so long that a tenth of a degree shows at its ends, or carries somebody's eyes.</summary>
    internal static void FineTurn(this BinaryWriter body, Quaternion turn)
    {
        for (var i = 0; i < 4; i++) body.Write((short)MathF.Round(Math.Clamp(turn[i], -1, 1) * short.MaxValue));
    }

    internal static Quaternion FineTurn(this BinaryReader body)
    {
        var turn = new Quaternion(body.ReadInt16(), body.ReadInt16(), body.ReadInt16(), body.ReadInt16());
        return turn.LengthSquared() > 0 ? Quaternion.Normalize(turn) : Quaternion.Identity;
    }

    /// <summary>Four bytes: the largest of the four numbers is left out, the others have ten bits each.</summary>
    internal static uint PackQuat(Quaternion turn)
    {
        var largest = 0;
        for (var i = 1; i < 4; i++)
            if (MathF.Abs(turn[i]) > MathF.Abs(turn[largest]))
                largest = i;
        var sign = turn[largest] < 0 ? -1 : 1;
        var packed = (uint)largest;
        for (var i = 0; i < 4; i++)
            if (i != largest)
                packed = packed << 10 | (uint)Math.Clamp(MathF.Round((sign * turn[i] * MathF.Sqrt(2) * 0.5f + 0.5f) * 1023), 0, 1023);
        return packed;
    }

    internal static Quaternion UnpackQuat(uint packed)
    {
        var largest = (int)(packed >> 30);
        var rest = 1f;
        var turn = default(Quaternion);
        for (var i = 3; i >= 0; i--)
        {
            if (i == largest) continue;
            turn[i] = ((packed & 1023) / 1023f * 2 - 1) / MathF.Sqrt(2);
            rest -= turn[i] * turn[i];
            packed >>= 10;
        }
        turn[largest] = MathF.Sqrt(MathF.Max(rest, 0));
        return turn;
    }
}

namespace Lorvex;

/// <summary>
/// Each machine follows the front by itself, from the soldiers that it sees. Who comes late is told once how it has run until then.
/// </summary>
public static partial class LXFrontline
{
    const int Corners = (G + 1) * (G + 1);

    /// <summary>For the battle that is still being loaded.</summary>
    static float[]? told;

    internal static void Introduce(LXConn newcomer)
    {
        Refresh();
        if (fieldFor && fieldFor == LXBattle.Instance) LXNet.Send(newcomer, LXTell.Front, WriteField);
    }

    internal static void WriteField(BinaryWriter body)
    {
        foreach (var value in field) body.Write((sbyte)MathF.Round(value * sbyte.MaxValue));
    }

    [LXMessage(LXTell.Front)]
    internal static void HearField(LXNet.PacketReader body)
    {
        var values = new float[Corners];
        foreach (ref var value in values.AsSpan()) value = Math.Clamp(body.ReadSByte() / (float)sbyte.MaxValue, -1, 1);
        told = values;
    }

    /// <summary>What was told of another battle means nothing in this one.</summary>
    internal static void ForgetTold() => told = null;

    static void TakeTold()
    {
        if (told == null) return;
        for (var i = 0; i < Corners; i++) field[i / (G + 1), i % (G + 1)] = told[i];
        told = null;
    }
}

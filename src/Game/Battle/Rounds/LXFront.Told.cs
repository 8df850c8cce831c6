namespace Lorvex;

/// <summary>Who comes late is told once how the front has run until then.</summary>
public sealed partial class LXFront
{
    const int Corners = (G + 1) * (G + 1);

    /// <summary>For the battle that is still being loaded.</summary>
    static float[]? told;

    internal static void Introduce(LXConn newcomer)
    {
        var front = Now;
        front.Refresh();
        if (front.begun) LXNet.Send(newcomer, LXTell.Front, front.WriteField);
    }

    internal void WriteField(BinaryWriter body)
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

    void TakeTold()
    {
        if (told == null) return;
        for (var i = 0; i < Corners; i++) field[i / (G + 1), i % (G + 1)] = told[i];
        told = null;
    }
}

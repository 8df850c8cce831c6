namespace Lorvex;

/// <summary>Who comes late is told once how the front has run until then.</summary>
public sealed partial class LXFront
{
    const int Corners = (G + 1) * (G + 1);

    sealed class Told
    {
        public float[]? Field;
    }

    /// <summary>For the battle that is still being loaded.</summary>
    static Told News => LXNet.Session.Battle.Own<Told>();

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
        News.Field = values;
    }

    void TakeTold()
    {
        if (News.Field is not { } told) return;
        for (var i = 0; i < Corners; i++) field[i / (G + 1), i % (G + 1)] = told[i];
        News.Field = null;
    }
}

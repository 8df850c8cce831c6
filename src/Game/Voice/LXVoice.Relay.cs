namespace Lorvex;

/// <summary>The host hands on what players say, each to those who can hear it.</summary>
public sealed partial class LXVoice
{
    /// <summary>Bytes of one packet.</summary>
    const int Longest = 4000;

    [LXRequest(LXAsk.Voice, LXHeard.Alive)]
    static void Speaks(LXPlayer speaker, LXNet.PacketReader body) => HandOn(speaker, body, radio: false);

    [LXRequest(LXAsk.Radio, LXHeard.Alive)]
    static void Radios(LXPlayer speaker, LXNet.PacketReader body) => HandOn(speaker, body, radio: true);

    static void HandOn(LXPlayer speaker, LXNet.PacketReader body, bool radio)
    {
        if (body.ReadUInt16() is not (> 0 and <= Longest and var length)
            || LXCopies.Soldiers.Numbers.Of(speaker.Soldier) is not (> 0 and var id)) return;
        var voice = body.ReadBytes(length);
        if (voice.Length < length || !InTime(speaker, length)) return;
        foreach (var listener in LXNet.Players)
        {
            if (listener == speaker || !listener.Soldier || Way(speaker, listener, radio) is not { } way) continue;
            if (listener.Conn == null)
            {
                if (listener.Soldier!.Alive) Receive(speaker.Soldier, voice, way == LXTell.Radio);
            }
            else LXNet.Send(listener.Conn, way, said =>
            {
                said.Write(id);
                Write(said, voice);
            });
        }
    }

    /// <summary>Nobody speaks twice as fast as time goes by; what a line held up comes at once.</summary>
    internal static bool InTime(LXPlayer speaker, int length)
    {
        const double heldUp = 2;
        if (speaker.SpokenUntil - Time.Real > heldUp) return false;
        speaker.SpokenUntil = Math.Max(speaker.SpokenUntil, Time.Real) + length / (2.0 * Rate);
        return true;
    }

    /// <summary>Through the air, by radio, or not at all.</summary>
    internal static LXTell? Way(LXPlayer speaker, LXPlayer listener, bool radio) =>
        Vector3.Distance(speaker.Soldier!.Here, listener.Soldier!.Here) <= Range ? LXTell.Voice
        : radio && speaker.SquadNo >= 1 && speaker.SquadNo == listener.SquadNo && speaker.Team == listener.Team ? LXTell.Radio : null;

    [LXMessage(LXTell.Voice)]
    static void HearVoice(LXNet.PacketReader body) => Hear(body, radio: false);

    [LXMessage(LXTell.Radio)]
    static void HearRadio(LXNet.PacketReader body) => Hear(body, radio: true);

    static void Hear(LXNet.PacketReader body, bool radio)
    {
        var speaker = LXCopies.Soldiers.Numbers.Find(body.ReadUInt16());
        Receive(speaker, body.ReadBytes(Math.Min((int)body.ReadUInt16(), Longest)), radio);
    }
}

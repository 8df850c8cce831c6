namespace Lorvex;

/// <summary>
/// Talking in a battle: everybody within earshot hears it from where the speaker stands; with the radio on his squad hears it
/// anywhere. This file is the microphone; LXVoice.Relay.cs says who is told, LXVoice.Heard.cs plays what comes.
/// </summary>
[NoLayoutPass]
public sealed partial class LXVoice : Component
{
    /// <summary>Metres.</summary>
    public const float Range = 60;

    // Samples a second on the way, and from the microphone; samples of one packet.
    public const int Rate = 8000;
    public const int MicRate = 16000;
    public const int Chunk = 800;

    /// <summary>A microphone that can't be had is asked for again after so long: each time the system looks for one.</summary>
    const double AgainSeconds = 1;

    static bool micOn;

    public static bool RadioOn { get; private set; }

    /// <summary>The microphone listens.</summary>
    public static bool Talking { get; private set; }

    static LXVoice? inst;

    readonly List<float> pending = [];
    readonly float[] recorded = new float[MicRate / 2];
    readonly VoiceGate gate = new();
    double againAt;

    /// <summary>Of two samples one is kept, whichever way they come in.</summary>
    bool odd;

    protected override void Wake() => inst = this;

    protected override void Destroyed() => StopMic();

    protected override void Frame()
    {
        if (LXActions.Voice.Pressed) SwitchMic();
        if (LXActions.Radio.Pressed) SwitchRadio();
        if (LXActions.Voice.Pressed || LXActions.Radio.Pressed) LXUiSound.Click();
        micOn &= LXNet.InBattle;
        RadioOn &= micOn;
        var wanted = micOn && Company && LXBattle.Instance?.OnFoot.Soldier is { Alive: true };
        if (!wanted) StopMic();
        else if (!Talking && Time.Unscaled >= againAt) StartMic();
        if (Talking) Pump();
        FollowHeads();
    }

    /// <summary>There is somebody to talk to.</summary>
    static bool Company => LXNet.IsClient || (LXNet.Me != null && LXNet.Players.Count > 1);

    static void SwitchMic()
    {
        micOn = !micOn;
        RadioOn = false;
    }

    static void SwitchRadio() => micOn = RadioOn = !RadioOn;

    void StartMic()
    {
        Talking = Microphone.Start(MicRate);
        pending.Clear();
        if (!Talking) againAt = Time.Unscaled + AgainSeconds;
    }

    void StopMic()
    {
        if (!Talking) return;
        Microphone.Stop();
        Talking = false;
        if (pending.Count > 0) Send(pending.Count);
    }

    void Pump()
    {
        Talking = Microphone.Recording;
        for (var count = Microphone.Read(recorded); count > 0; count = count == recorded.Length ? Microphone.Read(recorded) : 0)
            for (var i = 0; i < count; i++, odd = !odd)
                if (!odd)
                    pending.Add(recorded[i]);
        while (pending.Count >= Chunk) Send(Chunk);
    }

    void Send(int count)
    {
        var samples = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(pending)[..count];
        if (gate.Lets(samples, Time.Unscaled, playingUntil))
        {
            var bytes = new byte[count];
            for (var i = 0; i < count; i++) bytes[i] = MuLaw.Pack(samples[i] * VoiceGate.Gain);
            LXNet.Request(RadioOn ? LXAsk.Radio : LXAsk.Voice, body => Write(body, bytes));
        }
        pending.RemoveRange(0, count);
    }

    static void Write(BinaryWriter body, ReadOnlySpan<byte> voice)
    {
        body.Write((ushort)voice.Length);
        body.Write(voice);
    }
}

namespace Lorvex;

/// <summary>Voices of others: from their heads, or flat and thin over the radio.</summary>
public sealed partial class LXVoice
{
    const float Near = 4;
    const float RadioVolume = 0.85f;
    const float RadioFrom = 420;
    const float RadioTo = 2900;

    /// <summary>What has waited longer than this many samples is dropped: nobody wants to hear the past.</summary>
    const int MostWaiting = Rate;

    const double MarkedSeconds = 0.6;

    /// <summary>One speaker. The sound's own thread reads what the game's thread has brought.</summary>
    sealed class Speaker
    {
        public required SoundSource Source;
        public double LastAt;
        public bool Radio;

        readonly Queue<float> waiting = [];

        /// <summary>How many samples wait now.</summary>
        public int Add(ReadOnlySpan<byte> voice)
        {
            lock (waiting)
            {
                if (waiting.Count > MostWaiting) waiting.Clear();
                foreach (var code in voice) waiting.Enqueue(MuLaw.Unpack(code));
                return waiting.Count;
            }
        }

        public void Read(Span<float> samples)
        {
            lock (waiting)
                foreach (ref var sample in samples)
                    sample = waiting.TryDequeue(out var next) ? next : 0;
        }
    }

    static readonly Dictionary<LXBrain, Speaker> speakers = [];
    static double playingUntil;
    static (string Name, double At) lastRadio = ("", -100);

    public static void Receive(LXBrain? who, byte[] voice, bool radio)
    {
        if (!inst || !who) return;
        if (!speakers.TryGetValue(who!, out var speaker) || !speaker.Source) speakers[who!] = speaker = Listen(who!);
        speaker.LastAt = Time.Unscaled;
        if (radio != speaker.Radio) Tune(speaker, radio);
        if (radio) lastRadio = (who!.Name, Time.Unscaled);
        playingUntil = Math.Max(playingUntil, Time.Unscaled + (double)speaker.Add(voice) / Rate);
    }

    static Speaker Listen(LXBrain who)
    {
        var source = new Node("LX voice " + who.Name, inst!.Node).Add(new SoundSource
        {
            Near = Near, Far = Range, Falloff = Falloff.Linear, Priority = 10,
        });
        var speaker = new Speaker { Source = source };
        source.Clip = new SoundClip(Rate, speaker.Read);
        source.Play();
        return speaker;
    }

    static void Tune(Speaker speaker, bool radio)
    {
        speaker.Radio = radio;
        var source = speaker.Source;
        (source.Spatial, source.Volume) = radio ? (0, RadioVolume) : (1, 1);
        (source.HighPass, source.LowPass) = radio ? (RadioFrom, RadioTo) : (0, 22_000);
    }

    /// <summary>A dead man's voice goes with him.</summary>
    static void FollowHeads()
    {
        foreach (var (soldier, speaker) in speakers)
            if (soldier && soldier.Body && soldier.Body.Skeleton) speaker.Source.Node.Position = soldier.Body.Skeleton.Head.Node.Position;
            else
            {
                speaker.Source.Node.Destroy();
                speakers.Remove(soldier);
            }
    }
}

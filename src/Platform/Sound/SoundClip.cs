namespace Lorvex.Platform;

/// <summary>Fills the span with the next samples. Called on the sound thread: lock what you share.</summary>
public delegate void SoundReader(Span<float> samples);

/// <summary>Something to be heard: samples from a file or from code, or a stream that somebody fills while it plays.</summary>
public sealed class SoundClip : Asset
{
    /// <summary>
    /// Its loudness is kept for every so many seconds: when voices are short, the faint tail of a shot gives way to a step that begins.
    /// </summary>
    const float LoudnessSeconds = 0.05f;

    readonly float[] loudness = [];

    public SoundClip(short[] samples, int rate, int channels = 1)
    {
        if (rate is < 1000 or > 192_000 || channels is < 1 or > 2)
            throw new InvalidDataException($"{channels} channels at {rate} a second");
        plain = samples;
        Rate = rate;
        Channels = channels;
        Frames = samples.Length / channels;

        var window = (int)(rate * LoudnessSeconds) * channels;
        loudness = new float[(samples.Length + window - 1) / window];
        for (var i = 0; i < loudness.Length; i++)
        {
            var sum = 0.0;
            var part = samples.AsSpan(i * window, Math.Min(window, samples.Length - i * window));
            foreach (var sample in part) sum += sample * (double)sample;
            loudness[i] = (float)Math.Sqrt(sum / part.Length) / 32768;
            // what is about to get loud must have its voice in time
            if (i > 0) loudness[i - 1] = MathF.Max(loudness[i - 1], loudness[i]);
        }
    }

    /// <summary>
    /// One channel, as its file has it: it takes a quarter of the memory, and is opened block by block while it is heard.
    /// </summary>
    internal SoundClip(ReadOnlySpan<byte> body, int blockBytes, int count, int rate) : this(Squeezing.Open(body, blockBytes,
        (int)Math.Min(count, Math.Min(body.Length * 2L, int.MaxValue))), rate)
    {
        plain = null;
        squeezed = body.ToArray();
        BlockBytes = blockBytes;
    }

    public SoundClip(ReadOnlySpan<float> samples, int rate, int channels = 1) : this(ToShorts(samples), rate, channels) { }

    /// <summary>A stream of one channel. It goes on until its source stops; with nothing to say it is filled with zeros.</summary>
    public SoundClip(int rate, SoundReader reader)
    {
        plain = [];
        Rate = rate;
        Channels = 1;
        Reader = reader;
    }

    /// <summary>A second.</summary>
    public int Rate { get; }

    public int Channels { get; }

    /// <summary>In seconds; a stream has no end.</summary>
    public float Length => Reader != null ? float.PositiveInfinity : (float)Frames / Rate;

    /// <summary>With two channels left and right take turns.</summary>
    public short[] Samples => plain ?? Squeezing.Open(squeezed, BlockBytes, Frames);

    readonly short[]? plain;
    readonly byte[] squeezed = [];

    internal int BlockBytes { get; }

    /// <summary>What follows a frame, as far as it lies there open.</summary>
    /// <param name="opened">The block that whoever listens has open, and its number.</param>
    internal ReadOnlySpan<short> From(int frame, ref (short[] Samples, int Number) opened)
    {
        if (plain != null) return plain.AsSpan(frame * Channels);
        var perBlock = Squeezing.BlockSamples(BlockBytes);
        var number = frame / perBlock;
        if (opened.Samples.Length != perBlock) opened = (new short[perBlock], -1);
        if (opened.Number != number) Squeezing.OpenBlock(squeezed, BlockBytes, opened.Number = number, opened.Samples);
        var first = number * perBlock;
        return opened.Samples.AsSpan(frame - first, Math.Min(perBlock, Frames - first) - (frame - first));
    }

    internal int Frames { get; }
    internal SoundReader? Reader { get; }

    internal float LoudnessAt(double seconds) =>
        Reader != null ? 1 : loudness.Length == 0 ? 0 : loudness[Math.Clamp((int)(seconds / LoudnessSeconds), 0, loudness.Length - 1)];

    internal static short ToShort(float sample) => (short)MathF.Round(Math.Clamp(sample, -1, 1) * 32767);

    static short[] ToShorts(ReadOnlySpan<float> samples)
    {
        var shorts = new short[samples.Length];
        for (var i = 0; i < shorts.Length; i++) shorts[i] = ToShort(samples[i]);
        return shorts;
    }
}

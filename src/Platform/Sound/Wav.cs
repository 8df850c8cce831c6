using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// The .wav format. Read are plain samples of 8, 16, 24 or 32 bits, or floats, in one or two channels; and squeezed ones of one channel.
/// </summary>
public static class Wav
{
    public static SoundClip Read(string file)
    {
        ReadOnlySpan<byte> all = File.ReadAllBytes(file);
        if (all.Length < 12 || !all[..4].SequenceEqual("RIFF"u8) || !all[8..12].SequenceEqual("WAVE"u8))
            throw new InvalidDataException("no .wav file");

        var channels = 0;
        var rate = 0;
        var bits = 0;
        var floats = false;
        var block = 0;
        var count = int.MaxValue;
        for (var rest = all[12..]; rest.Length >= 8;)
        {
            // some writers leave the length open or put one that is too large
            var length = (int)Math.Min(BinaryPrimitives.ReadUInt32LittleEndian(rest[4..]), (uint)(rest.Length - 8));
            var body = rest.Slice(8, length);
            if (rest[..4].SequenceEqual("fmt "u8) && length >= 16)
            {
                var kind = BinaryPrimitives.ReadUInt16LittleEndian(body);
                // the extended form has the true kind further behind
                if (kind == 0xFFFE && length >= 26) kind = BinaryPrimitives.ReadUInt16LittleEndian(body[24..]);
                floats = kind == 3;
                channels = BinaryPrimitives.ReadUInt16LittleEndian(body[2..]);
                rate = BinaryPrimitives.ReadInt32LittleEndian(body[4..]);
                bits = BinaryPrimitives.ReadUInt16LittleEndian(body[14..]);
                if (kind == Squeezing.Kind && channels == 1 && bits == 4) block = BinaryPrimitives.ReadUInt16LittleEndian(body[12..]);
                else if (kind is not (1 or 3)) throw new InvalidDataException("samples packed like that are not read");
            }
            // the last block may be longer than the sound
            else if (rest[..4].SequenceEqual("fact"u8) && length >= 4) count = Math.Max(BinaryPrimitives.ReadInt32LittleEndian(body), 0);
            else if (rest[..4].SequenceEqual("data"u8))
                return block > Squeezing.HeadBytes ? new SoundClip(body, block, count, rate)
                    : new SoundClip(Samples(body, bits, floats), rate, channels);
            rest = rest[Math.Min(8 + length + (length & 1), rest.Length)..];
        }
        throw new InvalidDataException("no samples in it");
    }

    /// <summary>Its share of the sound's power: 22 dB below.</summary>
    const double MostNoise = 0.0063;

    static short[] Samples(ReadOnlySpan<byte> body, int bits, bool floats)
    {
        if (bits == 16) return MemoryMarshal.Cast<byte, short>(body).ToArray();
        var samples = new short[bits is 8 or 24 or 32 ? body.Length * 8 / bits : throw new InvalidDataException($"samples of {bits} bits")];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = bits switch
            {
                8 => (short)((body[i] - 128) << 8),
                24 => BinaryPrimitives.ReadInt16LittleEndian(body[(i * 3 + 1)..]),
                _ when floats => SoundClip.ToShort(BinaryPrimitives.ReadSingleLittleEndian(body[(i * 4)..])),
                _ => BinaryPrimitives.ReadInt16LittleEndian(body[(i * 4 + 2)..]),
            };
        return samples;
    }

    /// <summary>The bytes of a file of 16 bits; with two channels left and right take turns.</summary>
    public static byte[] Pack(ReadOnlySpan<float> samples, int rate = Sound.Rate, int channels = 1)
    {
        var bytes = new byte[44 + samples.Length * 2];
        Span<byte> head = bytes;
        "RIFF"u8.CopyTo(head);
        BinaryPrimitives.WriteInt32LittleEndian(head[4..], bytes.Length - 8);
        "WAVEfmt "u8.CopyTo(head[8..]);
        BinaryPrimitives.WriteInt32LittleEndian(head[16..], 16);
        BinaryPrimitives.WriteInt16LittleEndian(head[20..], 1);
        BinaryPrimitives.WriteInt16LittleEndian(head[22..], (short)channels);
        BinaryPrimitives.WriteInt32LittleEndian(head[24..], rate);
        BinaryPrimitives.WriteInt32LittleEndian(head[28..], rate * channels * 2);
        BinaryPrimitives.WriteInt16LittleEndian(head[32..], (short)(channels * 2));
        BinaryPrimitives.WriteInt16LittleEndian(head[34..], 16);
        "data"u8.CopyTo(head[36..]);
        BinaryPrimitives.WriteInt32LittleEndian(head[40..], samples.Length * 2);
        for (var i = 0; i < samples.Length; i++)
            BinaryPrimitives.WriteInt16LittleEndian(head[(44 + i * 2)..], SoundClip.ToShort(samples[i]));
        return bytes;
    }

    /// <summary>
    /// The bytes of a file with one channel that takes a quarter of the room; as much as ever where that would be heard: in clear tones and
    /// hard clicks.
    /// </summary>
    public static byte[] Squeeze(ReadOnlySpan<float> samples, int rate = Sound.Rate)
    {
        var shorts = new short[samples.Length];
        for (var i = 0; i < shorts.Length; i++) shorts[i] = SoundClip.ToShort(samples[i]);
        var body = Squeezing.Close(shorts, out var noise);
        if (noise > MostNoise) return Pack(samples, rate);
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write("RIFF"u8);
        writer.Write(4 + 8 + 20 + 8 + 4 + 8 + body.Length);
        writer.Write("WAVEfmt "u8);
        writer.Write(20);
        writer.Write((short)Squeezing.Kind);
        writer.Write((short)1);
        writer.Write(rate);
        writer.Write((int)((long)rate * Squeezing.BlockBytes / Squeezing.BlockSamples(Squeezing.BlockBytes)));
        writer.Write((short)Squeezing.BlockBytes);
        writer.Write((short)4);
        // what belongs to this kind: how many samples a block has
        writer.Write((short)2);
        writer.Write((short)Squeezing.BlockSamples(Squeezing.BlockBytes));
        writer.Write("fact"u8);
        writer.Write(4);
        writer.Write(shorts.Length);
        writer.Write("data"u8);
        writer.Write(body.Length);
        writer.Write(body);
        return file.ToArray();
    }
}

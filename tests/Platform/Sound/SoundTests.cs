/*
 * Tests sound from the file to the single sample. Wav packs and reads files, which most checks do
 * through one temporary file made by Save. A Voice is driven by hand, without a device: Begin
 * gives it a clip, Start sets it going, Pull takes samples and tells how many came, Release lets
 * it fade, and Stopped comes before it begins anew. The remaining tests check loudness, filters
 * and pitch as plain numbers, and that a headless run plays nothing.
 */
using System.Runtime.CompilerServices;
using System.Text;

namespace Lorvex.Tests;

public sealed class SoundTests : InWorld
{
    /// <summary>
    /// All kinds end up as 16 bits. In 8 bits silence is 128, so 192 becomes (192 - 128) * 256 =
    /// 16384. Kind 3 holds floats, which are multiplied by 32767 and rounded: -1 gives -32767 and
    /// 0.5 gives 16384.
    /// </summary>
    [Theory]
    [InlineData(1, 8, new byte[] { 0, 128, 192 }, new[] { -32768, 0, 16384 })]
    [InlineData(1, 16, new byte[] { 0, 128, 0, 0, 0, 64 }, new[] { -32768, 0, 16384 })]
    [InlineData(1, 24, new byte[] { 0, 0, 128, 0, 0, 0, 0, 0, 64 }, new[] { -32768, 0, 16384 })]
    [InlineData(1, 32, new byte[] { 0, 0, 0, 128, 0, 0, 0, 0, 0, 0, 0, 64 }, new[] { -32768, 0, 16384 })]
    [InlineData(3, 32, new byte[] { 0, 0, 128, 191, 0, 0, 0, 0, 0, 0, 0, 63 }, new[] { -32767, 0, 16384 })]
    public void ReadsEveryUsualKindOfWav(short kind, short bits, byte[] body, int[] samples)
    {
        // an unknown part before the samples, of odd length, and a length that claims too much
        var file = Save(writer =>
        {
            writer.Write(Encoding.ASCII.GetBytes("RIFF\0\0\0\0WAVEfmt "));
            writer.Write(16);
            writer.Write(kind);
            writer.Write((short)1);
            writer.Write(22_050);
            writer.Write(22_050 * bits / 8);
            writer.Write((short)(bits / 8));
            writer.Write(bits);
            // The unknown part has 3 bytes and one more to fill up, since parts begin at even
            // places. A reader that skips just 3 would miss the word data.
            writer.Write(Encoding.ASCII.GetBytes("LIST\u0003\0\0\0abc\0data"));
            // The reader has to stop at the end of the file, whatever length is claimed.
            writer.Write(uint.MaxValue);
            writer.Write(body);
        });
        var clip = Wav.Read(file);
        Assert.Equal(samples, clip.Samples.Select(sample => (int)sample));
        Assert.Equal(22_050, clip.Rate);
    }

    [Fact]
    public void BrokenFilesAreRefusedAndWrittenOnesReadBack()
    {
        float[] stereo = [0, 1, -1, 0.5f, 2, -2];
        var file = Save(_ => { });
        var whole = Wav.Pack(stereo, 44_100, 2);
        File.WriteAllBytes(file, whole);
        var clip = Wav.Read(file);
        // Values beyond 1 are cut off at the limit and must not wrap round to the other sign.
        Assert.Equal([0, 32767, -32767, 16384, 32767, -32767], clip.Samples.Select(sample => (int)sample));
        Assert.Equal((44_100, 2), (clip.Rate, clip.Channels));

        // The header has 44 bytes. A file that ends anywhere within it, even an empty one, must
        // give this one kind of exception.
        for (var length = 0; length < 44; length++)
        {
            File.WriteAllBytes(file, whole[..length]);
            Assert.Throws<InvalidDataException>(() => Wav.Read(file));
        }
    }

    /// <summary>A rumble takes a quarter of the room; a click would be heard to suffer, and stays whole.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void SqueezedSoundsComeBackAsTheyWere(bool rumble)
    {
        // it ends in the middle of a block
        var samples = new float[10_001];
        // The rumble is a slow wave that dies away. The other sound is silence with single samples
        // of 0.9, the hardest case for anything that guesses a sample from its neighbours.
        for (var i = 0; i < samples.Length; i++)
            samples[i] = rumble ? 0.8f * MathF.Sin(i * 0.02f) * MathF.Exp(-i / 3000f) : i % 2000 == 1000 ? 0.9f : 0;
        var squeezed = Wav.Squeeze(samples, 16_000);
        // Plain samples of 16 bits would take over 20,000 bytes, so fewer bytes than samples means
        // that it was squeezed.
        Assert.Equal(rumble, squeezed.Length < samples.Length);

        var file = Save(_ => { });
        File.WriteAllBytes(file, squeezed);
        var clip = Wav.Read(file);
        Assert.Equal((samples.Length, 16_000, 1), (clip.Samples.Length, clip.Rate, clip.Channels));
        var all = clip.Samples;
        for (var i = 0; i < samples.Length; i++) Assert.Equal(samples[i], all[i] / 32767f, 0.02f);

        // it is opened while it is heard, and again from its beginning
        var voice = new Voice(0);
        // About two and a half rounds, so the seam of the loop is crossed twice, both times within
        // a pull of 1000.
        var heard = new float[25_000];
        voice.Begin(new Sounding(), clip, from: 0, flat: false, Plain with { Loop = true });
        voice.Start();
        for (var from = 0; from < heard.Length; from += 1000) Assert.Equal(1000, voice.Pull(heard.AsSpan(from, 1000)));
        Assert.Equal(Enumerable.Range(0, heard.Length).Select(i => all[i % all.Length] / 32768f), heard);

        // half of it is worth as much as a whole one that was cut off
        File.WriteAllBytes(file, squeezed[..(squeezed.Length / 2)]);
        // A file cut in the middle still gives what can be read of it, without an exception.
        Assert.InRange(Wav.Read(file).Samples.Length, samples.Length / 3, samples.Length);
    }

    /// <summary>
    /// Returns the path of a file that is written and closed, so the caller may open it at once.
    /// The path is the same for each call; some callers pass an empty action just to get it.
    /// </summary>
    static string Save(Action<BinaryWriter> write)
    {
        var file = Path.Combine(Folders.Temporary, "test.wav");
        using var writer = new BinaryWriter(File.Create(file));
        write(writer);
        return file;
    }

    /// <summary>
    /// Up to Near nothing is lost. Logarithmic then follows Near / distance, so 2 / 40 = 0.05, and
    /// is silent at Far, where that would still give 0.02. Linear falls evenly from Near to Far:
    /// (100 - 51) / 98 = 0.5.
    /// </summary>
    [Theory]
    [InlineData(Falloff.Logarithmic, 1, 1)]
    [InlineData(Falloff.Logarithmic, 4, 0.5f)]
    [InlineData(Falloff.Logarithmic, 40, 0.05f)]
    [InlineData(Falloff.Logarithmic, 100, 0)]
    [InlineData(Falloff.Linear, 51, 0.5f)]
    [InlineData(Falloff.Linear, 300, 0)]
    public void GrowsFainterWithDistance(Falloff falloff, float distance, float loudness)
    {
        var source = new Node().Add(new SoundSource { Near = 2, Far = 100, Falloff = falloff });
        Assert.Equal(loudness, source.LoudnessAt(distance), 1e-5f);
    }

    /// <summary>
    /// The curve counts distance as a share of Far. 20 of 100 m is 0.2, halfway between its points
    /// at 0.1 and 0.3, hence 0.7. Outside its points the nearest value holds, so this source is
    /// still heard at 900 m.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(20, 0.7f)]
    [InlineData(900, 0.2f)]
    public void FollowsAnOwnCurve(float distance, float loudness)
    {
        var source = new Node().Add(new SoundSource { Far = 100, Curve = [new(0.1f, 1), new(0.3f, 0.4f), new(1, 0.2f)] });
        Assert.Equal(loudness, source.LoudnessAt(distance), 1e-5f);
    }

    [Fact]
    public void AVoiceLoopsWithoutASeamComesInSoftlyAndFadesOut()
    {
        var clip = new SoundClip([.. Enumerable.Range(1, 1000).Select(value => (short)(value * 32))], 8000);
        var voice = new Voice(0);
        voice.Begin(new Sounding(), clip, from: 0, flat: false, Plain with { Loop = true });
        Assert.True(voice.Start());
        var samples = new float[2500];
        Assert.Equal(2500, voice.Pull(samples));
        // Each sample of the clip has its own value, so one that is skipped or doubled at the seam
        // would show.
        for (var i = 0; i < samples.Length; i++) Assert.Equal((i % 1000 + 1) * 32 / 32768f, samples[i], 1e-6f);

        voice.Release();
        Assert.Equal(2500, voice.Pull(samples));
        // Right after Release it is still nearly as loud as before, as a sudden stop would click.
        // By sample 100 it is silent, the pull is still filled to its end, and the next one
        // returns 0.
        Assert.True(samples[1] > 0.4f);
        Assert.Equal(0, samples[100]);
        Assert.Equal(0, voice.Pull(samples));
        voice.Stopped();

        voice.Begin(new Sounding(), clip, from: 0.1, flat: false, Plain);
        voice.Start();
        // 0.1 s at 8000 a second skips 800 of 1000 samples, and without a loop 200 are left.
        // Starting in the middle of a wave would click, so it comes in from 0 and is at full
        // strength by sample 100.
        Assert.Equal(200, voice.Pull(samples));
        Assert.Equal(0, samples[0]);
        Assert.Equal(901 * 32 / 32768f, samples[100], 1e-6f);
    }

    static readonly VoiceSettings Plain = new() { Loudness = 1, Pitch = 1, LowPass = 22_000 };

    /// <summary>
    /// At the corner 0.707 of a tone is left. Two octaves beyond it about 1 / 16 remains, so the
    /// filter falls with the square of the frequency.
    /// </summary>
    [Theory]
    [InlineData(700, 0, 100, 1)]
    [InlineData(700, 0, 700, 0.707)]
    [InlineData(700, 0, 2800, 0.06)]
    [InlineData(22_000, 420, 420, 0.707)]
    [InlineData(22_000, 420, 105, 0.06)]
    [InlineData(22_000, 420, 3000, 1)]
    public void FiltersAtTheCornerThatWasAskedFor(float lowPass, float highPass, float tone, float left)
    {
        var clip = new SoundClip([.. Enumerable.Range(0, 48_000).Select(i => 0.5f * MathF.Sin(i * MathF.Tau * tone / 48_000))], 48_000);
        var voice = new Voice(0);
        voice.Begin(new Sounding(), clip, 0, flat: false, Plain with { LowPass = lowPass, HighPass = highPass });
        voice.Start();
        var samples = new float[48_000];
        voice.Pull(samples);
        // The first half is left out because the filter needs time to settle. The tone has a
        // height of 0.5, hence the halved expectation.
        Assert.Equal(left / 2, samples[24_000..].Max(), 0.01f);
    }

    /// <summary>A decoder that fails must not deafen everybody, and who has spoken is not kept in memory.</summary>
    [Fact]
    public void AStreamOfNonsenseIsSilentAndThenForgotten()
    {
        var voice = new Voice(0);
        // The speaker is made in a method that isn't inlined, so no variable on this stack can
        // keep it alive through the collection.
        var speaker = Speak(voice);
        var samples = new float[100];
        Assert.Equal(100, voice.Pull(samples));
        Assert.All(samples, sample => Assert.Equal(0, sample));
        // Until here the voice may hold the clip, and through its callback the speaker.
        voice.Stopped();
        Scenes.Clear();
        GC.Collect();
        Assert.False(speaker.IsAlive);

        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference Speak(Voice voice)
        {
            var speaker = new float[] { float.NaN };
            // The low pass brings the filter into play. It builds on its earlier output, so a
            // single NaN could stay in it for good.
            voice.Begin(new Sounding(), new SoundClip(8000, samples => samples.Fill(speaker[0])), from: 0, flat: false,
                Plain with { LowPass = 900 });
            voice.Start();
            return new WeakReference(speaker);
        }
    }

    /// <summary>
    /// The rows fit a speed of sound of 340 m/s: a source coming nearer at 34 gives 340 / (340 -
    /// 34) = 1.111. The first vector points from the source to the ear. If both move alike, nothing
    /// changes.
    /// </summary>
    [Theory]
    [InlineData(34, 0, 1.111f)]
    [InlineData(-34, 0, 0.909f)]
    [InlineData(0, 34, 0.9f)]
    [InlineData(34, 34, 1)]
    public void WhatComesNearerSoundsHigher(float source, float ear, float pitch) =>
        Assert.Equal(pitch, Sound.Bend(Vector3.UnitX, Vector3.UnitX * source, Vector3.UnitX * ear, 1), 0.001f);

    [Fact]
    public void HeadlessNothingIsReadOrPlayed()
    {
        // The file really exists, so null comes from running headless and not from a missing
        // sound.
        File.WriteAllBytes(OwnResource("headless.wav"), Wav.Pack([0.5f, 0.5f]));
        Assert.Null(Resources.Get<SoundClip>("headless"));

        var source = new Node().Add(new SoundSource { Clip = new SoundClip(new short[100], 8000) });
        source.Play();
        Frames();
        Assert.False(source.Playing);
    }
}

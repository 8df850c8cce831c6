namespace Lorvex.Tests;

public sealed class VoiceTests : InWorld
{
    [Theory]
    [InlineData(0f, 0xFF)]
    [InlineData(1f, 0x80)]
    [InlineData(-1f, 0x00)]
    [InlineData(0.01f, 0xE3)]
    public void SpeechIsPackedAsOnTheTelephone(float sample, int code)
    {
        Assert.Equal(code, MuLaw.Pack(sample));
        Assert.Equal(sample, MuLaw.Unpack((byte)code), 0.02f);
    }

    /// <summary>A room's noise, a sentence, a breath within it, the noise again, and the echo of somebody else.</summary>
    [Fact]
    public void TheGateOpensForSpeechOnly()
    {
        var gate = new VoiceGate();
        var now = 0.0;
        string Said(float loudness, int packets, double heardUntil = -1) => string.Concat(Enumerable.Range(0, packets)
            .Select(_ => gate.Lets(Enumerable.Repeat(loudness, LXVoice.Chunk).ToArray(), now += 0.1, heardUntil) ? '+' : '-'));
        Assert.Equal("----------", Said(0.012f, 10));
        Assert.Equal("+++", Said(0.2f, 3));
        Assert.Equal("+++", Said(0.012f, 3));
        Assert.Equal("++", Said(0.2f, 2));
        Assert.EndsWith("-----", Said(0.012f, 10));
        Assert.Equal("-----", Said(0.2f, 5, now + 10));
    }

    [Fact]
    public void WhoIsNearHearsHimAndHisSquadByRadio()
    {
        LXPlayer At(float x, int team, int squad) => new() { Team = team, SquadNo = squad, Soldier = Obedient(new(x, 0, 0)) };
        var speaker = At(0, 0, 2);
        foreach (var (listener, air, radio) in new (LXPlayer, LXTell?, LXTell?)[]
        {
            (At(10, 1, 0), LXTell.Voice, LXTell.Voice),
            (At(80, 0, 2), null, LXTell.Radio),
            (At(80, 0, 1), null, null),
            (At(80, 1, 2), null, null),
        })
            Assert.Equal((air, radio), (LXVoice.Way(speaker, listener, radio: false), LXVoice.Way(speaker, listener, radio: true)));

        // ten times as fast as anybody speaks
        var heard = Enumerable.Range(0, 100).Count(_ => LXVoice.InTime(speaker, LXVoice.Chunk));
        Assert.InRange(heard, 20, 60);
    }
}

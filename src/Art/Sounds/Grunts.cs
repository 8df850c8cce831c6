namespace Lorvex.Art;

/// <summary>
/// Men who are hit. A voice is made as a throat makes it: folds that open and close, air that hisses between them, and a
/// mouth whose hollows colour both. Pain makes it uneven, rough and pressed.
/// </summary>
static class Grunts
{
    /// <summary>The three tones (Hz) that tell one vowel from another, and how wide the mouth stands open.</summary>
    readonly record struct Mouth(float First, float Second, float Third, float Open)
    {
        public static readonly Mouth
            Ah = new(760, 1220, 2550, 1),
            Uh = new(640, 1180, 2400, 0.85f),
            Eh = new(600, 1650, 2500, 0.8f),
            Oh = new(480, 860, 2420, 0.6f),
            Er = new(500, 1320, 1750, 0.7f),
            Closed = new(270, 1050, 2150, 0.25f);

        public static Mouth Between(Mouth a, Mouth b, float t) =>
            new(float.Lerp(a.First, b.First, t), float.Lerp(a.Second, b.Second, t), float.Lerp(a.Third, b.Third, t),
                float.Lerp(a.Open, b.Open, t));
    }

    /// <summary>One way to cry out. Tones of the voice in Hz at its start, its height and its end.</summary>
    sealed record Cry(Mouth From, Mouth To, double Seconds, float Start, float High, float End, float Rough, float Breath);

    static readonly Cry[] cries =
    [
        new(Mouth.Uh, Mouth.Uh, 0.24, 165, 190, 110, 0.35f, 0.25f),
        new(Mouth.Ah, Mouth.Uh, 0.42, 190, 265, 140, 0.45f, 0.2f),
        new(Mouth.Ah, Mouth.Er, 0.7, 210, 290, 125, 0.8f, 0.25f),
        new(Mouth.Closed, Mouth.Closed, 0.38, 130, 155, 105, 0.6f, 0.15f),
        new(Mouth.Uh, Mouth.Oh, 0.2, 150, 150, 95, 0.2f, 0.9f),
        new(Mouth.Eh, Mouth.Uh, 0.34, 200, 235, 130, 0.5f, 0.25f),
        new(Mouth.Closed, Mouth.Ah, 0.55, 140, 245, 150, 0.7f, 0.2f),
        new(Mouth.Oh, Mouth.Uh, 0.48, 175, 205, 100, 0.4f, 0.35f),
    ];

    [Recipes]
    internal static IEnumerable<Recipe> All() =>
        from number in Enumerable.Range(1, 22)
        select Sounds.Recipe($"{Sounds.Folder}Grunts/grunt_{number:00}", random => Utter(cries[number % cries.Length], random));

    static Track Utter(Cry cry, Random random)
    {
        // no two men have the same throat
        var throat = random.Between(0.93, 1.07);
        var pitch = random.Between(0.85, 1.15);
        var length = cry.Seconds * random.Between(0.85, 1.2);
        var high = random.Between(0.12, 0.35);
        var growl = random.Between(52, 78);
        var total = length + 0.28;

        var voice = new Track(total);
        var air = Track.Noise(total, random).HighPass(500);
        var phase = 0.0;
        var uneven = 1.0;
        var strength = 1.0;
        var odd = false;
        for (var i = 0; i < voice.Samples.Length; i++)
        {
            var t = (double)i / Track.Rate;
            var share = Math.Min(t / length, 1);
            var tone = share < high ? double.Lerp(cry.Start, cry.High, Smooth.Step((float)(share / high)))
                : double.Lerp(cry.High, cry.End, Math.Pow((share - high) / (1 - high), 0.8));
            phase += tone * pitch * uneven * (1 + 0.03 * cry.Rough * Math.Sin(t * 57 + 3 * Math.Sin(t * 23))) / Track.Rate;
            if (phase >= 1)
            {
                phase -= 1;
                // each time the folds close a little differently; strained ones catch at every second
                odd = !odd;
                uneven += (1 - uneven) * 0.3 + (random.NextDouble() - 0.5) * (0.02 + 0.09 * cry.Rough);
                strength = 1 - cry.Rough * ((odd ? 0.35 : 0) + random.NextDouble() * 0.3);
            }
            // the folds are pressed open slowly and snap shut: the snap is what rings in the mouth
            const double opens = 0.42;
            const double shuts = 0.57;
            const double snap = 0.005;
            var flow = phase < shuts ? Math.Exp(4 * (phase - shuts)) * Math.Sin(phase / opens * Math.PI)
                : Math.Sin(shuts / opens * Math.PI) * Math.Exp((shuts - phase) / snap);
            // what lies above them trembles along when somebody roars
            flow *= 1 - 0.5 * cry.Rough * (0.5 + 0.5 * Math.Sin(t * growl * Math.Tau + 2 * Math.Sin(t * 41)));
            var loud = Math.Min(t / 0.012, 1) * Math.Clamp((length - t) / 0.07, 0, 1) * (1 - 0.45 * share);
            // air hisses while they are open, and what is left of it runs out at the end
            var hiss = cry.Breath * (0.25 + (phase < shuts ? 0.75 : 0)) * loud
                + 0.22 * cry.Breath * Math.Min(t / length, 1) * Math.Exp(-Math.Max(t - length, 0) / 0.07);
            voice.Samples[i] = (float)(flow * strength * loud + air.Samples[i] * hiss * 0.3);
        }

        var mouth = Through(voice, t => Mouth.Between(cry.From, cry.To, Smooth.Step((float)(t / length))), throat);
        // a cry is pressed, not spoken: more of it lies above
        mouth.HighPass(110).Add(mouth.Copy().HighPass(1300), 0, 5).Add(mouth.Copy().HighPass(3000), 0, 5).Drive(1.6f);
        return new Track(total + 0.05).Add(mouth, 0.004).Finish(-17.5f, 0.06);
    }

    /// <summary>Five hollows one behind the other, the first three moved by tongue and jaw.</summary>
    static Track Through(Track voice, Func<double, Mouth> mouth, float throat)
    {
        Span<float> widths = [90, 110, 170, 260, 330];
        for (var hollow = 0; hollow < widths.Length; hollow++)
        {
            var one = 0.0;
            var two = 0.0;
            var a = 0.0;
            var (b, c) = (0.0, 0.0);
            for (var i = 0; i < voice.Samples.Length; i++)
            {
                if (i % 64 == 0)
                {
                    var now = mouth((double)i / Track.Rate);
                    var tone = throat * hollow switch { 0 => now.First, 1 => now.Second, 2 => now.Third, 3 => 3500, _ => 4400 };
                    // soft cheeks swallow more when the mouth is closed
                    var width = widths[hollow] * (1.9f - now.Open);
                    c = -Math.Exp(-Math.Tau * width / Track.Rate);
                    b = 2 * Math.Exp(-Math.PI * width / Track.Rate) * Math.Cos(Math.Tau * tone / Track.Rate);
                    a = 1 - b - c;
                }
                var output = a * voice.Samples[i] + b * one + c * two;
                two = one;
                one = output;
                voice.Samples[i] = (float)output;
            }
        }
        return voice;
    }
}

using System.Collections;
using System.Runtime.InteropServices;
using Lorvex.Art;

namespace Lorvex.Stages;

/// <summary>Every sound of the game on one board: press one to hear it. By itself it measures them and writes them in a row.</summary>
public sealed class SoundboardStage : Stage
{
    public override string Shows => "every sound by name, to press and hear; all in a row as one .wav";

    SoundBoard board = null!;

    public override void Build()
    {
        Workshop.Update("Lorvex/Sounds/");
        Workshop.Update("LXVfx/Audio/");
        new Node("eye").Add<Camera>().Clear = CameraClear.Color;
        new Node("ear").Add<Listener>();
        board = new Node("board").Add<SoundBoard>();
    }

    public override IEnumerator Play()
    {
        yield return Wait.Frames(2);
        yield return Picture("board");

        var row = new List<float>();
        var names = new List<string>();
        foreach (var (family, sounds) in board.Families)
        {
            foreach (var sound in sounds)
            {
                names.Add($"{(double)row.Count / Sound.Rate,7:0.0} s  {sound.Name,-44} {Measure(family, sound)}");
                row.AddRange(sound.Samples);
                row.AddRange(new float[Sound.Rate / 4]);
            }
            for (var i = 0; i < sounds.Length; i++)
                for (var j = 0; j < i; j++)
                    Check(Hearing.Likeness(sounds[i].Samples, sounds[j].Samples) < 0.9f,
                        $"{sounds[i].Name} and {sounds[j].Name} are alike");
        }
        Voices();
        File.WriteAllBytes(Path.Combine(Folder, "all.wav"), Wav.Pack(CollectionsMarshal.AsSpan(row)));
        File.WriteAllLines(Path.Combine(Folder, "all.txt"), names);
        Result = $"{names.Count} sounds, {row.Count / Sound.Rate} s";
    }

    /// <summary>Rifles that are often heard together: one knows who fires.</summary>
    static readonly string[] rifles = ["ak", "ak12", "m4", "acwi", "vask_ak", "vask_mx16a4", "vask_mgx5", "vask_g3"];

    /// <summary>Decibels by which two of them differ in some octave.</summary>
    const float Apart = 3;

    void Voices()
    {
        var voices = rifles.Select(rifle =>
        {
            var shots = board.Families.First(family => family.Name == rifle).Sounds
                .Select(shot => Hearing.Spectrum(shot.Samples.AsSpan(0, Sound.Rate / 8), Sound.Rate)).ToArray();
            return Enumerable.Range(0, Hearing.Octaves.Length).Select(octave => shots.Average(shot => shot[octave])).ToArray();
        }).ToArray();
        for (var i = 0; i < rifles.Length; i++)
            for (var j = 0; j < i; j++)
                Check(voices[i].Zip(voices[j], static (one, other) => MathF.Abs(one - other)).Max() > Apart,
                    $"{rifles[i]} and {rifles[j]} sound alike");
    }

    string Measure(string family, BoardSound sound)
    {
        var samples = sound.Samples.AsSpan();
        var peak = Hearing.Peak(samples);
        var attack = Hearing.Attack(samples, Sound.Rate);
        Check(peak > 0.02f, $"{sound.Name} is silent");
        Check(peak < 1 && !Hearing.Clips(samples), $"{sound.Name} clips");
        var text = $"peak {peak:0.00}  loudest {Loudest(samples),5:0.0} dB  attack {attack * 1000,5:0.0} ms";

        if (family.Contains("ambience")) Check(MathF.Abs(samples[0] - samples[^1]) < 0.02f, $"{sound.Name} has a seam");
        // engines and all that turns: many of them loop, and a loop steps no farther at its end than anywhere else
        if (family.StartsWith("Vehicles/") || family.StartsWith("Drones/") || family.StartsWith("Bunker/"))
        {
            var farthest = 0f;
            for (var i = 1; i < samples.Length; i++) farthest = MathF.Max(farthest, MathF.Abs(samples[i] - samples[i - 1]));
            Check(MathF.Abs(samples[0] - samples[^1]) <= farthest, $"{sound.Name} has a seam");
            return text;
        }

        // a hot barrel hisses, a smoke grenade as well; a dressing is torn and wound
        if (Array.Exists(["overheat", "smoke", "bandage"], sound.Name.Contains)) return text;

        // guns and blasts: sudden, then ever fainter but for a wood's edge that answers, to nothing
        if (sound.Clip.Length < 1.5f || family.Contains("reload") || family.Contains("mortar") || family.Contains("ambience")) return text;
        Check(attack < 0.002f, $"{sound.Name} begins too softly: {attack * 1000:0.0} ms");
        var levels = new List<float>();
        var window = samples.Length / 8;
        for (var part = 0; part < 8; part++) levels.Add(Hearing.Level(samples.Slice(part * window, window)));
        for (var part = 1; part < 8; part++) Check(levels[part] < levels[part - 1] + 2.5f, $"{sound.Name} grows louder again");
        Check(levels[0] - levels[6] is > 20 and < 50, $"{sound.Name} has no natural tail: {levels[0] - levels[6]:0} dB");
        return text + "  tail " + string.Join(' ', levels.Select(level => $"{level:0}")) + "  octaves "
            + string.Join(' ', Hearing.Spectrum(samples[..(Sound.Rate / 8)], Sound.Rate).Select(level => $"{level:0}"));
    }

    static float Loudest(ReadOnlySpan<float> samples)
    {
        var most = -120f;
        var window = Sound.Rate / 20;
        for (var at = 0; at < samples.Length; at += window / 2)
            most = MathF.Max(most, Hearing.Level(samples.Slice(at, Math.Min(window, samples.Length - at))));
        return most;
    }
}

sealed record BoardSound(string Name, SoundClip Clip)
{
    public readonly float[] Samples = [.. Clip.Samples.Select(sample => sample / 32768f)];

    /// <summary>Its outline, for the eye.</summary>
    public readonly float[] Heights = [.. Clip.Samples.Chunk(Math.Max(Clip.Samples.Length / 36, 1))
        .Select(part => part.Max(sample => Math.Abs((int)sample)) / 32768f)];
}

/// <summary>One row for each family, with the outline of each sound in it.</summary>
sealed class SoundBoard : Component
{
    const int Columns = 5;

    static readonly Color sand = new(0.79f, 0.725f, 0.56f);
    static readonly Color back = new(0.09f, 0.11f, 0.08f);
    readonly Style title = new() { Size = 12, Align = Align.MiddleLeft, Text = sand };
    readonly Style key = new() { Back = back, Hover = new(sand, new Color(0.2f, 0.24f, 0.16f)) };

    SoundSource source = null!;
    public (string Name, BoardSound[] Sounds)[] Families = [];

    protected override void Wake()
    {
        source = Node.Add(new SoundSource { Spatial = 0 });
        Families = [.. Workshop.Recipes.Select(recipe => recipe.Path).Where(Resources.Has<SoundClip>)
            .GroupBy(path => path.TrimEnd("0123456789".ToCharArray()).Replace("Lorvex/Sounds/", "")
                .Replace("LXVfx/Audio/WAV/SFX_Tovrel_Shots_", "").TrimEnd('_'))
            .Select(group => (group.Key, group.Select(path => new BoardSound(path.Split('/')[^1], Resources.Get<SoundClip>(path)!))
                .ToArray()))];
    }

    protected override void DrawGui()
    {
        var rows = (Families.Length + Columns - 1) / Columns;
        var (width, height) = (Gui.Size.X / Columns, Gui.Size.Y / rows);
        for (var i = 0; i < Families.Length; i++)
        {
            var (name, sounds) = Families[i];
            var (left, top) = (i / rows * width + 4, i % rows * height);
            Gui.Label(new Rect(left, top, width - 8, 14), name, title);
            var wide = (width - 8) / sounds.Length;
            for (var j = 0; j < sounds.Length; j++)
            {
                var room = new Rect(left + j * wide, top + 15, wide - 2, height - 19);
                if (Gui.Button(room, "", key)) source.PlayOnce(sounds[j].Clip);
                if (Gui.Pass != GuiPass.Repaint) continue;
                var heights = sounds[j].Heights;
                for (var bar = 0; bar < heights.Length; bar++)
                {
                    var half = MathF.Max(heights[bar] * room.Height / 2, 0.5f);
                    Gui.Fill(new Rect(room.X + room.Width * bar / heights.Length, room.Y + room.Height / 2 - half,
                        room.Width / heights.Length, half * 2), sand);
                }
            }
        }
    }
}

namespace Lorvex;

/// <summary>The war beyond the edges of the map, heard from its four corners by whoever fights on it.</summary>
public sealed class LXFrontAmbience : Component
{
    /// <summary>Of the battle's volume.</summary>
    const float Volume = 0.1f;

    const float FadeSeconds = 2.5f;

    public const string Sound = "Lorvex/Sounds/ambience_front";

    readonly SoundSource?[] corners = new SoundSource?[4];
    SoundClip? clip;
    bool tried;

    /// <summary>0..1: how far it has faded in.</summary>
    public float Level { get; private set; }

    protected override void Frame()
    {
        var fights = LXBattle.Instance is { Mode: LXBattle.ViewMode.Possessed } && LXTrenchField.Now.Active;
        Level = Smooth.Toward(Level, fights ? 1 : 0, Time.UnscaledDelta / FadeSeconds);
        if (Level <= 0)
        {
            foreach (var corner in corners)
                if (corner is { Playing: true })
                    corner.Stop();
            return;
        }

        if (!tried) clip = Resources.Get<SoundClip>(Sound);
        tried = true;
        if (clip == null || LXTrenchField.Now.Corners() is not { } places) return;
        for (var i = 0; i < corners.Length; i++)
        {
            var corner = corners[i] ??= MakeCorner(i);
            corner.Node.Position = places[i];
            corner.Volume = Level * Volume;
            // a quarter of the loop apart: nobody hears one gun from four sides
            if (!corner.Playing) corner.Play(i * 0.25f * clip.Length);
        }
    }

    SoundSource MakeCorner(int number) => new Node($"corner {number}", Node).Add(new SoundSource
    {
        Clip = clip, Loop = true, Priority = 200, Group = LXAudio.Battle,
        Spatial = 0.55f, Spread = 120, Falloff = Falloff.Linear, Near = 200, Far = 2600,
    });
}

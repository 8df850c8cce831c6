namespace Lorvex;

/// <summary>Some weapons take their cartridges one by one: so the hands go, and so one hears it.</summary>
public sealed partial class LXGun
{
    /// <summary>How a script of hands that load once serves for several: shares of it.</summary>
    /// <param name="First">The first cartridge is in.</param>
    /// <param name="Next">For each further one the hands go on to here, or back and return.</param>
    /// <param name="Close">All are in, the weapon is closed.</param>
    internal readonly record struct Repeat(float First, float Next, bool Returns, float Close);

    /// <summary>Cartridges that this reload brings one by one; 0 when a magazine or a clip brings them all.</summary>
    int singles;

    float ReloadElapsed => Math.Clamp((float)(Time.Now - ReloadStartTime), 0, ReloadDuration);

    /// <summary>How many of them are in by now.</summary>
    int SinglesIn => singles == 0 ? 0 : Math.Clamp((int)((ReloadElapsed - Def.ReloadStart + 0.01f) / Def.ReloadRound), 0, singles);

    void CountSingles() => singles = Def.ReloadRound > 0 && !(ReloadFromEmpty && Def.ReloadEmpty > 0)
        ? Math.Max((int)MathF.Round((ReloadDuration - Def.ReloadStart - Def.ReloadEnd) / Def.ReloadRound), 1) : 0;

    /// <summary>How far the hands are in their script.</summary>
    internal float HandsAt(Repeat repeat)
    {
        if (singles == 0 || ReloadProgress == 0) return ReloadProgress;
        var elapsed = ReloadElapsed;
        var first = Def.ReloadStart + Def.ReloadRound;
        var closing = ReloadDuration - Def.ReloadEnd;
        if (elapsed >= closing) return float.Lerp(repeat.Close, 1, (elapsed - closing) / Def.ReloadEnd);
        if (elapsed < first) return repeat.First * elapsed / first;
        var phase = (elapsed - first) / Def.ReloadRound % 1;
        return float.Lerp(repeat.First, repeat.Next, repeat.Returns ? MathF.Sin(MathF.PI * phase) : phase);
    }

    static readonly SoundKind
        push = new(LXAudio.Battle, 0.7f) { Clips = "Handling/push_", Far = 18, Pitch = (0.95f, 1.05f) },
        rack = new(LXAudio.Battle, 0.8f) { Clips = "Handling/rack_", Far = 25, Pitch = (0.96f, 1.04f) };

    int heardIn;
    bool heardRack;

    void HearSingles(float reload)
    {
        if (reloadBefore == 0)
        {
            heardIn = 0;
            heardRack = false;
        }
        if (SinglesIn > heardIn) LXAudio.Play(push, Node.Position);
        heardIn = SinglesIn;
        if (heardRack || reload * ReloadDuration < ReloadDuration - 0.6f * Def.ReloadEnd) return;
        heardRack = true;
        LXAudio.Play(rack, Node.Position);
    }
}

namespace Lorvex;

/// <summary>
/// What a battle leaves on a soldier: his wounds stain his clothes, and when he is dead he grows cold, as thermal sights see.
/// </summary>
public sealed partial class LXSkin
{
    // Seconds in which a dead man cools, and what is left in the end.
    const float CoolingSeconds = 90;
    const float Coldest = 0.2f;

    // Steps that can be told apart: soldiers in the same state share one set of values, and are drawn together.
    const int Degrees = 20;
    const int Soakings = 10;

    // Soaked by a light wound, by a heavy one, and by death; a second for so much of it.
    const float Light = 0.45f;
    const float Heavy = 0.62f;
    const float Death = 0.72f;
    const float SoakingSeconds = 20;

    static readonly Overrides?[,] states = new Overrides?[Degrees + 1, Soakings + 1];

    /// <summary>Warmth, and how soaked trunk and legs are.</summary>
    (int Heat, int Trunk, int Legs) marks = (Degrees, 0, 0);

    float trunkSoaked, legsSoaked;
    double markedAt;

    void Mark(LXBrain soldier)
    {
        var cooled = Math.Clamp(soldier.Body.DeadFor / CoolingSeconds, 0, 1);

        // blood spreads slowly, and no bandage washes it out
        var step = (float)(Time.Now - markedAt) / SoakingSeconds;
        markedAt = Time.Now;
        trunkSoaked = Soak(trunkSoaked, MathF.Max(soldier.Alive ? 0 : Death, Loss(soldier, LXHealth.Chest, LXHealth.RightArm)));
        legsSoaked = Soak(legsSoaked, Loss(soldier, LXHealth.LeftLeg, LXHealth.RightLeg));

        var now = ((int)MathF.Round((1 - cooled * (1 - Coldest)) * Degrees), (int)(trunkSoaked * Soakings), (int)(legsSoaked * Soakings));
        if (now != marks) Show(now);

        float Soak(float soaked, float wanted) => wanted > soaked ? MathF.Min(wanted, MathF.Max(soaked, wanted - 0.2f) + step) : soaked;
    }

    static float Loss(LXBrain soldier, int first, int last)
    {
        // of others a guest knows only where they bleed
        var most = 0f;
        var wounds = LXHealth.Known(soldier);
        var bleeds = LXHealth.BleedMaskOf(soldier);
        for (var zone = first; zone <= last; zone++)
            most = MathF.Max(most, wounds?.Heavy[zone] > 0 ? Heavy + 0.1f * (wounds.Heavy[zone] - 1)
                : wounds?.Light[zone] > 0 || (bleeds >> zone & 1) != 0 ? Light : 0);
        return MathF.Min(most, 1);
    }

    void Show((int Heat, int Trunk, int Legs) now)
    {
        marks = now;
        foreach (var piece in pieces)
            if (piece)
                piece.Overrides = StateOf(now.Heat, wardrobe.CoversOf(piece.Name) switch
                {
                    Covers.Trunk or Covers.Back => now.Trunk,
                    Covers.Legs => now.Legs,
                    _ => 0,
                });
        foreach (var (piece, seen) in own) seen.Overrides = piece.Overrides;
    }

    static Overrides StateOf(int heat, int soaked)
    {
        if (states[heat, soaked] is { } known) return known;
        var values = new Overrides();
        values.Set("_LXHeat", heat / (float)Degrees);
        values.Set("_Blood", soaked / (float)Soakings);
        return states[heat, soaked] = values;
    }
}

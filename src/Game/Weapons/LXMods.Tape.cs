namespace Lorvex;

/// <summary>Coloured tape around the barrel, by which one's own side knows a rifle that looks round a corner.</summary>
public sealed partial class LXMods
{
    const string TapeName = "LX tape";

    /// <summary>Metres: how wide it is, and how thick the barrel is with it.</summary>
    const float TapeWide = 0.03f, Taped = 0.026f;

    /// <summary>Where it is on the way from the hand to the muzzle: before the handguard, below every line of sight.</summary>
    const float TapeAt = 0.5f;

    /// <summary>Among a weapon's letters: tape of each side.</summary>
    const string TapeLetters = "UV";

    static readonly Material?[] tapes = new Material?[2];

    static string TapeOf(Mods his, LXBrain soldier) => his.After("gt:") is "1" or "3" ? TapeLetters[Math.Clamp(soldier.Team, 0, 1)].ToString() : "";

    static void SyncTape(Node model, LXWeaponDef weapon, string letters)
    {
        model.Child(TapeName)?.Destroy();
        var side = TapeLetters.AsSpan().IndexOfAny(letters);
        if (side < 0 || !IsLong(weapon) || weapon.Suppressed) return;
        var (hand, muzzle) = (weapon.Kit!.Support, weapon.Kit.Muzzle);
        if (!tapes[side]) tapes[side] = (Material)new Material("Standard") { Color = LXLook.TapeColorFor(side, 0) }.Keep();
        var band = LXWeaponModel.Show(model, TapeName, Shapes.Cylinder, [tapes[side]], muzzle with { Z = float.Lerp(hand.Z, muzzle.Z, TapeAt) });
        (band.Node.LocalRotation, band.Node.LocalScale) = (Rotations.Euler(90, 0, 0), new(Taped, TapeWide / 2, Taped));
    }
}

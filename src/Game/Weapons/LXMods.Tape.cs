namespace Lorvex;

/// <summary>Coloured tape around the handguard, by which one's own side knows a rifle that looks round a corner.</summary>
public sealed partial class LXMods
{
    const string TapeName = "LX tape";

    /// <summary>Metres: how wide it is, how thick it lies on, and how far behind the hand.</summary>
    const float TapeWide = 0.032f, TapeThick = 0.0015f, BehindTheHand = 0.055f;

    /// <summary>Among a weapon's letters: tape of each side.</summary>
    const string TapeLetters = "UV";

    static readonly Material?[] tapes = new Material?[2];

    static string TapeOf(Mods his, LXBrain soldier) => his.After("gt:") is "1" or "3" ? TapeLetters[Math.Clamp(soldier.Team, 0, 1)].ToString() : "";

    static void SyncTape(Node model, LXWeaponDef weapon, string letters)
    {
        model.Child(TapeName)?.Destroy();
        var side = TapeLetters.AsSpan().IndexOfAny(letters);
        if (side < 0 || !IsLong(weapon) || weapon.Kit!.Support.Z < ShortestHandguard) return;
        var at = weapon.Kit.Support.Z - BehindTheHand;
        var guard = KitSurface.Within(weapon, new(-0.035f, 0.035f), new(at - TapeWide / 2, at + TapeWide / 2));
        if (guard.Empty) return;
        if (!tapes[side]) tapes[side] = (Material)new Material("Standard") { Color = LXLook.TapeColorFor(side, 0) }.Keep();
        var band = LXWeaponModel.Show(model, TapeName, Shapes.Cube, [tapes[side]], guard.Centre with { Z = at });
        band.Node.LocalScale = new(guard.Size.X + 2 * TapeThick, guard.Size.Y + 2 * TapeThick, TapeWide);
    }
}

namespace Lorvex;

/// <summary>Coloured tape around barrel and magazine, by which one's own side knows a rifle that looks round a corner.</summary>
public sealed partial class LXMods
{
    const string TapeName = "LX tape", MagazineTape = "LX tape mag";

    /// <summary>Metres: how wide it is, and how thick the barrel is with it.</summary>
    const float TapeWide = 0.03f, Taped = 0.026f;

    /// <summary>
    /// Where it is on the way from the hand to the muzzle: before the handguard, below every
    /// line of sight. And how far down the magazine.
    /// </summary>
    const float TapeAt = 0.5f, DownMagazine = 0.62f;

    /// <summary>Among a weapon's letters: tape of each side around the barrel, and around the magazine.</summary>
    const string TapeLetters = "UV", MagazineLetters = "WX";

    static readonly Material?[] tapes = new Material?[2];
    static readonly Dictionary<Mesh, Mesh> bands = [];

    static string TapeOf(Mods his, LXBrain soldier)
    {
        var side = Math.Clamp(soldier.Team, 0, 1);
        return his.After("gt:") switch
        {
            "1" => $"{TapeLetters[side]}",
            "2" => $"{MagazineLetters[side]}",
            "3" => $"{TapeLetters[side]}{MagazineLetters[side]}",
            _ => "",
        };
    }

    static void SyncTape(Node model, LXWeaponDef weapon, string letters)
    {
        var magazine = model.Child("Magazine");
        model.Child(TapeName)?.Destroy();
        magazine?.Child(MagazineTape)?.Destroy();
        if (!IsLong(weapon) || weapon.Suppressed) return;
        if (TapeLetters.AsSpan().IndexOfAny(letters) is >= 0 and var barrel)
        {
            var (hand, muzzle) = (weapon.Kit!.Support, weapon.Kit.Muzzle);
            var band = LXWeaponModel.Show(model, TapeName, Shapes.Cylinder, [Tape(barrel)],
                muzzle with { Z = float.Lerp(hand.Z, muzzle.Z, TapeAt) });
            (band.Node.LocalRotation, band.Node.LocalScale) = (Rotations.Euler(90, 0, 0), new(Taped, TapeWide / 2, Taped));
        }
        if (MagazineLetters.AsSpan().IndexOfAny(letters) is >= 0 and var side && magazine?.Get<MeshRenderer>()?.Mesh is { } mesh)
            LXWeaponModel.Show(magazine, MagazineTape, Around(mesh), [Tape(side)], default);
    }

    static Material Tape(int side) => tapes[side] is { } made && made
        ? made : tapes[side] = (Material)new Material("Standard") { Color = LXLook.TapeColorFor(side, 0) }.Keep();

    /// <summary>A band that lies close around a magazine, whatever its form: a slice of its own surface, a little farther out.</summary>
    static Mesh Around(Mesh magazine)
    {
        const float Thick = 0.0008f;
        if (bands.TryGetValue(magazine, out var known) && known) return known;
        var (bounds, places, normals) = (magazine.Bounds, new List<Vector3>(), new List<Vector3>());
        var top = float.Lerp(bounds.Max.Y, bounds.Min.Y, DownMagazine);
        Span<Vector3> corners = stackalloc Vector3[12], cut = stackalloc Vector3[12];
        foreach (var part in magazine.Parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                for (var k = 0; k < 3; k++) corners[k] = magazine.Positions[part[i + k]];
                var face = Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalised;
                var count = KitSurface.Clip(corners, 3, cut, -Vector3.UnitY, -top);
                count = KitSurface.Clip(cut, count, corners, Vector3.UnitY, top - TapeWide);
                for (var k = 1; k + 1 < count; k++)
                    foreach (var corner in (ReadOnlySpan<Vector3>)[corners[0], corners[k], corners[k + 1]])
                    {
                        places.Add(corner + face * Thick);
                        normals.Add(face);
                    }
            }
        var band = new Mesh { Name = magazine.Name + " (tape)", Positions = [.. places], Normals = [.. normals],
            Parts = [[.. Enumerable.Range(0, places.Count)]] };
        band.Changed();
        return bands[magazine] = (Mesh)band.Keep();
    }
}

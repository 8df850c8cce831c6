namespace Lorvex;

/// <summary>Coloured tape around barrel and magazine, by which one's own side knows a rifle that looks round a corner.</summary>
public sealed partial class LXMods
{
    const string TapeName = "LX tape";
    const string MagazineTape = "LX tape mag";

    // Metres: how wide it is, and how far from the bore it takes things in.
    const float TapeWide = 0.034f;
    const float AroundBore = 0.021f;

    /// <summary>It was wound three times, none of them quite over the last: how far along it, how thick, how clean.</summary>
    static readonly (float From, float To, float Thick, float Clean)[] windings =
        [(0, 0.4f, 0.0005f, 0.6f), (0.28f, 0.74f, 0.0008f, 0.85f), (0.66f, 1, 0.0006f, 0.68f)];

    // Where it is on the way from the hand to the muzzle: before the handguard, below every
    // line of sight. And how far down the magazine.
    const float TapeAt = 0.5f;
    const float DownMagazine = 0.62f;

    // Among a weapon's letters: tape around the barrel, and around the magazine.
    const char BarrelTaped = 'U';
    const char MagazineTaped = 'W';

    static readonly Dictionary<Color, Material> tapes = [];
    static readonly Dictionary<Mesh, Mesh> bands = [];

    static string TapeOf(Mods his) => TapeLetters(his.After("gt:"));

    /// <summary>Whoever says nothing of it has it on the handguard.</summary>
    static string TapeLetters(string choice) => choice switch
    {
        "0" => "", "2" => $"{MagazineTaped}", "3" => $"{BarrelTaped}{MagazineTaped}", _ => $"{BarrelTaped}",
    };

    /// <summary>There is room for it.</summary>
    public static bool Taped(LXWeaponDef weapon) => !weapon.Pistol && !weapon.Launcher && !weapon.Suppressed;

    static void SyncTape(Node model, LXWeaponDef weapon, string letters, Color tape)
    {
        var magazine = model.Child("Magazine");
        model.Child(TapeName)?.Destroy();
        magazine?.Child(MagazineTape)?.Destroy();
        if (!Taped(weapon)) return;
        if (letters.Contains(BarrelTaped) && model.Child("Receiver") is { } receiver
            && receiver.Get<MeshRenderer>()?.Mesh is { } whole)
        {
            var hand = weapon.Kit!.Support;
            var muzzle = weapon.Kit.Muzzle;
            LXWeaponModel.Show(model, TapeName, Around(whole, Vector3.UnitZ, float.Lerp(hand.Z, muzzle.Z, TapeAt) - TapeWide / 2
                - receiver.LocalPosition.Z, muzzle - receiver.LocalPosition), [Tape(tape)], receiver.LocalPosition);
        }
        if (letters.Contains(MagazineTaped) && magazine?.Get<MeshRenderer>()?.Mesh is { } mesh)
            LXWeaponModel.Show(magazine, MagazineTape, Around(mesh, -Vector3.UnitY,
                -float.Lerp(mesh.Bounds.Max.Y, mesh.Bounds.Min.Y, DownMagazine)), [Tape(tape)], default);
    }

    /// <summary>Weeks of hands and mud: it is no longer as bright as on the roll.</summary>
    static Material Tape(Color color)
    {
        if (tapes.TryGetValue(color, out var made) && made) return made;
        var tape = new Material("Standard") { Color = color * new Color(0.72f, 0.7f, 0.66f) };
        tape.Set("_Glossiness", 0.22f);
        return tapes[color] = (Material)tape.Keep();
    }

    /// <summary>
    /// A band that lies close around a thing, whatever its form: a slice of its own surface, a little farther out. With
    /// <paramref name="bore"/> only what is near it.
    /// </summary>
    static Mesh Around(Mesh thing, Vector3 way, float start, Vector3? bore = null)
    {
        if (bands.TryGetValue(thing, out var known) && known) return known;
        var places = new List<Vector3>();
        var normals = new List<Vector3>();
        var colors = new List<Vector4>();
        Span<Vector3> corners = stackalloc Vector3[12], cut = stackalloc Vector3[12];
        foreach (var (from, to, thick, clean) in windings)
            foreach (var part in thing.Parts)
                for (var i = 0; i + 2 < part.Length; i += 3)
                {
                    for (var k = 0; k < 3; k++) corners[k] = thing.Positions[part[i + k]];
                    var face = Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalised;
                    var count = ReceiverSurface.Clip(corners, 3, cut, way, start + from * TapeWide);
                    count = ReceiverSurface.Clip(cut, count, corners, -way, -start - to * TapeWide);
                    if (count < 3 || bore is { } line && (corners[0] - line).OnPlane(way).Length() > AroundBore) continue;
                    for (var k = 1; k + 1 < count; k++)
                        foreach (var corner in (ReadOnlySpan<Vector3>)[corners[0], corners[k], corners[k + 1]])
                        {
                            places.Add(corner + face * thick);
                            normals.Add(bore is { } axis ? (corner - axis).OnPlane(way).Normalised : face);
                            // dirt settles in patches
                            colors.Add(new Vector4(
                                new Vector3(clean * (0.8f + 0.4f * Perlin.Noise(corner.X * 130 + corner.Y * 170, corner.Z * 90))), 1));
                        }
                }
        var band = new Mesh { Name = thing.Name + " (tape)", Positions = [.. places], Normals = [.. normals], Colors = [.. colors],
            Parts = [[.. Enumerable.Range(0, places.Count)]] };
        band.Changed();
        return bands[thing] = (Mesh)band.Keep();
    }
}

/*
 * Yields the recipes for the soldiers' textures: painted pictures first, then winter ones, then
 * tape masks. A row of looks names a picture, the sheet it is laid out on and its dyes; All hands
 * that row to Wardrobe's sheet, which calls Paint with a piece name and a spot. Paint picks the
 * surface by piece, builds the colour up in layers, and as a rule puts dirt or shade on last.
 * Winter pictures are bleached from finished summer ones, so they depend on the names given here.
 * Masks use the same sheets but return amounts of tape instead of colours.
 */
using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>The pictures on the soldiers' modules, and the masks that say where tape can be.</summary>
static class SoldierTextures
{
    const string Folder = "Lorvex/Soldier3/tex/";
    const string Tape = "Lorvex/Soldier3/tape/";

    /// <param name="Cloth">What is dyed; straps and pouches of the same set take it too.</param>
    /// <param name="Leather">Boots, gloves.</param>
    internal sealed record Look(string Texture, string Sheet, string Cloth, string Leather = "tan", string Patch = "");

    /// <summary>
    /// Texture becomes the recipe's name and is searched for again when winter pictures are made,
    /// so keep it unique. An empty Cloth suits sheets whose pieces take no dye, such as faces, eyes
    /// and patches. Patch is read differently by piece: a badge, a woven emblem, or "plum" for the
    /// magazine's colour.
    /// </summary>
    static readonly Look[] looks =
    [
        .. Each("shirt", "shirt", "mm14", "mc", "khaki"), .. Each("pants", "trousers", "mm14", "mc", "khaki"),
        .. Each("vest", "vest", "mm14", "mc", "khaki"),
        .. Each("pouch", "pouch", "mm14", "mc", "khaki"),
        .. Each("head", "head", "mm14", "mc", "khaki"),
        new("patch_ua_base", "patch", "", Patch: "flag"), new("patch_ua_azov", "patch", "", Patch: "anchor"),
        new("patch_ua_legion", "patch", "", Patch: "ring"),
        new("gloves_tan", "gloves", "tan"), .. Skin.Men.Keys.Select(man => new Look(man, "face", "")), new("body", "body", ""),
        new("arms", "arms", ""), new("eye", "eye", ""), new("akmag", "akmag", ""),

        .. Each("ru_jacket", "jacket", "emr", "moss"), .. Each("ru_pants", "trousers", "emr", "moss"),
        .. Each("ru_vest", "armour", "emr", "moss"), .. Each("ru_pouch", "pouch", "emr", "moss"),
        .. Each("ru_head", "bowl", "emr", "moss"),
        .. Patched("ru_jacket", "jacket", "_vdv", "_army"), .. Patched("ru_vest", "armour", "_vdv", "_army"),
        .. Patched("ru_head", "bowl", "_vdv"),
        new("ru_head_green", "bowl", "olive"), new("ru_head_a", "head", "olive"), new("ru_head_b", "head", "olive"),
        new("ru_body", "body", ""), new("ru_arms", "arms", ""), new("ru_tshirt_blue", "undershirt", ""), new("ru_radio", "pouch", "emr"),
        new("ru_boots", "trousers", "olive", "black"),
        new("ru_gloves3", "gloves", "olive", "black"), new("ru_glove2", "gloves", "black", "black"),
        new("ru_akmag", "akmag", "", Patch: "plum"),
    ];

    /// <summary>
    /// One look for each cloth, with the cloth in its name: "ru_vest" with "emr" gives
    /// "ru_vest_emr". The start of the name decides the leather, black for "ru" and tan otherwise.
    /// </summary>
    static IEnumerable<Look> Each(string name, string sheet, params string[] cloths) =>
        cloths.Select(cloth => new Look($"{name}_{cloth}", sheet, cloth, name.StartsWith("ru") ? "black" : "tan"));

    /// <summary>
    /// Each patch comes in both cloths, so two patches give four looks, such as
    /// "ru_jacket_emr_vdv". The patch serves as the end of the name and as the key that Emblem
    /// switches on, so both must change together.
    /// </summary>
    static IEnumerable<Look> Patched(string name, string sheet, params string[] patches) => patches.SelectMany(patch =>
        new[] { "emr", "moss" }.Select(cloth => new Look($"{name}_{cloth}{patch}", sheet, cloth, "black", Patch: patch)));

    [Recipes]
    static IEnumerable<Recipe> All()
    {
        foreach (var look in looks)
            yield return new(Folder + look.Texture, work => work.Save(Wardrobe.SheetOf(look.Sheet)
                .Paint((piece, spot) => Paint(look, piece, spot), Square, raised: true), solid: true), 2);
        // SnowSuits passes back just the name of a picture, so the look is found again by its full
        // path to get the sheet with the folds. The search can't come back empty as long as both
        // lambdas put the same Folder in front.
        foreach (var winter in SnowSuits.From(looks.Select(static look => Folder + look.Texture),
            static picture => Wardrobe.SheetOf(Array.Find(looks, look => Folder + look.Texture == picture)!.Sheet))) yield return winter;
        foreach (var (mask, sheet, paint) in masks)
            yield return new(Tape + mask, work => work.Save(Wardrobe.SheetOf(sheet).Mark(paint)), 2);
    }

    /// <summary>
    /// Metres along the squares of digital patterns: as large on every piece, also where a picture has few pixels to spare.
    /// </summary>
    internal const float Square = 0.0105f;

    // ---- surfaces ----

    internal static Vector3 Paint(Look look, string piece, Spot spot)
    {
        // Looked up when a case asks for it and not before, so looks without a cloth can still
        // paint skin, eyes or patches.
        Vector3 Dyed(string name) => Dyes.Cloth[name](spot.At, spot.Block);
        switch (piece)
        {
            case "shirt" or "jacket":
                // Threads go under the emblem and dirt over both, so a woven mark shows no grid
                // but is soiled like the cloth around it.
                return Dyes.Weathered(Marked(look, Threads(Dyed(look.Cloth), spot), spot), spot, 0, 1);
            case "trousers":
                return Dyes.Weathered(Threads(Dyed(look.Cloth), spot), spot, 0.60f);
            case "boots":
                return Boots(Dyed(look.Leather), spot);
            case "gloves":
                return Gloves(Dyed(look.Cloth), Dyed(look.Leather), spot);
            // Must stand before the general case for forearms, which paints skin. Within 1.2 mm of
            // the band's edge the skin gives way to a ribbed strip, its brightness swinging
            // between 0.7 and 1.1 about every 2.4 mm of height.
            case "forearms" when Flesh.BesideBand(spot.At) < 0.0012f:
                return Dyes.Weathered(Hex(0x3A3B30) * (0.9f + 0.2f * MathF.Sin(spot.At.Y * 2600)), spot, 0, 0.4f);
            case "hands" or "forearms":
                return Skin.Hand(spot);
            case "kneepads" or "knuckles" or "nightvision" or "boom" or "goggles" or "speaker" or "lamp":
                return Dyes.Weathered(piece == "kneepads" ? Hex(0x55513F) : Hex(0x262723), spot, piece == "kneepads" ? 0.60f : 0, 0.5f);
            case "undershirt":
                // A sine with a period of 18 mm, cut steeply around zero, makes two nearly even
                // stripes with a short soft edge instead of a slow gradient.
                return Dyes.Weathered(Mix(Hex(0x3E5C80), Hex(0xB9B8AE), Smooth(-0.15f, 0.15f, MathF.Sin(spot.At.Y * MathF.Tau / 0.018f))),
                    spot, 0, 0.3f);
            case "patch":
                // Scales the patch to -1..1, so it is 70 mm wide and 48 mm high. Across is
                // mirrored: a corner at X -0.035, Y 0.024 becomes (1, 1).
                return Dyes.Weathered(Badge(look.Patch, new(-spot.At.X / 0.035f, spot.At.Y / 0.024f)), spot, 0, 0.4f);
            case "head" or "eyes":
                // The look's name is the key to the man, which holds because the face looks are
                // made from Skin.Men's own keys.
                return Skin.Face(spot, Skin.Men[look.Texture]);
            case "eyeball":
                return Skin.Eye(spot);
            case "balaclava":
                return Dyes.Weathered(Threads(Dyed(look.Cloth) * (0.94f + 0.12f * MathF.Sin(spot.Flat.X * 2400)), spot), spot, 0, 0.4f);
            case "helmet" or "bowl":
                return Helmet(look, spot);
            case "cover" or "cap":
                return Dyes.Weathered(Threads(Dyed(look.Cloth), spot), spot, 0, 1.3f);
            case "cups":
                return Dyes.Weathered(spot.At.X < 0.094f ? Hex(0x1E1F1D) : look.Cloth is "khaki" or "mc"
                    ? Hex(0x6B5F48) : Hex(0x3C4230), spot, 0, 0.6f);
            case "frame" or "framePair" or "neckband":
                return Dyes.Shaded(Hex(0x1B1B1B), spot);
            case "carrier" or "armour":
                return Dyes.Weathered(Marked(look, Threads(Dyed(look.Cloth), spot), spot), spot, 0, 0.9f);
            case "magazine":
                var metal = look.Patch == "plum" ? Hex(0x3E2821) : Hex(0x2A2A2A);
                return Dyes.Shaded(Mix(metal, Hex(0x6B665C), Smooth(0.25f, 0.7f, Noise.Rough(spot.At * 70, 3)) * 0.35f)
                    * (1 + 0.10f * MathF.Sin(spot.At.X * 560)), spot);
            default:
                // Any piece not named above ends here without an error, so a new piece is painted
                // as a pouch and its look needs a cloth that Dyes knows.
                return Pouch(piece, Threads(Dyed(look.Cloth), spot), spot);
        }
    }

    /// <summary>Ripstop: a faint grid of thicker threads.</summary>
    static Vector3 Threads(Vector3 color, Spot spot)
    {
        var (x, y) = (spot.Flat.X / 0.006f, spot.Flat.Y / 0.006f);
        // Distance to the nearest grid line, from 0 to 0.5 of a square. At Flat.X 0.0125, x is
        // 2.083 and the distance 0.083, below 0.12, so the spot is on a thread.
        var thread = MathF.Min(MathF.Abs(x - MathF.Round(x)), MathF.Abs(y - MathF.Round(y)));
        return color * (thread < 0.12f ? 0.982f : 1.0f);
    }

    static Vector3 Boots(Vector3 leather, Spot spot)
    {
        // seen from the boot itself
        var q = spot.At - new Vector3(Figure.At("RightFoot").X, Figure.At("RightFoot").Y - LXBodyPlan.Ankle, 0);
        var color = leather * (0.80f + 0.12f * Noise.Rough(q * 30, 3));
        var rubber = q.Y < 0.034f;
        if (rubber) color = Hex(0x2A2724);
        // laces zigzag over the tongue, through eyelets beside it; a strip of leather runs up behind
        var up = q.Y * 0.82f - q.Z * 0.55f;
        var side = MathF.Abs(q.X);
        if (q.Z > 0.012f && !rubber && up > 0.004f && side < 0.030f)
        {
            var row = up / 0.0135f;
            // Even rows slant one way and odd rows the other, which makes the zigzag. At q.X
            // 0.0125 the slant is 0.1 of a row: row 2.1 gives 0, the middle of a lace, while row
            // 3.1 gives 0.2, which is tongue.
            var lace = MathF.Abs(row - MathF.Round(row) - q.X * 8 * (MathF.Round(row) % 2 == 0 ? 1 : -1));
            // From the middle outward: laces or darkened tongue to 19.5 mm, a shadowed edge to
            // 21.5 mm, then eyelets between 22 and 27.6 mm at the height of each row.
            if (side < 0.0195f) color = lace < 0.17f ? Hex(0x4A4133) : color * 0.72f;
            else if (side < 0.0215f) color *= 0.5f;
            else if (MathF.Abs(side - 0.0248f) < 0.0028f && MathF.Abs(row - MathF.Round(row)) < 0.2f) color = Hex(0x1A1917);
        }
        if (q.Z < -0.02f && MathF.Abs(side - 0.013f) < 0.0012f && !rubber) color *= 0.55f;
        // the toe cap's and the heel's seams
        if (MathF.Abs(q.Z - 0.118f + q.X * q.X * 9) < 0.0014f && q.Y > 0.034f || MathF.Abs(q.Z + 0.024f) < 0.0014f && q.Y < 0.1f)
            color *= 0.55f;
        // Passes the place measured from the boot, so whatever Weathered takes from At counts from
        // there too.
        return Dyes.Weathered(color, spot with { At = q }, 0.17f, 0.5f);
    }

    static Vector3 Gloves(Vector3 cloth, Vector3 leather, Spot spot)
    {
        var hand = Figure.At("RightHand");
        var knuckle = Figure.At("RightHandMiddle1");
        var along = (knuckle - hand).Normalised;
        // Square to the line of the hand. A cross product may point to either side, so the next
        // line turns it towards positive X, the right hand's outer side.
        var back = Vector3.Cross(along, Vector3.UnitZ.OnPlane(along).Normalised);
        if (back.X < 0) back = -back;
        var x = Vector3.Dot(spot.At - hand, along);
        // The edges are given high to low, so this falls as the normal turns to the back of the
        // hand: 0 from 0.15 up, 1 from -0.25 down.
        var palm = Smooth(0.15f, -0.25f, Vector3.Dot(spot.Normal, back));
        var color = Mix(cloth, leather * 0.82f, palm);
        // a stiff shield over the knuckles, a cuff with its tab
        if (x is > 0.070f and < 0.104f) color = Mix(leather * 0.62f, color, palm);
        // Comes after the shield and palm because the cuff replaces their colour all the way
        // round. x is metres from the wrist towards the knuckles, negative up the arm.
        if (x < 0.004f) color = leather * (x > -0.012f ? 0.66f : 0.75f);
        if (MathF.Abs(x - 0.106f) < 0.0012f || MathF.Abs(x - 0.004f) < 0.0012f) color *= 0.55f;
        // Dirt grows towards the fingertips, to at most 55 percent; the noise moves its border so
        // that it doesn't end in a straight line.
        return Dyes.Weathered(Mix(color, Hex(0x40352A), Smooth(0.12f, 0.2f, x + Noise.Rough(spot.At * 40, 2) * 0.08f) * 0.55f),
            spot, 0, 0.6f);
    }

    static Vector3 Helmet(Look look, Spot spot)
    {
        // Bare shells take a plain paint picked by cloth name, others wear the dyed cloth itself.
        // "olive" falls to the last paint of the switch.
        var bare = look.Sheet == "head" || look.Texture == "ru_head_green";
        // Inside faces have normals pointing back at a place within the head. The margin of 0.02
        // keeps faces seen nearly edge-on, as at the rim, with the outside.
        var inside = Vector3.Dot(spot.Normal, spot.At - new Vector3(0, 1.70f, 0.01f)) < -0.02f;
        if (inside) return Dyes.Shaded(Hex(0x24231F), spot);
        var paint = look.Cloth switch { "mm14" => Hex(0x5C6146), "mc" => Hex(0x7D7055), "khaki" => Hex(0x676349), _ => Hex(0x434A33) };
        // cloth drawn over the shell, tied along its rim
        var color = bare ? paint : Threads(Dyes.Cloth[look.Cloth](spot.At, spot.Block), spot)
            * (1 - 0.4f * Smooth(0.0022f, 0.0012f, MathF.Abs(Headgear.AboveRim(spot.At) - 0.016f + Noise.Hills(spot.At * 30) * 0.002f)));
        if (look.Sheet == "head" && Headgear.StandsOut(spot.At)) color = Hex(0x2C2D28);
        if (bare)
        {
            // chipped at the rim, scratched where it is put down
            var chips = Noise.Rough(spot.At * 60, 3);
            // Edge lowers the noise needed for a chip. With noise 0.2, an Edge of 1 gives 0.55 and
            // a full chip, an Edge of 0 gives none.
            color = Mix(color, Hex(0x7C7766), Smooth(0.36f, 0.46f, chips + spot.Edge * 0.35f) * 0.6f);
            color *= 1 + Noise.Hills(spot.At * 420) * 0.07f;
        }
        return Dyes.Weathered(color, spot, 0, 1.5f);
    }

    static Vector3 Pouch(string piece, Vector3 cloth, Spot spot)
    {
        // Heights here are in the frame each piece was made in: radio, magazine pouch and medical
        // pouch count from near zero, the belt lies at its height on the body, about 1.0.
        var p = spot.At;
        var plastic = piece switch
        {
            "radio" => p.Y > 0.061f,
            "belt" => MathF.Abs(p.X) < 0.032f && p.Z > 0.1f && MathF.Abs(p.Y - 1.0f) < 0.023f,
            _ => false,
        };
        if (plastic) return Dyes.Weathered(Hex(0x262723), spot, 0, 0.4f);
        // binding tape along the edges, straps a shade darker
        var strap = piece == "magpouch" && MathF.Abs(p.Y - 0.026f) < 0.009f || piece is "chinstrap" or "bowlstrap" or "belt"
            || piece == "medical" && MathF.Abs(p.Y - 0.02f) < 0.004f;
        // pouches are painted where they hang in the pattern, not where they are made
        return Dyes.Weathered(cloth * (strap ? 0.80f : 0.97f), spot, 0, 0.8f);
    }

    /// <summary>Side 1 has its marks woven in: on the left sleeve, and on the chest.</summary>
    static Vector3 Marked(Look look, Vector3 color, Spot spot)
    {
        if (look.Patch.Length == 0) return color;
        Vector2 at;
        float size;
        if (look.Sheet == "armour")
        {
            // The emblem's middle is at X 0.045 and height 1.385. Size 0 means no mark, which
            // keeps it off the back and sides of the armour.
            at = new(-(spot.At.X - 0.045f), spot.At.Y - 1.385f);
            size = spot.Normal.Z > 0.3f ? 0.030f : 0;
        }
        else
        {
            var (along, angle) = Cloth.OnSleeve(spot.At);
            // Angle times 0.064 gives metres around the sleeve. An angle of 2.0 is 0.032 from the
            // middle, or 0.94 after dividing by 0.034, which lies beside the shield's half width
            // of 0.82.
            at = new((angle - 1.5f) * 0.064f, 0.125f - along);
            size = spot.At.X < 0 ? 0.034f : 0;
        }
        // The test for 0 also guards the division.
        return size == 0 ? color : Emblem(look.Patch, at / size, color);
    }

    /// <summary>Side 0 wears oblong ones: within -1..1 across and up.</summary>
    static Vector3 Badge(string which, Vector2 p)
    {
        if (MathF.Max(MathF.Abs(p.X) - 0.94f, MathF.Abs(p.Y) - 0.90f) > 0) return Hex(0x2E2F28);
        // Across is stretched by 1.45 where circles are drawn, because a unit is 35 mm across but
        // 24 mm up; without it they would be ovals. Names not listed get the ring with a dot.
        return which switch
        {
            "flag" => p.Y > 0 ? Hex(0x35598A) : Hex(0xC2A23C),
            // an anchor
            "anchor" => MathF.Abs(p.X) < 0.06f && MathF.Abs(p.Y) < 0.62f
                || MathF.Abs(new Vector2(p.X * 1.45f, p.Y + 0.08f).Length() - 0.55f) < 0.09f && p.Y < -0.1f
                || MathF.Abs(p.Y - 0.34f) < 0.07f && MathF.Abs(p.X) < 0.24f ? Hex(0xB79B46) : Hex(0x2F4A63),
            _ => MathF.Abs(new Vector2(p.X * 1.45f, p.Y).Length() - 0.58f) < 0.10f || new Vector2(p.X * 1.45f, p.Y).Length() < 0.2f
                ? Hex(0xB9B49E) : Hex(0x46502F),
        };
    }

    /// <summary>Woven badges: within -1..1 across and up.</summary>
    static Vector3 Emblem(string which, Vector2 p, Vector3 around)
    {
        // a shield with a border
        var shield = MathF.Max(MathF.Abs(p.X)
            - 0.82f * (p.Y < -0.1f ? MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow((-0.1f - p.Y) / 0.95f, 2))) : 1), p.Y - 0.92f);
        // Negative inside the shield, positive outside. Its sides are straight down to -0.1 and
        // then close along an ellipse to a point at -1.05. At (0, 0.9) the value is -0.02, which
        // is border; at (0, 0) it is -0.82, which is picture.
        if (shield > 0) return around;
        if (shield > -0.09f) return Hex(0x8A7A3E);
        // Adding 9 below 0.12 pushes the lower half of the circle out of reach, so the canopy is
        // flat underneath; two cords run from it to meet at the band. The power 0.6 draws the
        // sides of the star in between four points, about 0.66 long.
        return which switch
        {
            // a parachute over a band
            "_vdv" => MathF.Abs(p.Y + 0.38f) < 0.09f
                ? Hex(0x5B7F4A) : new Vector2(p.X, MathF.Max(0, p.Y - 0.12f) * 1.3f + (p.Y < 0.12f ? 9 : 0)).Length() < 0.5f
                || MathF.Abs(MathF.Abs(p.X) - (p.Y + 0.4f) * 0.85f) < 0.045f && p.Y is > -0.35f and < 0.14f ? Hex(0xC9C6B8) : Hex(0x3A5A78),
            // a star on a dark field
            "_army" => MathF.Pow(MathF.Abs(p.X), 0.6f) + MathF.Pow(MathF.Abs(p.Y - 0.05f), 0.6f) < 0.78f ? Hex(0xB59A4A) : Hex(0x5A2A26),
            _ => around,
        };
    }

    // ---- tape ----

    /// <summary>Tape is wound by hand: its edges wander.</summary>
    static float Band(float off, float half, Vector3 at) =>
        Smooth(half + 0.0012f, half - 0.0012f, MathF.Abs(off + Noise.Hills(at * 24) * 0.004f));

    /// <summary>
    /// The four numbers a mask paints are separate tapes, each from 0 to 1: the two sides of the
    /// body for sleeves and thighs, strips and ring for the head. Pieces that take no tape must
    /// give zeros.
    /// </summary>
    static readonly (string Mask, string Sheet, Func<string, Spot, Vector4> Paint)[] masks =
    [
        ("tape_ua_shirt", "shirt", Sleeves), ("tape_ru_shirt", "jacket", Sleeves),
        ("tape_ua_pants", "trousers", Thighs), ("tape_ru_pants", "trousers", Thighs),
        ("tape_ua_vest", "vest", (piece, spot) => new(piece == "carrier" ? Straps(spot.At) : 0, 0, 0, 0)),
        ("tape_ua_head", "head", (piece, spot) => piece is "helmet" or "cover" ? Crown(piece, spot) : default),
        ("tape_ru_head", "bowl", (piece, spot) => piece == "bowl" ? Crown(piece, spot) : default),
    ];

    /// <summary>Around the straps where they come over the shoulders, and nowhere beside them.</summary>
    static float Straps(Vector3 at)
    {
        const float Round = 0.12f;
        const float Ahead = 0.045f;
        // Metres along the strap, 0 at the top of the shoulder and positive in front, from the
        // angle around an axis at height 1.36. The tape's middle, 0.045 ahead, is at 0.375
        // radians, about 21 degrees.
        var along = MathF.Atan2(at.Z, at.Y - 1.36f) * Round;
        return at.Y < 1.40f || Vest.Carrier.OffStrap(at) > Vest.Carrier.Strap.Half ? 0 : Band(along - Ahead, 0.024f, at);
    }

    static Vector4 Sleeves(string piece, Spot spot)
    {
        // The trunk is on the same sheet and would get a band as well, so anything within 0.2 of
        // the body's middle is left out.
        var band = Band(Cloth.OnSleeve(spot.At).Along - 0.168f, 0.036f, spot.At) * (MathF.Abs(spot.At.X) > 0.2f ? 1 : 0);
        return new(spot.At.X < 0 ? band : 0, spot.At.X > 0 ? band : 0, 0, 0);
    }

    static Vector4 Thighs(string piece, Spot spot)
    {
        var band = piece == "trousers" ? Band(Cloth.OnThigh(spot.At) - 0.39f, 0.042f, spot.At) : 0;
        return new(spot.At.X < 0 ? band : 0, spot.At.X > 0 ? band : 0, 0, 0);
    }

    /// <summary>A strip along the middle, two beside it, a ring around.</summary>
    static Vector4 Crown(string piece, Spot spot)
    {
        // The same test for the inside as in Helmet, without its margin. Fittings are left free of
        // tape on the "helmet" piece; cover and bowl aren't tested for them.
        if (Vector3.Dot(spot.Normal, spot.At - new Vector3(0, 1.70f, 0.01f)) < 0 || piece == "helmet" && Headgear.StandsOut(spot.At))
            return default;
        // The middle strip reaches 19 mm to either side and the outer ones run from 27 to 57 mm,
        // so about 8 mm stay free between them. The ring sits 16 mm lower on the bowl.
        return new(Band(spot.At.X, 0.019f, spot.At), Band(MathF.Abs(spot.At.X) - 0.042f, 0.015f, spot.At), 0,
            Band(spot.At.Y - (piece == "bowl" ? 1.752f : 1.768f), 0.020f, spot.At));
    }
}

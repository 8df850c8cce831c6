/*
 * Builds the particle effects and bullet-hole cards of gunfire, and offers them as recipes: a
 * path, and a function that makes what belongs there. Control starts in All, which hands the
 * makers their differences as values: a table row, a length, a flag, a number. The effect makers
 * add emitters to an Effect, adjust those that the calls return, and save last, once the settings
 * are in place. Hole paints a picture point by point instead, leaving glass to Cracks, and saves a
 * flat model through Work. They share only the table and two colours, which don't change.
 */
namespace Lorvex.Art;

/// <summary>What a shot shows where it leaves and where it arrives.</summary>
static class Shots
{
    /// <summary>What a bullet throws up from a surface: dust and how much of it, the way it sprays, bits of what was hit, sparks.</summary>
    sealed record Struck(string Surface, uint Dust, float Dusty, string? Jet, uint Color, string? Bits = null, int Count = 0,
        float Large = 0.03f, int Sparks = 0);

    /// <summary>
    /// Surface becomes part of the path, so it has to differ from row to row. A row without a jet
    /// gives 0 for Color, and its bits then take the dust's colour.
    /// </summary>
    static readonly Struck[] squibs =
    [
        new("Dirt", 0x6B5A46, 1, "earth", 0x3A2E23, "chips", 14, 0.025f),
        new("Mud", 0x4A3D30, 0.45f, "earth", 0x2A211A, "drops", 12, 0.05f),
        new("Wood", 0x9A8464, 0.45f, "earth", 0x8A6E4A, "splinters", 18, 0.06f),
        new("Rock", 0x8E8880, 0.9f, "earth", 0x77726A, "chips", 16, 0.025f, 5),
        new("Concrete", 0xA8A39A, 1.3f, "earth", 0x8F8B83, "chips", 16, 0.028f, 3),
        new("Metal", 0x55524E, 0.3f, null, 0, "chips", 3, 0.012f, 26),
        new("Glass", 0xC8CED0, 0.3f, "drops", 0xDDE6E8, "shards", 26, 0.045f),
        new("Hedge", 0x6E6A4C, 0.3f, null, 0, "leaves", 16, 0.06f),
        new("Water", 0xC4CCCE, 0.5f, "drops", 0xB9C4C8, "drops", 16, 0.05f),
        new("Sand", 0xA8946C, 1.1f, "earth", 0x94805A, "chips", 8, 0.012f),
        new("Fabric", 0x8A7E66, 0.8f, "earth", 0x7A6C52, "leaves", 6, 0.025f),
    ];

    [Recipes]
    static IEnumerable<Recipe> All()
    {
        // The lambda carries its row with it, and Fingerprint writes a recipe's captured values
        // into the hash; an edited row is therefore noticed though Squib's code stays the same.
        foreach (var struck in squibs)
            yield return new($"LXVfx/Shots/Squibs/VFX_Squib_{struck.Surface}_01", work => Squib(new Effect(work), struck));
        yield return new("LXVfx/Shots/Squibs/VFX_Squib_Blood_01", work => Blood(new Effect(work)));
        // The last number is one more than the jets that Muzzle sends sideways: 5 gives four, 2
        // gives one, 1 gives none.
        foreach (var (kind, longer, jets) in new[] { ("Rifle", 1f, 5), ("Shotgun", 0.9f, 2), ("Handgun", 0.7f, 1) })
            foreach (var quiet in new[] { false, true })
                yield return new($"LXVfx/Shots/Muzzle Flash/Once/VFX_Muzzle_Flash_{kind}{(quiet ? "_Silenced" : "")}",
                    work => Muzzle(new Effect(work), longer, jets, quiet));
        yield return new("LXVfx/Shots/Muzzle Flash/Looped/VFX_Muzzle_Flash_Rifle_Looped", Looped);
        // The number is more than a seed: Hole picks the material by it, and 2 means glass.
        foreach (var (name, seed) in new[] { ("Fake_Bullet_Wood", 0), ("Fake_Bullet_Concrete", 1), ("Glass", 2),
            ("Fake_Bullet_Fabric", 3) })
            yield return new($"LXVfx/Shots/Decals/Prefabs/VFX_Decal_{name}_01", work => Hole(work, seed));
    }

    /// <summary>Powder burns orange where air gets to it, and white in the middle.</summary>
    static readonly Color Burning = new(0.92f, 0.76f, 0.55f), White = new(1, 0.94f, 0.82f);

    static void Squib(Effect effect, Struck struck)
    {
        var dust = Color.Hex(struck.Dust);
        var color = Color.Hex(struck.Color);
        // a spray that is up before one sees it, and a slow cloud that tells where it was: as high as a man's chest, and seen from 60 m
        effect.Puffs("Fast Puff", 5, dust.Thin(0.6f * MathF.Min(struck.Dusty, 1)), (dust * 0.8f)
            .Thin(0.5f * MathF.Min(struck.Dusty, 1)), (0.3f, 0.8f), (2, 9), (0.1f, 0.2f), 3.2f, 14);
        if (struck.Jet is { } jet)
        {
            effect.Jets("Spray", jet, 5, color.Thin(0.95f), Color.Mix(color, dust, 0.7f).Thin(0.9f), (0.25f, 0.5f), (1.6f, 4.4f),
                (0.3f, 0.58f), 1.7f, 18).ShapeAt = new(0, 0, 0.45f);
            effect.Jets("Spray Wide", jet, 4, (color * 0.9f).Thin(0.8f), Color.Mix(color, dust, 0.5f)
                .Thin(0.7f), (0.2f, 0.4f), (0.8f, 2.4f), (0.22f, 0.42f), 1.3f, 48).ShapeAt = new(0, 0, 0.2f);
        }
        var cloud = effect.Puffs("Slow Puff Center", (6, 8), (dust * 1.45f).Thin(0.75f * MathF.Min(struck.Dusty, 1)), (dust * 1.15f)
            .Thin(0.55f * MathF.Min(struck.Dusty, 1)), (1.3f, 2.8f), (0.6f, 4.6f), (0.3f, 0.6f), 2.4f, 16);
        cloud.Drift = new(0.12f, 0.1f, 0.04f);
        cloud.DriftVaries = new(0.08f);
        // Only here does a Dusty above 1 count, as the other puffs cap it. Concrete with 1.3 gets
        // 0.35 * 1.3 = 0.455 here, but no more than 0.6 in the fast puff.
        effect.Puffs("Slow Puff Cone", (3, 4), dust.Thin(0.35f * struck.Dusty), dust.Thin(0.25f * struck.Dusty), (0.8f, 1.7f),
            (1.2f, 4.5f), (0.15f, 0.3f), 3, 22);
        // Color 0 stands for none given, so pure black can't be asked for. Sizes run from 40% of
        // Large up to it: splinters of 0.06 start at 0.024.
        if (struck.Bits is { } bits)
            effect.Bits("Bits", bits, struck.Count, struck.Color == 0 ? dust : color * 1.15f, dust, (1.5f, 6.5f),
                (struck.Large * 0.4f, struck.Large), 38);
        if (struck.Sparks > 0) effect.Sparks("Sparks", struck.Sparks, (3, 16), 55);
        effect.Save();
    }

    /// <summary>A mist that hangs for a moment, strings of drops that fall.</summary>
    static void Blood(Effect effect)
    {
        var dark = new Color(0.2f, 0.012f, 0.01f);
        var mist = new Color(0.36f, 0.05f, 0.04f);
        effect.Puffs("Mist", 5, mist.Thin(0.55f), dark.Thin(0.45f), (0.3f, 0.9f), (0.6f, 3), (0.1f, 0.22f), 2.6f, 22);
        effect.Jets("Spray", "drops", 4, dark.Thin(0.95f), mist.Thin(0.85f), (0.2f, 0.4f), (1.5f, 3.5f), (0.16f, 0.34f), 1.6f,
            26).ShapeAt = new(0, 0, 0.2f);
        effect.Bits("Drops", "drops", 14, dark, mist, (1, 5), (0.03f, 0.08f), 35);
        effect.Save();
    }

    /// <summary>About 0.2 m long at the muzzle; three hundredths of a second of burning powder, and the breath behind it.</summary>
    static void Muzzle(Effect effect, float longer, int sideJets, bool quiet)
    {
        var smoke = effect.Puffs("Breath", quiet ? 4 : 6, new Color(0.66f, 0.66f, 0.67f, 0.2f), new Color(0.5f, 0.5f, 0.52f, 0.13f),
            (0.35f, 1), (0.4f, 2.6f), (0.05f, 0.11f), 3.6f, 12);
        smoke.Drift = new(0.1f, 0.25f, 0.03f);
        // Neither longer nor sideJets is read on this way, so the silenced guns differ in their
        // paths alone. It returns early and needs its own Save.
        if (quiet)
        {
            // only a glimmer gets out
            Flame("Glimmer", 1, 0.05f, 0.03f, Burning.Thin(0.4f));
            effect.Save();
            return;
        }
        Flame("Flame", 2, 0.2f * longer, 0.12f, Burning.Thin(0.9f));
        Flame("Flame Core", 1, 0.14f * longer, 0.05f, White);
        var star = effect.Add("Star", "star", 1);
        star.Life = (0.03f, 0.045f);
        star.Speed = 0.01f;
        star.Size = (0.07f, 0.12f);
        star.ShapeAt = new(0, 0, 0.03f);
        star.Color = White.Thin(0.8f);
        // through the slots of the brake, to the sides
        for (var i = 0; i < sideJets - 1; i++)
        {
            var side = effect.Jets("Side", "tongue", 1, Burning.Thin(0.8f), Burning.Thin(0.6f), (0.025f, 0.04f),
                0.01f, (0.03f, 0.05f), 2, 4);
            // Even jets go right and odd ones left; i / 2 is whole-number division and lifts them
            // in pairs. So 0 and 1 leave level, 2 and 3 rise by 0.8, and the line below moves
            // their outlets up by 0.045 likewise.
            side.ShapeTurn = Rotations.Look(new Vector3(i % 2 == 0 ? 1 : -1, i / 2 * 0.8f, 0.6f)).ToEuler();
            side.ShapeAt = new Vector3(i % 2 == 0 ? 0.05f : -0.05f, i / 2 * 0.045f, 0.035f);
        }
        var sparks = effect.Sparks("Sparks", (0, 4), (3, 11), 12);
        sparks.Size = (0.0012f, 0.0025f);
        sparks.LengthBySpeed = 0.004f;
        sparks.Life = (0.04f, 0.14f);
        effect.Save();

        void Flame(string name, int count, float length, float wide, Color color)
        {
            // The stretch is length / wide, so that width times stretch gives the length asked
            // for: 0.2 by 0.12 stretches about 1.67 times. A wide of 0 would divide by zero.
            var flame = effect.Jets(name, "tongue", count, color, color * 0.85f, (0.03f, 0.05f), 0.01f,
                (wide * 0.8f, wide * 1.2f), length / wide, 5);
            flame.ShapeAt = new(0, 0, length * 0.97f);
            flame.ShapeSize = new(0.004f);
            flame.SizeOverLife = new((0, 1), (1, 0.85f));
            flame.ColorOverLife = new((0, Color.White), (0.6f, Color.White), (1, new Color(1, 0.85f, 0.7f, 0.3f)));
        }
    }

    /// <summary>A gun that fires on, and smokes.</summary>
    static void Looped(Work work)
    {
        var effect = new Effect(work);
        var flash = effect.Add("Flash", "star", 1);
        flash.Loops = true;
        flash.Duration = 0.1f;
        // Shorter than the loop of 0.1, so that it is dark between flashes; with the two equal the
        // star would seem to burn steadily.
        flash.Life = 0.035f;
        flash.Speed = 0.01f;
        flash.Size = (0.1f, 0.17f);
        flash.Color = White.Thin(0.9f);
        flash.ShapeAt = new(0, 0, 0.05f);
        var smoke = effect.Puffs("Smoke Front", 0, new Color(0.7f, 0.7f, 0.71f, 0.25f), new Color(0.55f, 0.55f, 0.57f, 0.2f), (0.8f, 1.8f),
            (0.5f, 2), (0.08f, 0.16f), 3.5f, 15);
        smoke.Loops = true;
        smoke.Rate = 14;
        // The smoke comes by Rate alone; a burst left here would add puffs to the stream.
        smoke.Bursts = [];
        smoke.Most = 60;
        effect.Save();
    }

    /// <summary>A hole in wood, concrete, glass or cloth, as a small card that lies on the surface; it is seen from -z.</summary>
    static void Hole(Work work, int kind)
    {
        var glass = kind == 2;
        // Glass needs the finer picture: a pixel is 2 / 256, about 0.008 across, while a crack
        // fades out 0.014 from its middle. At 128 pixels it would break up.
        var picture = Painting.Paint(glass ? 256 : 128, (u, v) =>
        {
            var (x, y) = (u * 2 - 1, v * 2 - 1);
            if (glass) return Cracks(x, y);
            var away = new Vector2(x, y).Length();
            var angle = MathF.Atan2(y, x);
            var torn = Noise.Rough(x * 4, y * 4, 3, 0, kind) * 0.2f;
            // The sine's size peaks six times in a turn, and the power narrows the peaks to rays.
            // Along them the chipping reaches up to 0.15 further out; kind turns the pattern.
            var ray = MathF.Pow(MathF.Abs(MathF.Sin(angle * 3 + kind)), 3);
            var hole = Paints.Smooth(0.2f, 0.14f, away + torn * 0.4f);
            // The second factor brings the chipping to nothing at 1, before the card's edge could
            // cut it off square.
            var chipped = Paints.Smooth(0.75f, 0.4f, away + torn - ray * 0.15f) * Paints.Smooth(1, 0.85f, away);
            var bare = kind switch { 0 => Paints.Hex(0xB8976A), 1 => Paints.Hex(0xB5B1A8), _ => Paints.Hex(0x4E463A) };
            return new Vector4(Paints.Mix(bare * (0.8f + torn), Paints.Hex(0x0C0B0A), hole), MathF.Max(hole, chipped * 0.9f));
        });
        var shape = new Shape().Use("hole");
        // The sizes belong with the radii in the pictures: 0.2 of half of 0.07 and 0.04 of half of
        // 0.34 both make a hole of about 7 mm radius. Change one and the other has to follow.
        foreach (var (x, y) in new[] { (0, 0), (0, 1), (1, 1), (1, 0) })
            shape.Corner(new Vector3(x - 0.5f, y - 0.5f, 0) * (glass ? 0.34f : 0.07f), new(x, y), -Vector3.UnitZ);
        shape.Quad(0, 1, 2, 3);
        var material = new Material("Standard") { Name = "hole", Blend = Blend.Fade, Texture = picture.ToTexture("hole"),
            TwoSided = glass };
        material.Texture!.Repeats = false;
        material.Set("_Glossiness", 0.1f);
        work.Save(new Model { Parts = [new() { Name = Path.GetFileName(work.Path), Mesh = shape.ToMesh(), Materials = [material] }] });
    }

    /// <summary>A pane cracks outward from the hole, and round about it from crack to crack.</summary>
    static Vector4 Cracks(float x, float y)
    {
        const int cracks = 13;
        var away = new Vector2(x, y).Length();
        var turn = MathF.Atan2(y, x) / MathF.Tau + 0.5f;
        // each runs a little askew, and ends where it likes
        turn += (Noise.Rough(x * 3, y * 3, 2, 0, 5) - 0.5f) * 0.03f;
        // Straight left, turn is 1 before the noise, which gives 13; the remainder brings it back
        // to sector 0.
        var which = (int)(turn * cracks) % cracks;
        // Seeded by sector, so that all points of a sector draw the same numbers and agree on one
        // crack. The order of the draws matters too: one put in between changes those after it.
        var chance = new Random(which * 31 + 7);
        // From 0.25 to 0.75, which keeps the crack off the sector's borders, where the numbers
        // change.
        var middle = 0.25f + 0.5f * chance.NextSingle();
        var length = 0.35f + 0.6f * chance.NextSingle();
        // Turns the share of a sector into a length along the arc, so cracks stay equally thin
        // instead of widening outward. A tenth of a sector off, at 0.5 from the middle, is 0.1 *
        // 0.5 * 0.483 = 0.024, beyond the crack's 0.014.
        var beside = MathF.Abs(turn * cracks % 1 - middle) * away * MathF.Tau / cracks;
        var crack = Paints.Smooth(0.014f, 0.004f, beside) * Paints.Smooth(length, length * 0.7f, away);
        // An arc between 0.16 and 0.38 from the middle, at a radius of the sector's own; one draw
        // in three leaves it out.
        var ring = Paints.Smooth(0.012f, 0.003f, MathF.Abs(away - 0.16f - 0.22f * chance.NextSingle())) * (chance.Next(3) == 0 ? 0 : 0.8f);
        // splintered white around the hole itself
        var dust = Paints.Smooth(0.13f, 0.05f, away);
        var hole = Paints.Smooth(0.04f, 0.03f, away);
        // The strongest layer wins rather than the sum, so crossings don't grow denser and opacity
        // stays within 1.
        return new Vector4(Paints.Mix(Paints.Hex(0xDDE4E6), Paints.Hex(0x0C0B0A), hole),
            MathF.Max(hole, MathF.Max(dust * 0.85f, MathF.Max(crack, ring) * 0.75f)));
    }
}

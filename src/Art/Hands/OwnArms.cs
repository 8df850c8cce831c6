/*
 * Bakes the arms' mesh, the bumps of glove and sleeve, and the colours of each cloth, each kind of
 * glove and bare skin. Glove, sleeve and skin are each a right-hand shape with a sheet that maps
 * it; recipes read them from the same fields, so Build's mesh and the textures agree on where a
 * spot lies. The rolled sleeve has no sheet of its own and is laid on the long one's. Build
 * mirrors the shapes for the left side and then ties their corners to bones.
 */
using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>The player's own arms: one model for both sides, which differ in what they wear.</summary>
static class OwnArms
{
    const string Folder = "Lorvex/Vask/";
    const int SheetSize = 2048;
    const int GloveTriangles = 5200;
    const int SleeveTriangles = 4200;

    // How deep the painted surface is, as shares of the texture's width.
    const float GloveDepth = 0.0016f;
    const float SleeveDepth = 0.0014f;

    static readonly Shared<(Shape Shape, Sheet Sheet)> glove =
        new(() => Make("glove", OwnHand.Form, OwnHand.Within, 0.0017f, GloveTriangles, Patterns.Hand));

    /// <summary>
    /// The arm is unrolled as two bottles that meet at the elbow. The dot product is positive
    /// beyond the plane through the elbow, square to the line from shoulder to wrist; that picks 1,
    /// the forearm, and anything else the upper arm.
    /// </summary>
    static readonly Unroll alongArm = Unrolls.Split(
        p => Vector3.Dot(p - Figure.At("RightForeArm"), Figure.At("RightHand") - Figure.At("RightArm")) > 0 ? 1 : 0,
        Unrolls.Bottle(Figure.At("RightArm"), Figure.At("RightForeArm"), new(-1, 0, -0.4f), 0.060f),
        Unrolls.Bottle(Figure.At("RightForeArm"), Figure.At("RightHand"), new(-1, 0, -0.4f), 0.052f));

    static readonly Shared<(Shape Shape, Sheet Sheet)> sleeve =
        new(() => Make("sleeve", OwnSleeve.Form, OwnSleeve.Within, 0.0032f, SleeveTriangles, alongArm));

    /// <summary>Turned up, it is still the same cloth: it looks up its colours where the long one has them.</summary>
    static readonly Shared<Shape> rolled = new(() =>
    {
        var shape = Surface.Of(OwnSleeve.Rolled, OwnSleeve.Within, 0.0034f).Weld().Simplify(SleeveTriangles * 2 / 3).Smooth(180);
        // The name and the unrolling must be those with which Make added the long sleeve, or the
        // colours would be looked up in the wrong place.
        sleeve.Value.Sheet.Lay("sleeve", shape, alongArm);
        return shape;
    });

    /// <summary>
    /// Adding to a distance draws the surface in: from 64 to 44 mm before the wrist the forearm
    /// gets up to 8 mm thinner, so that it runs inside the cuff and not through it.
    /// </summary>
    static readonly Shared<(Shape Shape, Sheet Sheet)> skin = new(() =>
    {
        // it ends in the glove, whose cuff lies close
        static float Form(Vector3 p) => Flesh.Forearm(p) + 0.008f * Smooth(-0.064f, -0.044f, Flesh.AlongHand(p));
        var shape = Surface.Of(Form, OwnSleeve.Within, 0.003f).Weld().Simplify(900).Smooth(180);
        var sheet = new Sheet(512);
        sheet.Add(new("skin", shape, Unrolls.Bottle(Figure.At("RightForeArm"), Figure.At("RightHand"), new(-1, 0, -0.4f), 0.045f), Form));
        return (shape, sheet.Pack());
    });

    static (Shape, Sheet) Make(string name, Func<Vector3, float> form, Bounds within, float grain, int triangles, Unroll unroll)
    {
        // Welding comes first, so that the simplifier sees one connected surface and not loose
        // triangles. The sheet gets the form too, since the simplified shape only comes near it.
        var shape = Surface.Of(form, within, grain).Weld().Simplify(triangles).Smooth(180);
        var sheet = new Sheet(SheetSize);
        sheet.Add(new(name, shape, unroll, form));
        return (shape, sheet.Pack());
    }

    [Recipes]
    static IEnumerable<Recipe> Recipes()
    {
        yield return new(Folder + "arms", work => work.Save(Build()), 6);
        yield return new(Folder + "glove_normal",
            work => work.SaveBumps(glove.Value.Sheet.Mark((_, spot) => new(OwnHand.Height(spot))), GloveDepth), 4);
        // SleeveDepth is used twice and must be the same in both: 0.0014 * 2048 = 2.87 pixels is
        // the full range of heights, and dividing Raised by it turns it into a share of that
        // range.
        yield return new(Folder + "sleeve_normal", work => work.SaveBumps(sleeve.Value.Sheet.Mark((_, spot) =>
            new(OwnSleeve.Height(spot) + spot.Raised / (SleeveDepth * SheetSize))), SleeveDepth), 4);
        yield return new(Folder + "skin", work => work.Save(skin.Value.Sheet.Paint((_, spot) => Bare(spot))), 1);
        string[] cloths = ["mm14", "mc", "khaki", "emr", "moss"];
        // These names must match those that the loop below gives to the cloth textures.
        foreach (var winter in SnowSuits.From(cloths.Select(static cloth => $"{Folder}sleeve_{cloth}"))) yield return winter;
        // by side
        foreach (var cloth in cloths)
            yield return new(Folder + "sleeve_" + cloth,
                work => work.Save(sleeve.Value.Sheet.Paint((_, spot) => OwnSleeve.Color(spot, Dyes.Cloth[cloth](spot.At, spot.Block)))), 4);
        // Bare hands use the glove's mesh and bumps; only the colour differs. Spots farther along
        // than Ends are skin: 1 m lies beyond the fingertips, so the whole glove is painted, while
        // -1 lies behind the cuff, so all of it is skin.
        foreach (var worn in gloves)
            yield return new(Folder + "hand_" + worn.Module, work => work.Save(glove.Value.Sheet.Paint((_, spot) =>
                Flesh.AlongHand(spot.At) > worn.Ends ? Skin.Hand(spot)
                    : OwnHand.Color(spot, Hex(worn.Back), Hex(worn.Leather), Hex(worn.Guard)))), 4);
    }

    /// <summary>What he can have on his hands, by the names that it has on soldiers.</summary>
    /// <param name="Ends">Metres from the wrist: from there on one sees his skin.</param>
    sealed record Gloves(string Module, uint Back = 0, uint Leather = 0, uint Guard = 0, float Ends = 1);

    static readonly Gloves[] gloves =
    [
        new("GlovesA", 0x6E6A55, 0x51452F, 0x57513F),
        new("Gloves1A", 0x6E6A55, 0x51452F, 0x1C1B18),
        new("Gloves1B", 0x6E6A55, 0x51452F, 0x57513F, Soldier.Knuckles),
        new("Hands", Ends: -1),
        new("RU_Gloves3A", 0x474C3C, 0x2F2C27, 0x3A3E31),
        new("RU_Gloves3B", 0x474C3C, 0x2F2C27, 0x141412),
        new("RU_Gloves2A", 0x2C2A27, 0x23211E, 0x2C2A27),
        new("RU_Hands", Ends: -1),
    ];

    static Model Build()
    {
        var model = Skeleton.ToModel("arms");
        // Bones are counted from 1, because 0 is the node that the parts hang from.
        var bones = Enumerable.Range(1, Skeleton.Bones.Length).ToArray();
        foreach (var (name, shape) in new[] { ("glove", glove.Value.Shape), ("sleeve", sleeve.Value.Shape), ("rolled", rolled.Value),
            ("skin", skin.Value.Shape) })
        {
            // Copies are changed here, as the shapes are shared. Weights are set after mirroring,
            // so that the left half follows bones by its own positions. The flag is true for the
            // skin as well: all but the glove ignore the hand's bones.
            var both = shape.Copy().Add(shape.Copy().Mirror());
            both.Change(corner => corner with { Weight = Figure.Follow(corner.Position, bone => Follows(bone, name != "glove")) });
            model.Parts.Add(new Model.Part { Name = name, Parent = 0, Bones = bones, Mesh = both.Of("")
                .ToMesh(name, Figure.BindPoses), Materials = [new Material("Standard") { Name = name }] });
        }
        return model;
    }

    /// <summary>A forearm: veins, hair on top, and mud.</summary>
    static Vector3 Bare(Spot spot)
    {
        var color = Skin.Hand(spot);
        // The noise crosses zero along thin winding lines, and the vein is strongest there: full
        // below 0.01, gone above 0.05. The smaller factor on Y stretches veins that way.
        var vein = Smooth(0.05f, 0.01f, MathF.Abs(Noise.Rough(spot.At * new Vector3(30, 14, 30) + new Vector3(3), 2)));
        color = Mix(color, Hex(0x7C8078), vein * 0.16f);
        // X is scaled far more than Y, which draws the noise out into narrow strands, and the
        // share of Y within X slants them.
        var hair = Smooth(0.42f, 0.6f, Noise.Hills(new Vector3(spot.Flat.X * 900 + spot.Flat.Y * 160, spot.Flat.Y * 210, 2)));
        // Hair depends on which way the skin faces: none where Normal.Y is below -0.4, all of it
        // from 0.5 up.
        return Mix(color, Hex(0x4A382B), hair * 0.34f * Smooth(-0.4f, 0.5f, spot.Normal.Y));
    }

    /// <summary>Cloth isn't drawn along by fingers, nor arms by the trunk.</summary>
    static bool Follows(string bone, bool cloth) =>
        bone.EndsWith("Arm") || bone.EndsWith("ForeArm") || (!cloth && bone.Contains("Hand"));
}

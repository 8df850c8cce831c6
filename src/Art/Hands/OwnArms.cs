using static Lorvex.Art.Paints;

namespace Lorvex.Art;

/// <summary>The player's own arms: one model for both sides, which differ in what they wear.</summary>
static class OwnArms
{
    const string Folder = "Lorvex/Vask/";
    const int SheetSize = 2048, GloveTriangles = 5200, SleeveTriangles = 4200;

    /// <summary>How deep the painted surface is, as shares of the texture's width.</summary>
    const float GloveDepth = 0.0016f, SleeveDepth = 0.0014f;

    static readonly Shared<(Shape Shape, Sheet Sheet)> glove = new(() => Make("glove", OwnHand.Form, OwnHand.Within, 0.0017f,
        GloveTriangles, Patterns.Hand));

    static readonly Shared<(Shape Shape, Sheet Sheet)> sleeve = new(() => Make("sleeve", OwnSleeve.Form, OwnSleeve.Within, 0.0032f,
        SleeveTriangles, Unrolls.Split(
        p => Vector3.Dot(p - Figure.At("RightForeArm"), Figure.At("RightHand") - Figure.At("RightArm")) > 0 ? 1 : 0,
        Unrolls.Bottle(Figure.At("RightArm"), Figure.At("RightForeArm"), new(-1, 0, -0.4f), 0.060f),
        Unrolls.Bottle(Figure.At("RightForeArm"), Figure.At("RightHand"), new(-1, 0, -0.4f), 0.052f))));

    static (Shape, Sheet) Make(string name, Func<Vector3, float> form, Bounds within, float grain, int triangles, Unroll unroll)
    {
        var shape = Surface.Of(form, within, grain).Weld().Simplify(triangles).Smooth(180);
        var sheet = new Sheet(SheetSize);
        sheet.Add(new(name, shape, unroll, form));
        return (shape, sheet.Pack());
    }

    [Recipes]
    static IEnumerable<Recipe> Recipes()
    {
        yield return new(Folder + "arms", work => work.Save(Build()), 6);
        yield return new(Folder + "glove_normal", work => work.Save(glove.Value.Sheet.Mark((_, spot) => new(OwnHand.Height(spot)))
            .Normals(GloveDepth)), 4);
        yield return new(Folder + "sleeve_normal", work => work.Save(sleeve.Value.Sheet.Mark((_, spot) => new(OwnSleeve.Height(spot)))
            .Normals(SleeveDepth)), 4);
        string[] cloths = ["mm14", "mc", "khaki", "emr", "moss"];
        foreach (var winter in SnowSuits.From(cloths.Select(static cloth => $"{Folder}sleeve_{cloth}"))) yield return winter;
        // by side
        foreach (var cloth in cloths)
            yield return new(Folder + "sleeve_" + cloth,
                work => work.Save(sleeve.Value.Sheet.Paint((_, spot) => OwnSleeve.Color(spot, Dyes.Cloth[cloth](spot.At, spot.Block)))), 4);
        foreach (var (side, back, leather, guard) in new[] { (0, 0x6E6A55u, 0x51452Fu, 0x2E2B25u), (1, 0x474C3Cu, 0x2F2C27u, 0x1F201Du) })
            yield return new(Folder + "glove" + side,
                work => work.Save(glove.Value.Sheet.Paint((_, spot) => OwnHand.Color(spot, Hex(back), Hex(leather), Hex(guard)))), 4);
    }

    static Model Build()
    {
        var model = Skeleton.ToModel("arms");
        var bones = Enumerable.Range(1, Skeleton.Bones.Length).ToArray();
        foreach (var (name, shape) in new[] { ("glove", glove.Value.Shape), ("sleeve", sleeve.Value.Shape) })
        {
            var both = shape.Copy().Add(shape.Copy().Mirror());
            both.Change(corner => corner with { Weight = Figure.Follow(corner.Position, bone => Follows(bone, name == "sleeve")) });
            model.Parts.Add(new Model.Part { Name = name, Parent = 0, Bones = bones, Mesh = both.Of("")
                .ToMesh(name, Figure.BindPoses), Materials = [new Material("Standard") { Name = name }] });
        }
        return model;
    }

    /// <summary>Cloth isn't drawn along by fingers, nor arms by the trunk.</summary>
    static bool Follows(string bone, bool cloth) =>
        bone.EndsWith("Arm") || bone.EndsWith("ForeArm") || (!cloth && bone.Contains("Hand"));
}

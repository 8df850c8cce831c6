namespace Lorvex.Art;

/// <summary>
/// The soldier: one skeleton and all modules of both sides, each a mesh named "Module__slot" with its rougher levels. What is
/// worn together is put together by the game.
/// </summary>
static class Soldier
{
    [Recipes]
    static IEnumerable<Recipe> Models() =>
    [
        new("Lorvex/Soldier3/SK_AAA_Soldier", work => work.Save(Build()), 12),
        new("Lorvex/Soldier/SoldierMat", work => work.Save(Template())),
    ];

    /// <summary>What all materials of soldiers are copied from, on a ball that shows it: dull cloth.</summary>
    static Model Template()
    {
        var material = new Material("Standard") { Name = "SoldierMat" };
        material.Set("_Glossiness", 0.1f);
        return new Model {
            Parts = { new Model.Part { Name = "SoldierMat",
                Mesh = Solids.Lathe(12, [.. Enumerable.Range(0, 9).Select(i => i * MathF.PI / 8)
                    .Select(angle => (MathF.Sin(angle), MathF.Cos(angle))).Reverse()]).ToMesh(), Materials = [material] } } };
    }

    static Model Build()
    {
        var model = Skeleton.ToModel("SK_AAA_Soldier");
        // the backpack hangs from a bone of this name
        model.Parts.Add(new Model.Part { Name = "spine_03", Parent = Skeleton.Place("Spine2") + 1 });
        var bones = Enumerable.Range(1, Skeleton.Bones.Length).ToArray();

        // what consists of the same is one mesh
        var kinds = Modules.All.Select(module => string.Join(';', module.Parts.Select(part => part.ToString()))).ToArray();
        var meshes = kinds.Distinct().AsParallel().ToDictionary(kind => kind, kind =>
            MeshOf(Modules.All[Array.IndexOf(kinds, kind)], Wardrobe.Levels, Wardrobe.Of));
        var slots = Modules.All.Select(module => module.Slot).Distinct()
            .ToDictionary(slot => slot, slot => new Material("Standard") { Name = slot });
        for (var i = 0; i < kinds.Length; i++)
        {
            var (name, slot, _) = Modules.All[i];
            model.Parts.Add(new Model.Part { Name = $"{name}__{slot}", Parent = 0, Bones = bones, Mesh = meshes[kinds[i]],
                Materials = [slots[slot]] });
        }
        return model;
    }

    /// <param name="pieceOf">By its name and how rough it is.</param>
    internal static Mesh MeshOf(Module module, int levels, Func<string, int, Shape> pieceOf)
    {
        Mesh? rougher = null;
        for (var level = levels - 1; level >= 0; level--)
        {
            var whole = new Shape();
            foreach (var part in module.Parts) whole.Add(Shaped(part, pieceOf(part.Piece, level)));
            var mesh = whole.Of("").ToMesh($"{module.Name}__{module.Slot}", Figure.BindPoses);
            mesh.Rougher = rougher;
            rougher = mesh;
        }
        return rougher!;
    }

    static Shape Shaped(Part part, Shape shape)
    {
        if (part.Fingers is { } fingers) shape.Drop(p => Flesh.AlongHand(p) > Knuckles == !fingers);
        if (part.Hangs is { } place)
        {
            var (at, turn) = Vest.On(surfaces[place.On], place.Around, place.Height, place.Aside, place.Size);
            if (part.Piece == "patch") shape.Bend(p => Sewn(surfaces[place.On], at + turn * (p with { Z = 0 }), p.Z)).Smooth(60);
            else shape.Turn(turn).Move(at - turn.Forward * 0.003f);
            var follows = part.Bone != null ? Figure.Stiff(part.Bone) : Figure.Follow(at, place.On == Worn.Sleeve ? null : Trunk);
            return shape.Change(corner => corner with { Weight = follows });
        }
        if (part.Bone != null) return shape.Change(corner => corner with { Weight = Figure.Stiff(part.Bone) });
        // stiff plates don't follow the arms
        return shape.Change(corner => corner with { Weight = Figure.Follow(corner.Position, part.Rigid ? Trunk : null) });
    }

    /// <summary>Cloth lies on what it is sewn to, so many metres above it.</summary>
    static Vector3 Sewn(Func<Vector3, float> worn, Vector3 at, float above)
    {
        for (var i = 0; i < 5; i++) at -= Fields.Slope(worn, at, 0.004f) * (worn(at) - above);
        return at;
    }

    /// <summary>Metres from the wrist at which fingerless gloves end.</summary>
    internal const float Knuckles = 0.112f;

    static bool Trunk(string bone) => bone is "Hips" or "Spine" or "Spine1" or "Spine2";

    static readonly Dictionary<Worn, Func<Vector3, float>> surfaces = new()
    {
        [Worn.Carrier] = Vest.Carrier.Plates,
        [Worn.Armour] = Vest.Armour.Plates,
        [Worn.Hips] = p => Cloth.Seat(new(MathF.Abs(p.X), p.Y, p.Z)) - 0.015f,
        [Worn.Sleeve] = p => Cloth.Shirt(p, true),
        [Worn.Helmet] = p => Headgear.HelmetCover(p),
        [Worn.Cap] = p => Headgear.Cap(p, peaked: true),
    };
}

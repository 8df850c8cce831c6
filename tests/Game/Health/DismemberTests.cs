namespace Lorvex.Tests;

/// <summary>Whatever comes off, no cloth is lost or doubled, and both wounds are closed.</summary>
public class DismemberTests : InWorld
{
    readonly LXBrain soldier;
    readonly LXSkin skin;

    public DismemberTests()
    {
        soldier = Obedient(Vector3.Zero);
        skin = LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(0));
        skin.Drive();
    }

    SkinnedRenderer[] Pieces => [.. skin.Node.GetAllBelow<SkinnedRenderer>()];

    static int Corners(IEnumerable<Mesh?> meshes) =>
        meshes.Sum(static mesh => mesh!.Name.StartsWith("LX wound") ? 0 : mesh.Parts.Sum(static part => part.Length));

    int Worn => Corners(Pieces.Select(static piece => piece.Mesh));

    Node TearOff(LXBodyPart region)
    {
        var part = soldier.Body.Skeleton.Parts.Last(part => part.Region == region);
        var wound = LXDismember.Split(Pieces, skin.BoneOf(part), part, flies: true);
        Assert.Equal(2, wound!.Mesh!.Parts.Count(static triangles => triangles.Length > 0));
        return LXDismember.Gibs[^1].Limb;
    }

    static int Torn(Node limb) => Corners(limb.GetAllBelow<MeshRenderer>().Select(static piece => piece.Mesh));

    [Theory]
    [InlineData(LXBodyPart.Head, 0.5f)]
    [InlineData(LXBodyPart.UpperArm, 0.95f)]
    [InlineData(LXBodyPart.Forearm, 0.6f)]
    [InlineData(LXBodyPart.Hand, 0.35f)]
    [InlineData(LXBodyPart.Thigh, 1.2f)]
    [InlineData(LXBodyPart.Shin, 0.75f)]
    [InlineData(LXBodyPart.Foot, 0.4f)]
    public void NoClothIsLost(LXBodyPart region, float longest)
    {
        var worn = Worn;
        var limb = TearOff(region);
        Assert.Equal(worn, Worn + Torn(limb));
        var around = Bounds.None;
        foreach (var piece in limb.GetAllBelow<MeshRenderer>()) around.Add(piece.Mesh!.Bounds);
        var size = MathF.Max(around.Size.X, MathF.Max(around.Size.Y, around.Size.Z));
        Assert.InRange(size, longest * 0.3f, longest);
        // nothing of it stays behind the cut but frayed threads and what is strapped across the joint
        Assert.InRange(around.Min.Z, -0.2f, 0);
    }

    [Fact]
    public void OneLimbAfterTheOther()
    {
        var worn = Worn;
        var limbs = new[] { LXBodyPart.Hand, LXBodyPart.Forearm, LXBodyPart.UpperArm, LXBodyPart.Head }.Select(TearOff).ToArray();
        Assert.Equal(worn, Worn + limbs.Sum(Torn));
        Assert.All(limbs, static limb => Assert.True(Torn(limb) > 0));
    }

    [Fact]
    public void OnlySoManyLieAbout()
    {
        for (var i = 0; i < 10; i++)
        {
            var other = Obedient(new Vector3(3 + i, 0, 0));
            var worn = LXSkin.Follow(other.Body.Skeleton, LXWardrobe.Make(1, i));
            worn.Drive();
            foreach (var part in other.Body.Skeleton.Parts.Where(static part =>
                part.Region is LXBodyPart.Hand or LXBodyPart.Foot or LXBodyPart.Head))
                LXDismember.Split([.. worn.Node.GetAllBelow<SkinnedRenderer>()], worn.BoneOf(part), part, flies: true);
        }
        Assert.Equal(40, LXDismember.Gibs.Count(static gib => gib.Limb));
    }
}

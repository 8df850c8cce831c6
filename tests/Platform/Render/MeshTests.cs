/*
 * Builds meshes by hand, lets Mesh combine, cut, simplify or coarsen them, and checks the result
 * by geometry rather than by exact corners. The sign of a cross product shows which way a triangle
 * looks, and the summed areas show whether ground was lost or covered twice. Marks put into
 * colours or bones tell where a corner came from. Hand-made meshes call Changed once their arrays
 * are filled and before anything else is asked of them.
 */
namespace Lorvex.Tests;

public class MeshTests
{
    /// <summary>Whatever a matrix does to a closed shape, its triangles and normals still look outwards.</summary>
    [Theory]
    [InlineData(1, 1, 1)]
    [InlineData(-1, 1, 1)]
    [InlineData(2, -0.5f, 3)]
    [InlineData(-1, -1, -4)]
    public void CombinedShapesKeepTheirOutside(float x, float y, float z)
    {
        // An odd number of negative factors mirrors the shape and reverses the order of its
        // corners, as 2 * -0.5 * 3 = -3 does. Triangles would then look inwards unless Combine
        // turns them round.
        var place = Matrix4x4.CreateScale(x, y, z) * Matrix4x4.CreateRotationY(0.7f) * Matrix4x4.CreateTranslation(5, 1, -2);
        var mesh = Mesh.Combine((Shapes.Cube, Matrix4x4.CreateTranslation(0, 40, 0)), (Shapes.Sphere, place));
        Assert.Equal(Shapes.Cube.Positions.Length + Shapes.Sphere.Positions.Length, mesh.Positions.Length);

        // Single also demands that both shapes end up in one part.
        var corners = mesh.Parts.Single();
        for (var i = 0; i < corners.Length; i += 3)
        {
            var (a, b, c) = (mesh.Positions[corners[i]], mesh.Positions[corners[i + 1]], mesh.Positions[corners[i + 2]]);
            var front = Vector3.Cross(b - a, c - a);
            // A triangle with almost no area has no direction to check.
            if (front.Length() < 1e-6f) continue;
            // The cube stands 40 m up, so the height of a corner tells which shape it belongs to.
            // For these shapes the way from the centre to the middle of a triangle leads outwards.
            var outwards = (a + b + c) / 3 - (a.Y > 20 ? new Vector3(0, 40, 0) : place.Translation);
            Assert.True(Vector3.Dot(front, outwards) > 0, $"triangle {i / 3} looks inwards");
            Assert.True(Vector3.Dot(front, mesh.Normals[corners[i]]) > 0, $"the normal of triangle {i / 3} looks inwards");
        }
    }

    /// <summary>A road that winds through the land: all of it is still there, with the same colours.</summary>
    [Fact]
    public void WhatIsCutIntoPiecesCoversTheSamePlaces()
    {
        const int rows = 400;
        const int triangles = 50;
        // Each row has two corners, 4 m apart. A corner carries its own number as red, by which
        // Corners recognises it later.
        var road = new Mesh { Positions = new Vector3[rows * 2], Colors = new Vector4[rows * 2] };
        for (var i = 0; i < rows * 2; i++)
        {
            road.Positions[i] = new Vector3(i / 2 * 1.5f - 200, 0, 60 * MathF.Sin(i / 2 * 0.05f) + i % 2 * 4);
            road.Colors[i] = new Vector4(i, 0, 0, 1);
        }
        // Two triangles fill the gap between neighbouring rows, 798 in all.
        road.Parts = [[.. Enumerable.Range(0, rows - 1).SelectMany(static i =>
            new[] { i * 2, i * 2 + 2, i * 2 + 1, i * 2 + 1, i * 2 + 2, i * 2 + 3 })]];
        road.Changed();

        var pieces = road.InPieces(triangles).ToList();
        Assert.True(pieces.Count > 3);
        // Pieces must be compact stretches of the road. Triangles picked from all over it would
        // also cover the same places, but with bounds as wide as the whole.
        Assert.All(pieces, piece => Assert.True(piece.Bounds.Size.X < road.Bounds.Size.X / 2));
        Assert.Equal(Corners([road]), Corners(pieces));

        // Lists the triangles in an order that doesn't depend on the piece they went to. The key
        // joins the numbers of the second and third corner: 0, 2, 1 gives 2001 and 1, 2, 3 gives
        // 2003. There are 800 corners, so keys can't collide, and a float still holds them
        // exactly.
        static IEnumerable<(Vector3, float)> Corners(List<Mesh> meshes) =>
            meshes.SelectMany(static mesh => mesh.Parts[0].Chunk(3).Select(triangle =>
                (mesh.Positions[triangle[0]], mesh.Colors[triangle[1]].X * 1000 + mesh.Colors[triangle[2]].X)))
            .OrderBy(static corner => corner.Item2);
    }

    /// <summary>A cloth of 3,600 corners, bent by seven bones, seen from afar.</summary>
    [Fact]
    public void ASimplifiedMeshKeepsItsShapeAndItsBones()
    {
        const int side = 60;
        var cloth = new Mesh { Positions = new Vector3[side * side], Normals = new Vector3[side * side],
            Weights = new BoneWeight[side * side], BindPoses = new Matrix4x4[7] };
        var corners = new List<int>();
        for (var i = 0; i < side * side; i++)
        {
            var (x, z) = (i % side, i / side);
            cloth.Positions[i] = new(x, MathF.Sin(x * 0.1f), z);
            cloth.Normals[i] = Vector3.UnitY;
            // Strips ten wide share a bone: x = 37 belongs to bone 3.
            cloth.Weights[i].Bone0 = (byte)(x / 10);
            // The last column and row begin no square. The corners are ordered so that the cross
            // product points up.
            if (x + 1 < side && z + 1 < side) corners.AddRange([i, i + side, i + 1, i + 1, i + side, i + side + 1]);
        }
        cloth.Parts = [[.. corners]];
        cloth.Changed();

        var simple = cloth.Simplified()!;
        Assert.InRange(simple.Positions.Length, 500, 1200);
        // A corner must still stand in the strip of its bone. One that was moved across a border,
        // or given a neighbour's bone, fails here.
        for (var i = 0; i < simple.Positions.Length; i++) Assert.Equal((int)simple.Positions[i].X / 10, simple.Weights[i].Bone0);
        var area = 0f;
        for (var i = 0; i < simple.Parts[0].Length; i += 3)
        {
            var (a, b, c) = (simple.Positions[simple.Parts[0][i]], simple.Positions[simple.Parts[0][i + 1]],
                simple.Positions[simple.Parts[0][i + 2]]);
            // Half the upward part of the cross product is the area seen from above, so the waves
            // of the cloth don't count.
            var up = Vector3.Cross(b - a, c - a).Y / 2;
            Assert.True(up >= 0, "a triangle was turned over");
            area += up;
        }
        // The whole ground is 59 * 59 = 3481. A tenth may be lost at the edges, but nothing may
        // stick out or overlap.
        Assert.InRange(area, 0.9f * 59 * 59, 59 * 59);
        // The result can be null: what is already this simple isn't simplified again.
        Assert.Null(simple.Simplified());
    }

    /// <summary>
    /// Two cloths, sewn together, one of them red: rougher shapes for far away cover the same ground, and no colour runs.
    /// </summary>
    [Fact]
    public void RougherShapesKeepTheirSizeAndTheirColours()
    {
        const int side = 40;
        var cloth = new Mesh { Positions = new Vector3[2 * side * side], Normals = new Vector3[2 * side * side],
            Colors = new Vector4[2 * side * side] };
        var corners = new List<int>();
        for (var i = 0; i < cloth.Positions.Length; i++)
        {
            var x = i % side;
            var z = i / side % side;
            var second = i / (side * side);
            // The second cloth begins at x = 39, where the first ends. Along the seam two corners
            // share each place and differ in colour, which tempts a simplifier to merge them.
            cloth.Positions[i] = new(x + second * (side - 1), 0, z);
            cloth.Normals[i] = Vector3.UnitY;
            cloth.Colors[i] = second == 0 ? Vector4.UnitX : Vector4.UnitZ;
            if (x + 1 < side && z + 1 < side) corners.AddRange([i, i + side, i + 1, i + 1, i + side, i + side + 1]);
        }
        cloth.Parts = [[.. corners]];
        cloth.Changed();
        cloth.MakeLevels();

        var levels = 0;
        // MakeLevels leaves a chain that is followed through Rougher until null, and each mesh is
        // compared with the one before it.
        for (var (finer, mesh) = (cloth, cloth.Rougher); mesh != null; (finer, mesh) = (mesh, mesh.Rougher), levels++)
        {
            Assert.True(mesh.Blur > finer.Blur && mesh.Parts[0].Length < finer.Parts[0].Length);
            var area = 0f;
            for (var i = 0; i < mesh.Parts[0].Length; i += 3)
            {
                var (a, b, c) = (mesh.Parts[0][i], mesh.Parts[0][i + 1], mesh.Parts[0][i + 2]);
                // A triangle with two colours would mean that corners were joined across the seam.
                Assert.True(mesh.Colors[a] == mesh.Colors[b] && mesh.Colors[b] == mesh.Colors[c], "the colours run");
                area += Vector3.Cross(mesh.Positions[b] - mesh.Positions[a], mesh.Positions[c] - mesh.Positions[a]).Y / 2;
            }
            var (wide, deep) = (2 * (side - 1), side - 1);
            // Each edge may draw in by Blur, so the allowed loss grows with the level. With a blur
            // of 1 at least 76 * 37 = 2812 of 78 * 39 = 3042 must remain; the 1 on top is for
            // rounding.
            Assert.InRange(area, (wide - 2 * mesh.Blur) * (deep - 2 * mesh.Blur), wide * deep + 1);
        }
        Assert.InRange(levels, 1, 6);
    }
}

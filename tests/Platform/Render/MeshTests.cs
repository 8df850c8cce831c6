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
        var place = Matrix4x4.CreateScale(x, y, z) * Matrix4x4.CreateRotationY(0.7f) * Matrix4x4.CreateTranslation(5, 1, -2);
        var mesh = Mesh.Combine((Shapes.Cube, Matrix4x4.CreateTranslation(0, 40, 0)), (Shapes.Sphere, place));
        Assert.Equal(Shapes.Cube.Positions.Length + Shapes.Sphere.Positions.Length, mesh.Positions.Length);

        var corners = mesh.Parts.Single();
        for (var i = 0; i < corners.Length; i += 3)
        {
            var (a, b, c) = (mesh.Positions[corners[i]], mesh.Positions[corners[i + 1]], mesh.Positions[corners[i + 2]]);
            var front = Vector3.Cross(b - a, c - a);
            if (front.Length() < 1e-6f) continue;
            var outwards = (a + b + c) / 3 - (a.Y > 20 ? new Vector3(0, 40, 0) : place.Translation);
            Assert.True(Vector3.Dot(front, outwards) > 0, $"triangle {i / 3} looks inwards");
            Assert.True(Vector3.Dot(front, mesh.Normals[corners[i]]) > 0, $"the normal of triangle {i / 3} looks inwards");
        }
    }
}

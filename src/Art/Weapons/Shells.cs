namespace Lorvex.Art;

/// <summary>
/// Spent cases as the game throws them out by the hundred: a bare list of corners and triangles, and a small picture. Others
/// are scaled from these two.
/// </summary>
public static class Shells
{
    /// <summary>Millimetres: length, rim, neck.</summary>
    static readonly (string Name, float Length, float Rim, float Neck)[] cases = [("ar", 44.7f, 9.6f, 6.4f), ("smg", 19.15f, 9.96f, 9.65f)];

    [Recipes]
    static IEnumerable<Recipe> Recipes()
    {
        foreach (var (name, length, rim, neck) in cases)
        {
            yield return new($"Lorvex/Shells/{name}_mesh", work => work.Save(".bytes", Pack(Case(length, rim, neck))));
            yield return new($"Lorvex/Shells/{name}_tex", work => work.Save(Painting.Paint(64, Brass)));
        }
    }

    public static Shape Case(float length, float rim, float neck)
    {
        var shape = Fittings.Cartridge(length, rim / 2, neck / 2, 10).Move(0, 0, -length / 2).Scale(0.001f);
        // up the picture from the rim to the mouth; the flat ends look at their middle
        return shape.Change(corner => corner with { Uv = new Vector2(MathF.Atan2(corner.Position.Y, corner.Position.X) / MathF.Tau + 0.5f,
            corner.Position.Z * 1000 / length + 0.5f) });
    }

    /// <summary>Numbers of corners and indices; places, normals, uv; the triangles. Little-endian.</summary>
    public static byte[] Pack(Shape shape)
    {
        using var memory = new MemoryStream();
        using var writer = new BinaryWriter(memory);
        var triangles = shape.Parts.Values.SelectMany(part => part).ToArray();
        writer.Write(shape.Corners.Count);
        writer.Write(triangles.Length);
        foreach (var corner in shape.Corners) Put(corner.Position);
        foreach (var corner in shape.Corners) Put(corner.Normal);
        foreach (var corner in shape.Corners)
        {
            writer.Write(corner.Uv.X);
            writer.Write(corner.Uv.Y);
        }
        foreach (var corner in triangles) writer.Write(corner);
        return memory.ToArray();

        void Put(Vector3 value)
        {
            writer.Write(value.X);
            writer.Write(value.Y);
            writer.Write(value.Z);
        }
    }

    /// <summary>Drawn brass: annealed blue and brown toward the neck, soot at the mouth, a dark groove above the rim.</summary>
    static Vector3 Brass(float u, float v)
    {
        var stain = Noise.Rough(u * 4, v * 6, 3, 4, 3);
        var brass = new Vector3(0.72f, 0.55f, 0.28f) * (1 + stain * 0.25f);
        brass = Vector3.Lerp(brass, new Vector3(0.50f, 0.36f, 0.24f), Paints.Smooth(0.62f, 0.85f, v + stain * 0.1f) * 0.6f);
        brass *= 1 - 0.7f * Paints.Smooth(0.93f, 1, v + stain * 0.06f);
        return brass * (1 - 0.5f * MathF.Exp(-MathF.Pow((v - 0.055f) / 0.014f, 2)));
    }
}

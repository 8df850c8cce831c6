namespace Lorvex.Platform;

/// <summary>What is seen in place of things that are missing: nobody overlooks magenta.</summary>
static class StandIns
{
    static readonly Lazy<Texture> texture = new(() =>
    {
        const int size = 64;
        var made = new Texture(size, size) { Name = "missing" };
        for (var i = 0; i < size * size; i++)
        {
            var light = (i % size / 8 + i / size / 8) % 2 == 0;
            made.Pixels[i * 4] = light ? (byte)255 : (byte)30;
            made.Pixels[i * 4 + 2] = light ? (byte)255 : (byte)30;
            made.Pixels[i * 4 + 3] = 255;
        }
        made.Keep();
        return made;
    });

    static readonly Lazy<Model> model = new(() =>
    {
        var made = new Model { Name = "missing", Parts = [new() { Name = "missing", Mesh = Shapes.Cube, Scale = new Vector3(0.5f),
            Materials = [new Material("Unlit") { Texture = Texture }] }] };
        made.Keep();
        return made;
    });

    public static Texture Texture => texture.Value;
    public static Model Model => model.Value;
}

using System.Text;

namespace Lorvex.Art;

/// <summary>What a recipe writes to. Without <c>at</c>, a file stands at the recipe's own path; endings come by themselves.</summary>
public sealed class Work
{
    readonly Ledger ledger;
    readonly Func<string, bool> bring;

    /// <summary>The recipe's own.</summary>
    public string Path { get; }

    internal List<string> Files { get; } = [];

    internal Work(string path, Ledger ledger, Func<string, bool> bring)
    {
        Path = path;
        this.ledger = ledger;
        this.bring = bring;
    }

    public void Save(string text, string? at = null) => Save(".txt", Encoding.UTF8.GetBytes(text), at);

    /// <summary>Names that end in "_normal", "_mask" or "_data" are read as numbers, others as colours.</summary>
    /// <param name="solid">Nothing shines through: its alpha means something else, which only GPUs need.</param>
    public void Save(Painting picture, string? at = null, bool solid = false)
    {
        var texture = picture.ToTexture();
        var packs = !TextureFile.HoldsNumbers(at ?? Path) && Packing.Suits(texture);
        // GPUs get it packed: what lies beside it is for people, and for the few who can't read that
        var jpeg = packs && (solid || TextureFile.IsOpaque(texture));
        var file = TextureFile.Encode(texture, jpeg, TextureFile.FineQuality);
        Save(jpeg ? ".jpg" : ".png", file, at);
        if (packs) Save(Packing.Ending, Packing.FileOf(texture, file.Length)!, at);
        texture.Destroy();
    }

    /// <summary>
    /// A normal map from a picture's red as height. As a JPEG: what that adds is less than dust. Only a map that also tells by its alpha
    /// where a thing shines must be saved as any other picture.
    /// </summary>
    /// <param name="depth">How high white stands above black, as a share of the picture's width.</param>
    public void SaveBumps(Painting heights, float depth, string? at = null)
    {
        var texture = heights.Normals(depth).ToTexture();
        Save(".jpg", TextureFile.Encode(texture, jpeg: true, TextureFile.FinestQuality), at);
        texture.Destroy();
    }

    /// <summary>
    /// What things are covered with, painted by its place on the picture: the colours with the height in their alpha, and the bumps beside
    /// them, as "_normal".
    /// </summary>
    /// <param name="depth">As of <see cref="SaveBumps"/>.</param>
    public void SaveSurface(int size, Func<float, float, (Vector3 Shade, float Height)> paint, float depth)
    {
        var surface = Painting.Paint(size, (u, v) => paint(u, v) is var (shade, height) ? new Vector4(shade, height) : default);
        Save(surface);
        SaveBumps(surface.Change(static (pixel, _, _) => new Vector4(pixel.W)), depth, Path + "_normal");
    }

    /// <summary>A model or clips, as glTF. The meshes are given back afterwards.</summary>
    public void Save(Model model, string? at = null)
    {
        var name = (at ?? Path) + ".glb";
        // written beside its place, because it refers to textures from there
        var draft = ledger.Place(name + ".draft");
        ModelFile.Write(draft, model);
        var content = File.ReadAllBytes(draft);
        File.Delete(draft);
        Save(".glb", content, at);
        foreach (var part in model.Parts) part.Mesh?.Destroy();
    }

    /// <summary>Any other kind of file, ending included: ".bytes", ".wav".</summary>
    public void Save(string ending, byte[] content, string? at = null)
    {
        var name = (at ?? Path) + ending;
        Files.Add(name);
        ledger.Write(name, content);
    }

    /// <summary>A texture that another recipe makes, now if need be: for materials shared by many models.</summary>
    public Texture Texture(string other)
    {
        if (!bring(other)) throw new InvalidOperationException($"no recipe makes {other}");
        var place = ledger.Place(other);
        return TextureFile.Read(File.Exists(place + ".png") ? place + ".png" : place + ".jpg");
    }

    /// <summary>
    /// A model that another recipe makes, with its textures' names: for pictures of it. They keep
    /// showing it as it was then: nobody wants to
    /// wait for the poster because a pouch moved. To take them anew, delete the file.
    /// </summary>
    public Model Model(string other)
    {
        if (!bring(other)) throw new InvalidOperationException($"no recipe makes {other}");
        return ModelFile.Read(ledger.Place(other + ".glb"));
    }
}

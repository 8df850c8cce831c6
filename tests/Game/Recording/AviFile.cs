using System.Text;
using SkiaSharp;

namespace Lorvex.Tests;

/// <summary>Reads a film as a stranger's player does: by its lists and its index, not by what our writer believes.</summary>
sealed class AviFile
{
    readonly byte[] file;
    readonly Dictionary<string, List<int>> found = [];

    public readonly List<byte[]> Pictures = [];
    public readonly List<short> Samples = [];

    public AviFile(byte[] file)
    {
        this.file = file;
        Assert.Equal(("RIFF", file.Length - 8, "AVI "), (Tag(0), Number(4), Tag(8)));
        Walk(12, file.Length);
        var words = found["movi"][0];
        var index = found["idx1"][0];
        for (var entry = index + 8; entry < index + 8 + Number(index + 4); entry += 16)
        {
            var at = words + Number(entry + 8);
            Assert.Equal((Tag(entry), Number(entry + 12)), (Tag(at), Number(at + 4)));
            var data = file.AsSpan(at + 8, Number(at + 4));
            // an empty one: the last one is shown for longer
            if (Tag(at) == "00dc") Pictures.Add(data.IsEmpty ? Pictures[^1] : data.ToArray());
            else Samples.AddRange(System.Runtime.InteropServices.MemoryMarshal.Cast<byte, short>(data));
        }
        // what the header promises
        Assert.Equal(Pictures.Count, Number(found["avih"][0] + 8 + 16));
        Assert.Equal([Pictures.Count, Samples.Count / 2], found["strh"].Select(at => Number(at + 8 + 32)));
        Assert.Equal(Pictures.Count, found.GetValueOrDefault("00dc")?.Count ?? 0);
    }

    void Walk(int at, int end)
    {
        while (at < end)
        {
            var tag = Tag(at);
            var length = Number(at + 4);
            Assert.InRange(length, 0, end - at - 8);
            if (tag == "LIST")
            {
                Note(Tag(at + 8), at + 8);
                Walk(at + 12, at + 8 + length);
            }
            else Note(tag, at);
            at += 8 + length + length % 2;
        }
        Assert.Equal(end, at);
    }

    void Note(string tag, int at)
    {
        if (!found.TryGetValue(tag, out var places)) found[tag] = places = [];
        places.Add(at);
    }

    string Tag(int at) => Encoding.ASCII.GetString(file, at, 4);
    int Number(int at) => BitConverter.ToInt32(file, at);

    /// <summary>Near the top and near the bottom.</summary>
    public (SKColor Top, SKColor Bottom) Colors(int picture)
    {
        using var seen = SKBitmap.Decode(Pictures[picture]);
        return (seen.GetPixel(seen.Width / 2, 2), seen.GetPixel(seen.Width / 2, seen.Height - 3));
    }
}

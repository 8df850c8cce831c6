using System.Buffers.Binary;
using System.Text;

namespace Lorvex;

/// <summary>How such a file is laid out: a header, pictures and sound in turn, the index. All numbers begin with the lowest byte.</summary>
public sealed partial class LXAvi
{
    const short Channels = 2;
    const short Block = Channels * sizeof(short);

    /// <summary>Players set so much memory aside for a piece.</summary>
    const int LargestPiece = 1 << 20;

    const int HasIndex = 16;
    const int WholePicture = 16;

    readonly List<(bool Picture, long At, int Length)> chunks = [];

    /// <summary>Where the next piece begins, and the first one did.</summary>
    long end, first;

    static string Tag(bool picture) => picture ? "00dc" : "01wb";

    /// <summary>How pictures are packed: as JPEGs, or four plain bytes for each pixel.</summary>
    string Packing => Piped ? "RGBA" : "MJPG";

    void Begin()
    {
        var header = Header();
        file.Write(header);
        end = first = header.Length;
    }

    void Write(bool picture, ReadOnlySpan<byte> data)
    {
        Span<byte> head = stackalloc byte[8];
        Encoding.ASCII.GetBytes(Tag(picture), head);
        BinaryPrimitives.WriteInt32LittleEndian(head[4..], data.Length);
        file.Write(head);
        file.Write(data);
        var odd = data.Length & 1;
        if (odd > 0) file.WriteByte(0);
        chunks.Add((picture, end, data.Length));
        end += head.Length + data.Length + odd;
    }

    /// <param name="full">The disk: the last pieces make room for the index.</param>
    void Finish(bool full)
    {
        for (var room = end; full && chunks.Count > 0 && room - end < 8 + 16 * chunks.Count; chunks.RemoveAt(chunks.Count - 1))
            end = chunks[^1].At;
        file.SetLength(end);
        file.Position = end;
        // offsets count from the word before the first piece
        file.Write(Chunk("idx1", [.. chunks.SelectMany(chunk => (object[])[Tag(chunk.Picture),
            chunk.Picture && chunk.Length > 0 ? WholePicture : 0, (int)(chunk.At - first + 4), chunk.Length])]));
        file.Position = 0;
        file.Write(Header());
    }

    /// <summary>Once to begin with, and again when all is known.</summary>
    byte[] Header()
    {
        var pictures = chunks.Count(static chunk => chunk.Picture);
        var rate = Sound.Rate;
        var samples = (int)(chunks.Where(static chunk => !chunk.Picture).Sum(static chunk => (long)chunk.Length) / Block);
        var lists = Chunk("LIST", "hdrl",
            Chunk("avih", 1_000_000 / fps, width * height * fps / 10 * 3, 0, HasIndex, pictures, 0, audible ? 2 : 1, LargestPiece, width,
                height, 0, 0, 0, 0),
            Chunk("LIST", "strl",
                Chunk("strh", "vids", Packing, 0, 0, 0, 1, fps, 0, pictures, LargestPiece, -1, 0, (short)0, (short)0, (short)width,
                    (short)height),
                Chunk("strf", 40, width, height, (short)1, (short)24, Packing, width * height * 3, 0, 0, 0, 0)),
            !audible ? Array.Empty<byte>() : Chunk("LIST", "strl",
                Chunk("strh", "auds", 0, 0, 0, 0, 1, rate, 0, samples, rate * Block, -1, (int)Block, 0, 0),
                Chunk("strf", (short)1, Channels, rate, rate * Block, Block, (short)16)));
        return Bytes("RIFF", (int)Math.Max((Piped ? 0 : file.Length) - 8, 0), "AVI ", lists, "LIST", (int)(end - first + 4), "movi");
    }

    static byte[] Chunk(string tag, params ReadOnlySpan<object> fields)
    {
        var inside = Bytes(fields);
        return Bytes(tag, inside.Length, inside);
    }

    static byte[] Bytes(params ReadOnlySpan<object> fields)
    {
        var bytes = new MemoryStream();
        var writer = new BinaryWriter(bytes);
        foreach (var field in fields)
            switch (field)
            {
                case string tag: writer.Write(Encoding.ASCII.GetBytes(tag)); break;
                case byte[] inside: writer.Write(inside); break;
                case short number: writer.Write(number); break;
                case int number: writer.Write(number); break;
            }
        return bytes.ToArray();
    }
}

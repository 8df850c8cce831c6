/*
 * Takes a .glb in memory apart into its JSON description and its binary body, and writes it again
 * without the repeats. The constructor only finds the two pieces; Write does the work. It merges
 * buffer views with equal bytes first, then accessors that have thereby become equal, and after
 * each merge gives their users the new numbers. Last it packs the remaining bytes together and
 * puts new lengths before them.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Lorvex.Platform;

public static partial class ModelFile
{
    /// <summary>
    /// A .glb in which equal lists lie once: clips share their times, and one shape comes in several cloths.
    /// </summary>
    sealed class Condensed
    {
        // Twelve bytes say what the file is; before each of its two pieces stand its length and kind.
        const int FileHead = 12;
        const int PieceHead = 8;

        /// <summary>
        /// Held, not copied: the bytes must stay as they are until Write is done.
        /// </summary>
        readonly byte[] from;
        readonly int body;

        /// <summary>
        /// Write works on this very object, so changes made here before it go into the file.
        /// </summary>
        public readonly JsonObject Description;

        public Condensed(byte[] file)
        {
            from = file;
            var length = BinaryPrimitives.ReadInt32LittleEndian(file.AsSpan(FileHead));
            Description = (JsonObject)JsonNode.Parse(file.AsSpan(FileHead + PieceHead, length))!;
            // Where the body's bytes begin, behind its own head: with a description of 100 bytes,
            // 12 + 8 + 100 + 8 = 128.
            body = FileHead + PieceHead + length + PieceHead;
        }

        /// <summary>
        /// Only once for each instance: afterwards the offsets in the description fit the new file
        /// and no longer the bytes held here.
        /// </summary>
        public void Write(Stream file)
        {
            // Stride and target belong to the key, because equal bytes that are read in another
            // way are another list.
            var places = LeaveOne("bufferViews", place => $"{Convert.ToHexString(SHA256.HashData(At(place)))} {place["byteStride"]} "
                + place["target"]);
            foreach (var user in Each("accessors").Concat(Each("images"))) Renumber(user, "bufferView", places);

            // Compares the whole JSON text, so the views must be renumbered before: only then do
            // accessors on merged views read alike.
            var lists = LeaveOne("accessors", static list => list.ToJsonString());
            foreach (var piece in Each("meshes", "primitives"))
            {
                Renumber(piece, "indices", lists);
                var corners = (JsonObject)piece["attributes"]!;
                // Walks a copy, since renumbering writes to the object itself.
                foreach (var (name, _) in corners.ToArray()) Renumber(corners, name, lists);
            }
            foreach (var keys in Each("animations", "samplers"))
            {
                Renumber(keys, "input", lists);
                Renumber(keys, "output", lists);
            }
            foreach (var skin in Each("skins")) Renumber(skin, "inverseBindMatrices", lists);

            // what is left moves together
            var left = Each("bufferViews").Select(place => (At: Start(place), Length: Length(place))).ToArray();
            var end = 0;
            foreach (var place in Each("bufferViews"))
            {
                // Overwrites the old offset, which is why the old places were collected
                // beforehand. Lengths 10 and 6 come to lie at 0 and 12, and end becomes 20.
                place["byteOffset"] = end;
                end += Filled(Length(place));
            }
            if (end > 0) Description["buffers"]![0]!["byteLength"] = end;

            var text = JsonSerializer.SerializeToUtf8Bytes(Description);
            using var to = new BinaryWriter(file, Encoding.UTF8, leaveOpen: true);
            to.Write(from, 0, FileHead - sizeof(int));
            // The length of the whole file, heads and filling included: 101 bytes of text and a
            // body of 20 give 12 + 8 + 104 + 8 + 20 = 152.
            to.Write(FileHead + PieceHead + Filled(text.Length) + (end > 0 ? PieceHead + end : 0));
            to.Write(Filled(text.Length));
            to.Write("JSON"u8);
            // Spaces, because JSON allows them after its end.
            Fill(text, (byte)' ');
            if (end == 0) return;
            to.Write(end);
            to.Write("BIN\0"u8);
            foreach (var (at, length) in left) Fill(from.AsSpan(at, length), 0);

            void Fill(ReadOnlySpan<byte> bytes, byte with)
            {
                to.Write(bytes);
                for (var i = bytes.Length; i < Filled(bytes.Length); i++) to.Write(with);
            }
        }

        /// <summary>All begins at whole fours.</summary>
        static int Filled(int length) => (length + 3) & ~3;

        int Start(JsonObject place) => body + ((int?)place["byteOffset"] ?? 0);
        static int Length(JsonObject place) => (int)place["byteLength"]!;
        ReadOnlySpan<byte> At(JsonObject place) => from.AsSpan(Start(place), Length(place));

        IEnumerable<JsonObject> Each(string list) => (Description[list] as JsonArray ?? []).Cast<JsonObject>();

        IEnumerable<JsonObject> Each(string list, string within) =>
            Each(list).SelectMany(one => ((JsonArray)one[within]!).Cast<JsonObject>());

        /// <summary>Of those with the same key. Says which number each has now.</summary>
        int[] LeaveOne(string list, Func<JsonObject, string> key)
        {
            if (Description[list] is not JsonArray left) return [];
            var all = Each(list).ToArray();
            left.Clear();
            var numbers = new Dictionary<string, int>();
            // Keys A, B, A leave A and B in the list and return 0, 1, 0. The list was emptied
            // first, as a JSON node can't be added while it still has a parent.
            return Array.ConvertAll(all, one =>
            {
                var known = key(one);
                if (numbers.TryAdd(known, left.Count)) left.Add(one);
                return numbers[known];
            });
        }

        static void Renumber(JsonObject user, string name, int[] numbers)
        {
            // A user without this entry stays without it.
            if (user[name] is { } number) user[name] = numbers[(int)number];
        }
    }
}

using System.Text;

namespace Lorvex;

/// <summary>
/// How messages are written: field after field, little-endian, texts with their length first. Newer fields come last and
/// are read only while there is <see cref="PacketReader.More"/>.
/// </summary>
public static partial class LXNet
{
    /// <summary>Writes the body of one message.</summary>
    public delegate void Writer(BinaryWriter body);

    public static void Vec(this BinaryWriter body, Vector3 vector)
    {
        body.Write(vector.X);
        body.Write(vector.Y);
        body.Write(vector.Z);
    }

    public static Vector3 Vec(this BinaryReader body) => new(body.ReadSingle(), body.ReadSingle(), body.ReadSingle());

    static readonly Stack<PacketReader> readers = [];

    /// <summary>A reader for one body; it is used again for others.</summary>
    internal static Borrowed Borrow(ReadOnlySpan<byte> body) =>
        new((readers.TryPop(out var reader) ? reader : new PacketReader()).Take(body));

    internal readonly struct Borrowed(PacketReader reader) : IDisposable
    {
        public PacketReader It => reader;
        public void Dispose() => readers.Push(reader);
    }

    /// <summary>
    /// Reads what came over the network, one body after another. What is cut short, or holds a number that isn't one, ends
    /// in an exception: so nothing of that kind gets into the battle.
    /// </summary>
    public sealed class PacketReader() : BinaryReader(new MemoryStream(1536), Encoding.UTF8)
    {
        public const int UsualText = 64;
        public const int LongText = 512;

        public bool More => BaseStream.Position < BaseStream.Length;

        public PacketReader Take(ReadOnlySpan<byte> body)
        {
            BaseStream.SetLength(0);
            BaseStream.Write(body);
            BaseStream.Position = 0;
            return this;
        }

        public override float ReadSingle()
        {
            var number = base.ReadSingle();
            return float.IsFinite(number) ? number : throw new InvalidDataException("not a number");
        }

        public override double ReadDouble()
        {
            var number = base.ReadDouble();
            return double.IsFinite(number) ? number : throw new InvalidDataException("not a number");
        }

        /// <summary>May be no number at all: whoever takes it as it is looks himself.</summary>
        public float AsItIs() => base.ReadSingle();

        public Vector3 VecAsItIs() => new(AsItIs(), AsItIs(), AsItIs());

        /// <summary>Others see these texts too: who sends longer ones than his game does isn't heard.</summary>
        public string Text(int most = UsualText)
        {
            var text = ReadString();
            return text.Length <= most ? text : throw new InvalidDataException($"text of {text.Length} characters");
        }

        /// <summary>Metres; no battlefield reaches so far.</summary>
        const float Nowhere = 20_000;

        /// <summary>Where something shall happen or appear: soldiers sent beyond all maps would be lost there.</summary>
        public Vector3 Place()
        {
            var place = this.Vec();
            return place.Length() < Nowhere ? place : throw new InvalidDataException("no place on any map");
        }

        public byte[] Rest() => ReadBytes((int)(BaseStream.Length - BaseStream.Position));
    }
}

/*
 * Packs textures into blocks of 16 bytes for 4 by 4 pixels and checks what comes out again.
 * Pictures are drawn in code, packed by Packing, unpacked here by a decoder of the test's own and
 * compared byte by byte within a tolerance. One test works with files instead: packed data lies
 * beside its picture and must be refused once the two no longer belong together.
 */
using System.Buffers.Binary;

namespace Lorvex.Tests;

public sealed class PackingTests : IDisposable
{
    const int Size = 256;

    /// <summary>
    /// xUnit makes a new instance for each test, so each gets a folder of its own, and Dispose
    /// removes it.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("lx").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>Brown with green squares, soft shade over it, and a hole that fades in.</summary>
    static Texture Cloth()
    {
        var cloth = new Texture(Size, Size);
        for (var i = 0; i < Size * Size; i++)
        {
            var (x, y) = (i % Size, i / Size);
            var shade = 0.6f + 0.4f * MathF.Sin(x * 0.05f + y * 0.03f);
            // Squares of 24 pixels end on block borders at full size. At a quarter of the size
            // they are 6 wide, so there some blocks have to hold both colours.
            var color = (x / 24 + y / 24) % 2 == 0 ? new Vector3(120, 90, 60) : new Vector3(70, 110, 50);
            cloth.Pixels[i * 4] = (byte)(color.X * shade);
            cloth.Pixels[i * 4 + 1] = (byte)(color.Y * shade);
            cloth.Pixels[i * 4 + 2] = (byte)(color.Z * shade);
            // Alpha climbs from 0 to 254 at x = 127 and stays at 255 from there on.
            cloth.Pixels[i * 4 + 3] = (byte)Math.Min(x * 2, 255);
        }
        return cloth;
    }

    /// <summary>Of numbers green comes back from alpha, where it keeps more of itself.</summary>
    [Fact]
    public void PackedNumbersKeepTheirLight()
    {
        var wear = new Texture(Size, Size) { Linear = true, Loose = true };
        for (var i = 0; i < Size * Size; i++)
        {
            var (x, y) = (i % Size, i / Size);
            wear.Pixels[i * 4] = (byte)(x / 24 % 2 * 90);
            wear.Pixels[i * 4 + 1] = (byte)(127 + 120 * MathF.Sin(x * 0.02f));
            wear.Pixels[i * 4 + 2] = (byte)(127 + 120 * MathF.Sin(y * 0.03f));
        }
        // The two kinds of packing exclude each other for this texture: one keeps numbers, the
        // other a picture with its alpha.
        Assert.True(Packing.SuitsNumbers(wear) && !Packing.Suits(wear));
        var seen = Unpack(Packing.LevelsOf(wear)[0].Blocks, Size, Size);
        for (var i = 0; i < seen.Length; i += 4)
        {
            // Alpha has eight steps between ends of 8 bits, while colours have four steps between
            // ends of 5 or 6 bits. That is why green may be off by 3 here and red by 16.
            Assert.InRange(seen[i + 3], wear.Pixels[i + 1] - 3, wear.Pixels[i + 1] + 3);
            Assert.InRange(seen[i], wear.Pixels[i] - 16, wear.Pixels[i] + 16);
        }
    }

    [Fact]
    public void APackedPictureLooksTheSameAtEverySize()
    {
        var cloth = Cloth();
        var levels = Packing.LevelsOf(cloth);
        // Halving 256 down to 1 gives nine sizes. The last two are smaller than a block and still
        // fill one.
        Assert.Equal(9, levels.Count);
        foreach (var ((blocks, width, height), (pixels, _, _)) in levels.Zip(cloth.Levels()))
        {
            var seen = Unpack(blocks, width, height);
            var error = 0.0;
            var worst = 0;
            for (var i = 0; i < pixels.Length; i++)
            {
                var off = Math.Abs(pixels[i] - seen[i]);
                error += off;
                worst = Math.Max(off, worst);
            }
            // The average catches a picture that is poor all over, the worst value a single broken
            // block that the average would hide.
            Assert.True(error / pixels.Length < 8 && worst < 70, $"{width}: {error / pixels.Length:0.0} off, {worst} at worst");
        }
    }

    [Fact]
    public void WhatWasPackedForAnotherPictureIsNotUsed()
    {
        var file = Path.Combine(folder, "cloth.png");
        var cloth = Cloth();
        TextureFile.Write(file, cloth);
        // The length of the picture's file goes into the packed data, so the picture must be
        // written first.
        var packed = Packing.FileOf(cloth, (int)new FileInfo(file).Length)!;
        var beside = Path.ChangeExtension(file, Packing.Ending);
        File.WriteAllBytes(beside, packed);
        Assert.Equal((Size, Size), Packing.Measure(file));
        Assert.Equal(Packing.LevelsOf(cloth).Select(level => level.Blocks),
            Packing.LevelsOf(TextureFile.Read(file)).Select(level => level.Blocks));

        // half of it arrived
        File.WriteAllBytes(beside, packed[..^100]);
        // Null means that the packed file is not to be used, here because its end is missing.
        Assert.Null(Packing.Measure(file));

        // somebody put his own picture there, by chance as long as the old one
        File.WriteAllBytes(beside, packed);
        // The length still fits, so the time of the picture has to give it away.
        File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddHours(1));
        Assert.Null(Packing.Measure(file));
        File.SetLastWriteTimeUtc(file, DateTime.UtcNow);

        // or another one
        cloth.Pixels.AsSpan(0, 4000).Fill(77);
        TextureFile.Write(file, cloth);
        Assert.Null(Packing.Measure(file));
    }

    /// <summary>As GPUs do it.</summary>
    static byte[] Unpack(byte[] blocks, int width, int height)
    {
        var pixels = new byte[width * height * 4];
        for (var i = 0; i < width * height; i++)
        {
            var (x, y) = (i % width, i / width);
            // The number of blocks in a row is rounded up, so a picture 2 wide still has one. At a
            // width of 256 the pixel (5, 6) lies in block 1 * 64 + 1 = 65, at place 2 * 4 + 1 = 9
            // within it.
            var block = blocks.AsSpan((y / 4 * ((width + 3) / 4) + x / 4) * 16, 16);
            var place = y % 4 * 4 + x % 4;
            // The first 8 bytes hold two ends of alpha and then 3 bits for each of the 16 places.
            var alpha = BinaryPrimitives.ReadUInt64LittleEndian(block);
            var high = (int)(alpha & 255);
            var low = (int)(alpha >> 8 & 255);
            var step = (int)(alpha >> (16 + place * 3) & 7);
            // The order of the ends chooses the scale. If the first is greater, six values lie
            // between them: 200 and 60 with step 2 give (6 * 200 + 60) / 7 = 180. Otherwise there
            // are four between, and steps 6 and 7 mean 0 and 255.
            pixels[i * 4 + 3] = (byte)(step == 0 ? high : step == 1 ? low : high > low ? ((8 - step) * high + (step - 1) * low) / 7
                : step < 6 ? ((6 - step) * high + (step - 1) * low) / 5 : step == 6 ? 0 : 255);

            var colors = BinaryPrimitives.ReadUInt64LittleEndian(block[8..]);
            // This is the share of the first colour, which sits in the lowest 16 bits, so Lerp
            // starts from the second.
            var share = (colors >> (32 + place * 2) & 3) switch { 0 => 1, 1 => 0, 2 => 2 / 3f, _ => 1 / 3f };
            var color = Vector3.Lerp(Wide(colors >> 16), Wide(colors), share);
            pixels[i * 4] = (byte)color.X;
            pixels[i * 4 + 1] = (byte)color.Y;
            pixels[i * 4 + 2] = (byte)color.Z;
        }
        return pixels;
    }

    /// <summary>
    /// Spreads 5, 6 and 5 bits over 0 to 255. The masks drop all higher bits, so callers may pass
    /// the whole number, shifted.
    /// </summary>
    static Vector3 Wide(ulong packed) => new((packed >> 11 & 31) * 255 / 31f, (packed >> 5 & 63) * 255 / 63f, (packed & 31) * 255 / 31f);
}

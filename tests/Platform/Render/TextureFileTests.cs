using SkiaSharp;

namespace Lorvex.Tests;

public sealed class TextureFileTests : InWorld
{
    /// <summary>Many programs save a picture without colours as one of a single channel: it would be drawn red.</summary>
    [Theory]
    [InlineData("grey.png", SKEncodedImageFormat.Png)]
    [InlineData("grey.jpg", SKEncodedImageFormat.Jpeg)]
    public void AGreyFileHasAllColours(string name, SKEncodedImageFormat format)
    {
        using var picture = new SKBitmap(new SKImageInfo(16, 16, SKColorType.Gray8, SKAlphaType.Opaque));
        picture.Erase(new SKColor(128, 128, 128));
        using (var file = File.Create(OwnResource(name))) Assert.True(picture.Encode(file, format, 100));
        Assert.Equal([128, 128, 128, 255], TextureFile.Read(OwnResource(name)).Pixels[..4]);
    }
}

namespace Lorvex.Tests;

/// <summary>A canvas that somebody brings along in the game's older look.</summary>
public sealed class RestyleTests : InWorld
{
    readonly ScreenCanvas canvas;

    public RestyleTests() => canvas = LXUi.Canvas(new Node(), "Old", 0);

    CanvasImage Image(string sprite = "", float width = 200, float height = 60, Color? color = null)
    {
        var image = LXUi.Part(canvas.Node, "Image").Place(default, default, new(width, height)).Node.Add<CanvasImage>();
        image.Color = color ?? Color.White;
        if (sprite != "") image.Sprite = new Sprite(new Texture(8, 8)) { Name = sprite };
        return image;
    }

    void Renew()
    {
        canvas.Node.Add<LXUiRestyle>();
        Frames();
    }

    [Fact]
    public void OldColoursBecomeTodaysAndKeepTheirAlpha()
    {
        var panel = Image(color: new(0.045f, 0.052f, 0.06f, 0.5f));
        var nearly = Image(color: new(0.05f, 0.06f, 0.07f));
        var other = Image(color: new(0.06f, 0.052f, 0.06f));
        Renew();
        Assert.Equal(LXUiSkin.Panel.WithAlpha(0.5f), panel.Color);
        Assert.Equal(LXUiSkin.Panel.WithAlpha(1), nearly.Color);
        Assert.Equal(new Color(0.06f, 0.052f, 0.06f), other.Color);
    }

    [Fact]
    public void RoundedShapesAreCutLikeAllPanels()
    {
        var (round, wide) = (Image("Pill", 80, 80), Image("Pill"));
        var bar = Image("Rounded");
        bar.Kind = ImageKind.Filled;
        Renew();
        Assert.Equal((LXUiSkin.Circle, ImageKind.Simple), (round.Sprite, round.Kind));
        Assert.Equal((LXUiSkin.Chamfer(64, 6), ImageKind.Sliced), (wide.Sprite, wide.Kind));
        Assert.Equal((LXUiSkin.Chamfer(), ImageKind.Filled), (bar.Sprite, bar.Kind));
    }

    [Fact]
    public void TextsGetTheGamesFontsAndOnesThatHaveThemStay()
    {
        var amber = new Color(0.95f, 0.7f, 0.25f);
        var (old, ours) = (LXUi.Part(canvas.Node, "Text").Node.Add<CanvasText>(), LXUi.Part(canvas.Node, "Text").Node.Add<CanvasText>());
        old.Style = new() { Bold = true, Italic = true, Text = amber };
        ours.Style = new() { Font = LXUiSkin.Font, Text = amber };
        Renew();
        Assert.Equal(new Style { Font = LXUiSkin.FontBold, Italic = true, Text = LXUiSkin.Accent }, old.Style);
        Assert.Equal(amber, ours.Style.Text);
    }

    [Fact]
    public void WhatComesLaterIsRenewedWithinAMoment()
    {
        Renew();
        var late = Image(color: new(0.11f, 0.125f, 0.14f));
        Frames(65);
        Assert.Equal(LXUiSkin.PanelLight.WithAlpha(1), late.Color);
    }
}

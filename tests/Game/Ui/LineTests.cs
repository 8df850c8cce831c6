namespace Lorvex.Tests;

public sealed class LineTests : InWorld
{
    /// <summary>Of all of them: only one has room there.</summary>
    static readonly Rect usual = new(100, 400, 200, 50);

    sealed class Screen : Component
    {
        /// <summary>In the order in which they are drawn.</summary>
        public LXLine[] Lines = [];

        public readonly Dictionary<(LXLine, GuiPass), Rect> Seen = [];

        protected override void DrawGui()
        {
            foreach (var line in Lines) Seen[(line, Gui.Pass)] = line.Place(usual);
        }
    }

    readonly Screen screen;
    readonly LXLine first = new(), second = new(), third = new(), button = new() { Firm = true };

    public LineTests() => screen = new Node().Add<Screen>();

    /// <summary>How far each stands above its usual place, once they have made room.</summary>
    float[] Lifted(params LXLine[] drawn)
    {
        screen.Lines = drawn;
        for (var i = 0; i < 3; i++)
        {
            Frames();
            Gui.RunScreens(drawing: false);
        }
        return [.. drawn.Select(line => usual.Y - screen.Seen[(line, GuiPass.Repaint)].Y)];
    }

    [Fact]
    public void WhoComesLaterStandsAboveAndNobodyElseMoves()
    {
        Assert.Equal([0], Lifted(first));
        Assert.Equal([0, 51], Lifted(first, second));
        // whoever is drawn first
        Assert.Equal([102, 51, 0], Lifted(third, second, first));
        Assert.Equal([51, 0], Lifted(third, second));
        Assert.Equal([0], Lifted(third));
    }

    [Fact]
    public void AButtonStaysWhereItIsPressed()
    {
        Assert.Equal([0, 51], Lifted(first, second));
        Assert.Equal([51, 102, 0], Lifted(first, second, button));
        // of two buttons the later one gives way too, and is pressed where it is seen
        var other = new LXLine { Firm = true };
        Assert.Equal([51, 102, 0], Lifted(other, first, button));
        Inject.Tap(Key.Mouse0);
        Lifted(other, first, button);
        Assert.Equal(screen.Seen[(other, GuiPass.Repaint)], screen.Seen[(other, GuiPass.PointerDown)]);
    }
}

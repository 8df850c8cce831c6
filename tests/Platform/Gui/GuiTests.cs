namespace Lorvex.Tests;

/// <summary>Screens as a hand meets them: clicks, keys and wheels go in, what was pressed comes out.</summary>
public sealed class GuiTests : InWorld
{
    sealed class Drawn : Component
    {
        public Action Draw = () => { };
        protected override void DrawGui() => Draw();
    }

    static void Screen(Action draw) => new Node("screen").Add<Drawn>().Draw = draw;

    /// <summary>Without a window the screens don't run by themselves.</summary>
    static void Pass(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            Frames();
            Gui.RunScreens(drawing: false);
        }
    }

    static void Click(float x, float y)
    {
        Inject.Click(new Vector2(x, Window.Height - y));
        Pass(2);
    }

    [Theory]
    [InlineData(0, 0, "second"), InlineData(-40, 0, "first"), InlineData(0, -55, "second")]
    public void OfOverlappingButtonsOnlyTheFrontmostIsPressed(float first, float second, string pressed)
    {
        var log = new List<string>();
        void Show(string name, float depth) => Screen(() =>
        {
            Gui.Depth = depth;
            if (Gui.Button(new Rect(100, 100, 200, 60), name)) log.Add(name);
        });
        Show("first", first);
        Show("second", second);
        Pass();
        Click(150, 130);
        Assert.Equal([pressed], log);
        Click(150, 170);
        Assert.Single(log);
    }

    /// <summary>Up it pulls the list, sideways the slider below it: never both.</summary>
    [Theory]
    [InlineData(0, -60, 60, 0), InlineData(120, 0, 0, 0.5f)]
    public void AListFollowsAFingerAndASliderOneThatGoesAside(float x, float y, float scrolled, float slid)
    {
        var position = Vector2.Zero;
        var value = 0f;
        Screen(() =>
        {
            using (Gui.Scroll(new Rect(0, 0, 300, 200), ref position, new Vector2(280, 1000)))
                Gui.Slider(new Rect(0, 100, 240, 80), ref value, 0, 1);
        });
        Pass();
        var from = new Vector2(10, Window.Height - 140);
        var way = new Vector2(x, -y);
        // a phone tells of a finger twice: as one, and as a mouse
        Inject.Point(from);
        Inject.Hold(Key.Mouse0, true);
        Inject.Touch(0, TouchPhase.Began, from);
        Pass();
        foreach (var share in (float[])[0.5f, 1])
        {
            Inject.Point(from + share * way);
            Inject.Touch(0, TouchPhase.Moved, from + share * way);
            Pass();
        }
        Inject.Touch(0, TouchPhase.Ended, from + way);
        Inject.Hold(Key.Mouse0, false);
        Pass(2);
        Assert.Equal(scrolled, position.Y);
        Assert.Equal(slid, value, 0.1f);
    }

    [Fact]
    public void WithinOneScreenTheButtonDrawnLastLiesInFront()
    {
        var log = "";
        Screen(() =>
        {
            if (Gui.Button(new Rect(0, 0, 400, 400), "behind")) log += "behind ";
            if (Gui.Button(new Rect(100, 100, 50, 50), "front")) log += "front ";
        });
        Pass();
        Click(120, 120);
        Click(20, 20);
        Assert.Equal("front behind ", log);
    }

    [Fact]
    public void APanelKeepsClicksFromWhatIsBehindIt()
    {
        var behind = 0;
        var canvas = 0;
        var back = new Node("canvas").Add<ScreenCanvas>().Node;
        var whole = new Node("button", back).Add<CanvasPart>().Fill().Node;
        whole.Add<CanvasImage>();
        whole.Add<CanvasButton>().Pressed = () => canvas++;
        Screen(() => behind += Gui.Button(new Rect(0, 0, 300, 300), "behind") ? 1 : 0);
        Screen(() =>
        {
            Gui.Depth = -50;
            using var panel = Gui.Area(new Rect(0, 0, 200, 200), Skin.Box);
        });
        Pass();
        Click(100, 100);
        Assert.Equal((0, 0), (behind, canvas));
        Click(250, 250);
        Assert.Equal((1, 0), (behind, canvas));
        Click(500, 500);
        Assert.Equal((1, 1), (behind, canvas));
    }

    [Fact]
    public void KeysDontReachBehindAScreen()
    {
        var log = "";
        var open = false;
        void Press(Key key)
        {
            Inject.Tap(key);
            Pass(2);
        }
        Gui.Walks = true;
        Screen(() => log += Gui.Button(new Rect(0, 0, 300, 60), "menu") ? "menu " : "");
        Screen(() =>
        {
            Gui.Depth = -50;
            if (!open) return;
            Gui.Backdrop(Color.Black);
            log += Gui.Button(new Rect(400, 400, 300, 60), "back") ? "back " : "";
        });
        Pass();
        Press(Key.Down);
        Press(Key.Return);
        open = true;
        Pass();
        Press(Key.Return);
        Press(Key.Up);
        Press(Key.Return);
        Press(Key.Up);
        Press(Key.Tab);
        Press(Key.Return);
        Assert.Equal("menu back back ", log);
        Gui.Walks = false;
    }

    /// <summary>Whatever shape the screen has, and whatever lies above it.</summary>
    [Fact]
    public void KeysBeginWhereACanvasSays()
    {
        var log = "";
        var canvas = new Node("canvas").Add<ScreenCanvas>().Node;
        void Show(string name, Vector2 anchor, bool first)
        {
            var part = new Node(name, canvas).Add<CanvasPart>().Place(anchor, default, new(200, 60)).Node;
            part.Add<CanvasImage>();
            part.Add(new CanvasButton { Pressed = () => log += name, First = first });
        }
        Show("corner", new(0, 1), first: false);
        Show("play", new(0.5f), first: true);
        Gui.Walks = true;
        Pass();
        Inject.Tap(Key.Down);
        Pass(2);
        Inject.Tap(Key.Return);
        Pass(2);
        Assert.Equal("play", log);
        Gui.Walks = false;
    }

    [Fact]
    public void AHeldKeyPressesAButtonOnce()
    {
        var pressed = 0;
        Gui.Walks = true;
        Screen(() => pressed += Gui.Button(new Rect(0, 0, 300, 60), "buy") ? 1 : 0);
        Pass();
        Inject.Tap(Key.Down);
        Pass(2);
        foreach (var again in (bool[])[false, true, true])
        {
            Input.Happen(new InputEvent(InputKind.KeyDown, Key.Return, Repeated: again));
            Gui.RunScreens(drawing: false);
            Pass();
        }
        Assert.Equal(1, pressed);
        Gui.Walks = false;
    }

    [Fact]
    public void ButtonsArePressedWhereTheyAreSeen()
    {
        var pressed = "";
        var seen = new Dictionary<string, Rect>();
        var scroll = Vector2.Zero;
        void Button(Rect room, string name)
        {
            if (Gui.Button(room, name)) pressed = name;
            if (Gui.Pass == GuiPass.Repaint) seen[name] = Gui.Visible(room);
        }
        Screen(() =>
        {
            using (Gui.Scroll(new Rect(100, 100, 200, 100), ref scroll, new Vector2(180, 1000)))
                for (var i = 0; i < 20; i++) Button(new Rect(0, i * 50, 180, 40), $"row {i}");
            using (Gui.Keep())
            {
                Gui.Turn(90, new Vector2(600, 300));
                Gui.Scale(2);
                Button(new Rect(300, 150, 100, 20), "turned");
            }
        });
        Pass();
        Inject.Point(new Vector2(150, Window.Height - 150));
        Inject.Scroll(-5);
        Pass(2);
        Assert.Equal(300, scroll.Y);

        Click(120, 110);
        Assert.Equal("row 6", pressed);
        // what the view hides can't be pressed, and says so
        Assert.Equal(0, seen["row 0"].Height);
        pressed = "";
        Click(120, 220);
        Assert.Equal("", pressed);

        // turned about its corner it hangs down to the left
        Click(580, 480);
        Assert.Equal("turned", pressed);
        Assert.Equal(new Rect(560, 300, 40, 200), new Rect(MathF.Round(seen["turned"].X), MathF.Round(seen["turned"].Y),
            MathF.Round(seen["turned"].Width), MathF.Round(seen["turned"].Height)));
    }

    [Fact]
    public void AFieldTakesOnlyWhatFitsAndIsAccepted()
    {
        var name = "";
        var port = "78";
        Screen(() =>
        {
            Gui.Field(new Rect(0, 0, 300, 50), ref name, longest: 8);
            Gui.Field(new Rect(0, 60, 300, 50), ref port, longest: 5, accepts: char.IsAsciiDigit);
        });
        Pass();
        Click(20, 20);
        Assert.True(Input.TextEntry);
        Device.Clipboard = "Олександр\nПетренко";
        Inject.Hold(Key.LeftControl, true);
        Inject.Tap(Key.V);
        Pass();
        Inject.Hold(Key.LeftControl, false);
        Pass();
        Assert.Equal("Олександ", name);

        // a letter with its accent goes at once; a family of four is one sign too
        name = "e\u0301👩‍👩‍👧‍👦";
        Inject.Tap(Key.End);
        Pass();
        foreach (var left in (string[])["e\u0301", ""])
        {
            Inject.Tap(Key.Backspace);
            Pass(2);
            Assert.Equal(left, name);
        }

        Inject.Tap(Key.Tab);
        Pass(2);
        Inject.Tap(Key.End);
        Inject.Type("2a7-99");
        Pass(2);
        Assert.Equal("78279", port);
        Inject.Tap(Key.Return);
        Pass(2);
        Assert.False(Input.TextEntry);
    }

    [Fact]
    public void AStrangersNameIsShownAsText()
    {
        const string name = "<size=300><color=#ff0000>\u202Eboss\u0007</color>\nadmin";
        var rich = new Style { Size = 20, Rich = true };
        var plain = Gui.Plain(name);
        Assert.Equal(Gui.Measure("x\nx", rich).Y, Gui.Measure("x\nx").Y);
        Assert.Equal(Gui.Measure("x", rich).Y, Gui.Measure(plain, rich).Y);
        Assert.True(Gui.Measure(plain, rich).X > Gui.Measure("<size=300><color=#ff0000>boss</color>", rich with { Rich = false }).X);
        Assert.True(Gui.Measure("<size=60>x</size>", rich).Y > 2 * Gui.Measure("x", rich).Y);
    }

    /// <summary>The second letter, or word, stands left of the first one; what is written from the left stays where it is.</summary>
    [Theory]
    [InlineData("שי", "י")]
    [InlineData("ששש יי", "יי")]
    [InlineData("Taras שי", "Taras י")]
    public void HebrewIsReadFromTheRight(string text, string left)
    {
        var setting = new Setting(Font.Default, 30);
        Assert.Contains(Letters.Of(text, setting).All, letter => MathF.Abs(letter.Pen - Letters.Of(left, setting).Width) < 0.1f);
        Assert.Equal(Letters.Of("ש", setting).Width + Letters.Of("י", setting).Width, Letters.Of("שי", setting).Width, 0.1f);
    }

    [Fact]
    public void NoTextOfTheGameHasEmptyBoxes()
    {
        var texts = new List<string> { "· • ° × … — − « » ‹ › ✕ ✚ ✓ ✔ ☑ ☐ ★ ○ ● ■ ▣ ▮ ▯ ◢ ▲ ▼ ▶ ▸ ↓ ↺ ↻ ⇡ ⇣ ⌖ ⚡ ⟲ ☠ ━ 🏆 🔒 📻",
            "Їжак, ґанок, щастя", "ที่นี่ไม่มีน้ำแข็ง" };
        foreach (var code in LXLang.Codes)
        {
            Prefs.Overlay("lx.lang", code);
            LXLang.Reload();
            foreach (var text in (string[])["SETTINGS", "Everything at once.", "Gunfire, explosions and hits.", "Fade when idle",
                "Reset all", "RELOAD"]) texts.Add(LXLang.T(text));
        }
        Prefs.Overlay("lx.lang", null);
        LXLang.Reload();

        var setting = new Setting(Font.Default, 30);
        foreach (var text in texts)
            foreach (var letter in Letters.Of(text, setting).All)
            {
                var sign = char.ConvertToUtf32(text, letter.At);
                var face = Font.Default.For(sign);
                var box = Enumerable.Range(0, 4).Select(quarter => GlyphPage.Find(face, 0, 30, quarter, false, false, 0));
                Assert.False(letter.Spot.Page != null && box.Contains(letter.Spot),
                    $"no sign for {char.ConvertFromUtf32(sign)} in \"{text}\"");
            }
    }

    /// <summary>Names come in any alphabet. Other texts and rubbish lie between finding a system's font and using it.</summary>
    [Fact]
    public void ASystemsFontStaysReadableForAsLongAsItIsUsed()
    {
        foreach (var family in SkiaSharp.SKFontManager.Default.FontFamilies)
        {
            if (Font.FromSystem(family) is not { } font) continue;
            GC.Collect();
            GC.WaitForPendingFinalizers();
            foreach (var name in (string[])["Taras", "漢字王", "राजा"])
                Assert.True(Letters.Of(name, new Setting(font, 30)).Width > 0, $"{family}: {name}");
        }
    }

    [Fact]
    public void LongTextsGoOnInTheNextLineAlsoWithoutBlanks()
    {
        var style = new Style { Size = 20, Wrap = true };
        var line = Gui.MeasureHeight("x", style, 1000);
        foreach (var text in (string[])["กระสุนปุ่มและเข็มทิศจะจางหายไม่กี่วินาทีหลังยิงรีโหลดหรือหันครั้งสุดท้ายแล้วกลับมาทันที",
            "Ammo, keys and compass fade out a few seconds after the last shot", new string('W', 60)])
        {
            var setting = new Setting(Font.Default, 20, Width: 200);
            var letters = Letters.Of(text, setting);
            Assert.True(letters.Lines.Length >= 2 && letters.Width <= 200, $"{letters.Lines.Length} lines, {letters.Width} wide: {text}");
            // an accent never begins a line
            Assert.All(letters.Lines, begins => Assert.NotEqual(System.Globalization.UnicodeCategory.NonSpacingMark,
                char.GetUnicodeCategory(text, begins.At)));
            Assert.Equal(letters.Lines.Length * line, Gui.MeasureHeight(text, style, 200));
        }
    }

    [Fact]
    public void LayoutsShareTheRoomThatIsLeft()
    {
        var places = new Dictionary<string, Rect>();
        var style = new Style { Size = 20, Margin = new Edges(0, 8, 0, 0) };
        void Note(string name) => places[name] = Gui.Last;
        Screen(() =>
        {
            using var area = Gui.Area(new Rect(100, 50, 600, 400), new Style { Padding = 10 });
            using (Gui.Row())
            {
                Gui.Label("title", style);
                Note("title");
                Gui.Spring();
                Gui.Button("back", style, (200, 58));
                Note("back");
            }
            using (Gui.Row())
                foreach (var tab in (string[])["one", "two or more", "three"])
                {
                    Gui.Button(tab, style, (0, 64));
                    Note(tab);
                }
            Gui.Spring();
            Gui.Label("foot", style, (0, 20));
            Note("foot");
        });
        Pass();
        Assert.Equal(new Rect(390, 10, 200, 58), places["back"]);
        Assert.Equal(10, places["title"].X);
        Assert.Equal(places["one"].Width, places["two or more"].Width, 0.1);
        Assert.Equal(590, places["three"].Right, 0.1);
        Assert.Equal(390, places["foot"].Bottom, 0.1);
    }

    [Fact]
    public void AFailingScreenLeavesTheOthersAsTheyWere()
    {
        var matrix = Matrix3x2.Identity;
        var color = Color.Clear;
        Screen(() =>
        {
            Gui.Scale(3);
            Gui.Color = Color.Black;
            using var area = Gui.Area(new Rect(0, 0, 100, 100));
            throw new InvalidOperationException("provoked");
        });
        Screen(() =>
        {
            matrix = Gui.Matrix;
            color = Gui.Color;
        });
        Pass();
        Assert.Equal((Matrix3x2.Identity, Color.White), (matrix, color));
    }

    [Fact]
    public void CanvasPartsStandWhereTheirAnchorsSay()
    {
        var canvas = new Node("canvas").Add<ScreenCanvas>().Node;
        var row = new Node("row", canvas).Add<CanvasPart>().Place(new(0, 0.5f), new(64, 100), new(620, 120));
        var label = new Node("label", row.Node).Add<CanvasPart>().Fill(left: 22, right: 22, bottom: 16);
        var poster = new Node("poster", canvas).Add<CanvasPart>().Fill();
        poster.Proportion = 1;
        poster.Covers = true;

        // 1280 x 720 pixels are 1920 x 1080 units
        var screen = new Rect(0, 0, 1920, 1080);
        var place = row.Inside(screen);
        Assert.Equal(new Rect(64, 380, 620, 120), place);
        Assert.Equal(new Rect(86, 380, 576, 104), label.Inside(place));
        Assert.Equal(new Rect(0, -420, 1920, 1920), poster.Inside(screen));

        var pressed = 0;
        row.Node.Add<CanvasImage>();
        row.Node.Add<CanvasButton>().Pressed = () => pressed++;
        Pass();
        Click(40, 290);
        Click(440, 330);
        Assert.Equal(1, pressed);

        var cover = new Node("cover").Add(new ScreenCanvas { Order = 5 });
        new Node("black", cover.Node).Add<CanvasPart>().Fill().Node.Add<CanvasImage>();
        Pass();
        Click(440, 330);
        Assert.Equal(1, pressed);
    }
}

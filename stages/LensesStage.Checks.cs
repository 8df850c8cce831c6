using System.Collections;
using SkiaSharp;

namespace Lorvex.Stages;

/// <summary>What eyes can't judge: pixels are read back and counted.</summary>
public sealed partial class LensesStage
{
    /// <summary>A white spot wanders through the bent glass to where the signs over the picture expect it.</summary>
    void CheckLens()
    {
        var from = new Texture(Wide, High) { MipMaps = false, Filter = TextureFilter.Nearest };
        var to = new Picture(Wide, High);
        var read = 0;
        var bend = new Material("Hidden/Lorvex/Bodycam");
        bend.Set("_Ring", 0);
        foreach (var (x, y) in new[] { (80, 90), (250, 30), (60, 150), (300, 90) })
        {
            Array.Clear(from.Pixels);
            for (var i = 0; i < 9; i++) from.Pixels.AsSpan(((y + i / 3 - 1) * Wide + x + i % 3 - 1) * 4, 4).Fill(255);
            from.Changed();
            Renderer.Copy(from, to, bend);
            ReadBack.Ask(to, pixels =>
            {
                var sum = Vector2.Zero;
                var weight = 0f;
                for (var i = 0; i < pixels.Length / 4; i++)
                    if (pixels[i * 4] > 128)
                    {
                        sum += new Vector2(i % Wide + 0.5f, i / Wide + 0.5f);
                        weight++;
                    }
                var wanted = LensBend.Bent(new Vector2((x + 0.5f) / Wide, (y + 0.5f) / High), (float)Wide / High, 1)
                    * new Vector2(Wide, High);
                read++;
                Check(weight > 0 && Vector2.Distance(sum / weight, wanted) < 1,
                    $"the lens shows {x}, {y} at {sum / weight}, not at {wanted}");
            });
        }
        ReadBack.Await();
        Check(read == 4, "bent pictures never came back");
    }

    /// <summary>Green lies 2 cm above red, for a kilometre and more; the eye takes in what touches the lashes, too.</summary>
    void CheckDepth()
    {
        var far = new Node("depth") { Position = new Vector3(0, 500, 0) };
        foreach (var (up, color) in new[] { (0f, Color.Hex(0xFF0000)), (0.02f, Color.Hex(0x00FF00)) })
        {
            var sheet = new Node("sheet", far) { LocalPosition = new Vector3(0, up, 1250), LocalRotation = Rotations.Euler(90, 0, 0),
                LocalScale = new Vector3(800, 2500, 1) }.Add<MeshRenderer>();
            sheet.Mesh = Shapes.Quad;
            sheet.Material = new Material("Unlit") { Color = color };
            sheet.Shadows = ShadowMode.Off;
            sheet.Node.Layer = 23;
        }
        var eye = new Node("depth eye", far).Add(new Camera
        {
            Near = 0.012f,
            Far = 2600,
            Layers = 1 << 23,
            Clear = CameraClear.Color,
            Enabled = false,
            Surroundings = new Surroundings(),
        });
        var seen = new Picture(Wide, High);
        foreach (var (height, pitch) in new[] { (1.7f, 0.5f), (40, 8), (200, 30) })
        {
            eye.Node.SetPose(far.Position + new Vector3(0, height, 0), Rotations.Euler(pitch, 0, 0));
            eye.Draw(seen);
            ReadBack.Ask(seen, pixels =>
            {
                var red = 0;
                var green = 0;
                for (var i = 0; i < pixels.Length; i += 4)
                    if (pixels[i] > 100) red++;
                    else if (pixels[i + 1] > 100) green++;
                Check(green > 5000 && red == 0, $"from {height} m the lower layer shines through in {red} of {red + green} pixels");
            });
        }
        ReadBack.Await();
        far.Destroy();
    }

    /// <summary>
    /// Macs' driver and old ones lack much of what this one has: lists of commands, depth from 1 to 0, the bending of clothes. Who plays
    /// there sees the same.
    /// </summary>
    const string OldDriver = "-lxoldgpu";

    /// <summary>Share of a picture's pixels: leaves and blades at a pixel's edge. A missing soldier would be ten times as many.</summary>
    const double MostOther = 0.002;

    void CheckOldDriver(string played)
    {
        Check(played.StartsWith("ok: "), $"with {OldDriver}: {played}");
        foreach (var name in (string[])["lenses", "warmth", "goggles", "bodycam"])
        {
            var other = OtherPixels(Path.Combine(Folder, name + ".png"), Path.Combine(Folder, "old-driver", name + ".png"));
            Check(other < MostOther, $"{other:0.00%} of {name} look otherwise with {OldDriver}");
            Result += $"; {other:0.000%}";
        }
        Result += $" look otherwise with {OldDriver}";
    }

    static double OtherPixels(string one, string other)
    {
        // of 255: one would see it
        const int Seen = 20;
        using var first = SKBitmap.Decode(one);
        using var second = SKBitmap.Decode(other);
        if (first == null || second == null || first.ByteCount != second.ByteCount) return 1;
        var (a, b) = (first.Bytes, second.Bytes);
        var count = 0;
        for (var green = 1; green < a.Length; green += first.BytesPerPixel)
            if (Math.Abs(a[green] - b[green]) > Seen) count++;
        return (double)count / (first.Width * first.Height);
    }

    /// <summary>Smoke lies behind a sight's glass, not over it.</summary>
    void CheckGlass()
    {
        var place = new Node("glass") { Position = new Vector3(0, 500, 0) };
        foreach (var (away, held, color) in new[] { (0.5f, true, Color.Hex(0x00FF00)), (5, false, Color.Hex(0xFF0000)) })
        {
            var sheet = new Node("sheet", place) { LocalPosition = new(0, 0, away), LocalScale = new(10) }.Add(new MeshRenderer
            {
                Mesh = Shapes.Quad,
                Material = new Material("Sprite") { Color = color.WithAlpha(0.9f) },
                Held = held,
            });
            sheet.Node.Layer = 23;
        }
        var eye = new Node("eye", place).Add(new Camera
        {
            Layers = 1 << 23,
            Clear = CameraClear.Color,
            Enabled = false,
            Surroundings = new Surroundings(),
        });
        var seen = new Picture(16, 16);
        eye.Draw(seen);
        ReadBack.Ask(seen, pixels =>
            Check(pixels[1] > 2 * pixels[0], $"what lies behind a held glass is drawn over it: {pixels[0]}, {pixels[1]}"));
        ReadBack.Await();
        place.Destroy();
    }

    /// <summary>
    /// Who comes back after a while wears his own colours, not those of others who came
    /// meanwhile; without his picture he is plain.
    /// </summary>
    IEnumerator CheckReturn()
    {
        var place = new Node("return") { Position = new Vector3(0, 500, 0) };
        var thing = new Node("thing", place) { Layer = 23, LocalPosition = new Vector3(0, 0, 2) }.Add<MeshRenderer>();
        var eye = new Node("eye", place).Add(new Camera
        {
            Layers = 1 << 23,
            Clear = CameraClear.Color,
            Enabled = false,
            Surroundings = new Surroundings(),
        });
        var seen = new Picture(16, 16);
        var blue = new Texture(4, 4);
        for (var i = 0; i < blue.Pixels.Length; i += 4)
        {
            blue.Pixels[i + 2] = 255;
            blue.Pixels[i + 3] = 255;
        }
        var red = new Material("Unlit") { Color = Color.Hex(0xFF0000) };
        var painted = new Material("Unlit") { Texture = blue };
        thing.Mesh = Shapes.Cube;

        Looks(red, 0xFF0000);
        Looks(painted, 0x0000FF);
        main.Enabled = false;
        Pictures.DrawOnlyAsked = false;
        yield return Wait.Seconds(9);
        main.Enabled = true;
        Pictures.DrawOnlyAsked = true;
        for (var i = 0; i < 200; i++)
        {
            thing.Material = new Material("Unlit") { Color = new Color(0, 1, i * 0.001f) };
            eye.Draw(seen);
        }
        Looks(red, 0xFF0000);
        blue.Destroy();
        Looks(painted, 0xFFFFFF);
        place.Destroy();

        void Looks(Material material, int color)
        {
            thing.Material = material;
            eye.Draw(seen);
            ReadBack.Ask(seen, pixels =>
            {
                var middle = (8 * 16 + 8) * 4;
                for (var channel = 0; channel < 3; channel++)
                    Check(pixels[middle + channel] > 128 == (color >> (16 - channel * 8) & 255) > 128,
                        $"#{color:X6} is drawn as {pixels[middle]}, {pixels[middle + 1]}, {pixels[middle + 2]}");
            });
            ReadBack.Await();
        }
    }

    /// <summary>What is missing or broken is seen, said once, and holds up nothing.</summary>
    void CheckStandIns()
    {
        var warnings = 0;
        void Count(LogLevel level, string text, string stack) => warnings += level == LogLevel.Information ? 0 : 1;
        Log.Written += Count;

        var place = new Node("stand-ins") { Position = new Vector3(0, 500, 0) };
        var broken = new Mesh { Positions = [default, new(0, 1, 0), new(1, 0, 0)], Parts = [[0, 1, 77, 5000]] };
        broken.Changed();
        foreach (var (x, mesh, material) in new[]
        {
            (-2f, Shapes.Cube, new Material("Lorvex/Nowhere")),
            (0, Shapes.Cube, new Material("Unlit") { Texture = Resources.Need<Texture>("Lorvex/nothing") }),
            (0, new Mesh(), new Material("Standard")), (0, broken, new Material("Standard")),
        })
        {
            new Node("thing", place) { LocalPosition = new Vector3(x, 0, 5) }.Add(new MeshRenderer
            {
                Mesh = mesh,
                Material = material,
            });
        }
        Resources.Need<Model>("Lorvex/nothing").Spawn(place).LocalPosition = new Vector3(2, 0, 5);
        foreach (var renderer in place.GetAllBelow<MeshRenderer>()) renderer.Node.Layer = 23;

        var eye = new Node("eye", place).Add(new Camera
        {
            Layers = 1 << 23,
            Clear = CameraClear.Color,
            FieldOfView = 25,
            Surroundings = new Surroundings(),
        });
        var seen = new Picture(90, 30);
        for (var i = 0; i < 2; i++) eye.Draw(seen);
        ReadBack.Ask(seen, pixels =>
        {
            Span<int> magenta = stackalloc int[3];
            for (var i = 0; i < pixels.Length; i += 4)
                if (pixels[i] > 200 && pixels[i + 1] < 60 && pixels[i + 2] > 200)
                    magenta[i / 4 % 90 / 30]++;
            Check(magenta[0] > 10 && magenta[1] > 10 && magenta[2] > 2,
                $"stand-ins fill {magenta[0]}, {magenta[1]} and {magenta[2]} pixels");
        });
        ReadBack.Await();

        // a camera whose picture is gone neither fills the screen nor stops the others
        seen.Destroy();
        eye.Target = seen;
        for (var i = 0; i < 2; i++) eye.Draw(seen);
        Log.Written -= Count;
        Check(warnings == 4, $"{warnings} warnings for 4 faults");
        place.Destroy();
    }
}

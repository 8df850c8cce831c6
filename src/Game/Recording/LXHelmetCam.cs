using System.Globalization;

namespace Lorvex;

/// <summary>A small camera on the player's helmet: it films his battle with its sound, and without what lies on his screen.</summary>
[Order(LXOrder.HelmetCamera), NoLayoutPass]
public sealed class LXHelmetCam : Component
{
    const int Height = 720;
    const int Narrowest = 960;
    const int Widest = 1792;

    // Degrees; metres.
    const float FieldOfView = 96;
    const float Near = 0.03f;
    const float Far = 350;
    const float Shadows = 22;

    const float Detail = 0.6f;

    /// <summary>How fast it follows his head.</summary>
    const float Follows = 14;

    /// <summary>From his eyes: right, up, ahead, in metres.</summary>
    static readonly Vector3 mount = new(0.135f, 0.055f, -0.035f);

    static readonly Color red = new(1, 0.15f, 0.1f), darkRed = new(0.5f, 0.08f, 0.05f);

    static readonly Style stamp = new() { Font = LXUiSkin.FontBold, Size = 22, Align = Align.MiddleRight };
    static readonly Style clock = new() { Font = LXUiSkin.FontBold, Size = 22, Align = Align.MiddleLeft };
    static readonly Style message = new() { Font = LXUiSkin.FontBold, Size = 24, Align = Align.MiddleCenter, Fits = true };

    /// <summary>So much longer a film may make the battle's frames, on average.</summary>
    const float MostLonger = 0.25f;

    /// <summary>Pictures after which a slow machine leaves one out, to know how long a frame takes without.</summary>
    const int Compares = 30;

    LXVideo? film;
    Camera? lens;

    /// <summary>Seconds that a frame takes without a picture for the film, and with one.</summary>
    float plain, filmed;

    double restsUntil;
    int pictures;
    bool took;
    Quaternion turn;

    public static bool Recording => World.First<LXHelmetCam>() is { film: not null };

    /// <summary>Behind the loading cover nobody has one on.</summary>
    static bool Worn => !LXLoader.Busy && LXBattle.Instance is { OnFoot.Soldier: { Alive: true } me } && me;

    protected override void Frame()
    {
        if (film != null && (!Worn || film.Over)) Stop();
        else if (Worn && LXActions.HelmetCam.Pressed && !LXPlaying.Is<LXPiloting>())
        {
            if (film != null) Stop();
            else Begin();
        }
    }

    void Begin()
    {
        film = LXVideo.Begin("helmetcam", LXVideo.WidthFor(Window.Width, Window.Height, Height, Narrowest, Widest), Height,
            Time.FrameCap < 1 ? 60 : Math.Clamp(Time.FrameCap, 30, 60), sound: true, Say);
        if (film == null) return;
        pictures = 0;
        took = false;
        turn = Camera.Main?.Node.Rotation ?? Quaternion.Identity;
        Say(LXLang.T("Recording the helmet camera (no HUD)"), 2);
    }

    string said = "";
    double saidUntil;

    void Say(string text, float seconds)
    {
        // who has left the battle sees other screens over this one
        if (!Worn && !LXRealism.DeadScreen)
        {
            LXNotice.Show(text);
            return;
        }
        said = text;
        saidUntil = Time.Unscaled + seconds;
    }

    void Stop()
    {
        film!.End();
        film = null;
    }

    protected override void Late()
    {
        if (film == null || Camera.Main is not { } eyes) return;
        // with his telephone or a drone, and while he gives a sign, his player sees him from outside: his helmet doesn't
        var outside = LXPlaying.Now is not (LXOnFoot or LXRiding) || LXEmote.SeesHimself;
        var (at, look) = outside && LXBattle.Instance is { OnFoot: { Soldier: { } me } onFoot }
            ? onFoot.Eyes.BeforeHisFace(me) : (eyes.Node.Position, eyes.Node.Rotation);
        turn = Quaternion.Slerp(turn, look, Smooth.Share(Follows, Time.UnscaledDelta));
        if (Rests() || !film.Due) return;
        took = true;
        pictures++;
        Aim(eyes, at + look * mount);
        lens!.Draw(film.Picture);
        Gui.Into(film.Picture, Stamp);
        film.Frame();
    }

    /// <summary>A machine that is too slow for the film's beat takes fewer pictures: the battle goes first.</summary>
    bool Rests()
    {
        const float Learns = 0.1f;
        const float LongestRest = 0.4f;
        ref var known = ref took ? ref filmed : ref plain;
        // the first picture takes long on any machine: much is made ready for it
        if (!took || pictures > 1) known += (Time.UnscaledDelta - known) * (known == 0 ? 1 : Learns);
        if (took) restsUntil = Time.Unscaled + MathF.Min(MathF.Max(filmed - plain, 0) / MostLonger - plain, LongestRest);
        took = false;
        return filmed > film!.Beat && (Time.Unscaled < restsUntil || pictures % Compares == 0 && pictures++ > 0);
    }

    void Aim(Camera eyes, Vector3 from)
    {
        if (!lens) lens = new Node("Helmet camera", Node).Add(new Camera { Enabled = false });
        lens!.CopyFrom(eyes);
        lens.Target = film!.Picture;
        lens.Viewport = new(0, 0, 1, 1);
        lens.Replacement = null;
        lens.Multisampled = false;
        lens.FieldOfView = FieldOfView;
        // flashes and cases are where his eyes see them on the weapon: his camera sees both together, too
        var narrower = LXVaskView.Now.Near.Narrower;
        lens.HeldFieldOfView = 2 * MathF.Atan(narrower * NearView.Half(FieldOfView)) * Angles.ToDegrees;
        lens.HeldAside = (1 - narrower) * new Vector2(mount.X, mount.Y);
        lens.Near = Near;
        lens.Far = MathF.Min(eyes.Far, Far);
        lens.ShadowDistance = Shadows;
        lens.Detail = eyes.Detail * Detail;
        lens.Node.SetPose(from, turn);
    }

    /// <summary>When it was, and whose camera: in the upper right corner of the film.</summary>
    void Stamp()
    {
        var name = LXNet.Me?.Name is { Length: > 0 } known ? known.ToUpperInvariant() : "SOLDIER";
        var serial = name.Aggregate(17u, static (sum, letter) => sum * 31 + letter) % 90_000_000 + 10_000_000;
        var now = DateTimeOffset.Now;
        var date = now.ToString("yyyy-MM-dd 'T'HH:mm:ss ", CultureInfo.InvariantCulture)
            + now.ToString("zzz", CultureInfo.InvariantCulture).Replace(":", "");
        var right = film!.Picture.Width - 22;
        const float Logo = 23;
        var logo = new Rect(right - Gui.Measure(date, stamp).X - 10 - Logo, 26, Logo, Logo);
        Gui.Draw(logo.Moved(2, 2), Peak, Color.Black.WithAlpha(0.55f));
        Gui.Draw(logo, Peak, Color.White);
        foreach (var (line, text) in new[] { date, $"LORVEX BODY 3 X{serial}" }.Index())
        {
            var room = new Rect(0, 24 + line * 29, right, 29);
            Gui.Label(room with { X = 2, Y = room.Y + 2 }, text, stamp, Color.Black.WithAlpha(0.6f));
            Gui.Label(room, text, stamp, Color.White);
        }
    }

    /// <summary>A mountain with a dark foot, beside the date.</summary>
    static Sprite Peak => peak ? peak! : peak = LXUiSkin.Draw("LX film peak", 64, 64, default, static (x, y) =>
    {
        // how far a place lies below the slopes that meet so high above the middle
        static float Under(float x, float y, float half, float high) => high * (1 - MathF.Abs(x - 32) / half) - y;
        return MathF.Min(Under(x, y, 32, 64), -Under(x, y, 12.8f, 27)) / 2;
    });

    static Sprite? peak;

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || LXGameMaster.On) return;
        var width = Gui.ScaleTo(1080);
        if (Time.Unscaled < saidUntil)
        {
            // who dies reads where his last film lies
            if (LXRealism.DeadScreen) Gui.Depth = LXDepth.NextLife;
            var line = new Rect(width / 2 - 400, 0.22f * 1080, 800, 38);
            Gui.Fill(line, Color.Black.WithAlpha(0.5f));
            Gui.Label(line, said, message);
        }
        if (film == null) return;
        var box = new Rect(width / 2 - 560, 22, 190, 40);
        Gui.Fill(box, Color.Black.WithAlpha(0.5f));
        Gui.Fill(new Rect(box.X + 12, box.Y + 12, 16, 16), (int)(film.Elapsed * 2) % 2 == 0 ? red : darkRed);
        Gui.Label(new Rect(box.X + 38, box.Y, 150, 40), $"REC {film.Length}", clock, Color.White);
    }
}

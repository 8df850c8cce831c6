using System.Globalization;

namespace Lorvex;

/// <summary>A small camera on the player's helmet: it films his battle with its sound, and without what lies on his screen.</summary>
[Order(10010), NoLayoutPass]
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

    static bool Worn => LXBattle.Instance is { OnFoot.Soldier: { Alive: true } me } && me;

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
            Time.FrameCap < 1 ? 60 : Math.Clamp(Time.FrameCap, 30, 60), sound: true);
        if (film == null) return;
        pictures = 0;
        took = false;
        turn = Camera.Main?.Node.Rotation ?? Quaternion.Identity;
        LXNotice.Show("Recording the helmet camera (no HUD)");
    }

    void Stop()
    {
        film!.End();
        film = null;
    }

    protected override void Late()
    {
        if (film == null || Camera.Main is not { } eyes) return;
        // with his telephone, and while he gives a sign, his player sees him from outside: his helmet doesn't
        var (at, look) = (LXPlaying.Is<LXPhoning>() || LXEmote.SeesHimself) && LXBattle.Instance is { OnFoot: { Soldier: { } me } onFoot }
            ? onFoot.Eyes.BeforeHisFace(me) : (eyes.Node.Position, eyes.Node.Rotation);
        turn = Quaternion.Slerp(turn, look, Smooth.Share(Follows, Time.UnscaledDelta));
        if (Rests() || !film.Due) return;
        took = true;
        pictures = pictures + 1;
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
        if (!lens)
        {
            lens = new Node("Helmet camera", Node).Add<Camera>();
            lens.Enabled = false;
        }
        lens!.CopyFrom(eyes);
        lens.Target = film!.Picture;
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
        foreach (var (line, text) in new[] { "▲ " + date, $"LORVEX BODY 3 X{serial}" }.Index())
        {
            var room = new Rect(0, 18 + line * 29, film!.Picture.Width - 22, 29);
            Gui.Label(room with { X = 2, Y = room.Y + 2 }, text, stamp, Color.Black.WithAlpha(0.6f));
            Gui.Label(room, text, stamp, Color.White);
        }
    }

    protected override void DrawGui()
    {
        if (film == null || Gui.Pass != GuiPass.Repaint || LXGameMaster.On) return;
        var box = new Rect(Gui.ScaleTo(1080) / 2 - 560, 22, 190, 40);
        Gui.Fill(box, Color.Black.WithAlpha(0.5f));
        Gui.Fill(new Rect(box.X + 12, box.Y + 12, 16, 16), (int)(film.Elapsed * 2) % 2 == 0 ? red : darkRed);
        Gui.Label(new Rect(box.X + 38, box.Y, 150, 40), $"REC {film.Length}", clock, Color.White);
    }
}

namespace Lorvex;

/// <summary>The ground as a camera high above it sees it.</summary>
public sealed partial class LXMap
{
    const int Pixels = 1024;

    /// <summary>Ground around what is played on, in metres; and what is shown without a field.</summary>
    const float Margin = 15, WithoutField = 300;

    /// <summary>Above the highest ground, in metres.</summary>
    const float EyeAbove = 200;

    const double PictureSeconds = 3, ForOthersSeconds = 6;

    static Picture? picture;

    Camera? eye;
    double nextPicture, nextFront;

    /// <summary>None before the first was taken.</summary>
    public static Texture? MapTexture => picture;

    void KeepUp()
    {
        // it is new when he takes it out
        if (Open && (Time.Unscaled >= nextPicture || lifted == 0))
        {
            nextPicture = Time.Unscaled + PictureSeconds;
            TakePicture(Whole);
        }
        if (Time.Unscaled < nextFront && !(Open && lifted == 0)) return;
        nextFront = Time.Unscaled + (Open ? FrontSeconds : QuietFrontSeconds);
        if (areaKnown || Open) DrawFrontLine();
    }

    /// <summary>For small maps on other screens: not too old.</summary>
    public static void KeepFresh()
    {
        if (!inst || Open || Time.Unscaled < inst!.nextPicture) return;
        inst.nextPicture = Time.Unscaled + ForOthersSeconds;
        inst.TakePicture(Whole);
    }

    void FindArea()
    {
        if (areaKnown || !battle) return;
        var ground = LXTrenchField.CityArea;
        if (!LXTrenchField.Active)
        {
            ground = Bounds.None;
            for (var side = 0; side < 2; side++) ground.Add(Bounds.Around(battle!.BasePoint(side), new(WithoutField)));
        }
        Show(ground);
    }

    /// <summary>A square, with some ground around it.</summary>
    internal static void Show(Bounds ground)
    {
        var size = ground.Size;
        var across = MathF.Max(size.X, size.Z) + 2 * Margin;
        (area, areaKnown) = (Bounds.Around(ground.Centre, new(across, size.Y, across)), true);
    }

    static Picture Whole => picture ? picture! : picture = (Picture)new Picture(Pixels, Pixels) { Name = "LX map" }.Keep();

    internal void TakePicture(Picture into)
    {
        FindArea();
        if (!eye)
        {
            eye = new Node("LX map camera", Node).Add<Camera>();
            (eye.Enabled, eye.Orthographic, eye.Multisampled, eye.ShadowDistance) = (false, true, false, 0);
            (eye.Clear, eye.Background) = (CameraClear.Color, new Color(0.12f, 0.13f, 0.12f));
        }
        var (centre, half) = (area.Centre, area.Size / 2);
        eye!.Node.SetPose(centre with { Y = area.Max.Y + EyeAbove }, Rotations.Euler(90, 0, 0));
        (eye.OrthographicSize, eye.Near, eye.Far) = (half.X, 1, 2 * half.Y + EyeAbove + 50);

        // on a map it is always a clear noon
        var air = Surroundings.Scene;
        var fog = air.Fog;
        air.Fog = FogKind.None;
        LXWeather.BeginMapRender();
        try
        {
            eye.Draw(into);
        }
        finally
        {
            LXWeather.EndMapRender();
            air.Fog = fog;
        }
    }
}

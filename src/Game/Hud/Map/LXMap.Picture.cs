using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>The ground as a camera high above it sees it. Each frame adds a piece, so that nobody feels it.</summary>
public sealed partial class LXMap
{
    const int Pixels = 1024;

    // Along each side.
    internal const int Across = 4;
    internal const int Pieces = Across * Across;

    // Ground around what is played on, in metres; and what is shown without a field.
    const float Margin = 15;
    const float WithoutField = 300;

    /// <summary>Above the highest ground, in metres.</summary>
    const float EyeAbove = 200;

    /// <summary>What the ground's shader calls a map.</summary>
    const float GroundOfMaps = 2;

    const double PictureSeconds = 3;
    const double ForOthersSeconds = 6;

    // Before he takes it out for the first time its pieces are drawn now and then, in seconds, each until the GPU has all that is on it,
    // but at most so many times.
    const double AheadSeconds = 0.25;
    const int AheadTimes = 20;

    static Picture? picture;

    Camera? eye;
    double nextPicture, nextFront;

    /// <summary>So many pieces are of today; the others show what was there before.</summary>
    int pieces = Pieces;

    /// <summary>Pieces that are ready before he takes it out, and how often the next one was drawn.</summary>
    int ahead, again;

    /// <summary>A house or a wood isn't on it yet.</summary>
    bool lacking = true;

    /// <summary>All that it shows is on it.</summary>
    internal static bool Whole => inst is { lacking: false, pieces: Pieces };

    double nextAhead;

    /// <summary>He takes it out for the first time: it has to be whole when it is up.</summary>
    bool hurried;

    /// <summary>All of this battlefield is on it: what has changed since comes piece by piece, without haste.</summary>
    bool known;

    // Where a processor draws, a piece takes so long that one would feel it: then no more than one comes in a frame, and the next only
    // after so many times as long.
    const float LongFrame = 0.04f;
    const float Rests = 8;

    double nextPiece;

    // A piece was drawn in the last frame; and how long the last such frame took, in seconds.
    bool drew;
    float took;

    /// <summary>It still shows the battlefield before.</summary>
    bool old;

    /// <summary>None before the first was taken.</summary>
    public static Texture? MapTexture => picture;

    /// <param name="takenOut">In this frame.</param>
    void KeepUp(bool takenOut)
    {
        if (drew) took = Time.UnscaledDelta;
        drew = false;
        if (takenOut || Open && pieces == Pieces && (lacking || Time.Unscaled >= nextPicture)) BeginPicture(PictureSeconds);
        hurried = takenOut && !known || hurried && pieces < Pieces;
        var due = hurried && took < LongFrame ? (int)(Pieces * MathF.Min(lifted / Readable, 1)) : 0;
        if (pieces < Pieces)
        {
            if (!known || Time.Unscaled >= nextPiece) AddPieces(Math.Max(due - pieces, 1));
        }
        else if (!Open && ahead < Pieces && Time.Unscaled >= nextAhead && !LXScene.Bunker && !Pictures.DrawOnlyAsked) LookAhead();

        if (Time.Unscaled < nextFront && !takenOut) return;
        nextFront = Time.Unscaled + (Open ? FrontSeconds : QuietFrontSeconds);
        if (Now.AreaKnown || Open) DrawFrontLine();
    }

    void LookAhead()
    {
        nextAhead = Time.Unscaled + AheadSeconds;
        pieces = ahead;
        AddPieces(1);
        if (pieces > ahead && !eye!.Lacked || ++again == AheadTimes)
        {
            ahead++;
            again = 0;
        }
        pieces = Pieces;
    }

    /// <summary>For small maps on other screens: not too old.</summary>
    public static void KeepFresh()
    {
        if (inst && !Open && (Time.Unscaled >= inst!.nextPicture || inst.lacking && inst.pieces == Pieces))
            inst.BeginPicture(ForOthersSeconds);
    }

    void BeginPicture(double lasts)
    {
        known = ahead == Pieces || !lacking && (known || pieces == Pieces);
        pieces = 0;
        lacking = false;
        nextPicture = Time.Unscaled + lasts;
    }

    void FindArea()
    {
        if (Now.AreaKnown || !battle) return;
        var ground = LXTrenchField.CityArea;
        if (!LXTrenchField.Now.Active)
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
        Now.Area = Bounds.Around(ground.Centre, new(across, size.Y, across));
        Now.AreaKnown = true;
    }

    void AddPieces(int count)
    {
        FindArea();
        if (!picture) picture = (Picture)new Picture(Pixels, Pixels) { Name = "LX map" }.Keep();
        if (!eye)
        {
            eye = new Node("LX map camera", Node).Add(new Camera
            {
                Enabled = false,
                Orthographic = true,
                Multisampled = false,
                ShadowDistance = 0,
                Patient = true,
                Clear = CameraClear.Color,
                Background = new Color(0.12f, 0.13f, 0.12f),
                // a metre is two pixels
                Detail = 0.3f,
                // soldiers have their signs, and the enemy's are not to be found here
                Layers = ~(1u << LXLayers.Soldiers),
            });
        }
        // on a map it is always a clear noon, and nobody sees how rough the soil is
        var air = Surroundings.Scene;
        var fog = air.Fog;
        var rough = air.Get("_LXGroundCheap");
        air.Fog = FogKind.None;
        air.Set("_LXGroundCheap", GroundOfMaps);
        LXWeather.BeginMapRender();
        try
        {
            if (old) Wipe();
            for (; count > 0 && pieces < Pieces && Ready(pieces); count--)
            {
                DrawPiece(pieces++);
                lacking |= eye.Lacked;
                drew = true;
                nextPiece = Time.Unscaled + Math.Max(PictureSeconds / Pieces, Rests * took);
            }
        }
        finally
        {
            LXWeather.EndMapRender();
            air.Fog = fog;
            air.Set("_LXGroundCheap", rough);
        }
    }

    void Wipe()
    {
        old = false;
        var all = eye!.Layers;
        eye.Layers = 0;
        // last from above the first: there the camera asks next whether the ground is ready
        for (var i = Pieces; --i >= 0;) DrawPiece(i);
        eye.Layers = all;
    }

    /// <summary>
    /// Nobody has seen most of the ground when he takes out his map for the first time: its pieces come as soon as the GPU has it.
    /// </summary>
    [MethodImpl(Code.CalledOnce)]
    bool Ready(int piece)
    {
        // whoever wants a picture of this frame wants all of it
        if (Pictures.DrawOnlyAsked) return true;
        var area = Now.Area;
        var side = area.Size.X / Across;
        var (left, low) = (area.Min.X + piece % Across * side, area.Min.Z + piece / Across * side);
        var ready = true;
        foreach (var ground in World.All<LXGround>())
            if (ground.WorldBounds is var at && at.Max.X > left && at.Min.X < left + side && at.Max.Z > low && at.Min.Z < low + side)
                ready &= ground.Approach(eye!);
        return ready;
    }

    internal void DrawPiece(int piece)
    {
        var area = Now.Area;
        var (x, z) = (piece % Across, piece / Across);
        var half = area.Size / 2;
        var side = area.Size.X / Across;
        eye!.Node.SetPose(new(area.Min.X + (x + 0.5f) * side, area.Max.Y + EyeAbove, area.Min.Z + (z + 0.5f) * side),
            Rotations.Euler(90, 0, 0));
        eye.OrthographicSize = side / 2;
        eye.Near = 1;
        eye.Far = 2 * half.Y + EyeAbove + 50;
        eye.Viewport = new Vector4(x, z, 1, 1) / Across;
        eye.Draw(picture!);
    }
}

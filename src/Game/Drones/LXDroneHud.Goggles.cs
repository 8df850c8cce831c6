namespace Lorvex;

/// <summary>The plain white letters in a racing pilot's goggles: volts, amperes, radio, horizon.</summary>
public sealed partial class LXDroneHud
{
    /// <summary>Of a hundred: a link below this is worth a warning.</summary>
    const float Weak = 45;

    const float Line = 6.5f;
    const float Left = 56;

    static readonly Font mono = Resources.Get<Font>("Lorvex/Fonts/DejaVuSansMono") ?? LXUiSkin.Font;

    static readonly Style
        letters = new() { Font = mono, Size = 4.4f, Align = Align.MiddleLeft, Text = white, Outline = Color.Black.WithAlpha(0.8f),
            OutlineWidth = 0.32f },
        centred = letters with { Align = Align.MiddleCenter },
        menu = letters with { Size = 3.4f };

    static readonly Color faint = Color.White.WithAlpha(0.55f), chosen = new(0.35f, 0.9f, 0.35f, 0.95f),
        locked = new(0.35f, 1, 0.4f, 0.95f), records = new(1, 0.25f, 0.2f);

    /// <summary>The goggles' menu, which nobody opens in flight: in Russian and Ukrainian, and where each word stands.</summary>
    static readonly (float X, string Russian, string Ukrainian)[] words =
        [(0.22f, "Запись", "Запис"), (0.43f, "Темп.", "Темп."), (0.5f, "Загр.", "Завант."), (0.6f, "Вкл. темп.", "Увім. темп."),
            (0.735f, "Станд.", "Станд.")];

    /// <summary>Where the right column begins: its longest line just fits.</summary>
    const float Right = 0.82f;

    readonly Reading pack = new("{0:0.0}V", 0.1f), cell = new("{0:0.00}V", 0.01f), amperes = new("{0:0.0} A", 0.1f),
        used = new("{0:0} mAh"),
        share = new("{0:0} %"), link = new("RXg: {0:0}"), rate = new("FPS: {0:0}"), nosePitch = new("pitch: {0:0.0}", 0.1f),
        throttleRu = new("газ: {0:0} %");

    /// <summary>Whose milliampere-hours these are, by its number.</summary>
    long counted;
    float usedMah, frames = 40;

    void Goggles(LXDrone drone)
    {
        if (counted != drone.Id)
        {
            counted = drone.Id;
            usedMah = 0;
        }
        frames += 0.05f * (1 / MathF.Max(Time.UnscaledDelta, 0.001f) - frames);
        var throttle = LXFpv.LocalAcro(drone, out _, out var stick) ? stick
            : Math.Clamp(0.5f + 0.5f * drone.Stick.Y + (drone.Boost ? 0.3f : 0), 0, 1);
        var current = throttle * 38 + 4 + drone.Velocity.Length() * 0.25f;
        usedMah += Time.UnscaledDelta * current * 1000 / 3600 * 0.35f;
        // four cells, which sag under load
        var volts = 14.2f + 2.6f * drone.Battery - 0.012f * current;
        var weak = drone.Link.Quality < Weak;

        Gui.Label(new Rect(width / 2 - 22.6f, 4, 24, 6), pack.Of(volts), centred);
        Gui.Label(new Rect(width / 2 - 1.4f, 4, 24, 6), cell.Of(volts / 4), centred);
        if (weak && Time.Unscaled % 0.8 < 0.55)
            Gui.Label(new Rect(0, 40, width, 6), Own(drone, "Слабый сигнал", "Слабкий сигнал"), centred);
        Horizon();

        // the pin is out as soon as it moves
        var armed = drone.Velocity.Length() > 3;
        Row(0.05f, 0, armed ? Own(drone, "Чека: нет", "Чека: ні") : Own(drone, "Чека: да", "Чека: так"));
        Row(0.05f, 1, weak ? "link-lo" : "link-ok");
        Row(0.05f, 2.4f, weak ? link.Of(drone.Link.Quality) : "RXg: --");
        Row(0.05f, 3.4f, "TXg: --");
        Row(Right, 0, amperes.Of(current));
        Row(Right, 1, used.Of(usedMah));
        Row(Right, 2, share.Of(drone.Battery * 100));
        Row(Right, 3.4f, throttleRu.Of(throttle * 100));
        Row(Right, 4.4f, nosePitch.Of(MathF.Asin(Math.Clamp(drone.Node.Forward.Y, -1, 1)) / Angles.ToRadians));
        Gui.Label(new Rect(0, 88, width, 6), rate.Of(MathF.Min(frames, 60)), centred);
        for (var i = 0; i < words.Length; i++)
        {
            var (x, russian, ukrainian) = words[i];
            Gui.Label(new Rect(x * width, 93.5f, 0.16f * width, 5), Own(drone, russian, ukrainian), menu, i == words.Length - 1 ? chosen
                : i > 0 || LXDroneFilm.Length == null ? faint : LXDroneFilm.Blinks ? records : records.WithAlpha(0.35f));
        }
        Gui.Label(new Rect(Right * width, 93.5f, 0.18f * width, 5), "SN: MOD-FPV", letters);
        if (drone.Pilot is { } pilot && pilot) Badge(pilot, drone.Callsign);
    }

    // ---- whose drone it is ----

    static readonly Color[] sides = [new(0.1f, 0.25f, 0.55f, 0.75f), new(0.55f, 0.12f, 0.1f, 0.75f)];

    (int Side, int Squad) badgeOf = (-1, -1);
    Texture? logo;
    string squadName = "";

    /// <summary>His squad's, in the corner of his picture, with his call sign below it: its logo where there is one.</summary>
    void Badge(LXBrain pilot, string callsign)
    {
        var now = (Side: Math.Clamp(pilot.Team, 0, 1), LXNet.Me?.Squad ?? 0);
        if (badgeOf != now)
        {
            badgeOf = now;
            logo = Resources.Get<Texture>($"Lorvex/Logos/logo_{badgeOf.Side}_{badgeOf.Squad}");
            squadName = LXFactions.Squad(badgeOf.Side, badgeOf.Squad).Name.ToUpperInvariant();
        }
        Gui.Label(new Rect(3, logo ? 16 : 8, 42, 5), callsign, badge);
        if (logo)
        {
            Gui.DrawFitted(new Rect(3, 3, 13, 13), logo, Color.White.WithAlpha(0.9f));
            return;
        }
        Gui.Fill(new Rect(3, 3, 0.8f, 5), sides[now.Side]);
        Gui.Fill(new Rect(3.8f, 3, 42, 5), Color.Black.WithAlpha(0.35f));
        Gui.Label(new Rect(5, 3, 41, 5), squadName, badge);
    }

    static readonly Style badge = new() { Font = LXUiSkin.FontBold, Size = 2.8f, Align = Align.MiddleLeft, Text = Color.White };

    void Row(float x, float line, string text) => Gui.Label(new Rect(x * width, Left + line * Line, 0.2f * width, Line), text, letters);

    /// <summary>Where the horizon lies on a display 100 high, and by how many degrees it leans there, clockwise.</summary>
    /// <param name="display">Where that is on the screen, in pixels from the top left.</param>
    internal static (Vector2 At, float Degrees) HorizonOf(Camera eye, Rect display)
    {
        var middle = new Vector2(50 * display.Width / display.Height, 45);
        var node = eye.Node;
        var tall = 100 / display.Height;
        if (node.Forward.Flat.LengthSquared() > 0.01f)
        {
            var seen = eye.WorldToScreen(node.Position + 1000 * node.Forward.Flat.Normalised);
            if (seen.Z > 0) middle = tall * new Vector2(seen.X - display.X, Window.Height - seen.Y - display.Y);
        }
        return (middle, MathF.Atan2(node.Right.Y, node.Up.Y) / Angles.ToRadians);
    }

    void Horizon()
    {
        const float Step = 2.6f;
        const float Gap = 5;
        if (Camera.Main is not { } eye) return;
        var (at, degrees) = HorizonOf(eye, LXTablet.Screen);
        var along = new Vector2(MathF.Cos(degrees * Angles.ToRadians), MathF.Sin(degrees * Angles.ToRadians));
        for (var off = Gap; off <= 0.32f * width; off += Step)
            for (var side = -1; side <= 1; side += 2)
            {
                var dash = at + side * off * along;
                Gui.Fill(Rect.Around(dash, 0.6f, 0.4f), Color.White.WithAlpha(0.8f));
            }
        var aim = LXPiloting.Locked ? locked : Color.White.WithAlpha(0.9f);
        var cross = new Vector2(width / 2, 52);
        Gui.Fill(Rect.Around(cross, 3.2f, 0.25f), aim);
        Gui.Fill(Rect.Around(cross, 0.25f, 3.2f), aim);
    }
}

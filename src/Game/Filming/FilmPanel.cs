namespace Lorvex;

/// <summary>
/// All that a film set shows: the choice of a map, what the next tap does, and the panel with its tabs and the bubble that opens it. Its
/// texts are French. Places are pixels from the top left; where something lies, no finger moves the camera.
/// </summary>
public sealed partial class FilmPanel(LXCine set)
{
    public enum Tabs { Bots, Selection, Vehicles, Strikes, Sky, Camera, Map }

    static readonly string[] tabNames = ["BOTS", "SÉLECTION", "VÉHICULES", "FRAPPES", "CIEL", "CAMÉRA", "CARTE"];

    /// <summary>Tabs in a line; the last place of the second closes the panel.</summary>
    const int TabsInLine = 4;

    /// <summary>Seconds after which a map that doesn't come can be given up.</summary>
    const double Patience = 60;

    static readonly Color
        ground = new(0.03f, 0.035f, 0.03f, 0.78f), bar = Color.Black.WithAlpha(0.55f),
        bot = new(0.5f, 1, 0.4f, 0.9f), vehicle = new(0.4f, 0.8f, 1, 0.9f), place = new(1, 0.85f, 0.2f, 0.95f);

    public Tabs Tab;
    public bool Open, BubbleHidden;

    // What was on the screen in the last pass, and where.
    Rect panel, pickBar;
    bool panelOn, barOn;

    /// <summary>The middle of the bubble; none before it was first shown.</summary>
    Vector2? bubble;

    string note = "";
    double noteUntil;

    public void Note(string text, float seconds)
    {
        note = text;
        noteUntil = Time.Unscaled + seconds;
    }

    /// <summary>How far left of the middle the game's own notices lie, on a screen 1080 high: the panel would hide them.</summary>
    public float NoticeAside => panelOn ? (panel.Center.X < Wide / 2 ? -panel.Right : Wide - panel.X) / 2 * 1080 / High : 0;

    static float Wide => Window.Width;

    static float High => Window.Height;

    // ---- what lies under a finger ----

    static float BubbleSize => MathF.Max(0.1f * High, 56);

    Rect BubbleRoom => bubble is { } middle ? Rect.Around(middle, BubbleSize, BubbleSize) : default;

    public bool OnBubble(Vector2 at) => !BubbleHidden && BubbleRoom.Contains(at);

    /// <summary>As far beside them as a finger still presses their buttons.</summary>
    public bool OverUi(Vector2 at) => set.Picking || OnBubble(at) || panelOn && panel.Inset(-LXTap.Blunt).Contains(at)
        || barOn && pickBar.Inset(-LXTap.Blunt).Contains(at);

    public void DragBubble(Vector2 to) => bubble = Vector2.Clamp(to, Vector2.Zero, new(Wide, High));

    /// <summary>To the nearer edge.</summary>
    public void SnapBubble()
    {
        if (bubble is not { } middle) return;
        var size = BubbleSize;
        bubble = new(middle.X < Wide / 2 ? 0.6f * size : Wide - 0.6f * size, Math.Clamp(middle.Y, size, High - size));
    }

    // ---- drawing ----

    public void Draw()
    {
        Gui.Depth = LXDepth.FilmSet;
        Fit();
        panelOn = false;
        barOn = false;
        if (set.Picking) Picker();
        else if (!LXBattle.Instance || LXLoader.Cover > 0.5f) Loading();
        else
        {
            var picks = set.Staging.Mode != Staging.Pick.None;
            if ((Open || picks) && Gui.Pass == GuiPass.Repaint) Marks();
            if (picks) PickBar();
            else if (Open) Panel();
            if (!BubbleHidden) Bubble();
            if (set.Reel.Length is { } length)
                Gui.Label(new Rect(0.02f * High, 0.02f * High, 0.2f * High, 0.04f * High), "● " + length, filming);
            if (Time.Unscaled < noteUntil) Gui.Label(new Rect(0, 0.86f * High, Wide, 0.05f * High), note, tiny);
        }
    }

    void Picker()
    {
        Gui.Backdrop(Color.Black);
        Gui.Label(new Rect(0, 0.08f * High, Wide, 0.1f * High), "LORVEX  CINÉ", title);
        Gui.Label(new Rect(0, 0.18f * High, Wide, 0.05f * High), set.PickError ?? "Choisis la carte", tiny);
        var room = new Rect(0, 0.28f * High, MathF.Min(0.6f * Wide, 0.9f * High), 0.1f * High);
        room.X = (Wide - room.Width) / 2;
        foreach (var map in LXScenes.MapNames)
        {
            LXTap.Verbatim(room, map.ToUpperInvariant(), plain, () => set.Pick(map));
            room.Y += 1.2f * room.Height;
        }
        room = new((Wide - room.Width / 2) / 2, room.Y + 0.3f * room.Height, room.Width / 2, 0.8f * room.Height);
        LXTap.Verbatim(room, "QUITTER", plain, static () => Engine.Quit());
    }

    void Loading()
    {
        var waited = Time.Unscaled - set.PickedAt;
        // below the studio's sign
        Gui.Label(new Rect(0, 0.76f * High, Wide, 0.06f * High), $"Chargement de la carte…  {(int)waited} s", tiny);
        if (waited > Patience)
            LXTap.Verbatim(Rect.Around(new(0.5f * Wide, 0.9f * High), 0.5f * High, 0.09f * High), "RETOUR AU CHOIX", plain, set.GiveUp);
    }

    /// <summary>Who is chosen, and where one has pointed.</summary>
    void Marks()
    {
        if (Camera.Main is not { } lens || !lens) return;
        var size = 0.036f * High;
        foreach (var soldier in set.Bots.Chosen)
            if (soldier) Dot(soldier.Here + new Vector3(0, 1.3f, 0), size, bot);
        if (set.Cars.Chosen is { } car && car) Dot(car.Node.Position + new Vector3(0, 3, 0), size, vehicle);
        foreach (var (i, point) in set.Staging.Points.Index())
            if (Dot(point + new Vector3(0, 0.3f, 0), 0.7f * size, place) is { } at)
                Gui.Label(new Rect(at.X - size, at.Y - 1.5f * size, 2 * size, size), $"{i + 1}", tiny);

        Vector2? Dot(Vector3 point, float size, Color color)
        {
            var seen = lens.WorldToScreen(point);
            if (seen.Z <= 0) return null;
            var at = new Vector2(seen.X, High - seen.Y);
            Gui.Draw(Rect.Around(at, size, size), LXUiSkin.Circle, color);
            return at;
        }
    }

    void PickBar()
    {
        pickBar = new(0.18f * Wide, 0.02f * High, 0.64f * Wide, 0.075f * High);
        barOn = true;
        Gui.Fill(pickBar, bar);
        var staging = set.Staging;
        var button = 0.16f * Wide;
        var (says, done) = staging.Mode switch
        {
            Staging.Pick.PlaceBot => ($"Touche la carte pour poser ({staging.Count} bot{(staging.Count > 1 ? "s" : "")})", "TERMINÉ"),
            Staging.Pick.Face => ("Touche le point à regarder", "TERMINÉ"),
            Staging.Pick.PlaceCar => ("Touche la carte pour poser le véhicule", "TERMINÉ"),
            Staging.Pick.MoveCar => ("Touche l'endroit où mettre le véhicule", "TERMINÉ"),
            _ => ($"Touche les points ({staging.Points.Count}), puis VALIDER", "VALIDER"),
        };
        Gui.Label(new Rect(pickBar.X + 10, pickBar.Y, pickBar.Width - 2 * button - 20, pickBar.Height), says, small);
        var room = new Rect(pickBar.Right - 2 * button - 6, pickBar.Y + 4, button, pickBar.Height - 8);
        LXTap.Verbatim(room, done, lit, staging.Validate);
        LXTap.Verbatim(room with { X = pickBar.Right - button - 2 }, "ANNULER", plain, staging.End);
    }

    void Panel()
    {
        var wide = MathF.Min(0.42f * Wide, 1.05f * High);
        var beside = 1.2f * BubbleSize;
        panel = new(bubble is { } at && at.X <= Wide / 2 ? beside : Wide - wide - beside, 0.03f * High, wide, 0.94f * High);
        panelOn = true;
        Gui.Fill(panel, ground);

        var row = RowHigh * High;
        var gap = GapHigh * High;
        var cell = new Vector2((wide - 5 * gap) / TabsInLine, 0.8f * row);
        for (var i = 0; i <= tabNames.Length; i++)
        {
            var place = panel.Corner + new Vector2(gap) + (cell + new Vector2(gap)) * new Vector2(i % TabsInLine, i / TabsInLine);
            var room = new Rect(place.X, place.Y, cell.X, cell.Y);
            var tab = (Tabs)i;
            if (i == tabNames.Length) LXTap.Verbatim(room, "✕ FERMER", plain, () => Open = false);
            else LXTap.Verbatim(room, tabNames[i], tab == Tab ? lit : plain, () => Tab = tab);
        }
        Rows(new(panel.X + gap, panel.Y + 3 * gap + 1.6f * row, wide - 2 * gap, panel.Height - 1.6f * row - 4 * gap), Tab);
    }

    void Bubble()
    {
        var size = BubbleSize;
        var margin = new Vector2(0.6f * BubbleSize);
        bubble = Vector2.Clamp(bubble ?? new(Wide, High / 2), margin, new Vector2(Wide, High) - margin);
        if (Gui.Pass != GuiPass.Repaint) return;
        var room = BubbleRoom;
        Gui.Draw(room, LXUiSkin.Circle, Color.White.WithAlpha(Open ? 0.85f : 0.55f));
        Gui.Draw(room.Inset(0.08f * size), LXUiSkin.Circle, Color.Black.WithAlpha(0.6f));
        Gui.Draw(room.Inset(0.32f * size), LXUiSkin.Circle, Color.White.WithAlpha(0.95f));
    }
}

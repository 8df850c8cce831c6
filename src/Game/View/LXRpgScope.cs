namespace Lorvex;

/// <summary>
/// The launcher's optical sight: it fills the screen, and its marks stand where the grenade will be at their distances. Heavy guns
/// of vehicles have the same.
/// </summary>
[Order(LXOrder.Sights)]
public sealed class LXRpgScope : Component
{
    /// <summary>How many times larger things are seen.</summary>
    public const float Zoom = 2.7f;

    /// <summary>The glass, as a share of the screen's height; all of the reticle is told in tenths of it.</summary>
    const float Radius = 0.47f;

    /// <summary>The chevron in the middle is for <see cref="Firing.RocketSight"/>; these lie below it, in hundreds of metres.
    /// They are close together: the numbers stand right and left in turn.</summary>
    static readonly float[] farther = [2, 3, 4, 5];

    static readonly Color ink = new(0.02f, 0.02f, 0.02f, 0.92f);

    sealed class Memory
    {
        public bool Active;
    }

    static Memory Now => Scenes.Own<Memory>();

    /// <summary>The gunner of a heavy vehicle looks through his sight.</summary>
    public static bool ForceVehicle => LXPlaying.Now is { GunSight: true };

    readonly List<VisibleComponent> hidden = [];
    Texture? eyepiece;

    static LXGun? Launcher => LXBattle.Instance is { OnFoot.Eyes.First: true, OnFoot.Soldier: { } me } battle && battle && me
        && me.Body.Rifle is { Def.Launcher: true, Held: true } tube ? tube : null;

    protected override void Late()
    {
        var tube = LXBattle.Instance is { OnFoot.Aims: true } ? Launcher : null;
        Now.Active = tube || ForceVehicle;
        foreach (var piece in hidden)
            if (piece)
                piece.LetGo(this);
        hidden.Clear();
        if (!tube || LXVaskView.Now.Frame(tube) is not { } shown) return;
        // tube and arms would stand before the glass
        shown.Root.GetAllBelow(hidden, inactive: true);
        foreach (var piece in hidden) piece.ForceOff(this);
    }

    protected override void DrawGui()
    {
        if (!Now.Active || Gui.Pass != GuiPass.Repaint || !LXPlaying.Has(LXReadouts.Battle)) return;
        Gui.Depth = LXDepth.Sights;
        var width = Gui.ScaleTo(1080);
        eyepiece ??= LXHealth.Shade(256, static (x, y) => Smooth.Step((MathF.Sqrt(x * x + y * y) - 0.9f) / 0.1f));
        var middle = new Vector2(width / 2, 540);
        var reach = 1080 * Radius;
        var glass = Rect.Around(middle, 2 * reach, 2 * reach);
        foreach (var side in (ReadOnlySpan<Rect>)[new(0, 0, glass.X + 1, 1080), new(glass.Right - 1, 0, glass.X + 2, 1080),
            new(glass.X, 0, glass.Width, glass.Y + 1), new(glass.X, glass.Y + glass.Height - 1, glass.Width, glass.Y + 2)])
            Gui.Fill(side, Color.Black);
        Gui.Draw(glass, eyepiece, Color.Black);
        DrawReticle(middle, reach / 10);
    }

    void DrawReticle(Vector2 middle, float unit)
    {
        const float Line = 3;
        Chevron(middle, 0.75f * unit, Line);
        var field = Camera.Main ? Camera.Main!.FieldOfView : 30;
        foreach (var distance in farther)
        {
            if (!Below(distance * 100, field, out var below)) break;
            var apex = middle + new Vector2(0, below);
            Chevron(apex, 0.45f * unit, Line);
            Gui.Label(Rect.Around(apex + new Vector2((distance % 2 == 0 ? unit : -unit), 0.2f * unit), unit, 0.5f * unit),
                $"{distance}", number, ink);
        }
        DrawRanges(middle + new Vector2(-6.2f, 6.2f) * unit, unit);
        // for a target that runs
        for (var side = -1; side <= 1; side += 2)
        {
            Gui.Fill(Rect.Around(middle + new Vector2(side * 3.7f * unit, 0), 4.6f * unit, Line), ink);
            for (var mark = 1; mark <= 5; mark++)
            {
                var high = mark % 2 == 1 ? 0.45f * unit : 0.25f * unit;
                var aside = (1.95f + 0.92f * (mark - 1)) * unit;
                Gui.Fill(new Rect(middle.X + side * aside - Line / 2, middle.Y - high, Line, high), ink);
            }
        }
    }

    /// <summary>A tree 12 m high stands on the line, and its top touches the mark of its distance.</summary>
    static void DrawRanges(Vector2 foot, float unit)
    {
        const float Line = 3;
        const int Marks = 9;
        Gui.Fill(new Rect(foot.X, foot.Y, 4.2f * unit, Line), ink);
        for (var i = 0; i < Marks; i++)
        {
            var x = foot.X + 0.5f * unit * i;
            Gui.Fill(new Rect(x, foot.Y - 2.6f * unit / (1 + 0.42f * i), Line, 1.2f * Line), ink);
            if (i % 2 == 0) Gui.Label(Rect.Around(new Vector2(x, foot.Y + 0.5f * unit), unit, 0.6f * unit), $"{i + 2}", hundreds, ink);
        }
    }

    static readonly Style number = new() { Font = LXUiSkin.FontBold, Size = 21, Align = Align.MiddleCenter },
        hundreds = number with { Size = 19 };

    static void Chevron(Vector2 apex, float half, float thick)
    {
        foreach (var side in (ReadOnlySpan<float>)[-1, 1]) Gui.Line(apex, apex + new Vector2(side * half, 0.6f * half), ink, thick);
    }

    /// <summary>Where the mark for a distance lies, on a screen 1080 high.</summary>
    static bool Below(float distance, float field, out float below)
    {
        below = 0;
        if (!LXRocket.Solve(default, new(0, 0, Firing.RocketSight), out var set, out _)
            || !LXRocket.Solve(default, new(0, 0, distance), out var needed, out _)) return false;
        below = 540 * MathF.Tan((set.Pitch - needed.Pitch) * Angles.ToRadians) / MathF.Tan(field / 2 * Angles.ToRadians);
        return below < 1080 * Radius * 0.85f;
    }
}

/// <summary>Belt-fed weapons without an optic have a red dot: their own sights are lost behind the cover.</summary>
[NoLayoutPass]
public sealed class LXMg5Dot : Component
{
    static readonly Color red = new(1, 0.12f, 0.08f, 0.95f);

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint
            || LXBattle.Instance is not { OnFoot.Aims: true, OnFoot.Soldier.Body.Rifle: { Def.Id: "mg5" } gun }) return;
        if (!LXVaskView.Now.Owns(gun) || LXMods.HasOptic(gun.Node)) return;
        var size = MathF.Max(0.006f * Window.Height, 4);
        Gui.Fill(Rect.Around(new Vector2(Window.Width, Window.Height) / 2, size, size), red);
    }
}

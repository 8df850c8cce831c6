namespace Lorvex;

/// <summary>Who aims can hold his breath for a while: the weapon is steadier, until he has to gasp.</summary>
[NoLayoutPass]
public sealed class LXBreath : Component
{
    // Seconds.
    const float HoldTime = 6;
    const float Refill = 4;
    const float Gasp = 3;

    // What holding and gasping make of the sway.
    const float HeldSway = 0.12f;
    const float GaspingSway = 2.2f;

    public static bool Holding { get; private set; }

    /// <summary>The sway of the player's weapon is multiplied by this.</summary>
    public static float SwayK { get; private set; } = 1;

    static float stock = 1;
    static double gaspUntil = -10;

    public static bool Aiming => LXBattle.Instance is { AimingDownSights: true, Possessed.Alive: true } && LXPlaying.Is<LXOnFoot>();

    static bool Gasping => Time.Now <= gaspUntil;

    protected override void Frame()
    {
        Holding = Aiming && stock > 0 && !Gasping && LXActions.HoldBreath.Held;
        if (Holding)
        {
            stock = MathF.Max(stock - Time.Delta / HoldTime, 0);
            if (stock == 0) gaspUntil = Time.Now + Gasp;
        }
        else if (!Gasping) stock = MathF.Min(stock + Time.Delta / Refill, 1);
        SwayK = Smooth.Toward(SwayK, Holding ? HeldSway : Gasping ? GaspingSway : 1, Time.Delta * (Holding ? 5 : 2));
    }

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || !Aiming || (stock > 0.999f && !Holding)) return;
        var bar = new Rect((Gui.ScaleTo(1080) - 173) / 2, 670, 173, 6);
        Gui.Fill(bar.Inset(-1), Color.Black.WithAlpha(0.45f));
        Gui.Fill(bar with { Width = bar.Width * stock }, Gasping ? new Color(0.9f, 0.35f, 0.25f, 0.85f) : Holding
            ? new Color(0.75f, 0.9f, 1, 0.9f) : Color.White.WithAlpha(0.6f));
    }
}

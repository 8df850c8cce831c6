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

    /// <summary>The sway of the player's weapon is multiplied by this.</summary>
    public static float SwayK => Now.SwayK;

    sealed class Memory
    {
        public bool Holding;
        public float SwayK = 1;

        public float Stock = 1;
        public double GaspUntil = -10;
    }

    static Memory Now => Scenes.Own<Memory>();

    public static bool Aiming => LXBattle.Instance is { OnFoot.Aims: true, OnFoot.Soldier.Alive: true } && LXPlaying.Is<LXOnFoot>();

    static bool Gasping => Time.Now <= Now.GaspUntil;

    protected override void Frame()
    {
        var now = Now;
        now.Holding = Aiming && now.Stock > 0 && !Gasping && LXActions.HoldBreath.Held;
        if (now.Holding)
        {
            now.Stock = MathF.Max(now.Stock - Time.Delta / HoldTime, 0);
            if (now.Stock == 0) now.GaspUntil = Time.Now + Gasp;
        }
        else if (!Gasping) now.Stock = MathF.Min(now.Stock + Time.Delta / Refill, 1);
        now.SwayK = Smooth.Toward(now.SwayK, now.Holding ? HeldSway : Gasping ? GaspingSway : 1, Time.Delta * (now.Holding ? 5 : 2));
    }

    static readonly LXLine line = new();

    protected override void DrawGui()
    {
        var now = Now;
        if (Gui.Pass != GuiPass.Repaint || !Aiming || (now.Stock > 0.999f && !now.Holding)) return;
        var bar = line.Place(new((Gui.ScaleTo(1080) - 173) / 2, 670, 173, 6));
        Gui.Fill(bar.Inset(-1), Color.Black.WithAlpha(0.45f));
        Gui.Fill(bar with { Width = bar.Width * now.Stock }, Gasping ? new Color(0.9f, 0.35f, 0.25f, 0.85f) : now.Holding
            ? new Color(0.75f, 0.9f, 1, 0.9f) : Color.White.WithAlpha(0.6f));
    }
}

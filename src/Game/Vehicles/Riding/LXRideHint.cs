namespace Lorvex;

/// <summary>One line over the lower half of the screen: how to get into a vehicle, how to drive it, and how to get out again.</summary>
[NoLayoutPass]
public sealed class LXRideHint : Component
{
    const double LookAgain = 0.25;

    // Metres from a vehicle's middle; those with more seats than this are large.
    const float Beside = 4.5f;
    const float BesideLarge = 6;
    const int FewSeats = 5;

    static readonly Style style = new()
    {
        Font = LXUiSkin.FontBold, Size = 32, Align = Align.MiddleCenter, Text = new(0.95f, 0.92f, 0.75f),
        Outline = Color.Black.WithAlpha(0.7f), Fits = true,
    };

    static readonly LXLine line = new();

    double nextLook;
    string hint = "";

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || !LXPlaying.Shows(LXReadouts.Battle) || LXScreens.Take(LXTakes.Keys)) return;
        if (Time.Unscaled >= nextLook)
        {
            nextLook = Time.Unscaled + LookAgain;
            hint = Now();
        }
        if (hint == "") return;
        Gui.ScaleTo(1080);
        line.Write(783, hint, style);
    }

    static string Now()
    {
        if (!LXNet.InBattle || LXPiloting.Busy || LXNet.MySoldier is not { Alive: true } me || !me) return "";
        if (LXNet.MyVehicle is { } mine)
            return Use("USE: get out") + (LXHealth.HandsFull(me) ? "" : LXRiding.Gunner
                ? "  ·  " + LXPcHud.Listed("AIM: sight  ·  FIRE: shoot", LXPcHud.Key(LXActions.Aim), LXPcHud.Key(LXActions.Fire))
                : !LXNet.MyDriving ? ""
                : "  ·  " + (mine.Kind.Heli ? LXPcHud.Listed("stick: fly · JUMP: up · CROUCH: down", LXPcHud.Ways,
                    LXPcHud.Key(LXActions.Jump), LXPcHud.Key(LXActions.Crouch)) : LXPcHud.Listed("stick: drive", LXPcHud.Ways)));
        // the same key first does what is more urgent
        if (LXHealth.IsDown(me) || LXHealth.UseIsForAlly || LXBattle.Surrendering) return "";
        foreach (var car in LXCar.Cars)
            if (car && car.Takes(me)
                && (car.Node.Position - me.Here).Flat.Length() < (car.Kind.Seats > FewSeats ? BesideLarge : Beside))
                return Use("USE: get in");
        return LXCarTent.Near(me.Here, LXCarTent.Reach) is { } tent && tent.Team == me.Team ? Use("USE: take a vehicle") : "";
    }

    static string Use(string what) => LXPcHud.Listed(what, LXPcHud.Key(LXActions.Use));
}

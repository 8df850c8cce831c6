namespace Lorvex;

/// <summary>Who keeps order knows where one taps five times to be asked for his code.</summary>
struct SecretTaps
{
    const int Needed = 5;

    int count;
    double last;

    /// <summary>While the screen is drawn: true once, with the last of them.</summary>
    /// <param name="within">Seconds after each in which the next one counts.</param>
    public bool Done(Rect room, double within = 2.5)
    {
        if (Gui.Pass != GuiPass.PointerDown || !room.Contains(Gui.Pointer)) return false;
        count = Time.Unscaled - last > within ? 1 : count + 1;
        last = Time.Unscaled;
        if (count < Needed) return false;
        count = 0;
        return true;
    }
}

namespace Lorvex;

/// <summary>Who keeps order knows where one taps five times to be asked for his code.</summary>
struct SecretTaps
{
    const int Needed = 5;
    const double WithinSeconds = 2.5;

    int count;
    double last;

    /// <summary>While the screen is drawn: true once, with the last of them.</summary>
    public bool Done(Rect room)
    {
        if (Gui.Pass != GuiPass.PointerDown || !room.Contains(Gui.Pointer)) return false;
        count = Time.Unscaled - last > WithinSeconds ? 1 : count + 1;
        last = Time.Unscaled;
        if (count < Needed) return false;
        count = 0;
        return true;
    }
}

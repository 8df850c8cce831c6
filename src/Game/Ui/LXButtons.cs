namespace Lorvex;

/// <summary>How the buttons on a panel look. A screen alters what it needs: <c>LXButtons.Plain with { Size = 28 }</c>.</summary>
static class LXButtons
{
    static readonly Shade lit = new(Color.White, LXUiSkin.PanelHover), litChosen = new(Color.Black, LXUiSkin.Accent);

    public static readonly Style Plain = new()
    {
        Font = LXUiSkin.FontBold, Size = 24, Text = LXUiSkin.Text, Align = Align.MiddleCenter, Back = LXUiSkin.PanelLight, Fits = true,
        Hover = lit, Pressed = lit, Focused = lit,
    };

    /// <summary>What is chosen, or what most players want next.</summary>
    public static readonly Style Chosen = Plain with
    {
        Text = LXUiSkin.Ink, Back = LXUiSkin.Accent, Hover = litChosen, Pressed = litChosen, Focused = litChosen,
    };
}

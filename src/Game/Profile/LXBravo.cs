using System.Security.Cryptography;
using System.Text;

namespace Lorvex;

/// <summary>
/// What the player has earned, bought and carries. This file is his purse; LXBravo.Catalog.cs has all that there is to own,
/// LXBravo.Kit.cs what of it he carries, and LXBravo.Earning.cs how a host pays.
/// </summary>
public sealed partial class LXBravo : Component
{
    const string Purse = "lx.bravo", KillCount = "lx.kills";
    const int FirstMoney = 300;

    public const string Symbol = "BRV";

    public static int Balance => Prefs.GetInt(Purse, FirstMoney);

    /// <summary>Why the last purchase failed.</summary>
    public static string FailText { get; private set; } = TooPoor;

    const string TooPoor = "Not enough Ruzivazidu: earn more in battle";

    /// <summary>Money and numbers of deeds never run over.</summary>
    internal static int Sum(int one, long other) => (int)Math.Clamp(one + other, 0, int.MaxValue);

    /// <summary>Below 0 it is taken from him; he is never in debt.</summary>
    public static void Add(int amount, string why)
    {
        if (amount == 0) return;
        if (amount > 0)
        {
            LXQuests.OnGain(why);
            LXXp.Gain(amount, why, offline: false);
            if (why.StartsWith("enemy killed", StringComparison.Ordinal))
                Prefs.SetInt(KillCount, Sum(Prefs.GetInt(KillCount), Math.Max(1, amount / KillReward)));
        }
        Prefs.SetInt(Purse, Sum(Balance, amount));
        if (amount > 0) LXSaveLater.Mark();
        else Prefs.Save();
        Popup($"{amount:+0;-0} {Symbol}  {LXLang.Heard(why)}");
    }

    /// <summary>Given by a server, or bought.</summary>
    public static void Own(string id)
    {
        Prefs.SetInt(OwnKey(id), 1);
        Prefs.Save();
    }

    public static bool Buy(Item? item)
    {
        FailText = TooPoor;
        if (item == null || Owns(item.Id)) return false;
        if (!LXXp.Unlocked(item))
        {
            FailText = $"{LXLang.T("Locked: reach level")} {LXXp.Required(item)} {LXLang.T("to unlock it (you are level")} {LXXp.Level})";
            return false;
        }
        if (Balance < item.Price) return false;
        Prefs.SetInt(Purse, Balance - item.Price);
        Own(item.Id);
        return true;
    }

    public static string PriceLabel(Item? item) => item != null && !LXXp.Unlocked(item)
        ? $"🔒 {LXLang.T("LEVEL")} {LXXp.Required(item)}" : $"{item?.Price ?? 0} {Symbol}";

    // ---- who keeps order on the game's servers proves it with a code ----

    /// <summary>After so many wrong codes one waits, in seconds.</summary>
    const int MostWrongCodes = 5, WrongCodePause = 30;

    static int wrongCodes;
    static double codesFrom;

    /// <summary>Its digest is a setting: where there is none, no code is right.</summary>
    public static bool CodeOk(string? code)
    {
        if (string.IsNullOrWhiteSpace(code) || Time.Real < codesFrom) return false;
        if (IsCode(code))
        {
            wrongCodes = 0;
            return true;
        }
        if (++wrongCodes % MostWrongCodes == 0) codesFrom = Time.Real + WrongCodePause;
        return false;
    }

    /// <summary>For who counts wrong ones himself.</summary>
    internal static bool IsCode(string code)
    {
        var expected = (Environment.GetEnvironmentVariable("LX_ADMIN_SHA256") ?? "").Trim();
        var digest = SHA256.HashData(Encoding.UTF8.GetBytes(code.Trim().ToUpperInvariant()));
        return CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes(Convert.ToHexStringLower(digest)),
            Encoding.ASCII.GetBytes(expected.ToLowerInvariant()));
    }

    public static bool Admin(string code, int amount)
    {
        if (amount == 0 || !CodeOk(code)) return false;
        Prefs.SetInt(Purse, Sum(Balance, amount));
        Prefs.Save();
        return true;
    }

    // ---- what he is told of it ----

    const int MostPopups = 5;
    const float PopupSeconds = 3.5f;

    static readonly List<(string Text, double Until)> popups = [];

    static readonly Style popup = new() { Font = LXUiSkin.FontBold, Size = 34, Align = Align.MiddleRight, Text = new(1, 0.85f, 0.3f),
        Outline = Color.Black.WithAlpha(0.7f), OutlineWidth = 2 };

    public static void Popup(string text)
    {
        if (Engine.Headless) return;
        popups.Add((text, Time.Unscaled + PopupSeconds));
        if (popups.Count > MostPopups) popups.RemoveAt(0);
    }

    /// <summary>At the right edge, the newest on top.</summary>
    protected override void DrawGui()
    {
        if (popups.Count == 0 || Gui.Pass != GuiPass.Repaint) return;
        popups.RemoveAll(static popup => Time.Unscaled >= popup.Until);
        var (width, y) = (Gui.ScaleTo(1080), 324f);
        for (var i = popups.Count - 1; i >= 0; i--, y += 54) Gui.Label(new Rect(width - 972, y, 918, 54), popups[i].Text, popup);
    }
}

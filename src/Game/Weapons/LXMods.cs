namespace Lorvex;

public sealed partial class LXBrain
{
    /// <summary>What is fixed to his weapons; none while nobody has said.</summary>
    [NotCopied] internal LXMods.Mods? Mods;
}

/// <summary>
/// What is fixed to weapons. Each soldier's attachments, tapes and looks are one text, the mods: whoever plays him makes it, the
/// host hands it on, and everybody dresses him by it. This file holds what all know of each soldier.
/// </summary>
public sealed partial class LXMods : Component
{
    /// <summary>
    /// "akm:s,akm:r,tp:15:0,gt:1": letters for what is on a weapon, the tape on limbs and helmet, the tape on the gun. A name without
    /// anything behind it has a silencer.
    /// </summary>
    internal sealed class Mods(string text)
    {
        public readonly string Text = text;
        public readonly HashSet<string> Tokens = [.. text.Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Select(token => token.Contains(':') ? token : token + ":s")];

        readonly Dictionary<string, string> letters = [], after = [];

        /// <summary>What follows the first token with this beginning.</summary>
        public string After(string start)
        {
            if (after.TryGetValue(start, out var known)) return known;
            return after[start] = Text.Split(',')
                .FirstOrDefault(token => token.StartsWith(start, StringComparison.Ordinal))?[start.Length..] ?? "";
        }

        (int Limbs, int Helmet)? tape;

        /// <summary>"tp:15:0"; what can't be read is as usual.</summary>
        public (int Limbs, int Helmet) Tape => tape ??= After("tp:").Split(':') is [var mask, var style, ..]
            && int.TryParse(mask, out var limbs) && int.TryParse(style, out var helmet)
            ? ((limbs & 15) == 0 ? 15 : limbs & 15, Math.Clamp(helmet, 0, 4)) : (15, 0);

        /// <summary>All that is on a weapon, one letter each.</summary>
        public string On(string weapon)
        {
            if (letters.TryGetValue(weapon, out var known)) return known;
            var start = weapon + ":";
            return letters[weapon] = string.Concat(Tokens.Where(token => token.StartsWith(start, StringComparison.Ordinal))
                .Select(token => token[start.Length..]));
        }
    }

    public static void SetMods(LXBrain? soldier, string? text)
    {
        // the same text again: nothing has to be dressed anew
        if (soldier != null && soldier.Mods?.Text != (text ??= "")) soldier.Mods = new Mods(text);
    }

    public static bool HasOn(LXBrain? soldier, string? weapon, char letter) => weapon != null && soldier?.Mods is { } his
        && his.On(weapon).Contains(letter);

    // ---- silencers ----

    public static bool Silenced(LXBrain? soldier, string? weapon) => HasOn(soldier, weapon, LXAttachment.Silencer);

    static readonly Dictionary<LXWeaponDef, LXWeaponDef> muffled = [];

    /// <summary>The same weapon with a silencer on: <see cref="LXWeaponDef.Suppressed"/> says so, and it is quiet.</summary>
    public static LXWeaponDef Muffled(LXWeaponDef weapon)
    {
        const float Quieter = 0.35f;
        const float Dimmer = 0.15f;
        if (weapon.Suppressed) return weapon;
        if (!muffled.TryGetValue(weapon, out var quiet))
            muffled[weapon] = quiet = weapon with { Suppressed = true, Sound = LXGunSound.Suppressed, Loudness = weapon.Loudness * Quieter,
                Flash = weapon.Flash * Dimmer };
        return quiet;
    }

    /// <summary>What a shot of his sounds and flashes like.</summary>
    public static LXWeaponDef SoundDef(LXWeaponDef weapon, LXSoldierBody? shooter) =>
        !weapon.Launcher && shooter && Silenced(shooter.Brain, weapon.Id) ? Muffled(weapon) : weapon;

    // ---- looks ----

    /// <summary>What he wears for a side, as a code; empty when he never said.</summary>
    public static string LookCode(LXBrain? soldier, int side) => soldier?.Mods?.After(side > 0 ? "lk1:" : "lk0:") ?? "";

    /// <summary>Which limbs wear tape, one bit each, and how the helmet does.</summary>
    public static void TapeCfg(LXBrain? soldier, out int limbs, out int helmet)
    {
        (limbs, helmet) = soldier?.Mods?.Tape ?? (15, 0);
    }
}

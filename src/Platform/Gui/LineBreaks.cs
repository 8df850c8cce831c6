namespace Lorvex.Platform;

/// <summary>Where a line may end. Thai is written without blanks: there it may end where a syllable surely begins or is over.</summary>
static class LineBreaks
{
    /// <summary>May a new line begin with this character?</summary>
    public static bool Allowed(string text, int at)
    {
        if (at <= 0 || at >= text.Length) return false;
        var before = text[at - 1];
        var next = text[at];
        if (next == ' ') return false;
        if (before is ' ' or '\u200B' or '\u2014') return true;
        if (before is '-' or '/' && char.IsLetter(next)) return at > 1 && char.IsLetter(text[at - 2]);
        if (!IsThai(before) || !IsThai(next)) return IsThai(before) != IsThai(next) && char.IsLetterOrDigit(next)
            && char.IsLetterOrDigit(before);

        if (IsLeadingVowel(next)) return !IsLeadingVowel(before);
        return before is '\u0E30' or '\u0E33' or '\u0E46' && next is >= '\u0E01' and <= '\u0E2E';
    }

    static bool IsThai(char sign) => sign is >= '\u0E00' and <= '\u0E7F';

    // written before the consonant after which it is spoken
    static bool IsLeadingVowel(char sign) => sign is >= '\u0E40' and <= '\u0E44';
}

namespace Lorvex;

/// <summary>
/// What soldiers of each side can wear. A look is a choice from these slots: a slot's key and the number of a variant for each,
/// short enough to travel to everybody as text (LXLook.Code.cs). All pieces stand in LXLook.Rows.cs; what the player chose for himself, in
/// LXLook.Own.cs.
/// </summary>
public static partial class LXLook
{
    /// <summary>Something to put on, or to have it made of. Its row says all there is to say of it.</summary>
    /// <param name="Module">Parts of the soldiers' model, "HelmetA+HelmetCoverA"; none: nothing is put on.</param>
    /// <param name="Price">BRV; 0: everybody has it.</param>
    public sealed record Piece(string Label, string Module = "", int Price = 0)
    {
        /// <summary>By which players store and send it, wherever it stands among the others; below 0: its place there.</summary>
        public int Number { get; init; } = -1;

        /// <summary>A cloth or a badge, as in the names of pictures.</summary>
        public string Cloth { get; init; } = "";

        /// <summary>The part of the model that shows a patch on it.</summary>
        public string Patch { get; init; } = "";

        /// <summary>Night-vision goggles can be clipped to it.</summary>
        public bool TakesGoggles { get; init; }
    }

    /// <summary>One thing to choose.</summary>
    /// <param name="Group">The page that offers it.</param>
    /// <param name="Base">Worn by whoever never chose, and always free.</param>
    public sealed record Slot(string Group, string Key, string Title, Piece[] Pieces, int Base = 0)
    {
        /// <summary>Who chose nothing here wears white to what is white there.</summary>
        public string? SnowWith { get; init; }

        public bool Sold => Array.Exists(Pieces, static piece => piece.Price > 0);

        public int Cost(int variant) => variant == Base || !Has(variant) ? 0 : Get(variant).Price;

        public bool Has(int variant) => PlaceOf(variant) >= 0;

        public Piece Get(int variant) => Pieces[PlaceOf(variant)];

        public int At(int place) => Pieces[place].Number < 0 ? place : Pieces[place].Number;

        int PlaceOf(int variant)
        {
            for (var place = 0; place < Pieces.Length; place++)
                if (At(place) == variant)
                    return place;
            return -1;
        }
    }

    // ---- tape ----

    public static Color TapeColorFor(int side, int variant)
    {
        var tapes = sideTapes[Side(side)];
        return Tapes[tapes[Math.Clamp(variant, 0, tapes.Length - 1)]].Color;
    }

    /// <summary>0 around the helmet, 1 along its middle, 2 two strips on top, 3 none. Side 1 wears no two strips.</summary>
    public static int HelmStyleOf(int side, int variant) => side == 1 && variant > 1 ? 3 : variant;

    public static string MaskName(int mask)
    {
        string[] limbs = ["left arm", "right arm", "left leg", "right leg"];
        if ((mask & 15) is 0 or 15) return "Both arms + both legs";
        if (mask is 3 or 12) return mask == 3 ? "Both arms" : "Both legs";
        var names = string.Join(" + ", limbs.Where((_, i) => (mask & 1 << i) != 0));
        return char.ToUpperInvariant(names[0]) + names[1..];
    }

    // Snow suits are bleached from the usual cloth of each side; the names of their pictures end so.
    public static readonly string[] UnderSnow = ["mm14", "emr"];
    public const string SnowEnding = "_snow";

    static int Side(int side) => Math.Clamp(side, 0, 1);

    public static Slot? Find(int side, string key) => Array.Find(Slots(side), slot => slot.Key == key);

    /// <summary>What somebody with this look wears there.</summary>
    public static int Variant(int side, IReadOnlyDictionary<string, int> look, string key)
    {
        var slot = Find(side, key)!;
        if (look.TryGetValue(key, out var chosen) && slot.Has(chosen)) return chosen;
        return slot.SnowWith != null && Variant(side, look, slot.SnowWith) == Snow ? Snow : slot.Base;
    }

    /// <summary>Likewise, with all that is to be said of it.</summary>
    public static Piece Worn(int side, IReadOnlyDictionary<string, int> look, string key) =>
        Find(side, key)!.Get(Variant(side, look, key));
}

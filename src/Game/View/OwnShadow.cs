namespace Lorvex;

/// <summary>Who sees his arms doesn't see the rest of himself from inside, yet throws his shadow.</summary>
public sealed class OwnShadow
{
    /// <summary>Seconds after which new pieces of clothing are found.</summary>
    const float LookAgain = 2.5f;

    readonly List<(VisibleComponent Piece, ShadowMode Was)> hidden = [];
    readonly List<VisibleComponent> found = [];
    double nextLook;
    int piecesSeen;

    internal void Keep(LXBrain me, LXGun rifle)
    {
        var pieces = 0;
        foreach (var part in rifle.Node.Children) pieces += part.Id;
        if (hidden.Count > 0 && Time.Unscaled < nextLook && pieces == piecesSeen) return;
        nextLook = Time.Unscaled + LookAgain;
        piecesSeen = pieces;
        // what an earlier soldier wore would keep his whole battlefield in memory
        hidden.RemoveAll(static one => !one.Piece);
        found.Clear();
        me.Node.GetAllBelow(found, inactive: true);
        rifle.Node.GetAllBelow(found, inactive: true);
        foreach (var piece in found)
        {
            if (piece.Shadows == ShadowMode.Only) continue;
            hidden.Add((piece, piece.Shadows));
            piece.Shadows = ShadowMode.Only;
        }
    }

    internal void Rest()
    {
        foreach (var (piece, was) in hidden)
            if (piece)
                piece.Shadows = was;
        hidden.Clear();
    }
}

using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>Floor cells beside one another in a row of a tile, all of one area.</summary>
/// <param name="Heights">Where its tile keeps them.</param>
record struct NavRun(byte Row, byte From, byte To, byte Area, int Heights)
{
    /// <summary>The piece that it was in before anything was put on it.</summary>
    public NavRegion? Region;
}

/// <summary>All that can be reached from one another before anything is put on it.</summary>
sealed class NavIsland
{
    public Bounds Bounds = Bounds.None;

    /// <summary>In square metres.</summary>
    public float Size;

    /// <summary>Has it floor of an area that stays, however small?</summary>
    public bool Named;

    /// <summary>Else it is too small to be a place.</summary>
    public bool Counts;
}

/// <summary>What holds for a piece of floor, whatever is put on it later.</summary>
sealed class NavRegion
{
    public NavIsland? Island;

    /// <summary>What the way from each beacon costs to the middle; not a number where there is none.</summary>
    public float[] FromBeacons = [];
}

/// <summary>A way from one piece into another: a line on the floor, seen on the way over.</summary>
readonly record struct NavLink(NavPiece To, Vector3 Left, Vector3 Right);

/// <summary>
/// Runs in rows that follow one another, with straight sides: whoever walks from one of its points straight to another
/// stays on it.
/// </summary>
sealed class NavPiece
{
    public NavTile Tile { get; private set; } = null!;
    public NavRegion Region { get; private set; } = null!;
    public int FirstRun { get; private set; }
    public byte Area { get; private set; }
    public readonly List<NavLink> Links = new(4);

    /// <summary>The middle of its first row, and its own.</summary>
    public Vector3 First { get; private set; }

    public Vector3 Middle;

    /// <summary>A piece of the floor begins there. This one was another before, or none.</summary>
    public NavPiece Begin(NavTile tile, in NavRun run, int number, Vector3 middle)
    {
        Tile = tile;
        Area = run.Area;
        Region = run.Region ?? new NavRegion();
        FirstRun = number;
        First = middle;
        Middle = middle;
        return this;
    }

    /// <summary>It is no longer part of the floor, and leads nowhere.</summary>
    public void End()
    {
        Links.Clear();
        Search = 0;
        Before = null;
        Through = default;
    }

    // ---- while a path is searched ----

    public int Search;
    public bool Closed;

    /// <summary>What the way through here will cost to the end, as far as one can tell.</summary>
    public float Promise;

    /// <summary>Where the way comes in.</summary>
    public Vector3 Entry;

    /// <summary>The last bend of the string so far, and the corners that narrow the view from there.</summary>
    public Vector3 Bend, Left, Right;

    public float BendCost;
    public NavPiece? Before;
    public NavLink Through;

    public void Join(NavPiece other, Vector3 left, Vector3 right)
    {
        Links.Add(new NavLink(other, left, right));
        other.Links.Add(new NavLink(this, right, left));
    }

    public bool Meets(NavPiece other)
    {
        foreach (ref readonly var link in CollectionsMarshal.AsSpan(Links))
            if (link.To == other)
                return true;
        return false;
    }
}

using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>From the row of pieces to the corners of a way: a string through it, pulled tight.</summary>
partial class PathSearch
{
    /// <summary>A line to pass, and the piece behind it. A gate that stays is one point: there the price changes.</summary>
    struct Gate
    {
        public Vector3 Left, Right;
        public NavPiece Piece;
        public bool Stays;
    }

    /// <summary>A corner of the way and the piece that it lies on; where the price changes it can't be moved.</summary>
    readonly record struct Bend(Vector3 At, NavPiece Piece, bool Stays = false);

    Gate[] gates = new Gate[256];
    Bend[] bends = new Bend[256];

    int Pull(NavPiece start, Vector3 from, NavPiece end, Span<Vector3> corners)
    {
        var count = 2;
        for (var piece = end; piece != start; piece = piece.Before!) count++;
        if (count > gates.Length)
        {
            gates = new Gate[count * 2];
            bends = new Bend[count * 2];
        }
        gates[0] = new Gate { Left = from, Right = from, Piece = start, Stays = true };
        gates[count - 1] = new Gate { Left = aim, Right = aim, Piece = end, Stays = true };
        var at = count - 1;
        for (var piece = end; piece != start; piece = piece.Before!)
        {
            // where the price changes, the shortest way isn't the cheapest: there the crossing stays
            var stays = costs[piece.Area] != costs[piece.Before!.Area];
            gates[--at] = stays
                ? new Gate { Left = piece.Entry, Right = piece.Entry, Piece = piece, Stays = true }
                : new Gate { Left = piece.Through.Left, Right = piece.Through.Right, Piece = piece };
        }

        // the view through the gates grows narrower, until the next lies beside it: there the string bends
        var bendCount = 0;
        bends[bendCount++] = new Bend(from, start, Stays: true);
        var bend = from;
        var left = from;
        var right = from;
        var leftAt = 0;
        var rightAt = 0;
        for (var i = 1; i < count; i++)
        {
            ref readonly var gate = ref gates[i];
            if (Turn(bend, right, gate.Right) >= 0)
            {
                if (right == bend || Turn(bend, left, gate.Right) < 0)
                {
                    right = gate.Right;
                    rightAt = i;
                }
                else
                {
                    bend = left;
                    i = leftAt;
                    left = bend;
                    right = bend;
                    rightAt = i;
                    bends[bendCount++] = new Bend(bend, gates[i].Piece, gates[i].Stays);
                    continue;
                }
            }
            if (Turn(bend, left, gate.Left) <= 0)
            {
                if (left == bend || Turn(bend, right, gate.Left) > 0)
                {
                    left = gate.Left;
                    leftAt = i;
                }
                else
                {
                    bend = right;
                    i = rightAt;
                    left = bend;
                    right = bend;
                    leftAt = i;
                    bends[bendCount++] = new Bend(bend, gates[i].Piece, gates[i].Stays);
                }
            }
        }
        bends[bendCount++] = new Bend(aim, end, Stays: true);
        bendCount = Straighten(bendCount);

        count = 0;
        for (var i = 0; i < bendCount && count < corners.Length; i++)
            if (count == 0 || Vector3.DistanceSquared(corners[count - 1], bends[i].At) > 1e-4f)
                corners[count++] = bends[i].At;
        return count;
    }

    /// <summary>Leaves out bends around nothing: the row of pieces went a little aside, but one can walk straight.</summary>
    int Straighten(int count)
    {
        var kept = 1;
        for (var i = 1; i < count; i++)
            if (bends[i].Stays || !CanWalk(bends[kept - 1], bends[i + 1].At))
                bends[kept++] = bends[i];
        return kept;
    }

    /// <summary>Straight to a point, at no higher price?</summary>
    bool CanWalk(in Bend from, Vector3 to)
    {
        var start = from.At;
        var piece = from.Piece;
        var before = (NavPiece?)null;
        for (var steps = 0; steps < 200; steps++)
        {
            NavPiece? next = null;
            foreach (ref readonly var link in CollectionsMarshal.AsSpan(piece.Links))
            {
                if (link.To == before || Turn(start, to, link.Left) < 0 || Turn(start, to, link.Right) > 0) continue;
                // the goal lies before this line
                if (Turn(link.Left, link.Right, to) <= 0) continue;
                next = link.To;
                break;
            }
            if (next == null) return piece.Tile.Holds(piece, to);
            if (costs[next.Area] > costs[from.Piece.Area]) return false;
            before = piece;
            piece = next;
        }
        return false;
    }

    /// <summary>More than 0 when the second point lies to the left of the first, seen from the bend.</summary>
    static float Turn(Vector3 bend, Vector3 first, Vector3 second) =>
        (first.X - bend.X) * (second.Z - bend.Z) - (first.Z - bend.Z) * (second.X - bend.X);
}

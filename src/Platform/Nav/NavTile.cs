using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// A square of the mesh: its floors as runs, and the pieces that they make up. What blocks for a while is cut out of the
/// runs, and the pieces are put together again: that takes no look at the world.
/// </summary>
sealed class NavTile(NavMesh mesh, int x, int z)
{
    /// <summary>Along each side.</summary>
    public const int Cells = 128;

    /// <summary>No piece is longer or wider: on large ones a search couldn't tell a way along one side from one along the other.</summary>
    public const int Largest = 64;

    public readonly int X = x, Z = z;

    /// <summary>Waits to be cut anew.</summary>
    public bool Stale;

    NavRun[] whole = [];
    byte[] heights = [];

    /// <summary>
    /// What is left between the blocks, by row and from left to right, and the piece of each. A body that falls cuts its tile anew: the
    /// lists are as long as they once had to be.
    /// </summary>
    NavRun[] runs = [];

    NavPiece[] pieces = [];
    int runCount;

    /// <summary>The first run of each row, and one more.</summary>
    readonly int[] rows = new int[Cells + 1];

    public ReadOnlySpan<NavRun> Runs => runs.AsSpan(0, runCount);
    public NavPiece PieceOf(int run) => pieces[run];

    /// <summary>Row n holds the runs from FirstOf(n) to the one before FirstOf(n + 1).</summary>
    public int FirstOf(int row) => rows[row];

    public void Take(NavRun[] found, byte[] packedHeights)
    {
        whole = found;
        heights = packedHeights;
        Cut([], []);
    }

    // ---- heights ----

    /// <summary>
    /// A byte for every second, fourth or sixty-fourth cell, as far apart as the floor is even between them. Each lies between the lowest
    /// and the highest floor of the run: these stand in front, with the cell that it began with. A large map has twenty million cells.
    /// </summary>
    /// <param name="off">How far a cell may lie from its true height.</param>
    public static void Pack(int from, ReadOnlySpan<ushort> run, int off, List<byte> into)
    {
        var (low, high) = (ushort.MaxValue, ushort.MinValue);
        foreach (var height in run) (low, high) = (Math.Min(low, height), Math.Max(high, height));
        if (high - low <= off) low = high = (ushort)((low + high) / 2);
        var apart = low == high ? LargestApart : 0;
        if (low < high)
            while (apart < LargestApart && IsEven(run, 1 << (apart + 1), low, high, off)) apart++;
        into.AddRange((byte)from, (byte)apart, (byte)low, (byte)(low >> 8), (byte)high, (byte)(high >> 8));
        if (low == high) return;
        var scale = 255f / (high - low);
        for (var cell = 0; cell < run.Length + (1 << apart) - 1; cell += 1 << apart)
            into.Add((byte)MathF.Round((Math.Clamp(Beyond(run, cell, 1 << apart), low, high) - low) * scale));
    }

    /// <summary>Of cells, as a power of two.</summary>
    const int LargestApart = 6;

    /// <summary>Behind the run's end the floor goes on as it did before, so that its last cells are right.</summary>
    static float Beyond(ReadOnlySpan<ushort> run, int cell, int apart)
    {
        if (cell < run.Length) return run[cell];
        var before = cell - apart;
        return before == run.Length - 1 ? run[^1] : run[before] + (run[^1] - run[before]) * (float)apart / (run.Length - 1 - before);
    }

    static bool IsEven(ReadOnlySpan<ushort> run, int apart, int low, int high, int off)
    {
        for (var cell = 0; cell < run.Length; cell++)
        {
            var before = cell & -apart;
            var (near, far) = (Beyond(run, before, apart), Math.Clamp(Beyond(run, before + apart, apart), low, high));
            if (MathF.Abs(near + (far - near) * (cell - before) / apart - run[cell]) > off) return false;
        }
        return true;
    }

    public float HeightAt(in NavRun run, int cell)
    {
        var packed = heights.AsSpan(run.Heights);
        var (low, high) = (packed[2] | packed[3] << 8, packed[4] | packed[5] << 8);
        if (low == high) return mesh.Unpack(low);
        var apart = packed[1];
        var along = cell - packed[0];
        var at = HeadBytes + (along >> apart);
        float height = packed[at];
        if (along - (along >> apart << apart) is > 0 and var beyond) height += (packed[at + 1] - height) * beyond / (1 << apart);
        return mesh.Unpack(low + height * ((high - low) / 255f));
    }

    const int HeadBytes = 6;

    // ---- places ----

    /// <summary>The middle of a cell, or what lies beside it by parts of a cell.</summary>
    public Vector3 Place(in NavRun run, int cell, float aside = 0, float ahead = 0) =>
        mesh.PlaceOf(X * Cells + cell + aside, Z * Cells + run.Row + ahead) with { Y = HeightAt(run, cell) };

    /// <summary>Whole numbers are where one stands in a cell.</summary>
    Vector3 ToCells(Vector3 point) => (point - mesh.PlaceOf(X * Cells, Z * Cells)) / mesh.Walker.Cell;

    /// <summary>Does a point lie on one of this tile's pieces, or on its rim?</summary>
    public bool Holds(NavPiece piece, Vector3 point)
    {
        var local = ToCells(point);
        var row = (int)MathF.Round(local.Z);
        for (var i = rows[Math.Clamp(row - 1, 0, Cells)]; i < rows[Math.Clamp(row + 2, 0, Cells)]; i++)
            if (pieces[i] == piece && local.X > runs[i].From - 1 && local.X < runs[i].To + 1)
                return true;
        return false;
    }

    // ---- pieces ----

    /// <summary>Room for what a tile is cut into, and for its borders; empty in between.</summary>
    [ThreadStatic] static List<NavRun>? left;

    [ThreadStatic] static List<Border>? borders;

    /// <summary>Leaves out where these boxes leave no room, and makes the pieces.</summary>
    /// <param name="spare">Pieces that are used again.</param>
    public void Cut(List<NavBox> boxes, Stack<NavPiece> spare)
    {
        Stale = false;
        for (var i = 0; i < runCount; i++)
        {
            if (pieces[i].FirstRun != i) continue;
            pieces[i].End();
            spare.Push(pieces[i]);
        }
        left ??= [];
        Span<bool> taken = stackalloc bool[Cells];
        foreach (ref readonly var run in whole.AsSpan())
        {
            if (run.Region is { Island.Counts: false }) continue;
            if (boxes.Count == 0 || !Covers(boxes, run, taken)) left.Add(run);
            else
                for (int cell = run.From, start = -1; cell <= run.To; cell++)
                {
                    if (taken[cell]) start = -1;
                    else if (start < 0) start = cell;
                    if (start >= 0 && (cell == run.To || taken[cell + 1])) left.Add(run with { From = (byte)start, To = (byte)cell });
                }
        }
        runCount = left.Count;
        if (runCount == whole.Length && boxes.Count == 0) runs = whole;
        else
        {
            if (runs == whole || runs.Length < runCount) runs = new NavRun[runCount + runCount / 8];
            left.CopyTo(runs);
        }
        left.Clear();
        for (int row = 0, run = 0; row <= Cells; row++)
        {
            while (run < runCount && runs[run].Row < row) run++;
            rows[row] = run;
        }
        PutTogether(spare);
        JoinInside();
    }

    /// <summary>Marks the cells of a run where boxes are in the way; false when there are none.</summary>
    bool Covers(List<NavBox> boxes, in NavRun run, Span<bool> taken)
    {
        taken.Clear();
        var any = false;
        foreach (var box in boxes)
        {
            var around = box.Bounds.Grown(mesh.Walker.Radius);
            var (low, high) = (ToCells(around.Min), ToCells(around.Max));
            if (run.Row < low.Z || run.Row > high.Z) continue;
            for (var cell = Math.Max((int)low.X, run.From); cell <= Math.Min(high.X, run.To); cell++)
                any |= taken[cell] |= box.Blocks(Place(run, cell), mesh.Walker);
        }
        return any;
    }

    /// <summary>Whether the ends of the runs of a piece still lie on a line: it may cut off more of the floor than it adds.</summary>
    /// <param name="outward">-1 on the left, 1 on the right.</param>
    struct Side(int row, int end, int outward)
    {
        const float Adds = 0.7f;
        const float CutsOff = 1.3f;

        float least = float.MinValue, most = float.MaxValue;

        public bool Follow(int nextRow, int nextEnd)
        {
            float ahead = nextRow - row, aside = nextEnd - end;
            least = MathF.Max(least, (aside - (outward < 0 ? Adds : CutsOff)) / ahead);
            most = MathF.Min(most, (aside + (outward < 0 ? CutsOff : Adds)) / ahead);
            return least <= most;
        }
    }

    /// <summary>A run carries on the piece before it when neither has another neighbour and the sides go on straight.</summary>
    void PutTogether(Stack<NavPiece> spare)
    {
        if (pieces.Length < runCount) pieces = new NavPiece[Math.Max(runCount, runs.Length)];
        else Array.Clear(pieces, runCount, pieces.Length - runCount);
        using var lists = new Lent();
        var lefts = lists.Take<Side>(runCount);
        var rights = lists.Take<Side>(runCount);
        for (var i = 0; i < runCount; i++)
        {
            ref readonly var run = ref runs[i];
            var middle = Place(run, (run.From + run.To) / 2);
            var before = run.Row % Largest == 0 ? -1 : OnlyNeighbour(run, run.Row - 1);
            if (before >= 0 && OnlyNeighbour(runs[before], run.Row) == i)
            {
                var (left, right) = (lefts[before], rights[before]);
                if (left.Follow(run.Row, run.From) && right.Follow(run.Row, run.To))
                {
                    pieces[i] = pieces[before];
                    lefts[i] = left;
                    rights[i] = right;
                    pieces[i].Middle = (pieces[i].First + middle) / 2;
                    continue;
                }
            }
            pieces[i] = (spare.TryPop(out var piece) ? piece : new NavPiece()).Begin(this, run, i, middle);
            lefts[i] = new Side(run.Row, run.From, -1);
            rights[i] = new Side(run.Row, run.To, 1);
        }
    }

    int OnlyNeighbour(in NavRun run, int row)
    {
        var only = -1;
        for (var i = rows[row]; i < rows[row + 1]; i++)
        {
            if (runs[i].Area != run.Area || !Touch(this, run, this, runs[i])) continue;
            if (only >= 0) return -1;
            only = i;
        }
        return only;
    }

    /// <summary>
    /// Can one walk between two runs in neighbouring rows? Corner to corner will do, or narrow slanting ways would break.
    /// Floors above one another lie farther apart than these may.
    /// </summary>
    static bool Touch(NavTile tile, in NavRun run, NavTile otherTile, in NavRun other)
    {
        var (from, to) = (Math.Max(run.From, other.From), Math.Min(run.To, other.To));
        return (from <= to || (from == to + 1 && from % Largest != 0))
            && tile.Level(tile.HeightAt(run, Math.Min(from, run.To)), otherTile.HeightAt(other, Math.Min(from, other.To)));
    }

    bool Level(float height, float other) => MathF.Abs(height - other) < mesh.Walker.Height / 2;

    /// <summary>Each once.</summary>
    public void AddPieces(List<NavPiece> into)
    {
        for (var i = 0; i < runCount; i++)
            if (pieces[i].FirstRun == i)
                into.Add(pieces[i]);
    }

    // ---- ways between pieces ----

    /// <summary>Two pieces that lie side by side in one row after the other.</summary>
    struct Border
    {
        public NavPiece Left, Right;
        public Vector3 First, Last;
        public int Row;
    }

    void JoinInside()
    {
        JoinSides(this, this);
        for (var row = 1; row < Cells; row++) JoinRows(this, row - 1, this, row);
    }

    /// <summary>This tile's last cells with the first ones of the next tile along x.</summary>
    public void JoinRight(NavTile next) => JoinSides(this, next);

    /// <summary>The last row with the first one of the next tile along z.</summary>
    public void JoinAhead(NavTile next) => JoinRows(this, Cells - 1, next, 0);

    static void JoinSides(NavTile tile, NavTile next)
    {
        borders ??= [];
        for (var row = 0; row < Cells; row++)
            for (var i = tile.rows[row]; i < tile.rows[row + 1]; i++)
                for (var j = next.rows[row]; j < next.rows[row + 1]; j++)
                {
                    ref readonly var left = ref tile.runs[i];
                    ref readonly var right = ref next.runs[j];
                    if (tile == next ? left.To + 1 != right.From : left.To != Cells - 1 || right.From != 0) continue;
                    if (!tile.Level(tile.HeightAt(left, left.To), next.HeightAt(right, right.From))) continue;
                    var at = tile.Place(left, left.To, aside: 0.5f);
                    var (a, b) = (tile.pieces[i], next.pieces[j]);
                    var known = borders.Count - 1;
                    while (known >= 0 && (borders[known].Left != a || borders[known].Right != b || borders[known].Row != row - 1)) known--;
                    if (known < 0) borders.Add(new Border { Left = a, Right = b, First = at, Last = at, Row = row });
                    else borders[known] = borders[known] with { Last = at, Row = row };
                }
        foreach (ref readonly var border in CollectionsMarshal.AsSpan(borders)) border.Left.Join(border.Right, border.Last, border.First);
        borders.Clear();
    }

    static void JoinRows(NavTile tile, int row, NavTile next, int nextRow)
    {
        for (var i = tile.rows[row]; i < tile.rows[row + 1]; i++)
            for (var j = next.rows[nextRow]; j < next.rows[nextRow + 1]; j++)
            {
                var (a, b) = (tile.pieces[i], next.pieces[j]);
                ref readonly var run = ref tile.runs[i];
                ref readonly var ahead = ref next.runs[j];
                if (a == b || !Touch(tile, run, next, ahead)) continue;
                // along a slanting border between two areas they are neighbours already
                if (a.Area != b.Area && a.Meets(b)) continue;
                var (from, to) = (Math.Max(run.From, ahead.From), Math.Min(run.To, ahead.To));
                if (from <= to) a.Join(b, tile.Place(run, from, ahead: 0.5f), tile.Place(run, to, ahead: 0.5f));
                else
                {
                    var corner = from == run.From ? tile.Place(run, from, aside: -0.5f, ahead: 0.5f)
                        : tile.Place(run, to, aside: 0.5f, ahead: 0.5f);
                    a.Join(b, corner, corner);
                }
            }
    }

    /// <summary>Forgets the ways into another tile, which is about to be cut anew.</summary>
    public void PartFrom(NavTile other)
    {
        Predicate<NavLink> leadsThere = link => link.To.Tile == other;
        for (var i = 0; i < runCount; i++)
            if (pieces[i].FirstRun == i)
                pieces[i].Links.RemoveAll(leadsThere);
    }

    /// <summary>Remembers which region each run belongs to, however it is cut later.</summary>
    public void KeepRegions()
    {
        for (var i = 0; i < whole.Length; i++) whole[i].Region = pieces[i].Region;
    }
}

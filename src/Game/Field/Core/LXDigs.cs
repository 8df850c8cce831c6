namespace Lorvex;

/// <summary>
/// The ground that players dig. The host makes each stroke, and whoever repeats his strokes in their order has the same ground; who
/// comes late gets the ground as it is by then, bit by bit, and the strokes that follow. A program that can't take it gets all strokes.
/// </summary>
public static class LXDigs
{
    /// <summary>Bytes of the ground in one message.</summary>
    const int Piece = 8000;

    // More than any host has to say of his ground: bytes of it, and strokes while a map is loading.
    const int MostGround = 16 << 20;
    const int MostPending = 20_000;

    sealed class Memory
    {
        /// <summary>On the host, all that changed the ground.</summary>
        public readonly List<(Vector3 At, Vector3 Ahead)> Strokes = [];

        /// <summary>What the host told while there was no field yet.</summary>
        public readonly Queue<Action> Pending = [];

        public readonly MemoryStream Pieces = new();

        /// <summary>As the host told it last, until there is a field that takes it.</summary>
        public byte[] Ground = [];
    }

    static Memory Now => LXNet.Session.Battle.Own<Memory>();

    /// <summary>The host's own stroke, or one that he allows a player.</summary>
    public static void Dig(Vector3 at, Vector3 ahead)
    {
        if (!LXTrenchField.Now.Dig(at, ahead)) return;
        Now.Strokes.Add((at, ahead));
        LXNet.Broadcast(LXTell.Dig, Stroke(at, ahead), inTurn: true);
    }

    static LXNet.Writer Stroke(Vector3 at, Vector3 ahead) => body =>
    {
        body.Vec(at);
        body.Vec(ahead);
    };

    [LXMessage(LXTell.Dig)]
    static void Hear(LXNet.PacketReader body)
    {
        var at = body.Vec();
        var ahead = body.Vec();
        LXEmote.SwingNear(at);
        Later(() => LXTrenchField.Now.Dig(at, ahead));
    }

    /// <summary>To somebody who comes late.</summary>
    internal static void Introduce(LXConn newcomer)
    {
        if (newcomer.TakesGround)
            foreach (var piece in Ground()) newcomer.SendInTurn(LXNet.Framed((byte)LXTell.Ground, piece), bulky: true);
        else
            foreach (var (at, ahead) in Now.Strokes)
                newcomer.SendInTurn(LXNet.Framed((byte)LXTell.Dig, Stroke(at, ahead)), bulky: true);
    }

    internal static IEnumerable<LXNet.Writer> Ground()
    {
        var ground = LXTrenchField.Now.Dug();
        for (var at = 0; at < ground.Length; at += Piece)
        {
            var (first, end) = (at, Math.Min(at + Piece, ground.Length));
            yield return body =>
            {
                body.Write(end == ground.Length);
                body.Write(ground.AsSpan(first, end - first));
            };
        }
    }

    [LXMessage(LXTell.Ground)]
    static void HearGround(LXNet.PacketReader body)
    {
        var last = body.ReadBoolean();
        var pieces = Now.Pieces;
        pieces.Write(body.Rest());
        if (pieces.Length > MostGround) pieces.SetLength(0);
        if (!last) return;
        Now.Ground = pieces.ToArray();
        pieces.SetLength(0);
        Later(static () =>
        {
            if (Now.Ground.Length > 0) LXTrenchField.Now.TakeDug(Now.Ground);
            Now.Ground = [];
        });
    }

    internal static void Later(Action work)
    {
        if (Now.Pending.Count < MostPending) Now.Pending.Enqueue(work);
        Repeat();
    }

    /// <summary>Once there is a field to dig in.</summary>
    internal static void Repeat()
    {
        while (LXTrenchField.Now.Active && Now.Pending.TryDequeue(out var work))
            try
            {
                work();
            }
            catch (Exception error) when (error is IOException or InvalidOperationException)
            {
                Log.Warn($"[LX] sol : {error.Message}");
            }
    }
}

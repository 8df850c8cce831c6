using System.Reflection;

namespace Lorvex;

/// <summary>When the host hears a request. Others are dropped without an answer.</summary>
public enum LXHeard
{
    Always,
    InBattle,

    /// <summary>In battle, and his soldier is there, dead or alive.</summary>
    WithSoldier,

    /// <summary>In battle, and his soldier lives.</summary>
    Alive,

    /// <summary>From the lobby's leader only.</summary>
    FromLeader,
}

/// <summary>
/// Stands on the static method by which the host serves a request: <c>(LXPlayer player, LXNet.PacketReader body)</c>.
/// Put it beside the code that sends the request; nothing else is needed but its number in <see cref="LXAsk"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LXRequestAttribute(LXAsk what, LXHeard heard = LXHeard.Always) : Attribute
{
    public LXAsk What => what;
    public LXHeard Heard => heard;
}

/// <summary>
/// Stands on the static method by which a client hears what the host tells: <c>(LXNet.PacketReader body)</c>.
/// Put it beside the code that tells it; nothing else is needed but its number in <see cref="LXTell"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LXMessageAttribute(LXTell what) : Attribute
{
    public LXTell What => what;

    /// <summary>In an offline war the host hears it too, because what it says is written down nowhere else.</summary>
    public bool HostToo { get; init; }

    /// <summary>It is about a soldier: while he is still to be made, as when the map is being built, it waits for him.</summary>
    public bool OfSoldier { get; init; }
}

/// <summary>Brings messages to the features they belong to; what is in them is the feature's own business.</summary>
public static partial class LXNet
{
    sealed record Served(LXHeard Heard, Action<LXPlayer, PacketReader> Serve);

    sealed record Told(LXMessageAttribute Is, Action<PacketReader> Hear);

    static readonly Served?[] requests = new Served?[256];
    static readonly Told?[] messages = new Told?[256];

    static LXNet() => Learn(typeof(LXNet).Assembly);

    /// <summary>Finds all methods that serve requests or hear messages.</summary>
    static void Learn(Assembly code)
    {
        const BindingFlags any = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        foreach (var type in code.GetTypes())
            foreach (var method in type.GetMethods(any))
            {
                if (method.GetCustomAttribute<LXRequestAttribute>() is { } request)
                    Put(requests, (byte)request.What, new Served(request.Heard, method.CreateDelegate<Action<LXPlayer, PacketReader>>()));
                if (method.GetCustomAttribute<LXMessageAttribute>() is { } message)
                    Put(messages, (byte)message.What, new Told(message, method.CreateDelegate<Action<PacketReader>>()));
            }

        static void Put<T>(T?[] table, byte number, T row) where T : class
        {
            if (table[number] != null) Log.Error($"[LX] two features use message {number}");
            table[number] = row;
        }
    }

    // ---- from players to the host ----

    /// <summary>Asks the host for something. On the host itself it is served at once, by the same rules as for everybody.</summary>
    public static void Request(LXAsk what, Writer? body = null)
    {
        if (!IsHost) Session.Link?.Server?.Send(Framed((byte)what, body), droppable: false);
        else if (Me is { } me) Locally((byte)what, body, reader => ApplyRequest(me, what, reader));
    }

    /// <summary>The host serves what a player asks.</summary>
    internal static void ApplyRequest(LXPlayer player, LXAsk what, PacketReader body)
    {
        if (requests[(byte)what] is { } request && Hears(request.Heard, player)) request.Serve(player, body);
    }

    static bool Hears(LXHeard heard, LXPlayer player) => heard switch
    {
        LXHeard.Always => true,
        LXHeard.FromLeader => player.Id == Session.LeaderId,
        LXHeard.InBattle => InBattle,
        LXHeard.WithSoldier => InBattle && player.Soldier,
        _ => InBattle && player.Soldier is { Alive: true },
    };

    // ---- from the host to players ----

    /// <summary>The host tells all players. Who plays on the host knows already.</summary>
    /// <param name="inTurn">A newcomer hears it after all that he still gets bit by bit.</param>
    /// <param name="repeated">It is told again soon: whose line is full doesn't get it now.</param>
    public static void Broadcast(LXTell what, Writer? body = null, bool inTurn = false, bool repeated = false)
    {
        if (!IsHost || Session.Link == null) return;
        var frame = Framed((byte)what, body);
        foreach (var conn in Session.Link.Conns)
            if (conn.Player != null)
                if (inTurn) conn.SendInTurn(frame);
                else conn.Send(frame, droppable: repeated);
        if (Session.Offline && messages[(byte)what] is { Is.HostToo: true }) Locally((byte)what, body, reader =>
            ClientMessage(what, reader));
    }

    /// <summary>The host tells only the player whose soldier it is.</summary>
    public static void ToOwner(LXBrain? soldier, LXTell what, Writer? body = null)
    {
        if (IsHost) Send(PlayerOf(soldier)?.Conn, what, body);
    }

    /// <summary>A client hears what the host tells.</summary>
    internal static void ClientMessage(LXTell what, PacketReader body)
    {
        if (messages[(byte)what] is not { } told) return;
        if (!told.Is.OfSoldier || !LXCopies.Soldiers.Postpone(what, body)) told.Hear(body);
    }

    // ---- how ----

    static readonly MemoryStream frame = new(4096);
    static readonly BinaryWriter frameWriter = new(frame);

    internal static void Send(LXConn? conn, LXTell what, Writer? body = null) => conn?.Send(Framed((byte)what, body), droppable: false);

    /// <summary>Length, number, body; it stands there until the next frame is written.</summary>
    internal static ReadOnlySpan<byte> Framed(byte number, Writer? body)
    {
        frame.SetLength(0);
        frameWriter.Write((ushort)0);
        frameWriter.Write(number);
        body?.Invoke(frameWriter);
        var length = (int)frame.Length - FrameHead;
        // a wrong length would garble everything behind it
        if (length > ushort.MaxValue) throw new InvalidDataException($"message {number} has {length} bytes");
        frame.Position = 0;
        frameWriter.Write((ushort)length);
        return frame.GetBuffer().AsSpan(0, (int)frame.Length);
    }

    const int FrameHead = 3;

    /// <summary>Reads what was just written, as if it had come over the network.</summary>
    static void Locally(byte number, Writer? body, Action<PacketReader> read)
    {
        using var reader = Borrow(Framed(number, body)[FrameHead..]);
        try
        {
            read(reader.It);
        }
        catch (Exception error)
        {
            Log.Exception(error, $"[LX] message {number}");
        }
    }
}

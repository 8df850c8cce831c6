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
/// Put it beside the code that sends the request; nothing else is needed.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LXRequestAttribute(byte number, LXHeard heard = LXHeard.Always) : Attribute
{
    public byte Number => number;
    public LXHeard Heard => heard;
}

/// <summary>
/// Stands on the static method by which a client hears what the host tells: <c>(LXNet.PacketReader body)</c>.
/// Put it beside the code that tells it; nothing else is needed.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LXMessageAttribute(byte number) : Attribute
{
    public byte Number => number;

    /// <summary>In an offline war the host hears it too, because what it says is written down nowhere else.</summary>
    public bool HostToo { get; init; }
}

/// <summary>Brings messages to the features they belong to; what is in them is the feature's own business.</summary>
public static partial class LXNet
{
    sealed record Served(LXHeard Heard, Action<LXPlayer, PacketReader> Serve);

    sealed record Told(bool HostToo, Action<PacketReader> Hear);

    static readonly Served?[] requests = new Served?[256];
    static readonly Told?[] messages = new Told?[256];

    static LXNet() => Learn(typeof(LXNet).Assembly);

    /// <summary>Finds all methods that serve requests or hear messages.</summary>
    internal static void Learn(Assembly code)
    {
        const BindingFlags any = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        foreach (var type in code.GetTypes())
            foreach (var method in type.GetMethods(any))
            {
                if (method.GetCustomAttribute<LXRequestAttribute>() is { } request)
                    Put(requests, request.Number, new Served(request.Heard, method.CreateDelegate<Action<LXPlayer, PacketReader>>()));
                if (method.GetCustomAttribute<LXMessageAttribute>() is { } message)
                    Put(messages, message.Number, new Told(message.HostToo, method.CreateDelegate<Action<PacketReader>>()));
            }

        static void Put<T>(T?[] table, byte number, T row) where T : class
        {
            if (table[number] != null) Log.Error($"[LX] two features use message {number}");
            table[number] = row;
        }
    }

    /// <summary>
    /// Asks the host for something. On the host itself it is served at once, by the same rules as for everybody.
    /// </summary>
    public static void Request(byte number, Writer? body = null)
    {
        if (IsHost && Me is { } me) Locally(body, reader => ApplyRequest(me, number, reader));
    }

    /// <summary>The host serves what a player asks.</summary>
    internal static void ApplyRequest(LXPlayer player, byte number, PacketReader body)
    {
        if (requests[number] is { } request && Hears(request.Heard, player)) request.Serve(player, body);
    }

    static bool Hears(LXHeard heard, LXPlayer player) => heard switch
    {
        LXHeard.Always => true,
        LXHeard.FromLeader => player.Id == LeaderId,
        LXHeard.InBattle => InBattle,
        LXHeard.WithSoldier => InBattle && player.Soldier,
        _ => InBattle && player.Soldier is { Alive: true },
    };

    /// <summary>A client hears what the host tells.</summary>
    internal static void ClientMessage(byte number, PacketReader body) => messages[number]?.Hear(body);

    /// <summary>The host tells all players.</summary>
    public static void Broadcast(byte number, Writer? body = null)
    {
        if (!IsHost) return;
        if (messages[number] is { HostToo: true }) Locally(body, reader => ClientMessage(number, reader));
    }

    /// <summary>The host tells only the player whose soldier it is. Who plays on the host knows already.</summary>
    public static void ToOwner(LXBrain? soldier, byte number, Writer? body = null)
    {
    }

    /// <summary>Reads what was just written, as if it had come over the network.</summary>
    static void Locally(Writer? body, Action<PacketReader> read)
    {
        using var written = new MemoryStream();
        using (var writer = new BinaryWriter(written)) body?.Invoke(writer);
        try
        {
            read(new PacketReader().Take(written.ToArray()));
        }
        catch (Exception error)
        {
            Log.Exception(error, "own message");
        }
    }
}

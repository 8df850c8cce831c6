/*
 * Carries lobby choices from players to the host and the resulting state back to clients. Requests
 * arrive through ApplyRequest, change the player or Session on the host, and mark the lobby as
 * changed with BroadcastLobby. TellLobby later turns that mark into one message, which WriteLobby
 * fills and ReadLobby unpacks into the client's own Session and Players. SetMatch and StartMatch
 * are the local leader's way in: a host acts directly, a client sends a request.
 */
namespace Lorvex;

/// <summary>
/// The lobby: players choose a side, say ready, and their leader starts the match. The host keeps the truth and tells all of it
/// when something has changed.
/// </summary>
public static partial class LXNet
{
    /// <summary>
    /// Two decimal digits, one per side, so 99 means nine bots on each.
    /// </summary>
    const int MostBotCode = 99;

    // ---- what players ask ----

    [LXRequest(LXAsk.Side)]
    static void ChooseSide(LXPlayer player, PacketReader body)
    {
        var side = body.ReadByte() == 0 ? 0 : 1;
        // A byte can't be negative, so only the upper bound needs checking before the squad is
        // stored.
        var squad = body.ReadByte();
        if (squad >= Session.Squads[side].Count) return;
        // Only a change of side is held to the limit; moving between squads of a full side still
        // works.
        if (side != player.Team && Count(side) >= MaxPerTeam) TellPlayer(player, $"Team full ({MaxPerTeam} max)");
        else
        {
            if (side != player.Team)
            {
                // Leaving and dying come before Team is overwritten, so both still run with the
                // player on his old side.
                LXSquads.Leave(player);
                // nobody fights on among those whom he has left; at home he changes his clothes
                if (!LXScene.Bunker) Kill(player.Soldier);
            }
            player.Team = side;
            player.Squad = squad;
            player.Ready = false;
        }
        BroadcastLobby();
    }

    [LXRequest(LXAsk.Kit)]
    static void ChooseKit(LXPlayer player, PacketReader body)
    {
        var role = body.Text();
        // An unknown role name leaves the old role, but the rest of the kit is still read and
        // applied.
        if (Enum.GetValues<LXBrain.Role>().Any(known => LXBrain.RoleName(known) == role)) player.Role = role;
        TakeWeapons(player, body.Text(), body.Text());
        player.Jacket = body.ReadByte();
        player.Helmet = body.ReadByte();
        player.Vest = body.ReadByte();
        // Gear is the optional last byte: a request that ends before it means none, and bits
        // outside All are masked off.
        player.Gear = body.More ? (LXGear)body.ReadByte() & LXGear.All : LXGear.None;
        BroadcastLobby();
    }

    /// <summary>Two ids; what isn't in the catalogue, or in the wrong hand, changes nothing.</summary>
    internal static void TakeWeapons(LXPlayer player, string primary, string pistol)
    {
        // Each hand is judged alone, so a bad primary doesn't stop a good pistol from being taken.
        if (LXWeaponList.Get(primary) is { Class: not (LXWeaponClass.Pistol or LXWeaponClass.Launcher) }) player.Primary = primary;
        if (LXWeaponList.Get(pistol) is { Class: LXWeaponClass.Pistol }) player.Pistol = pistol;
    }

    [LXRequest(LXAsk.Ready)]
    static void SayReady(LXPlayer player, PacketReader body)
    {
        player.Ready = body.ReadBoolean();
        BroadcastLobby();
    }

    [LXRequest(LXAsk.Match, LXHeard.FromLeader)]
    static void ChooseMatch(LXPlayer player, PacketReader body)
    {
        // a server that plays its own rotation takes no orders
        if (Session.Kind == LXSessionKind.WarServer) return;
        var map = body.Text();
        if (LXScenes.IsMap(map)) Session.Map = map;
        // A byte may hold up to 255; without the cap, 120 would give side 0 twelve bots, since
        // BotsFor divides by ten.
        Session.BotCode = Math.Min((int)body.ReadByte(), MostBotCode);
        BroadcastLobby();
    }

    [LXRequest(LXAsk.Start, LXHeard.FromLeader)]
    static void AskStart(LXPlayer player, PacketReader body)
    {
        if (Session.Kind != LXSessionKind.WarServer) HostStart();
    }

    // ---- what this machine's player does ----

    public static void SetMatch(string map, int bots)
    {
        if (!IsLeader) return;
        // On a client this only runs ahead of the host: the next lobby it receives overwrites both
        // values.
        Session.Map = map;
        Session.BotCode = Math.Clamp(bots, 0, MostBotCode);
        if (IsHost) BroadcastLobby();
        else
            Request(LXAsk.Match, body =>
            {
                body.Write(map);
                body.Write((byte)Session.BotCode);
            });
    }

    public static void StartMatch()
    {
        if (!IsLeader) return;
        if (IsHost) HostStart();
        else Request(LXAsk.Start);
    }

    // ---- bots ----

    public static int MakeBotCode(int ukraine, int russia) =>
        Math.Clamp(ukraine, 0, MaxBotsPerTeam) * 10 + Math.Clamp(russia, 0, MaxBotsPerTeam);

    /// <summary>
    /// Side 0 has the tens and side 1 the units: code 47 gives 4 and 7. Offline, the round plan's
    /// own number goes first unless it is negative.
    /// </summary>
    public static int BotsFor(int side)
    {
        side = Math.Clamp(side, 0, 1);
        if (Session.Offline && LXRounds.Plan.OwnBots[side] is >= 0 and var own) return own;
        return side == 0 ? Session.BotCode / 10 : Session.BotCode % 10;
    }

    // ---- the whole lobby, from the host to everybody ----

    /// <summary>Between two lobbies, in real seconds: however often something changes, everybody's line bears it.</summary>
    const double LobbyPause = 0.5;

    /// <summary>Everybody hears of it in this frame, or, when they have just heard of something else, a moment later.</summary>
    public static void BroadcastLobby() => AsHost.LobbyChanged = true;

    static void TellLobby(bool now = false)
    {
        // While the pause lasts the mark stays set, so nothing is lost: after a lobby at 10.0,
        // changes at 10.1 and 10.3 go out together in the first call from 10.5 on. With now the
        // pause is skipped, but an unchanged lobby still isn't sent.
        if (!AsHost.LobbyChanged || (Time.Real < AsHost.NextLobby && !now)) return;
        AsHost.LobbyChanged = false;
        AsHost.NextLobby = Time.Real + LobbyPause;
        Broadcast(LXTell.Lobby, WriteLobby);
    }

    /// <summary>
    /// Fields carry no names or tags, so ReadLobby must take them in exactly this order and with
    /// the same widths.
    /// </summary>
    static void WriteLobby(BinaryWriter body)
    {
        body.Write(Session.Map);
        body.Write((byte)Session.BotCode);
        body.Write(Session.LeaderId);
        body.Write(InBattle);
        // The number of squad lists isn't sent; both ends must hold equally many.
        foreach (var names in Session.Squads)
        {
            body.Write((byte)names.Count);
            foreach (var name in names) body.Write(name);
        }
        body.Write((byte)Players.Count);
        foreach (var player in Players)
        {
            body.Write(player.Id);
            body.Write(player.Name);
            body.Write((byte)player.Team);
            body.Write((byte)player.Squad);
            body.Write(player.Role);
            body.Write(player.Primary);
            body.Write(player.Pistol);
            body.Write(player.Ready);
            body.Write((byte)player.Jacket);
            body.Write((byte)player.Helmet);
            body.Write((byte)player.Vest);
        }
        // These later passes send no count or ids: the reader matches them to players by their
        // order in the list.
        foreach (var player in Players)
        {
            body.Write(player.Pid);
            body.Write(player.Clan);
        }
        LXSquads.Write(body);
        foreach (var player in Players) body.Write((byte)player.Gear);
    }

    [LXMessage(LXTell.Lobby)]
    static void ReadLobby(PacketReader body)
    {
        Session.Map = LXScenes.Told(body.Text());
        Session.BotCode = body.ReadByte();
        Session.LeaderId = body.ReadInt32();
        Session.ServerInBattle = body.ReadBoolean();
        foreach (var names in Session.Squads)
        {
            names.Clear();
            for (var left = body.ReadByte(); left > 0; left--) names.Add(body.Text());
        }
        // Players are built anew with each lobby, so an LXPlayer kept from before is no longer in
        // the list.
        Players.Clear();
        for (var left = body.ReadByte(); left > 0; left--)
            Players.Add(new LXPlayer
            {
                Id = body.ReadInt32(),
                Name = body.Text(),
                Team = Math.Min((int)body.ReadByte(), 1),
                Squad = body.ReadByte(),
                Role = body.Text(),
                Primary = body.Text(),
                Pistol = body.Text(),
                Ready = body.ReadBoolean(),
                Jacket = body.ReadByte(),
                Helmet = body.ReadByte(),
                Vest = body.ReadByte(),
            });
        // Each block from here on is read only if bytes remain, so a shorter message still gives a
        // usable lobby.
        if (body.More)
            foreach (var player in Players)
            {
                player.Pid = body.Text();
                player.Clan = body.Text();
            }
        // This must consume exactly what LXSquads.Write wrote, or the gear bytes behind it are
        // misread.
        if (body.More) LXSquads.Read(body);
        if (body.More)
            foreach (var player in Players) player.Gear = (LXGear)body.ReadByte() & LXGear.All;
    }
}

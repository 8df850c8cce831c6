namespace Lorvex;

/// <summary>
/// "status-PORT.json": what a server plays, for web pages and for the other servers of the machine, which choose another round.
/// </summary>
static class LXStatusFile
{
    const double Seconds = 15;

    /// <summary>Seconds after which a server that tells nothing new has stopped.</summary>
    const long Fresh = 120;

    /// <summary>Of one server.</summary>
    sealed class Memory
    {
        public double Next;
    }

    /// <summary>Every frame of a server.</summary>
    internal static void Tick()
    {
        var memory = LXNet.Session.Own<Memory>();
        if (Time.Unscaled < memory.Next) return;
        memory.Next = Time.Unscaled + Seconds;
        try
        {
            LXServer.Write($"status-{LXNet.Port}.json", Now(), open: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"[LX] fichier d'état : {error.Message}");
        }
    }

    static object Now()
    {
        var game = LXNet.InBattle && LXFrontGame.Active ? LXFrontGame.Instance : null;
        var players = LXNet.Players.FindAll(static player => player.Conn is { Closed: false });
        var points = game?.Points.FindAll(static point => point) ?? [];
        return new
        {
            Time = LXServer.Now, LXScenes.Version, Protocol = LXNet.Version, State = LXNet.InBattle ? "battle" : "lobby", LXNet.Session.Map,
            LXNet.MaxPlayers, Mode = LXFrontline.Points ? "capture" : "frontline", Next = LXRotation.Upcoming.Name, ResetIn = 0,
            Winner = game?.Winner ?? -1, Clock = LXWeather.ClockNow(out var sky), Weather = sky,
            Players = players.Select(static player => new
            {
                player.Name, player.Team, Squad = LXNet.Session.Squads[player.Team].ElementAtOrDefault(player.Squad) ?? "", player.Role,
                InBattle = player.Joined, Alive = player.Soldier is { Alive: true }, Kills = player.Soldier?.Kills ?? 0,
            }),
            Points = points.Select(static point => new
            {
                point.Label, Owner = Math.Clamp(point.Owner, -1, 1), Base = point.HomeBase,
                Control = Percent(Math.Clamp(point.Control, -1, 1)),
            }),
            Teams = Enumerable.Range(0, 2).Select(side => new
            {
                Name = LXFactions.TeamNames[side], Players = players.Count(player => player.Team == side),
                Bots = LXBrain.All.Count(soldier => soldier && soldier.Alive && !LXNet.IsPlayerSoldier(soldier) && soldier.Team == side),
                Points = LXFrontline.Points ? points.Count(point => point.Owner == side) : Percent(LXFront.Now.Share(side)),
                Ground = Percent(LXFront.Now.Share(side)), Tickets = LXHealth.TicketsOf(side),
            }),
        };
    }

    static int Percent(float share) => (int)MathF.Round(100 * share);

    sealed record Told(long Time = 0, string Map = "", string Mode = "");

    /// <summary>What the other servers of this folder play now.</summary>
    internal static List<LXRotation.Round> OtherServersRounds()
    {
        var rounds = new List<LXRotation.Round>();
        foreach (var file in Directory.GetFiles(Folders.Data, "status-*.json"))
        {
            if (Path.GetFileName(file) == $"status-{LXNet.Port}.json" || Read(file) is not { Map: not "" } told) continue;
            if (LXServer.Now - told.Time <= Fresh) rounds.Add(new(told.Map, told.Mode == "capture"));
        }
        return rounds;
    }

    static Told? Read(string file)
    {
        try
        {
            return LXSite.Read<Told>(File.ReadAllText(file));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // it is being replaced
            return null;
        }
    }
}

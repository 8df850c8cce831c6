namespace Lorvex;

/// <summary>Who killed whom, and what else is told to everybody.</summary>
public sealed partial class LXBattle
{
    /// <summary>A line of the feed: a death, or with <see cref="IsEvent"/> a text in the colour of <see cref="VictimTeam"/>.</summary>
    public readonly record struct Kill(string Killer, int KillerTeam, string Victim, int VictimTeam, double Time,
        string Cause = "", string Text = "")
    {
        public bool IsEvent => Text != "";
    }

    const int MostLines = 40;

    /// <summary>Seconds after which a wound has nothing to do with a death any more.</summary>
    const float CreditSeconds = 180;

    /// <summary>The oldest first.</summary>
    public readonly List<Kill> Kills = [];

    readonly HashSet<LXBrain> dead = [];

    /// <summary>On the host everybody else hears of it too.</summary>
    public void AddKill(Kill kill)
    {
        Kills.Add(kill);
        if (Kills.Count > MostLines) Kills.RemoveAt(0);
        LXNet.Broadcast(LXTell.Kill, body =>
        {
            body.Write(kill.Killer);
            body.Write((sbyte)kill.KillerTeam);
            body.Write(kill.Victim);
            body.Write((sbyte)kill.VictimTeam);
            body.Write(kill.Cause);
            body.Write(kill.Text);
        });
    }

    [LXMessage(LXTell.Kill)]
    static void HearKill(LXNet.PacketReader body)
    {
        var kill = new Kill(body.Text(), body.ReadSByte(), body.Text(), body.ReadSByte(), Time.Unscaled, body.Text(),
            body.Text(LXNet.PacketReader.LongText));
        if (Instance is { } battle && battle) battle.AddKill(kill);
    }

    /// <summary>A line that tells something about a side.</summary>
    public void Event(string text, int team) => AddKill(new Kill("", -1, "", team, Time.Unscaled, Text: text));

    public static void Report(string text, int team) => Instance?.Event(text, team);

    /// <summary>Where soldiers are simulated: others can't know whose bullet it was.</summary>
    void TrackDeaths()
    {
        if (LXNet.IsClient) return;
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || !soldier.Body || soldier.Alive || !dead.Add(soldier)) continue;
            var killer = soldier.Body.LastAttacker is { } attacker && attacker && Time.Now - soldier.Body.LastAttackTime < CreditSeconds
                ? attacker.Brain : null;
            if (killer && killer.Team != soldier.Team)
            {
                var credited = killer!;
                while (credited.NextLife is { } next && next) credited = next;
                credited.Kills++;
            }
            AddKill(new Kill(killer ? killer.Name : "", killer ? killer.Team : -1, soldier.Name, soldier.Team, Time.Unscaled));
        }
        // a long battle buries many
        dead.RemoveWhere(static soldier => !soldier);
    }
}

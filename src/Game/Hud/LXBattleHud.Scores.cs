namespace Lorvex;

/// <summary>Who fights on each side and how many he killed, for as long as Tab is held.</summary>
public sealed partial class LXBattleHud
{
    const double ScoreSeconds = 0.25;

    // Of the board, on a screen 1080 tall.
    const float BoardTop = 176;
    const float Column = 400;
    const float Between = 12;
    const float HeadTall = 40;
    const float RowTall = 24;
    const float BoardFoot = 180;

    static readonly Style
        side = new() { Font = LXUiSkin.FontBold, Size = 24, Align = Align.MiddleLeft },
        sideKills = new() { Font = LXUiSkin.FontBold, Size = 24, Align = Align.MiddleRight },
        fighter = new() { Font = LXUiSkin.Font, Size = 18, Align = Align.MiddleLeft },
        fighterKills = new() { Font = LXUiSkin.FontBold, Size = 18, Align = Align.MiddleRight };

    readonly record struct Score(string Name, int Kills, string Text, bool Own, bool Alive);

    readonly List<Score>[] scores = [[], []];
    readonly string[] sums = ["", ""];
    double nextScores;

    /// <summary>The living, and players who wait for their next life. The best come first.</summary>
    void CountScores()
    {
        foreach (var list in scores) list.Clear();
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || soldier.Team is not (0 or 1) || !soldier.Alive && !LXNet.IsPlayerSoldier(soldier)) continue;
            var own = soldier == director.OnFoot.Soldier;
            scores[soldier.Team].Add(new(soldier.Node.Name.Trim(), soldier.Kills, $"{soldier.Kills}", own, soldier.Alive));
        }
        for (var team = 0; team < 2; team++)
        {
            scores[team].Sort(static (one, other) =>
                one.Kills != other.Kills ? other.Kills - one.Kills : string.CompareOrdinal(one.Name, other.Name));
            sums[team] = $"{director.TeamKills[team]}";
        }
    }

    void Scoreboard()
    {
        if (Time.Unscaled >= nextScores)
        {
            nextScores = Time.Unscaled + ScoreSeconds;
            CountScores();
        }
        var room = Math.Max((int)((height - BoardTop - HeadTall - BoardFoot) / RowTall), 1);
        for (var team = 0; team < 2; team++)
        {
            var list = scores[team];
            var x = width / 2 + (team == 0 ? -Column - Between / 2 : Between / 2);
            var rows = Math.Min(list.Count, room);
            Gui.Fill(new Rect(x, BoardTop, Column, HeadTall + rows * RowTall + 8), ink.WithAlpha(0.8f));
            Gui.Fill(new Rect(x, BoardTop, Column, 3), Team(team));
            var head = new Rect(x + 14, BoardTop + 3, Column - 28, HeadTall - 3);
            Gui.Label(head, LXLang.T(LXFactions.TeamNames[team]), side, Color.Mix(Team(team), Color.White, 0.25f));
            Gui.Label(head, sums[team], sideKills, LXUiSkin.Text);

            // who is too far down for the board still finds himself in its last row
            var own = list.FindIndex(static score => score.Own);
            for (var i = 0; i < rows; i++)
                ScoreRow(list[i == rows - 1 && own > i ? own : i], new Rect(x, BoardTop + HeadTall + i * RowTall, Column, RowTall));
        }
    }

    static void ScoreRow(in Score score, Rect row)
    {
        if (score.Own)
        {
            Gui.Fill(row, LXUiSkin.Accent.WithAlpha(0.3f));
            Gui.Fill(row with { Width = 4 }, LXUiSkin.Accent);
        }
        var color = score.Own ? Color.White : score.Alive ? LXUiSkin.Text : LXUiSkin.Muted.WithAlpha(0.6f);
        var inside = new Rect(row.X + 14, row.Y, row.Width - 28, row.Height);
        Gui.Label(inside with { Width = inside.Width - 60 }, score.Name, fighter, color);
        Gui.Label(inside, score.Text, fighterKills, color);
    }
}

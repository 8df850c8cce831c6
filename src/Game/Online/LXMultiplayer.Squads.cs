namespace Lorvex;

/// <summary>The squads of the player's side: one to join, his own to leave, a new one to found.</summary>
public sealed partial class LXMultiplayer
{
    const int SquadNameLength = 20;

    string newSquad = "";
    int newTape;
    Vector2 squadsSeen;

    void DrawSquads(Rect room, LXPlayer me)
    {
        const float Row = 98;
        const float Button = 130;
        Gui.Label(room with { Height = 30 }, LXLang.T("SQUADS"), head);
        room = new(room.X, room.Y + 38, room.Width, room.Height - 38);
        var own = LXSquads.All.Where(squad => squad.Team == me.Team).OrderBy(static squad => squad.Num).ToArray();
        var alone = LXNet.Players.Where(player => player.Team == me.Team && player.SquadNo < 1).ToArray();

        using (Gui.Scroll(room, ref squadsSeen, new(room.Width, Math.Max(own.Length, 1) * (Row + 8) + (alone.Length > 0 ? 70 : 0))))
        {
            var y = 0f;
            if (own.Length == 0)
            {
                Gui.Label(new Rect(0, 0, room.Width - 16, Row), LXLang.T("No squad yet on your side: create the first one!"), story);
                y += Row + 8;
            }
            foreach (var squad in own)
            {
                var row = new Rect(0, y, room.Width - 16, Row);
                var members = LXNet.Players.FindAll(player => player.Team == squad.Team && player.SquadNo == squad.Num);
                var mine = squad.Num == me.SquadNo;
                Gui.Fill(row, mine ? new Color(0.16f, 0.21f, 0.1f) : LXUiSkin.Panel);
                Gui.Fill(new Rect(row.X, y, 8, Row), LXLook.TapeColorFor(squad.Team, squad.Tape));
                var text = row.Width - Button - 44;
                Gui.Label(new Rect(row.X + 22, y + 6, text, 42), $"{squad.Num}  {squad.Name}   {members.Count}/{LXSquads.Max}",
                    head with { Size = 26, Text = Color.White, Clip = true });
                Gui.Label(new Rect(row.X + 22, y + 50, text, 36),
                    string.Join("   ", members.Select(player => (player.Id == squad.Leader ? "★ " : "") + player.Name)), about,
                    mine ? squadMate : LXUiSkin.Muted);
                var button = new Rect(row.Right - Button - 12, y + 20, Button, Row - 40);
                if (mine) LXTap.Button(button, "LEAVE", plain, LXSquads.AskLeave);
                else if (members.Count < LXSquads.Max) LXTap.Button(button, "JOIN", chosen, () => LXSquads.AskJoin(squad.Num));
                else Gui.Label(button, LXLang.T("FULL"), number with { Size = 24 });
                y += Row + 8;
            }
            if (alone.Length > 0) Gui.Label(new Rect(0, y, room.Width - 16, 70),
                $"{LXLang.T("Not in a squad")}:  {string.Join(", ", alone.Select(static player => player.Name))}", story);
        }
    }

    void DrawFounding(Rect room, LXPlayer me)
    {
        Gui.Fill(room, LXUiSkin.Panel);
        var (x, y, wide) = (room.X + 18, room.Y + 8, room.Width - 36);
        Gui.Label(new Rect(x, y, wide, 40), LXLang.T("CREATE A SQUAD"), head with { Text = LXUiSkin.Text });
        Gui.Field(new Rect(x, y + 48, wide, 58), ref newSquad, SquadNameLength, hint: LXLang.T("Squad name"), style: typed);

        Gui.Label(new Rect(x, y + 114, wide, 32), LXLang.T("TAPE COLOUR"), head);
        var tapes = LXSquads.TapeNames[me.Team];
        newTape = Math.Min(newTape, tapes.Length - 1);
        var each = (wide + 8) / tapes.Length - 8;
        for (var i = 0; i < tapes.Length; i++)
        {
            var tape = i;
            var at = new Rect(x + i * (each + 8), y + 150, each, 64);
            LXTap.Button(at, tapes[i], (i == newTape ? chosen : plain) with { Size = 21, Padding = new(0, 0, 0, 12) },
                () => newTape = tape);
            Gui.Fill(new Rect(at.X, at.Bottom - 12, at.Width, 12), LXLook.TapeColorFor(me.Team, i));
        }

        var name = newSquad.Trim();
        using (Gui.Keep())
        {
            Gui.Enabled = name.Length >= LXSquads.ShortestName;
            LXTap.Button(new Rect(x, y + 232, wide, 70), "CREATE", chosen, () =>
            {
                LXSquads.AskCreate(name, newTape);
                newSquad = "";
            });
        }
        if (room.Height > 500) Gui.Label(new Rect(x, y + 324, wide, 200),
            LXLang.T("The squad leader places the rally point (squad spawn) and builds FOBs "
                + "with the logistics truck (whole side spawns)."), story);
    }
}

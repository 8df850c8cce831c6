namespace Lorvex;

/// <summary>A battle against bots on this machine: which map, how, on whose side, against how many.</summary>
public sealed partial class LXMultiplayer
{
    const int UsualBots = 5;
    const int ManyBots = 12;

    /// <summary>Per side; fewer where the weakest phones have to move them.</summary>
    static int MostBots => LXPotato.On ? 5 : 30;

    static readonly string[] OfflineMaps = Array.ConvertAll(LXScenes.Maps, static map => map.Key);

    bool offCapture;
    int offMap, offTeam, offBots;

    void RecallOffline()
    {
        offMap = Math.Clamp(Prefs.GetInt("lx.off.map", 0), 0, OfflineMaps.Length - 1);
        offTeam = Math.Clamp(Prefs.GetInt("lx.off.team", 0), 0, 1);
        offBots = Math.Clamp(Prefs.GetInt("lx.off.bots", UsualBots), 1, MostBots);
        offCapture = Prefs.GetInt("lx.off.capture", 1) == 1;
    }

    void DrawOffline(Rect panel)
    {
        offBots = Math.Min(offBots, MostBots);
        var x = panel.X + Edge;
        var y = panel.Y + 136;
        var inner = panel.Width - 2 * Edge;
        Gui.Label(new Rect(x, panel.Y + 22, inner, 62), LXLang.T("OFFLINE"), title);
        Gui.Label(new Rect(x, panel.Y + 84, inner, 32),
            LXLang.T("The same war as online, against bots. No internet needed. No Ruzivazidu or quests offline."), about);

        Choice("MAP", Array.ConvertAll(OfflineMaps, static map => map.ToUpperInvariant()), offMap, to => offMap = to);
        var map = OfflineMaps[offMap];
        var winter = LXWinter.HasWinter(map);
        if (winter) Choice("SEASON", ["WINTER", "NORMAL"], LXWinter.OfflineChoice(map) ? 0 : 1, to =>
        {
            Prefs.SetInt(LXWinter.PrefKey(map), 1 - to);
            Prefs.Save();
        }, from: 0.5f, endsRow: false);
        Choice("MODE", ["CAPTURE", "FRONTLINE"], offCapture ? 0 : 1, to => offCapture = to == 0, to: winter ? 0.5f : 1);
        Choice("YOUR SIDE", ["UKRAINE", "RUSSIA"], offTeam, to => offTeam = to);

        Gui.Label(new Rect(x, y, 260, ChoiceHeight), LXLang.T("BOTS PER SIDE"), head);
        Gui.Label(new Rect(x + 260, y, 80, ChoiceHeight), offBots.ToString(), number);
        More("−", -1, 360);
        More("+", 1, 462);
        if (MostBots > 5) More("+5", 5, 564);
        var hint = LXRounds.MostSoldiersHere < 2 * offBots + 1
            ? LXLang.T("{0} soldiers alive at once: the others arrive as reinforcements.", LXRounds.MostSoldiersHere)
            : offBots > ManyBots ? LXLang.T("Many bots: needs a strong machine.") : "";
        Gui.Label(new Rect(x + 680, y, inner - 680, ChoiceHeight), hint, about);

        DrawKit(new Rect(x, y + ChoiceHeight + 14, inner, panel.Y + 802 - y - ChoiceHeight - 14), offTeam);
        LXTap.Button(new Rect(x, panel.Y + 816, inner, 96), "START THE BATTLE", start, HostLan);
        DrawFoot(panel, "BACK");
        LXTap.Button(new Rect(panel.Right - Edge - 460, panel.Y + 928, 460, 64), "PLAY WITH FRIENDS", plain, () => Go(Page.Direct));

        // a whole row, or the part of it from here to there
        void Choice(string label, string[] names, int now, Action<int> choose, float from = 0, float to = 1, bool endsRow = true)
        {
            var left = x + from * (inner + Gap);
            var each = ((to - from) * (inner + Gap)) / names.Length - Gap;
            Gui.Label(new Rect(left, y, inner / 2, 32), LXLang.T(label), head);
            for (var i = 0; i < names.Length; i++)
            {
                var choice = i;
                LXTap.Button(new Rect(left + i * (each + Gap), y + 36, each, ChoiceHeight), names[i], i == now ? chosen : plain,
                    () => choose(choice));
            }
            if (endsRow) y += 36 + ChoiceHeight + 22;
        }

        void More(string sign, int step, float at) =>
            LXTap.Button(new Rect(x + at, y, 90, ChoiceHeight), sign, plain, () => offBots = Math.Clamp(offBots + step, 1, MostBots));
    }

    /// <summary>Friends who know the address may join at any time.</summary>
    void HostLan()
    {
        SavePrefs();
        Prefs.SetInt("lx.off.map", offMap);
        Prefs.SetInt("lx.off.team", offTeam);
        Prefs.SetInt("lx.off.bots", offBots);
        Prefs.SetInt("lx.off.capture", offCapture ? 1 : 0);
        Prefs.Save();
        // the player fills one place on his own side
        var own = offBots - 1;
        var other = offBots;
        if (LXNet.HostOffline(LXSocial.AnyName, OfflineMaps[offMap], offCapture, offTeam, offTeam == 0 ? own : other,
            offTeam == 1 ? own : other))
        {
            window.Close();
            SyncSoldier(LXNet.Me!);
        }
        else LXNotice.Show(LXNet.Status);
    }
}

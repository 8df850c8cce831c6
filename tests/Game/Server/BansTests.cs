namespace Lorvex.Tests;

public sealed class BansTests : WithHost
{
    /// <summary>What every scripted player says his machine is.</summary>
    const string Machine = "0123456789abcdef";

    static string File => Path.Combine(Folders.Data, "bans.txt");
    static long Now => DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    public BansTests()
    {
        LXNet.Leave("");
        Assert.True(LXNet.HostDedicated(0), LXNet.Status);
        LXAdmin.ResetAll("test");
    }

    static string? Refusal()
    {
        using var client = Client("hello Anna");
        Until(() => client.Closed || client.Id >= 0);
        return client.Closed ? client.Texts.Last() : null;
    }

    [Fact]
    public void AFileWrittenByHandKeepsPeopleOut()
    {
        (string Line, string? Text)[] cases =
        [
            ("", null),
            ($"# |{Machine}|Anna", null),
            ($"|{Machine}", null),
            ($"1.2.3.4|ffffffffffffffff|Anna", null),
            ($" | {Machine} |Anna", "BANNED - PERMANENT ban from the Lorvex servers\n"),
            ($"|{Machine}|Anna|||soon", "BANNED - PERMANENT ban from the Lorvex servers\n"),
            ($"|{Machine}|Anna|rude||{Now + 45}", "KICKED - temporary, this is NOT a ban\nReason: rude\nYou can play again in 1 minute."),
            ($"|{Machine}|Anna|||{Now + 170}|", "KICKED - temporary, this is NOT a ban\nYou can play again in 3 minutes."),
            ($"|{Machine}|Anna|||{Now - 1}", null),
        ];
        foreach (var (line, text) in cases)
        {
            System.IO.File.WriteAllText(File, line + "\n");
            Assert.Equal(text, Refusal());
            Until(static () => LXNet.Players.Count == 0);
        }
    }

    [Fact]
    public void WhoKillsFiveComradesHasToGoAndTheThirdTimeForEver()
    {
        foreach (var begins in (string[])["KICKED for 15 minutes", "KICKED for 30 minutes", "BANNED - PERMANENT"])
        {
            System.IO.File.Delete(File);
            using var anna = Player("An|na");
            for (var kill = 1; kill <= 5; kill++)
            {
                Assert.Single(LXNet.Players);
                LXAdmin.TeamKill(LXNet.Players[0]);
            }
            Until(() => anna.Closed);
            Assert.StartsWith(begins, anna.Texts.Last());
            Assert.Equal(4, anna.Texts.Count(static text => text.StartsWith("You killed an ally")));
            Assert.NotNull(Refusal());
        }
        LXAdmin.ResetAll("test");
        Assert.Null(Refusal());
    }

    [Theory]
    [InlineData("a comrade", true)]
    [InlineData("a bot of his side", false)]
    [InlineData("an enemy", false)]
    [InlineData("himself", false)]
    public void OnlyWhoKillsAComradeWhoPlaysHasKilledAnAlly(string whom, bool ally)
    {
        using var anna = Player("Anna");
        using var borys = Player("Borys");
        LXAdmin.Watch();
        var killer = LXNet.Players[0].Soldier = Obedient(Vector3.Zero);
        var other = Obedient(Vector3.UnitX);
        if (!whom.Contains("bot")) LXNet.Players[1].Soldier = other;
        if (whom.Contains("enemy")) other.Team = 1;
        var victim = whom == "himself" ? killer : other;
        LXHealth.Kill(victim, killer);
        Assert.False(victim.Alive);
        Serve(anna);
        Assert.Equal(ally, anna.Texts.Any(static text => text.StartsWith("You killed an ally (1/5)")));
    }

    [Fact]
    public void OnAServerOfOneLifeWhoDiesStaysAwayUntilTheRoundIsOver()
    {
        LXOneLife.Mode = true;
        using var anna = Player("Anna");
        Until(() => anna.Texts.Any(static text => text.StartsWith("☠ ONE LIFE SERVER")));
        LXOneLife.Died(LXNet.Players[0]);
        Until(() => anna.Closed);
        Assert.Contains("You died in this round", anna.Texts.Last());
        Assert.NotNull(Refusal());
        LXNet.ReturnToLobby();
        Assert.Null(Refusal());

        // who quits while he is down doesn't save it
        foreach (var down in (bool[])[false, true])
        {
            using (var quitter = Player("Quitter"))
            {
                LXNet.Players[0].Soldier = Obedient(Vector3.Zero);
                if (down) LXHealth.GoDown(LXNet.Players[0].Soldier!);
            }
            Until(static () => LXNet.Players.Count == 0);
            Assert.Equal(down, Refusal() != null);
        }

        var one = Obedient(Vector3.Zero, 0);
        var comrade = Obedient(Vector3.UnitX, 0);
        var enemy = Obedient(Vector3.UnitZ, 0);
        enemy.Team = 1;
        Assert.True(LXHealth.Spared(one, comrade, bullet: true));
        Assert.False(LXHealth.Spared(one, one, bullet: true));
        Assert.False(LXHealth.Spared(one, enemy, bullet: true));
    }

    /// <summary>His shells are still in the air.</summary>
    [Fact]
    public void OnAServerOfOneLifeShellsSpareComradesAlsoWhenTheirCallerHasLeft()
    {
        var caller = Obedient(50 * Vector3.UnitX, 0);
        var comrade = Obedient(Vector3.Zero, 0);
        var enemy = Obedient(Vector3.UnitZ, 0);
        enemy.Team = 1;
        Frames();
        var body = caller.Body;
        caller.Node.Destroy();
        Frames();
        LXOneLife.Mode = true;
        LXCombat.Explode(Vector3.UnitY * 0.2f, loud: false, body);
        Assert.True(comrade.Alive);
        Assert.False(enemy.Alive);
    }

    /// <summary>Two falls from the sky may be the game's fault.</summary>
    [Fact]
    public void WhoHangsInTheAirAThirdTimeHasToGo()
    {
        using var anna = Player("Anna");
        for (var flight = 1; flight <= 3; flight++)
        {
            Assert.Single(LXNet.Players);
            LXBaseGuard.Flew(LXNet.Players[0]);
        }
        Until(() => anna.Closed);
        Assert.StartsWith("KICKED for 15 minutes", anna.Texts.Last());
        Assert.NotNull(Refusal());
    }
}

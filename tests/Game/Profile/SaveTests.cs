using System.Text.Json;
using Lorvex.Site;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;

namespace Lorvex.Tests;

/// <summary>What a player has earned comes back, whatever happened to his machine.</summary>
public sealed class SaveTests : InWorld
{
    public SaveTests() => Wipe();

    static void Wipe()
    {
        foreach (var key in (string[])[.. LXAccount.Keys(), "lx.device", "lx.cloud.ok", "lx.cloud.as", "lx.cloud.got.lx.bravo"])
            Prefs.Delete(key);
    }

    [Theory]
    [InlineData("strs")]
    [InlineData("flts\"}:{")]
    [InlineData("a \"b\" \\ \n\t\u0001 漢字")]
    public void HostileNamesComeBackWhole(string name)
    {
        Prefs.SetString("lx.name", name);
        Prefs.SetInt("lx.own.w:rpk", 1);
        // an M4A1 took its place
        Prefs.SetInt("lx.own.w:hk416", 1);
        Prefs.SetInt("lx.bravo", 150);
        Prefs.SetFloat("lx2.volume", 0.25f);
        var record = LXAccount.BuildSave();
        Assert.Equal(["w:rpk"], JsonDocument.Parse(record).RootElement.GetProperty("own").EnumerateArray()
            .Select(static id => id.GetString()));

        Wipe();
        Assert.True(LXAccount.ApplySave($$"""{"ok":true,"save":{{record}}}"""));
        Assert.Equal((name, true, true, 150, 0.25f), (Prefs.GetString("lx.name"), LXCatalog.Owns("w:rpk"), LXCatalog.OwnsWeapon("m4a1"),
            LXBravo.Balance, Prefs.GetFloat("lx2.volume")));
    }

    [Fact]
    public void ARecordAddsToAProfileAndTouchesNothingElse()
    {
        Prefs.SetInt("lx.bravo", 400);
        Prefs.SetInt("lx.st.kills", 3);
        foreach (var odd in (string[])["", "{", "[]", """{"ok":true}""", """{"ints":5}"""]) Assert.False(LXAccount.ApplySave(odd));
        Assert.True(LXAccount.ApplySave("""
            {"ints":{"lx.bravo":150,"lx.st.kills":9,"lx.gm.code":1,"lx.cloud.ok":1,"lx.drone":"x"},
             "strs":{"lx.device":"eeeeeeeeeeeeeeeeeeeeeeeeeeeeeeee","other":"x"}}
            """));
        Assert.Equal((400, 9), (LXBravo.Balance, LXXp.Stat("kills")));
        foreach (var foreign in (string[])["lx.gm.code", "lx.cloud.ok", "lx.device", "other", "lx.drone"])
            Assert.False(Prefs.Has(foreign), foreign);
    }

    /// <summary>Two machines of one player began with 100; what each has done since counts, and a setting changed here is newer.</summary>
    /// <param name="before">-1: there was nothing yet.</param>
    [Theory]
    [InlineData("lx.bravo", 100, 150, 130, 180)]
    [InlineData("lx.bravo", 100, 40, 130, 70)]
    [InlineData("lx.bravo", null, 150, 130, 150)]
    [InlineData("lx.bravo", -1, 350, 400, 450)]
    [InlineData("lx.st.kills", 100, 103, 102, 105)]
    [InlineData("lx.own.w:rpk", 0, 1, 0, 1)]
    [InlineData("lx.off.bots", 5, 7, 5, 7)]
    [InlineData("lx.off.bots", 5, 5, 9, 9)]
    public void WhatTwoMachinesEarnedAddsUp(string key, int? before, int here, int there, int both)
    {
        Prefs.SetInt(key, here);
        Assert.True(LXAccount.ApplySave(Record(there), agreed: before is { } then ? Record(then) : ""));
        Assert.Equal(both, Prefs.GetInt(key));

        string Record(int value) => value < 0 ? """{"ints":{}}""" : $$$"""{"ints":{"{{{key}}}":{{{value}}}}}""";
    }

    [Fact]
    public void AWipedProfileComesBackFromTheNewestWholeFile()
    {
        Prefs.SetInt("lx.kills", 40);
        var device = LXAccount.Device;
        LXLocalSave.Write();
        Prefs.SetInt("lx.kills", 41);
        LXLocalSave.Write();
        // the machine lost power while it wrote
        foreach (var file in (string[])[LXLocalSave.MainFile, LXLocalSave.DocFile!]) File.WriteAllText(file, File.ReadAllText(file)[..80]);

        Wipe();
        LXLocalSave.RestoreWiped();
        Assert.Equal((40, device), (Prefs.GetInt("lx.kills"), Prefs.GetString("lx.device")));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(LXLocalSave.MainFile + ".bak"));
    }

    /// <summary>
    /// Ann has played on another machine, earned 250 on this one and bought a vest there and one here. Then her brother signs in.
    /// </summary>
    [Fact]
    public async Task AnAccountBringsAProfileAndTakesAlongWhatIsItsOwnOnly()
    {
        var folder = Directory.CreateTempSubdirectory("lorvex-account").FullName;
        var site = Service.Build("--urls", "http://127.0.0.1:0", "--Data", Path.Combine(folder, "site.db"), "--RelayPort", "0");
        var before = LXConfig.SocialSite;
        await site.StartAsync();
        try
        {
            LXConfig.SocialSite = site.Urls.First();
            Prefs.SetInt("lx.bravo", 777);
            Prefs.SetInt("lx.own.vst:0:0", 1);
            var store = (Store)site.Services.GetService(typeof(Store))!;
            store.Link(LXAccount.Device, "ann", "correct horse");
            var account = new Node("account").Add<LXAccount>();
            Until(() => LXAccount.HasCloudSave);

            // a hotel's network answers whatever is asked: what was earned there isn't lost
            await using (var hotel = WebApplication.Create())
            {
                hotel.Urls.Add("http://127.0.0.1:0");
                hotel.MapFallback(static () => "Welcome! Your room number, please.");
                await hotel.StartAsync();
                LXConfig.SocialSite = hotel.Urls.First();
                Prefs.SetInt("lx.bravo", 900);
                LXAccount.SaveNow();
                Until(() => !LXAccount.Busy);
            }
            LXConfig.SocialSite = site.Urls.First();
            LXAccount.Refresh();
            Until(() => Prefs.GetInt("lx.cloud.number") == 2 && !LXAccount.Busy);
            Assert.Equal(900, LXBravo.Balance);

            // the line breaks before the answer: what was kept, and played on with elsewhere, doesn't count twice
            var ann = store.Player(LXAccount.Device)!.Pid;
            await using (var tunnel = WebApplication.Create())
            {
                tunnel.Urls.Add("http://127.0.0.1:0");
                tunnel.MapPost("/api/save", async (HttpRequest request) =>
                {
                    using var web = new HttpClient();
                    await web.PostAsync(site.Urls.First() + request.Path + request.QueryString, new StreamContent(request.Body));
                    return Results.StatusCode(StatusCodes.Status502BadGateway);
                });
                await tunnel.StartAsync();
                LXConfig.SocialSite = tunnel.Urls.First();
                LXBravo.Balance -= 100;
                LXAccount.SaveNow();
                Until(() => !LXAccount.Busy);
            }
            Assert.NotNull(store.Save(ann, store.Load(ann)!.Record.Replace("\"lx.bravo\":800", "\"lx.bravo\":850"), known: 3));
            LXConfig.SocialSite = site.Urls.First();
            LXAccount.Refresh();
            Until(() => Prefs.GetInt("lx.cloud.number") >= 4 && !LXAccount.Busy);
            Assert.Equal(850, LXBravo.Balance);
            LXBravo.Balance += 50;
            LXAccount.SaveNow();
            Until(() => store.Load(ann)!.Record.Contains("\"lx.bravo\":900") && !LXAccount.Busy);

            // what is sent again unchanged is no new save: what was spent since isn't given back
            LXAccount.SaveNow();
            Until(() => !LXAccount.Busy);
            LXBravo.Balance -= 100;
            LXAccount.Refresh();
            for (var i = 0; i < 100; i++) Wait();
            Assert.Equal(800, LXBravo.Balance);
            LXBravo.Balance += 100;

            // a machine that was made from this one's files has the same number, and has spent 100
            var record = store.Load(ann)!;
            using (var web = new HttpClient())
                await web.PostAsync($"{site.Urls.First()}/api/save?device={LXAccount.Device}&known={record.Number}",
                    new StringContent(record.Record.Replace("\"lx.bravo\":900", "\"lx.bravo\":800")));
            LXBravo.Balance += 100;
            LXAccount.SaveNow();
            Until(() => LXBravo.Balance == 900 && !LXAccount.Busy);

            // the service has lost its disk, and is what it was some days ago
            using (var data = new SqliteConnection($"Data Source={Path.Combine(folder, "site.db")}"))
            {
                data.Open();
                using var older = data.CreateCommand();
                older.CommandText = """UPDATE player SET number = 1, save = '{"ints":{"lx.bravo":5}}'""";
                older.ExecuteNonQuery();
            }
            LXAccount.Refresh();
            Until(() => store.Load(ann)!.Number == 2 && !LXAccount.Busy);
            Assert.Equal(900, LXBravo.Balance);

            // the same player on a machine that knows nothing
            Wipe();
            store.Link(LXAccount.Device, "ann", "correct horse");
            LXAccount.Refresh();
            Until(() => LXBravo.Balance == 900 && !LXAccount.Busy);
            LXBravo.Add(new(LXDeedKind.Vehicle, 250));
            Prefs.SetInt("lx.xp", LXXp.XpFor(10));
            Assert.True(LXBravo.Buy(LXCatalog.Find("vst:0:1")));
            Assert.Equal((950, 1), (LXBravo.Balance, LXXp.Stat("vehicles")));

            // his account's save isn't written over before it was read, and of hers he gets what was earned here
            store.Link(new string('b', 32), "bob", "battery staple");
            var bob = store.Player(new string('b', 32))!.Pid;
            store.Save(bob, """{"ints":{"lx.st.kills":12}}""", known: 0);
            store.Link(LXAccount.Device, "bob", "battery staple");
            LXAccount.Refresh();
            Until(() => LXXp.Stat("kills") == 12);
            Assert.Equal((350, 1), (LXBravo.Balance, LXXp.Stat("vehicles")));
            Assert.Equal((false, true), (LXCatalog.Owns("vst:0:0"), LXCatalog.Owns("vst:0:1")));
            account.Destroy();
        }
        finally
        {
            LXConfig.SocialSite = before;
            await site.DisposeAsync();
            Directory.Delete(folder, recursive: true);
        }
    }

    static void Until(Func<bool> done)
    {
        for (var i = 0; !done(); i++)
        {
            Assert.True(i < 20_000, LXAccount.LastError);
            Wait();
        }
    }

    static void Wait()
    {
        Frames();
        Thread.Sleep(5);
    }
}

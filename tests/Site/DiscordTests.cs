using System.Net;
using System.Text.Json;
using Lorvex.Site;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;

namespace Lorvex.Tests.Site;

/// <summary>Players who say who they are through Discord. Its part is played by a small service of this test.</summary>
public sealed class DiscordTests : IAsyncLifetime
{
    const string Secret = "nobody may read this";

    static readonly string ann = new('a', 32), annsLaptop = new('b', 32), eve = new('e', 32);

    readonly string folder = Directory.CreateTempSubdirectory("lorvex-discord").FullName;
    readonly WebApplication discord = WebApplication.Create();
    readonly List<string> roles = [];
    WebApplication site = null!;

    /// <summary>Who sits before the browser, and whether he accepts.</summary>
    (long Id, string Name) player = (80351110224678912, "ann");

    bool accepts = true;

    public async Task InitializeAsync()
    {
        discord.Urls.Add("http://127.0.0.1:0");
        // Sends back the state it was given, and a code only if the site introduced itself with
        // the right id and scope.
        discord.MapGet("/authorize", (string state, string redirect_uri, string client_id, string scope) =>
            Results.Redirect($"{redirect_uri}?state={Uri.EscapeDataString(state)}&"
                + (accepts && (client_id, scope) == ("77", "identify") ? "code=once" : "error=access_denied")));
        discord.MapPost("/token", static async (HttpRequest request) =>
        {
            var form = await request.ReadFormAsync();
            return form["code"] == "once" && form["client_id"] == "77" && form["client_secret"] == Secret
                ? Results.Json(new { access_token = "hers", token_type = "Bearer" }) : Results.BadRequest();
        });
        discord.MapGet("/user", (HttpRequest request) => request.Headers.Authorization == "Bearer hers"
            ? Results.Json(new { id = $"{player.Id}", username = player.Name }) : Results.Unauthorized());
        // The double star takes the rest of the path with its slashes, so the list holds entries
        // such as 5/members/.../roles/6.
        discord.MapPut("/guilds/{**role}", (HttpRequest request, string role) =>
        {
            if (request.Headers.Authorization == "Bot its-key") roles.Add(role);
            // its bot may do this for the first one only
            return roles.Count == 1 ? Results.NoContent() : Results.StatusCode(StatusCodes.Status403Forbidden);
        });
        await discord.StartAsync();
        var there = discord.Urls.First();
        site = Service.Build("--urls", "http://127.0.0.1:0", "--Data", Path.Combine(folder, "site.db"), "--RelayPort", "0",
            "--Discord:Id", "77", "--Discord:Secret", Secret, "--Discord:Authorize", there + "/authorize",
            "--Discord:Token", there + "/token", "--Discord:User", there + "/user", "--Discord:Guilds", there + "/guilds",
            "--Discord:Bot", "its-key", "--Discord:Server", "5", "--Discord:Role", "6", "--Admins:0", "ann");
        await site.StartAsync();
    }

    public async Task DisposeAsync()
    {
        // The site goes first, as its database lies in the folder that is deleted last.
        await site.DisposeAsync();
        await discord.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Each client keeps its own cookies, so two of them act as two people. Without following, the
    /// address of a redirect can be read instead of visited.
    /// </summary>
    HttpClient Browser(bool follows = true) =>
        new(new HttpClientHandler { AllowAutoRedirect = follows }) { BaseAddress = new(site.Urls.First()) };

    /// <summary>
    /// Without a name the form holds just the device, which starts the way through Discord; with
    /// one it is a sign-in by password.
    /// </summary>
    static FormUrlEncodedContent Form(string device, string name = "", string password = "") => new(name == ""
        ? [new("device", device)] : [new("device", device), new("name", name), new("password", password)]);

    /// <summary>
    /// One post leads through all redirects, so the text returned is the site's last page. Each
    /// call is a fresh browser that remembers nothing.
    /// </summary>
    async Task<string> Accept(string device)
    {
        using var browser = Browser();
        return await (await browser.PostAsync("/link/start", Form(device))).Content.ReadAsStringAsync();
    }

    async Task<JsonElement> Me(string device)
    {
        using var game = Browser();
        return JsonDocument.Parse(await game.GetStringAsync("/api/me?device=" + device)).RootElement;
    }

    [Fact]
    public async Task WhoAcceptsIsLinkedWithoutAPassword()
    {
        using var browser = Browser();
        Assert.DoesNotContain("password", await browser.GetStringAsync("/link/start?device=" + ann), StringComparison.OrdinalIgnoreCase);
        accepts = false;
        Assert.Contains("once more", await Accept(ann));
        Assert.False((await Me(ann)).GetProperty("linked").GetBoolean());
        accepts = true;
        Assert.Contains("<b>ann</b>", await Accept(ann));
        var me = await Me(ann);
        // In order: linked, the name, no password set, and the role received.
        Assert.Equal((true, "ann", false, true), (me.GetProperty("linked").GetBoolean(), me.GetProperty("name").GetString(),
            me.GetProperty("password").GetBoolean(), me.GetProperty("role").GetBoolean()));
        Assert.Equal(["5/members/80351110224678912/roles/6"], roles);

        // she is called otherwise there by now, and somebody else took her name
        player.Name = "anna";
        Assert.Contains("<b>ann</b>", await Accept(annsLaptop));
        player = (4, "ann");
        // Another number with a name already taken gets an account of its own, told apart by a 2.
        Assert.Contains("<b>ann 2</b>", await Accept(eve));
        var store = site.Services.GetRequiredService<Store>();
        Assert.Equal(store.Player(ann)!.Pid, store.Player(annsLaptop)!.Pid);
        Assert.NotEqual(store.Player(ann)!.Pid, store.Player(eve)!.Pid);
    }

    /// <summary>Mallory wants her soldier for his own game.</summary>
    [Fact]
    public async Task NobodyIsLinkedByAnAddressThatSomebodyElseGaveHim()
    {
        using var his = Browser(follows: false);
        var there = (await his.PostAsync("/link/start", Form(eve))).Headers.Location;
        using var hers = Browser();
        // Her browser opens an address that was made for his. It never began this sign-in, so the
        // site must ask to start again although Discord accepts.
        Assert.Contains("once more", await (await hers.GetAsync(there)).Content.ReadAsStringAsync());

        // nor does his page lead past the warning
        foreach (var (header, from) in new[] { ("Sec-Fetch-Site", "cross-site"), ("Sec-Fetch-Site", "same-site"),
            ("Origin", "http://mallory.example") })
        {
            using var sent = new HttpRequestMessage(HttpMethod.Post, "/link/start") { Content = Form(eve) };
            sent.Headers.Add(header, from);
            // Each of these headers says that the form came from elsewhere. The site must answer
            // with its own page and the warning, not with the redirect.
            var shown = await (await hers.SendAsync(sent)).Content.ReadAsStringAsync();
            Assert.Contains("Continue only if", shown);
            Assert.Contains("from another page", shown);
        }
        Assert.False((await Me(eve)).GetProperty("linked").GetBoolean());
    }

    [Fact]
    public async Task WhoHasAPasswordFromBeforeKeepsHisAccount()
    {
        var store = site.Services.GetRequiredService<Store>();
        // Puts an account with a password straight into the store, as the start page mentions one
        // from before only if there is any.
        Assert.True(store.Link(ann, "Old Ann", "correct horse"));
        using var browser = Browser();
        Assert.Contains("from before", await browser.GetStringAsync("/link/start?device=" + annsLaptop));
        async Task<string> SignIn(string name) => await (await browser.PostAsync("/link/start",
            Form(annsLaptop, name, "correct horse"))).Content.ReadAsStringAsync();
        // The password is right but the name is unknown, and the page says which of the two was
        // wrong.
        Assert.Contains("Nobody has this name", await SignIn("New Ann"));
        Assert.Contains("<b>Old Ann</b>", await SignIn("Old Ann"));
    }
}

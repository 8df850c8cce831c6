using System.Text.Json;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.Http.Json;

namespace Lorvex.Site;

/// <summary>All addresses that the game knows.</summary>
public static class Service
{
    // Requests of one address in ten seconds, and tries to sign in a minute: a house full of players needs fewer.
    const int MostRequests = 200;
    const int MostSignIns = 10;

    const string SignIn = "sign in";

    public static WebApplication Build(params string[] args)
    {
        var builder = WebApplication.CreateBuilder(new WebApplicationOptions { Args = args, ContentRootPath = AppContext.BaseDirectory });
        if (builder.Configuration["urls"] == null) builder.WebHost.UseUrls("http://127.0.0.1:8080");
        builder.WebHost.ConfigureKestrel(static server => server.Limits.MaxRequestBodySize = Store.LongestSave);
        builder.Services.Configure<JsonOptions>(static json =>
            json.SerializerOptions.PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower);
        builder.Services.AddSingleton<Store>().AddSingleton<Friends>().AddHostedService<Relay>();
        builder.Services.AddRateLimiter(static limits =>
        {
            limits.RejectionStatusCode = StatusCodes.Status429TooManyRequests;
            limits.GlobalLimiter = PartitionedRateLimiter.Create<HttpContext, string>(static request =>
                Window(request, MostRequests, TimeSpan.FromSeconds(10)));
            limits.AddPolicy(SignIn, static request => Window(request, MostSignIns, TimeSpan.FromMinutes(1)));
        });

        var site = builder.Build();
        site.UseRateLimiter();
        Accounts(site);
        Servers(site);
        Social(site);
        return site;
    }

    static RateLimitPartition<string> Window(HttpContext request, int most, TimeSpan window) =>
        RateLimitPartition.GetFixedWindowLimiter(request.Connection.RemoteIpAddress?.ToString() ?? "",
            _ => new FixedWindowRateLimiterOptions { PermitLimit = most, Window = window });

    /// <summary>A player's account and what the game keeps there.</summary>
    static void Accounts(WebApplication site)
    {
        var settings = site.Configuration;
        site.MapGet("/api/me", (Store store, string device) =>
        {
            var player = store.Player(device);
            var servers = settings.GetSection("Servers").GetChildren().ToList();
            return Results.Json(new
            {
                Linked = player is { Account: not null },
                Name = player?.Account ?? "",
                Ports = string.Join(',', servers.Select(static server => server.Key)),
                Names = string.Join(',', servers.Select(static server => $"{server.Key}={server.Value}")),
                HasSave = player is { Account: not null } && store.Load(player.Pid) != null,
            });
        });
        site.MapPost("/api/playing", static () => Results.Ok());
        site.MapPost("/api/save", static async (Store store, string device, HttpRequest request) =>
        {
            if (store.Player(device) is not { Account: not null } player) return Results.NotFound();
            using var body = new StreamReader(request.Body);
            return store.Save(player.Pid, await body.ReadToEndAsync()) ? Results.Json(new { Ok = true }) : Results.BadRequest();
        });
        site.MapGet("/api/load", static (Store store, string device) =>
            store.Player(device) is { Account: not null } player && store.Load(player.Pid) is { } save
                ? Results.Text($$"""{"ok":true,"save":{{save}}}""", "application/json") : Results.Json(new { Ok = false }));

        site.MapGet("/link/start", static (string device) => LinkPage.Show(device));
        site.MapPost("/link/start", static async (Store store, HttpRequest request) =>
        {
            var form = await request.ReadFormAsync();
            return LinkPage.Link(store, form["device"].ToString(), form["name"].ToString(), form["password"].ToString());
        }).RequireRateLimiting(SignIn);

        site.MapGet("/version.json", () => Results.Json(new { Version = settings["Version"] ?? "" }));
        site.MapGet("/Lorvex.apk", () => settings["Package"] is { Length: > 0 } package && File.Exists(package)
            ? Results.File(Path.GetFullPath(package), "application/vnd.android.package-archive", "Lorvex.apk") : Results.NotFound());
        site.MapGet("/discord", () => settings["Community"] is { Length: > 0 } place ? Results.Redirect(place) : Results.NotFound());
    }

    /// <summary>What servers ask about who joins them. They know his machine only by its tag.</summary>
    static void Servers(WebApplication site)
    {
        var settings = site.Configuration;
        site.MapGet("/api/social/who", static (Store store, string tag) =>
            Results.Json(new { Pid = store.Tagged(tag)?.Pid.ToString() ?? "" }));
        site.MapGet("/api/game_admin", (Store store, string device) =>
            Results.Json(new { Admin = Among("Admins", store.Tagged(device)) }));
        site.MapGet("/api/onelife_access", (Store store, string device) =>
        {
            var player = store.Tagged(device);
            var team = settings.GetSection("Teams").GetChildren().FirstOrDefault(team => Among(team.Path, player))?.Key;
            var why = player is not { Account: not null } ? "nolink" : "noteam";
            return Results.Json(new { Ok = team != null, Why = why, Team = team ?? "" });
        });

        bool Among(string names, Player? player) => player is { Account: { } account }
            && settings.GetSection(names).GetChildren().Any(name => string.Equals(name.Value, account, StringComparison.OrdinalIgnoreCase));
    }

    static void Social(WebApplication site)
    {
        site.MapGet("/api/social/me", static (Friends friends, string device, string? name, string? state) =>
            friends.Seen(device, name, state) is { } player ? Results.Json(friends.Of(player)) : Results.BadRequest());
        site.MapGet("/api/social/do", static (Friends friends, HttpRequest request, string device, string? name, string? state, string act,
            string? arg) =>
        {
            if (friends.Seen(device, name, state) is not { } player) return Results.BadRequest();
            var go = new Go(Number("port"), Number("team"), Number("squad"), Number("battle") == 1, 0);
            var said = friends.Do(player, act, arg ?? "", go);
            return Results.Json(new { Ok = said == "", Msg = said, Me = friends.Of(player) });

            int Number(string key) => int.TryParse(request.Query[key], out var number) ? number : 0;
        });
    }
}

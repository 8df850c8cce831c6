using System.Globalization;
using System.Net;
using System.Security.Claims;
using System.Text.Json;
using Microsoft.AspNetCore.Authentication;
using Microsoft.AspNetCore.Authentication.Cookies;
using Microsoft.AspNetCore.Authentication.OAuth;
using Microsoft.AspNetCore.DataProtection;

namespace Lorvex.Site;

/// <summary>Discord says who a player is, if whoever runs this service has registered it there as an application.</summary>
static class Discord
{
    const string Scheme = "Discord";

    /// <summary>His machine's number goes there sealed and comes back with him: nobody can put another in its place.</summary>
    const string Device = "device";

    const string Api = "https://discord.com/api";

    static IConfigurationSection Of(IConfiguration settings) => settings.GetSection("Discord");

    /// <summary>Who plays has a role on the community's server there: its bot gives it.</summary>
    public static bool HasRole(IConfiguration settings) =>
        ((string[])["Bot", "Server", "Role"]).All(setting => Of(settings)[setting] is { Length: > 0 });

    /// <returns>False without an application's number and secret.</returns>
    public static bool Register(WebApplicationBuilder service)
    {
        var settings = Of(service.Configuration);
        if (settings["Id"] is not { Length: > 0 } id || settings["Secret"] is not { Length: > 0 } secret) return false;
        // what it seals lasts for one sign-in
        service.Services.AddDataProtection().UseEphemeralDataProtectionProvider();
        // the framework asks where browsers' sign-ins are kept: none of ours is
        const string Unused = CookieAuthenticationDefaults.AuthenticationScheme;
        service.Services.AddAuthentication(Unused).AddCookie(Unused).AddOAuth(Scheme, discord =>
        {
            discord.ClientId = id;
            discord.ClientSecret = secret;
            discord.AuthorizationEndpoint = settings["Authorize"] ?? "https://discord.com/oauth2/authorize";
            discord.TokenEndpoint = settings["Token"] ?? Api + "/oauth2/token";
            discord.UserInformationEndpoint = settings["User"] ?? Api + "/users/@me";
            discord.CallbackPath = "/link/discord";
            discord.Scope.Add("identify");
            discord.ClaimActions.MapJsonKey(ClaimTypes.NameIdentifier, "id");
            discord.ClaimActions.MapJsonKey(ClaimTypes.Name, "username");
            // also where the service has no certificate
            discord.CorrelationCookie.SameSite = SameSiteMode.Lax;
            discord.CorrelationCookie.SecurePolicy = CookieSecurePolicy.SameAsRequest;
            discord.Events.OnCreatingTicket = Ask;
            discord.Events.OnTicketReceived = Link;
            discord.Events.OnRemoteFailure = static failure =>
            {
                // who doesn't accept comes back with an "error": all else is for whoever runs this service
                if (failure.Properties != null && !failure.Request.Query.ContainsKey("error"))
                    Complain(failure.HttpContext, failure.Failure?.Message);
                failure.HandleResponse();
                return LinkPage.Unknown().ExecuteAsync(failure.HttpContext);
            };
        });
        return true;
    }

    /// <summary>Sends him there, and his machine's number along.</summary>
    public static IResult Send(string device) =>
        Results.Challenge(new(new Dictionary<string, string?> { [Device] = device }) { RedirectUri = "/" }, [Scheme]);

    static async Task Ask(OAuthCreatingTicketContext player)
    {
        using var question = new HttpRequestMessage(HttpMethod.Get, player.Options.UserInformationEndpoint);
        question.Headers.Authorization = new("Bearer", player.AccessToken);
        using var answer = await player.Backchannel.SendAsync(question, player.HttpContext.RequestAborted);
        answer.EnsureSuccessStatusCode();
        using var user = JsonDocument.Parse(await answer.Content.ReadAsStringAsync(player.HttpContext.RequestAborted));
        player.RunClaimActions(user.RootElement);
        var settings = player.HttpContext.RequestServices.GetRequiredService<IConfiguration>();
        if (HasRole(settings)) await GiveRole(Of(settings), player);
    }

    /// <summary>Who isn't on that server has no role there, and an account all the same.</summary>
    static async Task GiveRole(IConfigurationSection settings, OAuthCreatingTicketContext player)
    {
        var id = player.Identity?.FindFirst(ClaimTypes.NameIdentifier)?.Value;
        using var wish = new HttpRequestMessage(HttpMethod.Put,
            $"{settings["Guilds"] ?? Api + "/guilds"}/{settings["Server"]}/members/{id}/roles/{settings["Role"]}");
        wish.Headers.Authorization = new("Bot", settings["Bot"]);
        try
        {
            using var answer = await player.Backchannel.SendAsync(wish, player.HttpContext.RequestAborted);
            if (!answer.IsSuccessStatusCode && answer.StatusCode != HttpStatusCode.NotFound)
                Complain(player.HttpContext, $"the bot may not give the role: {answer.ReasonPhrase}");
        }
        catch (Exception error) when (error is HttpRequestException or TaskCanceledException)
        {
            Complain(player.HttpContext, error.Message);
        }
    }

    static void Complain(HttpContext request, string? why) =>
        request.RequestServices.GetRequiredService<ILoggerFactory>().CreateLogger(nameof(Discord)).LogWarning("{Why}", why);

    static Task Link(TicketReceivedContext player)
    {
        player.HandleResponse();
        var store = player.HttpContext.RequestServices.GetRequiredService<Store>();
        var page = player.Properties?.Items[Device] is { } device
            && long.TryParse(player.Principal?.FindFirstValue(ClaimTypes.NameIdentifier), CultureInfo.InvariantCulture, out var id)
            && player.Principal.FindFirstValue(ClaimTypes.Name) is { Length: > 0 } name
                ? LinkPage.Linked(store.Link(device, id, name)) : LinkPage.Unknown();
        return page.ExecuteAsync(player.HttpContext);
    }
}

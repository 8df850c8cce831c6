using System.Net;

namespace Lorvex.Site;

/// <summary>Opened by the game in the player's browser: he signs in, and his machine knows him from then on.</summary>
static class LinkPage
{
    const int LongestName = 24;
    const int ShortestPassword = 8;
    const int LongestPassword = 200;

    public static IResult Show(string device, string said = "") => Store.IsDevice(device) ? Page($"""
        <p>Continue only if your own game has just opened this page. Whoever signs in gives that game his soldier, weapons and money.</p>
        <p>This service keeps accounts of its own: choose a name and a password for it, and never type that of your Discord account.</p>
        <form method="post" action="/link/start">
          <input type="hidden" name="device" value="{device}">
          <label>Name <input name="name" maxlength="{LongestName}" required autofocus autocomplete="username"></label>
          <label>Password <input name="password" type="password" minlength="{ShortestPassword}" maxlength="{LongestPassword}" required
            autocomplete="current-password"></label>
          <p class="said">{WebUtility.HtmlEncode(said)}</p>
          <button>Sign in</button>
          <p>A name that nobody has yet makes a new account.</p>
        </form>
        """) : Page("""
        <p>This address lacks your game's own number. Press "COPY LINK" in the game, and open what it has copied.</p>
        """, StatusCodes.Status400BadRequest);

    public static IResult Link(Store store, string device, string name, string password, bool promised)
    {
        if (!Store.IsDevice(device)) return Show(device);
        if (name.Length is 0 or > LongestName || name.Any(char.IsControl)) return Show(device, $"A name has 1 to {LongestName} signs.");
        if (password.Length is < ShortestPassword or > LongestPassword)
            return Show(device, $"A password has at least {ShortestPassword} signs.");
        if (promised) return Show(device, "This name is taken.");
        return store.Link(device, name, password) ? Page($"""
            <p>This game belongs to <b>{WebUtility.HtmlEncode(name)}</b> now. Go back to it.</p>
            """) : Show(device, "This name is taken, and that isn't its password.");
    }

    static IResult Page(string inside, int status = StatusCodes.Status200OK) => Results.Content($$"""
        <!doctype html>
        <html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Lorvex</title>
        <style>
          body { background: #14180f; color: #d9d4c3; font: 18px/1.5 Oswald, sans-serif;
            max-width: 26em; margin: 12vh auto; padding: 0 1em }
          h1 { letter-spacing: .2em; color: #d8a84a }
          label { display: block; margin: 1em 0 }
          input { display: block; width: 100%; box-sizing: border-box; padding: .6em; font: inherit; color: inherit; background: #20261a;
            border: 1px solid #4a5239 }
          button { padding: .6em 2em; font: inherit; background: #d8a84a; border: 0 }
          .said { color: #e07a5a }
        </style>
        <h1>LORVEX</h1>
        {{inside}}
        </html>
        """, "text/html; charset=utf-8", statusCode: status);
}

using System.Net;

namespace Lorvex.Site;

/// <summary>Opened by the game in the player's browser: he signs in, and his machine knows him from then on.</summary>
/// <param name="discord">Discord says who he is; names and passwords are only for those who have them from before.</param>
sealed class LinkPage(Store store, bool discord)
{
    const int LongestName = 24;
    const int ShortestPassword = 8;
    const int LongestPassword = 200;

    public IResult Show(string device, string said = "")
    {
        if (!Store.IsDevice(device))
            return Page("""
                <p>This address lacks your game's own number. Press "COPY LINK" in the game, and open what it has copied.</p>
                """, StatusCodes.Status400BadRequest);
        var form = $"""
            <form method="post" action="/link/start">
              <input type="hidden" name="device" value="{device}">
            """;
        var password = $"""
            {form}
              <label>Name <input name="name" maxlength="{LongestName}" required autocomplete="username"></label>
              <label>Password <input name="password" type="password" minlength="{ShortestPassword}" maxlength="{LongestPassword}" required
                autocomplete="current-password"></label>
              <button>Sign in</button>
            </form>
            """;
        return Page($"""
            <p>Continue only if your own game has just opened this page. Whoever signs in gives that game his soldier, weapons and
            money.</p>
            <p class="said">{WebUtility.HtmlEncode(said)}</p>
            {(!discord ? $"""
                <p>This service keeps accounts of its own: choose a name and a password for it, and never type that of your Discord
                account. A name that nobody has yet makes a new account.</p>
                {password}
                """ : $"""
                {form}
                  <button>Continue with Discord</button>
                </form>
                {(store.AnyPasswords ? $"""
                    <details {(said == "" ? "" : "open")}>
                      <summary>I have a name and a password from before</summary>
                      {password}
                    </details>
                    """ : "")}
                """)}
            """);
    }

    public IResult Link(string device, string name, string password, bool promised)
    {
        if (name.Length is 0 or > LongestName || name.Any(char.IsControl)) return Show(device, $"A name has 1 to {LongestName} signs.");
        if (password.Length is < ShortestPassword or > LongestPassword)
            return Show(device, $"A password has at least {ShortestPassword} signs.");
        if (promised) return Show(device, "This name is taken.");
        if (discord && store.Named(name) == null) return Show(device, "Nobody has this name.");
        return store.Link(device, name, password) ? Linked(name) : Show(device, "This name is taken, and that isn't its password.");
    }

    public static IResult Linked(string name) => Page($"""
        <p>This game belongs to <b>{WebUtility.HtmlEncode(name)}</b> now. Go back to it.</p>
        """);

    public static IResult Unknown() => Page("""
        <p>Discord hasn't said who you are. Go back to your game, and open this page from there once more.</p>
        """, StatusCodes.Status400BadRequest);

    public static IResult TooMany() => Page("""
        <p>Too many new players have come from your address. Try again in an hour.</p>
        """, StatusCodes.Status429TooManyRequests);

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
          summary { margin-top: 2em }
          button { padding: .6em 2em; font: inherit; background: #d8a84a; border: 0 }
          .said { color: #e07a5a }
        </style>
        <h1>LORVEX</h1>
        {{inside}}
        </html>
        """, "text/html; charset=utf-8", statusCode: status);
}

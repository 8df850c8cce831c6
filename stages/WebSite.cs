using System.Runtime.InteropServices;
using Lorvex.Site;
using Microsoft.AspNetCore.Builder;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Lorvex.Stages;

/// <summary>The real web service with its relay, for as long as a stage lasts, and a player's browser to visit it.</summary>
sealed class WebSite : IDisposable
{
    WebApplication service;
    readonly string data;
    readonly HttpClient browser = new();

    /// <summary>The service would keep to itself that all this shall end.</summary>
    readonly PosixSignalRegistration ends = PosixSignalRegistration.Create(PosixSignal.SIGTERM, static _ => Engine.Quit(1));

    public WebSite(string folder)
    {
        Directory.CreateDirectory(folder);
        data = Path.Combine(folder, "site.db");
        service = Start("http://127.0.0.1:0", -1);
    }

    WebApplication Start(string address, int relay)
    {
        var begun = Service.Build("--urls", address, "--Data", data, "--RelayPort", $"{relay}", "--Logging:LogLevel:Default", "Warning");
        begun.StartAsync().Wait();
        return begun;
    }

    /// <summary>Its players find it where it was.</summary>
    public void BeginAnew()
    {
        var (address, relay) = (Address, RelayPort);
        End();
        service = Start(address, relay);
    }

    void End()
    {
        service.StopAsync().Wait();
        service.DisposeAsync().AsTask().Wait();
    }

    public string Address => service.Urls.First();

    public int RelayPort => service.Services.GetServices<IHostedService>().OfType<Relay>().Single().Place!.Port;

    /// <summary>A game finds it with these.</summary>
    public string[] Switches => ["-lxsite", Address, "-lxrelay", $"{RelayPort}"];

    /// <summary>The page that a game has opened: he signs in there. Gives the page that he reads then.</summary>
    public async Task<string> SignIn(string link, string name, string password)
    {
        var page = await browser.GetStringAsync(link);
        const string Field = "name=\"device\" value=\"";
        var from = page.IndexOf(Field, StringComparison.Ordinal) + Field.Length;
        using var form = new FormUrlEncodedContent([new("device", page[from..page.IndexOf('"', from)]), new("name", name),
            new("password", password)]);
        return await (await browser.PostAsync(new Uri(new Uri(link), "/link/start"), form)).Content.ReadAsStringAsync();
    }

    public void Dispose()
    {
        browser.Dispose();
        ends.Dispose();
        End();
    }
}

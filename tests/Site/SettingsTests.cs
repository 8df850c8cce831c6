using Lorvex.Site;
using Microsoft.Extensions.Configuration;
using Microsoft.Extensions.Configuration.Json;

namespace Lorvex.Tests.Site;

public sealed class SettingsTests
{
    [Fact]
    public async Task AForgottenCommaTakesNobodysRightsAway()
    {
        var folder = Directory.CreateTempSubdirectory("lorvex-settings");
        var file = Path.Combine(folder.FullName, "settings.json");
        var complaint = new TaskCompletionSource<string>();
        var like = new JsonConfigurationSource { Path = file, ReloadOnChange = true };
        like.ResolveFileProvider();
        File.WriteAllText(file, """{ "Admins": [ "ann", "bob" ] }""");
        var settings = new ConfigurationBuilder().Add(new SettingsFile(like, said => complaint.TrySetResult(said))).Build();
        File.WriteAllText(file, """{ "Admins": [ "ann" "cyd" ] }""");
        Assert.Contains("settings.json", await complaint.Task.WaitAsync(TimeSpan.FromMinutes(1)));
        Assert.Equal("bob", settings["Admins:1"]);
        ((IDisposable)settings).Dispose();
        folder.Delete(recursive: true);
    }
}

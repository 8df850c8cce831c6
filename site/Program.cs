namespace Lorvex.Site;

/// <summary>
/// What the game asks of the web: accounts and their saves, friends and groups, who a server's newcomers are, and the way into a
/// friend's bunker. <c>dotnet run --project site</c> starts it, the game finds it with -lxsite.
/// </summary>
static class Program
{
    static void Main(string[] args)
    {
        var service = Service.Build(args);
        service.Lifetime.ApplicationStarted.Register(() => Console.WriteLine(Service.Places(service)));
        service.Run();
    }
}

namespace Lorvex;

/// <summary>Where the game finds its servers.</summary>
public static class LXConfig
{
    /// <summary>The public server, and the web service of accounts and friends. A build for players names its own.</summary>
    public const string ServerAddress = "127.0.0.1", SocialAddress = "http://127.0.0.1:8080";

    /// <summary>Ports of the public servers that the server list asks.</summary>
    public static int[] ServerPorts { get; internal set; } = [LXNet.DefaultPort];

    public static string Server { get; } = Switches.Text("-lxaddr") ?? ServerAddress;
    public static string SocialSite { get; } = (Switches.Text("-lxsite") ?? SocialAddress).TrimEnd('/');

    /// <summary>Several copies of the game on one machine each need a port.</summary>
    public static int BunkerPort(int normal) => Switches.Number("-lxlanport", 0) is > 0 and var port ? port : normal;
}

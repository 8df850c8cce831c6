namespace Lorvex;

/// <summary>One TCP connection: on the host one for each player, on a client the one to the host.</summary>
public sealed class LXConn
{
    public LXPlayer? Player;
    public bool Closed { get; private set; }
}

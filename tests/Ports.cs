using System.Net;
using System.Net.Sockets;

namespace Lorvex.Tests;

/// <summary>For whoever must say beforehand which port he will open.</summary>
static class Ports
{
    // the system gives far higher ones to whoever asks for any, and could be quicker than we are; above 7777 a server waits for its
    // neighbours before it begins
    const int First = 4_000;
    const int Count = 3_700;

    static int next = Environment.ProcessId * 37 % Count;

    public static int Free()
    {
        for (; ; )
        {
            var port = First + next++ % Count;
            try
            {
                using var tcp = new TcpListener(IPAddress.Any, port);
                tcp.Start();
                using var udp = new UdpClient(port);
                return port;
            }
            catch (SocketException)
            {
                // somebody has it
            }
        }
    }
}

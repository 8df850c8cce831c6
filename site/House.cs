using System.Net;
using System.Net.Sockets;
using System.Threading.RateLimiting;

namespace Lorvex.Site;

/// <summary>Where somebody calls from: players can be made up by the thousand, houses can't.</summary>
public static class House
{
    /// <summary>Bytes of a long address that name the house; what follows everybody chooses as he likes.</summary>
    const int NamesHouse = 8;

    public static string Of(IPAddress? address) => address switch
    {
        null => "",
        { IsIPv4MappedToIPv6: true } => address.MapToIPv4().ToString(),
        { AddressFamily: AddressFamily.InterNetworkV6 } => Convert.ToHexStringLower(address.GetAddressBytes().AsSpan(0, NamesHouse)),
        _ => address.ToString(),
    };

    public static string Of(HttpContext request) => Of(request.Connection.RemoteIpAddress);

    public static RateLimitPartition<string> Window(string house, int most, TimeSpan window) =>
        RateLimitPartition.GetFixedWindowLimiter(house, _ => new() { PermitLimit = most, Window = window });

    public static PartitionedRateLimiter<string> Limit(int most, TimeSpan window) =>
        PartitionedRateLimiter.Create<string, string>(house => Window(house, most, window));
}

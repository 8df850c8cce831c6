using System.Net.Sockets;
using Lorvex.Site;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Lorvex.Tests;

/// <summary>A leader's friends against the real service and relay; the leader is this game.</summary>
public sealed class FollowingTests : InWorld
{
    static readonly string friend = new('f', 32);

    [Fact]
    public async Task AGroupFindsItsLeaderAtHomeAndIsLetIn()
    {
        var folder = Directory.CreateTempSubdirectory("lorvex-social").FullName;
        var site = Service.Build("--urls", "http://127.0.0.1:0", "--Data", Path.Combine(folder, "site.db"), "--RelayPort", "-1");
        var before = LXConfig.SocialSite;
        var relayBefore = LXNet.RelayPort;
        await site.StartAsync();
        try
        {
            LXConfig.SocialSite = site.Urls.First();
            LXNet.RelayPort = site.Services.GetServices<IHostedService>().OfType<Relay>().Single().Place!.Port;
            var store = site.Services.GetRequiredService<Store>();
            var friends = site.Services.GetRequiredService<Friends>();
            var guest = friends.Seen(friend, "Bob", "menu")!;
            var me = store.Meet(LXAccount.Device);
            store.Befriend(me.Pid, guest.Pid);

            var social = new Node("social");
            social.Add<LXSocial>();
            social.Add<LXRelay>();
            Until(() => LXSocial.State?.Friends is [{ Name: "Bob", Online: true }]);
            LXSocial.Do("party_invite", $"{guest.Pid}");
            Until(() => friends.Of(guest).Invites.Any());
            Assert.Equal("", friends.Do(guest, "party_accept", $"{me.Pid}", new(0, 0, 0, false, 0)));
            Until(() => LXSocial.InParty && LXSocial.Party.MeLeader);
            Assert.Equal(0, friends.Of(guest).Party!.Go.Port);

            // at home, the door opens, and the group is told
            Assert.True(LXNet.Host(LXSessionKind.Bunker, "Ann", 0), LXNet.Status);
            Until(() => friends.Of(guest).Party!.Go.Port == LXNet.RelayPort);
            using var line = new TcpClient("127.0.0.1", LXNet.RelayPort);
            byte[] whoAreYou = [0, 0, (byte)LXAsk.ServerInfo];
            await line.GetStream().WriteAsync((byte[])[.. System.Text.Encoding.ASCII.GetBytes($"LXJOIN {friend} {me.Pid}\n"),
                .. whoAreYou]);
            var answer = line.GetStream().ReadAsync(new byte[64]).AsTask();
            Until(() => answer.IsCompleted);
            Assert.True(await answer > 0);

            LXNet.Leave("");
            Until(() => friends.Of(guest).Party!.Go.Port == 0);
        }
        finally
        {
            LXNet.Leave("");
            LXConfig.SocialSite = before;
            LXNet.RelayPort = relayBefore;
            await site.DisposeAsync();
            Directory.Delete(folder, recursive: true);
        }
    }
}

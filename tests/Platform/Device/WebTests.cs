using System.Net;
using System.Net.Sockets;
using System.Text;
using WebRequest = Lorvex.Platform.WebRequest;

namespace Lorvex.Tests;

/// <summary>Against a service on this machine that answers, fails, breaks off or says nothing at all.</summary>
public sealed class WebTests : IDisposable
{
    readonly HttpListener service = new();
    readonly string address = $"http://127.0.0.1:{Ports.Free()}/";
    readonly string folder = Directory.CreateTempSubdirectory("lorvex-web-").FullName;

    public WebTests()
    {
        service.Prefixes.Add(address);
        service.Start();
        service.BeginGetContext(Answer, null);
    }

    public void Dispose()
    {
        service.Close();
        Directory.Delete(folder, recursive: true);
    }

    void Answer(IAsyncResult result)
    {
        try
        {
            var asked = service.EndGetContext(result);
            service.BeginGetContext(Answer, null);
            Answer(asked);
        }
        catch (Exception error) when (error is HttpListenerException or InvalidOperationException or IOException)
        {
            // who asked has given up, or the test is over
        }
    }

    static void Answer(HttpListenerContext asked)
    {
        var answer = asked.Response;
        var body = Encoding.UTF8.GetBytes($"{asked.Request.Headers["X-Who"]} {new StreamReader(asked.Request.InputStream).ReadToEnd()}");
        switch (asked.Request.Url!.AbsolutePath)
        {
            case "/silent":
                return;
            case "/broken":
                answer.ContentLength64 = body.Length + 1000;
                answer.OutputStream.Write(body);
                answer.OutputStream.Flush();
                answer.Abort();
                return;
            case "/missing":
                answer.StatusCode = 404;
                break;
        }
        answer.Close(body, willBlock: true);
    }

    static WebRequest Await(WebRequest request)
    {
        while (!request.Over) Thread.Sleep(1);
        return request;
    }

    [Fact]
    public void AnswersComeWithTheirStatus()
    {
        var posted = Await(Web.Post(address + "echo", "привіт", "text/plain", headers: ("X-Who", "me")));
        Assert.Equal((true, 200, "me привіт", 1f), (posted.Ok, posted.Status, posted.Text, posted.Progress));
        var missing = Await(Web.Get(address + "missing", headers: ("X-Who", "nobody")));
        Assert.Equal((false, 404, "nobody "), (missing.Ok, missing.Status, missing.Text));
    }

    [Theory]
    [InlineData("silent"), InlineData("broken")]
    public void WithoutAWholeAnswerThereIsAnErrorAndNoFile(string page)
    {
        var file = Path.Combine(folder, "map.bytes");
        File.WriteAllText(file, "the old one");
        var request = Await(Web.Download(address + page, file, seconds: 0.5));
        Assert.False(request.Ok);
        Assert.NotEmpty(request.Error);
        Assert.Equal("the old one", File.ReadAllText(Assert.Single(Directory.GetFiles(folder))));
    }

    [Fact]
    public void FetchingAFileTwiceAtOnceDoesntHarmTheFirst()
    {
        var file = Path.Combine(folder, "map.bytes");
        using var first = File.Create(file + ".part");
        Assert.False(Await(Web.Download(address + "echo", file)).Ok);
        Assert.True(File.Exists(file + ".part"));
    }

    [Fact]
    public void AFileArrivesWhole()
    {
        var file = Path.Combine(folder, "new", "map.bytes");
        Assert.True(Await(Web.Download(address + "echo", file, headers: ("X-Who", "you"))).Ok);
        Assert.Equal("you ", File.ReadAllText(file));
    }
}

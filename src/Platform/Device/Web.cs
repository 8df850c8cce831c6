using System.Text;

namespace Lorvex.Platform;

/// <summary>A request under way; tasks wait for it. Several run at once.</summary>
public sealed class WebRequest : Wait
{
    internal volatile bool Done;

    public override bool Over => Done;

    /// <summary>0 when no answer came.</summary>
    public int Status { get; internal set; }

    public string Text { get; internal set; } = "";

    /// <summary>Why there is no answer, or none that was asked for.</summary>
    public string Error { get; internal set; } = "";

    /// <summary>0..1 where the server tells the length.</summary>
    public float Progress { get; internal set; }

    public bool Ok => Done && Status is >= 200 and < 300 && Error.Length == 0;
}

/// <summary>Asks the game's web service, without ever holding up a frame.</summary>
public static class Web
{
    /// <summary>An answer kept in memory is never longer: texts are short, large things go to files.</summary>
    const int LongestText = 16 << 20;

    // a server runs for weeks: it must notice when the service moves to another address
    static readonly HttpClient client = new(new SocketsHttpHandler { PooledConnectionLifetime = TimeSpan.FromMinutes(5) })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    public static WebRequest Get(string address, double seconds = 15, params (string Name, string Value)[] headers) =>
        Send(HttpMethod.Get, address, null, null, seconds, headers);

    public static WebRequest Post(string address, string body, string type = "application/json", double seconds = 15,
        params (string Name, string Value)[] headers) =>
        Send(HttpMethod.Post, address, new StringContent(body, Encoding.UTF8, type), null, seconds, headers);

    /// <summary>The file appears whole or not at all.</summary>
    public static WebRequest Download(string address, string file, double seconds = 600, params (string Name, string Value)[] headers) =>
        Send(HttpMethod.Get, address, null, file, seconds, headers);

    static WebRequest Send(HttpMethod method, string address, HttpContent? body, string? file, double seconds,
        (string Name, string Value)[] headers)
    {
        var request = new WebRequest();
        _ = Task.Run(async () =>
        {
            using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(seconds));
            try
            {
                using var message = new HttpRequestMessage(method, address) { Content = body };
                foreach (var (name, value) in headers) message.Headers.TryAddWithoutValidation(name, value);
                using var answer = await client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, patience.Token);
                request.Status = (int)answer.StatusCode;
                if (file == null || !answer.IsSuccessStatusCode) request.Text = await ReadText(answer, request, patience.Token);
                else await ReadFile(answer, file, request, patience.Token);
            }
            catch (Exception error)
            {
                request.Error = error is OperationCanceledException ? "no answer in time" : error.Message;
            }
            request.Done = true;
        });
        return request;
    }

    static async Task<string> ReadText(HttpResponseMessage answer, WebRequest request, CancellationToken patience)
    {
        using var text = new MemoryStream();
        await Copy(answer, text, request, LongestText, patience);
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
    }

    static async Task ReadFile(HttpResponseMessage answer, string file, WebRequest request, CancellationToken patience)
    {
        var part = file + ".part";
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        // whoever fetches the same file already is left alone
        var stream = File.Create(part);
        try
        {
            await using (stream) await Copy(answer, stream, request, long.MaxValue, patience);
            File.Move(part, file, overwrite: true);
        }
        finally
        {
            File.Delete(part);
        }
    }

    static async Task Copy(HttpResponseMessage answer, Stream into, WebRequest request, long most, CancellationToken patience)
    {
        await using var body = await answer.Content.ReadAsStreamAsync(patience);
        var length = answer.Content.Headers.ContentLength ?? 0;
        var block = new byte[64 << 10];
        for (long sum = 0; await body.ReadAsync(block, patience) is > 0 and var read;)
        {
            sum += read;
            if (sum > most) throw new InvalidDataException("the answer is too long");
            await into.WriteAsync(block.AsMemory(0, read), patience);
            if (length > 0) request.Progress = Math.Min(1, (float)sum / length);
        }
    }
}

using System.Text;

namespace Lorvex.Art;

/// <summary>What a recipe writes to. Without a name, the file stands at the recipe's own path.</summary>
public sealed class Work
{
    readonly string path;
    readonly Ledger ledger;

    internal List<string> Files { get; } = [];

    internal Work(string path, Ledger ledger) => (this.path, this.ledger) = (path, ledger);

    public void Save(string text, string? at = null) => Save(".txt", Encoding.UTF8.GetBytes(text), at);

    /// <summary>Any other kind of file, ending included: ".bytes", ".wav".</summary>
    public void Save(string ending, byte[] content, string? at = null)
    {
        var name = (at ?? path) + ending;
        Files.Add(name);
        ledger.Write(name, content);
    }
}

using System.Security.Cryptography;

namespace Lorvex.Site;

/// <summary>The newest version for phones, if whoever runs this service has one.</summary>
public sealed class PhonePackage(IConfiguration settings)
{
    readonly Lock turn = new();
    (string File, DateTime Written, string Sha256) known;

    public string? File => settings["Package"] is { Length: > 0 } file && System.IO.File.Exists(file) ? Path.GetFullPath(file) : null;

    /// <summary>By it players see that they got it whole, and that nobody has changed it; empty without one.</summary>
    public string Sha256
    {
        get
        {
            if (File is not { } file) return "";
            var written = System.IO.File.GetLastWriteTimeUtc(file);
            lock (turn)
            {
                if (known.File == file && known.Written == written) return known.Sha256;
                using var bytes = System.IO.File.OpenRead(file);
                known = (file, written, Convert.ToHexStringLower(SHA256.HashData(bytes)));
                return known.Sha256;
            }
        }
    }
}

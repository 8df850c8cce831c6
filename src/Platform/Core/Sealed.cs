using System.Security.Cryptography;
using System.Text;

namespace Lorvex.Platform;

/// <summary>
/// Secrets among the preferences, which get copied and shown to others more easily than one thinks: only this installation can read them,
/// because the key lies in a file of its own that nobody but its owner may open.
/// </summary>
public static class Sealed
{
    const int KeyBytes = 32;

    static readonly int nonceBytes = AesGcm.NonceByteSizes.MaxSize, tagBytes = AesGcm.TagByteSizes.MaxSize;

    static string KeyFile => Path.Combine(Folders.Data, "own.key");

    public static string Close(string secret)
    {
        var text = Encoding.UTF8.GetBytes(secret);
        var whole = new byte[nonceBytes + tagBytes + text.Length];
        var nonce = whole.AsSpan(0, nonceBytes);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(Key() ?? MakeKey(), tagBytes);
        cipher.Encrypt(nonce, text, whole.AsSpan(nonceBytes + tagBytes), whole.AsSpan(nonceBytes, tagBytes));
        return Convert.ToBase64String(whole);
    }

    /// <summary>None for what another installation has sealed, and for what is damaged.</summary>
    public static string? Open(string closed)
    {
        try
        {
            var whole = Convert.FromBase64String(closed);
            if (whole.Length < nonceBytes + tagBytes || Key() is not { } key) return null;
            var text = new byte[whole.Length - nonceBytes - tagBytes];
            using var cipher = new AesGcm(key, tagBytes);
            cipher.Decrypt(whole.AsSpan(0, nonceBytes), whole.AsSpan(nonceBytes + tagBytes), whole.AsSpan(nonceBytes, tagBytes), text);
            return Encoding.UTF8.GetString(text);
        }
        catch (Exception error) when (error is FormatException or CryptographicException)
        {
            return null;
        }
    }

    static byte[]? Key()
    {
        try
        {
            return File.ReadAllBytes(KeyFile) is { Length: KeyBytes } key ? key : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    static byte[] MakeKey()
    {
        var key = RandomNumberGenerator.GetBytes(KeyBytes);
        try
        {
            using var file = OwnFile.Open(KeyFile, FileMode.Create);
            file.Write(key);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"secrets are forgotten with this run: {error.Message}");
        }
        return key;
    }
}

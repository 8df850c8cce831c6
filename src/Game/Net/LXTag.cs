using System.Security.Cryptography;
using System.Text;

namespace Lorvex;

/// <summary>Stands for a machine in ban lists and on the web service; nobody can tell the machine's own number from it.</summary>
static class LXTag
{
    public static string Of(string device) => Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(device + "lorvex-front"))[..8]);
}

using System.Security.Cryptography;
using System.Text;
using Xunit.Abstractions;

// the engine is one for the process, so tests take turns
[assembly: CollectionBehavior(DisableTestParallelization = true)]
[assembly: TestCollectionOrderer("Lorvex.Tests.Turns", "Lorvex.Tests")]

namespace Lorvex.Tests;

/// <summary>
/// Classes take their turns in the same order each time, so what fails, fails again. "SEED=7 ./test" gives them another order and other
/// luck: it shows who lives on what somebody else has left behind.
/// </summary>
public sealed class Turns : ITestCollectionOrderer
{
    public static readonly int Seed = int.TryParse(Environment.GetEnvironmentVariable("SEED"), out var seed) ? seed : 1;

    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> classes) =>
        classes.OrderBy(static its => BitConverter.ToUInt64(SHA256.HashData(Encoding.UTF8.GetBytes(Seed + its.DisplayName))));
}

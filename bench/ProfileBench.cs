namespace Lorvex.Bench;

/// <summary>
/// Whoever owns everything: his record for the web service and for his disk, and what saving costs the frame in which it begins.
/// </summary>
public sealed class ProfileBench : Bench
{
    public override void Run()
    {
        Open("-headless");
        foreach (var key in LXAccount.Keys()) Prefs.SetInt(key, 1);
        Prefs.SetString("lx.device", new string('d', 32));
        var record = LXAccount.BuildSave();
        var copy = new char[record.Length];
        void Reference() => record.CopyTo(0, copy, 0, copy.Length);
        Compare($"the record of a full profile, {record.Length / 1024} kB", () => LXAccount.BuildSave(), "copying it", Reference);
        Compare("what a frame does to save", () =>
        {
            Prefs.SetInt("lx.bravo", LXBravo.Balance + 1);
            Prefs.Save();
            LXLocalSave.SaveNow();
        }, "copying it", Reference);
    }
}

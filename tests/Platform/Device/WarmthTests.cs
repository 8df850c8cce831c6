namespace Lorvex.Tests;

public sealed class WarmthTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("warmth").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    void Write(string file, string text)
    {
        var path = Path.Combine(folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text + "\n");
    }

    [Fact]
    public void TheHottestPartCountsAndWhoSaysNothingIsntCool()
    {
        Assert.Equal(Warmth.Unknown, Warmth.Read(folder));
        Write("thermal/thermal_zone0/temp", "40000");
        Assert.Equal(Warmth.Unknown, Warmth.Read(folder));
        Write("thermal/thermal_zone1/temp", "76000");
        Write("thermal/thermal_zone1/trip_point_0_type", "active");
        Write("thermal/thermal_zone1/trip_point_0_temp", "50000");
        Write("thermal/thermal_zone1/trip_point_1_type", "critical");
        Write("thermal/thermal_zone1/trip_point_1_temp", "110000");
        Write("thermal/thermal_zone1/trip_point_2_type", "passive");
        Write("thermal/thermal_zone1/trip_point_2_temp", "95000");
        Write("power_supply/BAT0/temp", "312");
        Write("power_supply/AC/online", "1");
        Assert.Equal(new Warmth(-1, 0.8f, 31.2f), Warmth.Read(folder));
    }
}

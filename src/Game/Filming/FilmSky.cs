namespace Lorvex;

/// <summary>The hour and the weather of a film: they change when the director wants it.</summary>
public sealed class FilmSky
{
    /// <summary>Seconds of a day, as long as any other battle's.</summary>
    const float DayLength = 2400;

    /// <summary>Times as fast as a usual day; the first stands still.</summary>
    public static readonly float[] TimeSpeeds = [0, 1, 10, 60];

    /// <summary>0..1, from six in the morning on.</summary>
    public float TimeOfDay
    {
        get;
        set => field = value - MathF.Floor(value);
    } = 0.35f;

    /// <summary>A place in <see cref="TimeSpeeds"/>.</summary>
    public int TimeSpeed;

    public LXWeather.Sky Sky = LXWeather.Sky.Clear;

    public void Frame()
    {
        if (TimeSpeed > 0) TimeOfDay += Time.Delta * TimeSpeeds[TimeSpeed] / DayLength;
        LXOverrides.Now.TestTime = TimeOfDay;
        LXOverrides.Now.TestSky = (int)Sky;
    }
}

using SDL;
using static SDL.SDL3;

namespace Lorvex.Platform;

/// <summary>How the machine itself is turned in the player's hands: a phone, a tablet.</summary>
public static unsafe class Gyroscope
{
    static SDL_Sensor* sensor;
    static SDL_SensorID? known;

    /// <summary>Played by code: while it is set nothing else is asked.</summary>
    public static Vector3? Injected { get; set; }

    public static bool Present => Injected != null || Device.Mobile && !Engine.Headless && Find() != 0;

    /// <summary>
    /// Radians a second around the screen's own axes: to the right, up, toward the player. It measures from the first question on, until
    /// <see cref="Rest"/>.
    /// </summary>
    public static Vector3 Turning
    {
        get
        {
            if (Injected is { } played) return played;
            if (!Present) return default;
            if (sensor == null) sensor = SDL_OpenSensor(Find());
            var rates = stackalloc float[3];
            return sensor != null && SDL_GetSensorData(sensor, rates, 3) ? OnScreen(new(rates[0], rates[1], rates[2])) : default;
        }
    }

    /// <summary>Nobody wants to know it any more: that saves the battery.</summary>
    public static void Rest()
    {
        if (sensor != null) SDL_CloseSensor(sensor);
        sensor = null;
    }

    static SDL_SensorID Find()
    {
        if (known is { } found) return found;
        known = 0;
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_SENSOR)) return 0;
        int count;
        var all = SDL_GetSensors(&count);
        for (var i = 0; i < count; i++)
            if (SDL_GetSensorTypeForID(all[i]) == SDL_SensorType.SDL_SENSOR_GYRO)
                known = all[i];
        SDL_free((nint)all);
        return known.Value;
    }

    /// <summary>The device measures as if it were held upright.</summary>
    static Vector3 OnScreen(Vector3 upright) => Window.Orientation switch
    {
        SDL_DisplayOrientation.SDL_ORIENTATION_LANDSCAPE => upright with { X = -upright.Y, Y = upright.X },
        SDL_DisplayOrientation.SDL_ORIENTATION_LANDSCAPE_FLIPPED => upright with { X = upright.Y, Y = -upright.X },
        SDL_DisplayOrientation.SDL_ORIENTATION_PORTRAIT_FLIPPED => upright with { X = -upright.X, Y = -upright.Y },
        _ => upright,
    };
}

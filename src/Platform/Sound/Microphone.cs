using SDL;
using static SDL.SDL3;

namespace Lorvex.Platform;

/// <summary>Records one channel; the game reads what has come in whenever it likes.</summary>
public static unsafe class Microphone
{
    // more than this nobody waited for
    const int MostSeconds = 2;

    static SDL_AudioStream* stream;
    static int rate;

    /// <summary>False when it was stopped, or its device is gone.</summary>
    public static bool Recording => stream != null;

    /// <summary>The names of all there are.</summary>
    public static List<string> Devices
    {
        get
        {
            var names = new List<string>();
            if (!Take()) return names;
            int count;
            var devices = SDL_GetAudioRecordingDevices(&count);
            for (var i = 0; i < count; i++) names.Add(SDL_GetAudioDeviceName(devices[i]) ?? "");
            SDL_free(devices);
            Leave();
            return names;
        }
    }

    /// <summary>Begins with the one that the system prefers. False when there is none or it may not be used.</summary>
    public static bool Start(int samplesPerSecond = 16_000)
    {
        Stop();
        if (Devices.Count == 0 || !Take()) return false;
        rate = samplesPerSecond;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &format, null, 0);
        if (stream == null)
        {
            Log.WarnOnce($"No microphone: {SDL_GetError()}");
            Leave();
            return false;
        }
        SDL_ResumeAudioStreamDevice(stream);
        return true;
    }

    /// <summary>Takes what has been recorded since the last time, as much as fits; returns how many samples.</summary>
    public static int Read(Span<float> into)
    {
        if (stream == null) return 0;
        int count;
        SDL_free(SDL_GetAudioRecordingDevices(&count));
        if (count == 0)
        {
            Stop();
            return 0;
        }
        fixed (float* samples = into)
        {
            int got;
            do got = SDL_GetAudioStreamData(stream, (nint)samples, into.Length * sizeof(float));
            while (got > 0 && SDL_GetAudioStreamAvailable(stream) > MostSeconds * rate * sizeof(float));
            return Math.Max(got, 0) / sizeof(float);
        }
    }

    public static void Stop()
    {
        if (stream == null) return;
        SDL_DestroyAudioStream(stream);
        stream = null;
        Leave();
    }

    // SDL counts who needs its sound: the loudspeakers' thread lets go of it whenever there are none
    static bool Take() => !Engine.Headless && SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    static void Leave() => SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
}

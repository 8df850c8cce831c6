using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Lorvex.Platform;

/// <summary>
/// Keeps the mix going on a thread of its own and hands it to whatever plays sound just now. Without a device it goes on
/// in silence and looks for one. While time is locked to a frame rate, each frame mixes exactly its share instead.
/// </summary>
static unsafe class SoundOutput
{
    const int BlockFrames = 512;
    const int FrameBytes = 2 * sizeof(float);

    // a short pause of the program must not be heard
    const int AheadFrames = 3 * BlockFrames;

    // asking for a device that isn't there costs time and fills the log of some systems
    const double LookSeconds = 1;
    const double SeldomSeconds = 8;
    const double PatienceSeconds = 0.1;

    static readonly Stopwatch clock = Stopwatch.StartNew();
    static Thread? thread;
    static volatile bool closing;
    static SDL_AudioStream* stream;

    /// <summary>Does SDL keep its sound ready for us?</summary>
    static bool taken;

    static float[] lockedBlock = [];
    static double lockedOwed;

    static bool Open => stream != null;

    /// <summary>Every frame, from the first sound on.</summary>
    public static void Run()
    {
        if (Time.Exact)
        {
            lockedOwed += (double)Sound.Rate / Time.LockedRate;
            var frames = (int)lockedOwed;
            lockedOwed -= frames;
            if (lockedBlock.Length < frames * 2) lockedBlock = new float[frames * 2];
            Mixer.Render(lockedBlock.AsSpan(0, frames * 2));
        }
        else if (thread == null)
        {
            closing = false;
            thread = new Thread(Work) { Name = "sound", IsBackground = true, Priority = ThreadPriority.Highest };
            thread.Start();
        }
    }

    static void Work()
    {
        var block = new float[BlockFrames * 2];
        var lookAt = 0.0;
        var pause = LookSeconds;
        var due = 0.0;
        while (!closing)
        {
            if (Time.Exact)
            {
                Thread.Sleep(20);
                continue;
            }
            var now = clock.Elapsed.TotalSeconds;
            if (now >= lookAt)
            {
                Look();
                pause = Open ? LookSeconds : Math.Min(pause * 2, SeldomSeconds);
                lookAt = now + pause;
            }

            // a device that takes nothing for a while, or none at all: time goes on without it
            var hungry = Open && SDL_GetAudioStreamQueued(stream) < AheadFrames * FrameBytes;
            if (!hungry && now < due)
            {
                Thread.Sleep(2);
                continue;
            }
            Mixer.Render(block);
            if (hungry)
                fixed (float* samples = block)
                    SDL_PutAudioStreamData(stream, (nint)samples, block.Length * sizeof(float));
            due = hungry ? now + PatienceSeconds : Math.Max(due, now - PatienceSeconds) + (double)BlockFrames / Sound.Rate;
        }
        Leave();
    }

    /// <summary>Opens a device when there is one, lets go of it when the last is gone. One of several: SDL changes over.</summary>
    static void Look()
    {
        Hush();
        if (!taken && !(taken = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))) return;
        int count;
        SDL_free(SDL_GetAudioPlaybackDevices(&count));
        if (count == 0)
        {
            // the sound server itself may be gone: begin anew with it
            Leave();
        }
        else if (!Open)
        {
            var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Sound.Rate };
            stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0);
            if (stream == null) return;
            SDL_ResumeAudioStreamDevice(stream);
        }
    }

    /// <summary>Without a sound card one library under SDL would write eight lines to the terminal at every look.</summary>
    static void Hush()
    {
        if (hushed) return;
        hushed = true;
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libasound.so.2", out var library)
            && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out var set))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void>, int>)set)(&Ignore);
    }

    static bool hushed;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(byte* file, int line, byte* function, int error, byte* format) { }

    static void Leave()
    {
        if (Open) SDL_DestroyAudioStream(stream);
        stream = null;
        if (taken) SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        taken = false;
    }

    public static void Close()
    {
        closing = true;
        thread?.Join();
        thread = null;
        Mixer.Close();
    }
}

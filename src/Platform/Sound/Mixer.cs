using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// Turns voices into the finished mix, by OpenAL Soft: it resamples, places left and right, adds up and holds the peaks
/// down. Its device is a loop back to us, so the mix is made when we ask for it, with or without a sound card.
/// </summary>
static unsafe partial class Mixer
{
    /// <summary>More than are heard: streams, and those that are just fading out.</summary>
    static readonly Voice[] voices = [.. Enumerable.Range(0, 160).Select(number => new Voice(number))];

    static readonly uint[] sources = new uint[voices.Length];
    static readonly uint[] buffers = new uint[voices.Length];
    static readonly Lock mixing = new();
    static nint device;
    static bool failed;

    /// <summary>How far above its file a sound may be raised.</summary>
    public const float Loudest = 2;

    /// <summary>All is raised by so much; the peaks that this costs are held down.</summary>
    const float Raised = 1.12f;

    /// <summary>The loudest moment stays one decibel below full: whoever packs or plays the mix may overshoot.</summary>
    const float Headroom = 0.891f;

    /// <summary>None when even the spare ones are busy.</summary>
    public static Voice? Free()
    {
        foreach (var voice in voices)
            if (voice.IsFree)
                return voice;
        return null;
    }

    /// <summary>The next block: left and right in turn.</summary>
    public static void Render(Span<float> mix)
    {
        lock (mixing)
        {
            mix.Clear();
            if (!Open()) return;
            alDeferUpdatesSOFT();
            alListenerf(Gain, Math.Clamp(Listener.Volume, 0, 1) * Loudest * Raised);
            foreach (var voice in voices)
                if (!voice.IsFree)
                    Apply(voice);
            alProcessUpdatesSOFT();
            fixed (float* samples = mix) alcRenderSamplesSOFT(device, samples, mix.Length / 2);
            foreach (ref var sample in mix) sample = Math.Clamp(sample, -1, 1) * Headroom;
        }
        Sound.Publish(mix);
    }

    static void Apply(Voice voice)
    {
        var source = sources[voice.Number];
        var begins = voice.Waits;
        if (begins)
        {
            if (!voice.Start()) return;
            var buffer = buffers[voice.Number];
            alSourcei(source, Buffer, 0);
            alBufferCallbackSOFT(buffer, voice.Channels == 2 ? StereoFloat : MonoFloat, voice.Rate, &Pull, voice.Number);
            alSourcei(source, Buffer, (int)buffer);
        }
        else
        {
            alGetSourcei(source, SourceState, out var state);
            if (state == Stopped)
            {
                voice.Stopped();
                return;
            }
        }

        ref var settings = ref voice.Settings;
        // a source is cut off at 1, the listener is not
        alSourcef(source, Gain, settings.Loudness / Loudest);
        alSourcef(source, Pitch, settings.Pitch);
        // its distance is in the loudness already; the radius of a ball one metre away makes it wide
        var direction = settings.Direction;
        alSource3f(source, Position, direction.X, direction.Y, -direction.Z);
        alSourcef(source, Radius, settings.Spread < 180 ? MathF.Sin(settings.Spread / 2 / Angles.ToDegrees)
            : 1 / MathF.Max(2 - settings.Spread / 180, 1e-3f));
        if (begins) alSourcePlay(source);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Pull(nint number, void* samples, int bytes) =>
        voices[number].Pull(new Span<float>(samples, bytes / sizeof(float))) * sizeof(float);

    static bool Open()
    {
        if (device != 0 || failed) return !failed;
        failed = true;
        try
        {
            device = alcLoopbackOpenDeviceSOFT(0);
            ReadOnlySpan<int> wishes =
            [
                FormatChannels, Stereo, FormatType, Float, Frequency, Sound.Rate, MonoSources, voices.Length, StereoSources, 16,
                Hrtf, 0, OutputMode, StereoBasic, OutputLimiter, 1, 0,
            ];
            fixed (int* attributes = wishes) context = alcCreateContext(device, attributes);
            if (context == 0 || !alcMakeContextCurrent(context)) throw new InvalidOperationException("no mixer");
            alDistanceModel(0);
            fixed (uint* all = sources) alGenSources(sources.Length, all);
            fixed (uint* all = buffers) alGenBuffers(buffers.Length, all);
            failed = false;
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException or InvalidOperationException)
        {
            Log.Warn($"No sound: {error.Message}");
        }
        return !failed;
    }

    static nint context;

    public static void Close()
    {
        lock (mixing)
        {
            foreach (var voice in voices) voice.Stopped();
            if (device == 0) return;
            alcMakeContextCurrent(0);
            alcDestroyContext(context);
            alcCloseDevice(device);
            device = context = 0;
        }
    }

    // ---- the little of OpenAL that we need ----

    const int Pitch = 0x1003;
    const int Position = 0x1004;
    const int Buffer = 0x1009;
    const int Gain = 0x100A;
    const int SourceState = 0x1010;
    const int Stopped = 0x1014;
    const int Radius = 0x1031;
    const int MonoFloat = 0x10010;
    const int StereoFloat = 0x10011;
    const int Frequency = 0x1007;
    const int MonoSources = 0x1010;
    const int StereoSources = 0x1011;
    const int FormatChannels = 0x1990;
    const int FormatType = 0x1991;
    const int Hrtf = 0x1992;
    const int OutputLimiter = 0x199A;
    const int OutputMode = 0x19AC;
    const int StereoBasic = 0x19AE;
    const int Stereo = 0x1501;
    const int Float = 0x1406;

    const string Library = "openal";

    [LibraryImport(Library)] private static partial nint alcLoopbackOpenDeviceSOFT(nint name);
    [LibraryImport(Library)] private static partial nint alcCreateContext(nint device, int* attributes);
    [LibraryImport(Library)][return: MarshalAs(UnmanagedType.U1)] private static partial bool alcMakeContextCurrent(nint context);
    [LibraryImport(Library)] private static partial void alcDestroyContext(nint context);
    [LibraryImport(Library)] private static partial byte alcCloseDevice(nint device);
    [LibraryImport(Library)] private static partial void alcRenderSamplesSOFT(nint device, float* samples, int frames);
    [LibraryImport(Library)] private static partial void alDeferUpdatesSOFT();
    [LibraryImport(Library)] private static partial void alProcessUpdatesSOFT();
    [LibraryImport(Library)] private static partial void alDistanceModel(int model);
    [LibraryImport(Library)] private static partial void alListenerf(int what, float value);
    [LibraryImport(Library)] private static partial void alGenSources(int count, uint* sources);
    [LibraryImport(Library)] private static partial void alGenBuffers(int count, uint* buffers);
    [LibraryImport(Library)] private static partial void alSourcef(uint source, int what, float value);
    [LibraryImport(Library)] private static partial void alSource3f(uint source, int what, float x, float y, float z);
    [LibraryImport(Library)] private static partial void alSourcei(uint source, int what, int value);
    [LibraryImport(Library)] private static partial void alGetSourcei(uint source, int what, out int value);
    [LibraryImport(Library)] private static partial void alSourcePlay(uint source);

    [LibraryImport(Library)]
    private static partial void alBufferCallbackSOFT(uint buffer, int format, int rate, delegate* unmanaged[Cdecl]<nint, void*, int,
        int> callback, nint number);
}

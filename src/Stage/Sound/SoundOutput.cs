using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Cowbell;

/// <summary>Brings the mixer to the sound card, on a thread of its own and a little ahead, so that neither a slow frame nor a garbage collection is heard.</summary>
internal sealed unsafe class SoundOutput : IDisposable
{
    // Two halves of this size lie between the mixer and the card: 46 ms.
    private const int ShortestHalf = 1024;
    private const int LongestHalf = 16384;

    // What Raylib leaves of a stream that it plays in the middle.
    private const float RaylibMiddle = 0.6875f;
    private static readonly long _patience = Stopwatch.Frequency / 4;

    private readonly SoundMixer _mixer;
    private readonly Action<string> _log;
    private readonly Thread _thread;
    private volatile bool _closing;
    private long _fed;

    public SoundOutput(SoundMixer mixer, Action<string> log)
    {
        (_mixer, _log) = (mixer, log);
        _thread = new Thread(Run) { Name = "Sound", IsBackground = true, Priority = ThreadPriority.Highest };
        _thread.Start();
    }

    /// <summary>Whether a sound card takes samples; one that is missing or was pulled out doesn't.</summary>
    public bool Plays => Volatile.Read(ref _fed) is var last and not 0 && Stopwatch.GetTimestamp() - last < _patience;

    public void Dispose()
    {
        _closing = true;
        // A sound server that doesn't answer shall not keep the game from closing.
        _thread.Join(TimeSpan.FromSeconds(1));
    }

    private void Run()
    {
        // We say ourselves what there is to say.
        HushAlsa();
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        Raylib.InitAudioDevice();
        if (Raylib.IsAudioDeviceReady())
        {
            var half = FindHalf();
            Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
            Feed(half);
            Raylib.CloseAudioDevice();
            return;
        }
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        _log("No sound card was found; the game plays silently.");
    }

    private void Feed(int half)
    {
        var stream = Raylib.LoadAudioStream(SoundClip.Rate, 32, 2);
        Raylib.SetAudioStreamVolume(stream, 1 / RaylibMiddle);
        Raylib.PlayAudioStream(stream);
        var samples = new float[half * 2];
        fixed (float* start = samples)
            while (!_closing)
            {
                if (!Raylib.IsAudioStreamProcessed(stream))
                {
                    Thread.Sleep(2);
                    continue;
                }
                _mixer.Mix(samples);
                Raylib.UpdateAudioStream(stream, start, half);
                Volatile.Write(ref _fed, Stopwatch.GetTimestamp());
            }
        Raylib.UnloadAudioStream(stream);
    }

    /// <summary>
    /// Raylib takes half a stream's buffer at a time and fills up with silence what is missing.
    /// For a card that asks for much at once it makes the halves longer than wanted, without a word; so try how much fits.
    /// </summary>
    private static int FindHalf()
    {
        Raylib.SetAudioStreamBufferSizeDefault(ShortestHalf);
        if (!Fits(ShortestHalf + 1)) return ShortestHalf;
        var (fits, tooMuch) = (ShortestHalf + 1, LongestHalf);
        while (tooMuch - fits > 1)
        {
            var middle = (fits + tooMuch) / 2;
            if (Fits(middle)) fits = middle;
            else tooMuch = middle;
        }
        return fits;
    }

    private static bool Fits(int frames)
    {
        var stream = Raylib.LoadAudioStream(SoundClip.Rate, 32, 2);
        fixed (float* silence = new float[frames * 2])
            for (var half = 0; half < 2; half++) Raylib.UpdateAudioStream(stream, silence, frames);
        var taken = !Raylib.IsAudioStreamProcessed(stream);
        Raylib.UnloadAudioStream(stream);
        return taken;
    }

    // Where there is no card, ALSA fills the console with thirty lines about it; one of ours is enough.
    private static void HushAlsa()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libasound.so.2", out var alsa)) return;
        if (NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var set))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void>, int>)set)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore(byte* file, int line, byte* function, int error, byte* format) { }
}

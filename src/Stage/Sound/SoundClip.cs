using System.Buffers.Binary;
using System.IO.MemoryMappedFiles;
using System.Runtime.InteropServices;

namespace Cowbell;

/// <summary>One recording, 16-bit stereo. It is read from its file while it plays, so that long music opens at once and takes no memory of its own.</summary>
public sealed unsafe class SoundClip
{
    /// <summary>Frames a second, in all recordings and in the mixer.</summary>
    public const int Rate = 44100;

    // Keeps the samples in place as long as anybody holds the clip; a playing voice does.
    private readonly object _keeper;
    private readonly short* _samples;

    private SoundClip(string name, object keeper, short* samples, int frames, bool loops)
    {
        (Name, _keeper, Frames, Loops) = (name, keeper, frames, loops);
        _samples = samples;
    }

    public string Name { get; }

    /// <summary>Pairs of left and right.</summary>
    public int Frames { get; }

    public double Seconds => (double)Frames / Rate;

    /// <summary>Made to begin anew without a gap.</summary>
    public bool Loops { get; }

    internal short* Samples => _samples;

    /// <summary>A recording made in memory, left and right in turn.</summary>
    [Kept("Tests hear sounds whose every sample they know.")]
    public static SoundClip Of(string name, ReadOnlySpan<short> samples, bool loops = false)
    {
        var kept = GC.AllocateUninitializedArray<short>(samples.Length, pinned: true);
        samples.CopyTo(kept);
        return new(name, kept, (short*)Marshal.UnsafeAddrOfPinnedArrayElement(kept, 0), samples.Length / 2, loops);
    }

    /// <summary>Opens a WAV file that the build made.</summary>
    public static SoundClip Open(string name, string file)
    {
        using var map = MemoryMappedFile.CreateFromFile(File.OpenHandle(file), null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, leaveOpen: false);
        var view = map.CreateViewAccessor(0, 0, MemoryMappedFileAccess.Read);
        var start = (byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle() + view.PointerOffset;
        var bytes = new ReadOnlySpan<byte>(start, (int)view.Capacity);

        var (loops, stereo) = (false, false);
        for (var at = 12; at + 8 <= bytes.Length;)
        {
            var chunk = bytes.Slice(at, 4);
            var size = BinaryPrimitives.ReadInt32LittleEndian(bytes[(at + 4)..]);
            at += 8;
            if (chunk.SequenceEqual("fmt "u8))
                stereo = MemoryMarshal.Cast<byte, short>(bytes.Slice(at, size)) is [1, 2, unchecked((short)Rate), 0, _, _, _, 16, ..];
            else if (chunk.SequenceEqual("smpl"u8)) loops = true;
            else if (chunk.SequenceEqual("data"u8) && stereo && at + size <= bytes.Length)
                return new(name, view, (short*)(start + at), size / 4, loops);
            at += size;
        }
        throw new InvalidDataException($"{file}: expected 16-bit stereo of {Rate} Hz");
    }

    /// <summary>Touches every page of the file.</summary>
    internal void ReadAhead()
    {
        const int page = 2048;
        for (var i = 0; i < Frames * 2; i += page) Volatile.Read(ref _samples[i]);
        GC.KeepAlive(_keeper);
    }
}

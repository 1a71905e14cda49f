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

    // Of a packed recording only what is played now lies there: the block that is to be read, and where each of them has its place.
    private readonly byte* _packed;
    private readonly int[]? _unpacked;
    private readonly int _length;

    private SoundClip(string name, object keeper, short* samples, int frames, bool loops)
    {
        (Name, _keeper, Frames, Loops) = (name, keeper, frames, loops);
        _samples = samples;
        _length = frames;
    }

    /// <summary>A packed one, which always begins anew.</summary>
    private SoundClip(string name, MemoryMappedViewAccessor file, byte* packed, int frames)
    {
        (Name, Frames, Loops) = (name, frames, true);
        _packed = packed;
        var blocks = (frames + PackedSound.BlockFrames - 1) / PackedSound.BlockFrames;
        // The last two and the first are heard one after the other: they need places of their own.
        var places = 4;
        while (blocks > places && ((blocks - 1) % places == 0 || (blocks - 2) % places == 0)) places++;
        _unpacked = new int[places];
        Array.Fill(_unpacked, -1);
        _length = places * PackedSound.BlockFrames;
        var samples = GC.AllocateUninitializedArray<short>(2 * _length, pinned: true);
        _samples = (short*)Marshal.UnsafeAddrOfPinnedArrayElement(samples, 0);
        _keeper = (file, samples);
    }

    public string Name { get; }

    /// <summary>Pairs of left and right.</summary>
    public int Frames { get; }

    public double Seconds => (double)Frames / Rate;

    /// <summary>Made to begin anew without a gap.</summary>
    public bool Loops { get; }

    /// <summary>One frame; of a packed recording only after <see cref="Prepare"/>.</summary>
    internal (short Left, short Right) this[int frame]
    {
        get
        {
            var place = _samples + 2 * (frame % _length);
            return (place[0], place[1]);
        }
    }

    /// <summary>Unpacks what is about to be read, up to some thousand frames; beyond the end it begins anew. Allocates nothing.</summary>
    internal void Prepare(int from, int frames)
    {
        if (_unpacked is null) return;
        while (frames > 0)
        {
            from = (from + Frames) % Frames;
            var block = from / PackedSound.BlockFrames;
            var end = Math.Min((block + 1) * PackedSound.BlockFrames, Frames);
            var place = block % _unpacked.Length;
            if (_unpacked[place] != block)
            {
                var count = end - block * PackedSound.BlockFrames;
                PackedSound.Read(new(_packed + PackedSound.FileHead + (long)block * PackedSound.BlockSize, PackedSound.SizeOf(count)), new(_samples + 2 * place * PackedSound.BlockFrames, 2 * count));
                _unpacked[place] = block;
            }
            frames -= end - from;
            from = end;
        }
    }

    /// <summary>A recording made in memory, left and right in turn.</summary>
    [Kept("Tests hear sounds whose every sample they know.")]
    public static SoundClip Of(string name, ReadOnlySpan<short> samples, bool loops = false)
    {
        var kept = GC.AllocateUninitializedArray<short>(samples.Length, pinned: true);
        samples.CopyTo(kept);
        return new(name, kept, (short*)Marshal.UnsafeAddrOfPinnedArrayElement(kept, 0), samples.Length / 2, loops);
    }

    /// <summary>Opens a file that the build made, WAV or QOA.</summary>
    public static SoundClip Open(string name, string file)
    {
        using var map = MemoryMappedFile.CreateFromFile(File.OpenHandle(file), null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, leaveOpen: false);
        var view = map.CreateViewAccessor(0, 0, MemoryMappedFileAccess.Read);
        var start = (byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle() + view.PointerOffset;
        var bytes = new ReadOnlySpan<byte>(start, (int)view.Capacity);

        if (bytes.StartsWith("qoaf"u8)) return new(name, view, start, BinaryPrimitives.ReadInt32BigEndian(bytes[4..]));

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
        const int page = 4096;
        var start = _packed is null ? (byte*)_samples : _packed;
        var size = _packed is null ? 4L * Frames : (long)Frames * PackedSound.BlockSize / PackedSound.BlockFrames;
        for (var i = 0L; i < size; i += page) Volatile.Read(ref start[i]);
        GC.KeepAlive(_keeper);
    }
}

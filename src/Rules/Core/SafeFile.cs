namespace Cowbell.Rules.Core;

/// <summary>Files on which two programs and a power cut may come down at any moment.</summary>
public static class SafeFile
{
    /// <summary>Puts a new file in the old one's place, whole or not at all, and for its owner only.</summary>
    public static void Replace(string file, ReadOnlySpan<byte> content)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var stream = new FileStream(file + ".tmp", options))
        {
            stream.Write(content);
            stream.Flush(flushToDisk: true);
        }
        File.Move(file + ".tmp", file, overwrite: true);
    }

    /// <summary>Keeps a file for this process alone until the result is disposed. A program that was just killed may hold it a little longer, so this waits.</summary>
    /// <exception cref="IOException">Somebody else keeps it: <see cref="DiskFault.IsHeldElsewhere"/>.</exception>
    public static FileStream Hold(string file, TimeSpan patience)
    {
        var start = TimeProvider.System.GetTimestamp();
        while (true)
            try
            {
                return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException error) when (error.IsHeldElsewhere() && TimeProvider.System.GetElapsedTime(start) < patience)
            {
                Thread.Sleep(20);
            }
    }
}

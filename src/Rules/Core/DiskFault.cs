namespace Cowbell.Rules.Core;

/// <summary>What the system says about a file, told apart: the words of an <see cref="IOException"/> differ from machine to machine.</summary>
public static class DiskFault
{
    /// <summary>Codes of Linux and macOS, and of Windows: no place on the disk, or none left for this user.</summary>
    private static readonly int[] _full = [28, 122, 69, unchecked((int)0x80070070), unchecked((int)0x80070027)];

    /// <summary>Another process has the file for itself.</summary>
    private static readonly int[] _held = [11, 35, unchecked((int)0x80070020), unchecked((int)0x80070021)];

    public static bool IsDiskFull(this IOException error) => _full.Contains(error.HResult);

    public static bool IsHeldElsewhere(this IOException error) => _held.Contains(error.HResult);
}

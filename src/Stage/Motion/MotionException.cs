namespace Cowbell;

/// <summary>A motion or character file says something that can't be: one line with file, line, what was expected and what stands there.</summary>
public sealed class MotionException(string file, int line, string expected, string found)
    : Exception($"{file}:{line}: expected {expected}, found {found}");

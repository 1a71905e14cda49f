namespace Cowbell;

/// <summary>Something in a motion or character file that can't be: where, what was expected and what stands there.</summary>
public sealed record MotionProblem(string File, int Line, string Expected, string Found)
{
    public override string ToString() => $"{File}:{Line}: expected {Expected}, found {Found}";
}

/// <summary>Thrown while reading a file that can't be used at all.</summary>
public sealed class MotionException(string file, int line, string expected, string found) : Exception
{
    public MotionProblem Problem { get; } = new(file, line, expected, found);

    public override string Message => Problem.ToString();
}

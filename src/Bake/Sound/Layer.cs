namespace Cowbell.Bake.Sound;

/// <summary>One wave with its chain and its envelope, as written in the files. Seconds, Hz, semitones and dB throughout.</summary>
sealed class Layer
{
    public required Wave Wave { get; init; }
    public double? Hz { get; init; }
    public double Semis { get; init; }
    public double At { get; init; }
    public double? Len { get; init; }
    public double Db { get; init; }
    public double Pan { get; init; }
    public double[] Env { get; init; } = [0.002, 0, 1, 0.05];
    public Curve? Bend { get; init; }
    public double[]? Vib { get; init; }
    public double Width { get; init; } = 0.5;
    public double[][] Modes { get; init; } = [];
    public Pluck String { get; init; } = new();
    public ChainStep[] Chain { get; init; } = [];
    public Repeat? Repeat { get; init; }
}

enum Wave { Sine, Triangle, Saw, Square, Noise, Modes, String }

/// <summary>How a string is struck and how it rings.</summary>
sealed class Pluck
{
    public double Ring { get; init; } = 2;
    public double Bright { get; init; } = 0.5;
    public double Soft { get; init; } = 2200;
    public double Pick { get; init; } = 0.15;
    public int Count { get; init; } = 2;
    public double Cents { get; init; } = 2;
    public double Grit { get; init; } = 0.12;
}

/// <summary>One step of a chain; exactly one of the first seven is given and says what it does.</summary>
sealed class ChainStep
{
    public Curve? Lp { get; init; }
    public Curve? Hp { get; init; }
    public Curve? Bp { get; init; }
    public Curve? Peak { get; init; }
    public double? Drive { get; init; }
    public Curve? Gain { get; init; }
    public double? Trem { get; init; }

    public double Q { get; init; } = 0.7;
    public double Db { get; init; }
    public bool Follow { get; init; }
    public double Depth { get; init; } = 0.5;
}

/// <summary>Plays a layer several times, each stroke a little different.</summary>
sealed class Repeat
{
    public int Times { get; init; } = 1;
    public double Every { get; init; }
    public double Slower { get; init; } = 1;
    public double Climb { get; init; }
    public double Fade { get; init; }
    public double Jitter { get; init; }
    public double Semis { get; init; }
    public double Db { get; init; }
}

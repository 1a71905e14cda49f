namespace Cowbell.Bake.Sound;

static class Units
{
    /// <summary>Samples a second, everywhere.</summary>
    public const int Rate = 44100;

    /// <summary>Pitch and filters are set anew after so many samples.</summary>
    public const int Block = 16;

    /// <summary>What falls by e^−Fall falls by 60 dB.</summary>
    public const double Fall = 6.9078;

    public static double Gain(double db) => Math.Pow(10, db / 20);

    public static double Semitones(double semis) => Math.Pow(2, semis / 12);

    public static int Samples(double seconds) => (int)Math.Floor(seconds * Rate + 0.5);

    /// <summary>The share by which a one-pole low pass at this frequency moves in one sample.</summary>
    public static double Pole(double hz) => 1 - Math.Exp(-2 * Math.PI * hz / Rate);
}

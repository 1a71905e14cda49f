using System.Globalization;

namespace Cowbell.Workshop.Gallery;

/// <summary>An animal at one moment of a motion.</summary>
public sealed record MotionPicture(string Animal, string Motion, float Time, string Caption)
{
    // Marks at which he only sets out, comes home or gets ready.
    private static readonly string[] _quiet = ["Depart", "Return", "End", "Ready", "Gather"];

    /// <summary>The pose by which a motion is known: where a blow lands, or else soon after its beginning.</summary>
    public static MotionPicture Strongest(string animal, string motion, string caption)
    {
        var played = Bestiary.Default[animal][motion];
        var mark = played.Markers.FirstOrDefault(marker => !_quiet.Contains(marker.Name));
        return new MotionPicture(animal, motion, mark.Name == null ? played.Duration * 0.35f : mark.Time, caption);
    }

    /// <summary>A motion from its beginning to its end, with its marks, for those are the strong poses.</summary>
    public static IEnumerable<MotionPicture> Course(string animal, string motion, int count)
    {
        var played = Bestiary.Default[animal][motion];
        var step = played.Duration / count;
        for (var i = 0; i < count; i++)
        {
            var mark = played.Markers.FirstOrDefault(marker => (int)(marker.Time / step) == i);
            var time = mark.Name == null ? (i + 0.5f) * step : mark.Time;
            yield return new MotionPicture(animal, motion, time, string.Create(CultureInfo.InvariantCulture, $"{mark.Name} {time:0.00} s"));
        }
    }
}

/*
 * Lets a LessonAlbum go through the lessons in a temporary folder and reports what it found. Run
 * turns the options into the album's settings, fills it, and cleans up even when that throws. The
 * faults go to the error output and decide the exit code; the pauses are only printed.
 */
using System.Globalization;

namespace Cowbell.Workshop.Commands;

/// <summary>Plays all lessons of a new player, and writes a picture of each thing that he is shown.</summary>
internal sealed class Lessons : Command
{
    public override string Name => "lessons";

    public override string About => "[--pictures lessons] [--size 1280x720] [--levels 15] [--language English]: has a new player go through all lessons, with a picture of everything that he sees before he taps, names those where words lie over what is pointed at, or in a battle over a life, a name or a card, and counts his taps from each fight to the next";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var (width, height) = options.Size("size") ?? (1920, 1080);
        var folder = Directory.CreateTempSubdirectory("cowbell-lessons-");
        var album = new LessonAlbum(folder.FullName, options.Get("pictures", "lessons"), width, height, int.Parse(options.Get("levels", "0"), CultureInfo.InvariantCulture),
            Enum.Parse<Language>(options.Get("language", nameof(Language.Persian))));
        try
        {
            album.Fill();
        }
        finally
        {
            // The album goes before the folder that it was given, so that it no longer works there
            // when the files are deleted. Its Faults and Pauses are still read after this.
            album.Dispose();
            folder.Delete(recursive: true);
        }
        foreach (var fault in album.Faults) Console.Error.WriteLine(fault);
        Console.WriteLine($"taps: {string.Join(' ', album.Pauses)}");
        Print("faults", album.Faults.Count);
        return album.Faults.Count == 0 ? 0 : 1;
    }
}

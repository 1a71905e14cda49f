namespace Cowbell.Workshop.Commands;

/// <summary>Plays all lessons of a new player, and writes a picture of each thing that he is shown.</summary>
internal sealed class Lessons : Command
{
    public override string Name => "lessons";

    public override string About => "[--pictures lessons] [--size 1280x720]: has a new player go through all lessons, with a picture of everything that he sees before he taps, and names those where words lie over what is pointed at";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var (width, height) = options.Size("size") ?? (1920, 1080);
        var folder = Directory.CreateTempSubdirectory("cowbell-lessons-");
        var album = new LessonAlbum(folder.FullName, options.Get("pictures", "lessons"), width, height);
        try
        {
            album.Fill();
        }
        finally
        {
            album.Dispose();
            folder.Delete(recursive: true);
        }
        foreach (var fault in album.Faults) Console.Error.WriteLine(fault);
        Print("faults", album.Faults.Count);
        return album.Faults.Count == 0 ? 0 : 1;
    }
}

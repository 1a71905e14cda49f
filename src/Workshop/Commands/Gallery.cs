/*
 * Draws scenes with sample data, either in a window or into picture files. Run reads the options
 * and picks one of three ways: a picture for each scene whose name begins with the given word, one
 * picture, or GalleryWindow. The first way calls the second for each scene, and each picture gets
 * its own Headless host and page, so errors of one scene aren't counted for the next. With --at,
 * SaveStrip takes several moments of the same run instead of one.
 */
using System.Globalization;
using Cowbell.Workshop.Gallery;
using SkiaSharp;

namespace Cowbell.Workshop.Commands;

/// <summary>Shows everything that the game draws, with sample data, in a window or as pictures.</summary>
internal sealed class Gallery : Command
{
    public override string Name => "gallery";

    public override string About => "[NAME] [--picture FILE | --pictures FOLDER] [--at 0,0.8,2] [--size 1280x720] [--language English]: shows what the game draws; with --at, the picture is a strip of these seconds";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        var name = options.Word(0) ?? "";
        // The language is static on GalleryStage, so it has to be set before a page is started
        // below.
        if (options.Get("language", "") is { Length: > 0 } spoken)
            GalleryStage.Language = Enum.TryParse<Language>(spoken, ignoreCase: true, out var language) ? language
                : throw new FormatException($"--language: expected {string.Join(" or ", Enum.GetNames<Language>())}, found '{spoken}'.");
        // The scene found is dropped; the lookup is made only for its effect, before a host or
        // window exists. With --pictures the name is a mere beginning of names, so it needn't be a
        // scene itself.
        if (name.Length > 0 && !options.Has("pictures")) GalleryScene.Find(name);
        if (options.Has("pictures")) return Save(GalleryScene.All.Where(entry => entry.Name.StartsWith(name, StringComparison.Ordinal)), options.Get("pictures", ""), options);
        if (options.Has("picture")) return Save(name, options.Get("picture", ""), options) ? 0 : 1;
        return GalleryWindow.Show(name, options);
    }

    private static int Save(IEnumerable<GalleryEntry> entries, string folder, Options options)
    {
        var (good, all) = (0, 0);
        foreach (var entry in entries)
        {
            all++;
            if (Save(entry.Name, Path.Combine(folder, entry.Name.Replace('/', '-') + ".png"), options)) good++;
            else Console.Error.WriteLine($"{entry.Name} has errors");
        }
        Print("scenes", all);
        Print("failed", all - good);
        // A beginning that fits no scene counts as failure, so a mistyped name can't pass for
        // success.
        return good == all && all > 0 ? 0 : 1;
    }

    private static bool Save(string name, string file, Options options)
    {
        var (width, height) = options.Size("size") ?? (1920, 1080);
        using var host = new Headless(width, height);
        var page = GalleryStage.Start(host.Stage);
        if (name.Length > 0) page.Open(name);
        if (options.Get("at", "") is { Length: > 0 } moments)
        {
            SaveStrip(host, moments, file);
            return page.Errors.Count == 0;
        }
        host.Advance(name.Length > 0 ? GalleryScene.Find(name).Scene.PictureAfter : 2);
        if (Path.GetDirectoryName(file) is { Length: > 0 } folder) Directory.CreateDirectory(folder);
        host.Save(file);
        return page.Errors.Count == 0;
    }

    private static void SaveStrip(Headless host, string moments, string file)
    {
        var screen = new SKRectI(0, 0, host.Stage.Screen.Width, host.Stage.Screen.Height);
        var times = moments.Split(',').Select(time => double.Parse(time, CultureInfo.InvariantCulture)).ToArray();
        // A single moment keeps the screen's full size. Several are shrunk to a width of 640 in
        // the screen's proportions: 1920 by 1080 becomes 640 by 360.
        using var strip = times.Length == 1 ? new Strip(screen.Size, 1) : new Strip(new SKSizeI(640, 640 * screen.Height / screen.Width), times.Length > 4 ? 3 : 2);
        foreach (var time in times)
        {
            // The moments count from the stage's start, so only the difference is advanced:
            // 0,0.8,2 takes steps of about 0.8 and 1.2 seconds. They have to be given in rising
            // order.
            host.Advance(time - host.Stage.FrameTime.Time);
            using var picture = host.Picture();
            strip.Add(picture, screen, time.ToString("0.00", CultureInfo.InvariantCulture));
        }
        strip.Save(file);
    }
}

/*
 * Runs the real Cowbell.Bake program on a small made-up content folder with one damaged and one
 * whole drawing. It checks the exit code, the message and the picture index, first with the damage
 * and then without it. All runs share one output folder, so the later ones find what the earlier
 * ones have left, and their order matters.
 */
using System.Diagnostics;

namespace Cowbell.Tests;

public sealed class BakeTests
{
    [Fact]
    public void A_damaged_drawing_is_named_with_its_place_and_the_others_are_baked()
    {
        var folder = Directory.CreateTempSubdirectory("cowbell-bake-");
        var (content, output) = (folder.CreateSubdirectory("content"), folder.CreateSubdirectory("output"));
        foreach (var name in (string[])["cards", "icons", "places", "screens", "story", "characters", "motions", "sound"]) content.CreateSubdirectory(name);
        File.WriteAllText(Path.Combine(content.FullName, "characters", "portraits.md"), "");
        // The fonts are there already; nobody needs to fetch them.
        foreach (var family in (string[])["Vazirmatn", "Lalezar"]) File.WriteAllText(Path.Combine(output.CreateSubdirectory("fonts").FullName, family + "-licence.txt"), "");
        var torn = Path.Combine(content.FullName, "screens", "torn.svg");
        // The rect is never closed, so the closing g on the second line doesn't match. That is why
        // the message is expected to start with the path and "(2,".
        File.WriteAllText(torn, """
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
              <g id="box"><rect width="10" height="10"></g>
            </svg>
            """);
        File.WriteAllText(Path.Combine(content.FullName, "screens", "whole.svg"), """
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
              <g id="line" transform="translate(50 50)"><path d="M0 0V20" stroke="#000" stroke-width="4"/></g>
            </svg>
            """);

        var (code, text) = Bake(content.FullName, output.FullName);
        // The exit code tells of the failure, yet the index below must hold the whole drawing, and
        // only that one.
        Assert.Equal(1, code);
        Assert.StartsWith($"{torn}(2,", text);
        var entry = PictureEntry.Parse(Assert.Single(File.ReadLines(Path.Combine(output.FullName, "pictures", "index.txt"))));
        // The path runs from (50, 50) to (50, 70) once it is moved. A stroke of 4 reaches 2 to
        // either side, so the frame starts at 48 and is 4 wide, and its flat ends add nothing to
        // the height of 20.
        Assert.Equal(("whole/line", 48, 50, 4, 20), (entry.Address, entry.Frame.Left, entry.Frame.Top, entry.Frame.Width, entry.Frame.Height));

        // The damage is told again on a second run, although the rest is baked already.
        Assert.StartsWith($"{torn}(2,", Bake(content.FullName, output.FullName).Text);
        File.Delete(torn);
        Assert.Equal(0, Bake(content.FullName, output.FullName).Code);
        // With nothing changed since the last run the program succeeds and has nothing to say.
        Assert.Equal((0, ""), Bake(content.FullName, output.FullName));
        folder.Delete(recursive: true);
    }

    private static (int Code, string Text) Bake(string content, string output)
    {
        var program = Path.Combine(AppContext.BaseDirectory, "Cowbell.Bake.dll");
        using var process = Process.Start(new ProcessStartInfo("dotnet", [program, content, output]) { RedirectStandardOutput = true })!;
        // Reads to the end before waiting. The other way round, a full pipe would stop the program
        // while this side waits for its exit.
        var text = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return (process.ExitCode, text);
    }
}

/*
 * Opens the game's window on a virtual screen and checks what the game hears and what is painted.
 * The constructor starts Xvfb, learns its display number and points this process at it. From then
 * on Hand acts as the player by running xdotool, Play lets the window run frames, and Pixel reads
 * colours back from the screen's file in _folder. The tests alternate these: hand something in,
 * play, then look. Dispose ends the screen first and deletes its folder last.
 */
using System.Buffers.Binary;
using System.ComponentModel;
using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Cowbell.Tests;

/// <summary>The real window on a screen of its own, with a real mouse and keyboard; needs the programs Xvfb and xdotool.</summary>
public sealed partial class WindowTests : IDisposable
{
    /// <summary>
    /// The size of the virtual screen as well as of a new window. Pixel counts in rows of Width
    /// even after the window has shrunk, because the screen keeps its size.
    /// </summary>
    private const int Width = 1280, Height = 720;
    private const uint Saffron = 0xF7B538;

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("screen");
    private readonly Process? _screen;
    private readonly string _display = "";

    /// <summary>
    /// Environment.SetEnvironmentVariable would change only the runtime's own copy, which native
    /// code does not read.
    /// </summary>
    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int setenv(string name, string value, int overwrite);

    [LibraryImport("libc")]
    private static partial int kill(int process, int signal);

    public WindowTests()
    {
        try
        {
            _screen = Process.Start(new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", $"{Width}x{Height}x24", "-fbdir", _folder.FullName, "-nolisten", "tcp", "-noreset"]) { RedirectStandardOutput = true, RedirectStandardError = true });
            // Blocks until Xvfb has written the number it chose, which it does once it takes
            // connections, so no further waiting is needed.
            _display = ":" + _screen!.StandardOutput.ReadLine();
            // The window library reads the system's own variables.
            _ = setenv("DISPLAY", _display, 1);
            // Runs xdotool once for nothing, so that its absence throws here and skips the test
            // instead of failing it halfway.
            Hand("version");
        }
        catch (Win32Exception)
        {
            // An object whose constructor throws is not disposed by anyone else. If only xdotool
            // is missing, the screen already runs and has to be ended here.
            Dispose();
            Assert.Skip("There is no Xvfb or no xdotool here.");
        }
    }

    [Fact]
    public void What_the_player_did_during_one_frame_is_heard_in_its_order_and_in_its_place()
    {
        using var stage = new Stage();
        using var window = new Window(stage, "trial", (Width, Height));
        Play(window, 10);
        var told = new List<string>();
        // The listener comes after the first ten frames, so what happens while the window opens is
        // not recorded. Kinds not named here become empty text and are dropped in the comparison.
        stage.Input.Happened += it => told.Add(it.Kind switch
        {
            InputKind.Press or InputKind.Release => $"{it.Kind} {it.Place.X} {it.Place.Y}",
            InputKind.Wheel => $"{it.Kind} {it.Amount}",
            InputKind.Key => $"{it.Key}",
            InputKind.Text => it.Text!,
            _ => "",
        });
        // One xdotool process does all of it and no frame runs meanwhile, so the next frame finds
        // the whole list waiting. Buttons 4 and 5 are X's wheel up and down, hence the amounts 1,
        // 1 and -1.
        Hand("mousemove 50 60 mousedown 1 mouseup 1 mousedown 1 mouseup 1 mousemove 700 80 mousedown 1 mousemove 900 90 mouseup 1 click 4 click 4 click 5 key a BackSpace b");
        Play(window, 1);
        Assert.Equal(
            ["Press 50 60", "Release 50 60", "Press 50 60", "Release 50 60", "Press 700 80", "Release 900 90", "Wheel 1", "Wheel 1", "Wheel -1", "A", "a", "Backspace", "b"],
            told.Where(static it => it.Length > 0));
    }

    [Fact]
    public void A_window_that_has_changed_its_size_shows_its_whole_picture()
    {
        using var fixture = new ViewFixture(("Trial", """<Box size="*"><Button left="0" top="0" size="200"/><Button right="0" bottom="0" size="200"/></Box>"""));
        using (fixture.Enter()) fixture.Show();
        using var window = new Window(fixture.Stage, "trial", (Width, Height));
        // Only a page at rest is shown in parts.
        Play(window, 60);
        // Shrinks and grows by turns, always in the proportion of 1280 to 720, so the buttons stay
        // in their corners.
        foreach (var (width, height) in new[] { (640, 360), (1120, 630), (320, 180), (960, 540) })
        {
            Hand($"search --name trial windowsize {width} {height}");
            Play(window, 60);
            // At 640 by 360 this is (16, 18). The top left and bottom right lie on buttons and
            // must be saffron; the bottom left lies on none and must be black.
            var (x, y) = (width / 40, height / 20);
            Assert.Equal((width, Saffron, 0u, Saffron), (fixture.Stage.Screen.Width, Pixel(x, y), Pixel(x, height - y), Pixel(width - x, height - y)));
        }
    }

    [Fact]
    public void Whoever_fades_moves_as_before_and_nothing_shines_through_him()
    {
        using var stage = new Stage();
        using var window = new Window(stage, "trial", (Width, Height));
        Figure[] cows;
        // The two stand 640 apart, so each place on the first has its counterpart 640 pixels to
        // the right.
        using (stage.Enter())
            cows = [.. new[] { 1, 0.5f }.Select((opacity, i) => new SceneObject("cow", stage.Root) { Position = new Vector2(320 + 640 * i, 700), Opacity = opacity }.Add(new Figure { Character = "Cow", Shadow = false }))];
        foreach (var time in new[] { 0.1f, 0.5f })
        {
            foreach (var cow in cows)
            {
                // With no speed the pose stays as sought, however many frames the painting takes.
                cow.Actor.Speed = 0;
                cow.Actor.Seek("Throw", time);
            }
            // Its pixels are painted beside the game.
            for (var tries = 0; tries < 500 && Places.Count(place => Red(Pixel(place.X, place.Y)) > 100) < 200; tries++) Play(window, 5);
            // The wait above gives up after 500 rounds; the count of red places below then fails
            // the test instead of letting it hang.
            Play(window, 20);
            var whole = Places.Select(place => Red(Pixel(place.X, place.Y))).ToArray();
            var faded = Places.Select(place => Red(Pixel(place.X + 640, place.Y))).ToArray();
            Assert.InRange(whole.Count(static red => red > 100), 200, whole.Length);
            // On black, half the opacity leaves half the red: 200 must become 97 to 103. Were the
            // limbs faded one by one, those behind would show through and add to it.
            Assert.All(whole.Zip(faded), static pair => Assert.InRange(pair.Second - pair.First / 2, -3, 3));
        }
    }

    public void Dispose()
    {
        if (_screen is not null)
        {
            // Killed outright, it would leave its number taken.
            _ = kill(_screen.Id, 15);
            // The screen keeps its file in the folder, so it has to be gone before the folder is
            // deleted.
            _screen.WaitForExit();
            _screen.Dispose();
        }
        _folder.Delete(recursive: true);
    }

    /// <summary>
    /// A grid of ten pixels over the left half; x ends at 630, so x + 640 is still on the screen.
    /// </summary>
    private static IEnumerable<(int X, int Y)> Places => from x in Enumerable.Range(0, 64) from y in Enumerable.Range(0, 72) select (x * 10, y * 10);

    private static int Red(uint pixel) => (int)(pixel >> 16);

    private static void Play(Window window, int frames)
    {
        for (var i = 0; i < frames; i++) window.Frame(1 / 60.0);
    }

    /// <summary>
    /// Waits for xdotool to end, so its doings are sent before the caller plays on. The text is
    /// split at spaces, so no argument may contain one.
    /// </summary>
    private void Hand(string doings)
    {
        using var hand = Process.Start(new ProcessStartInfo("xdotool", doings.Split(' ')) { Environment = { ["DISPLAY"] = _display }, RedirectStandardOutput = true })!;
        hand.WaitForExit();
        Assert.Equal(0, hand.ExitCode);
    }

    // The screen keeps its pixels at the end of a file.
    private uint Pixel(int x, int y)
    {
        using var file = File.Open(Path.Combine(_folder.FullName, "Xvfb_screen0"), FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        // Counted back from the end, so the length of what precedes the pixels does not matter. At
        // four bytes each, (0, 0) lies 3686400 bytes before the end and (1279, 719) lies 4.
        file.Seek(4 * (y * Width + x - Width * Height), SeekOrigin.End);
        var pixel = new byte[4];
        file.ReadExactly(pixel);
        return BinaryPrimitives.ReadUInt32LittleEndian(pixel) & 0xFFFFFF;
    }
}

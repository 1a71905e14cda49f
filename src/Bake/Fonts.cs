/*
 * Downloads each font family as an npm package into a temporary folder, copies the wanted weights
 * into the output's fonts folder and leaves a licence file beside them. Bake takes one family at a
 * time: Fetch runs npm, Unpack picks files out of the archive, and the licence file marks the
 * family as done for later runs. The families share terms.txt, so their order in the list matters.
 * A failed download is reported on the console and does not stop the bake.
 */
using System.ComponentModel;
using System.Diagnostics;
using System.Formats.Tar;
using System.IO.Compression;

namespace Cowbell.Bake;

/// <summary>Fetches the game's two open fonts with their licences, once.</summary>
static class Fonts
{
    // Both have the same licence, but only the first package brings its text.
    private static readonly (string Family, string Package, string[] Weights, string Copyright)[] _fonts =
    [
        ("Vazirmatn", "@expo-google-fonts/vazirmatn@0.4.1", ["400", "600", "700", "900"], "Copyright 2015 The Vazirmatn Project Authors"),
        ("Lalezar", "@expo-google-fonts/lalezar@0.2.3", ["400"], "Copyright 2015 by Borna Izadpanah (www.borna.design)"),
    ];

    public static void Bake(string output)
    {
        var folder = Path.Combine(output, "fonts");
        var terms = Path.Combine(folder, "terms.txt");
        foreach (var (family, package, weights, copyright) in _fonts)
        {
            // The licence is written last: where it stands, the fonts are whole.
            var licence = Path.Combine(folder, family + "-licence.txt");
            // Deleting this file is enough to have the family fetched again.
            if (File.Exists(licence)) continue;
            var download = Directory.CreateTempSubdirectory("cowbell-fonts-");
            try
            {
                Fetch(package, download.FullName);
                Directory.CreateDirectory(folder);
                // Single throws InvalidOperationException unless npm left exactly one archive,
                // which the catch below reports like a failed download.
                Unpack(download.GetFiles("*.tgz").Single().FullName, name =>
                    name == "LICENSE_FONT" ? terms
                    : weights.Any(x => name.StartsWith($"{family}_{x}", StringComparison.Ordinal)) && name.EndsWith(".ttf", StringComparison.Ordinal) ? Path.Combine(folder, name)
                    : null);
                File.WriteAllLines(licence, [copyright, .. File.ReadLines(terms).Skip(1)]);
            }
            catch (Exception e) when (e is IOException or Win32Exception or InvalidOperationException)
            {
                Console.WriteLine($"fonts: {family} could not be fetched, the game will use an installed Persian font ({e.Message})");
            }
            finally
            {
                download.Delete(recursive: true);
            }
        }
    }

    private static void Fetch(string package, string folder)
    {
        var npm = OperatingSystem.IsWindows() ? "npm.cmd" : "npm";
        using var process = Process.Start(new ProcessStartInfo(npm, ["pack", package, "--silent", "--fetch-retries=0", "--fetch-timeout=20000"])
        {
            WorkingDirectory = folder,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        // Both pipes must be drained together: npm would stall on a full error pipe while this
        // waits for the end of its output.
        var error = process.StandardError.ReadToEndAsync();
        process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        if (process.ExitCode != 0) throw new IOException($"npm pack ended with {process.ExitCode} {error.Result.Trim().Split('\n')[0]}".Trim());
    }

    /// <summary>
    /// The target gets the bare file name, without the archive's folders, and answers with the path
    /// to write or null to skip the entry.
    /// </summary>
    private static void Unpack(string archive, Func<string, string?> target)
    {
        using var entries = new TarReader(new GZipStream(File.OpenRead(archive), CompressionMode.Decompress));
        while (entries.GetNextEntry() is { } entry)
            if (entry.EntryType is TarEntryType.RegularFile or TarEntryType.V7RegularFile && target(Path.GetFileName(entry.Name)) is { } file) entry.ExtractToFile(file, overwrite: true);
    }
}

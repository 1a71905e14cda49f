namespace Cowbell.Bake;

/// <summary>
/// The list of everything that the game can load, with sizes and labels. A label names content that is fetched together;
/// `labels.txt` in the content gives them: `FutureCharacters: written/views/previews/*`.
/// </summary>
static class Catalog
{
    public static void Write(string content, string output, IEnumerable<string> files)
    {
        var labels = Labels(Path.Combine(content, "labels.txt"));
        File.WriteAllLines(Path.Combine(output, "catalog.txt"), files.Select(static file => file.Replace('\\', '/')).Order(StringComparer.Ordinal).Select(file =>
            $"{file}\t{new FileInfo(Path.Combine(output, file)).Length}\t{string.Join(' ', labels.Where(label => label.Files.Any(pattern => Fits(file, pattern))).Select(label => label.Name))}"));
    }

    private static List<(string Name, string[] Files)> Labels(string file) =>
        !File.Exists(file) ? [] : [.. File.ReadLines(file).Select(line => line.Split(':')).Where(parts => parts.Length == 2)
            .Select(parts => (parts[0].Trim(), parts[1].Split(' ', StringSplitOptions.RemoveEmptyEntries)))];

    private static bool Fits(string file, string pattern) =>
        pattern.EndsWith('*') ? file.StartsWith(pattern[..^1], StringComparison.Ordinal) : file == pattern;
}

/*
 * Copies the definitions and texts of the game's content folder into a temporary folder, which a
 * test spoils through Edit and Dispose deletes, so the shared files stay untouched.
 */
namespace Cowbell.Rules.Tests.Content;

/// <summary>The definitions and texts in a folder of their own, to be broken there.</summary>
internal sealed class ContentCopy : IDisposable
{
    public ContentCopy()
    {
        foreach (var file in Directory.EnumerateFiles(Path.Combine(Game.ContentFolder, "definitions"), "*.json", SearchOption.AllDirectories)
            .Concat(Directory.EnumerateFiles(Path.Combine(Game.ContentFolder, "texts"), "*.csv")))
        {
            // The path below the content folder is kept, because faults name a file by it.
            var copy = Path.Combine(Folder, Path.GetRelativePath(Game.ContentFolder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }

    /// <summary>
    /// This initializer runs before the constructor's body, so the folder exists when the copying
    /// starts.
    /// </summary>
    public string Folder { get; } = Directory.CreateTempSubdirectory("content").FullName;

    public void Edit(string file, Func<string, string> edit) => File.WriteAllText(Path.Combine(Folder, file), edit(File.ReadAllText(Path.Combine(Folder, file))));

    public void Dispose() => Directory.Delete(Folder, recursive: true);
}

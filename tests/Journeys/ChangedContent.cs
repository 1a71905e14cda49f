/*
 * Builds a content folder in which the definitions named by the caller are rewritten copies and
 * the rest are links to the written content, so a test can change a rule without touching what
 * others read.
 */
using Cowbell.Rules.Content;
using Newtonsoft.Json.Linq;

namespace Cowbell.Journeys.Tests;

/// <summary>The written content for a server of its own, but for some definitions.</summary>
internal static class ChangedContent
{
    public static string Write(DirectoryInfo folder, params (string File, Action<JObject> Change)[] changes)
    {
        var (written, own) = (new DirectoryInfo(ContentFolder.Written), folder.CreateSubdirectory("content"));
        var (definitions, changed) = (new DirectoryInfo(Path.Combine(written.FullName, "definitions")), own.CreateSubdirectory("definitions"));
        // The definitions folder is left out here and made for real, as a link to it would put the
        // changed files into the written content.
        Link(written, own, [definitions.Name]);
        Link(definitions, changed, [.. changes.Select(static change => change.File)]);
        foreach (var (file, change) in changes)
        {
            // Reads from the written folder, since the changed one has no such file yet.
            var members = JObject.Parse(File.ReadAllText(Path.Combine(definitions.FullName, file)));
            change(members);
            File.WriteAllText(Path.Combine(changed.FullName, file), $"{members}");
        }
        return own.FullName;

        static void Link(DirectoryInfo from, DirectoryInfo to, string[] except)
        {
            foreach (var entry in from.EnumerateFileSystemInfos().Where(entry => !except.Contains(entry.Name))) File.CreateSymbolicLink(Path.Combine(to.FullName, entry.Name), entry.FullName);
        }
    }
}

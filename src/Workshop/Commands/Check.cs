/*
 * Gathers the checks of definitions, texts, pages, art, cards and code in one list and runs them
 * over a content folder. Find reads the content and returns the faults, while Run chooses the
 * folder, prints each fault with a summary and returns 1 if there is any.
 */
using System.Diagnostics;
using Cowbell.Rules.Content;
using Cowbell.Server;
using Cowbell.Workshop.Checks;

namespace Cowbell.Workshop.Commands;

/// <summary>Reads the whole content and names everything that is broken in it, and in a working copy whatever code nobody uses.</summary>
public sealed class Check : Command
{
    private static readonly ContentCheck[] _checks =
    [
        .. DefinitionChecks.All, .. TextChecks.With(typeof(GameContent).Assembly, typeof(PageTemplates).Assembly, typeof(GameServer).Assembly), .. PageTemplates.Checks, .. ContentCollections.Checks,
        .. AnimalChecks.All, .. ArtChecks.All, .. PlaceChecks.All, .. CardChecks.All,
        .. CodeChecks.Of(typeof(Check).Assembly, Path.Combine(ContentFolder.Written, "..")),
    ];

    public override string Name => "check";

    public override string About => "[FOLDER]  names everything broken in the content, also in that of a published game: file, id, field, what was expected, what stands there";

    public static List<ContentFault> Find(string folder) => GameContent.Read(folder).Check(_checks);

    public override int Run(string[] args)
    {
        var start = Stopwatch.GetTimestamp();
        var folder = args.Length > 0 ? args[0] : ContentFolder.Written;
        // A published game keeps its content deeper down. If the given folder has content/written
        // inside, that is read, otherwise the folder itself, so both can be named the same way.
        var published = Path.Combine(folder, "content", "written");
        var faults = Find(Directory.Exists(published) ? published : folder);
        foreach (var fault in faults) Console.WriteLine(fault);
        Print("checks", _checks.Length);
        Print("faults", faults.Count);
        Print("time", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms");
        return faults.Count == 0 ? 0 : 1;
    }
}

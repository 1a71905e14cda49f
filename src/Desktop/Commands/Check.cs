/*
 * Reads a content folder, runs the checks of all areas over it in one go, and prints each fault
 * before the totals; the exit code is 0 only without faults, so a script can rely on it.
 */
using System.Diagnostics;
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.Core;
using Cowbell.Rules.Content;

namespace Cowbell.Desktop.Commands;

/// <summary>Reads the whole content and names everything that is broken in it.</summary>
internal sealed class Check : Command
{
    public override string Name => "check";

    public override string About => "[FOLDER]  names everything broken in the content: file, id, field, what was expected, what stands there";

    public override int Run(string[] args)
    {
        var start = Stopwatch.GetTimestamp();
        var content = GameContent.Read(args.Length > 0 ? args[0] : ContentFolder.Written);
        // Only what stands in one of these lists is run: a new group of checks has to be added
        // here to count.
        ContentCheck[] checks = [.. DefinitionChecks.All, .. TextChecks.All, .. PageTemplates.Checks, .. ContentCollections.Checks, .. AnimalChecks.All, .. ArtChecks.All, .. PlaceChecks.All, .. CardChecks.All];
        var faults = content.Check(checks);

        foreach (var fault in faults) Console.WriteLine(fault);
        Print("checks", checks.Length);
        Print("faults", faults.Count);
        Print("time", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms");
        return faults.Count == 0 ? 0 : 1;
    }
}

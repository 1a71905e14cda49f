/*
 * Starts the trial battles that the command line asks for. Show reads campaign, level and seed,
 * then hands the local Make, as a maker of battles, to the check, to the pictures or to a window.
 * The first two use the seeds from Seeds, while the window counts on by itself.
 */
using System.Globalization;
using Cowbell.Workshop.Battles;
using Cowbell.Rules.Content;

namespace Cowbell.Workshop.Battles;

/// <summary>A single battle in a window, or as pictures.</summary>
internal static class BattleWindow
{
    /// <summary>One battle for each seed that was asked for.</summary>
    public static IEnumerable<int> Seeds(Options options) => Enumerable.Range(options.Get("seed", 1), options.Get("runs", 1));

    public static int Show(Options options)
    {
        var content = Command.OpenContent();
        var (campaign, level, seed) = (options.Word(0) ?? "Campaign1", int.Parse(options.Word(1) ?? "1", CultureInfo.InvariantCulture), options.Get("seed", 1));
        // This battle is thrown away; it only shows that the level exists, on which the later
        // calls with ! rely.
        if (Make(seed) is null)
        {
            Console.Error.WriteLine($"There is no level {level} in '{campaign}'.");
            return 2;
        }

        if (options.Has("watch")) return BattleProof.Run(content, number => Make(number)!, options);
        if (options.Has("pictures")) return BattleFilm.Write(content, number => Make(number)!, options);

        var stage = new Stage();
        using var window = new Window(stage, "زنگوله", options.Size("size"));
        // Settings of a trial are nobody's: they end with it.
        var folder = Directory.CreateTempSubdirectory("cowbell");
        try
        {
            // The seed goes up whenever a battle is asked for: from 5, the first battle has 5 and
            // the next try 6.
            using (stage.Enter()) BattleTrial.Start(content, folder.FullName, () => Make(seed++)!);
            window.Run();
        }
        finally
        {
            folder.Delete(recursive: true);
        }
        return 0;

        GameplayData? Make(int number)
        {
            // A crowd is no level of a campaign: it takes a team size, and the level is ignored.
            var battle = campaign == "crowd" ? UnseenBattle.Crowd(content, number, options.Get("team", 7)) : BattleTrial.Level(content, campaign, level, number);
            if (battle is not null) battle.LocationId = options.Get("place", battle.LocationId ?? "");
            return battle;
        }
    }
}

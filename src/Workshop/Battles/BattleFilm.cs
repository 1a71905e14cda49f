using System.Globalization;
using Cowbell.Rules.Content;
using SkiaSharp;

namespace Cowbell.Workshop.Battles;

/// <summary>Battles that play themselves, as sheets with a picture of every few seconds: whatever floats, slides, sinks or hides is seen there.</summary>
internal static class BattleFilm
{
    private const int PicturesOnSheet = 12;

    /// <summary>So long after it one sees what has happened to somebody.</summary>
    private const double Seen = 0.25;

    private static readonly SKRect _board = new(160, 90, 1760, 990);

    public static int Write(GameContent content, Func<int, GameplayData> battle, Options options)
    {
        var folder = options.Get("pictures", "");
        if (folder.Length == 0) folder = "films";
        Directory.CreateDirectory(folder);
        foreach (var seed in BattleWindow.Seeds(options)) Shoot(content, battle(seed), options, Path.Combine(folder, $"battle-{seed}"));
        return 0;
    }

    private static void Shoot(GameContent content, GameplayData battle, Options options, string file)
    {
        // With the displays round the field each picture is a file of its own, as large as players see it.
        var isWhole = options.Has("whole");
        var (width, height) = options.Size("size") ?? (1280, 720);
        using var unseen = new UnseenBattle(content, () => battle, options.Get("speed", 1), size: isWhole ? (width, height) : null);
        using var sheet = isWhole ? new Strip(new SKSizeI(width, height), columns: 1) : new Strip(new SKSizeI(640, 360), columns: 3);
        var (sheets, told, isOfDeeds) = (0, 0L, options.Has("deeds"));
        foreach (var now in unseen.Play(isOfDeeds ? 0.05 : options.Get("every", 2000) / 1000.0))
        {
            if (isOfDeeds)
            {
                var sight = unseen.View.LastSight;
                if (sight <= told || unseen.Host.Ask(static () => Clock.Game.Now) < sight + Clock.Ticks(Seen)) continue;
                told = sight;
            }
            using var picture = unseen.Host.Picture();
            sheet.Add(picture, isWhole ? new SKRect(0, 0, width, height) : _board, now.ToString("0", CultureInfo.InvariantCulture));
            if (sheet.Count == (isWhole ? 1 : PicturesOnSheet)) sheet.Save($"{file}-{++sheets}.png");
        }
        if (sheet.Count > 0) sheet.Save($"{file}-{++sheets}.png");
    }
}

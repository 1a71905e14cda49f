using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Trial;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using SkiaSharp;

namespace Cowbell.Desktop.Commands;

/// <summary>Battles that play themselves, as sheets with a picture of every few seconds: whatever floats, slides, sinks or hides is seen there.</summary>
internal static class BattleFilm
{
    private const int PicturesOnSheet = 12;

    private static readonly SKRect _screen = new(0, 0, 1920, 1080);

    /// <summary>Seconds of the game after which a battle must be over.</summary>
    private const double Longest = 900;

    private static readonly SKRect _board = new(160, 90, 1760, 990);

    public static int Write(GameContent content, Func<int, GameplayData> battle, Options options)
    {
        var folder = options.Get("pictures", "");
        if (folder.Length == 0) folder = "films";
        Directory.CreateDirectory(folder);
        for (var (seed, last) = (options.Get("seed", 1), options.Get("seed", 1) + options.Get("runs", 1)); seed < last; seed++)
            Shoot(content, battle(seed), options, Path.Combine(folder, $"battle-{seed}"));
        return 0;
    }

    private static void Shoot(GameContent content, GameplayData battle, Options options, string file)
    {
        var settings = Directory.CreateTempSubdirectory("cowbell");
        using var host = new Headless();
        // With the displays round the field each picture is a file of its own, as large as players see it.
        var isWhole = options.Has("whole");
        using var sheet = isWhole ? new Strip(new SKSizeI(1280, 720), columns: 1) : new Strip(new SKSizeI(640, 360), columns: 3);
        var (every, sheets) = (options.Get("every", 2000) / 1000.0, 0);
        try
        {
            using (host.Stage.Enter()) BattleTrial.Start(content, settings.FullName, () => battle);
            GameplayView? view = null;
            while (view is null)
            {
                host.Advance(0.1);
                using var _ = host.Stage.Enter();
                view = GameplayView.TryGetInstance is { TutorialController.IsReady: true } ready ? ready : null;
            }
            using (host.Stage.Enter())
            {
                view.SetGameplaySpeed(options.Get("speed", 1));
                view.SetAutoPlay(true);
            }
            for (var now = 0.0; now < Longest && !view.GameplayFinished; now += every)
            {
                host.Advance(every);
                using var picture = host.Picture();
                sheet.Add(picture, isWhole ? _screen : _board, now.ToString("0", CultureInfo.InvariantCulture));
                if (sheet.Count == (isWhole ? 1 : PicturesOnSheet)) sheet.Save($"{file}-{++sheets}.png");
            }
            if (sheet.Count > 0) sheet.Save($"{file}-{++sheets}.png");
        }
        finally { settings.Delete(recursive: true); }
    }
}

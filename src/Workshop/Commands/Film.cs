/*
 * Plays single cards of one animal on a stage without a window and saves the course of each as a
 * picture. Run goes through cards 1 to 3, or just the one asked for, and hands Shoot a file name
 * for each. Shoot builds a fresh host and CardTrial, lets half a second pass, starts the play and
 * then moves the host's time on between pictures. With --still it saves the screen once; otherwise
 * it collects the pictures in a Strip.
 */
using System.Globalization;
using Cowbell.Workshop.Battles;
using Cowbell.Workshop.Gallery;
using SkiaSharp;

namespace Cowbell.Workshop.Commands;

/// <summary>Writes film strips of cards: one picture for each, in which its whole course can be seen.</summary>
internal sealed class Film : Command
{
    // What of the screen is kept, and how large a picture of the strip is.
    private static readonly SKRect _field = new(240, 90, 1680, 870), _middle = new(480, 200, 1440, 720);
    /// <summary>
    /// Both cut-outs have this shape, so neither is distorted: 1440 by 780 and 960 by 520 each
    /// shrink to 640 by 346.7, rounded to 347. Whoever changes one of the three must change the
    /// others with it.
    /// </summary>
    private static readonly SKSizeI _size = new(640, 347);

    public override string Name => "film";

    public override string About => "ANIMAL [CARD] [--folder films] [--right] [--foes 3] [--from 100] [--step 120] [--speed 1] [--damage 18] [--pictures 12] [--late] [--dodged] [--close] [--still]: strips of pictures of its cards, times in ms; or one picture of the whole screen";

    public override int Run(string[] args)
    {
        var options = new Options(args);
        if (options.Word(0) is not { } animal) return 2;
        var folder = options.Get("folder", "films");
        Directory.CreateDirectory(folder);
        for (var card = 1; card <= 3; card++)
            if (options.Word(1) is not { } wanted || wanted == card.ToString(CultureInfo.InvariantCulture))
                Shoot(animal, card, options, Path.Combine(folder, $"{animal}-{card}{(options.Has("right") ? "-right" : "")}.png"));
        return 0;
    }

    private static void Shoot(string animal, int card, Options options, string file)
    {
        using var host = new Headless();
        CardTrial trial;
        using (host.Stage.Enter())
        {
            host.Stage.Views = PageTemplates.Open(GalleryStage.Content);
            trial = new CardTrial(GalleryStage.Content, host.Stage.Root, animal, options.Has("right"), options.Get("foes", 3)) { IsDodged = options.Has("dodged") };
            trial.WoundFriend();
        }
        host.Advance(0.5);
        // Set only after the first half second, which so runs at the stage's own speed whatever
        // --speed says.
        host.Stage.Speed = options.Get("speed", 1);
        var damage = options.Get("damage", 18);
        using (host.Stage.Enter()) trial.View.PlayChange(options.Has("late") ? trial.MakeLate(card - 1, damage) : trial.MakePlay(card - 1, damage)).Go();
        if (trial.Hidden.Count > 0) Console.WriteLine($"{animal}-{card}: not shown: {string.Join(", ", trial.Hidden)}");

        var (now, step) = (0.0, options.Get("step", 120) / 1000.0);
        host.Advance(now = options.Get("from", 100) / 1000.0);
        if (options.Has("still"))
        {
            host.Save(file);
            return;
        }
        var pictures = options.Get("pictures", 12);
        using var strip = new Strip(_size, pictures > 6 ? 3 : 2);
        // The host already stands at the first moment, so each round takes its picture first and
        // advances afterwards. With the defaults the labels run 0.10, 0.22, 0.34 and so on up to
        // 1.42 for the twelfth.
        for (; strip.Count < pictures; now += step, host.Advance(step))
        {
            using var picture = host.Picture();
            strip.Add(picture, options.Has("close") ? _middle : _field, now.ToString("0.00", CultureInfo.InvariantCulture));
        }
        strip.Save(file);
    }
}

using Cowbell.Game.BattleView;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using SkiaSharp;

namespace Cowbell.Workshop;

/// <summary>A new player who goes through all lessons, with a real server, and leaves a picture of whatever he sees before he taps.</summary>
/// <param name="folder">Where his game keeps what is his.</param>
/// <param name="levels">So many levels of the tale he wins at least.</param>
public sealed class LessonAlbum(string folder, string pictures, int width, int height, int levels = 0, Language language = Language.Persian) : IDisposable
{
    private const double Looking = 0.9;

    /// <summary>Pixels by which the rim of a bubble may reach over something.</summary>
    private const float Touching = 5;

    private readonly LessonRoad _road = new(folder, width, height, Looking) { Levels = levels, Speaks = language };
    private readonly List<string> _faults = [];
    private int _count;

    private readonly List<int> _pauses = [];
    private int _taps;

    /// <summary>How often he taps from each fight to the next one. A story's pages are read; only the way out of it counts.</summary>
    public IReadOnlyList<int> Pauses => _pauses;

    /// <summary>Where words or a speaker lie over what is pointed at, or in a battle over a life, a name or a card, or something of it is beyond the window.</summary>
    public IReadOnlyList<string> Faults => _faults;

    /// <summary>Sees every lesson of the catalogue.</summary>
    public void Fill()
    {
        Directory.CreateDirectory(pictures);
        foreach (var old in Directory.GetFiles(pictures, "???-*-*.png")) File.Delete(old);
        _road.Stops = () =>
        {
            Shoot();
            return false;
        };
        _road.Learn();
    }

    public void Dispose() => _road.Dispose();

    private void Shoot()
    {
        Count(_road.Game.Ask(static () => NavigationController.Instance.CurrentViewName));
        var name = $"{++_count:000}-{_road.Moment}";
        _road.Game.Save(Path.Combine(pictures, $"{name}.png"));
        if (_road.Game.Ask(FindFault) is { } fault) _faults.Add($"{name}: {fault}");
    }

    private void Count(int view)
    {
        if (view == UIViewName.GameplayScreen || view == UIViewName.ComicPage && !_road.Game.Ask(IsStoryOver)) return;
        // With a victory begins the next pause.
        if (view == UIViewName.WinPage && _taps > 0) _pauses.Add(_taps);
        _taps = view == UIViewName.WinPage ? 1 : _taps + 1;
    }

    private static bool IsStoryOver() => NavigationController.Instance.CurrentView!.Object.Find("_btnClose")!.ScreenPlace.Y < Stage.Current.Screen.Height;

    private string? FindFault()
    {
        var window = SKRect.Create(width, height);
        var words = DialogController.Instance.Object.All<DialogPanel>().Where(static panel => !panel.Leaving).Select(static panel => BattleWords.FrameOf(panel.Bubble)).ToList();
        if (words.Exists(frame => !window.Contains(frame))) return "something of the words is beyond the window";
        if (GameplayView.TryGetInstance is { UIController.IsCovered: false } battle && BattleWords.FindDisplays(battle).Any(display => words.Exists(frame => SKRect.Inflate(frame, -Touching, -Touching).IntersectsWith(display)))) return "words lie over somebody's life, a name or a card";
        if (Pupil.FindPointer() is not { Target: { } target }) return null;
        var control = BattleWords.FrameOf(target);
        if (!window.Contains(control.MidX, control.MidY)) return "what is pointed at is beyond the window";
        return words.Exists(frame => frame.IntersectsWith(control)) ? "words lie over what is pointed at" : null;
    }
}

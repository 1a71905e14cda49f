/*
 * Lists the running seasons and the next one as a row of EventItem boxes, or shows the empty state
 * when there are none. Init builds the page, and Enabled has it built again whenever the wallet,
 * the characters or the profile change, as locks and progress depend on them. Each EventItem
 * derives its panels, buttons and subtitle from the season given to SetData, and its taps open the
 * stage page for that same season.
 */
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Pages.Events;

/// <summary>The travelling theatre: each season of an event is a peep-show on wheels.</summary>
public sealed class EventHomePage : UIView
{
    private Row _content = null!;
    private Scroll _scrollRect = null!;
    private SceneObject _emptyState = null!, _audience = null!;

    public override void Init()
    {
        // Beside what runs stands what comes next, with its day.
        var all = EventLevelCollection.Instance;
        // The next season comes after the running ones and is left out when there is none, so the
        // list can be empty.
        List<EventSeasonData> seasons = [.. all.Running, .. all.Next is { } next ? [next] : Array.Empty<EventSeasonData>()];
        _content.Fill<EventItem, EventSeasonData>(seasons, static (item, season) => item.SetData(season));
        _emptyState.Shown = seasons.Count == 0;
        _audience.Shown = seasons.Count > 0;
        _scrollRect.Position = 0;
        if (seasons.Count > 0) Introductions.TellOnce(TutorialType.EventTutorial, this, "Velmora", DynamicTexts.GetText("EventTutorial1")).Go();
    }

    protected override void Enabled()
    {
        base.Enabled();
        // A change in any of these records runs the whole of Init again, which also puts the
        // scroll back to its start.
        foreach (var record in (IStorageObject[])[UserWallet.Instance, UserCharacterCollection.Instance, UserProfile.Instance])
            Listen<StorageObjectUpdated>(record.ObjectName, _ => Init());
    }
}

/// <summary>A season: its picture behind the glass, whether it still runs, and the way in.</summary>
public sealed class EventItem : Component
{
    private static readonly ArtName[] _boxes = [new("events/box.1"), new("events/box.2")];

    private Image _box = null!, _artworkLoader = null!, _found = null!;
    private Label _txtTitle = null!, _txtSubtitle = null!, _txtInfo = null!;
    private Button _btnInfo = null!, _btnPlay = null!, _btnReview = null!, _btnLook = null!;
    private SceneObject _lock = null!, _infoPanel = null!, _activeEventPanel = null!, _finishedEventPanel = null!, _notificationPanel = null!, _foundPanel = null!;
    private EventSeasonData _season = null!;

    public void SetData(EventSeasonData season)
    {
        _season = season;
        (_txtTitle.Text, _txtSubtitle.Text, _txtInfo.Text) = (season.Title, season.Subtitle, season.Description);
        // The boxes alternate by the season's place among all seasons, so place 3 gives 3 % 2 = 1,
        // the second box. A season that isn't in the list has place -1, which Max turns into 0 to
        // keep the index valid.
        _box.Art = _boxes[Math.Max(0, EventLevelCollection.Instance.Seasons.IndexOf(season)) % _boxes.Length];
        _artworkLoader.ShowPicture(season.Artwork);
        // Whoever has won it all sees what was found.
        _foundPanel.Shown = season is { IsRunning: true, IsCompleted: true, Found: not null };
        if (_foundPanel.Shown)
        {
            _found.ShowPicture(season.Found);
            _txtSubtitle.Text = season.FoundText;
        }
        // Whoever can't play yet reads what it takes; he may look inside all the same.
        var obstacle = season.IsCompleted ? null : season.GetRequirements(season.CurrentLevel).Find(static entry => !entry.IsUnlocked());
        // The order of these writes decides which text wins: a start day replaces an obstacle, and
        // either replaces the season's own subtitle. A completed season has no obstacle, so its
        // found text stays while it runs.
        if (obstacle is not null) _txtSubtitle.Text = obstacle.GetLockDescription();
        if (!season.IsRunning) _txtSubtitle.Text = TellStart(season);
        _lock.Shown = !season.IsRunning || obstacle is not null;
        // While a season runs, just one of play, look and review shows: play without an obstacle,
        // look with one, review once completed. A season that isn't running shows none of them.
        _btnPlay.Object.Shown = season is { IsRunning: true, IsCompleted: false } && obstacle is null;
        _btnLook.Object.Shown = season is { IsRunning: true, IsCompleted: false } && obstacle is not null;
        _activeEventPanel.Shown = season is { IsRunning: true, IsCompleted: false } && obstacle is null;
        _finishedEventPanel.Shown = _btnReview.Object.Shown = season is { IsRunning: true, IsCompleted: true };
        _notificationPanel.Shown = season.CanContinue();
        SetInfoActive(false);
    }

    private static string TellStart(EventSeasonData season)
    {
        // Needs a season that has a start, as a missing one throws here; SetData asks only for
        // seasons that aren't running.
        var (day, month) = DateTimeUtility.SayDay(season.Start!.Value);
        return DynamicTexts.GetText("Event_Start").WithParams(day, month);
    }

    protected override void Created()
    {
        _btnInfo.Tapped += () => SetInfoActive(!_infoPanel.Shown);
        _btnPlay.Tapped += OpenSeason;
        _btnReview.Tapped += OpenSeason;
        _btnLook.Tapped += OpenSeason;
    }

    private void SetInfoActive(bool active)
    {
        _infoPanel.Shown = active;
        _btnInfo.Tone = Stage.Views.Style.Tones[active ? "saffron" : "aubergine"];
    }

    /// <summary>
    /// Play, look and review share this way in. The season is read at the tap, so handlers attached
    /// once in Created follow a later SetData.
    /// </summary>
    private void OpenSeason() => NavigationController.Instance.NavigateToView(UIViewName.EventStagePage, _season);
}

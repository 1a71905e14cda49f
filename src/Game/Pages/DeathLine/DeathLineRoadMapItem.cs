/*
 * Draws the stops of the line and the bubble that tells a stop's prizes. Each stop works out from
 * its index and the player's level whether it is passed, current or locked, and hands a tap to the
 * callback it was given. The page then asks RoadMapPrizePanel to open over that stop; the panel
 * reads the stop's Prizes and place, keeps itself within the page on every update and fades out
 * after a while. SetItemData has to run before a stop is asked for either.
 */
using System.Globalization;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.DeathLine;

/// <summary>A stop on the line: behind the train, where it stands, or still to come.</summary>
public sealed class DeathLineRoadMapItem : Component
{
    /// <summary>So much room do all of them have together.</summary>
    private const float LineLength = 1800;

    private static readonly ArtName _shut = new("places/objects/chest-turquoise-closed"), _open = new("places/objects/chest-turquoise-open");

    private Element _imgPreviousLine = null!, _imgNextLine = null!, _star = null!;
    private SceneObject _currentPanel = null!, _selectedPanel = null!, _prize = null!, _taken = null!, _losePanel = null!;
    private Image _treasure = null!;
    private Label _txtLevel = null!;
    private Button _btnSelect = null!;
    private Action<DeathLineRoadMapItem>? _selectCallback;

    public int Index { get; private set; }

    /// <summary>The train doesn't get there now, or not any more today.</summary>
    public bool IsLocked { get; private set; }

    public IReadOnlyList<BankItem> Prizes { get; private set; } = [];

    public void SetItemData(LevelData level, int userLevel, int itemIndex, int count, Action<DeathLineRoadMapItem> selectCallback)
    {
        (Index, _selectCallback, Prizes) = (itemIndex, selectCallback, level.GetAggregatedPrizes(excludeFirstTimeRewards: false));
        var (tones, isOver) = (Stage.Views.Style.Tones, !UserDeathLine.Instance.CanContinueToday());
        // At level 3 the stops 0 to 2 are passed, 3 is current and those from 4 on are locked.
        // Once the player can't continue today, 3 is no longer current and is locked as well.
        var (isPassed, isCurrent) = (itemIndex < userLevel, itemIndex == userLevel && !isOver);
        IsLocked = !isPassed && !isCurrent;

        // The stops share the room evenly: 9 of them get 200 each.
        Element.Of(Object)!.Width = LineLength / count;
        _txtLevel.Text = $"{itemIndex + 1}";
        _star.Tone = tones[isPassed ? "saffron" : isCurrent ? "turquoise" : "ash"];
        // The line before the current stop is already travelled, the one after it is not: at level
        // 3 stop 3 has saffron before it and ash behind it.
        _imgPreviousLine.Tone = tones[itemIndex <= userLevel ? "saffron" : "ash"];
        _imgNextLine.Tone = tones[isPassed ? "saffron" : "ash"];
        // Hidden ones still hold their place.
        _imgPreviousLine.Object.Opacity = itemIndex == 0 ? 0 : 1;
        _imgNextLine.Object.Opacity = itemIndex == count - 1 ? 0 : 1;
        SetActiveSelectedPanel(false);
        _currentPanel.Shown = isCurrent;
        // What lies at the end of the line is seen from its beginning on.
        var holdsTreasure = Prizes.Count > 0 && itemIndex == count - 1;
        _treasure.Object.Shown = holdsTreasure;
        _treasure.Art = isPassed ? _open : _shut;
        // A prize on the way shows as waiting or as taken, never both; the last stop has its chest
        // instead.
        _prize.Shown = Prizes.Count > 0 && !holdsTreasure && !isPassed;
        _taken.Shown = Prizes.Count > 0 && !holdsTreasure && isPassed;
        _losePanel.Shown = isOver && Prizes.Count == 0;
    }

    public void SetActiveSelectedPanel(bool active) => _selectedPanel.Shown = active;

    public void SelectItem() => _selectCallback?.Invoke(this);

    protected override void Created() => _btnSelect.Tapped += SelectItem;
}

/// <summary>The bubble below a stop that tells its prize. It goes by itself.</summary>
public sealed class RoadMapPrizePanel : Component
{
    private const double ShowTime = 5, Opening = 0.22;

    /// <summary>The bubble stays within the page; its tip points to the stop.</summary>
    private const float PageWidth = 1920, Margin = 20;

    private Row _parentLayout = null!;
    private Element _tip = null!;
    private float _place;
    private Tween? _going;

    public void ShowPrizePanel(DeathLineRoadMapItem stop)
    {
        // Without prizes nothing is touched, not even a bubble that is already open.
        if (stop.Prizes.Count == 0) return;
        _parentLayout.Fill<RoadMapPrizeItem, BankItem>(stop.Prizes, static (item, prize) => item.SetItemData(prize));
        Object.Shown = true;
        // The stop's place is turned into the coordinates of the bubble's parent, since Update
        // sets X in those.
        _place = Object.Parent!.FromScreen(stop.Object.ScreenPlace).X;
        Object.Opacity = 0;
        this.Tween(static (panel, opacity) => panel.Object.Opacity = opacity, 0, 1, Opening);
        // The earlier fade has to be stopped first. Left running, a bubble opened 3 seconds after
        // another would vanish after 2 seconds instead of 5.
        _going?.Stop();
        _going = this.Tween(static (panel, opacity) =>
        {
            panel.Object.Opacity = opacity;
            if (opacity <= 0) panel.Object.Shown = false;
        }, 1, 0, Opening).After(ShowTime);
    }

    protected override void Update()
    {
        var bubble = Element.Of(Object)!;
        var half = bubble.Size.X / 2;
        // A bubble 400 wide may move 960 - 20 - 200 = 740 to either side. One wider than the page
        // allows gets 0 and stays in the middle; a negative room would make Math.Clamp throw.
        var room = Math.Max(0, PageWidth / 2 - Margin - half);
        bubble.X = Math.Clamp(_place, -room, room);
        // The tip makes up for what the bubble was held back: for a stop at 900 the bubble stands
        // at 740 and the tip at 160 within it.
        _tip.X = _place - bubble.X;
    }

    public void HidePrizePanel()
    {
        // Otherwise the waiting fade would go on working on a bubble that is already hidden.
        _going?.Stop();
        Object.Shown = false;
    }
}

/// <summary>A prize in the bubble.</summary>
public sealed class RoadMapPrizeItem : Component
{
    private Image _imgIcon = null!;
    private Label _txtPrize = null!;

    public void SetItemData(BankItem prize)
    {
        _imgIcon.Art = CurrencyCollection.GetCurrencyArt(prize.Id);
        _txtPrize.Text = string.Create(CultureInfo.InvariantCulture, $"x{prize.Value:N0}");
    }
}

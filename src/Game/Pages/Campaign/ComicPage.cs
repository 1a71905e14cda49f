namespace Cowbell.Game.Pages.Campaign;

/// <summary>
/// A story, told in drawn pages below each other. The button after the last one leads out; whoever has won a level knows what
/// stories are like, and may skip them. It is opened with its <see cref="ComicData"/>.
/// </summary>
public sealed class ComicPage : UIView<ComicData>
{
    private const double ShowArrowTime = 5;
    private const float AtEnd = 0.95f;

    /// <summary>Whoever stops so close to the end sees only a part of the button there.</summary>
    private const float CutButton = 120;

    private readonly List<ComicPageItem> _items = [];
    private Column _itemLayout = null!;
    private Scroll _scrollRect = null!;
    private SceneObject _arrowAnim = null!;
    private Button _btnClose = null!, _btnSkip = null!;
    private ComicData _data = null!;
    private double _scrollTime;

    /// <summary>Whether the player has read a story to its end.</summary>
    public static bool IsKnown(ComicData story) => Preferences.Instance.GetBool(WasRead(story));

    public override void Init()
    {
        _data = Data;
        _items.Clear();
        _itemLayout.Fill<ComicPageItem, ComicPageData>(_data.Pages, (item, page) =>
        {
            item.SetItemData(page);
            _items.Add(item);
        });
        _btnClose.Object.Index = int.MaxValue;
        _btnSkip.Object.Shown = IsKnown(_data) || LevelCollection.Instance.GetCampaign(0) is { } first && UserWallet.Instance.GetCampaignLevel(first.LevelId) > 0;
        _scrollRect.Position = 0;
        Rest();
    }

    /// <summary>The way back is the button at the end; whoever looks for it is brought there.</summary>
    public override void RequestNavigateBack()
    {
        if (_btnSkip.Object.Shown) ClosePage();
        else _scrollRect.Travel(_scrollRect.Longest, 0.6);
    }

    public override void RequestNavigateHome() { }

    protected override void Created()
    {
        base.Created();
        _btnClose.Tapped += ClosePage;
        _btnSkip.Tapped += ClosePage;
        _scrollRect.Moved += Rest;
        _scrollRect.Tapped += TurnPage;
    }

    protected override void Update()
    {
        foreach (var item in _items)
            if (!item.Played && IsInSight(item)) item.Play();
        if (_scrollRect.Longest - _scrollRect.Position is > 1 and < CutButton && !_scrollRect.Moving && !Stage.Input.Pressed) _scrollRect.Travel(_scrollRect.Longest);
        if (_arrowAnim.Shown || _scrollRect.Share >= AtEnd || Clock.Frame.Time - _scrollTime < ShowArrowTime) return;
        // Below the last page there is only the way out: it comes by itself when the page has been read.
        if (_items is [.., var last] && IsInSight(last))
        {
            Rest();
            _scrollRect.Travel(_scrollRect.Longest, 0.6);
        }
        else _arrowAnim.Shown = true;
    }

    private static string WasRead(ComicData story) => $"ComicRead_{story.Campaign}{story.ShowType}_{story.Level}";

    private void Rest() => (_scrollTime, _arrowAnim.Shown) = (Clock.Frame.Time, false);

    private bool IsInSight(ComicPageItem item) =>
        Math.Abs(_scrollRect.Object.FromScreen(item.Object.ScreenPlace).Y) < (_scrollRect.Size.Y + Element.Of(item.Object)!.Size.Y) / 2 * 0.8f;

    /// <summary>Brings the next page into the middle, for those who tap instead of scrolling; the last one comes with the way out.</summary>
    private void TurnPage()
    {
        var below = _items.Find(item => _scrollRect.Object.FromScreen(item.Object.ScreenPlace).Y > _scrollRect.Size.Y / 4);
        if (below is null || below == _items[^1]) _scrollRect.Travel(_scrollRect.Longest, 0.5);
        else _scrollRect.Center(Element.Of(below.Object)!, 0.5);
    }

    private void ClosePage()
    {
        Preferences.Instance.Set(WasRead(_data), true);
        var told = Callback;
        NavigationController.Instance.NavigateBack().Go();
        told?.Invoke(this);
    }
}

using Cowbell.Game.BattleView;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Pages.Home;

/// <summary>The places of home to which the player can be led.</summary>
public enum HomePageItem { Challenge = 0, Event = 1, Online = 2, Rewards = 3, GetHero = 4, Campaign = 5, Blitz = 6, Arena = 7 }

/// <summary>Makes an element of the street one of its places.</summary>
public sealed class ItemTarget : Component
{
    public HomePageItem Item { get; set; }
}

/// <summary>The street along which home lies. It begins at its right end; while a lesson leads the player, only that moves it.</summary>
public sealed class HomePageScrollPanel : Component
{
    private const float BesideSpeaker = 530;

    /// <summary>So much at the left lies behind the buttons at the side.</summary>
    private const float Covered = 170;

    private const double LongWay = 0.9;

    private Scroll _scrollRect = null!;
    private Button _btnOnward = null!, _btnBack = null!;
    private NotifBadge _notifOnward = null!, _notifBack = null!;
    private Label _txtOnward = null!, _txtBack = null!;

    public double ScrollDuration { get; set; } = 0.4;

    /// <summary>The element of a place, or null.</summary>
    public Element? GetItem(HomePageItem item) =>
        Object.All<ItemTarget>().FirstOrDefault(target => target.Item == item) is { } found ? Element.Of(found.Object) : null;

    /// <summary>Brings a place to where it is seen beside somebody who speaks of it, as far as the street goes. A finger that drags meanwhile cancels it.</summary>
    public async Task ScrollToItemAsync(HomePageItem item, bool animated, CancellationToken token)
    {
        var target = GetItem(item) ?? throw new ArgumentOutOfRangeException(nameof(item), item, "No home page scroll target is configured.");
        if (!Active) return;
        token.ThrowIfCancellationRequested();
        var way = _scrollRect.Center(target, ScrollDuration, BesideSpeaker);
        if (!animated) way.Finish();
        if (!await way.With(token)) throw new OperationCanceledException("The street was moved by somebody else.");
    }

    /// <summary>Whether a page belongs to a house of the street.</summary>
    public bool HasHouseOf(int viewName) => Array.Exists(Doors, door => door.To.ViewName == viewName);

    public bool IsAtGate => _scrollRect is { Position: 0, Moving: false };

    /// <summary>The street begins anew, at the gate.</summary>
    public void ShowGate() => _scrollRect.Position = 0;

    /// <summary>Along the street in one direction: to the prize that the arrow names, else to whatever waits there, or else a good way on.</summary>
    public void Walk(int way)
    {
        if ((FindPrize(way) ?? FindNews(way)) is { } door) _scrollRect.Center(Element.Of(door.Object)!, LongWay, Covered / 2);
        else _scrollRect.Travel(_scrollRect.Position + way * _scrollRect.Size.X * 0.6f, ScrollDuration);
    }

    /// <summary>Stands before what waits further down the street, if there is something.</summary>
    public bool TryStandByNews()
    {
        // A page that has just been made has no places yet.
        _scrollRect.Rebuild();
        if (FindNews(1) is not { } door) return false;
        _scrollRect.Center(Element.Of(door.Object)!, 0, Covered / 2).Finish();
        return true;
    }

    /// <summary>Back to the gate.</summary>
    public Task WalkToGate(CancellationToken showing) => _scrollRect.Travel(0, LongWay).With(showing);

    protected override void Created()
    {
        _btnOnward.Tapped += () => Walk(1);
        _btnBack.Tapped += () => Walk(-1);
    }

    protected override void Update()
    {
        _scrollRect.Draggable = TutorialController.TryGetInstance is not { IsTutorialActive: true };
        Show(_btnOnward, _notifOnward, _txtOnward, 1);
        Show(_btnBack, _notifBack, _txtBack, -1);
    }

    /// <summary>The arrow is there while the player may walk, and a door that can be used lies out of sight on that side; it says behind which one a prize waits.</summary>
    private void Show(Button arrow, NotifBadge notif, Label name, int way)
    {
        var isThere = false;
        foreach (var door in Doors) isThere |= IsAway(door, way);
        arrow.Object.Shown = isThere && _scrollRect.Draggable;
        var prize = FindPrize(way);
        notif.Object.Shown = name.Object.Shown = prize is not null;
        name.Text = prize?.Title ?? "";
    }

    private HomeDoor? FindPrize(int way) => FindNearest(way, static door => door.HasPrize);

    private HomeDoor? FindNews(int way) => FindNearest(way, static door => door.HasNews);

    /// <summary>The nearest such door out of sight on one side, or null.</summary>
    private HomeDoor? FindNearest(int way, Predicate<HomeDoor> isMeant)
    {
        HomeDoor? nearest = null;
        foreach (var door in Doors)
            if (isMeant(door) && IsAway(door, way) && (nearest is null || PlaceOf(door, way) < PlaceOf(nearest, way))) nearest = door;
        return nearest;
    }

    private bool IsAway(HomeDoor door, int way) => door.Button.Input && PlaceOf(door, way) > _scrollRect.Size.X / 2 - (way > 0 ? Covered : 0);

    /// <summary>How far it lies from the middle in a direction.</summary>
    private float PlaceOf(HomeDoor door, int way) => -way * _scrollRect.Object.FromScreen(door.Object.ScreenPlace).X;

    private HomeDoor[] Doors => _doors ??= [.. _scrollRect.Object.All<HomeDoor>()];

    private HomeDoor[]? _doors;
}

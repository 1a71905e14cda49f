/*
 * Lets the player put five animals on seats and saves them as his tournament team. Init locks the
 * page until LoadUsage has brought the costs and rests; then the tiles are made, the seats are
 * filled from the unsaved or the saved team, and IsReady opens the page. A seat refers to the tile
 * of whoever sits there, and that tile is hidden in the list, so both must change together. Each
 * change ends in SetTeamPower, which refreshes the numbers and keeps the unsaved choice in Data.
 * The server hears of the team only through the fight button.
 */
using System.Globalization;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>How the team page is opened, where it isn't the player who wants to change his team.</summary>
public sealed class BlitzSelectTeamPageData
{
    /// <summary>Once: the strongest take the empty seats.</summary>
    public bool ShouldFillAutomatically { get; init; }

    /// <summary>A team that isn't saved yet, for whoever comes back.</summary>
    public List<CharacterPointerId>? SelectedCharacters { get; init; }
}

/// <summary>
/// Where five get into the cart. A tap on an animal sends it to the lit seat, a tap on a seat sends it back, and whoever is pulled onto another changes seats with him. Only the finished team is kept.
/// </summary>
public sealed class BlitzSelectTeamPage : UIView<BlitzSelectTeamPageData>
{
    public const int TeamSize = StageTeamUtility.SelectableSlots;

    private Button _btnFight = null!, _btnCharacters = null!;
    private NotifBadge _upgradeNotification = null!;
    private Label _txtTeamPower = null!;
    private Grid _characterLayout = null!, _lockCharacterLayout = null!;
    private SceneObject _lockPanel = null!;
    private BlitzCharacterSlotItem[] _characterSlots = null!;
    private BlitzPrice[] _prices = null!;
    private Image[] _sleeper = null!;
    private Team.TeamHand _hand = null!;
    /// <summary>
    /// The owned come first, strongest to weakest, then the others. FillCharacterSlotsAutomatically
    /// relies on this order.
    /// </summary>
    private readonly List<BlitzCharacterItem> _characterItems = [];
    /// <summary>
    /// The lit seat, where the next chosen animal goes; null when the team is full, and then a tap
    /// on an owned animal that is ready to ride does nothing.
    /// </summary>
    private BlitzCharacterSlotItem? _selectedSlot;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static BlitzSelectTeamPage? Instance => NavigationController.FindOpen<BlitzSelectTeamPage>();

    /// <summary>Whether the player can begin to choose.</summary>
    public bool IsReady { get; private set; }

    public Button FightButton => _btnFight;

    public override void Init()
    {
        IsReady = false;
        UpdateButtons();
        LoadUsage(Showing).Go();
    }

    /// <summary>Nothing is saved. Without a team the lobby would only send him here again.</summary>
    public override void RequestNavigateBack()
    {
        // The saved team decides, not the one on the seats: one step back if it is full, two if it
        // isn't or if there is none.
        if (NavigationController.Instance.CanNavigationBack) NavigationController.Instance.NavigateBack(UserProfile.Instance.GetGroupCharacters(BlitzDefinition.TeamGroup)?.Count == TeamSize ? 1 : 2).Go();
    }

    protected override void Created()
    {
        base.Created();
        _btnFight.Runs(NavigateToBattle, Actions);
        _btnCharacters.Tapped += ShowSelectedCharacters;
        // Null stands for nobody to pull, so an empty seat can't be dragged, nor any seat before
        // the page is ready. Places are indexes into _characterSlots, here and in SwapSeats.
        _hand.Serve([.. _characterSlots.Select(static seat => seat.SelectButton)], place => IsReady ? _characterSlots[place].CharacterItem?.Data : null, static _ => true, SwapSeats);
    }

    private async Task LoadUsage(CancellationToken showing)
    {
        var response = await NetworkCaller.Invoke(static () => RemoteCalls.GetBlitzCharacterUsage.Ask(new BlitzCharacterUsageRequest()), CallType.ForceCancel, showing);
        // After a failed request IsReady stays false, and with it the fight button and the seats
        // stay locked.
        if (showing.IsCancellationRequested || !response.IsSuccessful) return;
        // ToDictionary throws on a null or repeated key, so entries without an id are dropped and
        // the first of each id is kept.
        ShowCharacters((response.Result?.Characters ?? []).Where(static usage => usage.CharacterID is not null).DistinctBy(static usage => usage.CharacterID).ToDictionary(static usage => usage.CharacterID!));
        // The seats look their animals up among the tiles, so ShowCharacters must have run.
        // IsReady comes before the automatic filling, because the buttons refreshed on the way
        // depend on it.
        SetCharacterSlots();
        IsReady = true;
        // This happens once because SetTeamPower replaces Data with one where the flag isn't set.
        if (DataOrDefault is { ShouldFillAutomatically: true }) FillCharacterSlotsAutomatically();
        SetTeamPower();
    }

    private void ShowCharacters(Dictionary<string, BlitzCharacterUsage> usage)
    {
        // The lookup keeps the sorted order within both groups, the owned and the others.
        var all = CharacterCollection.Instance.GetUserCharacters().Select(static data => (Data: data, Owned: UserCharacterCollection.Instance.GetUserCharacterData(data.Id)))
            .OrderByDescending(static entry => entry.Owned is null ? 0 : CharacterUtility.CalculatePower(entry.Data, entry.Owned)).ToLookup(static entry => entry.Owned is not null);
        // Init can run again on the same page; old tiles left here would be found by the seats.
        _characterItems.Clear();
        Fill(_characterLayout, all[true]);
        Fill(_lockCharacterLayout, all[false]);
        _lockPanel.Shown = all[false].Any();

        void Fill(Grid grid, IEnumerable<(CharacterData Data, CharacterDynamicData? Owned)> animals) => grid.Fill<BlitzCharacterItem, (CharacterData Data, CharacterDynamicData? Owned)>(animals, (tile, entry) =>
        {
            tile.SetItemData(entry.Data, entry.Owned, usage.GetValueOrDefault(entry.Data.Id), OnCharacterSelect);
            _characterItems.Add(tile);
        });
    }

    private void SetCharacterSlots()
    {
        var unsaved = DataOrDefault?.SelectedCharacters;
        var team = BlitzTeamSlots.GetOrderedCharacters(UserProfile.Instance.GetGroupCharacters(BlitzDefinition.TeamGroup));
        for (var place = 0; place < _characterSlots.Length; place++)
        {
            // Emptied first, so that the seat gets its callback and loses its former rider even if
            // nobody is found for it.
            _characterSlots[place].SetItemData(null, OnSlotItemSelect);
            // An unsaved team is found by seat number, so its gaps survive: numbers 1 and 3 leave
            // the second seat empty. A saved one goes by its place in the ordered list.
            var id = (unsaved is null ? team.At(place) : unsaved.Find(pointer => pointer.SlotId == place + 1))?.CharacterId;
            // An animal that the player doesn't own, or that requires a visual update, leaves its
            // seat empty.
            if (_characterItems.Find(tile => tile.Data.Id == id) is { DynamicData: not null, Data.RequiresVisualUpdate: false } tile) Put(tile, _characterSlots[place]);
        }
        SelectFirstEmptySlot();
    }

    private void FillCharacterSlotsAutomatically()
    {
        var free = _characterSlots.Count(static slot => slot.CharacterItem is null);
        // Strength decides who rides, CalculateFront who sits where. With two seats free and
        // powers of 900, 700 and 500, the first two go, and the one with the higher front value
        // takes the first free seat. ToArray settles the choice before OnCharacterSelect hides
        // tiles, and the filter keeps it from opening the upgrade page.
        foreach (var tile in _characterItems.Where(static tile => tile is { DynamicData: not null, Data.RequiresVisualUpdate: false, Object.Shown: true }).Take(free).OrderByDescending(static tile => CharacterUtility.CalculateFront(tile.Data, tile.DynamicData)).ToArray()) OnCharacterSelect(tile);
    }

    private void OnCharacterSelect(BlitzCharacterItem tile)
    {
        // Whoever isn't owned or requires a visual update can't be seated; the tap leads to the
        // upgrade page instead.
        if (tile.DynamicData is null || tile.Data.RequiresVisualUpdate) NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(tile.Data, tile.DynamicData));
        else if (_selectedSlot is { } seat)
        {
            // Whoever sat there makes room.
            if (seat.CharacterItem is { } before) before.Object.Shown = true;
            Put(tile, seat);
            SelectFirstEmptySlot();
            SetTeamPower();
        }
    }

    private void OnSlotItemSelect(BlitzCharacterSlotItem seat)
    {
        if (!IsReady) return;
        if (seat.CharacterItem is { } tile) tile.Object.Shown = true;
        seat.SetItemData(null, OnSlotItemSelect);
        // The seat just emptied is lit, even if one before it is free too, so the next animal
        // replaces the one sent back.
        Select(seat);
        SetTeamPower();
    }

    private void SwapSeats(int from, int to)
    {
        // Both are read before either seat is written, or one would be lost. The tiles stay
        // hidden, as both still sit; an empty seat simply makes it a move.
        var (tile, other) = (_characterSlots[from].CharacterItem, _characterSlots[to].CharacterItem);
        _characterSlots[to].SetItemData(tile, OnSlotItemSelect);
        _characterSlots[from].SetItemData(other, OnSlotItemSelect);
        // The lit seat may have been filled by the swap.
        SelectFirstEmptySlot();
        SetTeamPower();
    }

    private void Put(BlitzCharacterItem tile, BlitzCharacterSlotItem seat)
    {
        tile.Object.Shown = false;
        seat.SetItemData(tile, OnSlotItemSelect);
    }

    private void SelectFirstEmptySlot() => Select(Array.Find(_characterSlots, static seat => seat.CharacterItem is null));

    private void Select(BlitzCharacterSlotItem? seat)
    {
        _selectedSlot = seat;
        // With null no seat matches, and all lights go out.
        foreach (var each in _characterSlots) each.SetSelectionActive(each == seat);
    }

    private void SetTeamPower()
    {
        var team = _characterSlots.Select(static seat => seat.CharacterItem).OfType<BlitzCharacterItem>();
        // Added up as long, so that five great powers can't overflow an int.
        _txtTeamPower.Text = team.Sum(static tile => (long)CharacterUtility.CalculatePower(tile.Data, tile.DynamicData)).ToString("N0", CultureInfo.InvariantCulture);
        // Prices and seats share their index, so there mustn't be more prices than seats. An empty
        // seat gives null, which hides its price.
        for (var place = 0; place < _prices.Length; place++) _prices[place].SetUsage(_characterSlots[place].CharacterItem?.Usage);
        // Whoever looks at something else finds his choice again, by whichever way he went.
        Data = new BlitzSelectTeamPageData { SelectedCharacters = GetSelectedCharacters() };
        UpdateButtons();
    }

    private void UpdateButtons()
    {
        // Usable with fewer than five as well; SaveSelectedCharacters then says what is missing.
        _btnFight.Usable = IsReady;
        _btnCharacters.Object.Shown = NavigationController.Instance.CanOpen(UIViewName.CharactersPage);
        _btnCharacters.Usable = IsReady && GetSelectedCharacters().Count > 0;
        // Before the page is ready the seats don't show the team yet, so the unsaved choice is
        // asked, then the saved team.
        var team = IsReady ? GetSelectedCharacters() : DataOrDefault?.SelectedCharacters ?? UserProfile.Instance.GetGroupCharacters(BlitzDefinition.TeamGroup) ?? [];
        var isIdle = Sleeper.IsIdle(team.Select(static seat => seat.CharacterId));
        foreach (var part in _sleeper) part.Object.Shown = isIdle;
        _upgradeNotification.Show(!IsReady ? 0 : _characterSlots.Count(static seat => seat.CharacterItem is { } tile && UserCharacterCollection.Instance.IsUpgradeReadyForCharacter(tile.DynamicData)));
    }

    /// <summary>
    /// Numbers count from 1 and belong to the seat, so leaving out the empty ones doesn't shift the
    /// others.
    /// </summary>
    private List<CharacterPointerId> GetSelectedCharacters() =>
        [.. _characterSlots.Select(static (seat, place) => new CharacterPointerId { SlotId = place + 1, CharacterId = seat.CharacterItem?.Data.Id }).Where(static pointer => pointer.CharacterId is not null)];

    private void ShowSelectedCharacters() =>
        NavigationController.Instance.NavigateToView(UIViewName.CharactersPage, new CharactersPageData([.. GetSelectedCharacters().Select(static pointer => pointer.CharacterId!)]));

    private async Task NavigateToBattle()
    {
        if (await SaveSelectedCharacters(GetSelectedCharacters())) await NavigationController.Instance.NavigateBackFrom(this);
    }

    private async Task<bool> SaveSelectedCharacters(List<CharacterPointerId> team)
    {
        if (team.Count != TeamSize) OverlayScreen.Instance.ShowError(DynamicTexts.GetText("Blitz_Team_SelectFive"));
        // True means that the player may go on: a full team that is the saved one already needs no
        // request.
        if (team.Count != TeamSize || UserProfile.Instance.IsSameCharacters(BlitzDefinition.TeamGroup, team)) return team.Count == TeamSize;
        // Taken before the request, so that the check afterwards is about this showing and not a
        // later one.
        var showing = Showing;
        var response = await NetworkCaller.Invoke(() => RemoteCalls.SaveBlitzTeam.Ask(new BlitzSaveTeamRequest(team)), CallType.ForceCancel, showing);
        if (!response.IsSuccessful || showing.IsCancellationRequested) return false;
        UserCharacterCollection.Instance.GreetEverybody();
        // The profile follows only once the server has accepted the team; after a failure it still
        // holds the old one.
        UserProfile.Instance.SetCharacters(BlitzDefinition.TeamGroup, team);
        return true;
    }
}

/// <summary>In which order a kept team sits.</summary>
public static class BlitzTeamSlots
{
    /// <summary>By their seats, where each has one of his own; else as they were kept.</summary>
    public static List<CharacterPointerId> GetOrderedCharacters(List<CharacterPointerId>? list)
    {
        List<CharacterPointerId> team = [.. (list ?? []).Where(static pointer => pointer is not null)];
        var seats = team.Select(static pointer => pointer.SlotId).ToHashSet();
        // Sorted if the numbers 1 to 5 all occur and no others: 3, 1, 2, 5, 4 is put in order,
        // while five times 0 stays as it was kept.
        return seats.SetEquals(Enumerable.Range(1, BlitzSelectTeamPage.TeamSize)) ? [.. team.OrderBy(static pointer => pointer.SlotId)] : team;
    }
}

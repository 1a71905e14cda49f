/*
 * Builds the tiles and places of the team page and keeps them in step while the player chooses.
 * Init sets the tiles first, then the rivals, then seats the team, since each step reads what the
 * one before has shown. Taps and drags change the places through OnCharacterSelect,
 * OnSlotItemSelect and SwapPlaces, and each ends in SetTeamPower, which writes the team back into
 * the page's data and refreshes power, rivals and buttons. A tile is hidden while its animal
 * stands on a place, and that is how the code knows who is still free. The ways out to other pages
 * and back save the team first and stay here if that fails.
 */
using System.Globalization;
using Cowbell.Game.Core.Battles;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Matches;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Team;

/// <summary>
/// Where the player puts his team together before any fight. A tap on an animal sends it to the lit place, a tap on a place sends
/// it back, and whoever is pulled onto another changes places with him. Whoever leaves takes the team along: it is kept for this group of levels.
/// </summary>
public sealed partial class SelectTeamPage : UIView<SelectTeamPageData>
{
    private const float BesideRivals = 1068;

    private Label _txtCharacterType = null!, _txtTeamPower = null!, _txtNobodyLeft = null!;
    private Button _btnFight = null!, _btnCharacters = null!;
    private BankItemView _price = null!;
    private NotifBadge _upgradeNotification = null!;
    private Grid _characterLayout = null!, _lockCharacterLayout = null!;
    private SceneObject _lockPanel = null!, _elixirItem = null!, _frontMark = null!;
    private RivalsPanel _rivals = null!;
    private TeamHand _hand = null!;
    private CharacterSlotItem[] _characterSlots = null!;
    /// <summary>
    /// Holds the tiles of both grids, the eligible ones first and each group in the order of
    /// ShowCharacters. Searches that take from its front rely on this.
    /// </summary>
    private readonly List<CharacterItem> _characterItems = [];
    private SelectTeamPageData _data = null!;
    /// <summary>
    /// The lit place, which the next tapped animal takes. Null once no place is empty.
    /// </summary>
    private CharacterSlotItem? _selectedSlot;
    /// <summary>
    /// _choseSlot holds from a tap on a place until the next place is lit by itself; _hasArranged
    /// is set by the first swap. Either one keeps PutProtectorInFront from moving anybody.
    /// </summary>
    private bool _isSubmitting, _choseSlot, _hasArranged;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static SelectTeamPage? Instance => NavigationController.FindOpen<SelectTeamPage>();

    /// <summary>Whether the player can begin to choose.</summary>
    public bool IsReady { get; private set; }

    public Button FightButton => _btnFight;

    /// <summary>To the heroes, who may grow before they fight.</summary>
    public Button CharactersButton => _btnCharacters;

    /// <summary>
    /// False before Init has seated the team, after the page is disabled, and while
    /// ConfirmSelectionAsync waits for an answer. Each handler that changes the team asks this
    /// first.
    /// </summary>
    private bool IsEditable => IsReady && !_isSubmitting;

    public override void Init()
    {
        _data = Data;
        _isSubmitting = false;
        // Without OnReadyCompletedAsync the button only confirms the team and leads back, so it is
        // labelled as saving and loses its icon.
        if (_data is { IsExternal: true, OnReadyCompletedAsync: null }) (_btnFight.Text, _btnFight.Icon) = (DynamicTexts.GetText("Arena_SaveTeam"), null);
        HudData!.ShowCampaignEnergy = _data.LevelType == LevelType.Campaign;
        ShowCharacters();
        ShowRivals();
        var standsEmpty = SetCharacterSlots();
        // Set before the automatic filling, which goes through IsEditable and would otherwise do
        // nothing.
        IsReady = true;
        if (standsEmpty) FillCharacterSlotsAutomatically();
        _elixirItem.Shown = _data.Kind.TakesElixir;
        SetTeamPower();
        if (_elixirItem.Shown && ChosenElixir.IsUnlocked && !GameConfigs.Instance.HasTower) TellOfPotions().Go();
    }

    /// <summary>
    /// Has to run after ShowCharacters, which decides whether the text of conditions is shown, and
    /// before SetTeamPower, which compares teams only while the panel is shown.
    /// </summary>
    private void ShowRivals()
    {
        // Beside the energy there is room for one of both.
        _rivals.Object.Shown = _data.Kind.ShowsRivals && !(HudData!.ShowCampaignEnergy && _txtCharacterType.Object.Shown);
        if (!_rivals.Object.Shown) return;
        _txtCharacterType.Left = BesideRivals;
        if (_data.Rival is { } rival) _rivals.SetRival(rival);
        else _rivals.SetRivals(_data.GetLevel(), LostTry.Find(_data.LevelType, _data.EventSeason?.Id ?? _data.Challenge?.Id ?? _data.Campaign?.Id, _data.LevelId));
    }

    private Task TellOfPotions() => Introductions.TellOnce(TutorialType.PotionTutorial, this, "Goat", DynamicTexts.GetText("PotionTutorial1"));

    /// <summary>Fills the empty places with the strongest who are left; of these whoever holds the front best stands foremost.</summary>
    public void FillCharacterSlotsAutomatically()
    {
        if (!IsEditable) return;
        var free = _characterSlots.Count(slot => slot.IsEmpty);
        // Take comes before the sorting: the tiles already stand by power, so it picks who comes,
        // and the sorting only settles who stands where. With 2 free places and powers 90, 80 and
        // 70, the first two come; if the one with 80 holds the front better, he is placed first.
        // The array is needed because OnCharacterSelect hides tiles, which the filter reads.
        foreach (var tile in _characterItems.Where(tile => tile is { DynamicData: not null, Data.RequiresVisualUpdate: false, Object.Shown: true }).Take(free)
            .OrderByDescending(static tile => CharacterUtility.CalculateFront(tile.Data, tile.DynamicData)).ToArray()) OnCharacterSelect(tile);
    }

    public override void RequestNavigateBack() => LeaveWith(base.RequestNavigateBack).Go();

    public override void RequestNavigateHome() => LeaveWith(base.RequestNavigateHome).Go();

    protected override void Created()
    {
        base.Created();
        _btnFight.Tapped += NavigateToBattle;
        _btnCharacters.Runs(ShowSelectedCharacters, Actions);
        // The buttons are given in the order of _characterSlots, so a place is an index into that
        // array in all three functions. The first yields nobody while the page can't be edited,
        // and for a guest, who has no tile; the second rules out a guest's place.
        _hand.Serve([.. _characterSlots.Select(static slot => slot.SelectButton)], place => IsEditable ? _characterSlots[place].CharacterItem?.Data : null, place => !_characterSlots[place].IsGuest, SwapPlaces);
        _rivals.HelpWanted += animal =>
        {
            if (IsEditable && FindCharacterItem(animal.Id) is { } tile) ShowUpgradePage(tile).Go();
        };
    }

    /// <summary>What a level costs may come after the page.</summary>
    protected override void Enabled()
    {
        base.Enabled();
        Listen<CampaignEnergyUpdated>(_ =>
        {
            // The event may arrive before Init has set _data, which UpdateReadyButton reads.
            if (IsReady) UpdateReadyButton();
        });
    }

    protected override void Disabled()
    {
        base.Disabled();
        IsReady = false;
    }

    private void ShowCharacters()
    {
        var level = _data.GetLevel();
        // The order is: those who can join, then the player's own from strong to weak, then the
        // rest. The lookup keeps that order within the eligible and the ineligible.
        var all = CharacterCollection.Instance.GetUserCharacters()
            .Where(data => !StageTeamUtility.IsGuest(level, data.Id) && _data.CanDisplayCharacter(data))
            .Select(data => (Data: data, Owned: UserCharacterCollection.Instance.GetUserCharacterData(data.Id)))
            // First whoever waits for a word from the player.
            .OrderByDescending(entry => CharacterItem.Joins(entry.Data, entry.Owned)).ThenBy(entry => entry.Owned is null).ThenByDescending(entry => entry.Owned is null ? 0 : CharacterUtility.CalculatePower(entry.Data, entry.Owned))
            .ToLookup(entry => _data.AllowsCharacter(entry.Data, entry.Owned));
        _characterItems.Clear();
        Fill(_characterLayout, eligible: true);
        Fill(_lockCharacterLayout, eligible: false);
        // A lookup gives an empty sequence for a key that it lacks, so this also holds when
        // everybody is eligible.
        _lockPanel.Shown = all[false].Any();

        var conditions = _data.GetSelectionDescription();
        _txtCharacterType.Text = conditions;
        _txtCharacterType.Object.Shown = conditions.Length > 0;

        void Fill(Grid grid, bool eligible) => grid.Fill<CharacterItem, (CharacterData Data, CharacterDynamicData? Owned)>(all[eligible], (tile, entry) =>
        {
            tile.SetItemData(entry.Data, entry.Owned, OnCharacterSelect);
            // An animal that isn't owned keeps what SetItemData wrote, so the word that he can
            // join isn't overwritten.
            if (entry.Owned is not null) tile.SetEligibility(eligible);
            _characterItems.Add(tile);
        });
    }

    /// <returns>Whether nobody stood ready. Only in his first tale, where he learns it, the player begins with nobody.</returns>
    private bool SetCharacterSlots()
    {
        // Every place is emptied first, which also clears the mark of an earlier guest. Guests
        // come next, because Seat fills only places that are still empty and so goes around them.
        foreach (var slot in _characterSlots) slot.SetItemData(null, OnSlotItemSelect);
        foreach (var guest in StageTeamUtility.GetGuests(_data.GetLevel()))
            Array.Find(_characterSlots, slot => slot.SlotId == guest.SlotId)?.SetGuestData(guest);

        // A team already in the page's data goes before the saved one. SetTeamPower writes it
        // there, so a second Init with the same data brings back the latest choice. An external
        // selection never reads a saved team.
        Seat(_data.SelectedCharacters ?? (_data.IsExternal ? null : UserProfile.Instance.GetGroupCharacters(_data.GetMatchId())));
        var standsEmpty = _data is { IsExternal: false, SelectedCharacters: null } && _data.GetMatchId() != LevelCollection.Instance.GetCampaign(0)?.Id
            && _characterSlots.All(static slot => slot.CharacterItem is null);
        // Where others than levels wait, nobody comes with an empty bench either.
        standsEmpty |= _data is { IsExternal: true, SelectedCharacters: null or { Count: 0 } };
        // standsEmpty stays true even if this seats somebody, so that Init fills the places that
        // are still free.
        if (standsEmpty) Seat(FindTeamOfTales());
        // For whoever has just joined a free place is taken by itself: by him, or by somebody stronger who was left out.
        if (!_data.IsExternal)
        {
            var left = _characterItems.Where(tile => tile is { DynamicData: not null, Data.RequiresVisualUpdate: false, Object.Shown: true } && _data.AllowsCharacter(tile.Data, tile.DynamicData)).ToArray();
            // As many are taken as there are newcomers, but from the strongest on. With 90, 80 and
            // 50 left over and only the 50 new, one place is filled, and the 90 gets it.
            foreach (var strongest in left.Take(left.Count(static tile => !tile.DynamicData!.UserInteracted)))
                if (GetFirstEmptySlot() is { } free) Put(strongest, free);
        }
        SelectFirstEmptySlot();
        return standsEmpty;

        void Seat(List<CharacterPointerId>? team)
        {
            foreach (var slot in _characterSlots.Where(static slot => slot.IsEmpty))
            {
                var id = team?.Find(pointer => pointer.SlotId == slot.SlotId)?.CharacterId;
                // Asking for a shown tile keeps an animal from standing twice: if a team names him
                // for places 1 and 3, Put hides his tile at place 1 and place 3 stays empty.
                if (FindCharacterItem(id) is { Object.Shown: true } tile && _data.AllowsCharacter(tile.Data, tile.DynamicData)) Put(tile, slot);
            }
        }
    }

    /// <summary>The team of the last tale in which the player has fought.</summary>
    public static List<CharacterPointerId>? FindTeamOfTales() => LevelCollection.Instance.Campaigns?
        .Select(static tale => UserProfile.Instance.GetGroupCharacters(tale.Id ?? "")).LastOrDefault(static team => team is { Count: > 0 });

    private void OnCharacterSelect(CharacterItem tile)
    {
        if (!IsEditable) return;
        // Whoever isn't owned or needs an update can't be placed, so the tap leads to his own page
        // instead.
        if (tile.DynamicData is null || tile.Data.RequiresVisualUpdate) ShowUpgradePage(tile).Go();
        else if (!_data.AllowsCharacter(tile.Data, tile.DynamicData)) OverlayScreen.Instance.ShowError(_data.GetSelectionDescription());
        else if ((_selectedSlot ?? GetFirstEmptySlot()) is { } place)
        {
            Put(tile, place);
            // Has to come before SelectFirstEmptySlot, which sets _choseSlot back to false.
            if (!_choseSlot && !_hasArranged) PutProtectorInFront(place);
            SelectFirstEmptySlot();
            SetTeamPower();
        }
        else OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("TeamIsFull"));
    }

    private void OnSlotItemSelect(CharacterSlotItem slot)
    {
        if (!IsEditable) return;
        // The tile is shown again before the place is cleared, since clearing drops the link to
        // it, and before Select, which lights the place only if somebody is left.
        if (slot.CharacterItem is { } tile) tile.Object.Shown = true;
        else if (_txtNobodyLeft.Object.Shown) OverlayScreen.Instance.ShowMessage(_txtNobodyLeft.Text);
        slot.SetItemData(null, OnSlotItemSelect);
        Select(slot);
        _choseSlot = true;
        SetTeamPower();
    }

    private void SwapPlaces(int from, int to)
    {
        if (!IsEditable) return;
        // Both are read before either place is written. The tiles stay hidden, as both animals
        // remain in the team; if the target was empty, the place that he left becomes empty.
        var (tile, other) = (_characterSlots[from].CharacterItem, _characterSlots[to].CharacterItem);
        _characterSlots[to].SetItemData(tile, OnSlotItemSelect);
        _characterSlots[from].SetItemData(other, OnSlotItemSelect);
        _hasArranged = true;
        SelectFirstEmptySlot();
        SetTeamPower();
    }

    private void Put(CharacterItem tile, CharacterSlotItem slot)
    {
        // Expects an empty place: the tile of somebody already standing there would not be shown
        // again.
        tile.Object.Shown = false;
        slot.SetItemData(tile, OnSlotItemSelect);
    }

    // Who doesn't care for places shall not lose because of them: the foremost is hit first.
    private void PutProtectorInFront(CharacterSlotItem place)
    {
        // Only the animal just placed can move forward. If 0 holds a non-protector and a protector
        // lands on 2, they change places; a guest or a protector in front stays, and so does
        // everyone when the front is empty.
        if (_characterSlots[0] is not { CharacterItem: { } first } front || first.Data.IsProtector || place.CharacterItem is not { Data.IsProtector: true } tile) return;
        front.SetItemData(tile, OnSlotItemSelect);
        place.SetItemData(first, OnSlotItemSelect);
    }

    /// <summary>
    /// Looks at the eligible grid alone, so the locked animals below don't count as left.
    /// </summary>
    private bool IsAnybodyLeft => _characterLayout.Object.Children.Any(static tile => tile.Shown);

    private void SelectFirstEmptySlot()
    {
        _choseSlot = false;
        Select(GetFirstEmptySlot());
    }

    private CharacterSlotItem? GetFirstEmptySlot() => Array.Find(_characterSlots, static slot => slot.IsEmpty);

    private CharacterItem? FindCharacterItem(string? id) => _characterItems.Find(tile => tile.Data.Id == id);

    /// <summary>Everybody on a place of the player's own.</summary>
    private List<CharacterPointerId> GetSelectedCharacters() =>
        [.. _characterSlots.Where(slot => slot.CharacterItem is not null).Select(slot => new CharacterPointerId { SlotId = slot.SlotId, CharacterId = slot.Data!.Id })];

    private void Select(CharacterSlotItem? slot)
    {
        _selectedSlot = slot;
        // A place that nobody can take asks for nobody.
        foreach (var each in _characterSlots) each.SetSelectionActive(each == slot && IsAnybodyLeft);
    }

    private void SetTeamPower()
    {
        // Guests add to the power because they have Data, but the rivals panel below gets only the
        // player's own animals, who have a tile.
        var power = _characterSlots.Where(slot => slot.Data is not null).Sum(slot => (long)CharacterUtility.CalculatePower(slot.Data!, slot.DynamicData));
        _txtTeamPower.Text = power.ToString("N0", CultureInfo.InvariantCulture);
        if (_rivals.Object.Shown) _rivals.Compare([.. _characterSlots.Select(static slot => slot.CharacterItem?.Data).OfType<CharacterData>()], (int)power);
        // A new list each time, stored before WeighRivals starts, which tells by the list itself
        // whether its team is still the current one.
        _data.SelectedCharacters = GetSelectedCharacters();
        if (_rivals.Object.Shown) WeighRivals(_data.SelectedCharacters, Showing).Go();
        _frontMark.Shown = !_characterSlots[0].IsEmpty;
        _txtNobodyLeft.Object.Shown = !IsAnybodyLeft && _data.SelectedCharacters.Count > 0;
        UpdateReadyButton();
        UpdateCharactersButton();
    }

    /// <summary>Says how hard it will be with this team, as the map does.</summary>
    private async Task WeighRivals(List<CharacterPointerId> team, CancellationToken showing)
    {
        // No forecast is tried without a level, or where no battle can be built from the team or a
        // fault is found in it.
        if (_data.GetLevel() is not { } level || GameplayDataBuilder.Build(team, level, _data.LevelId) is not { } battle || BattleInput.FindFault(battle) is not null) return;
        // The test compares references, so it turns false as soon as SetTeamPower has stored a
        // newer list. Without a result the panel keeps what it shows.
        if (await Prospects.Weigh(battle, () => _data.SelectedCharacters == team, showing) is { } lost) _rivals.Judge(lost);
    }

    private void UpdateReadyButton()
    {
        _price.SetItem(_data.Kind.GetPrice(_data));
        var team = GetSelectedCharacters();
        // Outside live kinds an external team needs the exact number, so 2 of 3 leaves the button
        // unusable, while 0 asks for none. A live kind skips this, and ConfirmSelectionAsync names
        // the wrong number after the tap.
        _btnFight.Usable = IsEditable && !_isStartingBattle && _data.MeetsSelection(team)
            && (!_data.IsExternal || _data.Kind.IsLive || _data.RequiredCharacterCount == 0 || team.Count == _data.RequiredCharacterCount);
    }

    private void UpdateCharactersButton()
    {
        _btnCharacters.Object.Shown = NavigationController.Instance.CanOpen(UIViewName.CharactersPage);
        _btnCharacters.Usable = IsEditable && GetSelectedCharacters().Count > 0;
        // Counts only animals with a tile, so a guest who could be upgraded adds nothing to the
        // badge.
        _upgradeNotification.Show(_characterSlots.Count(slot => slot.CharacterItem is not null && UserCharacterCollection.Instance.IsUpgradeReadyForCharacter(slot.DynamicData)));
    }

    /// <summary>From there the player may go home, and this page isn't asked again.</summary>
    private async Task ShowSelectedCharacters()
    {
        if (IsEditable && GetSelectedCharacters() is { Count: > 0 } team && await SaveSelectedCharacters())
            NavigationController.Instance.NavigateToView(UIViewName.CharactersPage, new CharactersPageData([.. team.Select(pointer => pointer.CharacterId!)]));
    }

    private async Task ShowUpgradePage(CharacterItem tile)
    {
        if (!NavigationController.Instance.CanOpen(UIViewName.UpgradePage)) OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText<BankItem>(tile.Data.ShardId, "$_Desc"), stayDuration: 3.5);
        else if (await SaveSelectedCharacters()) NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(tile.Data, tile.DynamicData));
    }

    private async Task LeaveWith(Action leave)
    {
        // While the page can't be edited, back and home do nothing, so nobody leaves in the middle
        // of a confirmation.
        if (IsEditable && await SaveSelectedCharacters()) leave();
    }

    /// <summary>Keeps the team on both sides, where it has changed. False leaves the player on the page.</summary>
    private async Task<bool> SaveSelectedCharacters()
    {
        var group = _data.GetMatchId();
        var team = StageTeamUtility.Keep(_data.GetLevel(), UserProfile.Instance.GetGroupCharacters(group), GetSelectedCharacters());
        var all = UserCharacterCollection.Instance;
        // An external team isn't saved under a group here. An unchanged team is still sent while
        // any animal carries a notification, since GreetEverybody runs only after a successful
        // answer.
        if (_data.IsExternal || (UserProfile.Instance.IsSameCharacters(group, team) && !all.IsNotifExistForAnyCharacter())) return true;
        // The server comes first: on a failure, or with no answer, the local team stays as it was
        // and the callers don't navigate.
        if (await Orders.Tell(RemoteCalls.SetCharacters, new SetCharacterDTO(group, team), CallType.ForceCancel, Showing) is not { IsSuccessful: true }) return false;
        all.GreetEverybody();
        UserProfile.Instance.SetCharacters(group, team);
        return true;
    }
}

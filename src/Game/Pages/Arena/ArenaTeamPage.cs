/*
 * Lets the player put together his attacking or defending team and then saves it or starts the
 * battle. LoadAsync takes the team from the arena's state, sorts the owned animals and prepares
 * _way, which holds what happens on saving. Add, Remove and Fill change only _selected and then
 * call Render, which derives the tiles, the sums and the buttons from it. Nothing leaves the page
 * before SaveAsync passes the team to _way.
 */
using Cowbell.Game.App.Hud;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Arena;

/// <param name="Role">For what the team is: <see cref="ArenaService.Attack"/> or <see cref="ArenaService.Defense"/>.</param>
/// <param name="OpponentID">Whom it attacks at once, or nobody.</param>
public sealed record ArenaTeamPageData(string Role, string? OpponentID = null, string? SelectionVersion = null);

/// <summary>The arena's own changing room. `game_configs.json` can have teams chosen here instead of on the page of all other battles.</summary>
public sealed class ArenaTeamPage : UIView<ArenaTeamPageData>
{
    /// <summary>
    /// The index is the slot, and null is a free place. Removing an animal leaves a gap and moves
    /// no other.
    /// </summary>
    private readonly CharacterDynamicData?[] _selected = new CharacterDynamicData?[ArenaService.TeamSize];
    private Label _stats = null!, _cost = null!;
    private Grid _ownedContent = null!;
    private ArenaTeamSlot[] _slots = null!;
    private SceneObject _sleeper = null!;
    private Button _save = null!, _fill = null!;
    private List<CharacterDynamicData> _owned = [];
    /// <summary>
    /// Null until a state has come; until then SaveAsync does nothing.
    /// </summary>
    private SelectTeamPageData? _way;

    /// <summary>
    /// Opened without data, the page edits the defence.
    /// </summary>
    private ArenaTeamPageData Input => DataOrDefault ?? new ArenaTeamPageData(ArenaService.Defense);

    public override void Init()
    {
        HudController.Instance.SetHudTitle(this, Input.Role == ArenaService.Defense ? DynamicTexts.GetText("Arena_DefenseTeam") : DynamicTexts.GetText("Arena_AttackTeam"));
        _save.Text = Input.OpponentID is null ? DynamicTexts.GetText("Arena_SaveTeam") : DynamicTexts.GetText("Arena_StartBattle");
        Render();
        LoadAsync(Showing).Go();
    }

    protected override void Created()
    {
        base.Created();
        // The save runs through Actions, and Add, Remove and Fill ask Actions.IsRunning, so the
        // team can't change under a running save.
        _save.Runs(SaveAsync, Actions);
        _fill.Tapped += Fill;
    }

    private async Task LoadAsync(CancellationToken showing)
    {
        var state = (await ArenaService.Instance.RefreshStateAsync(showing)).Result;
        if (showing.IsCancellationRequested) return;
        if (state is null)
        {
            _cost.Text = DynamicTexts.GetText("Arena_Unavailable");
            return;
        }
        var isDefense = Input.Role == ArenaService.Defense;
        var team = isDefense ? state.DefenseTeam : state.AttackTeam;
        // A start whose answer got lost is the same one at the next press.
        _way = isDefense ? ArenaUIUtility.CreateDefenseSelectionData(team) : new ArenaAttackSelection(Input.OpponentID, Input.SelectionVersion).CreateData(team);
        // The strongest come first, and Fill relies on this order.
        _owned = [.. (UserCharacterCollection.Instance.Characters ?? []).Where(static animal => animal.GetCharacterData() is { IsBotOnly: false, RequiresVisualUpdate: false })
            .OrderByDescending(static animal => CharacterUtility.CalculatePower(animal.GetCharacterData()!, animal))];
        // A member of the saved team who isn't among the animals kept above leaves his slot free.
        for (var slot = 0; slot < _selected.Length; slot++) _selected[slot] = _owned.Find(animal => animal.Id == team?.Find(member => member.SlotId == slot)?.CharacterId);
        Render();
    }

    private void Render()
    {
        var chosen = _selected.OfType<CharacterDynamicData>().ToList();
        for (var slot = 0; slot < _slots.Length; slot++) _slots[slot].SetItemData(_selected[slot], slot, Remove);
        _ownedContent.Fill<ArenaCharacterItem, CharacterDynamicData>(_owned, (tile, animal) => tile.SetItemData(animal, -1, Add, isSelected: chosen.Contains(animal)));
        _stats.Text = DynamicTexts.GetText("Arena_TeamStats").WithParams($"{chosen.Count}", ArenaUIUtility.Number(chosen.Sum(static animal => CharacterUtility.CalculatePower(animal.GetCharacterData()!, animal))));
        // No opponent means that only a team is saved, which shows no cost. Otherwise the state's
        // cost is shown, or the text for a charge where it names none.
        _cost.Text = Input.OpponentID is null ? ""
            : ArenaService.Instance.State?.Cost is { } cost ? DynamicTexts.GetText("Arena_PaidCost").WithParams(ArenaUIUtility.Number(cost.Value)) : DynamicTexts.GetText("Arena_ChargeCost");
        _sleeper.Shown = Sleeper.IsIdle(chosen.Select(static animal => animal.Id));
        (_fill.Usable, _save.Usable) = (_owned.Count > 0, chosen.Count == _selected.Length);
    }

    private void Add(ArenaCharacterItem tile)
    {
        // The first free slot is taken. A full team, or an animal that already has a slot, leaves
        // everything as it is.
        if (Actions.IsRunning || Array.IndexOf(_selected, null) is not (>= 0 and var free) || Array.IndexOf(_selected, tile.Character) >= 0) return;
        _selected[free] = tile.Character;
        Render();
    }

    private void Remove(ArenaCharacterItem slot)
    {
        if (Actions.IsRunning) return;
        _selected[slot.Slot] = null;
        Render();
    }

    /// <summary>The strongest who are left take the free places.</summary>
    private void Fill()
    {
        if (Actions.IsRunning) return;
        // The candidates are fixed before the first slot is filled. With A and C chosen around one
        // gap and A, B, C, D owned, B takes the gap, and D finds no free place and is passed over.
        foreach (var animal in _owned.Except(_selected.OfType<CharacterDynamicData>()).ToArray())
            if (Array.IndexOf(_selected, null) is >= 0 and var free) _selected[free] = animal;
        Render();
    }

    private async Task SaveAsync()
    {
        // Kept from the start, so that the checks after the wait ask about the showing in which
        // the save began.
        var showing = Showing;
        if (_way is not { OnReadyAsync: { } ready }) return;
        using (NavigationController.Instance.Stay(showing))
        {
            // No slot can be null here, since Render makes the button usable only with a full
            // team.
            var team = _selected.Select(static (animal, slot) => new CharacterPointerId { CharacterId = animal!.Id, SlotId = slot + 1 }).ToList();
            // A refusal ends the save but keeps the page and the choice, so the player can try
            // again.
            if (!await ready(team, showing) || showing.IsCancellationRequested) return;
        }
        // Reached only after the hold on the navigation has been released. Where _way names no
        // next step, the page goes back.
        if (_way.OnReadyCompletedAsync is { } leadOn) await leadOn();
        else await NavigationController.Instance.NavigateBack();
    }
}

/*
 * Takes the chosen team from a tap on the fight button to whatever waits for it. NavigateToBattle
 * lets one start run at a time and frees the buttons when it ends. NavigateToBattleAsync then
 * parts two ways: an external selection goes to the callbacks in the page's data, while a level's
 * team is saved, checked for being empty, perhaps commented on by the adviser, and led into the
 * battle. Each step that fails or is declined returns early and leaves the page open.
 */
using Cowbell.Game.Matches;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Team;

// From the fight button into the battle. Whatever goes wrong on the way, the player is back on a page that can be used.
public sealed partial class SelectTeamPage
{
    private const int FullTeam = StageTeamUtility.SelectableSlots;
    private const string Adviser = "Goat";

    private bool _isStartingBattle;

    private void NavigateToBattle()
    {
        // A second tap during a start does nothing, because _isStartingBattle is set before the
        // first await in Start.
        if (!_isStartingBattle && IsEditable && _data.MeetsSelection(GetSelectedCharacters())) Start().Go();

        async Task Start()
        {
            _isStartingBattle = true;
            UpdateReadyButton();
            try { await NavigateToBattleAsync(); }
            finally
            {
                _isStartingBattle = false;
                // The page may have been closed during the await; Disabled has then set IsReady to
                // false, and the buttons are left alone.
                if (Active && IsReady)
                {
                    UpdateReadyButton();
                    UpdateCharactersButton();
                }
            }
        }
    }

    private async Task NavigateToBattleAsync()
    {
        var data = _data;
        if (data.IsExternal)
        {
            if (!await ConfirmSelectionAsync(data)) return;
            if (data.OnReadyCompletedAsync is { } leadOn) await leadOn();
            else await NavigationController.Instance.NavigateBack();
            return;
        }
        if (data.GetLevel() is null)
        {
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("LevelIsGone"));
            return;
        }
        if (!await SaveSelectedCharacters()) return;
        // This reads the team that SaveSelectedCharacters has just stored, so it has to follow the
        // save. An empty team may still fight where the level brings a guest.
        if (UserProfile.Instance.GetGroupCharacters(data.GetMatchId()) is not { Count: > 0 } && StageTeamUtility.GetGuests(data.GetLevel()).Count == 0)
        {
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("CharacterNotSelectedError"));
            return;
        }
        if (!await ShowDeckWarning()) await BattleStart.Begin(data, instead: this);
    }

    private async Task<bool> ConfirmSelectionAsync(SelectTeamPageData data)
    {
        var (team, token) = (GetSelectedCharacters(), Showing);
        // A count of 0 asks for no fixed size. With 5 required, a team of 4 ends here, and only a
        // live kind says why.
        if (data.RequiredCharacterCount >= 1 && team.Count != data.RequiredCharacterCount)
        {
            if (data.Kind.IsLive) OverlayScreen.Instance.ShowError(DynamicTexts.GetText("Blitz_Team_SelectFive"));
            return false;
        }
        using var stay = NavigationController.Instance.Stay(token);
        _isSubmitting = true;
        UpdateReadyButton();
        UpdateCharactersButton();
        try
        {
            if (!await data.OnReadyAsync!(team, token) || token.IsCancellationRequested) return false;
            // The team is kept and reported only after OnReadyAsync has agreed and the page is
            // still showing.
            data.SelectedCharacters = team;
            Callback?.Invoke(team);
            return true;
        }
        catch (OperationCanceledException) when (token.IsCancellationRequested)
        {
            return false;
        }
        finally
        {
            _isSubmitting = false;
        }
    }

    /// <summary>Says once in a run that somebody else could come along. True stops the start: the player may want to think.</summary>
    private async Task<bool> ShowDeckWarning()
    {
        var level = _data.GetLevel();
        // Whoever would say it has to be a friend already.
        if (UserCharacterCollection.Instance.GetUserCharacterData(Adviser) is null || Advice.Instance.IsGiven || !_data.Kind.AdvisesFullTeam || StageTeamUtility.GetGuests(level).Count > 0) return false;
        var size = UserProfile.Instance.GetGroupCharacters(_data.GetMatchId())?.Count ?? 0;
        var eligible = UserCharacterCollection.Instance.Characters?.Count(owned => owned.GetCharacterData() is { } data && _data.AllowsCharacter(data, owned)) ?? 0;
        // With 2 in the team and 2 eligible nobody is missing, so nothing is said; with 2 and 3 it
        // is, as long as 2 is below FullTeam.
        if (size >= FullTeam || size >= eligible) return false;
        // Set before the talk is awaited, so the next tap on the fight button passes the check
        // above and starts the battle.
        Advice.Instance.IsGiven = true;
        await DialogController.Instance.TellAsync(Adviser, DynamicTexts.GetText("DeckWarning"), Showing, onRight: true);
        return true;
    }

    /// <summary>Outlives the page, which is made anew before every battle.</summary>
    private sealed class Advice : SceneSingleton<Advice>
    {
        public bool IsGiven { get; set; }
    }
}

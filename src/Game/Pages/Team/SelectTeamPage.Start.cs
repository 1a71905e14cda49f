using Cowbell.Game.App;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Pages.Team;

// From the fight button into the battle. Whatever goes wrong on the way, the player is back on a page that can be used.
public sealed partial class SelectTeamPage
{
    private const int FullTeam = StageTeamUtility.SelectableSlots;

    private bool _isStartingBattle, _warningShowed;
    private string? _battleId;
    private EventStartRequest? _eventStartRequest;

    private void NavigateToBattle()
    {
        if (!_isStartingBattle && IsEditable && _data.MeetsSelection(GetSelectedCharacters())) Start().Go();

        async Task Start()
        {
            _isStartingBattle = true;
            UpdateReadyButton();
            try { await NavigateToBattleAsync(); }
            finally
            {
                _isStartingBattle = false;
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
        // The server would take its price first.
        if (data.GetLevel() is null)
        {
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("LevelIsGone"));
            return;
        }
        if (!await SaveSelectedCharacters()) return;
        if (UserProfile.Instance.GetGroupCharacters(data.GetMatchId()) is not { Count: > 0 } && StageTeamUtility.GetGuests(data.GetLevel()).Count == 0)
        {
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("CharacterNotSelectedError"));
            return;
        }
        if (await ShowDeckWarning() || !await SendLevelStartRequest()) return;
        await Open(GenerateGameplayData());
    }

    private static async Task Open(GameplayData? input)
    {
        if (input is null)
        {
            OverlayScreen.Instance.ShowError(DynamicTexts.GetText("LevelIsGone"));
            return;
        }
        var navigation = NavigationController.Instance;
        using var curtain = OverlayScreen.Instance.ShowLoading(CancellationToken.None);
        VibrationController.Instance.PlayHeavyVibrate();
        await navigation.NavigateBack();
        if (await navigation.NavigateToViewAsync(UIViewName.GameplayScreen, input)) await navigation.CurrentView!.WaitUntilStartAnimCompleted();
    }

    private async Task<bool> ConfirmSelectionAsync(SelectTeamPageData data)
    {
        var (team, token) = (GetSelectedCharacters(), Showing);
        if (data.RequiredCharacterCount >= 1 && team.Count != data.RequiredCharacterCount)
        {
            if (data.LevelType == LevelType.Online) OverlayScreen.Instance.ShowError(DynamicTexts.GetText("Blitz_Team_SelectFive"));
            return false;
        }
        using var stay = NavigationController.Instance.Stay(token);
        _isSubmitting = true;
        UpdateReadyButton();
        UpdateCharactersButton();
        try
        {
            if (!await data.OnReadyAsync!(team, token) || token.IsCancellationRequested) return false;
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

    /// <summary>Says once that somebody else could come along. True stops the start: the player may want to think.</summary>
    private async Task<bool> ShowDeckWarning()
    {
        var level = _data.GetLevel();
        if (_warningShowed || _data.LevelType == LevelType.Event || StageTeamUtility.GetGuests(level).Count > 0) return false;
        var size = UserProfile.Instance.GetGroupCharacters(_data.GetMatchId())?.Count ?? 0;
        var eligible = UserCharacterCollection.Instance.Characters?.Count(owned => owned.GetCharacterData() is { } data && _data.AllowsCharacter(data, owned)) ?? 0;
        if (size >= FullTeam || size >= eligible) return false;
        _warningShowed = true;
        await DialogController.Instance.TellAsync(new DialogMessageData
        {
            Type = DialogType.StoryDialog, Message = DynamicTexts.GetText("DeckWarning"), CharacterId = "Goat", HighlightBackground = true, ReverseScale = true,
        }, Showing);
        return true;
    }

    private Task<bool> SendLevelStartRequest() => _data.LevelType switch
    {
        LevelType.Campaign => SendCampaignStartRequest(new CampaignMission(_data.Campaign!, _data.LevelId)),
        LevelType.Challenge => SendChallengeStartRequest(_data.Challenge!),
        LevelType.Event => SendEventStartRequest(_data.EventSeason!),
        _ => throw new InvalidOperationException($"A level of the type {_data.LevelType} can't be begun from here."),
    };

    private async Task<bool> SendCampaignStartRequest(CampaignMission mission)
    {
        var energy = CampaignEnergyController.Instance;
        if (CampaignEnergyNavigation.TryOpenBlocker(energy.GetStartBlocker(mission.CampaignId, mission.Level), mission)) return false;
        var response = await energy.StartCampaignLevelAsync(mission.CampaignId, mission.Level);
        if (response is { IsSuccessful: true, Result: { } started }) return Begin(started.BattleId, started.Characters);
        CampaignEnergyNavigation.HandleError(CampaignEnergyErrorKey.Get(response), mission);
        return false;
    }

    private async Task<bool> SendChallengeStartRequest(ChallengeData challenge)
    {
        var response = await NetworkCaller.Invoke(ServerRPC.SetChallengeLevelStarted, new LevelStartRequest(challenge.Id, _data.LevelId), CallType.ForceCancel);
        if (response is not { IsSuccessful: true, Result: { } started }) return false;
        if (started.UserChallenge is { } progress) UserProfile.Instance.UpdateUserChallenge(challenge.Id, progress);
        return Begin(null, started.Characters);
    }

    /// <summary>A start whose answer got lost is asked for again, not begun a second time.</summary>
    private async Task<bool> SendEventStartRequest(EventSeasonData season)
    {
        _eventStartRequest ??= new EventStartRequest { Season = season.Id, Level = _data.LevelId, RequestId = Guid.NewGuid().ToString("D") };
        var (player, token) = (GameServerManager.Instance.User?.UserId, Showing);
        var response = await NetworkCaller.Invoke(ServerRPC.StartEvent, _eventStartRequest, CallType.ForceCancel, token);
        return response is { IsSuccessful: true, Result: { } started } && !token.IsCancellationRequested && player == GameServerManager.Instance.User?.UserId
            && Begin(started.BattleId, started.Characters);
    }

    /// <summary>The server's word counts, also about who fights.</summary>
    private bool Begin(string? battleId, List<CharacterPointerId>? team)
    {
        _battleId = battleId;
        if (team is not null) UserProfile.Instance.SetCharacters(_data.GetMatchId(), team);
        return true;
    }

    private GameplayData? GenerateGameplayData()
    {
        try
        {
            var input = _data.LevelType switch
            {
                LevelType.Event => GameplayDataBuilder.Build(_data.EventSeason!, _data.LevelId, _battleId!),
                LevelType.Challenge => GameplayDataBuilder.Build(_data.Challenge, _data.LevelId, 0),
                _ => GameplayDataBuilder.Build(_data.Campaign, _data.LevelId, 0),
            };
            if (input is not null) input.BattleId = _battleId;
            return input;
        }
        catch (InvalidOperationException error)
        {
            LogManager.LogError($"{_data.GetMatchId()} {_data.LevelId}: {error.Message}");
            return null;
        }
    }
}

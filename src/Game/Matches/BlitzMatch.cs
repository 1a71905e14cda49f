using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Services;
using Cowbell.Rules.Battle;

namespace Cowbell.Game.Matches;

/// <summary>A battle for points in a tournament. It begins in the tournament's lobby and leads back there; its result pages settle it.</summary>
public sealed class BlitzMatch : MatchKind
{
    public override LevelType Type => LevelType.Blitz;

    public override bool SettlesDefeats => true;

    /// <summary>The team rests, and its defeat costs points.</summary>
    public override bool IsPaidFor(GameplayData battle) => true;

    /// <summary>The player's team against somebody whom the server has offered, by the name that the server gave the battle.</summary>
    public static GameplayData BuildInput(BlitzStateResponse state, BlitzOpponent opponent, string? match, string? location)
    {
        var duel = new Duel(UserProfile.Instance.GetGameplayCharactersData(BlitzDefinition.TeamGroup), Duel.Line(opponent.Characters ?? []), Duel.SeedOf(match ?? ""));
        var input = duel.CreateInput();
        (input.LevelType, input.MatchId, input.BlitzMatchId, input.BattleId, input.LocationId) = (LevelType.Blitz, state.EventID, match, match, location);
        return input;
    }

    public override Task<bool> ShowResult(FinishGamePopUpData result) => result.IsHistoryReplay ? base.ShowResult(result) :
        Navigation.NavigateToViewAsync(result.State == GameResultState.Win ? UIViewName.BlitzWinPage : UIViewName.BlitzLosePage, result);

    public override Task SettleLate(FinishGamePopUpData end, OrderTerms terms) =>
        BlitzRewardController.Instance.FinishAsync(new BlitzMatchFinishRequest(end.MatchId, end.State == GameResultState.Win, end.BlitzMatchId, end.Moves), terms);

    /// <summary>Whoever gives up has lost, and the lobby shows it.</summary>
    protected override async Task<bool> MayGo(PauseGameData battle) =>
        await BlitzRewardController.Instance.FinishAsync(new BlitzMatchFinishRequest(battle.MatchId, Won: false, battle.BattleId, "")) is not null;

    protected override MissionTexts FindTexts(PauseGameData battle)
    {
        var tournament = BlitzDefinition.Instance.FindEventOf(battle.MatchId)?.Id;
        return new MissionTexts(Text($"Blitz_Title_{tournament}"), FirstOf(Text($"Blitz_Description_{tournament}"), Text($"Blitz_Subtitle_{tournament}")));
    }
}

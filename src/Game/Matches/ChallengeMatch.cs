/*
 * Opens a challenge's level on the server, reports its end, and finds the page and texts that
 * belong to it. The choice that Choose makes carries the challenge itself as far as Start.
 * Afterwards a battle brings only its match id, by which FindChallenge looks the challenge up
 * again. Report is reached through Tell in the base class.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Team;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Matches;

/// <summary>A level of a challenge, which can be fought a few times on its days.</summary>
public sealed class ChallengeMatch : MatchKind
{
    public override LevelType Type => LevelType.Challenge;

    public override bool TakesElixir => true;

    public override bool ShowsRivals => true;

    public override bool IsPaidFor(GameplayData battle) => true;

    /// <summary>What the team page needs for a level.</summary>
    public static SelectTeamPageData Choose(ChallengeData challenge, int level) => new() { LevelType = LevelType.Challenge, Challenge = challenge, LevelId = level };

    public override LevelData? FindLevel(SelectTeamPageData choice) => choice.Challenge?.GetLevel(choice.LevelId);

    /// <summary>
    /// The level isn't part of the key, so all levels of a challenge share one kept team.
    /// </summary>
    public override string GetTeamKey(SelectTeamPageData choice) => choice.Challenge?.Id ?? "";

    public override GameplayData? BuildInput(SelectTeamPageData choice) => GameplayDataBuilder.Build(choice.Challenge, choice.LevelId, 0);

    public override async Task<StartedMatch?> Start(SelectTeamPageData choice)
    {
        // Unlike FindLevel and GetTeamKey, this needs a challenge: without one, reading its Id
        // throws before anything is sent.
        var challenge = choice.Challenge!;
        var response = await Orders.Send(RemoteCalls.SetChallengeLevelStarted, new LevelStartRequest(challenge.Id, choice.LevelId), OrderTerms.Battle);
        if (response is not { Result: { } started }) return null;
        if (started.UserChallenge is { } progress) UserProfile.Instance.UpdateUserChallenge(challenge.Id, progress);
        return Opened(response, started.BattleId, started.Characters);
    }

    protected override Task<ApiResponse<LevelFinishResponse>?> Report(LevelFinishRequest request, OrderTerms terms) => Orders.Send(RemoteCalls.SetChallengeLevelFinished, request, terms);

    /// <summary>
    /// Null when the id matches no loaded challenge: then IsSearch and HasOpenedNext are false, and
    /// GoToMap stays put.
    /// </summary>
    protected override (int View, object Data)? FindMap(FinishGamePopUpData result) => FindChallenge(result.MatchId) is { } challenge ? (UIViewName.ChallengeLevelPage, challenge) : null;

    private static ChallengeData? FindChallenge(string? id) => ChallengeCollection.Instance.Challenges?.Find(known => known.Id == id);

    /// <summary>
    /// The base gives empty texts, which Describe replaces with those of the kind.
    /// </summary>
    protected override MissionTexts FindTexts(PauseGameData battle) =>
        FindChallenge(battle.MatchId) is { } challenge ? new MissionTexts(challenge.Title, challenge.Description) : base.FindTexts(battle);
}

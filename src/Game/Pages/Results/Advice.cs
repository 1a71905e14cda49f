using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Results;

/// <summary>What a player can do after a defeat, now and with what he has.</summary>
internal static class Advice
{
    public static string For(FinishGamePopUpData battle)
    {
        var wallet = UserWallet.Instance;
        var fighters = battle.Team.Select(static data => (Data: data, Own: UserCharacterCollection.Instance.GetUserCharacterData(data.Id))).Where(static fighter => fighter.Own is not null).ToArray();
        if (FindIdle(battle) is { } idle) return DynamicTexts.GetText("LoseAdvice_Idle").WithParam(idle.Name);
        if (Name((_, own) => Growth.CanTrain(own, wallet).IsOpen) is { } hungry) return DynamicTexts.GetText("LoseAdvice_Feed").WithParam(hungry);
        if (Name(static (data, own) => GearSlot.AllOf(data, own).Any(static slot => slot is { IsAtHand: true, IsTooEarly: false })) is { } bare)
            return DynamicTexts.GetText("LoseAdvice_Dress").WithParam(bare);
        if (Name((data, own) => Array.Exists(data.Cards, card => Growth.CanImprove(own, card, wallet).IsOpen)) is { } learner) return DynamicTexts.GetText("LoseAdvice_Card").WithParam(learner);
        return battle is { LevelType: LevelType.Campaign, LevelId: > 0 } ? DynamicTexts.GetText("LoseAdvice_Earlier") : DynamicTexts.GetText("LoseAdvice_Order");

        string? Name(Func<CharacterData, CharacterDynamicData, bool> can) => Array.Find(fighters, fighter => can(fighter.Data, fighter.Own!)).Data?.Name;
    }

    /// <summary>Somebody who could have come along into a level of a tale.</summary>
    private static CharacterData? FindIdle(FinishGamePopUpData battle)
    {
        if (battle.LevelType != LevelType.Campaign || battle.Team.Count >= StageTeamUtility.SelectableSlots || LevelCollection.Instance.GetCampaign(battle.MatchId) is not { } campaign) return null;
        var choice = CampaignMatch.Choose(campaign, battle.LevelId);
        return UserCharacterCollection.Instance.Characters?.Select(own => own.GetCharacterData() is { } data && !battle.Team.Contains(data) && choice.AllowsCharacter(data, own) ? data : null)
            .FirstOrDefault(static data => data is not null);
    }
}

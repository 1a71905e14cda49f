using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Results;

/// <summary>What a player can do after a defeat, now and with what he has.</summary>
/// <param name="Animal">For whom he can do it; null where it is for nobody in particular.</param>
internal sealed record Advice(string Text, CharacterData? Animal = null)
{
    /// <summary>What makes somebody stronger at once. Each has its words after a defeat, and those of whoever warns before a battle.</summary>
    public enum Help { StarReady, Feed, Dress, Card }

    /// <summary>Null where it takes more than a tap or two.</summary>
    public Help? Ready { get; private init; }

    public static Advice For(FinishGamePopUpData battle)
    {
        if (FindIdle(battle) is { } idle) return About(idle, DynamicTexts.GetText("LoseAdvice_Idle"));
        // There opponents are as strong as the player's own team, whatever it has eaten.
        if (battle.LevelType == LevelType.DeathLine) return new Advice(DynamicTexts.GetText("LoseAdvice_Train"));
        if (battle.LevelType == LevelType.Campaign)
            return ForWeakest(battle.Team) ?? ForAutoPlay(battle) ?? new Advice(battle.LevelId > 0 ? DynamicTexts.GetText("LoseAdvice_Earlier") : DynamicTexts.GetText("LoseAdvice_Order"));
        // Elsewhere opponents are about as strong as whoever is let in, so more than a meal it matters how he fights.
        return ForAutoPlay(battle)
            ?? (AreStronger(battle.Opponents, battle.Team) ? ForGrowth(battle.Team) ?? new Advice(DynamicTexts.GetText("LoseAdvice_Later")) : null)
            ?? new Advice(battle.Opponents.Any(HasShield) ? DynamicTexts.GetText("LoseAdvice_Behind") : DynamicTexts.GetText("LoseAdvice_Order"));
    }

    /// <summary>What makes the team stronger: at once, or else as soon as the player has all that it takes. Null where all have everything.</summary>
    public static Advice? ForGrowth(IReadOnlyList<CharacterData> team) => ForWeakest(team) ?? ForStar(team);

    private static Advice? ForAutoPlay(FinishGamePopUpData battle) => battle.IsAutoPlayed ? new Advice(DynamicTexts.GetText("LoseAdvice_Auto")) : null;

    /// <summary>Whether all who waited, one wave after the other, were stronger than this team.</summary>
    private static bool AreStronger(IEnumerable<CharacterStageData> waves, IEnumerable<CharacterData> team) =>
        waves.Sum(static wave => StrengthOf((wave.Characters ?? []).Select(static one => (one.GetCharacterData(), one.Character))))
        > StrengthOf(team.Select(static animal => ((CharacterData?)animal, UserCharacterCollection.Instance.GetUserCharacterData(animal.Id))));

    /// <summary>What those who come together can bear, and twice what they deal: broad ones are slow to fell, but it is the bite that wins. The power, which adds up all values, doesn't tell who loses.</summary>
    private static double StrengthOf(IEnumerable<(CharacterData? Data, CharacterDynamicData? Own)> side)
    {
        var (health, bite) = (0.0, 0.0);
        foreach (var (data, own) in side)
        {
            if (data is null) continue;
            var stats = CharacterUtility.CalculateStats(data, own);
            health += stats.Health;
            bite += (double)stats.Damage * stats.Speed;
        }
        return health * bite * bite;
    }

    /// <summary>Whether the first one was made broader than those behind him.</summary>
    private static bool HasShield(CharacterStageData wave) =>
        wave.Characters?.OrderBy(static one => one.SlotId).Select(static one => one.Character?.Boost?.Health ?? 0).ToList() is [var first, .. { Count: > 0 } others] && first > others.Max();

    /// <summary>Whoever is weakest of those who can be made stronger at once; null where that is nobody.</summary>
    public static Advice? ForWeakest(IEnumerable<CharacterData> team)
    {
        var wallet = UserWallet.Instance;
        return team.Select(static data => (Data: data, Own: UserCharacterCollection.Instance.GetUserCharacterData(data.Id))).Where(static fighter => fighter.Own is not null)
            .OrderBy(static fighter => CharacterUtility.CalculatePower(fighter.Data, fighter.Own))
            .Select(fighter => Find(fighter.Data, fighter.Own!)).FirstOrDefault(static advice => advice is not null);

        Advice? Find(CharacterData data, CharacterDynamicData own) =>
            Growth.CanAddStar(own, wallet).IsOpen ? With(data, Help.StarReady)
            : Growth.CanTrain(own, wallet).IsOpen && IsFelt(own) ? With(data, Help.Feed)
            : GearSlot.AllOf(data, own).Any(static slot => slot is { IsAtHand: true, IsTooEarly: false }) ? With(data, Help.Dress)
            : Array.Exists(data.Cards, card => Growth.CanImprove(own, card, wallet).IsOpen) ? With(data, Help.Card)
            : null;

        static Advice With(CharacterData data, Help help) => About(data, DynamicTexts.GetText<Help>(help, "LoseAdvice_$")) with { Ready = help };
    }

    /// <summary>Whoever has the fewest stars, and of those who is nearest to the next one; null where all have them all.</summary>
    private static Advice? ForStar(IEnumerable<CharacterData> team) =>
        team.Select(static data => (Data: data, Own: UserCharacterCollection.Instance.GetUserCharacterData(data.Id))).Where(static fighter => fighter.Own is not null)
            .Select(static fighter => (fighter.Data, Stars: fighter.Own!.RankLevel, Way: ShardProgress.Of(fighter.Data, fighter.Own))).Where(static fighter => !fighter.Way.IsTop)
            .OrderBy(static fighter => fighter.Stars).ThenBy(static fighter => fighter.Way.Required - fighter.Way.Shards)
            .Select(static fighter => About(fighter.Data, DynamicTexts.GetText("LoseAdvice_Star"))).FirstOrDefault();

    /// <summary>Whether all that there is to eat makes a level.</summary>
    private static bool IsFelt(CharacterDynamicData own)
    {
        var upgrades = UpgradeDefinition.Instance;
        return own.XP + upgrades.TrainingModules.OfType<TrainingModuleData>().Sum(static food => UserWallet.Instance[food.Name] * food.XPIncrease) >= upgrades.GetAccumulatedCharacterXPForLevel(own.XPLevel + 1);
    }

    private static Advice About(CharacterData animal, string text) => new(text.WithParam(animal.Name), animal);

    /// <summary>Somebody who could have come along into a level of a tale.</summary>
    private static CharacterData? FindIdle(FinishGamePopUpData battle)
    {
        if (battle.LevelType != LevelType.Campaign || battle.Team.Count >= StageTeamUtility.SelectableSlots || LevelCollection.Instance.GetCampaign(battle.MatchId) is not { } campaign) return null;
        var choice = CampaignMatch.Choose(campaign, battle.LevelId);
        return UserCharacterCollection.Instance.Characters?.Select(own => own.GetCharacterData() is { } data && !battle.Team.Contains(data) && choice.AllowsCharacter(data, own) ? data : null)
            .FirstOrDefault(static data => data is not null);
    }
}

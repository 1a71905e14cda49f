using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Animals;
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
        if (battle.LevelType == LevelType.DeathLine) return ForAutoPlay(battle) ?? ForWorst(battle.Fighters) ?? new Advice(DynamicTexts.GetText("LoseAdvice_Train"));
        if (battle.LevelType == LevelType.Campaign)
            return ForWeakest(battle.Team) ?? ForAutoPlay(battle) ?? (battle.MatchId == LevelCollection.Instance.GetCampaign(0)?.Id ? null : ForWorst(battle.Fighters)) ?? new Advice(battle.LevelId > 0 ? DynamicTexts.GetText("LoseAdvice_Earlier") : DynamicTexts.GetText("LoseAdvice_Order"));
        // Elsewhere opponents are about as strong as whoever is let in, so more than a meal it matters how he fights.
        return ForAutoPlay(battle) ?? ForWorst(battle.Fighters)
            ?? (AreStronger(battle.Opponents, battle.Team) ? ForGrowth(battle.Team) ?? new Advice(DynamicTexts.GetText("LoseAdvice_Later")) : null)
            ?? new Advice(battle.Opponents.Any(HasShield) ? DynamicTexts.GetText("LoseAdvice_Behind") : DynamicTexts.GetText("LoseAdvice_Order"));
    }

    /// <summary>What makes the team stronger: at once, or else as soon as the player has all that it takes. Null where all have everything.</summary>
    public static Advice? ForGrowth(IReadOnlyList<CharacterData> team) => ForWeakest(team) ?? ForStar(team);

    /// <summary>Whose card felled most of the player's own; null where each fell by another.</summary>
    public static Advice? ForWorst(IEnumerable<Fighter> fighters) =>
        fighters.Where(static fighter => fighter is { IsOwn: true, FelledBy: not null }).GroupBy(static fighter => fighter.FelledBy!).OrderByDescending(static fallen => fallen.Count()).FirstOrDefault() is { Key: var worst } all && all.Skip(1).Any()
            ? new Advice(DynamicTexts.GetText("LoseAdvice_Worst").WithParams(worst.Animal.Name, worst.Card.Title, Write(all.Count()))) : null;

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

    /// <summary>What helps most of all that can be done at once, for the weakest whom it helps; null where nothing can. What has to be made for it comes last, with its price.</summary>
    public static Advice? ForWeakest(IEnumerable<CharacterData> team)
    {
        var wallet = UserWallet.Instance;
        var fighters = Owned(team).OrderBy(static fighter => CharacterUtility.CalculatePower(fighter.Data, fighter.Own)).ToList();
        return Find(Help.StarReady, (_, own) => Growth.CanAddStar(own, wallet).IsOpen)
            ?? Find(Help.Feed, (_, own) => Growth.CanReachNextLevel(own, wallet))
            ?? Find(Help.Dress, static (data, own) => Wearable(data, own).Any(static slot => slot.Price is null))
            ?? Find(Help.Card, (data, own) => Array.Exists(data.Cards, card => Growth.CanImprove(own, card, wallet).IsOpen))
            ?? ForCoins(fighters);

        Advice? Find(Help help, Func<CharacterData, CharacterDynamicData, bool> isReady) =>
            fighters.Where(fighter => isReady(fighter.Data, fighter.Own)).Select(fighter => About(fighter.Data, DynamicTexts.GetText<Help>(help, "LoseAdvice_$")) with { Ready = help }).FirstOrDefault();
    }

    /// <summary>Gear that can be made now, with its gain. Null where a star that only lacks coins would give more for each: he had better save them.</summary>
    private static Advice? ForCoins(List<(CharacterData Data, CharacterDynamicData Own)> fighters)
    {
        var star = fighters.Select(static fighter => (fighter.Data, fighter.Own, Way: ShardProgress.Of(fighter.Data, fighter.Own))).Where(static fighter => fighter.Way is { IsTop: false, IsReady: true, Fee.Value: > 0 })
            .Select(static fighter => (double)GainOfStar(fighter.Data, fighter.Own) / fighter.Way.Fee!.Value).DefaultIfEmpty().Max();
        return fighters.SelectMany(static fighter => Wearable(fighter.Data, fighter.Own).Select(slot => (fighter.Data, Price: slot.Price ?? 0, Gain: CharacterUtility.CalculatePower(slot.Gear?.Stats ?? new()))))
            .Where(gear => gear.Gain > star * gear.Price).OrderByDescending(static gear => (double)gear.Gain / gear.Price)
            .Select(static gear => new Advice(DynamicTexts.GetText("LoseAdvice_Make").WithParams(gear.Data.Name, Write(gear.Price), Write(gear.Gain)), gear.Data)).FirstOrDefault();
    }

    /// <summary>Whoever lacks only coins for the next star, else who has the fewest and is nearest to the next one, with what he still lacks for it; null where all have them all.</summary>
    private static Advice? ForStar(IEnumerable<CharacterData> team) =>
        Owned(team).Select(static fighter => (fighter.Data, fighter.Own, Stars: fighter.Own.RankLevel, Way: ShardProgress.Of(fighter.Data, fighter.Own))).Where(static fighter => !fighter.Way.IsTop)
            .OrderByDescending(static fighter => fighter.Way.IsReady).ThenBy(static fighter => fighter.Stars).ThenBy(static fighter => fighter.Way.Required - fighter.Way.Shards)
            .Select(static fighter => new Advice((fighter.Way.IsReady ? DynamicTexts.GetText("LoseAdvice_StarCoins") : DynamicTexts.GetText("LoseAdvice_Star"))
                .WithParams(fighter.Data.Name, Write(fighter.Way.Deal.Missing.FirstOrDefault(lacking => fighter.Way.IsReady || lacking.Id == fighter.Data.ShardId)?.Value ?? 0), Write(GainOfStar(fighter.Data, fighter.Own))), fighter.Data)).FirstOrDefault();

    private static int GainOfStar(CharacterData data, CharacterDynamicData own) => Potential.Gain(data, own, static grown => grown.RankLevel++);

    private static IEnumerable<(CharacterData Data, CharacterDynamicData Own)> Owned(IEnumerable<CharacterData> team) =>
        from data in team let own = UserCharacterCollection.Instance.GetUserCharacterData(data.Id) where own is not null select (data, own);

    private static IEnumerable<GearSlot> Wearable(CharacterData data, CharacterDynamicData own) => GearSlot.AllOf(data, own).Where(static slot => slot is { IsAtHand: true, IsTooEarly: false });

    private static string Write(long amount) => amount.ToString("N0", CultureInfo.InvariantCulture);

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

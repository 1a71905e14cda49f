using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Battle.Simulation;

/// <summary>
/// The player for whom the campaigns are balanced. He wins every level twice, and before the next one he gives his team
/// all that he has found: food, gear, better cards, stars. So his strength at a level follows from the prizes before it.
/// </summary>
public sealed class Beginner
{
    private const int WinsPerLevel = 2;

    private const string FirstCharacter = "Onagar";

    private static readonly string[] _places = ["Protector", "Striker", "Trickster", "Supporter", "Healer"];

    private readonly Catalogue _catalogue = Catalogue.Instance;
    private readonly Dictionary<string, long> _items = [];
    private readonly List<CharacterDynamicData> _characters = [];
    private int _randomRewards;

    public Beginner()
    {
        // The first one is there from the start, the second comes out of the orb that the first battle gives.
        Join(FirstCharacter);
        Join("Dog");
    }

    /// <summary>Every battle of his way, from the tutorial through all campaigns.</summary>
    public static IEnumerable<BeginnerBattle> PlayCampaigns()
    {
        var levels = LevelCollection.Instance;
        var beginner = new Beginner();
        if (levels.TutorialLevel is { } tutorial)
        {
            yield return new BeginnerBattle("Tutorial", 0, CreateInput(tutorial, new CharacterStageData([.. beginner.GetTeam().Characters!.Where(IsFirst)])));
            foreach (var reward in tutorial.FirstTimeRewards ?? []) beginner.Take(reward?.Items);
        }

        foreach (var campaign in levels.Campaigns ?? [])
            for (var index = 0; index < campaign.Levels?.Count; index++)
            {
                if (campaign.Levels[index] is not { } level) continue;
                yield return new BeginnerBattle(campaign.Id, index, CreateInput(level, beginner.GetTeam()));
                beginner.Win(level);
            }

        static bool IsFirst(CharacterPointerData pointer) => pointer.Character!.Id == FirstCharacter;
    }

    /// <summary>His team as it goes into the next level: the first who came along, protectors in front.</summary>
    public CharacterStageData GetTeam()
    {
        foreach (var character in _catalogue.Characters.GetUserCharacters())
            if (Has(character.ShardId, character.RequiredShard)) Join(character.Id);

        var team = _characters.Take(StageTeamUtility.SelectableSlots).ToList();
        Feed(team);
        WearGear(team);
        while (ImproveCard(team)) { }
        foreach (var character in team) AddStars(character);
        return new CharacterStageData([.. team
            .OrderBy(character => Array.FindIndex(_places, role => character.GetCharacterData()!.HasTag(new RoleTag { Tag = role })))
            .Select((character, place) => new CharacterPointerData { SlotId = place + 1, Character = character })]);
    }

    public void Win(LevelData level)
    {
        foreach (var reward in level.FirstTimeRewards ?? []) Take(reward?.Items);
        for (var win = 0; win < WinsPerLevel; win++)
        {
            Take(level.GuaranteedRewards?.Items);
            // Chance gives one of these; over time he gets them all.
            if (level.RandomRewards?.Items is { Length: > 0 } random) Take([random[_randomRewards++ % random.Length]]);
        }
    }

    private static GameplayData CreateInput(LevelData level, CharacterStageData team) => BattleCopy.CopyBattleData(new GameplayData
    {
        PlayerData = new PlayerData { PlayerId = "Player", CharacterStages = [new([.. level.GuestCharacters ?? [], .. team.Characters!])] },
        OpponentData = new PlayerData { PlayerId = "Opponent", BehaviorType = PlayerBehaviorType.AI, CharacterStages = level.OpponentStages },
    }, 0);

    private int ProfileLevel => _catalogue.UpgradeDefinition.GetProfileLevel((int)_items.GetValueOrDefault("XP")).Level;

    private bool Has(string id, long amount) => _items.GetValueOrDefault(id) >= amount;

    private void Take(BankItem[]? rewards)
    {
        foreach (var reward in rewards ?? [])
        {
            var before = ProfileLevel;
            _items[reward.Id] = _items.GetValueOrDefault(reward.Id) + reward.Value;
            for (var level = before; level < ProfileLevel; level++) Take(_catalogue.UpgradeDefinition.GetLevelUpPrizes(level + 1)?.Items);
        }
    }

    private bool TryPay(string id, long amount, BankItem? cost)
    {
        if (!Has(id, amount) || (cost is not null && !Has(cost.Id, cost.Value))) return false;
        _items[id] = _items.GetValueOrDefault(id) - amount;
        if (cost is not null) _items[cost.Id] -= cost.Value;
        return true;
    }

    private void Join(string id)
    {
        if (_characters.Exists(character => character.Id == id)) return;
        var data = _catalogue.Characters.GetCharacter(id)!;
        _items[data.ShardId] = Math.Max(0, _items.GetValueOrDefault(data.ShardId) - data.RequiredShard);
        _characters.Add(new CharacterDynamicData(data, userInteracted: true) { RankLevel = data.InitialRank, CurrentGears = [] });
    }

    /// <summary>Whoever is furthest behind eats first. Nobody grows beyond the player's own level.</summary>
    private void Feed(List<CharacterDynamicData> team)
    {
        var highest = UpgradeDefinition.GetTrainingProfileLevel(ProfileLevel);
        foreach (var food in _catalogue.UpgradeDefinition.TrainingModules)
            while (team.Where(character => character.XPLevel < highest).MinBy(character => character.XP) is { } hungry
                && TryPay(food!.Name, 1, food.Cost))
                hungry.XP += food.XPIncrease;
    }

    private void WearGear(List<CharacterDynamicData> team)
    {
        foreach (var character in team)
            while (character.GetCharacterData()!.GetGearUpgrade(character.GearLevel)?.Gears is { } gears)
            {
                for (var slot = 0; slot < gears.Count; slot++)
                    if (!character.IsGearEquipped(slot) && character.XPLevel + 1 >= gears[slot].UnlockLevel && TryPay(gears[slot].GearId, 1, null))
                        character.CurrentGears!.Add(slot);
                if (character.CurrentGears!.Count < CharacterGearUpgrade.SlotCount) break;
                character.CurrentGears.Clear();
                character.GearLevel++;
            }
    }

    /// <summary>Buys the cheapest next card level of the team, if the coins are there.</summary>
    private bool ImproveCard(List<CharacterDynamicData> team)
    {
        var offers =
            from character in team
            let cards = character.GetCharacterData()!.Cards
            from index in Enumerable.Range(0, cards.Length)
            let card = character.GetOrAddCard(cards[index].Id)
            where card.Level + 1 < cards[index].Levels.Length && character.XPLevel + 1 >= cards[index].Levels[card.Level + 1].UnlockLevel
            select (card, cost: _catalogue.UpgradeDefinition.GetCardLevelUpgrade(index, card.Level)!.Cost![0]!);
        var (cheapest, cost) = offers.OrderBy(offer => offer.cost.Value).FirstOrDefault();
        if (cheapest is null || !TryPay(cost.Id, cost.Value, null)) return false;
        cheapest.Level++;
        return true;
    }

    private void AddStars(CharacterDynamicData character)
    {
        var data = character.GetCharacterData()!;
        while (character.RankLevel < data.RankUpgrades?.Count
            && _catalogue.UpgradeDefinition.GetRankUpgrade(character.RankLevel) is { } star
            && TryPay(data.ShardId, star.RequiredShard, star.Cost))
            character.RankLevel++;
    }
}

/// <summary>One level as the beginner meets it.</summary>
/// <param name="Level">Counted from 0.</param>
public sealed record BeginnerBattle(string Campaign, int Level, GameplayData Input);

using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Levels;

namespace Cowbell.Workshop.Simulation;

/// <summary>What a beginner does for his team.</summary>
public enum Diligence
{
    /// <summary>He wins every level twice, and his team gets all that he finds.</summary>
    Usual,

    /// <summary>The same, and what the day gives makes each of his team two levels higher.</summary>
    Keen,

    /// <summary>He wins every level once, and his team gets all that he finds.</summary>
    Hasty,

    /// <summary>He wins every level once, and does only what the lessons ask: the first of his team gets one meal and one bell.</summary>
    Led,
}

/// <summary>
/// The player for whom the campaigns are balanced. He wins every level twice, that of the fox as often as it takes, and before
/// the next one he gives his team all that he has found: food, gear, better cards, stars. So his strength at a level follows from the prizes before it.
/// </summary>
public sealed class Beginner
{
    /// <summary>This one a lesson has him win so many times more, for the fox.</summary>
    private const int FoxLevel = 5, WinsForFox = 5;

    private const int LevelsOfKeen = 2;

    private const string FirstCharacter = "Onagar";

    private static readonly string[] _places = ["Protector", "Striker", "Trickster", "Supporter", "Healer"];

    private static readonly string[] _regulars = ["Dog", "Onagar", "Fox", "Goat", "Sheep"];

    /// <summary>Who comes instead where a level wants others.</summary>
    private static readonly string[] _reserves = ["Quorvik", "Monkey", "WildGoat", "Pig", "Cow"];

    /// <summary>Those of them who are there when the challenges open.</summary>
    private static readonly string[] _first = ["Dog", "Onagar", "Goat"];

    /// <summary>The hero levels at which their cards get better. Up to the first of them the team is only the first three.</summary>
    private static readonly int[] _cardRises = [8, 16];

    /// <summary>The hero levels from which on they have another star, and gear of their next tiers: what players of a month and of three have there.</summary>
    private static readonly int[] _starRises = [30, 36, 46, 50, 53, 56], _gearRises = [30, 30, 30, 42];

    private readonly TempWallet _wallet = new(new Dictionary<string, long>());
    private readonly List<CharacterDynamicData> _characters = [];
    private readonly Diligence _diligence;
    private int _randomRewards;

    public Beginner(Diligence diligence = Diligence.Usual)
    {
        _diligence = diligence;
        // The first one is there from the start, the second comes out of the orb that the first battle gives.
        Join(FirstCharacter);
        Join("Dog");
    }

    /// <summary>Every battle of his way, from the tutorial through all campaigns.</summary>
    public static IEnumerable<BeginnerBattle> PlayCampaigns(Diligence diligence = Diligence.Usual)
    {
        var levels = LevelCollection.Instance;
        var beginner = new Beginner(diligence);
        if (levels.TutorialLevel is { } tutorial)
        {
            yield return new BeginnerBattle("Tutorial", 0, CreateInput(tutorial, new CharacterStageData([.. beginner.GetTeam().Characters!.Where(IsFirst)])));
            foreach (var reward in tutorial.FirstTimeRewards ?? []) beginner.Take(reward?.Items);
        }

        foreach (var campaign in levels.Campaigns ?? [])
            for (var index = 0; index < campaign.Levels?.Count; index++)
            {
                if (campaign.Levels[index] is not { } level) continue;
                // Whoever is let in that late has grown elsewhere, too.
                var input = CreateInput(level, level.RequiredLevel >= _starRises[0] ? GetTeamAt(level.RequiredLevel, level) : beginner.GetTeam());
                if (diligence == Diligence.Keen) Grow(input.PlayerData!);
                yield return new BeginnerBattle(campaign.Id, index, input);
                beginner.Win(level);
                if (campaign == levels.GetCampaign(0) && index == FoxLevel) beginner.WinForFox(level);
            }

        static bool IsFirst(CharacterPointerData pointer) => pointer.Character!.Id == FirstCharacter;

        static void Grow(PlayerData side)
        {
            foreach (var pointer in side.CharacterStages!.SelectMany(static stage => stage.Characters!))
                pointer.Character!.XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(pointer.Character.XPLevel + LevelsOfKeen);
        }
    }

    /// <summary>Those whom he takes along to challenges, events, the death line and the levels that wait for the commander, so far grown.</summary>
    /// <param name="heroLevel">As players count it.</param>
    /// <param name="level">Where not everybody may come.</param>
    public static CharacterStageData GetTeamAt(int heroLevel, LevelData? level = null)
    {
        var cardLevel = _cardRises.Count(rise => heroLevel >= rise);
        string[] team = cardLevel == 0 ? _first : [.. _regulars.Concat(_reserves).Where(id => CharacterCollection.Instance.GetCharacter(id)!.HasAnyTag(level?.CharacterTags)).Take(_regulars.Length)];
        if (!team.SequenceEqual(_regulars) && cardLevel > 0) team = [.. team.OrderBy(PlaceOf)];
        return new CharacterStageData([.. team.Select((id, place) =>
        {
            var hero = new CharacterDynamicData(id, userInteracted: true)
            {
                RankLevel = 1 + _starRises.Count(rise => heroLevel >= rise),
                GearLevel = _gearRises.Count(rise => heroLevel >= rise),
                XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(heroLevel - 1),
            };
            foreach (var card in hero.Cards!) card.Level = cardLevel;
            return new CharacterPointerData { SlotId = place + 1, Character = hero };
        })]);
    }

    /// <summary>His team as it goes into the next level: the first who came along, protectors in front.</summary>
    public CharacterStageData GetTeam()
    {
        foreach (var character in CharacterCollection.Instance.GetUserCharacters())
            if (!Owns(character.Id) && TryPay(Growth.CanJoin(character, _wallet))) Join(character.Id);

        var team = _characters.Take(StageTeamUtility.SelectableSlots).ToList();
        if (_diligence == Diligence.Led)
        {
            if (team[0].XP == 0) Feed(team[..1]);
            if (team[0].CurrentGears!.Count == 0) WearGear(team[..1]);
        }
        else
        {
            Feed(team);
            WearGear(team);
            while (ImproveCard(team)) { }
            foreach (var character in team) AddStars(character);
        }
        return new CharacterStageData([.. LineUp(team).Select((character, place) => new CharacterPointerData { SlotId = place + 1, Character = character })]);
    }

    /// <summary>Protectors in front, healers behind.</summary>
    public static IEnumerable<CharacterDynamicData> LineUp(IEnumerable<CharacterDynamicData> team) =>
        team.OrderBy(static character => PlaceOf(character.Id!));

    private static int PlaceOf(string id) => Array.FindIndex(_places, role => CharacterCollection.Instance.GetCharacter(id)!.HasTag(new RoleTag { Tag = role }));

    private void Win(LevelData level)
    {
        foreach (var reward in level.FirstTimeRewards ?? []) Take(reward?.Items);
        for (var win = 0; win < (_diligence is Diligence.Usual or Diligence.Keen ? 2 : 1); win++)
        {
            Take(level.GuaranteedRewards?.Items);
            // Chance gives one of these; over time he gets them all.
            if (level.RandomRewards?.Items is { Length: > 0 } random) Take([random[_randomRewards++ % random.Length]]);
        }
    }

    private void WinForFox(LevelData level)
    {
        for (var win = 0; win < WinsForFox; win++)
        {
            Take(level.GuaranteedRewards?.Items);
            if (level.RandomRewards?.Items is { Length: > 0 } random) Take([random[win % random.Length]]);
        }
    }

    public static GameplayData CreateInput(LevelData level, CharacterStageData team) => BattleCopy.CopyBattleData(new GameplayData
    {
        PlayerData = new PlayerData { PlayerId = "Player", Anger = level.PlayerAnger, CharacterStages = [new([.. level.GuestCharacters ?? [], .. MakeRoom(level, team)])] },
        OpponentData = new PlayerData { PlayerId = "Opponent", BehaviorType = PlayerBehaviorType.AI, CharacterStages = level.OpponentStages, ElixirId = level.OpponentElixir },
    }, 0);

    /// <summary>Around those who are lent to him; where they take his places, the last ones stay at home.</summary>
    private static IEnumerable<CharacterPointerData> MakeRoom(LevelData level, CharacterStageData team) => team.Characters!.Zip(
        Enumerable.Range(1, StageTeamUtility.SelectableSlots).Where(slot => !StageTeamUtility.IsReserved(level, slot)), static (pointer, slot) => new CharacterPointerData { SlotId = slot, Character = pointer.Character });

    private void Take(BankItem[]? rewards)
    {
        foreach (var reward in rewards ?? [])
        {
            var before = ProfileLevel.Of(_wallet);
            _wallet[reward.Id] += reward.Value;
            for (var level = before; level < ProfileLevel.Of(_wallet); level++) Take(UpgradeDefinition.Instance.GetLevelUpPrizes(level + 1)?.Items);
        }
    }

    private bool TryPay(Deal deal)
    {
        if (!deal.IsOpen) return false;
        foreach (var item in deal.Price) _wallet[item.Id] -= item.Value;
        return true;
    }

    private bool Owns(string id) => _characters.Exists(character => character.Id == id);

    private void Join(string id)
    {
        var data = CharacterCollection.Instance.GetCharacter(id)!;
        _characters.Add(new CharacterDynamicData(data, userInteracted: true) { RankLevel = data.InitialRank, CurrentGears = [] });
    }

    /// <summary>Whoever is furthest behind eats first.</summary>
    private void Feed(List<CharacterDynamicData> team)
    {
        foreach (var food in UpgradeDefinition.Instance.TrainingModules.OfType<TrainingModuleData>())
            while (team.Where(character => Meal(character, food).Obstacle is null).MinBy(character => character.XP) is { } hungry && TryPay(Meal(hungry, food)))
                hungry.XP += food.XPIncrease;

        Deal Meal(CharacterDynamicData character, TrainingModuleData food) => Growth.CanTrain(character, [new BankItem(food.Name, 1)], _wallet);
    }

    private void WearGear(List<CharacterDynamicData> team)
    {
        foreach (var character in team)
            while (character.GetCharacterData()!.GetGearUpgrade(character.GearLevel)?.Gears is { } gears)
            {
                for (var slot = 0; slot < gears.Count; slot++)
                    if (!character.IsGearEquipped(slot) && character.XPLevel + 1 >= gears[slot].UnlockLevel && TryPay(new Deal(_wallet, [new BankItem(gears[slot].GearId, 1)])))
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
            from card in character.GetCharacterData()!.Cards
            let deal = Growth.CanImprove(character, card, _wallet)
            where deal.Obstacle is null
            select (card: character.GetOrAddCard(card.Id), deal);
        var (cheapest, price) = offers.OrderBy(offer => offer.deal.Price[0].Value).FirstOrDefault();
        if (cheapest is null || !TryPay(price)) return false;
        cheapest.Level++;
        return true;
    }

    private void AddStars(CharacterDynamicData character)
    {
        while (TryPay(Growth.CanAddStar(character, _wallet))) character.RankLevel++;
    }
}

/// <summary>One level as the beginner meets it.</summary>
/// <param name="Level">Counted from 0.</param>
public sealed record BeginnerBattle(string Campaign, int Level, GameplayData Input);

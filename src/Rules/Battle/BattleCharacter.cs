using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

/// <summary>One fighter on the field.</summary>
public sealed partial class BattleCharacter
{
    /// <summary>A full bar is a turn, and a turn costs as much.</summary>
    public const int FullSpeedBar = 1000;

    public BattleCharacter(BattlePlayer owner, CharacterDynamicData dynamicData, int slotId)
    {
        Owner = owner;
        Id = CharacterId.New();
        DynamicData = dynamicData;
        Data = dynamicData.GetCharacterData()!;
        SlotId = slotId;
        Stats = CharacterUtility.CalculateStats(Data, dynamicData);
        HP = Stats.Health;

        Cards = new Card[Data.Cards.Count(card => !dynamicData.IsCardLocked(card))];
        for (int i = 0, unlocked = 0; unlocked < Cards.Length; i++)
            if (!dynamicData.IsCardLocked(Data.Cards[i]))
                Cards[unlocked++] = new Card(this, Data.Cards[i], GetLevel(dynamicData, Data.Cards[i]), i);
        if (Data.ReactionCard is { } reaction && Cards.Length > 0) ReactionCard = new Card(this, reaction, Cards[0].Level, 0);
    }

    public BattlePlayer Owner { get; }
    public CharacterData Data { get; }

    /// <summary>The player's copy: levels, stars, gear, food.</summary>
    public CharacterDynamicData DynamicData { get; }

    public CharacterId Id { get; }

    /// <summary>The place in <see cref="Battle.Characters"/>.</summary>
    public int Index { get; set; }

    public int SlotId { get; }
    public CharacterStat Stats { get; }

    /// <summary>Below 1, the character has fallen.</summary>
    public int HP { get; private set; }

    /// <summary>The speed bar.</summary>
    public int Speed { get; private set; }

    /// <summary>The unlocked cards, weak ones first.</summary>
    public Card[] Cards { get; }

    /// <summary>Played when the character strikes back or joins in.</summary>
    public Card? ReactionCard { get; }

    public bool IsDead() => HP < 1;

    public Card? GetReactionCard() => ReactionCard ?? (Cards.Length > 0 ? Cards[0] : null);

    public void UpdateSpeed(int amount) => Speed += amount;

    public void SetSpeed(int speed) => Speed = speed;

    /// <summary>Pays for a turn.</summary>
    public void UseSpeed() => Speed -= FullSpeedBar;

    public void ChargeMana()
    {
        foreach (var card in Cards) card.ChargeMana(1);
    }

    public int[] GetCardsMana()
    {
        var mana = new int[Cards.Length];
        for (var i = 0; i < mana.Length; i++) mana[i] = Cards[i].CurrentMana;
        return mana;
    }

    // Only looks: the record may be shared by many battles at once.
    private static int GetLevel(CharacterDynamicData dynamicData, CardData card)
    {
        if (dynamicData.Cards is null) return 0;
        foreach (var owned in dynamicData.Cards)
            if (owned.Id == card.Id) return owned.Level;
        return 0;
    }

    public CreateCharacterData Describe() => new()
    {
        CharacterId = Id,
        SlotId = SlotId,
        HP = HP,
        DynamicData = DynamicData,
        CardIds = Array.ConvertAll(Cards, static card => card.Id),
        HasReactionCard = ReactionCard is not null,
        ReactionCardId = ReactionCard?.Id ?? CardId.Null(),
    };

    /// <summary>As much of a heal as the character can take.</summary>
    public int GetValidHealAmount(int heal) => heal < 0 ? 0 : Math.Min(heal, Stats.Health - HP);

    public void Heal(int heal) => HP += heal;
}

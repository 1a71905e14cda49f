using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Bots;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleView;

// Who and what is there, and how it is found.
public sealed partial class GameplayView
{
    /// <summary>Everybody who ever stood on the board, in the order in which they came.</summary>
    public List<GameplayCharacter> Characters { get; } = [];

    /// <summary>The cards in the player's hand.</summary>
    public List<GameplayCard2> Cards { get; } = [];

    /// <summary>What is said over the fighters just now, and perhaps a little of what was.</summary>
    public List<FloatingText> Said { get; } = [];

    /// <summary>Those who play by themselves.</summary>
    public List<GameplayBotController> Bots { get; } = [];

    /// <summary>Puts a fighter beside the board; he is on it when he has entered.</summary>
    public GameplayCharacter CreateCharacter(CharacterSlot slot, CharacterDataPack dataPack)
    {
        var character = Stage.Views.Make<GameplayCharacter>(slot.Object, made => made.SetCharacter(this, slot.IsPlayerSlot, slot, dataPack));
        AddCharacter(character);
        MiniHint.AddTo(character);
        return character;
    }

    /// <summary>Opponents of one kind who can take more than their twins are larger.</summary>
    public float GetSize(CharacterDataPack pack)
    {
        if (pack.PlayerId != OpponentId) return 1;
        var twins = (GameplayData.OpponentData?.CharacterStages ?? []).SelectMany(static stage => stage.Characters ?? [])
            .Where(one => one.Character?.Id == pack.CharacterData.Id).Select(one => CharacterUtility.CalculateStats(pack.CharacterData, one.Character).Health).ToList();
        return twins.Count < 2 ? 1 : Math.Clamp(MathF.Pow(pack.CreateCharacterData.HP / (float)twins.Average(), 0.35f), 0.88f, 1.1f);
    }

    /// <summary>Two of one kind would be taken for each other, whichever side they are on: whoever comes later wears another coat, and keeps it.</summary>
    public int FindCoat(GameplayCharacter newcomer)
    {
        for (var coat = 0; coat < Coat.Count; coat++)
            if (!Characters.Exists(one => one != newcomer && one.Data.Id == newcomer.Data.Id && one.Figure.Coat == coat && (!one.IsDead || one.Slot.IsPlayerSlot))) return coat;
        return 0;
    }

    public void AddCharacter(GameplayCharacter character) => Characters.Add(character);

    public void AddCard(GameplayCard2 card) => Cards.Add(card);

    public void AddBot(GameplayBotController bot) => Bots.Add(bot);

    public void ReleaseCards() => Cards.Clear();

    // Asked for everybody with every turn: a loop needs no memory.
    public GameplayCharacter? GetCharacter(CharacterId id)
    {
        foreach (var character in Characters)
            if (character.CharacterId == id) return character;
        return null;
    }

    /// <summary>Whose card it is.</summary>
    public GameplayCharacter? GetCharacter(CardId cardId) => Characters.Find(character => character.HasCard(cardId));

    /// <summary>The first animal of a kind on one side.</summary>
    public GameplayCharacter? GetCharacter(string id, bool isOpponent) => Characters.Find(character => character.IsSame(id, isOpponent));

    public GameplayCharacter? GetCharacterAtSlot(CharacterSlot slot) => Characters.FindLast(character => character.Slot == slot);

    public GameplayCard2? GetCard(CardId id) => Cards.Find(card => card.CardId == id);

    public GameplayCard2? GetCard(string id) => Cards.Find(card => card.StringId == id);

    public List<GameplayCharacter> GetPlayerCharacters() => Characters.FindAll(static character => character.Slot.IsPlayerSlot);

    public List<GameplayCharacter> GetOpponentCharacters() => Characters.FindAll(static character => !character.Slot.IsPlayerSlot);

    /// <summary>Whether a side has nobody left when this one falls, and the battle ends with it.</summary>
    public bool IsLastFall(GameplayCharacter falling) =>
        IsDecided && Characters.TrueForAll(one => one == falling || one.OwnerId != falling.OwnerId || one.Hud.HP <= 0);

    /// <summary>Nobody says anything in passing before this action: who talks all the time isn't listened to.</summary>
    public int SilentUntil { get; set; }

    /// <summary>What is said at a moment of this level.</summary>
    public LevelDialogModel? FindDialogsWithTrigger(LevelDialogTrigger trigger) => GameplayData.Dialogs?.Find(dialog => dialog.Trigger == trigger);

    /// <summary>What a card costs now; −1 for one that the rules don't know.</summary>
    public int GetCardRequiredMana(CardId id) => _levelController.GetCardRequiredMana(id);

    /// <summary>How a card stands now; null where nobody here knows.</summary>
    public CardSnapshot? GetCardSnapshot(CardId id) => _levelController.GetCardSnapshot(id, _selectedOpponentTarget);

    /// <summary>Random numbers that decide nothing.</summary>
    public Rules.Core.Random GetLogicRandom() => _levelController.GetLogicRandom();

    public CharacterBattleStatsSnapshot? GetCharacterStats(CharacterId id) => _levelController.GetCharacterStats(id);

    public IReadOnlyList<CharacterStatusEffectSnapshot> GetCharacterStatusEffects(CharacterId id) => _levelController.GetCharacterStatusEffects(id);
}

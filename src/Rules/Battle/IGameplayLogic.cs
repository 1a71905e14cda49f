using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;

namespace Cowbell.Rules.Battle;

/// <summary>Whatever decides a battle: the rules on this device, or a live match on the server.</summary>
public interface IGameplayLogic : IDisposable
{
    LogicResult? InitializeBattle();
    LogicResult? SelectCard(SelectCardDTO input);
    LogicResult? SelectTarget(SelectTargetDTO input);
    LogicResult? UseElixir(UseElixirDTO input);
    void SetAutoPlay(PlayerId playerId, bool isAutoPlay);
    int GetCardRequiredMana(CardId id);

    /// <summary>How a card stands now; null for one that nobody has.</summary>
    /// <param name="target">At whom the screen aims. The rules on this device know it themselves.</param>
    CardSnapshot? GetCardSnapshot(CardId id, CharacterId? target);

    /// <summary>What a card would do to somebody of the other side; null where that can't be told.</summary>
    Forecast? Foretell(CardId id, CharacterId target);

    /// <summary>What the potion of whoever has the turn would do to somebody; null where it strikes nobody, or where there is none.</summary>
    Forecast? ForetellElixir(CharacterId target);

    /// <summary>Random numbers for looks. No battle ever depends on them.</summary>
    Random GetLogicRandom();

    CharacterBattleStatsSnapshot? GetCharacterStats(CharacterId id);
    IReadOnlyList<CharacterStatusEffectSnapshot> GetCharacterStatusEffects(CharacterId id);
}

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

    /// <summary>Whoever has the turn falls by each card that he could play, if luck stays out of it: by what he gets back, or by his own hand.</summary>
    bool IsCornered { get; }

    /// <summary>Whoever is cornered waits with his cards until his next turn; null where nobody may, or the answer comes later.</summary>
    LogicResult? Wait(CharacterId casterId);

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

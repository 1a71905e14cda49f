using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Changes;

/// <summary>A card is played; what it does hangs below.</summary>
public sealed class PlayCardChange : Change
{
    public override ChangeType Type => ChangeType.PlayCard;
    public CharacterId CasterId { get; set; }
    public CardId CardId { get; set; }
    public CharacterId TargetId { get; set; }
    public int CasterSpeed { get; set; }
}

/// <summary>The part of a card that was meant for later happens now.</summary>
public sealed class DelayedPlayCardChange : Change
{
    public override ChangeType Type => ChangeType.DelayedPlayCard;
    public CharacterId CasterId { get; set; }
    public CardId CardId { get; set; }
    public CharacterId TargetId { get; set; }
    public int RemainingMana { get; set; }
}

/// <summary>A potion is used; what it does hangs below.</summary>
public sealed class PlayElixirChange : Change
{
    public override ChangeType Type => ChangeType.PlayElixir;
    public string? ElixirId { get; set; }
    public PlayerId CasterId { get; set; }
    public PlayerId TargetId { get; set; }
    public int RemainingMana { get; set; }
}

/// <summary>Which cards a character may choose from; none ends the choice.</summary>
public sealed class SelectableCardChange : Change
{
    public override ChangeType Type => ChangeType.SelectableCard;
    public PlayerId PlayerId { get; set; }
    public CharacterId CharacterId { get; set; }
    public CardId[]? CardIds { get; set; }
}

/// <summary>Which card a side has chosen; −1 when it has none any more.</summary>
public sealed class SelectCardChange : Change
{
    public override ChangeType Type => ChangeType.SelectCard;

    /// <summary>The side that chooses.</summary>
    public PlayerId CasterId { get; set; }

    public CharacterId CharacterId { get; set; }
    public CardId CardId { get; set; }
    public CharacterId[]? PossibleTargets { get; set; }
}

/// <summary>A side aims at a character; with it, the cards that may be played there.</summary>
public sealed class SelectTargetChange : Change
{
    public override ChangeType Type => ChangeType.SelectTarget;
    public PlayerId CasterId { get; set; }
    public CharacterId TargetId { get; set; }
    public bool RequiresTargetUpdate { get; set; }
    public CardId[]? PlayableCards { get; set; }
}

/// <summary>A card is locked or free again.</summary>
public sealed class LockCardChange : Change
{
    public LockCardChange() { }

    public LockCardChange(CardId cardId, bool locked)
    {
        CardId = cardId;
        Locked = locked;
    }

    public override ChangeType Type => ChangeType.LockCard;
    public CardId CardId { get; set; }
    public bool Locked { get; set; }
}

/// <summary>The mana of a character's cards, in their order.</summary>
public sealed class UpdateManaChange : Change
{
    public override ChangeType Type => ChangeType.UpdateMana;
    public CharacterId Target { get; set; }
    public int[]? CardsMana { get; set; }
}

using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Rules.Battle.Requests;

/// <summary>A side plays a card on the target at which it aims.</summary>
/// <param name="Preview">Nothing is played: the answer tells whom the card is for.</param>
public sealed record SelectCardDTO(PlayerId PlayerId, CharacterId CasterId, CardId CardId, bool Preview = false);

/// <summary>A side aims at an opponent.</summary>
public sealed record SelectTargetDTO(PlayerId CasterPlayerId, CharacterId CasterId, CharacterId TargetId);

/// <summary>A side uses the potion that it carries.</summary>
/// <param name="TargetId">The side over which it was let go. Whom it reaches, the potion itself says.</param>
public sealed record UseElixirDTO(PlayerId CasterId, PlayerId TargetId);

using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>Who a fighter is: its side, its definition, and what the rules said when it entered.</summary>
public sealed record CharacterDataPack(PlayerId PlayerId, CharacterData CharacterData, CreateCharacterData CreateCharacterData);

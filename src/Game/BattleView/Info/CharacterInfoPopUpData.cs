using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleView.Info;

/// <summary>Those among whom the player can step to and fro, and the one he begins with.</summary>
public sealed record CharacterInfoPopUpData(IReadOnlyList<GameplayCharacter> Characters, int SelectedIndex);

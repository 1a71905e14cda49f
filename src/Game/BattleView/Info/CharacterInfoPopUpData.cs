using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleView.Info;

/// <summary>Those among whom the player can step to and fro, and the one he begins with.</summary>
/// <param name="AsksForEffects">He wants to know what lies on him.</param>
public sealed record CharacterInfoPopUpData(IReadOnlyList<GameplayCharacter> Characters, int SelectedIndex, bool AsksForEffects = false);

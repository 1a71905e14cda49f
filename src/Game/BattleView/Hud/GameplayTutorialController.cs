using Cowbell.Game.BattleView.Board;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>What lessons find in a battle, and whether the battle has begun for the player.</summary>
[Kept("Lessons wait until the whole field stands.", nameof(OnCharacterCardsSpawned))]
public sealed class GameplayTutorialController : SceneSingleton<GameplayTutorialController>
{
    private const double Settling = 0.8;

    /// <summary>Whoever taps one speech after the other away taps once a second, and once too often.</summary>
    public const double AfterWords = 1.2;

    private long _settles;

    /// <summary>Dims the battle below whoever is lifted out of it.</summary>
    public Box HighlightPanel { get; private set; } = null!;

    /// <summary>The opening words have been said and the displays are there. Before that nobody acts.</summary>
    public bool IsReady { get; private set; }

    /// <summary>The player has seen a hand of cards.</summary>
    public bool CharactersSpawned { get; set; }

    /// <summary>The battle stands still, or is about to, because something on the field is explained.</summary>
    public bool IsExplaining { get; set; }

    public bool IsHighlightActive => HighlightPanel.Object.Shown;

    /// <summary>Whether a finger that came down then was meant for the battle. One that still taps words away, or once too often, isn't.</summary>
    public bool IsMeant(long press) => IsReady && press >= _settles && press >= (HighlightController.TryGetInstance?.LastWords ?? 0) + Clock.Ticks(AfterWords);

    public void SetIsReady() => (IsReady, _settles) = (true, Clock.Real.Now + Clock.Ticks(Settling));

    public void OnCharacterCardsSpawned() => CharactersSpawned = true;

    protected override void Created()
    {
        ResetSingleton();
        SetInstance(this);
        HighlightPanel.Object.PutOn(BattleLayer.Highlight);
        HighlightPanel.Tapped += static () => HandController.TryGetInstance?.Insist();
    }
}

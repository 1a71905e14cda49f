using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>What lessons find in a battle, and whether the battle has begun for the player.</summary>
[Kept("Lessons wait until the whole field stands.", nameof(OnCharacterCardsSpawned))]
public sealed class GameplayTutorialController : SceneSingleton<GameplayTutorialController>
{
    private const double Settling = 0.8;

    /// <summary>Whoever taps one speech after the other away taps once too often.</summary>
    private const double AfterWords = 1.2;

    /// <summary>Where they went by themselves he was still reading: he has to see first that cards lie where they stood.</summary>
    private const double AfterPassing = 2.7;

    /// <summary>And goes on like that, in the same place, until he sees that there is nothing more to tap away: so long he has for it.</summary>
    private const double Rhythm = 3.6, Noticing = 4.5;
    private const float SamePlace = 70;

    /// <summary>So long a hand is seen awake before it takes a tap.</summary>
    private const double Seeing = 0.3;

    private (long Time, Vector2 Place) _lastPress;
    private bool _isForWords;
    private long _settles;

    /// <summary>Dims the battle below whoever is lifted out of it.</summary>
    public Box HighlightPanel { get; private set; } = null!;

    /// <summary>The opening words have been said and the displays are there. Before that nobody acts.</summary>
    public bool IsReady { get; private set; }

    /// <summary>The player has seen a hand of cards.</summary>
    public bool CharactersSpawned { get; set; }

    /// <summary>The battle stands still, or is about to, because something on the field is explained.</summary>
    public bool IsExplaining { get; set; }

    /// <summary>One of the player's animals says what a card is good for.</summary>
    public bool IsHinting { get; set; }

    public bool IsHighlightActive => HighlightPanel.Object.Shown;

    /// <summary>Whether the finger that came down last was meant for the battle. One that still taps words away, or goes on with it, isn't.</summary>
    public bool IsTapMeant => !_isForWords;

    /// <summary>Whether the hand looks as if it took taps: a moment before it does.</summary>
    public bool IsHandAwake => !IsForWords(Clock.Real.Now + Clock.Ticks(Seeing), Stage.Input.Pointer);

    /// <summary>From then on nobody has words to tap away any more.</summary>
    private long Free => !IsReady ? long.MaxValue : Math.Max(_settles, HighlightController.TryGetInstance is { LastWords: > 0 and var gone } words ? gone + Clock.Ticks(words.HavePassed ? AfterPassing : AfterWords) : 0);

    public void SetIsReady() => (IsReady, _settles) = (true, Clock.Real.Now + Clock.Ticks(Settling));

    public void OnCharacterCardsSpawned() => CharactersSpawned = true;

    protected override void Created()
    {
        ResetSingleton();
        SetInstance(this);
        HighlightPanel.Object.PutOn(BattleLayer.Highlight);
        HighlightPanel.Tapped += static () => HandController.TryGetInstance?.Insist();
        Stage.Input.Happened += Watch;
    }

    protected override void Destroyed()
    {
        Stage.Input.Happened -= Watch;
        base.Destroyed();
    }

    private void Watch(InputEvent happening)
    {
        if (happening.Kind != InputKind.Press) return;
        var now = Clock.Real.Now;
        _isForWords = HighlightController.TryGetInstance is { HasWords: true } || IsForWords(now, happening.Place);
        _lastPress = (now, happening.Place);
    }

    private bool IsForWords(long time, Vector2 place) => time < Free
        || _isForWords && time < Free + Clock.Ticks(Noticing) && time < _lastPress.Time + Clock.Ticks(Rhythm) && Vector2.Distance(place, _lastPress.Place) < SamePlace * Canvas.ScaleOf(Stage.Screen);
}

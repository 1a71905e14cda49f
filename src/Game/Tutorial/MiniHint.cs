using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Matches;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Game.Tutorial.Lessons;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.Tutorial;

/// <summary>Watches one of the player's animals in a battle, and says for a moment what it is good for when that moment has come: once in a player's life.</summary>
public abstract class MiniHint : Component
{
    private const double CheckRate = 0.5;
    private const float HintDuration = 3;

    private double _lastCheck;

    protected GameplayCharacter Character { get; private set; } = null!;

    protected GameplayView View => Character.View;

    /// <summary>One of <see cref="TutorialType"/>.</summary>
    protected abstract int Id { get; }

    protected abstract string Words { get; }

    protected virtual float WidestLine => 620;

    /// <summary>Gives an animal its hint, if there is one that the player doesn't know.</summary>
    public static void AddTo(GameplayCharacter character)
    {
        var view = character.View;
        if (!character.Slot.IsPlayerSlot || !view.Kind.HasLessons || !view.Kind.Counts(view.GameplayData)) return;
        MiniHint? hint = character.Data.Id switch
        {
            "Fox" => new FoxMiniHint(),
            "Goat" => new GoatMiniHint(),
            "Onagar" => new OnagerMiniHint(),
            _ => null,
        };
        if (hint is null || UserProfile.Instance.IsTutorialViewed(hint.Id)) return;
        hint.Character = character;
        character.Object.Add(hint);
    }

    /// <summary>What it is about, if now is its moment. Asked while the player thinks about his cards.</summary>
    protected abstract Element? FindTarget();

    /// <summary>One of the animal's cards, if the player holds it and can pay it.</summary>
    protected Element? FindCard(int place) =>
        Character.Data.Cards.ElementAtOrDefault(place) is { } data && Character.GetGameplayCard(data.Id) is { } card && card.CurrentMana >= card.RequiredMana ? Element.Of(card.Object) : null;

    protected override void Update()
    {
        if (Clock.Game.Time < _lastCheck + CheckRate) return;
        _lastCheck = Clock.Game.Time;
        // Over what he reads about a card nobody talks.
        if (View.GameplayFinished || !BattleStep.IsPlayersMove(View) || View.UIController.IsCardInfoPanelActive || TutorialController.TryGetInstance is { IsTutorialActive: true } || FindTarget() is not { } target) return;
        TutorialController.Instance.SetViewed(Id);
        Say(target, View).Go();
        Destroy();
    }

    /// <summary>Once the player has chosen a card, or asks himself what one does, it is too late for advice.</summary>
    private async Task Say(Element target, GameplayView view)
    {
        var isRead = false;
        using var hint = DialogController.Instance.ShowDialog(new DialogMessageData
        {
            Type = DialogType.MiniHintDialog, Message = Words, Duration = HintDuration, Singleton = true, Target = target.Object,
            Position = new(0, -target.Size.Y / 2), ReverseScale = DialogController.ShareOf(target.Object) > 0.5f, WidestLine = WidestLine, Spares = [.. BattleWords.FindPlaces(view)],
        }, () => isRead = true);
        var over = hint.ShowTask();
        var bubble = DialogController.Instance.FindBubble(hint);
        view.TutorialController.IsHinting = true;
        try { await Frames.Until(() => isRead || over.IsCompleted || !BattleStep.IsPlayersMove(view) || view.UIController.IsCardInfoPanelActive, view.Lifetime); }
        finally { view.TutorialController.IsHinting = false; }
        // Whoever was about to tap it away plays no card that lies behind it.
        if (bubble.Alive()) HighlightController.Instance.TakeLateTaps(isRead, bubble);
    }
}

/// <summary>Whoever comes back to where he has lost hears how the fox fights there. He says it from his picture: over his head others stand.</summary>
public sealed class FoxMiniHint : MiniHint
{
    private const int MiniHintLevel = 7;

    protected override int Id => TutorialType.FoxMiniHint;
    protected override string Words => DynamicTexts.GetText("Fox_MiniHint");

    // Beside his picture lie the cards.
    protected override float WidestLine => 300;

    protected override Element? FindTarget() =>
        View.GameplayData.LevelId == MiniHintLevel && CampaignMatch.IsAnotherTry(View.GameplayData) && View.UIController.GetPlayerCharacter() == Character
            ? View.UIController.PlayerPanel : null;
}

/// <summary>Somebody has fallen, and the goat has a bottle for that.</summary>
public sealed class GoatMiniHint : MiniHint
{
    protected override int Id => TutorialType.GoatMiniHint;
    protected override string Words => DynamicTexts.GetText("Goat_MiniHint");

    protected override Element? FindTarget() =>
        View.UIController.IsPlayerAngerReady && View.GetPlayerCharacters().Exists(static friend => friend.IsDead) ? FindCard(Character.Data.Cards.Length - 1) : null;
}

/// <summary>Three blows were spent on the last opponent; one hard one is worth more there.</summary>
public sealed class OnagerMiniHint : MiniHint
{
    private const int WrongCard = 1;

    private int? _lastPlayedCardCount;
    private bool _hasErred;

    protected override int Id => TutorialType.OnagerMiniHint;
    protected override string Words => DynamicTexts.GetText("Onager_MiniHint");

    protected override Element? FindTarget()
    {
        if (View.UIController.RemainingEnemies != 1)
        {
            (_lastPlayedCardCount, _hasErred) = (null, false);
            return null;
        }
        _lastPlayedCardCount ??= Character.PlayedCardCount;
        _hasErred |= Character.PlayedCardCount > _lastPlayedCardCount && Character.LastPlayedCardId == Character.FindCardId(Character.Data.Cards[WrongCard].Id);
        return _hasErred ? FindCard(0) : null;
    }
}

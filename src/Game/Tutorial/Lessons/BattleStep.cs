using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>A step that takes place in a battle. With the battle it is over, too.</summary>
public abstract class BattleStep : TutorialBase
{
    public override bool KeepsInBattle => Battle is not null;

    /// <summary>Null when there is none any more, or it is decided.</summary>
    protected static GameplayView? Battle => GameplayView.TryGetInstance is { GameplayFinished: false } view ? view : null;

    /// <summary>Whether the player holds his cards, and nobody moves.</summary>
    protected internal static bool IsPlayersMove(GameplayView view) =>
        view is { UnderAnim: false, TutorialController.IsReady: true, UIController: { IsPlayerTurn: true, IsCovered: false }, Cards.Count: > 0 };

    protected override Task WaitBeforeShowTask() => Until(IsPlayersMove);

    /// <summary>Waits for something in the battle, or for its end.</summary>
    protected async Task Until(Predicate<GameplayView> condition) => await Frames.Until(() => Battle is not { } view || condition(view), Running);

    /// <inheritdoc cref="PlayCard(GameplayCard2, string, bool)"/>
    /// <param name="place">From the right.</param>
    protected Task PlayCard(int place, string words) => PlayCard(Battle?.Cards.ElementAtOrDefault(place), words);

    /// <summary>Has the player play one of his cards, which is all that he can do then. Where it costs too much, he plays what he likes.</summary>
    /// <param name="isChoice">It is for all of his own, and he may know something better: what else he can play answers, too, and ends the step as well.</param>
    protected async Task PlayCard(GameplayCard2? card, string words, bool isChoice = false)
    {
        if (Battle is not { } view) return;
        var action = view.ActionNo;
        if (card is not null && card.CurrentMana >= card.RequiredMana)
        {
            using var guide = Guide();
            List<GameplayCharacter?> fighters = [view.UIController.GetPlayerCharacter(), view.UIController.GetOpponentCharacter()];
            List<GameplayCard2> cards = [card];
            if (isChoice)
            {
                fighters = [.. view.GetPlayerCharacters().Where(static one => !one.IsDead), view.AimedAt];
                cards.AddRange(view.Cards.Where(other => other != card && other.IsReady));
            }
            using var light = new Spotlight(view, fighters, cards);
            foreach (var one in cards) one.SetTutorialMode(true);
            var control = Element.Of(card.Object)!;
            using var pointer = HandController.Instance.ShowHand(control);
            using var bubble = Say(control, words, beside: false);
            await Until(now => now.ActionNo > action);
        }
        else await Until(now => now.ActionNo > action);
    }

    /// <summary>Until it is disposed, all is dark but some fighters and cards.</summary>
    protected sealed class Spotlight : IDisposable
    {
        private readonly GameplayView _view;
        private readonly List<GameplayCharacter> _fighters;
        private readonly IReadOnlyList<GameplayCard2> _cards;

        public Spotlight(GameplayView view, IEnumerable<GameplayCharacter?> fighters, IReadOnlyList<GameplayCard2> cards)
        {
            (_view, _fighters, _cards) = (view, [.. fighters.OfType<GameplayCharacter>()], cards);
            _view.TutorialController.HighlightPanel.Object.Shown = true;
            foreach (var fighter in _fighters)
            {
                fighter.SetTutorialLayer();
                fighter.SetTutorialMode(true);
            }
            foreach (var card in _cards) card.SetLayerOnTop();
        }

        public void Dispose()
        {
            if (!_view.Alive()) return;
            _view.TutorialController.HighlightPanel.Object.Shown = false;
            foreach (var fighter in _fighters.Where(static one => one.Alive()))
            {
                fighter.SetTutorialMode(false);
                fighter.SetDefaultLayer();
            }
            foreach (var card in _cards.Where(static one => one.Alive()))
            {
                card.SetTutorialMode(false);
                card.SetDefaultLayer();
            }
        }
    }
}

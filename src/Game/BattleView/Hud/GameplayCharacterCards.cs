/*
 * Builds and runs the hand of cards for one character at a time. SetData clears the old hand,
 * makes one card per usable slot, fans them out and registers each with the view; ReleaseCards
 * sends them off and forgets whose hand it was. Between the two, mana updates reach the cards only
 * if they name the same character. Update runs each frame to show the wait button, pass on whether
 * the hand is awake, and move the explanation to whichever card the pointer reaches.
 */
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The cards of whoever acts, fanned out like a hand.</summary>
public sealed class GameplayCharacterCards : Component
{
    private const float Step = 234, Tilt = 2.5f, Stagger = 0.04f;

    private readonly List<GameplayCard2> _cards = [];
    private Box _cardParent = null!;
    private Button _btnWait = null!;
    private GameplayCard2? _inspected;
    private GameplayView? _view;

    public CharacterId CharacterId { get; private set; } = CharacterId.Null();

    public IReadOnlyList<GameplayCard2> Cards => _cards;

    public void SetData(GameplayView view, CharacterDataPack data, IReadOnlyList<int> cardsMana, IReadOnlyList<int>? previousMana = null)
    {
        ReleaseCards();
        _view = view;
        var (definition, created) = (data.CharacterData, data.CreateCharacterData);
        CharacterId = created.CharacterId;
        // Only places that have both a card id and a definition get a card: three ids and two
        // definitions make two cards, and null ids make an empty hand.
        var count = Math.Min(created.CardIds?.Length ?? 0, definition.Cards.Length);
        for (var i = 0; i < count; i++)
        {
            var (place, card) = (i, definition.Cards[i]);
            var made = Stage.Views.Make<GameplayCard2>(_cardParent.Object, widget =>
            {
                PutInFan(widget, place, count);
                widget.SetCard(view, card, created.CardIds![place], place, created.DynamicData?.GetCardLevel(card.Id) ?? 0, data.PlayerId, CharacterId,
                    place < cardsMana.Count ? cardsMana[place] : 0, previousMana is { } before && place < before.Count ? before[place] : null);
            });
            made.Inspected += Inspect;
            _cards.Add(made);
            view.AddCard(made);
        }
    }

    /// <param name="played">The card for which the hand goes, if it does so for one.</param>
    public void ReleaseCards(CardId? played = null)
    {
        _inspected = null;
        foreach (var card in _cards) card.Leave(card.CardId == played);
        _cards.Clear();
        // Without an owner, a late UpdateMana for the former character no longer matches.
        CharacterId = CharacterId.Null();
    }

    public void UpdateMana(CharacterId characterId, IReadOnlyList<int> cardsMana)
    {
        if (characterId != CharacterId) return;
        // The shorter list sets the limit, so surplus cards keep their mana.
        for (var i = 0; i < Math.Min(_cards.Count, cardsMana.Count); i++) _cards[i].SetMana(cardsMana[i]);
        UpdateCards();
    }

    public void UpdateCards()
    {
        foreach (var card in _cards) card.UpdateCard();
    }

    /// <summary>Leaves some cards out; all others are shown.</summary>
    public void HideCardsAtIndex(params IReadOnlyList<int> cardIndexes)
    {
        // An empty list changes nothing, so cards hidden earlier stay hidden.
        if (cardIndexes.Count == 0) return;
        for (var i = 0; i < _cards.Count; i++) _cards[i].Object.Shown = !cardIndexes.Contains(i);
    }

    protected override void Created() => _btnWait.Tapped += () => _view?.Wait().Go();

    // A finger that rests on a card and then slides on has the next one explained.
    protected override void Update()
    {
        _btnWait.Object.Shown = _cards.Count > 0 && _view is { IsCornered: true };
        var isAwake = _view?.TutorialController.IsHandAwake != false;
        foreach (var card in _cards) card.SetAwake(isAwake);
        // The explanation stays while the pointer is on its card, and also over a gap, until
        // another card holds it.
        if (_inspected is null || _inspected.Holds(Stage.Input.Pointer)) return;
        if (_cards.Find(card => card.Holds(Stage.Input.Pointer)) is { } next) BeginCardInspection(next);
    }

    private void Inspect(GameplayCard2 card, bool held)
    {
        if (held) BeginCardInspection(card);
        else
        {
            _inspected?.HideCardInfo();
            _inspected = null;
        }
    }

    private void BeginCardInspection(GameplayCard2 card)
    {
        _inspected?.HideCardInfo();
        _inspected = card;
        card.ShowCardInfo();
    }

    // The first card lies at the right.
    private static void PutInFan(GameplayCard2 card, int place, int count)
    {
        // Places are counted from the middle: with three cards, way is 1, 0 and -1, so X is 234, 0
        // and -234, and the outer two get Y 8 and tilt 2.5 degrees either way.
        var way = (count - 1) / 2f - place;
        var element = Element.Of(card.Object)!;
        (element.X, element.Y, element.Delay) = (way * Step, MathF.Abs(way) * 8, place * Stagger);
        card.Object.Angle = way * Tilt;
    }
}

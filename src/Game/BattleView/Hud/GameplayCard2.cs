using System.Globalization;
using System.Numerics;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>A card in the player's hand. A tap plays it, so does letting it go over somebody; a long press explains it.</summary>
[Kept("The cards of whoever falls leave with him.", nameof(SetDeadState))]
public sealed partial class GameplayCard2 : Component
{
    private const float Raised = 26, Height = 154;

    /// <summary>Others who get so much of what the one aimed at gets are struck as hard as he.</summary>
    private const float AlikeShare = 0.7f;

    /// <summary>Seconds of a finger that was still busy with something else, and of a mouse that rests because somebody reads.</summary>
    private const double Unasked = 0.5, Rest = 0.6;

    private static readonly ArtName _sword = new("kit/icon-sword"), _skull = new("icons/marks/skull");

    private static readonly string[] _tones = ["common", "turquoise", "saffron"];

    private readonly List<ManaItem> _manaItems = [];
    private Button _btnCard = null!;
    private Image _imgBackground = null!, _lockPanel = null!, _imgAnger = null!;
    private Box _plate = null!, _empty = null!, _spent = null!, _light = null!, _asleep = null!;
    private Label _txtName = null!, _txtDamage = null!, _txtReach = null!, _txtAnswer = null!;
    private Image _imgDamage = null!, _imgAnswer = null!;
    private Box _whose = null!;
    private HeadItem _head = null!, _besidesHead = null!;
    private Row _damage = null!, _answer = null!, _besides = null!;
    private Row _manaLayout = null!;
    private GameplayView? _view;
    private CardData? _card;
    private int _level, _place, _currentMana;
    private float _displayedMana;
    private bool _isLocked, _isUsedUp, _isDead, _isGone, _needsAnger, _tutorialMode, _isHovered;
    private long _takesTaps, _readAt = -1;
    private bool _isExplained;
    private CancellationTokenSource? _resting;
    private PlayerId _playerId;
    private CharacterId _characterId;
    private bool _fellsMost, _isAnswered;
    private Fall? _fall;
    private int _revival, _hits;
    private GameplayCharacter? _riser;
    private Tween? _lightAnim;
    private Tween? _manaGainTween, _lowManaAnim, _tutorialManaAnim, _lift, _shockManaAnim;

    public CardId CardId { get; private set; } = CardId.Null();

    public string? StringId => _card?.Id;

    /// <summary>Mana as it is shown.</summary>
    public int CurrentMana => _currentMana;

    public int RequiredMana => _manaItems.Count;

    public int MissingMana => Math.Max(0, _manaItems.Count - _currentMana);

    /// <summary>It can be played now.</summary>
    public bool IsReady => !_isLocked && !_isUsedUp && !_isDead && _currentMana >= _manaItems.Count && !LacksAnger;

    /// <summary>Whether it wants a full bell.</summary>
    public bool NeedsAnger => _needsAnger;

    /// <summary>What it takes from whoever is aimed at.</summary>
    public int Damage { get; private set; }

    /// <summary>During a lesson only the cards that it lights up can be played.</summary>
    private bool IsAllowed => _tutorialMode || TutorialController.TryGetInstance is not { IsTutorialActive: true };

    /// <summary>Told with true when a finger rests on the card, with false when it lets go.</summary>
    public event Action<GameplayCard2, bool>? Inspected;

    /// <param name="place">Its number among the character's cards; that is how precious it looks.</param>
    /// <param name="previousMana">What it had before this turn; the new drops fill up from there.</param>
    public void SetCard(GameplayView view, CardData card, CardId cardId, int place, int level, PlayerId playerId, CharacterId characterId, int currentMana, int? previousMana)
    {
        _manaGainTween?.Stop();
        (_view, _card, CardId, _place, _level, _playerId, _characterId) = (view, card, cardId, place, level, playerId, characterId);
        (_currentMana, _displayedMana) = (currentMana, previousMana ?? currentMana);
        _imgBackground.Art = card.CardArtLoader;
        _txtName.Text = card.Title;
        _needsAnger = card.TriggerConditions.Any(static condition => condition is ConditionAnger);
        _imgAnger.Object.Shown = _needsAnger;
        _takesTaps = Clock.Real.Now + Clock.Ticks(Unasked);
        UpdateCard();
        if (previousMana is { } before) AnimateManaFrom(before);
    }

    /// <summary>Shows what it costs now, what it has, and what it would do.</summary>
    public void UpdateCard()
    {
        if (_card is null || _view is null) return;
        if (_view.GetCardSnapshot(CardId) is { } card)
        {
            (_isLocked, _isUsedUp) = (card.IsLocked, card.IsUsedUp);
            // Held over somebody, it speaks of him.
            if (_below is { } below && _view.Foretell(below) is { } blow) ShowDamage(blow.Damage, blow.Hindrance, blow.IsDeadly, blow.Cost);
            else ShowDamage(card.Damage, card.Hindrance, card.IsDeadly, card.Cost);
            (_revival, _riser) = (card.Revival, card.Riser is { } riser ? _view.GetCharacter(riser) : null);
            ShowReach(_below ?? _view.AimedAt);
        }
        var own = _card.GetLevelData(_level)?.RequiredMana ?? 0;
        var now = _view.GetCardRequiredMana(CardId);
        var shocked = now >= 0 && now != own;
        SetManaItems(now < 0 ? own : now);
        if (shocked == _shockManaAnim is { Running: true }) return;
        _shockManaAnim?.Stop();
        _manaLayout.X = 0;
        if (shocked) _shockManaAnim = this.Tween(static (card, x) => card._manaLayout.X = x, -2, 2, 0.07, Ease.Line).Loop(andBack: true);
    }

    /// <summary>It has other drops than before. What it shows of itself waits for <see cref="UpdateCard"/>: that depends on the cards beside it.</summary>
    public void SetMana(int currentMana)
    {
        if (_currentMana == currentMana) return;
        _manaGainTween?.Stop();
        _displayedMana = _currentMana = currentMana;
    }

    /// <summary>The drops that came with this turn fill up, then they flash.</summary>
    public void AnimateManaFrom(int previousMana)
    {
        _manaGainTween?.Stop();
        _displayedMana = Math.Min(previousMana, _currentMana);
        ShowDrops();
        if (previousMana >= _currentMana) return;
        _manaGainTween = this.Tween((card, mana) =>
        {
            card._displayedMana = mana;
            card.ShowDrops();
            if (mana < card._currentMana) return;
            for (var i = Math.Max(0, previousMana); i < Math.Min(card._currentMana, card._manaItems.Count); i++) card._manaItems[i].Flash();
        }, _displayedMana, _currentMana, 0.45, Ease.Line, Clock.Game).After(0.15);
    }

    /// <summary>In the dusk it takes no taps yet: words have just gone that were tapped away.</summary>
    public void SetAwake(bool isAwake) => _asleep.Object.Shown = !isAwake;

    public void SetLocked(bool locked)
    {
        _isLocked = locked;
        ShowState();
    }

    public void SetDeadState(bool isDead)
    {
        _isDead = isDead;
        ShowState();
    }

    /// <summary>Leaves the hand: the one that was played leaps up, the others go down.</summary>
    public void Leave(bool played)
    {
        Element.Of(Object)!.Input = false;
        _isGone = true;
        _view?.WeighNoMore(CardId);
        _carry?.Stop();
        PutDown();
        // Nobody reads about it any more.
        _resting.CancelLastLoad();
        _resting = null;
        Vanish().Go();

        async Task Vanish()
        {
            var (place, scale) = (Object.Position, Object.Scale);
            await this.Tween((card, u) =>
            {
                card.Object.Position = place + new Vector2(0, played ? -90 * Ease.QuadOut.At(u) : 260 * Ease.QuadIn.At(u));
                card.Object.Scale = scale * (played ? 1 + 0.25f * u : 1);
                card.Object.Opacity = 1 - u * u;
            }, 0, 1, played ? 0.2 : 0.14, Ease.Line);
            Object.Destroy();
        }
    }

    /// <summary>Says that it hasn't enough mana.</summary>
    public void ShowLowManaEffect()
    {
        Spectacle.PlaySound("card-nomana");
        _lowManaAnim?.Finish();
        _lowManaAnim = this.Tween(static (card, u) => card._btnCard.X = 8 * MathF.Sin(u * MathF.Tau * 3) * (1 - u), 0, 1, 0.18, Ease.Line);
    }

    /// <summary>Plays it on whoever is aimed at.</summary>
    public void SelectCard()
    {
        if (IsAllowed) _view?.SelectCard(_playerId, _characterId, CardId).Go();
    }

    /// <summary>Explains it in large.</summary>
    public void ShowCardInfo()
    {
        _isExplained = true;
        if (_card is null || TutorialController.TryGetInstance is { IsTutorialActive: true }) return;
        // This covers what stands at whoever is aimed at, and says it in its place.
        var aim = _view?.AimedAt is { IsDead: false } one ? one : null;
        _view?.UIController.ShowCardInfo(_card, _level, Damage, TellLack(), aim, aim is null ? null : AimForecast.Tell(_view.Foretell(CardId, aim), aim.Hud.HP)?.Word);
        Weigh(true);
        Lift(true);
    }

    public void HideCardInfo()
    {
        _isExplained = false;
        _view?.UIController.HideCardInfo();
        Weigh(_isHovered);
        Lift(_isHovered);
    }

    /// <summary>Draws it above a dimmed battle.</summary>
    public void SetLayerOnTop() => Object.PutOn(BattleLayer.Raised);

    public void SetDefaultLayer()
    {
        if (_tutorialMode) SetLayerOnTop();
        else Object.DrawOrder = null;
    }

    public void SetTutorialMode(bool state)
    {
        _tutorialMode = state;
        if (state) _takesTaps = Clock.Real.Now + Clock.Ticks(Unasked);
    }

    /// <summary>Points at its drops.</summary>
    public void SetManaTutorialMode(bool state)
    {
        _tutorialManaAnim?.Stop();
        _manaLayout.Object.Scale = Vector2.One;
        if (state)
        {
            SetLayerOnTop();
            _tutorialManaAnim = this.Tween(static (card, scale) => card._manaLayout.Object.Scale = new Vector2(scale), 1, 1.2f, 0.45, Ease.SineInOut).Loop(andBack: true);
        }
        else SetDefaultLayer();
    }

    /// <summary>Whether a point of the window lies on it.</summary>
    public bool Holds(Vector2 pixel)
    {
        var place = Object.FromScreen(pixel);
        return MathF.Abs(place.X) <= _btnCard.Size.X / 2 && MathF.Abs(place.Y) <= _btnCard.Size.Y / 2;
    }

    protected override void Created()
    {
        _btnCard.Tapped += Tap;
        _btnCard.Held += held =>
        {
            // From now on he reads for as long as his finger rests.
            if (held)
            {
                _resting.CancelLastLoad();
                _resting = null;
            }
            Inspected?.Invoke(this, held);
            if (held && _view?.UIController.IsCardInfoPanelActive == true) _readAt = Stage.Taps.PressedAt;
        };
        _btnCard.Dragged += Follow;
        // A finger that has read may go on to the next card, and over the words. Only well above the hand it takes along the one of which it has read last, if it came down on that.
        _btnCard.TornOff = place => _isExplained && place.Y < -_btnCard.Size.Y && _view?.UIController.IsOverCardInfo(Vector2.Transform(place, _btnCard.Object.ToScreen)) != true;
        _btnCard.Hovered += hovered =>
        {
            _isHovered = hovered;
            Lift(hovered);
            Weigh(hovered);
            ExplainAtRest(hovered).Go();
        };
    }

    protected override void Destroyed() => _resting.CancelLastLoad();

    private void Tap()
    {
        // Whose finger came down before the card was there, or for something else, hasn't chosen anything yet.
        // And over whose finger a page has come by a key, he sees to that first.
        if (Stage.Taps.PressedAt < _takesTaps || _view is not { TutorialController.IsTapMeant: true, UIController.IsCovered: false }) return;
        // What was told of a card goes with the next tap, and the mouse that still rests there asks for nothing.
        ExplainAtRest(false).Go();
        SelectCard();
    }

    // What can't be played promises nothing.
    private void Weigh(bool looks)
    {
        if (looks && !_isGone && !_isLocked && !_isUsedUp) _view?.Weigh(CardId);
        else _view?.WeighNoMore(CardId);
    }

    private async Task ExplainAtRest(bool hovered)
    {
        _resting.CancelLastLoad();
        if (!hovered)
        {
            if (_resting != null) Inspected?.Invoke(this, false);
            _resting = null;
            return;
        }
        _resting = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        await Clock.Real.Delay(Rest, _resting.Token);
        // Of two things he reads one after the other.
        if (_view is { TutorialController: { IsHinting: true } lessons }) await Frames.Until(() => !lessons.IsHinting, _resting.Token);
        Inspected?.Invoke(this, true);
        // A mouse may be left lying there.
        await Clock.Real.Delay(DialogController.TimeToRead(_card?.GetDescription(_level) ?? ""), _resting.Token);
        Inspected?.Invoke(this, false);
    }

    /// <summary>How much it still lacks; null where that is nothing, or nothing that fills up.</summary>
    private string? TellLack() => _isLocked || _isUsedUp || _isDead ? null
        : MissingMana > 0 ? DynamicTexts.GetText("Gameplay_LacksDrops").WithParam(MissingMana)
        : LacksAnger ? DynamicTexts.GetText("AngerTriggerError") : null;

    private void Lift(bool up)
    {
        _lift?.Stop();
        _lift = this.Tween(static (card, y) => card._btnCard.Y = card._manaLayout.Y = y, _btnCard.Y, up ? -Raised : 0, 0.14);
    }

    private void SetManaItems(int required)
    {
        while (_manaItems.Count > required)
        {
            _manaItems[^1].Object.Destroy();
            _manaItems.RemoveAt(_manaItems.Count - 1);
        }
        while (_manaItems.Count < required) _manaItems.Add(Stage.Views.Make<ManaItem>(_manaLayout.Object));
        _manaLayout.Object.Shown = required > 0;
        ShowDrops();
        ShowState();
    }

    private void ShowDamage(int? damage, StatusType hindrance, bool isDeadly, int cost)
    {
        Damage = damage ?? 0;
        _damage.Object.Shown = damage is not null && !_isUsedUp;
        // What comes back has words of its own above the number: it may cost more than the blow is worth.
        var isAnswered = hindrance == StatusType.CounterAttack;
        _isAnswered = (isAnswered || cost > 0) && _damage.Object.Shown;
        if (_isAnswered)
            (_txtAnswer.Text, _imgAnswer.Art) = isDeadly ? (DynamicTexts.GetText("Gameplay_FallsByAnswer"), _skull)
                : isAnswered ? (AimForecast.TextOf(hindrance), StatusCollection.GetIcon(hindrance))
                : (DynamicTexts.GetText("Gameplay_CostsHimself").WithParam(cost), _sword);
        var isHindered = hindrance != StatusType.None && !isAnswered;
        _txtDamage.Text = Damage > 0 ? Damage.ToString(CultureInfo.InvariantCulture)
            : isHindered ? AimForecast.TextOf(hindrance) : DynamicTexts.GetText("Gameplay_NoDamage");
        // Instead of the sword stands what he has against it.
        _imgDamage.Art = isHindered ? StatusCollection.GetIcon(hindrance) : _sword;
    }

    // One number looks small beside that of a card for one alone: so it says how many it strikes. Whom it only grazes besides, it shows beside the number. And a card that fells somebody says whom, and how likely.
    // While the player learns to read that, the one that fells most shines; later he weighs them himself.
    private void ShowReach(GameplayCharacter? aim)
    {
        var blow = aim is { IsDead: false } ? _view!.Foretell(CardId, aim) : null;
        var others = blow?.Beside ?? [];
        _hits = blow is { Damage: > 0, Chance: < AimForecast.Usual } ? blow.Chance : 0;
        _txtReach.Object.Shown = others.Length > 0 && Damage > 0 && Array.TrueForAll(others, one => one.Damage >= Damage * AlikeShare);
        if (_txtReach.Object.Shown) _txtReach.Text = DynamicTexts.GetText("Gameplay_SpeedMultiplier").WithParam((others.Length + 1).ToString(CultureInfo.InvariantCulture));
        var grazed = !_txtReach.Object.Shown && Damage > 0 && others is [var only] ? _view!.GetCharacter(only.Target) : null;
        _besides.Object.Shown = grazed is not null;
        if (grazed is not null) _besidesHead.SetData(grazed);
        _fall = FindFall(aim);
        _fellsMost = _fall is { Chance: >= AimForecast.Usual } fall && _view!.Kind.TeachesCards(_view.GameplayData) && !_view.Cards.Exists(card => card != this && card.IsReady && card.FindFall(aim)?.Count > fall.Count);
    }

    /// <summary>Whom it fells, if luck stays out of it: the one who is aimed at, else whoever beside him falls most likely.</summary>
    private Fall? FindFall(GameplayCharacter? aim)
    {
        if (aim is not { IsDead: false } || _view!.Foretell(CardId, aim) is not { } blow || blow is { Cost: > 0, IsDeadly: true }) return null;
        SideBlow[] beside = [.. (blow.Beside ?? []).Where(static one => one.Falls > 0)];
        if (blow.Chance > 0 && _view.GetCharacterStats(aim.CharacterId)?.CurrentStats.Health <= blow.Damage) return new Fall(aim, blow.Chance, beside.Length + 1);
        return beside.MaxBy(static one => one.Falls) is { } likeliest && _view.GetCharacter(likeliest.Target) is { } who ? new Fall(who, likeliest.Falls, beside.Length) : null;
    }

    private void ShowDrops()
    {
        for (var i = 0; i < _manaItems.Count; i++) _manaItems[i].Fill(_displayedMana - i);
        // Its picture comes to light as it fills.
        var full = _manaItems.Count == 0 ? 1 : Math.Clamp(_displayedMana / _manaItems.Count, 0, 1);
        if (_needsAnger && _view?.UIController.PlayerAnger is { } anger) full = Math.Min(full, anger / 100f);
        _empty.Height = Height * (1 - full);
        _empty.Object.Shown = full < 1;
    }

    private bool LacksAnger => _needsAnger && _view?.UIController.IsPlayerAngerReady != true;

    private void ShowState()
    {
        var tones = Stage.Views.Style.Tones;
        var lacksMana = _currentMana < _manaItems.Count;
        var lacksAnger = LacksAnger;
        // Grey is what doesn't fill up by waiting.
        var isOut = _isLocked || _isUsedUp || _isDead;
        _imgBackground.Grey = isOut;
        _lockPanel.Object.Shown = _isLocked && !_isUsedUp;
        _spent.Object.Shown = _isUsedUp;
        _btnCard.Tone = tones[isOut ? "ash" : _tones[Math.Min(_place, _tones.Length - 1)]];
        _plate.Tone = isOut || lacksMana || lacksAnger ? tones["ash"] : null;
        _manaLayout.Tone = lacksMana || lacksAnger ? tones["red"] : null;
        _imgAnger.Grey = lacksAnger;
        ShowLight(_fellsMost && IsReady);
        var fall = _isAnswered || !IsReady ? null : _fall;
        var strays = !_isAnswered && fall is null && IsReady && _hits > 0;
        // Whoever waits for a friend shall know that he may stay down.
        var riser = !_isAnswered && fall is null && !strays && _revival is > 0 and < 100 && !_isUsedUp ? _riser : null;
        _answer.Object.Shown = _isAnswered || fall is not null || strays || riser is not null;
        _answer.Look = Stage.Views.Style.Looks[_isAnswered ? "answer-pill" : "fall-pill"];
        // Of several his face tells whose number it is.
        _imgAnswer.Object.Shown = _isAnswered;
        _whose.Object.Shown = (fall?.Who ?? riser) is not null;
        if ((fall?.Who ?? riser) is { } who) _head.SetData(who);
        if (fall is not null) _txtAnswer.Text = AimForecast.TellFall(fall.Chance);
        else if (strays) _txtAnswer.Text = AimForecast.TellHit(_hits);
        else if (riser is not null) _txtAnswer.Text = DynamicTexts.GetText("Gameplay_MayRise").WithParam(_revival);
    }

    /// <param name="Who">Whose chance is told.</param>
    /// <param name="Chance">In percent.</param>
    /// <param name="Count">How many fall with him, himself among them.</param>
    private sealed record Fall(GameplayCharacter Who, int Chance, int Count);

    private void ShowLight(bool shines)
    {
        if (_light.Object.Shown == shines) return;
        _light.Object.Shown = shines;
        _lightAnim?.Stop();
        // It flares up once: a light that breathes would have the hand drawn anew in every frame.
        if (shines) _lightAnim = this.Tween(static (card, u) => (card._light.Object.Opacity, card._light.Object.Scale) = (Math.Min(1, 2 * u), new Vector2(1.12f - 0.12f * u)), 0, 1, 0.3);
    }
}

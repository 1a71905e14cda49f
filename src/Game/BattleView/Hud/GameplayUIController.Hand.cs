using System.Numerics;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Hud;

// The hand of cards, the two switches beside it, and the flash when somebody falls.
public sealed partial class GameplayUIController
{
    private Box _cardPanelLayout = null!;
    private CardInfoPanel _cardInfoPanel = null!, _playedCard = null!;
    private Toggle _autoPlayToggle = null!;
    private Button _btnGameplaySpeed = null!;
    private GameplayCharacterCards? _cardsItem;
    private CharacterDataPack? _currentPlayerTurnData;
    private IReadOnlyList<int> _currentPlayerTurnMana = [];
    private GameplayCharacter? _currentPlayerTurnCharacter;
    private bool _autoPlayEnabled;
    private int _gameplaySpeed = 1;

    /// <summary>Shows a character's cards, or an empty hand.</summary>
    public void SetUserCharacters(CharacterDataPack? characterData, IReadOnlyList<int>? cardsMana, IReadOnlyList<int>? previousMana)
    {
        ReleaseHand(null);
        if (characterData is null) return;
        _cardsItem ??= Stage.Views.Make<GameplayCharacterCards>(_cardPanelLayout.Object);
        _cardsItem.SetData(View, characterData, cardsMana ?? [], previousMana);
        if (View.Kind.HasLessons) View.TutorialController.CharactersSpawned = true;
    }

    /// <summary>A card has been played: it leaps up, and the hand is gone.</summary>
    public void PlayCard(CardId cardId)
    {
        if (View.GetCard(cardId) != null) Spectacle.PlaySound("card-play");
        ReleaseHand(cardId);
        // Whoever takes over now has this turn behind him.
        ClearPlayerTurnCards();
    }

    /// <summary>Whoever hasn't chosen a card himself reads what it does, where he would choose.</summary>
    /// <param name="meant">Whom it hits or helps.</param>
    /// <param name="answered">Who has struck him, where he strikes back.</param>
    /// <param name="caught">Who has set it off, where it lay ready for him.</param>
    public void TellCard(GameplayCharacter caster, CardData card, List<GameplayCharacter>? meant = null, GameplayCharacter? answered = null, GameplayCharacter? caught = null) =>
        _playedCard.ShowCardInfo(card, caster.DynamicData?.GetCardLevel(card.Id) ?? 0, damage: 0,
            caught is not null ? DynamicTexts.GetText("CaughtTitle").WithParam(caught.Data.Name)
            : answered is not null ? DynamicTexts.GetText("CounterTitle").WithParam(answered.Data.Name) : NameHelped(caster, meant ?? []));

    // Whoever is hit stands in the corner opposite to him.
    private string? NameHelped(GameplayCharacter caster, List<GameplayCharacter> meant)
    {
        if (!meant.Exists(one => one != caster) || meant.Exists(one => one.OwnerId != caster.OwnerId)) return null;
        var isAll = meant.Count > 1 && View.Characters.TrueForAll(one => one.IsDead || one.OwnerId != caster.OwnerId || one == caster || meant.Contains(one));
        return DynamicTexts.GetText("HelpTitle").WithParam(isAll ? DynamicTexts.GetText("MeantAll")
            : meant is [var one] ? one.Data.Name : DynamicTexts.GetText("MeantSome").WithParam(meant.Count));
    }

    /// <inheritdoc cref="TellCard"/>
    public void TellElixir(ElixirData elixir) => _playedCard.ShowElixirInfo(elixir);

    /// <summary>Nobody acts: somebody feels what lies on him. The corner of his side is his.</summary>
    public void TellCause(GameplayCharacter character, StatusMetadata cause)
    {
        if (character.Slot.IsPlayerSlot) SetPlayerPanel(character);
        else SetOpponentPanel(character);
        _playedCard.ShowStatusInfo(cause);
    }

    /// <summary>The card that was told of is over.</summary>
    public void PutAwayCard() => _playedCard.HidePanel();

    /// <summary>The player's turn begins with these cards. When his team plays by itself he doesn't see them, but gets them when he takes over.</summary>
    public void SetPlayerTurnCards(CharacterDataPack data, IReadOnlyList<int> cardsMana, GameplayCharacter character, bool showCards, IReadOnlyList<int>? previousMana)
    {
        (_currentPlayerTurnData, _currentPlayerTurnMana, _currentPlayerTurnCharacter) = (data, cardsMana, character);
        SetUserCharacters(showCards ? data : null, cardsMana, previousMana);
    }

    public void ClearPlayerTurnCards() => (_currentPlayerTurnData, _currentPlayerTurnMana, _currentPlayerTurnCharacter) = (null, [], null);

    public void UpdateMana(CharacterId characterId, IReadOnlyList<int> cardsMana) => _cardsItem?.UpdateMana(characterId, cardsMana);

    /// <summary>The hand, if it is this character's.</summary>
    public GameplayCharacterCards? GetCharacterCards(CharacterId characterId) => _cardsItem?.CharacterId == characterId ? _cardsItem : null;

    /// <param name="damage">What it would take from whoever is aimed at.</param>
    /// <param name="lack">What it waits for, in words.</param>
    /// <param name="aim">Who that is.</param>
    /// <param name="odds">How likely it does so, in words.</param>
    public void ShowCardInfo(CardData card, int level, int damage, string? lack, GameplayCharacter? aim, string? odds)
    {
        _cardInfoPanel.ShowCardInfo(card, level, damage, lack: lack, aim: aim, odds: odds);
        PutErrorScreen();
    }

    public void HideCardInfo() => _cardInfoPanel.HidePanel();

    public bool IsCardInfoPanelActive => _cardInfoPanel.IsPanelActive;

    /// <summary>Whether a point of the window lies on what is told about a card.</summary>
    public bool IsOverCardInfo(Vector2 pixel)
    {
        var panel = Element.Of(_cardInfoPanel.Object)!;
        var place = panel.Object.FromScreen(pixel);
        return _cardInfoPanel.IsPanelActive && panel.Area.Contains(place.X, place.Y);
    }

    /// <summary>Leaves some cards out of the hand, for lessons.</summary>
    public void HideCardsAtIndex(IReadOnlyList<int> cardIndexes) => _cardsItem?.HideCardsAtIndex(cardIndexes);

    /// <summary>Points at the mana of all cards.</summary>
    public void SetManaTutorialMode(bool state)
    {
        foreach (var card in View.Cards) card.SetManaTutorialMode(state);
    }

    /// <summary>Points at the player's anger.</summary>
    public void SetAngerTutorialMode(bool state) => _playerAngerController.SetTutorialMode(state);

    public int PlayerAnger => _playerAngerController.Anger;

    public bool IsPlayerAngerReady => _playerAngerController.IsAngerReady;

    /// <summary>Shows who is in charge of the player's team.</summary>
    public void SetAutoPlay(bool isAutoPlay)
    {
        _autoPlayEnabled = isAutoPlay;
        _autoPlayToggle.SetSilently(isAutoPlay);
        if (!View.IsCurrentPlayerTurn || _currentPlayerTurnCharacter is null) return;
        SetUserCharacters(isAutoPlay ? null : _currentPlayerTurnData, _currentPlayerTurnMana, null);
        if (isAutoPlay || View.AimedAt is not { IsDead: false } aim) return;
        // He takes over, and sees at whom he aims.
        View.ShowAim(aim);
        SetTurnTarget(aim.CharacterId);
        SetOpponentPanel(aim);
    }

    /// <summary>Someone has fallen: the whole field lights up for a moment.</summary>
    public async Task SetDeadState(CharacterId characterId, bool isDead)
    {
        if (!isDead) return;
        VibrationController.TryGetInstance?.PlayHeavyVibrate();
        await View.SlotController.LightUp(View.GetCharacter(characterId)?.Slot.IsPlayerSlot == true);
    }

    private void ReleaseHand(CardId? played)
    {
        View.ReleaseCards();
        _cardInfoPanel.HidePanel();
        _cardsItem?.ReleaseCards(played);
        // Whatever was said about these cards is past.
        _errorScreen.Hide();
    }

    private void OnAutoPlayToggleChanged(bool isAutoPlay)
    {
        if (IsInitialTutorial || isAutoPlay == _autoPlayEnabled || View.GameplayFinished) _autoPlayToggle.SetSilently(_autoPlayEnabled);
        else if (View.IsOnline)
        {
            _autoPlayToggle.SetSilently(_autoPlayEnabled);
            AskForAutoPlay(isAutoPlay).Go();
        }
        else if (isAutoPlay && TutorialController.TryGetInstance is { IsTutorialExist: true })
        {
            // A team that plays by itself would play the card, too, that a lesson waits for.
            _autoPlayToggle.SetSilently(false);
            OverlayScreen.Instance.ShowWarning(DynamicTexts.GetText("Gameplay_BellComesFirst"));
        }
        else View.SetAutoPlay(isAutoPlay);
    }

    // Until the answer is there, nobody asks again.
    private async Task AskForAutoPlay(bool isAutoPlay)
    {
        _autoPlayToggle.Usable = false;
        try { await View.WishAutoPlay(isAutoPlay); }
        finally
        {
            if (!Dead) ConfigureAutoPlayToggle();
        }
    }

    private void ConfigureAutoPlayToggle()
    {
        _autoPlayToggle.Object.Shown = !IsInitialTutorial;
        _autoPlayToggle.Usable = !IsInitialTutorial;
    }

    private void OnGameplaySpeedButtonClicked()
    {
        if (View.GameplayFinished || View.IsOnline || IsInitialTutorial) return;
        _gameplaySpeed = _gameplaySpeed % 3 + 1;
        GameSettingsUtility.SetGameplaySpeed(_gameplaySpeed);
        View.SetGameplaySpeed(_gameplaySpeed);
        UpdateGameplaySpeedUI();
    }

    private void ConfigureGameplaySpeedButton()
    {
        _btnGameplaySpeed.Object.Shown = !IsInitialTutorial;
        _btnGameplaySpeed.Usable = !View.GameplayFinished && !View.IsOnline && !IsInitialTutorial;
        UpdateGameplaySpeedUI();
    }

    private void UpdateGameplaySpeedUI()
    {
        _btnGameplaySpeed.Tone = Stage.Views.Style.Tones[_gameplaySpeed == 1 ? "aubergine" : "saffron"];
        _speedLockPanel.Object.Shown = View.IsOnline;
        _btnGameplaySpeed.Text = View.IsOnline ? "" : DynamicTexts.GetText("Gameplay_SpeedMultiplier").WithParam(_gameplaySpeed);
    }
}

using System.Globalization;
using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Elixirs;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Matches;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The displays around the field. It shows what it is told, and hands the player's wishes on.</summary>
[Kept("For lessons that hide cards, or stop their bells; ours show them as they are.", nameof(HideCardsAtIndex), nameof(SetManaTutorialMode))]
public sealed partial class GameplayUIController : Component
{
    private const double BeforeDisplays = 0.8, SplashStart = 0.05, SplashTime = 1.3, ZoomDuration = 1.1, SlideDuration = 0.4, RingTime = 0.7;
    private const double ReadingWhoRings = 3.5;
    private const int MostReserves = 4;
    private const float AboveCards = 690, AboveCardInfo = 468, BelowBell = 50;

    /// <summary>After this part of its time the word has landed.</summary>
    private const float SlamShare = 0.12f;

    private Canvas _canvas = null!;
    private Box _upperPanel = null!, _lowerPanel = null!, _fightAnim = null!, _ringAnim = null!;
    private Image _imgRing = null!;
    private Label _myTurnPanel = null!, _enemyTurnPanel = null!, _txtRemainingEnemies = null!, _txtFight = null!;
    private TurnBarPanel _turnBarPanel = null!;
    private AngerController _playerAngerController = null!, _opponentAngerController = null!;
    private Row _reserves = null!;
    private Button _btnPause = null!;
    private CharacterPanel _playerPanel = null!, _opponentPanel = null!;
    private OverlayText _errorScreen = null!;
    private ElixirController _elixirController = null!;
    private GameplayView? _view;
    private GameplayData? _data;
    private Tween? _enterAnim, _turnChangeAnim, _ringing;
    private bool _firstTurnChanged;
    private int _totalEnemies;

    /// <summary>The turn is the player's.</summary>
    public bool IsPlayerTurn { get; private set; }

    /// <summary>Something lies over the battle, and the player sees to that first.</summary>
    public bool IsCovered => NavigationController.TryGetInstance is { CurrentView: { } view } && view.ViewName != UIViewName.GameplayScreen;

    /// <summary>The battle can still be seen, but the player reads or answers something above it.</summary>
    public bool IsBehindPopUp => NavigationController.TryGetInstance is { CurrentView.ViewType: ViewType.Popup } || NoticePopUp.TryGetInstance is { IsActive: true };

    /// <summary>Opponents who still stand or are yet to come, as they are shown.</summary>
    public int RemainingEnemies { get; private set; }

    public TurnBarPanel TurnBar => _turnBarPanel;

    public ElixirController Elixirs => _elixirController;

    private GameplayView View => _view ?? throw new InvalidOperationException("The displays belong to no battle yet.");

    private GameplayData Data => _data ?? throw new InvalidOperationException("The displays have no battle yet: expected Initialize before this.");

    // The first battle is a lesson: it goes its own way at its own pace.
    private bool IsInitialTutorial => _data is { } data && View.Kind.IsFirstLesson(data);

    public void Initialize(GameplayData data)
    {
        _data = data;
        _gameplaySpeed = View.IsOnline ? 1 : GameSettingsUtility.GameplaySpeed;
        _autoPlayEnabled = View.IsAutoPlay(View.PlayerId);
        _autoPlayToggle.SetSilently(_autoPlayEnabled);
        _elixirController.SetData(data.PlayerData?.ElixirId);
        ConfigureAutoPlayToggle();
        ConfigureGameplaySpeedButton();
        ConfigureOnline();
    }

    /// <summary>Calls the fight, brings the camera near, and lets everything come that the player needs.</summary>
    public async Task PlayEnterAnimation()
    {
        var token = Lifetime;
        // The word still flies when the displays come.
        PlayFightAnimation(token).Go();
        _ = View.GameCamera.Travel(View.SlotController.FightView, ZoomDuration);
        await Clock.Game.Delay(BeforeDisplays, token);
        CallPlayer();
        await Task.WhenAll([SlideIn(), .. View.Characters.Select(static character => character.PlayHudEnterAnimation())]);
        View.BeginGameplaySpeed();
        Data.SetLevelStarted();
    }

    /// <summary>Everything is there at once.</summary>
    public void ShowImmediately()
    {
        _enterAnim?.Stop();
        Slide(1);
        View.GameCamera.Stand(View.SlotController.FightView);
        View.BeginGameplaySpeed();
        Data.SetLevelStarted();
    }

    /// <summary>Nothing is left to be chosen.</summary>
    public void SlideOut()
    {
        PutAwayCard();
        _enterAnim?.Stop();
        _enterAnim = this.Tween(static (displays, shown) => displays.Slide(shown), 1, 0, SlideDuration, Ease.CubicIn, Clock.Game);
    }

    public void Hide()
    {
        _enterAnim?.Stop();
        Slide(0);
    }

    /// <summary>The turn passes to a side.</summary>
    public void SwitchTurn(PlayerId playerId, long endTs)
    {
        IsPlayerTurn = playerId == View.PlayerId;
        if (View.TutorialController.IsReady) CallPlayer();
        _elixirController.UpdateElixir();
        _turnEnd = endTs;
    }

    /// <summary>Says whose turn it is now: together with the light on him, or one would take him for the other side's.</summary>
    public void TellTurn(PlayerId playerId)
    {
        ShowSide(playerId);
        if (_firstTurnChanged) PlayTurnChange(playerId == View.PlayerId ? _myTurnPanel : _enemyTurnPanel);
        _firstTurnChanged = true;
    }

    /// <summary>Says whose side acts.</summary>
    public void ShowSide(PlayerId playerId)
    {
        _myTurnPanel.Object.Shown = playerId == View.PlayerId;
        _enemyTurnPanel.Object.Shown = playerId != View.PlayerId;
    }

    /// <summary>Nobody acts just now, neither theirs nor the player's.</summary>
    public void HideSide() => _myTurnPanel.Object.Shown = _enemyTurnPanel.Object.Shown = false;

    public void SetTurns(TurnsChange change) => _turnBarPanel.SetTurns(change);

    public void SetTurnTarget(CharacterId characterId) => _turnBarPanel.SetTarget(characterId);

    public void SetPlayerPanel(GameplayCharacter character) => _playerPanel.SetPanel(character, ShowCharacterInfo);

    public void SetOpponentPanel(GameplayCharacter character) => _opponentPanel.SetPanel(character, ShowCharacterInfo);

    /// <summary>Somebody acts whose turn it isn't: his side's corner is his, and the gold among those who come.</summary>
    public void ShowActor(GameplayCharacter character)
    {
        ShowSide(character.OwnerId);
        _turnBarPanel.SetActing(character.CharacterId);
        if (character.OwnerId == View.PlayerId) SetPlayerPanel(character);
        else SetOpponentPanel(character);
    }

    /// <summary>
    /// Opposite to whoever plays a card stands whom it hits. Whom it helps has a mark on the field: alone in the other side's corner he would look like one of them.
    /// Where the same card hits somebody too, both stand there, each with his mark.
    /// </summary>
    public void ShowMeant(GameplayCharacter caster, List<GameplayCharacter> meant)
    {
        var hit = meant.FindAll(one => one.OwnerId != caster.OwnerId);
        var isAll = hit.Count > 1 && hit.Count == View.Characters.Count(one => !one.IsDead && one.OwnerId == hit[0].OwnerId);
        (caster.Slot.IsPlayerSlot ? _opponentPanel : _playerPanel).ShowMeant(hit, meant.FindAll(one => one != caster && one.OwnerId == caster.OwnerId), isAll, ShowCharacterInfo);
        _turnBarPanel.SetMeant(hit);
    }

    /// <inheritdoc cref="CharacterPanel.CountBlow"/>
    public void CountBlow(GameplayCharacter victim, int damage, bool isDodged) => (victim.Slot.IsPlayerSlot ? _playerPanel : _opponentPanel).CountBlow(victim, damage, isDodged);

    /// <summary>Somebody new stands on a side: whoever is hit there are no longer all of them.</summary>
    public void RecountMeant(GameplayCharacter newcomer) => (newcomer.Slot.IsPlayerSlot ? _playerPanel : _opponentPanel).CountMeant(isAll: false);

    /// <summary>A side aims at nobody.</summary>
    public void HideTarget(PlayerId side) => (side == View.PlayerId ? _opponentPanel : _playerPanel).Object.Shown = false;

    /// <summary>With the picture of whoever of the player's animals acts.</summary>
    public Element PlayerPanel => Element.Of(_playerPanel.Object)!;

    /// <summary>Both corners with their names and lives.</summary>
    public IEnumerable<Element> Panels => [PlayerPanel, Element.Of(_opponentPanel.Object)!];

    /// <summary>Above the field: whose turn it is, who comes next, and how many are left.</summary>
    public IEnumerable<Element> Signs => [Element.Of(_turnBarPanel.Object)!, _myTurnPanel, _enemyTurnPanel, _remainingEnemiesPanel];

    public GameplayCharacter? GetPlayerCharacter() => _playerPanel.GetCharacter();

    public GameplayCharacter? GetOpponentCharacter() => _opponentPanel.GetCharacter();

    /// <summary>Opens everything there is to know about a fighter; from there the player reaches the others.</summary>
    public void ShowCharacterInfo(GameplayCharacter character) => ShowCharacterInfo(character, asksForEffects: false);

    /// <inheritdoc cref="CharacterInfoPopUpData"/>
    public void ShowCharacterInfo(GameplayCharacter character, bool asksForEffects)
    {
        if (_view?.GameplayFinished != false || IsCovered) return;
        var all = View.Characters.FindAll(static one => one.Ready && !one.IsDead);
        NavigationController.TryGetInstance?.NavigateToView(UIViewName.CharacterInfoPopUp, new CharacterInfoPopUpData(all, all.IndexOf(character), asksForEffects));
    }

    public void SetAnger(AngerChange change)
    {
        MeterOf(change.PlayerId).SetAnger(change.Anger);
        // Some cards wait for it.
        _cardsItem?.UpdateCards();
    }

    public void ShowLowAngerEffect(PlayerId playerId) => MeterOf(playerId).ShowLowAngerEffect();

    public void SetTotalEnemies(int count) => _totalEnemies = RemainingEnemies = count;

    /// <summary>Shows who is yet to come, so that nobody believes too early that he has won. A trial of a single card has nobody.</summary>
    public void ShowReserves()
    {
        var waiting = (_data?.OpponentData?.CharacterStages ?? []).SelectMany(static stage => stage.Characters ?? []).Select(static one => one.GetCharacterData()).OfType<CharacterData>().ToList();
        foreach (var fighter in View.GetOpponentCharacters()) waiting.Remove(fighter.Data);
        _reserves.Fill<ReserveItem, CharacterData>(waiting.Take(MostReserves), static (item, character) => item.SetData(character));
    }

    /// <summary>Shows the bell of each side that has somebody who can ring it, even if he has fallen.</summary>
    public void ShowBells()
    {
        _playerAngerController.SetRung(FindRingers(View.GetPlayerCharacters()).Any());
        _opponentAngerController.SetRung(FindRingers(View.GetOpponentCharacters()).Any());
    }

    public void SetRemainingEnemies(int count)
    {
        RemainingEnemies = count;
        _txtRemainingEnemies.Text = string.Create(CultureInfo.InvariantCulture, $"{RemainingEnemies}/{_totalEnemies}");
    }

    /// <summary>A line over the field for something that can't be done now.</summary>
    /// <param name="isHeard">False where something else is heard of it.</param>
    public void ShowError(string text, double stay = 3.5, bool isHeard = true) => ShowOverlayText(text, stay, "error", isHeard);

    /// <param name="tone">What kind of news it is: message, warning or error.</param>
    /// <param name="isHeard">False where something else is heard of it.</param>
    public void ShowOverlayText(string text, double stay, string tone, bool isHeard = true)
    {
        PutErrorScreen();
        _errorScreen.Show(text, tone, stay, isHeard);
    }

    /// <summary>The player wants a break: nothing moves until he is back.</summary>
    public void ShowPauseMenu()
    {
        if (_view is null || _view.GameplayFinished || IsCovered) return;
        var isLed = View.Kind.HasLessons && TutorialController.TryGetInstance is { IsTutorialActive: true };
        if (!isLed && View.Kind.HasLessons && !View.TutorialController.IsReady) return;
        if (isLed) AskToLeaveLesson(View.Pause()).Go();
        else NavigationController.Instance.NavigateToView(UIViewName.PauseGamePopUp, new PauseGameData(Data, RemainingEnemies));
    }

    protected override void Created()
    {
        _canvas.Object.PutOn(BattleLayer.Displays);
        _view = Object.Above<GameplayView>();
        _turnBarPanel.Initialize(View);
        // Also while a lesson darkens all the rest.
        _btnPause.Object.PutOn(BattleLayer.Raised);
        _btnPause.Tapped += ShowPauseMenu;
        foreach (var meter in (AngerController[])[_playerAngerController, _opponentAngerController])
        {
            Element.Of(meter.Object)!.Tapped += () =>
            {
                if (!View.GameplayFinished && TellOfBell(meter) is { } words) ShowOverlayText(words, ReadingWhoRings, "message");
            };
            meter.Object.Add(new ItemTip(() => View.GameplayFinished ? null : TellOfBell(meter), BelowBell));
        }
        _autoPlayToggle.Changed += OnAutoPlayToggleChanged;
        _btnGameplaySpeed.Tapped += OnGameplaySpeedButtonClicked;
        Hide();
    }

    // The hand and the words of a lesson would lie over a popup.
    private static async Task AskToLeaveLesson(IDisposable pause)
    {
        using (pause) await MatchKind.LeaveLesson();
    }

    // Above the cards, and above what is told about one of them.
    private void PutErrorScreen() => Element.Of(_errorScreen.Object)!.Top = _cardInfoPanel.IsPanelActive ? AboveCardInfo : AboveCards;

    // A card rings the bell. Whoever taps on the bell itself hears what fills it, and whose card that is.
    private string? TellOfBell(AngerController meter)
    {
        var team = meter == _playerAngerController ? View.GetPlayerCharacters() : View.GetOpponentCharacters();
        if (FindRingers(team).OrderBy(static one => one.Ringer.IsDead).ThenByDescending(one => one.Ringer.CharacterId == View.TurnCharacterId).FirstOrDefault() is not { Ringer: { } ringer, Card: var card }) return null;
        var text = ringer.IsDead ? DynamicTexts.GetText("Gameplay_RingerIsDown")
            : !meter.Player ? DynamicTexts.GetText("Gameplay_OpponentsBell")
            : meter.IsAngerReady ? IsPlayerTurn && View.TurnCharacterId == ringer.CharacterId ? DynamicTexts.GetText("Gameplay_RingNow") : DynamicTexts.GetText("Gameplay_WhoRings") : DynamicTexts.GetText("Gameplay_WhatFillsTheBell");
        return text.WithParams(ringer.Data.Name, card.Title);
    }

    private static IEnumerable<(GameplayCharacter Ringer, CardData Card)> FindRingers(List<GameplayCharacter> team) =>
        from one in team
        from card in one.Data.Cards
        where Array.Exists(card.TriggerConditions, static condition => condition is ConditionAnger) && !CharacterDynamicData.IsCardLocked(card, one.DynamicData)
        select (one, card);

    // Heard when there is something to see of it.
    private void CallPlayer()
    {
        if (!IsPlayerTurn || _autoPlayEnabled) return;
        Spectacle.PlaySound("turn");
        if (View.Cards.Count > 0) Spectacle.PlaySound("card-draw");
    }

    private AngerController MeterOf(PlayerId playerId) => playerId == View.PlayerId ? _playerAngerController : _opponentAngerController;

    private async Task SlideIn()
    {
        _enterAnim?.Stop();
        _enterAnim = this.Tween(static (displays, shown) => displays.Slide(shown), 0, 1, SlideDuration, Ease.BackOut, Clock.Game);
        await _enterAnim;
    }

    private void Slide(float shown)
    {
        _upperPanel.Object.Position = new Vector2(0, -220 * (1 - shown));
        _lowerPanel.Object.Position = new Vector2(0, 320 * (1 - shown));
    }

    private async Task PlayFightAnimation(CancellationToken token)
    {
        _fightAnim.Object.Shown = true;
        Spectacle.PlaySound("gate");
        AudioManager.TryGetInstance?.PlayFight($"{Data.LevelType} {Data.MatchId} {Data.LevelId}", View.Kind.IsAgainstChief(Data), _gameplaySpeed == 3);
        View.GameCamera.Shake(10, 0.35, SplashStart + SplashTime * SlamShare);
        await this.Tween(static (displays, u) =>
        {
            // Slams in, stands, and goes towards the player.
            var grown = u < SlamShare ? 2.4f - 1.4f * Ease.QuadIn.At(u / SlamShare) : u < 0.8f ? 1 : 1 + (u - 0.8f) * 4;
            displays._txtFight.Object.Scale = new Vector2(grown);
            displays._txtFight.Object.Opacity = u < SlamShare ? u / SlamShare : Math.Clamp((1 - u) / 0.2f, 0, 1);
        }, 0, 1, SplashTime, Ease.Line, Clock.Game).After(SplashStart).With(token);
        _fightAnim.Object.Shown = false;
    }

    /// <summary>A card that wants a full bell is played: for half a second nothing is as big, however fast the battle runs.</summary>
    public void RingBell()
    {
        Spectacle.PlaySound("anger");
        Spectacle.PlaySound("levelup-slam");
        View.HoldBreath();
        View.GameCamera.Shake(12, 0.3, RingTime * SlamShare);
        _ringing?.Finish();
        _ringAnim.Object.Shown = true;
        _ringing = this.Tween(static (displays, u) =>
        {
            var (bell, rung) = (displays._ringAnim.Object, Math.Max(0, u - SlamShare));
            bell.Scale = new Vector2(u < SlamShare ? 2 - Ease.QuadIn.At(u / SlamShare) : 1 + 0.15f * rung);
            bell.Opacity = u < SlamShare ? u / SlamShare : Math.Clamp((1 - u) / 0.25f, 0, 1);
            displays._imgRing.Object.Angle = 22 * MathF.Sin(rung * MathF.Tau * 2.5f) * (1 - u);
            bell.Shown = u < 1;
        }, 0, 1, RingTime, Ease.Line);
    }

    private void PlayTurnChange(Label panel)
    {
        _turnChangeAnim?.Finish();
        _turnChangeAnim = panel.Tween(static (label, scale) => label.Object.Scale = new Vector2(scale, 1), 0, 1, 0.22, Ease.BackOut, Clock.Game);
    }
}

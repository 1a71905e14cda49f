using System.Numerics;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Board;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;
using SkiaSharp;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>A fighter on the board: his body, his bars, and everything that a battle lets him do.</summary>
[Kept("A bar goes with whoever falls.", nameof(HideHud))]
public sealed partial class GameplayCharacter : Component
{
    private const double BodyStays = 2;
    private const double ShadeTime = 0.06, AppearTime = 0.2;
    private const float Ghost = 0.6f;

    /// <summary>So long one sees over his body what has come to him, and how large it is beside its icon above his bars.</summary>
    private const double SignStays = 0.8;
    private const float SignSize = 0.75f;

    /// <summary>Lies over whatever is nobody's matter just now.</summary>
    public static readonly SKColor Dusk = new(0x3B, 0x2A, 0x52, 100);

    /// <summary>In steps: behind somebody who must be seen, and where others act. Who is far away looks so; dark figures before a bright wall would draw the eye.</summary>
    private static readonly SKColorFilter?[] _shades = Shade(0xE3, 0xC7, 0xB0, 140), _haze = Shade(0xC4, 0xA6, 0xAA, 98);

    /// <summary>Who gets something of another one's card is so far in the shade until he has it: then one sees who plays it. So are a player's others while he chooses: he looks at them.</summary>
    private const double HalfLight = 0.33;

    /// <summary>So far in the drawing order whoever has no part in what happens steps back: below all who have.</summary>
    private const int StepBack = 40;

    /// <summary>Seconds, by the player's own clock, in which somebody has made most of the room that he makes.</summary>
    private const double StepTime = 0.09;

    /// <summary>Who was kept in sight at the edge goes back so many units in a second.</summary>
    private const float HomeSpeed = 500;

    /// <summary>Whoever stretches so far up would have his own bars before his face.</summary>
    private const float Headroom = -600;

    /// <summary>Above everybody who is lifted out of a dimmed battle, and below the potion in the player's hand.</summary>
    private const int Words = 90;

    /// <summary>The cross-hairs on somebody whom a card hits besides.</summary>
    private const float SmallCross = 0.7f, PaleCross = 0.75f;

    private const string Help = "battle.seven/help";

    // The bars' lower edge: over the head, but never so high that they reach the displays.
    private const float OverHead = 14, HighestBars = -525;

    /// <summary>From this chance in percent on his bar shows what a card would take.</summary>
    private const int Likely = 50;

    // A finger is thicker than a snout.
    private const float Finger = 14;

    private Figure _figure = null!;
    private CharacterAnimationController _animationController = null!;
    private GameplayCharacterHud _hud = null!;
    private Dizziness _dizziness = null!;
    private AimForecast _forecast = null!;
    private Box _hudTrans = null!, _collider = null!;
    private SceneObject _cornerRenderer = null!, _helpMark = null!;
    private StatusType? _sign;
    private long _signGoes;
    private GameplayView? _view;
    private CharacterSlot? _slot;
    private CharacterDataPack? _dataPack;
    private CancellationTokenSource? _cts;
    private bool _tutorialMode, _isAimedAt, _isAside, _isCalled, _isHurt;
    private int? _behind;
    private double _shade;
    private Vector2 _room, _steps;
    private bool _staysAway;

    /// <summary>What tells how he is, over his head.</summary>
    public Element Bars => _hudTrans;

    /// <summary>Where blows and everything thrown land: the middle of his body, wherever he is.</summary>
    public SceneObject AimTrans { get; private set; } = null!;

    /// <summary>Above his head, where speech bubbles hang.</summary>
    public SceneObject DialogTrans { get; private set; } = null!;

    public GameplayView View => _view ?? throw Nobody;
    public CharacterSlot Slot => _slot ?? throw Nobody;
    public CharacterDataPack DataPack => _dataPack ?? throw Nobody;
    public PlayerId OwnerId => DataPack.PlayerId;
    public CharacterId CharacterId => DataPack.CreateCharacterData.CharacterId;
    public CharacterData Data => DataPack.CharacterData;
    public CharacterDynamicData? DynamicData => DataPack.CreateCharacterData.DynamicData;
    public IReadOnlyList<CardId> CardIds => DataPack.CreateCharacterData.CardIds ?? [];

    /// <summary>He stands on his slot and may act.</summary>
    public bool Ready { get; private set; }

    public bool IsDead { get; private set; }

    /// <summary>Whose card he fell by, the last time.</summary>
    public Feller? FelledBy { get; set; }

    public CardId LastPlayedCardId { get; private set; } = CardId.Null();
    public int PlayedCardCount { get; private set; }

    /// <summary>His body: what it holds and wears, and where its hands are.</summary>
    public Figure Figure => _figure;

    /// <summary>What his portraits have to do to look like him: null, unless he has a twin.</summary>
    public SKColorFilter? Coat => Cowbell.Coat.Of(_figure.Coat);

    public CharacterAnimationController AnimationController => _animationController;
    public GameplayCharacterHud Hud => _hud;

    /// <summary>Where he is drawn among the fighters: in the layer of his slot, or with whoever he strikes.</summary>
    public int Layer => Object.DrawOrder?.Order ?? 0;

    /// <summary>He plays a card right now.</summary>
    public bool Acts { get; set; }

    /// <summary>The layer of somebody who must be seen, and before whom he stands: for so long he is drawn behind him, in the shade.</summary>
    public int? Behind
    {
        get => _behind;
        set
        {
            if (_behind == value) return;
            _behind = value;
            if (value is { } layer) Object.PutOn(BattleLayer.Fighters, layer);
            else SetDefaultLayer();
        }
    }

    /// <summary>What happens just now is others' matter: he stands at ease in the shade and behind them, until something happens to him too.</summary>
    public bool IsAside
    {
        get => _isAside;
        set
        {
            if (_isAside == value) return;
            _isAside = value;
            TakeLayer();
        }
    }

    /// <summary>Others beside him are hit, and he isn't: so far from his place he goes, in his own units, for one to see who they are. He comes back when something happens to him too, or it is over and nobody lies there any more.</summary>
    public Vector2 MakesRoom
    {
        get => _room;
        set => (_room, _staysAway) = (value, false);
    }

    /// <summary>The card hits him too, but somebody else just now: for so long he makes room as well.</summary>
    public bool Waits { get; set; }

    /// <summary>He has had his blow, and the next one's has landed too: nobody looks at him any more.</summary>
    public bool IsRead { get; set; }

    /// <summary>Another one of his side plays a card, and he gets something of it.</summary>
    public bool IsGiven { get; set; }

    /// <summary>Another one's card hits him.</summary>
    public bool IsStruck { get; set; }

    /// <summary>A blow has hurt him: until the turn is over, or he acts himself, he stands bent, and one sees who was struck.</summary>
    public bool IsHurt
    {
        get => _isHurt;
        set
        {
            if (_isHurt == value) return;
            _isHurt = value;
            _animationController.SetRest(this, value ? "Sore" : null);
        }
    }

    /// <summary>His bars would lie over something that must be seen.</summary>
    public bool BarsInTheWay { get; set; }

    /// <summary>So long his bars make way for the number of somebody behind him, by the clock of the game.</summary>
    public long BarsMakeWayUntil { get; set; }

    /// <summary>A blow is on its way to him: cross-hairs say so until it lands.</summary>
    public bool IsInDanger { get; set; }

    /// <summary>Something good is on its way to him; another mark says so until it is there. See <see cref="SetSign"/>.</summary>
    public bool IsHelped { get; set; }

    /// <summary>He says something: for so long he isn't in the shade.</summary>
    public bool Speaks { get; set; }

    /// <summary>He has his turn, or somebody strikes at him: until the turn is over he is seen, also if he hides.</summary>
    public bool IsFound { get; set; }

    /// <summary>What he does at the next blow instead of flinching; a motion of the library.</summary>
    public string? Reaction { get; set; }

    /// <summary>What the next protection that he gets looks like, if it isn't a shield.</summary>
    public string? Guard { get; set; }

    /// <summary>What he does when he plays a card, strikes back or falls; whoever makes him fills them in.</summary>
    public Dictionary<AnimationType, CharacterAnimationHandler> AnimationHandlers { get; } = [];

    /// <summary>The same for cards that strike later than they are played.</summary>
    public Dictionary<AnimationType, CharacterAnimationHandler> DelayedAnimationHandlers { get; } = [];

    /// <summary>Told of each change of his statuses, before it is shown.</summary>
    public event Action<StatusChange>? OnStatusChanged;

    /// <summary>Makes him somebody: he waits beside the board until he enters.</summary>
    public void SetCharacter(GameplayView view, bool isPlayer, CharacterSlot slot, CharacterDataPack dataPack)
    {
        (_view, _slot, _dataPack) = (view, slot, dataPack);
        Object.Name = $"{Data.Id}-{CharacterId}";
        _figure.SetCharacter(Data);
        _figure.Coat = view.FindCoat(this);
        // Whoever yawned or waved while others act would look as if he were struck, or had his turn.
        _figure.Actor.Faces = _figure.Actor.Attends = true;
        _animationController.SetFigure(_figure);
        // Only the body is turned round: bars and words must be read.
        var size = view.GetSize(dataPack);
        _figure.Object.Scale = new Vector2(isPlayer ? size : -size, size);
        _figure.Object.Position = slot.OutPosTrans.Position;

        // Bars are as large on the screen for everybody, however small he stands there.
        _hudTrans.Object.Scale = new Vector2(1 / slot.FighterScale);
        _hudTrans.Object.Position = new Vector2((isPlayer ? 11 : -11) / slot.FighterScale, Math.Max(_figure.Actor.Top * size - OverHead, HighestBars) - 20 / slot.FighterScale);
        AimTrans.Scale = DialogTrans.Scale = new Vector2(1 / slot.FighterScale);
        _hud.SetCharacter(this);
        _dizziness.SetCharacter(this);
        // Whoever is seen first in the middle of a match may be wounded already.
        var health = dataPack.CreateCharacterData.HP;
        _hud.InitializeHP(view.IsOnline && view.GetCharacterStats(CharacterId) is { } stats ? stats.BaseStats.Health : health, isPlayer, health);
        _hud.Hide();
        _isAimedAt = IsInDanger = IsHelped = false;
        SetDefaultLayer();
    }

    /// <summary>Whether he is this animal on this side.</summary>
    public bool IsSame(string id, bool isOpponent) => Data.Id == id && Slot.IsPlayerSlot != isOpponent;

    public Task PlayAnimation(AnimationType type, CancellationToken token = default) => _animationController.Play(type, token);

    public Task PlayAnimation(AnimationType type, Action<string>? callback, CancellationToken token = default) => _animationController.Play(type, callback, token);

    public Task PlayAnimation(AnimationType type, SceneObject? target, Action<string>? callback, CancellationToken token = default) =>
        _animationController.Play(type, target, callback, token);

    /// <summary>Comes running onto his slot, as soon as he can be seen.</summary>
    public async Task PlayEnterAnimation()
    {
        await View.WaitUntilPainted();
        _figure.Object.Position = Vector2.Zero;
        Slot.SetStanding(true);
        await PlayAnimation(AnimationType.Enter, Slot.OutPosTrans, null);
    }

    /// <summary>Shows his bars; he is ready to act.</summary>
    public Task PlayHudEnterAnimation()
    {
        Ready = true;
        return IsDead ? Task.CompletedTask : _hud.PlayEnterAnimation();
    }

    /// <summary>Stands on his slot with everything that belongs to him, without any entrance.</summary>
    public void ShowImmediately()
    {
        _figure.Object.Position = Vector2.Zero;
        Ready = true;
        if (_hud.HP < 1)
        {
            // He fell before anybody looked. Somebody may call him back.
            (IsDead, Object.Shown) = (true, false);
            return;
        }
        Slot.SetStanding(true);
        _hud.ShowImmediately();
        PlayAnimation(AnimationType.Idle).Go();
    }

    public void HideHud() => _hud.Hide();

    /// <summary>The battle is over: whoever still stands is glad or sad about it.</summary>
    public void Celebrate(bool won)
    {
        if (IsDead) return;
        _hud.Hide();
        EndPart();
        IsAside = false;
        _animationController.SetAnimation(AnimationType.Start, new CharacterAnimation(won ? "Victory" : "Mourn") { NextStates = [] });
        PlayAnimation(AnimationType.Start).Go();
    }

    /// <inheritdoc cref="GameplayCharacterHud.TakeDamage"/>
    public void TakeDamage(int damage, int force = 0, bool isCritical = false, bool isExplained = false, bool isOwed = false, Change? card = null) => _hud.TakeDamage(damage, force, isCritical, isExplained, isOwed, card);

    /// <summary>What is on its way to him: the mark is the icon that he'll have of it, or a plus where he only gets well.</summary>
    public void SetSign(StatusType? status)
    {
        _sign = status;
        _helpMark.Get<Prop>()!.Art = status is { } type ? StatusCollection.GetIcon(type).Address : Help;
        _helpMark.Scale = new Vector2(status is null ? 1 : SignSize);
    }

    /// <summary>It has come to him: for a moment one sees over his body what it is.</summary>
    public void ShowSign(StatusType status)
    {
        if (_sign != status) SetSign(status);
        _signGoes = Clock.Game.Now + Clock.Ticks(SignStays);
    }

    public void UpdateSpeedBar(int speed, bool immediate) => _hud.UpdateSpeedBar(speed, immediate);

    public void PlayTurnStartShine() => _hud.PlayTurnStartShine();

    public void ShowToast(string message, Hue? color = null, bool isAlone = false) => _hud.ShowToast(message, color, isAlone);

    public void SetStatus(StatusChange statusChange)
    {
        OnStatusChanged?.Invoke(statusChange);
        _hud.SetStatus(statusChange);
        _dizziness.SetActive(_hud.Status.IsDizzy && !IsDead);
        if (statusChange.StatusType == StatusType.Shock) View.UIController.GetCharacterCards(CharacterId)?.UpdateCards();
    }

    /// <summary>Falls or stands up again. A body lies there until the turn is over, or somebody else needs the place.</summary>
    public void SetDeadState(bool isDead)
    {
        _cts.CancelLastLoad();
        _cts = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        (IsDead, _isCalled) = (isDead, false);
        Slot.SetStanding(!isDead);
        _figure.Object.Opacity = 1;
        if (!isDead)
        {
            if (Ready) _figure.Object.Position = Vector2.Zero;
            Object.Shown = true;
            if (Ready) _hud.ShowImmediately();
            return;
        }
        // Whoever is called back has none of his old poses.
        _dizziness.SetActive(false);
        _isHurt = false;
        _animationController.ClearRests();
        _hud.Hide();
        Unmark();
        Leave(_cts.Token).Go();
    }

    /// <summary>The turn in which he acted, or something happened to him, is over: nothing marks him any more.</summary>
    public void EndPart()
    {
        (IsGiven, IsStruck, IsHurt, IsFound, Behind, BarsInTheWay, _staysAway) = (false, false, false, false, null, false, true);
        Unmark();
    }

    /// <summary>Somebody else will act: what has happened to this one shan't look like his work.</summary>
    public void EndLastTurn(double seconds)
    {
        _signGoes = 0;
        _hud.Hush(seconds, isOver: View.Pace <= 1, passes: true);
    }

    /// <summary>If he has fallen, his body goes: as soon as the word of it has been read, or somebody else needs the place.</summary>
    public void Vanish(double seconds, bool isNow = false)
    {
        if (!IsDead || !Object.Shown) return;
        _cts.CancelLastLoad();
        _cts = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        FadeUnread(_cts.Token).Go();

        async Task FadeUnread(CancellationToken token)
        {
            if (!isNow) await Frames.Until(() => Slot.IsWanted || !_hud.IsToldOf, token);
            await Fade(seconds, token);
        }
    }

    /// <summary>A card will bring him back: from its beginning on one sees who stands there in the light, as yet only half.</summary>
    public void Appear()
    {
        if (!IsDead) return;
        _isCalled = true;
        if (Object.Shown)
        {
            // He still lies there, and will get up.
            _cts.CancelLastLoad();
            return;
        }
        Object.Shown = true;
        _figure.Object.Position = Vector2.Zero;
        PlayAnimation(AnimationType.Idle).Go();
        this.Tween(static (fighter, opacity) => fighter.Emerge(opacity), 0, Ghost, AppearTime, Ease.Line, Clock.Game);
    }

    /// <summary>Lifts him above everything that can be dimmed.</summary>
    public void SetLayerOnTop()
    {
        Object.PutOn(BattleLayer.Raised, Slot.CharacterLayer);
        _hudTrans.Object.PutOn(BattleLayer.Raised, Slot.CharacterLayer + 1);
        _forecast.Object.PutOn(BattleLayer.Raised, Words);
    }

    public void SetTutorialLayer() => SetLayerOnTop();

    /// <summary>Back among the others; during a lesson that is above the dimmed battle.</summary>
    public void SetDefaultLayer()
    {
        if (_tutorialMode)
        {
            SetLayerOnTop();
            return;
        }
        Object.PutOn(BattleLayer.Fighters, Slot.CharacterLayer - (IsAside && !_isAimedAt ? StepBack : 0));
        _hudTrans.Object.PutOn(BattleLayer.Bars, Slot.CharacterLayer);
        // Whoever stands before him hides no word of it.
        _forecast.Object.PutOn(BattleLayer.Numbers);
    }

    public void SetTutorialMode(bool state)
    {
        _tutorialMode = state;
        Slot.SetTutorialMode(state);
    }

    /// <summary>Whether a finger on a point of the window means him.</summary>
    public bool Covers(Vector2 pixel) => _figure.Actor.Covers(_figure.Object.FromScreen(pixel), Finger);

    /// <summary>The player aims at him, and may still aim at somebody else.</summary>
    public bool IsChosen => _isAimedAt && !View.UnderAnim;

    /// <summary>The cross-hairs on whoever is aimed at.</summary>
    public void SetAimState(bool state)
    {
        if (_isAimedAt == (state && !IsDead)) return;
        _isAimedAt = !_isAimedAt;
        // Whoever strikes has a layer of his own.
        if (!Acts) TakeLayer();
    }

    public void HideAim() => SetAimState(false);

    /// <summary>Marks him as one for whom the card in the player's hand is: it helps him, or costs him health.</summary>
    public void SetPreviewEffect(PreviewChange? previewEffect)
    {
        var hurts = previewEffect?.Effect == EffectType.Damage;
        (IsInDanger, IsHelped) = (hurts, previewEffect != null && !hurts);
        SetSign(null);
        Slot.SetMeant(previewEffect is null ? null : hurts ? "marker-target" : CharacterSlot.Helped);
    }

    /// <summary>Marks him as the one whose turn it is.</summary>
    public void SetActing(bool acting)
    {
        // His light comes at once, and so he is out of the haze at once: else one would look at whoever acted before him.
        if (acting) (MakesRoom, _shade, IsHurt) = (default, 0, false);
        // A late card may strike when its owner has fallen: a light in which nobody stands marks nobody.
        Slot.SetSelectionActive(acting && !IsDead);
        _hud.SetActing(acting);
        // He may yawn when his player thinks for long.
        _figure.Actor.Attends = !acting;
    }

    public void SetPlayedCardId(CardId cardId)
    {
        LastPlayedCardId = cardId;
        PlayedCardCount++;
    }

    protected override void Created()
    {
        _collider.Tapped += OnPointerClick;
        // A finger that rests on somebody asks about him, whichever side he is on.
        _collider.Held += held =>
        {
            if (held && Ready && !IsDead) ShowInfo(asksForEffects: false);
        };
        // Of several who stand close together, the one who is seen there is meant.
        _collider.TakesAt = place => Covers(Vector2.Transform(place, _collider.Object.ToScreen));
    }

    protected override void AfterPose()
    {
        var actor = _figure.Actor;
        StayInSight(actor);
        Follow(AimTrans, "aim", -220);
        Follow(DialogTrans, "dialog", -560);
        var feet = Vector2.Transform(actor.Here.Feet, _figure.Object.Local);
        if (Object.DrawOrder is { } order) Slot.PutSelection(feet, order, actor.Way > 0.02f && !IsDead);
        _hud.PutWords(feet);

        void Follow(SceneObject thing, string anchor, float usual) =>
            thing.Position = Vector2.Transform(actor.PlaceOf(anchor) ?? new Vector2(0, usual), _figure.Object.Local);
    }

    protected override void LateUpdate()
    {
        // Whoever strikes is drawn just above his target, and leaves his bars behind. Whoever gets up again is where he belongs.
        var away = _figure.Actor.Way > 0.02f && !IsDead && Ready && _animationController.CurrentState != AnimationType.Enter;
        var stretched = Acts && DialogTrans.Position.Y < Headroom;
        _hudTrans.Object.Opacity = away || stretched || BarsInTheWay || Clock.Game.Now < BarsMakeWayUntil ? 0 : 1;
        // Cross-hairs help to choose, and tell who is meant; afterwards they would hide the blow.
        var isChosen = IsChosen;
        _hud.Status.SetAimedAt(isChosen);
        var foreseen = isChosen ? View.Foretell(this) : null;
        var poured = IsDead ? null : View.ForetellElixir(this);
        if (poured is not null) _forecast.Show(poured, _hud.HP, isCounted: true);
        else if (foreseen is null && isChosen) _forecast.Show(View.Guess(this));
        else _forecast.Show(View.UIController.IsCardInfoPanelActive ? null : foreseen, _hud.HP);
        var beside = isChosen || IsDead || poured is not null ? 0 : View.ForetellBeside(this);
        _hud.SetThreat((poured ?? foreseen) is { Chance: >= Likely } blow ? blow.Damage : beside);
        _cornerRenderer.Shown = !IsDead && (IsInDanger || isChosen || beside > 0);
        // Whom the card hits besides isn't the one at whom he aims.
        (_cornerRenderer.Scale, _cornerRenderer.Opacity) = IsInDanger || isChosen ? (Vector2.One, 1) : (new Vector2(SmallCross), PaleCross);
        var isGifted = Clock.Game.Now < _signGoes;
        _helpMark.Shown = (!IsDead || _isCalled) && (IsHelped || isGifted);
        var step = Stage.GameTime.Step / ShadeTime;
        if (_staysAway && _room != default && !View.Characters.Exists(static one => one is { IsDead: true, Object.Shown: true })) MakesRoom = default;
        StepAside(IsAside || Waits || IsDead || _staysAway ? _room : default);
        var isOut = IsAside && !IsInDanger && !IsHelped && !isChosen;
        // Somebody with raised fists beside an opponent would look as if he had struck him.
        _figure.Actor.AtEase = isOut || IsGiven || IsStruck;
        // As long as one reads what has come to him he is no bystander, also if the same card strikes somebody meanwhile.
        var shade = Speaks || (isGifted && _behind is null) ? 0 : _behind != null || IsRead || (isOut && !View.WaitsForPlayer) ? 1 : isOut || IsGiven ? HalfLight : 0;
        _shade = Math.Clamp(shade, _shade - step, _shade + step);
        _figure.Actor.Filter = (_behind is null ? _haze : _shades)[(int)Math.Ceiling(_shade * (_shades.Length - 1))];
    }

    protected override void Destroyed() => _cts.CancelLastLoad();

    private static SKColorFilter?[] Shade(byte red, byte green, byte blue, int full) => [null, .. new[] { 0.35, 0.7, 1 }.Select(share => Tints.Below(new SKColor(red, green, blue, (byte)(full * share))))];

    private void TakeLayer()
    {
        if (_behind is null && Object.DrawOrder is { Layer: (int)BattleLayer.Fighters }) SetDefaultLayer();
    }

    // Whoever is thrown back or jumps aside at the edge would be cut off by it.
    private void StayInSight(Actor actor)
    {
        var (step, home) = (0f, actor.Home.Feet.X);
        if ((_animationController.IsPlayingHitReaction || IsHurt) && actor.Way == 0)
        {
            var (body, frame) = (actor.Bounds, _figure.Object.ToScreen);
            var (one, other) = (Vector2.Transform(new Vector2(body.Left - home, 0), frame).X, Vector2.Transform(new Vector2(body.Right - home, 0), frame).X);
            step = (Math.Max(0, -Math.Min(one, other)) - Math.Max(0, Math.Max(one, other) - Stage.Screen.Width)) / frame.M11;
        }
        else if (home != 0) step = home - Math.Clamp(home, -HomeSpeed * (float)Stage.GameTime.Step, HomeSpeed * (float)Stage.GameTime.Step);
        if (step != home) actor.Home = new Spot(new Vector2(step, 0), 1);
    }

    // Quick at first and softly to its end, however fast the battle runs.
    private void StepAside(Vector2 goal)
    {
        if (_steps == goal) return;
        var left = goal - _steps;
        var time = Stage.GameTime.Step / Math.Max(1, Stage.Speed);
        _steps = left.LengthSquared() < 4 ? goal : _steps + left * (float)(1 - Math.Exp(-time / StepTime));
        // His ring stays where he stood: an empty one would look as if somebody had fallen.
        if (!IsDead) Slot.SetStanding(_steps == default);
        Object.Position = _steps;
    }

    private static InvalidOperationException Nobody => new("This fighter is nobody yet: expected SetCharacter before this.");

    private void Emerge(float opacity)
    {
        if (_isCalled) _figure.Object.Opacity = opacity;
    }

    private void Unmark()
    {
        HideAim();
        SetActing(false);
        Slot.SetTargetActive(false);
        Slot.SetMeant(null);
    }

    private async Task Leave(CancellationToken token)
    {
        await View.UIController.SetDeadState(CharacterId, true);
        await Clock.Game.Delay(BodyStays - 0.4, token);
        await Frames.Until(() => Slot.IsWanted || View.GameplayFinished, token);
        await Fade(0.4, token);
    }

    private async Task Fade(double seconds, CancellationToken token)
    {
        await this.Tween(static (fighter, opacity) => fighter._figure.Object.Opacity = opacity, _figure.Object.Opacity, 0, seconds, Ease.Line, Clock.Game).With(token);
        Object.Shown = false;
    }
}

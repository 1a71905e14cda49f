using System.Globalization;
using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>What hangs over a fighter: health, the way to his next turn, his statuses, and numbers that fly up.</summary>
public sealed class GameplayCharacterHud : Component
{
    private const double BarTweenDuration = 0.25;
    private const int FullSpeed = 1000;
    private const float NumberSize = 82, CriticalSize = 94, WordSize = 42, AnswerSize = 54, BlockSize = 62, WordsBelowFeet = 62;

    /// <summary>In the last row there is no room above the icons: words rise before his chest, above the number and its shield.</summary>
    private const float WordsAboveFeet = 150;

    /// <summary>Where no number comes with it, a word there stays so much lower: below the sign on his belly, and not before his face.</summary>
    private const float WordsLower = 156;

    private const float ArrowSize = 66;

    /// <summary>From the middle of his bars to a sign at their outer end.</summary>
    private const float BesideBars = 110;

    /// <summary>In this part of its time such a sign shrinks away.</summary>
    private const float Shrinks = 0.1f;

    /// <summary>Between the middles of two words, one right above the other, lies this share of both their sizes.</summary>
    private const float Line = 0.47f;

    /// <summary>Numbers land on the ground before his feet: there they hide neither faces nor bars, and on his ring one sees whose they are. In the last row somebody's hat is there, so they lie before the belly.</summary>
    private const float NumbersBelowFeet = 34, NumbersAboveFeet = 36, Hop = 44;

    /// <summary>Who falls falls backwards: his number stays where he stood, so far before his feet.</summary>
    private const float NumbersBeforeFallen = 90;

    /// <summary>And the words of it still farther, for they are wider: one sees who lies there.</summary>
    private const float WordsBeforeFallen = 130;

    /// <summary>Nearer than this a number would lie on the bars of whoever stands before him.</summary>
    private const float NumberBesideBars = 145;

    /// <summary>Nearer than this two words touch.</summary>
    private const float WordWidth = 290, WordHeight = 110;

    private const float DangerShare = 0.35f;

    /// <summary>Seconds from one word to the next: two at once aren't read.</summary>
    private const double BetweenWords = 0.35;

    private const double ReadingAnAnswer = 1.8, ReadingAWord = 1.6, ReadingABlock = 2;

    /// <summary>In the fastest battles it stands there until the player has his turn why a blow has done nothing, or for so long if nobody moves. In others he has read it by then, and would take it for news.</summary>
    private const double Lasting = 30;

    /// <summary>For so long after a turn its fighters still stand in the light.</summary>
    private const double Handover = 0.16;

    /// <summary>Seconds, by the clock, in which words have made most of the room that they make for others.</summary>
    private const double Parting = 0.05;

    /// <summary>In a fast battle the next ones act long before all of that is over: so long, by the clock, what is past fades.</summary>
    private const double Fades = 0.5;

    /// <summary>And so long, where the turn has passed on: it is gone before somebody acts.</summary>
    private const double Passes = 0.25;

    /// <summary>From the middle of a body down to where a word rises over its belly.</summary>
    private const float BelowBubble = 90;

    /// <summary>And down to where one begins that ends below the cross-hairs.</summary>
    private const float BelowAim = 220;

    internal const int LastLayer = 10;

    private Box _bars = null!, _usual = null!;
    private Row _hiding = null!;
    private Label _txtHiding = null!;
    private bool _isPlayer;
    private Slider _imgHP = null!, _imgThreatenedHP = null!, _imgLostHP = null!, _imgSpeed = null!;
    private Box _hpShine = null!, _speedShine = null!;
    private Box _acting = null!, _refused = null!;
    private Image _imgArrow = null!, _imgRefused = null!;
    private GameplayCharacterStatus _status = null!;
    private Tween? _hpTween, _lostTween, _threatTween, _speedTween, _enterAnim, _actingAnim, _refusing;
    private bool _hpFullShinePending, _speedFullShinePending;
    private SceneObject? _numbers, _words, _belly, _place;
    private GameplayCharacter? _character;
    private long _nextWord, _hushed;
    private float _lift;
    private bool _isLast, _isBlowTold;
    private int _threat, _taken, _blows;
    private Change? _card;
    private string? _dodge;

    /// <summary>Hit points as they are shown.</summary>
    public int HP { get; private set; }

    public int MaxHP { get; private set; }

    /// <summary>The way to his next turn as it is shown; at 1000 he is ready.</summary>
    public int Speed { get; private set; }

    public GameplayCharacterStatus Status => _status;

    /// <summary>Belongs to a fighter from now on.</summary>
    public void SetCharacter(GameplayCharacter character)
    {
        (_belly, _character) = (character.AimTrans, character);
        _numbers = new SceneObject("numbers", character.Object) { Scale = character.AimTrans.Scale };
        _isLast = character.Slot.CharacterLayer == LastLayer;
        _words = new SceneObject("words", character.Object) { Scale = character.DialogTrans.Scale };
        _status.SetCharacter(character);
    }

    /// <summary>What stands at his feet goes with them.</summary>
    public void PutWords(Vector2 feet)
    {
        if (_numbers is { } numbers && HP > 0) numbers.Position = feet + BesideFeet * numbers.Scale;
        if (_words is { } words) words.Position = feet + new Vector2(0, (_isLast ? -WordsAboveFeet : WordsBelowFeet) * words.Scale.Y);
    }

    public void InitializeHP(int maxHP, bool isPlayer, int? currentHP = null)
    {
        _hpTween?.Stop();
        _lostTween?.Stop();
        _hpFullShinePending = false;
        (MaxHP, HP) = (maxHP, currentHP ?? maxHP);
        // The bars of both sides are full at their outer ends.
        foreach (var bar in (Slider[])[_imgHP, _imgThreatenedHP, _imgLostHP, _imgSpeed]) bar.Mirror = isPlayer;
        _isPlayer = isPlayer;
        ShowDanger();
        _imgHP.Value = _imgLostHP.Value = Filled;
    }

    /// <summary>Lets the part of his health light up that a card would take.</summary>
    public void SetThreat(int damage)
    {
        if (_threat == damage) return;
        _threat = damage;
        foreach (var tween in (Tween?[])[_hpTween, _lostTween, _threatTween]) tween?.Stop();
        _imgThreatenedHP.Value = damage > 0 ? Filled : 0;
        _imgHP.Value = _imgLostHP.Value = MaxHP < 1 ? 0 : Math.Max(0, HP - damage) / (float)MaxHP;
        if (damage > 0) _threatTween = this.Tween(static (hud, opacity) => hud._imgThreatenedHP.Object.Opacity = opacity, 1, 0.4f, 0.45, Ease.SineInOut).Loop(andBack: true);
    }

    /// <summary>Lets the health bar go to a value; what was lost stays pale for a moment.</summary>
    public void SetHP(int hp)
    {
        var wasFull = HP >= MaxHP;
        SetThreat(0);
        HP = hp;
        _hpTween?.Stop();
        _lostTween?.Stop();
        _hpFullShinePending = hp >= MaxHP && (!wasFull || _hpFullShinePending);
        ShowDanger();
        _hpTween = Go(_imgHP, Filled, BarTweenDuration, static hud => hud.HPArrived());
        _lostTween = this.Tween(static (hud, value) => hud._imgLostHP.Value = value, _imgLostHP.Value, Filled, 0.35, Ease.SineInOut, Clock.Game).After(BarTweenDuration);
    }

    /// <summary>Takes hit points away, or gives them back where the damage is negative, and says how many.</summary>
    /// <param name="force">What the blow would have taken from somebody with more health.</param>
    /// <param name="isExplained">There is more to read than the number.</param>
    /// <param name="isOwed">It isn't what the player expected: he has to read it.</param>
    /// <param name="card">Gives him several blows: all that they take is one number, which grows, and beside it stands how many have landed.</param>
    public void TakeDamage(int damage, int force = 0, bool isCritical = false, bool isExplained = false, bool isOwed = false, Change? card = null)
    {
        var stood = HP > 0;
        if (stood) _isBlowTold = false;
        SetHP(HP - damage);
        if (stood && HP < 1)
        {
            if (_numbers is { } numbers) numbers.Position += new Vector2(_isPlayer ? NumbersBeforeFallen : -NumbersBeforeFallen, 0) * numbers.Scale;
            _hushed = Clock.Game.Now;
            foreach (var child in _words?.Children ?? []) child.Get<FloatingText>()?.Leave();
        }
        var hue = isCritical ? Stage.Views.Style.HueOf("saffron") : _character?.Slot.IsPlayerSlot == true ? Stage.Views.Style.HueOf("pomegranate.light") : (Hue?)null;
        if (damage > 0)
        {
            if (card is null || card != _card) (_card, _taken, _blows) = (card, 0, 0);
            var before = Relieve(FindNumber());
            FindSaid(text => text.Explains && text.Text == _dodge)?.Leave();
            (_taken, _blows) = (_taken + Math.Max(damage, force), _blows + 1);
            isOwed |= before is { IsOwed: true };
            Fly(_numbers, Taken, hue, isCritical ? CriticalSize : NumberSize,
                time: isOwed ? ReadingABlock : isExplained || _card is not null ? ReadingAWord : FloatingText.Usual, isOwed: isOwed, before: before);
        }
        else if (damage < 0) Fly(_numbers, string.Create(CultureInfo.InvariantCulture, $"+{Gather(-damage)}"), Stage.Views.Style.HueOf("leaf.light"), NumberSize, time: isExplained ? ReadingAWord : FloatingText.Usual);
    }

    /// <summary>Says something before his chest or below his feet, after what is said there already. Of whoever falls only that is told.</summary>
    /// <param name="isAlone">No number comes with it.</param>
    public void ShowToast(string message, Hue? color = null, bool isAlone = false)
    {
        if (HP < 1) return;
        var now = Clock.Game.Now;
        var wait = Math.Max(0, _nextWord - now);
        _nextWord = now + wait + Clock.Ticks(BetweenWords);
        var above = isAlone && _isLast ? -WordsLower : 0;
        if (wait == 0) Fly(_words, message, color, WordSize, above);
        else Later().Go();

        async Task Later()
        {
            await Clock.Game.Delay(Clock.Seconds(wait), Lifetime);
            if (_hushed < now) Fly(_words, message, color, WordSize, above);
        }
    }

    /// <summary>Says before his belly what the player shall read, or below the cross-hairs on an opponent; once, however often he asks.</summary>
    public void ShowAnswer(string message, Hue color)
    {
        if (_belly?.Children.Any(child => child.Get<FloatingText>() is { Flies: true } known && known.Text == message) != true)
            Fly(_belly, message, color, AnswerSize, _character?.Slot.IsPlayerSlot == true ? -BelowBubble : -BelowAim, time: ReadingAnAnswer);
    }

    /// <summary>Says where the number of a blow would stand, and as large, that it has missed him, or that his own went wide. Of several in a row once is enough.</summary>
    /// <param name="isHitToo">Others of the same card hit him: it is a small word then, and none beside their number, which it would deny.</param>
    public void TellDodge(string message, Hue color, bool isHitToo = false)
    {
        if (isHitToo)
        {
            _dodge = message;
            if (FindNumber() is null) Explain(message, color);
        }
        else if (!IsSaid(message)) Fly(_numbers, message, color, NumberSize, time: TimeForWhy, isOwed: true);
    }

    /// <summary>Says there that nothing has come of what was meant for him. Once, however much it was.</summary>
    public void TellUntouched(string message, Hue color)
    {
        if (!IsSaid(message)) Fly(_numbers, message, color, AnswerSize, time: TimeForWhy, isOwed: true);
    }

    /// <summary>Shows beside his bars, struck out, what hasn't come to him: over his body one reads what has.</summary>
    public void ShowRefused(StatusType status)
    {
        _imgRefused.Art = StatusCollection.GetIcon(status);
        _refused.X = _isPlayer ? -BesideBars : BesideBars;
        _refused.Object.Shown = true;
        _refusing?.Stop();
        _refusing = this.Tween(static (hud, left) =>
        {
            hud._refused.Object.Scale = new Vector2(Math.Min(1, left / Shrinks));
            hud._refused.Object.Shown = left > 0;
        }, 1, 0, ReadingABlock * (_character?.View.Pace ?? 1), Ease.Line, Clock.Game);
    }

    /// <summary>Says where the number of a cure would stand that he needs none. Once, however often he gets one.</summary>
    public void TellWhole(string message, Hue color)
    {
        if (FindWord(message) is null) Fly(_numbers, message, color, AnswerSize, time: ReadingAnAnswer);
    }

    /// <summary>Says something where he stood: he has fallen, and perhaps his body has gone. It is read to its end, whoever acts next.</summary>
    /// <param name="isNow">The number of the blow still stands there, perhaps with words of its own: this one is above them all.</param>
    /// <param name="blow">Whose blow it was, and how hard: a line below. The number that says the same goes.</param>
    /// <param name="isOfSeveral">It is told of others too: it stands between the teams, where it hides none of them.</param>
    public void TellOfFallen(string message, Hue color, bool isNow = false, string? blow = null, bool isOfSeveral = false)
    {
        if (_character is not { } fallen) return;
        var above = 0f;
        _isBlowTold |= isNow;
        if (isOfSeveral)
        {
            var ground = fallen.View.SlotController;
            var middle = FindPlace(fallen).FromScreen(Vector2.Transform(ground.Middle, ground.Object.ToScreen));
            Fly(_place, message, color, AnswerSize, -middle.Y - (_isLast ? Hop : 0), time: ReadingAnAnswer, isOwed: true, ahead: middle.X);
            return;
        }
        if (isNow)
            foreach (var child in _numbers?.Children ?? [])
                if (child.Get<FloatingText>() is not { Stays: true } known) continue;
                else if (blow is not null) known.Leave();
                else above = Math.Max(above, known.Height + (known.Words.Font.Size + AnswerSize) * Line);
        if (blow is not null) (message, above) = ($"{message}<br><size={WordSize}><color=cream>{blow}", above + WordSize * 2 * Line);
        Fly(FindPlace(fallen), message, color, AnswerSize, Math.Max(0, above - (_isLast ? Hop : 0)), time: ReadingAnAnswer, isOwed: true, ahead: _isPlayer ? WordsBeforeFallen : -WordsBeforeFallen);
    }

    private double TimeForWhy => _character is { View.Pace: > 2 } ? Lasting : ReadingAWord;

    /// <summary>Something is still read where he stood.</summary>
    public bool IsToldOf
    {
        get
        {
            foreach (var child in _place?.Children ?? [])
                if (child.Get<FloatingText>() is { Stays: true } text && !(text.Lasts && text.IsRead)) return true;
            return false;
        }
    }

    /// <summary>A word that stands there just now.</summary>
    public Element? FindWord(string text) =>
        new[] { _words, _numbers, _belly, _place }.SelectMany(static place => place?.Children ?? []).Select(static child => child.Get<FloatingText>()).FirstOrDefault(known => known is { Flies: true } && known.Text == text)?.Words;

    /// <summary>Numbers and words go, and those that wait don't come any more. What the player has to read stays to its end, where it was said, but paler. In a fast battle all of them fade there, numbers too: over those who act next nothing piles up.</summary>
    /// <param name="isOver">Nothing stays: somebody else has his turn now.</param>
    /// <param name="passes">He will have it, and until then all of it fades but whom one has felled.</param>
    public void Hush(double seconds, bool isOver = false, bool passes = false)
    {
        (_nextWord, _hushed) = (0, Clock.Game.Now);
        var pace = _character?.View.Pace ?? 1;
        foreach (var place in (SceneObject?[])[_numbers, _words, _belly, isOver ? _place : null])
            foreach (var child in place?.Children.ToArray() ?? [])
                if (child.Get<FloatingText>() is not { Flies: true } text) continue;
                else if (isOver || (!text.Lasts && (text.IsRead || !(text.IsOwed || (place == _numbers && pace > 1))))) text.Leave(seconds);
                else LeaveBehind(child);
        foreach (var child in _place?.Children ?? [])
            if (child.Get<FloatingText>() is { } text)
            {
                text.IsPast = true;
                if (!text.Stays || text.Lasts) continue;
                // Who has felled one of the player's own, and why a sure blow did nothing, he reads at any speed.
                if (pace <= 1 || (HP < 1 ? _isBlowTold : text.IsOwed && !passes)) text.LeaveOnceRead(Fades * pace);
                else text.Leave((passes ? Passes : Fades) * pace);
            }
    }

    /// <summary>The player has his turn again: why a blow did nothing stands there only until he has read it.</summary>
    public void Forget()
    {
        foreach (var place in (SceneObject?[])[_numbers, _place])
            foreach (var child in place?.Children ?? [])
                if (child.Get<FloatingText>() is { Flies: true, Lasts: true } text) text.LeaveOnceRead(Fades * (_character?.View.Pace ?? 1));
    }

    /// <summary>Says that he strikes back. What is still read of the blow that he answers stays where it fell: that is over, and this is what he does.</summary>
    public void TellAnswer(string message, Hue color)
    {
        foreach (var child in _numbers?.Children.ToArray() ?? [])
            if (child.Get<FloatingText>() is { Flies: true } text)
            {
                LeaveBehind(child);
                text.IsPast = true;
            }
        Fly(_numbers, message, color, AnswerSize);
        // What comes of it stands right beside it.
        foreach (var child in _numbers?.Children ?? [])
            if (child.Get<FloatingText>() is { Flies: true } text) text.Yields = true;
    }

    /// <summary>Says right above the number of a blow how much of it was held back: together they are what the card has said. Whom it has felled all the same it hasn't helped.</summary>
    /// <param name="isWhole">Nothing of it has reached him.</param>
    public void TellBlock(string message, Hue color, bool isWhole = false)
    {
        if (HP > 0) Fly(_numbers, message, color, BlockSize, explains: true, time: isWhole ? TimeForWhy : ReadingABlock, isOwed: true, before: Relieve(FindSaid(static text => text is { Explains: true, IsOwed: true })));
    }

    /// <summary>Says right above the number of a blow what was special about it.</summary>
    public void Explain(string message, Hue color, bool isLong = false)
    {
        // The word of his fall has said it all, and stands where the number would.
        if (HP > 0 || !_isBlowTold) Fly(_numbers, message, color, WordSize, explains: true, time: isLong ? ReadingAWord : FloatingText.Usual, before: Relieve(FindSaid(text => text.Explains && text.Text == message)));
    }

    /// <summary>Says above the number what it comes from, where nobody has done anything to him just now.</summary>
    /// <param name="causes">Statuses that do this; the first one that lies on him is named.</param>
    /// <returns>That one.</returns>
    public StatusMetadata TellCause(Hue color, params StatusType[] causes)
    {
        _status.Beat();
        var cause = FindCause(causes);
        // Of several alike one word is enough.
        if (FindWord(cause.Title) is null) Explain(cause.Title, color, isLong: true);
        return cause;
    }

    /// <summary>The first of several statuses that lies on him, in a word.</summary>
    public string NameCause(params StatusType[] causes) => FindCause(causes).Title;

    /// <summary>The first of several statuses that lies on him.</summary>
    public StatusMetadata FindCause(params StatusType[] causes) =>
        // One that ends with this very turn isn't there any more.
        StatusCollection.GetMetadata(causes.Where(type => _status.Shown.Any(entry => entry.Type == type)).Append(causes[0]).First())!;

    public void UpdateSpeedBar(int speed, bool immediate)
    {
        var wasFull = Speed >= FullSpeed;
        Speed = speed;
        _speedTween?.Stop();
        _speedFullShinePending = !immediate && speed >= FullSpeed && (!wasFull || _speedFullShinePending);
        if (immediate) _imgSpeed.Value = speed / (float)FullSpeed;
        else _speedTween = Go(_imgSpeed, speed / (float)FullSpeed, BarTweenDuration, static hud => hud.SpeedArrived());
    }

    public void PlayTurnStartShine() => PlayShine(_speedShine);

    /// <summary>Puts a frame around the bars of whoever acts, and an arrow above them.</summary>
    public void SetActing(bool acting)
    {
        if (_acting.Object.Shown == acting) return;
        _acting.Object.Shown = acting;
        PutArrow();
        _actingAnim?.Stop();
        if (acting) _actingAnim = this.Tween(static (hud, y) => hud._imgArrow.Object.Position = new Vector2(0, y), 0, -9, 0.45, Ease.SineInOut).Loop(andBack: true);
    }

    /// <summary>Nobody can aim at him: instead of his bars one sees why.</summary>
    public void SetHidden(bool hidden)
    {
        if (_hiding.Object.Shown == hidden) return;
        (_usual.Object.Shown, _hiding.Object.Shown) = (!hidden, hidden);
        _txtHiding.Text = StatusCollection.GetMetadata(StatusType.Stealth)!.Title;
    }

    public void Hide()
    {
        _enterAnim?.Stop();
        _bars.Object.Shown = false;
    }

    public void ShowImmediately()
    {
        _enterAnim?.Stop();
        _bars.Object.Shown = true;
        _bars.Object.Scale = Vector2.One;
    }

    public async Task PlayEnterAnimation()
    {
        ShowImmediately();
        _enterAnim = this.Tween(static (hud, scale) => hud._bars.Object.Scale = new Vector2(scale), 0, 1, 0.26, Ease.BackOut, Clock.Game);
        await _enterAnim;
    }

    public void SetStatus(StatusChange status)
    {
        _status.ApplyStatusChange(status);
        PutArrow();
    }

    protected override void LateUpdate()
    {
        if (_character?.View is not { Said.Count: > 0 } view) return;
        KeepApart(view.Said);
        if (Clock.Game.Now - _hushed < Clock.Ticks(Handover)) return;
        foreach (var text in view.Said)
            if (text.Hud == this && text is { IsPast: true, IsSeen: true, Stays: true } && IsTakenForNews(text)) text.Leave();
    }

    protected override void Disabled()
    {
        _hpFullShinePending = _speedFullShinePending = false;
        foreach (var tween in (Tween?[])[_hpTween, _lostTween, _speedTween]) tween?.Stop();
        _imgHP.Value = _imgLostHP.Value = Filled;
        _imgSpeed.Value = Speed / (float)FullSpeed;
        _hpShine.Object.Opacity = _speedShine.Object.Opacity = 0;
        _refusing?.Stop();
        _refused.Object.Shown = false;
    }

    // Right above the bars, or above the icons where there are any; in the last row, where the displays are, behind them.
    private void PutArrow()
    {
        var isBeside = _isLast && !_status.IsEmpty;
        _imgArrow.X = !isBeside ? 0 : (_character!.Slot.IsPlayerSlot ? -1 : 1) * (_status.RowWidth + ArrowSize) / 2;
        _imgArrow.Y = _status.IsEmpty ? -46 : isBeside ? -56 : -102;
    }

    /// <summary>Of his own, one sees at once who won't stand another blow.</summary>
    public bool IsInNeed => _isPlayer && HP < DangerShare * MaxHP;

    private void ShowDanger() => _imgHP.FillTone = Stage.Views.Style.Tones[ToneOf(_isPlayer, IsInNeed)];

    /// <summary>Red is the other side, however well they are.</summary>
    public static string ToneOf(bool isOwn, bool isInNeed) => !isOwn ? "pomegranate" : isInNeed ? "saffron" : "leaf";

    private SceneObject FindPlace(GameplayCharacter fighter) =>
        _place ??= new SceneObject("place", fighter.Slot.Object) { Position = BesideFeet * fighter.AimTrans.Scale, Scale = fighter.AimTrans.Scale };

    private Vector2 BesideFeet => new(0, _isLast ? -NumbersAboveFeet : NumbersBelowFeet);

    private float Filled => MaxHP < 1 ? 0 : Math.Clamp(HP / (float)MaxHP, 0, 1);

    private Tween Go(Slider bar, float to, double seconds, Action<GameplayCharacterHud> arrived) =>
        this.Tween((hud, value) =>
        {
            bar.Value = value;
            if (value == to) arrived(hud);
        }, bar.Value, Math.Clamp(to, 0, 1), seconds, Ease.Line, Clock.Game);

    private void HPArrived()
    {
        if (_hpFullShinePending) PlayShine(_hpShine);
        _hpFullShinePending = false;
    }

    private void SpeedArrived()
    {
        if (_speedFullShinePending) PlayShine(_speedShine);
        _speedFullShinePending = false;
    }

    // Glints keep their pace however fast the battle runs. One that still runs is bright enough.
    private void PlayShine(Box shine)
    {
        if (shine.Object.Opacity > 0 || !Active) return;
        this.Tween((_, u) => shine.Object.Opacity = u < 0.286f ? u / 0.286f * 0.8f : (1 - u) / 0.714f * 0.8f, 0.01f, 1, 0.35, Ease.Line);
    }

    // One blow may hit several who stand close together: what is said of whoever stands farther back makes room upwards.
    private void KeepApart(List<FloatingText> said)
    {
        var (lift, speaks, begins, fades) = (0f, false, true, false);
        for (var (again, settled) = (0, false); again < 4 && !settled; again++)
        {
            settled = true;
            foreach (var own in said)
            {
                if (own.Hud != this) continue;
                fades |= own is { Flies: true, Stays: false };
                if (!own.Stays) continue;
                (speaks, begins) = (true, begins && !own.HasBegun);
                foreach (var other in said)
                {
                    if (other.Hud is not { } before || before == this || !other.Stays || !IsBehind(before)) continue;
                    var (mine, theirs) = (own.PlaceAt(lift), other.PlaceAt(before._lift));
                    if (!mine.IntersectsWith(theirs)) continue;
                    // A number says enough by itself: a word about it isn't worth moving others away.
                    if (own.IsMinor || other.IsMinor)
                    {
                        (own.IsMinor ? own : other).Leave();
                        continue;
                    }
                    lift += (mine.Bottom - theirs.Top + 1) / own.Scale;
                    settled = false;
                }
            }
        }
        // What only fades now does so where it stood, and not on the words beneath it.
        if (!speaks) _lift = fades ? _lift : 0;
        else if (begins) _lift = lift;
        else _lift += (lift - _lift) * (float)(1 - Math.Exp(-Stage.FrameTime.Step / Parting));
        foreach (var own in said)
            if (own.Hud == this) own.Lift = _lift;
    }

    // It is past, and lies on somebody who acts now or is meant: it would be read as his.
    private bool IsTakenForNews(FloatingText text)
    {
        if (_character is { IsAside: false, IsDead: false }) return true;
        var place = text.PlaceAt(text.Lift);
        foreach (var one in _character!.View.Characters)
            if (one is { IsAside: false, IsDead: false } && (one.Covers(new Vector2(place.MidX, place.MidY)) || one.Covers(new Vector2(place.Left, place.MidY)) || one.Covers(new Vector2(place.Right, place.MidY)))) return true;
        return false;
    }

    private bool IsBehind(GameplayCharacterHud other)
    {
        var (own, their) = (_character!.Slot.Object.Position, other._character!.Slot.Object.Position);
        return own.Y < their.Y || (own.Y == their.Y && own.X < their.X);
    }

    // Whoever gets up again and is healed besides reads one number: what nobody has seen yet goes into the next.
    private int Gather(int given)
    {
        foreach (var child in _numbers?.Children ?? [])
            if (child.Get<FloatingText>() is { Stays: true, HasBegun: false } text && int.TryParse(text.Text, CultureInfo.InvariantCulture, out var before) && before > 0)
            {
                text.Leave();
                given += before;
            }
        return given;
    }

    // In words: a sum beside "×2" would look as if he had got it twice.
    private string Taken => string.Create(CultureInfo.InvariantCulture, $"-{_taken}") + (_card is null ? "" : $" <size={WordSize}>{DynamicTexts.GetText("BlowsToast").WithParam(_blows)}");

    // What the card has taken from him so far, if one still reads it.
    private FloatingText? FindNumber()
    {
        var taken = Taken;
        return _blows == 0 ? null : FindSaid(text => text.Text == taken);
    }

    private FloatingText? FindSaid(Predicate<FloatingText> isMeant)
    {
        foreach (var child in _numbers?.Children ?? [])
            if (child.Get<FloatingText>() is { Stays: true } text && isMeant(text)) return text;
        return null;
    }

    // The next one stands in its place; where something newer does, it only goes.
    private static FloatingText? Relieve(FloatingText? before)
    {
        if (before is not { IsLifted: true }) return before;
        before.Leave();
        return null;
    }

    private bool IsSaid(string message)
    {
        foreach (var place in (SceneObject?[])[_numbers, _place])
            foreach (var child in place?.Children ?? [])
                if (child.Get<FloatingText>() is { Stays: true, IsPast: false } known && known.Text == message) return true;
        return false;
    }

    // Of two words over one another none can be read: what is past goes.
    private void MakeWay(Vector2 place)
    {
        Clear(_place);
        Clear(_numbers);

        void Clear(SceneObject? words)
        {
            foreach (var child in words?.Children ?? [])
                if (child.Get<FloatingText>() is { Flies: true } text && (text.IsPast || text.Yields) && Vector2.Abs(child.ScreenPlace - place) * 1080 / Stage.Screen.Height is { X: < WordWidth, Y: < WordHeight })
                {
                    if (text.IsOwed) text.LeaveOnceRead();
                    else text.Leave();
                }
        }
    }

    // He may go and strike now, and his word shan't go with him.
    private void LeaveBehind(SceneObject word)
    {
        if (_character is not { } fighter) return;
        var at = word.ScreenPlace;
        word.Parent = FindPlace(fighter);
        word.Position = word.Parent.FromScreen(at);
    }

    // Nobody shall take the number for his who stands in front.
    private static void ClearBars(GameplayCharacter fighter, double time)
    {
        foreach (var one in fighter.View.Characters)
            if (one.OwnerId == fighter.OwnerId && one.Slot.CharacterLayer > LastLayer && Math.Abs(one.Slot.Object.Position.X - fighter.Slot.Object.Position.X) * fighter.View.SlotController.FightView.Zoom < NumberBesideBars)
                one.BarsMakeWayUntil = Math.Max(one.BarsMakeWayUntil, Clock.Game.Now + Clock.Ticks(time));
    }

    /// <param name="explains">It belongs to a number, and stands right above it.</param>
    /// <param name="isOwed">It stays as long by the clock, whatever happens next.</param>
    /// <param name="before">It says the same with less in it: this one takes its place, and nobody has to make room.</param>
    private void Fly(SceneObject? place, string text, Hue? color, float size, float above = 0, bool explains = false, double time = FloatingText.Usual, bool isOwed = false, float ahead = 0, FloatingText? before = null)
    {
        if (place is not { Active: true }) return;
        if (_character is { } fighter)
        {
            fighter.View.LastSight = Clock.Game.Now;
            fighter.IsAside = false;
            if (place == _numbers && _isLast) ClearBars(fighter, time);
            foreach (var one in fighter.View.Characters) one.Hud.MakeWay(place.ScreenPlace);
        }
        // The newest is where it happened, those before it stand above it.
        var free = before;
        var number = 0f;
        foreach (var child in place.Children)
            if (child.Get<FloatingText>() is { } known)
                if (!known.Flies) free ??= known;
                else if (explains && !known.Explains && !known.IsLifted) number = Math.Max(number, known.Words.Font.Size);
                else if (before is null)
                {
                    // Between a number and an older word comes a whole line.
                    known.MakeRoom(size * (explains ? 2 * Line : 1.05f));
                    if (place == _numbers && !explains && known is { HasBegun: true, IsOwed: false }) known.GiveWay();
                }
        // What else is said of the last blow comes between its number and the word of his fall; and what is still read of an earlier turn stands above what comes now.
        if (place == _numbers && before is null)
            foreach (var child in _place?.Children ?? [])
                if (child.Get<FloatingText>() is { Flies: true } earlier) earlier.MakeRoom(size * 2 * Line);
        free ??= Stage.Views.Make<FloatingText>(place, static text => text.Object.PutOn(BattleLayer.Numbers));
        (free.Hud, free.Explains, free.Lasts) = (this, explains, time == Lasting);
        if (_character?.View.Said is { } said)
        {
            said.RemoveAll(text => text == free || !text.Flies);
            said.Add(free);
        }
        free.Fly(text, color, size, new Vector2(ahead, -above - (explains ? (number + size) * Line : 0)), place == _belly ? 1.9f * size : place == _numbers || _isLast ? Hop : 0, time, _character?.View.Pace ?? 1, isOwed);
    }
}

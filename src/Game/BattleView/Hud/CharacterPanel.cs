using System.Globalization;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>
/// A corner of the screen with one fighter: his face, name, health and stars. A tap tells more.
/// While a card is played, the corner opposite to its owner tells whom it hits, and that may be several.
/// </summary>
public sealed class CharacterPanel : Component
{
    /// <summary>Heads beside each other; where there are many, they overlap.</summary>
    private const float Head = 80, Heads = 334, HeadGap = 8, MarkGap = 40, CountGap = -18;

    private static readonly ArtName _aim = new("battle.seven/aim-badge"), _help = new("battle.seven/help");

    private CharacterSummaryView _summaryView = null!;
    private Box _ground = null!, _ring = null!, _one = null!, _several = null!;
    private Slider _hpBar = null!;
    private Label _txtHP = null!, _txtSeveral = null!, _txtBoth = null!;
    private Row _heads = null!;
    private Image _imgMark = null!;
    private GameplayCharacter? _character;
    private Action<GameplayCharacter>? _clickCallback;
    private (int HP, int Max)? _shown;
    private int _meant;

    /// <summary>It stands in the opponent's corner, turned round.</summary>
    public bool Opponent { get; set; }

    public GameplayCharacter? GetCharacter() => _character;

    public void SetPanel(GameplayCharacter character, Action<GameplayCharacter> clickCallback)
    {
        _clickCallback = clickCallback;
        (_one.Object.Shown, _several.Object.Shown, _imgMark.Object.Shown) = (true, false, false);
        Object.Shown = true;
        // Most cards are for whoever stands there already.
        if (_character == character) return;
        (_character, _shown) = (character, null);
        _summaryView.SetData(character.Data, character.DynamicData);
        _summaryView.SetCoat(character.Coat);
        var tones = Stage.Views.Style.Tones;
        var isPlayer = character.Slot.IsPlayerSlot;
        _ground.Tone = tones[isPlayer ? "teal" : "red"];
        _ring.Tone = tones[isPlayer ? "turquoise" : "pomegranate"];
    }

    /// <summary>Whom a card hits; empty where that is nobody.</summary>
    /// <param name="helped">Friends of its owner who get something of the same card: with them each has a mark of his own.</param>
    public void ShowMeant(List<GameplayCharacter> hit, List<GameplayCharacter> helped, bool isAll, Action<GameplayCharacter> clickCallback)
    {
        Object.Shown = hit.Count > 0;
        if (hit.Count == 0) return;
        SetPanel(hit[0], clickCallback);
        _imgMark.Object.Shown = helped.Count == 0;
        List<GameplayCharacter> meant = [.. helped, .. hit];
        if (meant.Count == 1) return;
        (_one.Object.Shown, _several.Object.Shown) = (false, true);
        _meant = helped.Count == 0 ? hit.Count : 0;
        (_txtSeveral.Object.Shown, _txtBoth.Object.Shown) = (_meant > 0, _meant == 0);
        if (_meant > 0) CountMeant(isAll);
        else _txtBoth.Text = meant.Count == 2 ? DynamicTexts.GetText("MeantBoth").WithParams(helped[0].Data.Name, hit[0].Data.Name) : DynamicTexts.GetText("MeantSome").WithParam(meant.Count);
        _heads.Gap = Math.Min(_meant > 0 ? HeadGap : MarkGap, (Heads - Head) / (meant.Count - 1) - Head);
        _heads.Fill<HeadItem, GameplayCharacter>(meant, (head, one) => head.SetData(one, helped.Count == 0 ? null : helped.Contains(one) ? _help : _aim));
    }

    /// <summary>Says how many of them a card hits, where they are several.</summary>
    public void CountMeant(bool isAll)
    {
        if (_meant > 1) _txtSeveral.Text = isAll ? DynamicTexts.GetText("MeantAll") : DynamicTexts.GetText("MeantSome").WithParam(_meant);
    }

    /// <summary>Of several each one's part of the blows stands at his head, and who has fallen: on the field others soon stand before the first numbers.</summary>
    public void CountBlow(GameplayCharacter victim, int damage, bool isDodged)
    {
        if (!_several.Object.Shown) return;
        foreach (var child in _heads.Object.Children)
            // Where they are so many that they lie over each other there is no room for numbers.
            if (child is { Shown: true } && child.Get<HeadItem>() is { } head && head.Character == victim) head.Count(damage, isDodged, isCounted: _heads.Gap >= CountGap);
    }

    protected override void Created()
    {
        Element.Of(Object)!.Tapped += () =>
        {
            if (_character.Alive()) _clickCallback?.Invoke(_character);
        };
        _summaryView.TurnRound(Opponent);
        _ground.PutAtEnd(Opponent, 23);
        _ring.PutAtEnd(Opponent, 23);
        _imgMark.PutAtEnd(Opponent, -14);
        _hpBar.PutAtEnd(!Opponent, 26);
        _hpBar.Mirror = !Opponent;
        Object.Shown = false;
    }

    protected override void LateUpdate()
    {
        if (!_character.Alive() || _shown == (_character.Hud.HP, _character.Hud.MaxHP)) return;
        var (hp, max) = (_character.Hud.HP, _character.Hud.MaxHP);
        _shown = (hp, max);
        _hpBar.FillTone = Stage.Views.Style.Tones[GameplayCharacterHud.ToneOf(_character.Slot.IsPlayerSlot, _character.Hud.IsInNeed)];
        _txtHP.Text = Math.Max(0, hp).ToString(CultureInfo.InvariantCulture);
        _hpBar.Value = max > 0 ? hp / (float)max : 0;
    }
}

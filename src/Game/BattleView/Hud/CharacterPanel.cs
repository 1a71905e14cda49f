using System.Globalization;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>One fighter in a corner of the screen: his face, name, health and stars. A tap tells more.</summary>
public sealed class CharacterPanel : Component
{
    private CharacterSummaryView _summaryView = null!;
    private Box _ground = null!, _ring = null!;
    private Slider _hpBar = null!;
    private Label _txtHP = null!;
    private GameplayCharacter? _character;
    private Action<GameplayCharacter>? _clickCallback;
    private (int HP, int Max)? _shown;

    /// <summary>It stands in the opponent's corner, turned round.</summary>
    public bool Opponent { get; set; }

    public GameplayCharacter? GetCharacter() => _character;

    public void SetPanel(GameplayCharacter character, Action<GameplayCharacter> clickCallback)
    {
        (_character, _clickCallback, _shown) = (character, clickCallback, null);
        _summaryView.SetData(character.Data, character.DynamicData);
        var tones = Stage.Views.Style.Tones;
        var isPlayer = character.Slot.IsPlayerSlot;
        _ground.Tone = tones[isPlayer ? "teal" : "red"];
        _ring.Tone = tones[isPlayer ? "turquoise" : "pomegranate"];
        _hpBar.FillTone = tones[isPlayer ? "leaf" : "pomegranate"];
        Object.Shown = true;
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
        _hpBar.PutAtEnd(!Opponent, 26);
        _hpBar.Mirror = !Opponent;
        Object.Shown = false;
    }

    protected override void LateUpdate()
    {
        if (!_character.Alive() || _shown == (_character.Hud.HP, _character.Hud.MaxHP)) return;
        var (hp, max) = (_character.Hud.HP, _character.Hud.MaxHP);
        _shown = (hp, max);
        _txtHP.Text = Math.Max(0, hp).ToString(CultureInfo.InvariantCulture);
        _hpBar.Value = max > 0 ? hp / (float)max : 0;
    }
}

/*
 * Shows one fighter at a time and lets the arrows step through the rest in a circle. Init copies
 * the living ones from the data, finds the requested one among them and opens the tab that was
 * asked for. The arrows only move the index; ShowSelectedCharacter then hands the fighter at that
 * index to all the panels and colours them by his side.
 */
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleView.Info;

/// <summary>Everything about a fighter: his cards, his values, what lies on him. Arrows lead on to the others.</summary>
public sealed class CharacterInfoPopUp : UIView<CharacterInfoPopUpData>
{
    private readonly List<GameplayCharacter> _characters = [];
    private Button _btnClose = null!, _btnPrevious = null!, _btnNext = null!;
    private Toggle _tabCards = null!, _tabEffects = null!;
    private Box _sideSpriteMap = null!, _summaryGround = null!;
    private CharacterSummaryView _summaryView = null!;
    private CharacterInfoAbilitiesView _abilitiesView = null!;
    private CharacterInfoStatsView _statsView = null!;
    private CharacterInfoStatusEffectsView _statusEffectsView = null!;
    private int _selectedIndex;

    public override void Init()
    {
        var data = Data;
        // Remembered as an object, because leaving out the dead shifts the indexes: of A, B and C
        // with index 2, C stands at 1 once A is gone. An index out of range chooses nobody.
        var chosen = data.SelectedIndex >= 0 && data.SelectedIndex < data.Characters.Count ? data.Characters[data.SelectedIndex] : null;
        _characters.Clear();
        _characters.AddRange(data.Characters.Where(static character => character.Alive()));
        // IndexOf gives -1 if the chosen one was himself left out; Max turns that into the first.
        _selectedIndex = Math.Max(0, chosen is null ? 0 : _characters.IndexOf(chosen));
        (data.AsksForEffects ? _tabEffects : _tabCards).IsOn = true;
        ShowSelectedCharacter();
    }

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnPrevious.Tapped += ShowPrevious;
        _btnNext.Tapped += ShowNext;
    }

    private void ShowPrevious() => ChangeCharacter(-1);

    private void ShowNext() => ChangeCharacter(1);

    private void ChangeCharacter(int offset)
    {
        if (_characters.Count == 0) return;
        // Adding Count keeps the sum from going negative, as % would keep the sign: of three, back
        // from 0 gives (0 - 1 + 3) % 3 = 2.
        _selectedIndex = (_selectedIndex + offset + _characters.Count) % _characters.Count;
        ShowSelectedCharacter();
    }

    private void ShowSelectedCharacter()
    {
        _btnPrevious.Usable = _btnNext.Usable = _characters.Count > 1;
        if (_characters.Count == 0)
        {
            // Null releases the fighter shown before and blanks the rows; there is nobody to
            // index.
            _statsView.SetData(null);
            return;
        }
        var character = _characters[_selectedIndex];
        _summaryView.SetData(character.Data, character.DynamicData);
        _summaryView.SetCoat(character.Coat);
        _abilitiesView.SetData(character.Data, character.DynamicData);
        _statsView.SetData(character);
        _statusEffectsView.SetData(character);
        SetSide(character.Slot.IsPlayerSlot);
    }

    private void SetSide(bool isPlayer)
    {
        _sideSpriteMap.Tone = Stage.Views.Style.Tones[isPlayer ? "turquoise" : "pomegranate"];
        _summaryGround.Tone = Stage.Views.Style.Tones[isPlayer ? "teal" : "red"];
    }
}

using System.Globalization;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Pages.Parts;
using SkiaSharp;

namespace Cowbell.Game.BattleView.Info;

/// <summary>
/// An animal at a glance. It shows as much as whoever uses it has written into it: portrait, frame, stars, level, power, health, name, cards.
/// </summary>
public sealed class CharacterSummaryView : Component
{
    /// <summary>As wide are a small portrait and a star. More stars than fit beside each other overlap.</summary>
    private const float SmallRoom = 104, Star = 25;

    private Image _imgIcon = null!;
    private Image? _frameLoader;
    private Row? _starLayout, _cardLayout;
    private Label? _txtPower, _txtHealth, _txtLevel, _txtName;
    private float _usualGap;

    /// <summary>Where there is little room, stars that it doesn't have yet are left out.</summary>
    public bool OnlyOwnStars { get; set; }

    /// <summary>Somebody's own animal, or one that a level's author made.</summary>
    public void SetData(CharacterData characterData, CharacterDynamicData? dynamicData)
    {
        var owned = dynamicData ?? new CharacterDynamicData(characterData, userInteracted: true);
        SetPublicData(characterData);
        ShowOwned(true);
        if (_frameLoader != null && GearArt.Portrait(owned.GearLevel) is { } frame) _frameLoader.Art = frame;
        if (_txtLevel != null) _txtLevel.Text = DynamicTexts.GetText("UpgradeLevel").WithParam(owned.XPLevel + 1);
        if (_txtPower != null) _txtPower.Text = CharacterUtility.CalculatePower(characterData, owned).ToString("N0", CultureInfo.InvariantCulture);
        if (_txtHealth != null) _txtHealth.Text = CharacterUtility.CalculateStats(characterData, owned).Primary.Health.ToString("N0", CultureInfo.InvariantCulture);
        _starLayout?.Fill<CharacterStarItem, int>(Enumerable.Range(0, OnlyOwnStars ? owned.RankLevel : characterData.RankUpgrades?.Count ?? 0), (star, index) => star.SetData(index < owned.RankLevel));
        if (OnlyOwnStars && _starLayout != null) _starLayout.Gap = Math.Min(_usualGap, (SmallRoom - Star) / Math.Max(1, owned.RankLevel - 1) - Star);
        _cardLayout?.Fill<CharacterPanelCardItem, int>(Enumerable.Range(0, characterData.Cards.Length), (item, index) => item.SetItemData(index, characterData, owned));
    }

    /// <summary>An animal that the player doesn't own: who it is, and nothing more.</summary>
    public void SetPublicData(CharacterData characterData)
    {
        _imgIcon.Art = characterData.HeadArtLoader;
        if (_txtName != null) _txtName.Text = characterData.Name;
        ShowOwned(false);
    }

    /// <summary>In a battle he may have a twin, and other colours than usual.</summary>
    internal void SetCoat(SKColorFilter? coat) => _imgIcon.Filter = coat;

    /// <summary>Grey for whoever can't be chosen.</summary>
    public void SetAvailability(bool available)
    {
        _imgIcon.Grey = !available;
        if (_frameLoader != null) _frameLoader.Grey = !available;
    }

    /// <summary>Puts the portrait at the other end, and lets the animal look the other way.</summary>
    internal void TurnRound(bool turned)
    {
        _imgIcon.Flip = turned;
        _imgIcon.PutAtEnd(turned, 23);
        _txtName.PutAtEnd(!turned, 26);
        _starLayout.PutAtEnd(!turned, 26);
    }

    protected override void Created() => _usualGap = _starLayout?.Gap ?? 0;

    private void ShowOwned(bool owned)
    {
        foreach (var part in (Element?[])[_frameLoader, _starLayout, _cardLayout, _txtPower, _txtHealth, _txtLevel])
            if (part != null) part.Object.Shown = owned;
    }
}

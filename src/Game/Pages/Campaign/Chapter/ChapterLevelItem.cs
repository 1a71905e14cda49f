using System.Numerics;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign.Chapter;

/// <summary>A level on the way through its chapter: locked, to be won next, or won, with its stars.</summary>
public sealed class ChapterLevelItem : Component
{
    private const int MostStars = 3;

    private Button _btnSelect = null!;
    private Box _content = null!;
    private SceneObject _lockPanel = null!, _unlockPanel = null!, _doneLevelLight = null!, _blueLevelLight = null!, _openBoxObj = null!, _closeBoxObj = null!, _shardObj = null!;
    private SceneObject _selectedObj = null!, _titleObj = null!, _pin = null!;
    private Image _shardLoader = null!, _egg = null!;
    private Row _layoutGroup = null!;
    private Label _txtTitle = null!;
    private Action<ChapterLevelItem>? _onSelect;

    public Button SelectButton => _btnSelect;

    /// <summary>Its place in the campaign, from 0.</summary>
    public int LevelIndex { get; private set; }

    public LevelData? Level { get; private set; }

    /// <summary>What its first victory brings; null where there is none, or it was won.</summary>
    public ChestData? Egg { get; private set; }

    /// <param name="pathVerticalPosition">How far above the middle it lies.</param>
    public void SetItemData(string campaignId, LevelData level, int levelIndex, int currentLevelIndex, float pathVerticalPosition, Action<ChapterLevelItem> onSelect)
    {
        (LevelIndex, Level, _onSelect) = (levelIndex, level, onSelect);
        _content.Y = -pathVerticalPosition;
        var (isCurrent, isOpen) = (levelIndex == currentLevelIndex, levelIndex <= currentLevelIndex);
        (_lockPanel.Shown, _unlockPanel.Shown, _pin.Shown) = (!isOpen, isOpen, isCurrent);
        _txtTitle.Text = DynamicTexts.GetText("LevelIndexTitle").WithParam(StringUtility.GetCampaignLevel(levelIndex));
        SetSelectedPanel(false);

        var portrait = level.GetCharacterShardsPrize().Select(id => CharacterCollection.Instance.GetCharacter(id)?.HeadArtLoader).FirstOrDefault();
        _shardObj.Shown = portrait is not null;
        _shardLoader.Art = portrait;
        (_closeBoxObj.Shown, _openBoxObj.Shown) = (portrait is null && isCurrent, portrait is null && !isCurrent);
        Egg = levelIndex < currentLevelIndex ? null : ChestCollection.Instance.FindFirstWin(levelIndex);
        _egg.Object.Shown = Egg is not null;
        if (Egg is not null) _egg.Art = EggChestPopUp.ArtOf(Egg.Rarity);
        (_blueLevelLight.Shown, _doneLevelLight.Shown) = (isCurrent, !isCurrent);
        var stars = UserProfile.Instance.GetLevelStarCount(campaignId, levelIndex);
        _layoutGroup.Fill<CharacterStarItem, int>(isOpen ? Enumerable.Range(0, MostStars) : [], (star, index) => star.SetData(index < stars));
    }

    public void SetSelectedPanel(bool active) => _selectedObj.Shown = _titleObj.Shown = active;

    /// <summary>Where the way passes it, in the units of the strip.</summary>
    public Vector2 GetLinePoint() => Object.Origin + new Vector2(0, _content.Y);

    protected override void Created()
    {
        _btnSelect.Tapped += () => _onSelect?.Invoke(this);
        // What it is stands beside the level, among the prizes.
        _egg.Tapped += () =>
        {
            _onSelect?.Invoke(this);
            ChapterPage.TellOfEgg();
        };
    }
}

using System.Globalization;
using Cowbell.Game.Pages.Animals;
using EnemyItem = Cowbell.Game.Pages.Campaign.Chapter.CharacterItem;
using Cowbell.Game.Pages.Shop.Shortcut;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Parts;

/// <summary>What can be read on a level's board, one thing at a time: its prizes and who waits there, what it is about, or who may come along.</summary>
public sealed class LevelSheet : Component
{
    private const float EnemyRoom = 156;

    private Button _btnInfo = null!, _btnHero = null!;
    private SceneObject _prizePanel = null!, _descriptionPanel = null!, _heroPanel = null!;
    private Scroll _prizeScroll = null!, _enemyScroll = null!;
    private Row _enemyLayout = null!;
    private Column _prizeLayout = null!;
    private Grid _heroLayout = null!;
    private Label _txtDescription = null!, _txtTale = null!;
    private Func<IEnumerable<LevelHero>> _findHeroes = static () => [];
    private Tone _quiet = null!;

    /// <summary>The tone of the lines with prizes.</summary>
    public string LineTone { get; set; } = "aubergine";

    /// <param name="prizes">Where there are none any more, the description stands in their place.</param>
    /// <param name="enemies">The level of those who are shown below the prizes, where there is room for them.</param>
    public void Show(IReadOnlyList<BankItem> prizes, string description, Func<IEnumerable<LevelHero>> findHeroes, LevelData? enemies = null)
    {
        _findHeroes = findHeroes;
        _txtDescription.Text = description;
        _txtTale.Text = prizes.Count == 0 ? description : "";
        _prizeLayout.Fill<LevelPrizeItem, BankItem>(prizes.OrderByDescending(static prize => prize.Id == ShortcutPage.TrackingItem?.Id), (item, prize) => item.SetItemData(prize, LineTone));
        _enemyScroll.Object.Shown = enemies is not null;
        Element.Of(_prizeScroll.Object)!.Bottom = enemies is null ? 0 : EnemyRoom;
        if (enemies is not null) EnemyItem.ShowAll(_enemyLayout, enemies);
        _prizeScroll.Position = _enemyScroll.Position = 0;
        Open(_prizePanel);
    }

    public void ShowDescription() => Open(_descriptionPanel);

    protected override void Created()
    {
        _quiet = _btnInfo.Tone!;
        _btnInfo.Tapped += () => Toggle(_descriptionPanel);
        _btnHero.Tapped += () =>
        {
            if (!_heroPanel.Shown) _heroLayout.Fill<LevelHeroItem, LevelHero>(_findHeroes(), static (item, hero) => item.SetItemData(hero));
            Toggle(_heroPanel);
        };
    }

    private void Toggle(SceneObject panel) => Open(panel.Shown ? _prizePanel : panel);

    private void Open(SceneObject panel)
    {
        foreach (var each in (SceneObject[])[_prizePanel, _descriptionPanel, _heroPanel]) each.Shown = each == panel;
        var chosen = Stage.Views.Style.Tones["saffron"];
        _btnInfo.Tone = panel == _descriptionPanel ? chosen : _quiet;
        _btnHero.Tone = panel == _heroPanel ? chosen : _quiet;
    }
}

/// <summary>A prize on a line of its own.</summary>
public sealed class LevelPrizeItem : Component
{
    private GameItemView _gameItem = null!;
    private Label _txtTitle = null!, _txtCount = null!;

    public void SetItemData(BankItem prize, string tone)
    {
        Element.Of(Object)!.Tone = Stage.Views.Style.Tones[tone];
        _gameItem.SetItemData(new BankItem(prize.Id, 0));
        var title = DynamicTexts.GetText<BankItem>(prize.Id, "$_Title");
        // Whoever came here for it sees how far he is.
        _txtTitle.Text = ShortcutPage.TrackingItem is { Value: > 0 } wanted && wanted.Id == prize.Id ? string.Create(CultureInfo.InvariantCulture, $"{title} {Math.Min(UserWallet.Instance[prize.Id], wanted.Value):N0}/{wanted.Value:N0}") : title;
        _txtCount.Text = prize.Value.ToString("N0", CultureInfo.InvariantCulture);
    }
}

/// <summary>Somebody who might come along.</summary>
/// <param name="Record">Null where the player doesn't own him, and the level doesn't lend him.</param>
public sealed record LevelHero(CharacterData Data, CharacterDynamicData? Record, bool IsAvailable)
{
    public int Power => Record is null ? 0 : CharacterUtility.CalculatePower(Data, Record);
}

/// <summary>The face of somebody who might come along; grey if he can't. A tap leads to his page, where the player sees what he lacks.</summary>
public sealed class LevelHeroItem : Component
{
    private Button _btnHero = null!;
    private Image _imgIcon = null!;
    private Element _ground = null!, _ring = null!;
    private Label _txtLevel = null!;
    private LevelHero _hero = null!;

    public void SetItemData(LevelHero hero)
    {
        _hero = hero;
        (_imgIcon.Art, _imgIcon.Grey) = (hero.Data.HeadArtLoader, !hero.IsAvailable);
        _ground.Tone = _ring.Tone = Stage.Views.Style.Tones[hero.IsAvailable ? "turquoise" : "ash"];
        _txtLevel.Object.Shown = hero.Record is not null;
        _txtLevel.Text = $"{hero.Record?.XPLevel + 1}";
    }

    protected override void Created() => _btnHero.Tapped += () =>
        NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(_hero.Data, UserCharacterCollection.Instance.GetUserCharacterData(_hero.Data.Id)));
}

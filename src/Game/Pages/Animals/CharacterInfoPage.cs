using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Animals;

/// <summary>Whom to show, with his owner's progress. <paramref name="IsUserCharacter"/>: the player's own.</summary>
public sealed record CharacterInfoPageData(CharacterDynamicData DynamicData, bool IsUserCharacter);

/// <summary>An animal to look at, the player's or an opponent's: who it is and what its cards do.</summary>
public sealed class CharacterInfoPage : UIView<CharacterInfoPageData>
{
    private CharacterFigure _character = null!;
    private Label _txtCharacterName = null!, _txtCharacterDesc = null!;
    private CharacterInfoCardItem[] _cardItems = null!;
    private Button _btnUpgrade = null!;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static CharacterInfoPage? Instance => NavigationController.FindOpen<CharacterInfoPage>();

    /// <summary>Leads to where one of the player's own grows.</summary>
    public Button UpgradeButton => _btnUpgrade;

    public override void Init()
    {
        var owned = Data.DynamicData;
        _btnUpgrade.Object.Shown = Data.IsUserCharacter;
        if (owned.GetCharacterData() is not { } data) return;
        _character.LoadCharacterArt(data, Showing).Go();
        (_txtCharacterName.Text, _txtCharacterDesc.Text) = (data.Name, data.Description);
        var strength = CharacterUtility.CalculateStats(data, owned).Damage;
        for (var i = 0; i < _cardItems.Length; i++)
        {
            _cardItems[i].Object.Shown = i < data.Cards.Length;
            if (i < data.Cards.Length) _cardItems[i].SetCardData(data, data.Cards[i], owned.GetCardLevel(data.Cards[i].Id), strength);
        }
    }

    protected override void Created()
    {
        base.Created();
        _btnUpgrade.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(Data.DynamicData.GetCharacterData()!, Data.DynamicData));
    }
}

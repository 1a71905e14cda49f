using Cowbell.Game.App;
using Cowbell.Game.Pages.Parts;
using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Pages.PreBattle;

/// <summary>An animal whose shards are complete, and the way to its page, where it joins.</summary>
public sealed class CharacterUnlockedPopUp : UIView
{
    private Image _iconLoader = null!;
    private Label _txtTitle = null!;
    private Button _btnClose = null!, _btnUnlock = null!;
    private bool _resolving;

    /// <summary>The player has decided: true when he goes to the animal's page. Told to whoever listens on the stage.</summary>
    public sealed record Resolved(bool GoesToUpgradePage);

    public string? CharacterId => (Data as CharacterData)?.Id;

    public Button UnlockButton => _btnUnlock;

    public override void Init()
    {
        if (Data is not CharacterData character) return;
        _txtTitle.Text = character.Name;
        _iconLoader.Art = CharacterArt.Bust(character);
        _btnUnlock.Object.Shown = NavigationController.Instance.CanOpen(UIViewName.UpgradePage);
    }

    public override void RequestNavigateBack() => Resolve(null).Go();

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnUnlock.Tapped += () => Resolve(Data as CharacterData).Go();
    }

    /// <param name="wanted">Whose page to open; null to stay.</param>
    private async Task Resolve(CharacterData? wanted)
    {
        if (_resolving) return;
        _resolving = true;
        var (stage, navigation) = (Stage, NavigationController.Instance);
        _resolving = await navigation.NavigateBack();
        if (!_resolving) return;
        if (wanted is null) LevelUpController.ShowCharacterUnlockedPopUp();
        else LevelUpController.WaitForUpgradePage();
        stage.Messages.Send(new Resolved(wanted is not null));
        if (wanted is not null) navigation.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(wanted, null));
    }
}

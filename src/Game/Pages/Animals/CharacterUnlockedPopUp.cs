using Cowbell.Game.Economy;

namespace Cowbell.Game.Pages.Animals;

/// <summary>An animal whose shards are complete, and the way to its page, where it joins: by itself, unless that still costs something.</summary>
public sealed class CharacterUnlockedPopUp : UIView<CharacterData>
{
    private Image _iconLoader = null!;
    private Label _txtTitle = null!;
    private Button _btnClose = null!, _btnUnlock = null!;

    /// <summary>The player has decided: true when he goes to the animal's page. Told to whoever listens on the stage.</summary>
    public sealed record Resolved(bool GoesToUpgradePage);

    public string CharacterId => Data.Id;

    public Button UnlockButton => _btnUnlock;

    public override void Init()
    {
        _txtTitle.Text = Data.Name;
        _iconLoader.Art = Data.BustArtLoader;
        _btnUnlock.Object.Shown = NavigationController.Instance.CanOpen(UIViewName.UpgradePage);
    }

    public override void RequestNavigateBack() => Actions.Run(CloseAsync).Go();

    /// <summary>Only the way to the animal's page is left.</summary>
    public void Insist() => _btnClose.Object.Shown = false;

    /// <summary>As a tap on the button does.</summary>
    internal void Unlock() => Actions.Run(NavigateToUpgradePageAsync).Go();

    protected override void Created()
    {
        _btnClose.Tapped += RequestNavigateBack;
        _btnUnlock.Runs(NavigateToUpgradePageAsync, Actions);
    }

    private async Task CloseAsync()
    {
        var stage = Stage;
        if (!await NavigationController.Instance.NavigateBackFrom(this)) return;
        LevelUpController.ShowCharacterUnlockedPopUp();
        stage.Messages.Send(new Resolved(GoesToUpgradePage: false));
    }

    private async Task NavigateToUpgradePageAsync()
    {
        var (stage, character) = (Stage, Data);
        if (!await NavigationController.Instance.NavigateBackFrom(this)) return;
        LevelUpController.WaitForUpgradePage();
        stage.Messages.Send(new Resolved(GoesToUpgradePage: true));
        NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(character, null) { Joins = character.UnlockPrice == 0 });
    }
}

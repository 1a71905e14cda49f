using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Profile;

/// <param name="RequiresNameChange">The player goes on only with a name of his own.</param>
public sealed record ChangeDisplayNamePopUpData(bool RequiresNameChange);

/// <summary>
/// Where the player says what he is called. Its result is true once he has a new name. Opened with true it asks for the name
/// that a blitz table needs.
/// </summary>
public sealed class ChangeDisplayNamePopUp : UIView
{
    private TextField _nameInput = null!;
    private Button _btnSave = null!, _btnSaveWithPrice = null!, _btnClose = null!, _privacy = null!, _terms = null!;
    private Label _defaultPanel = null!, _blitzPanel = null!;
    private BankItemView _price = null!;
    private string _originalName = "";
    private bool _hasLoadedPrice, _requiresNameChange;
    private IDisposable? _stay;

    /// <summary>The last name that was sent: sent again, it is the same request.</summary>
    private (string Name, string Id) _request = ("", "");

    private static ProfileDefinition Definition => ProfileDefinition.Instance;

    private string NewName => _nameInput.Text.Trim();

    public override void Init()
    {
        _originalName = GameServerManager.Instance.User?.DisplayName?.Trim() ?? "";
        _requiresNameChange = Data is ChangeDisplayNamePopUpData { RequiresNameChange: true };
        if (_requiresNameChange) _stay = NavigationController.Instance.Stay(Showing);
        _btnClose.Object.Shown = !_requiresNameChange;
        _blitzPanel.Object.Shown = Data is true;
        _defaultPanel.Object.Shown = !_blitzPanel.Object.Shown;
        _privacy.Object.Shown = WebLink.IsValid(Definition.PrivacyPolicyURL);
        _terms.Object.Shown = WebLink.IsValid(Definition.TermsOfServiceURL);
        _nameInput.MaxLength = Definition.MaxNameLength;
        _nameInput.Text = _originalName;
        _nameInput.Replace();
        ShowPrice(null);
        LoadPrice().Go();
    }

    public override void RequestNavigateBack()
    {
        if (!Actions.IsRunning) base.RequestNavigateBack();
    }

    protected override void Created()
    {
        _btnSave.Runs(Save, Actions);
        _btnSaveWithPrice.Runs(Save, Actions);
        _nameInput.Entered += _ =>
        {
            if (_btnSave.Usable) Actions.Run(Save).Go();
        };
        _btnClose.Tapped += RequestNavigateBack;
        _privacy.Tapped += () => WebPageIntent.Open(Definition.PrivacyPolicyURL);
        _terms.Tapped += () => WebPageIntent.Open(Definition.TermsOfServiceURL);
    }

    protected override void Update()
    {
        _nameInput.ReadOnly = Actions.IsRunning;
        _btnSave.Usable = _btnSaveWithPrice.Usable = _hasLoadedPrice && !Actions.IsRunning && NewName.Length > 0 && (NewName != _originalName || !_requiresNameChange);
    }

    /// <summary>Nobody pays a price that he hasn't seen.</summary>
    private async Task LoadPrice()
    {
        var response = await ProfileController.Instance.RefreshAsync(null, Showing, silent: false, CallType.ForceRetryCancel);
        if (response.IsRefusal) _nameInput.Replace();
        if (Showing.IsCancellationRequested) return;
        if (!response.IsSuccessful)
        {
            LetGo();
            return;
        }
        _hasLoadedPrice = true;
        ShowPrice(response.Result!.NextRenamePrice);
    }

    private void ShowPrice(BankItem? price)
    {
        _price.SetItem(price);
        _btnSaveWithPrice.Object.Shown = price is { Value: > 0 };
        _btnSave.Object.Shown = !_btnSaveWithPrice.Object.Shown;
    }

    private void LetGo()
    {
        _stay?.Dispose();
        _btnClose.Object.Shown = true;
    }

    private async Task Save()
    {
        if (_request.Name != NewName) _request = (NewName, Guid.NewGuid().ToString("D"));
        var response = await ProfileController.Instance.RenameAsync(_request.Name, _request.Id, Showing);
        if (response.RichMessage?.Key == ErrorKeys.PriceChanged) await LoadPrice();
        if (!response.IsSuccessful || _requiresNameChange && !await ProfileController.Instance.CompleteTutorialAsync(Showing))
        {
            // Another name may do; without the server none does.
            if (!response.IsRefusal) LetGo();
            return;
        }
        var told = Callback;
        if (await NavigationController.Instance.NavigateBackFrom(this)) told?.Invoke(true);
    }
}

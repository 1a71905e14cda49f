using System.Globalization;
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
    private const double WantedTime = 3;

    private TextField _nameInput = null!;
    private Button _btnSave = null!, _btnSaveWithPrice = null!, _btnClose = null!, _privacy = null!, _terms = null!;
    private Label _defaultPanel = null!, _blitzPanel = null!, _txtCost = null!;
    private BankItemView _price = null!;
    private string _originalName = "", _example = "";
    private BankItem? _nextPrice;
    private bool _hasLoadedPrice, _requiresNameChange;
    private IDisposable? _stay;

    /// <summary>The last name that was sent: sent again, it is the same request.</summary>
    private (string Name, string Id) _request = ("", "");

    private static ProfileDefinition Definition => ProfileDefinition.Instance;

    private string NewName => _nameInput.Text.Trim();

    public override void Init()
    {
        _originalName = PlayerName.Read(GameServerManager.Instance.User?.DisplayName?.Trim());
        _requiresNameChange = ClosesBeside = Data is ChangeDisplayNamePopUpData { RequiresNameChange: true };
        if (_requiresNameChange) _stay = NavigationController.Instance.Stay(Showing);
        _btnClose.Object.Shown = !_requiresNameChange;
        _blitzPanel.Object.Shown = Data is true;
        _defaultPanel.Object.Shown = !_blitzPanel.Object.Shown;
        _privacy.Object.Shown = WebLink.IsValid(Definition.PrivacyPolicyURL);
        _terms.Object.Shown = WebLink.IsValid(Definition.TermsOfServiceURL);
        _nameInput.MaxLength = Definition.MaxNameLength;
        ShowName();
        _txtCost.Object.Shown = false;
        ShowPrice();
        LoadPrice().Go();
    }

    /// <summary>Whoever needs a name isn't let go, and hears why.</summary>
    public override void RequestNavigateBack()
    {
        if (Actions.IsRunning) return;
        if (NavigationController.Instance.CanNavigationBack) base.RequestNavigateBack();
        else
        {
            OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("Rename_Wanted"), WantedTime);
            _nameInput.Focus();
        }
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
        _example = _nameInput.Hint;
    }

    protected override void Update()
    {
        _nameInput.ReadOnly = Actions.IsRunning;
        _btnSave.Usable = _btnSaveWithPrice.Usable = _hasLoadedPrice && !Actions.IsRunning && IsNew;
        ShowPrice();
    }

    private bool IsNew => NewName.Length > 0 && NewName != _originalName;

    /// <summary>What the server calls a guest is no name that he would want to mend: it only stands there as an example.</summary>
    private void ShowName()
    {
        var isGuest = ProfileController.Instance.Self is { RenameCount: 0 };
        _nameInput.Hint = isGuest && _originalName.Length > 0 ? _originalName : _example;
        _nameInput.Text = isGuest ? "" : _originalName;
        _nameInput.Replace();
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
        // Nothing is written yet where it wasn't known before whether he is a guest.
        if (!_hasLoadedPrice && NewName == _originalName) ShowName();
        (_hasLoadedPrice, _nextPrice) = (true, response.Result!.NextRenamePrice);
        _price.SetItem(_nextPrice);
        _txtCost.Object.Shown = _nextPrice is not { Value: > 0 } && Definition.RenamePrice.Value > 0;
        if (_txtCost.Object.Shown) _txtCost.Text = DynamicTexts.GetText("Rename_Free").WithParams(DynamicTexts.GetText<BankItem>(Definition.RenamePrice.Id, "$_Title"), Definition.RenamePrice.Value.ToString("N0", CultureInfo.InvariantCulture));
        ShowPrice();
    }

    /// <summary>A name that stays costs nothing.</summary>
    private void ShowPrice()
    {
        var isPaid = _nextPrice is { Value: > 0 } && IsNew;
        _btnSaveWithPrice.Object.Shown = isPaid;
        _btnSave.Object.Shown = !isPaid;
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

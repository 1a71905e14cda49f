/*
 * Fills one place of a line-up from a character's data and opens the page about him when tapped.
 * SetData hides the place where there is nobody, while SetLockState can change the lock alone, as
 * a floor does when it opens.
 */
using System.Globalization;
using Cowbell.Game.Pages.Animals;

namespace Cowbell.Game.Pages.Tower;

/// <summary>Somebody in a line-up: who he is, how much he can take and how hard he hits.</summary>
public sealed class SelectLevelCharacterItem : Component
{
    private Button _btnInfo = null!;
    private Image _imgIcon = null!;
    private SceneObject _objLock = null!, _statePanel = null!, _portrait = null!;
    private Label _txtHealth = null!, _txtDamage = null!;
    private CharacterDynamicData? _dynamicData;

    /// <summary>One of the player's: he stands there himself.</summary>
    public bool IsOwn { get; set; }

    /// <param name="dynamicData">Null where nobody stands.</param>
    public void SetData(CharacterDynamicData? dynamicData, bool isLocked)
    {
        // Kept before the early return, so that an emptied place doesn't hold on to whoever stood
        // there.
        _dynamicData = dynamicData;
        var data = dynamicData?.GetCharacterData();
        Object.Shown = data is not null;
        if (data is null) return;
        // IsOwn has to be set before SetData, as it is read here and not watched.
        _portrait.Shown = !IsOwn;
        _imgIcon.Art = data.HeadArtLoader;
        _txtHealth.Text = CharacterUtility.CalculateStats(data, dynamicData).Health.ToString("N0", CultureInfo.InvariantCulture);
        _txtDamage.Text = CharacterUtility.CalculateStats(data, dynamicData).Damage.ToString("N0", CultureInfo.InvariantCulture);
        SetLockState(isLocked);
    }

    /// <summary>
    /// The lock and the state panel exclude each other.
    /// </summary>
    public void SetLockState(bool isLock) => (_objLock.Shown, _statePanel.Shown, _imgIcon.Grey) = (isLock, !isLock, isLock);

    protected override void Created() => _btnInfo.Tapped += () =>
    {
        if (_dynamicData is not null) NavigationController.Instance.NavigateToView(UIViewName.CharacterInfoPage, new CharacterInfoPageData(_dynamicData, IsOwn));
    };
}

/*
 * Fills a challenge's stall and keeps its panels in step with the day and the tries left.
 * SetItemData must come first, since the panels, the taps and IsLimitReached all read the
 * challenge it stores. From then on Update only renews the countdown, and the info button switches
 * between the description and whichever notice applies.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Challenges;

/// <summary>A challenge's stall: open today, sold out for today, or shut until its day comes.</summary>
public sealed class ChallengeItem : Component
{
    // Each stall has its colours; the shut ones have none.
    private static readonly (ArtName Front, ArtName Awning, string Plate)[] _stalls =
    [
        (new("challenges/front.1"), new("challenges/awning.1"), "red"),
        (new("challenges/front.2"), new("challenges/awning.2"), "aubergine"),
    ];

    private static readonly (ArtName Front, ArtName Awning, string Plate) _shut = (new("challenges/front.3"), new("challenges/awning.3"), "ash");

    private Image _front = null!, _awning = null!, _iconLoader = null!;
    private Label _txtTitle = null!, _txtInfo = null!, _txtTimer = null!, _txtUnlockDesc = null!, _txtReturn = null!;
    private Button _btnInfo = null!, _btnGo = null!, _btnRewards = null!;
    private SceneObject _infoPanel = null!, _timerPanel = null!, _lockPanel = null!, _limitReachedPanel = null!;
    private ChallengeData _data = null!;

    private bool IsLimitReached => _data.IsChallengeActive() && !_data.ExistChallengeEnergy();

    public void SetItemData(ChallengeData data)
    {
        _data = data;
        // A challenge that isn't in the list gives −1, which is raised to 0, the first stall. The
        // stalls repeat by remainder: with two of them, place 2 is red again.
        var (isActive, place) = (data.IsChallengeActive(), Math.Max(0, ChallengeCollection.Instance.Challenges?.IndexOf(data) ?? 0));
        var stall = isActive ? _stalls[place % _stalls.Length] : _shut;
        (_front.Art, _awning.Art, _txtTitle.Tone) = (stall.Front, stall.Awning, Stage.Views.Style.Tones[stall.Plate]);
        _iconLoader.ShowPicture(data.Icon);
        (_txtTitle.Text, _txtInfo.Text, _txtUnlockDesc.Text, _txtReturn.Text) = (data.Title, data.Description, data.GetActiveDaysDesc(), data.DescribeReturn() ?? "");
        _btnGo.Object.Shown = isActive && data.ExistChallengeEnergy();
        // Just one of the two buttons is shown; both lead to the same page, so its rewards can be
        // looked at when nothing can be played.
        _btnRewards.Object.Shown = !_btnGo.Object.Shown;
        _timerPanel.Shown = isActive;
        // Closing the description also sets the notices for the new challenge, so this needs the
        // data stored above.
        SetInfoActive(false);
    }

    protected override void Created()
    {
        _btnInfo.Tapped += () => SetInfoActive(!_infoPanel.Shown);
        _btnGo.Tapped += ShowChallengeLevelPage;
        _btnRewards.Tapped += ShowChallengeLevelPage;
    }

    protected override void Update()
    {
        if (_timerPanel.Shown) _txtTimer.Text = TimeHelper.GetRemainingTimeShort(DateTimePro.NextDay - DateTimePro.ZoneNowOffset);
    }

    /// <summary>
    /// At most one of the three panels is shown: the description hides both notices, and these
    /// exclude each other, as one needs an active challenge and the other an inactive one.
    /// </summary>
    private void SetInfoActive(bool active)
    {
        _infoPanel.Shown = active;
        _limitReachedPanel.Shown = !active && IsLimitReached;
        _lockPanel.Shown = !active && !_data.IsChallengeActive();
        _btnInfo.Tone = Stage.Views.Style.Tones[active ? "saffron" : "aubergine"];
    }

    private void ShowChallengeLevelPage() => NavigationController.Instance.NavigateToView(UIViewName.ChallengeLevelPage, _data);
}

using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Pages.Online;

/// <summary>The tea house: from here to a live match, or back into one that still runs.</summary>
public sealed class OnlineBattleHomePage : UIView
{
    private Button _btnAttack = null!, _btnInfo = null!, _btnFriend = null!;

    public override void Init() => Introductions.TellOnce(TutorialType.OnlineTutorial, this, "Calf", DynamicTexts.GetText("OnlineTutorial1")).Go();

    protected override void Created()
    {
        base.Created();
        _btnAttack.Runs(OnlineBattleFlow.OpenOnlineAsync, Actions);
        _btnInfo.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.OnlineBattleInfoPopUp);
        _btnFriend.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.FriendPopUp);
    }
}

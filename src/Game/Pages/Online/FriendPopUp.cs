using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;

namespace Cowbell.Game.Pages.Online;

/// <summary>How a friend on another machine comes to play on this one, or the player on his.</summary>
public sealed class FriendPopUp : UIView
{
    private Label _txtInvitation = null!, _txtRules = null!;
    private Button _btnCopy = null!, _btnJoin = null!, _btnClose = null!;
    private TextField _input = null!;
    private string? _invitation;

    private static IOwnServer? Server => Current.Find<IOwnServer>();

    private static string Rules => DynamicTexts.GetText("FriendRules").WithParam(OnlineBattleDefinition.Instance.UnlockLevel);

    /// <summary>Whoever begins with a friend hears how they meet, until he has come far enough for it or has won something there.</summary>
    public static async Task Welcome(CancellationToken player)
    {
        if (Server is { IsFriends: true } && HomePage.CurrentCampaignLevel == 0 && !Door.To(UIViewName.OnlineBattleHomePage).IsOpen) await OverlayScreen.ShowConfirmationAsync(Rules, player);
    }

    public override void Init()
    {
        _txtInvitation.Text = DynamicTexts.GetText("FriendInvitation");
        _txtRules.Text = Rules;
        _btnCopy.Object.Shown = Server is not null;
    }

    protected override void Created()
    {
        base.Created();
        _btnCopy.Runs(Invite, Actions);
        _btnJoin.Tapped += Join;
        _input.Entered += _ => Join();
        _btnClose.Tapped += RequestNavigateBack;
    }

    // The server opens its door to others only when somebody is to come.
    private async Task Invite()
    {
        using var waiting = OverlayScreen.Instance.ShowWaiting(Showing);
        _invitation ??= await Server!.Invite();
        if (_invitation is null) OverlayScreen.Instance.ShowError(DynamicTexts.GetText("FriendIsGuestError"));
        else
        {
            Stage.Clipboard.Text = _invitation;
            if (await Server!.LetsFriendsIn()) OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("FriendCopied"));
            else OverlayScreen.Instance.ShowError(DynamicTexts.GetText("FriendDoorTakenError"));
        }
    }

    private void Join()
    {
        if (Server?.Join(_input.Text) == true) OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("FriendJoins"));
        else OverlayScreen.Instance.ShowError(DynamicTexts.GetText("FriendInvitationError"));
    }
}

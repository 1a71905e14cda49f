using Cowbell.Game.App.Timelines;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Home;

/// <summary>An egg that was won and left closed. It waits in the street and stirs now and then; a tap goes on with it.</summary>
public sealed class WaitingEgg : Component, IBreathing
{
    private const double Sleep = 2.6, Stir = 0.5;

    private Image _egg = null!;
    private NotifBadge _notif = null!;

    public bool Breathes => true;

    public void Refresh()
    {
        var chest = UserProfile.Instance.GetFirstChest();
        Object.Shown = chest is not null;
        if (chest is null) return;
        _egg.Art = EggChestPopUp.ArtOf(chest.Rarity);
        // A single one needs no number.
        _notif.Show(UserProfile.Instance.Chests is { Count: > 1 and var count } ? count : 0);
    }

    protected override void Created() => Object.Get<Button>()!.Tapped += () =>
    {
        if (UserProfile.Instance.GetFirstChest() is { } chest)
            NavigationController.Instance.NavigateToView(UIViewName.EggChestPopUp, chest, callback: static _ => LevelUpController.ShowLevelUpPopUp());
    };

    protected override void Enabled()
    {
        base.Enabled();
        StirNowAndThen(Showing).Go();
    }

    private async Task StirNowAndThen(CancellationToken token)
    {
        while (true)
        {
            await Clock.Frame.Delay(Sleep, token);
            await new Sequence(this).ShakeRotation(0, Stir, _egg.Object, 6).Play().With(token);
        }
    }
}

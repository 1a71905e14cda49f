/*
 * Shows the count, experience and rewards of an auto-win, with the item the player is looking for
 * set apart from the grid. Init takes either kind of answer from Data and passes the same three
 * values to Show. The button and the back request both end in Close, which calls the opener's
 * callback after leaving.
 */
using Cowbell.Game.App.Audio;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Shop.Shortcut;

namespace Cowbell.Game.Pages.Energy;

/// <summary>What came of winning without a fight. It is opened with the server's answer.</summary>
public sealed class AutoWinResultPopUp : UIView
{
    private const int MostInRow = 5;

    private Label _countText = null!, _xpText = null!;
    private SceneObject _xpPanel = null!;
    private ShortcutPrizeItem _wantedItem = null!;
    private Grid _rewardLayout = null!;
    private Button _btnOk = null!;

    public Button OkButton => _btnOk;

    public override void Init()
    {
        Sounds.Instance.Play("cheer");
        switch (Data)
        {
            case CampaignAutoWinResponse won: Show(won.Count, won.XP, won.Rewards); break;
            case ChallengeAutoWinResponse won: Show(won.Count, won.XP, won.Rewards); break;
        }
    }

    /// <summary>
    /// Goes through Close like the button, so that the callback isn't skipped when the player
    /// leaves by going back.
    /// </summary>
    public override void RequestNavigateBack() => Actions.Run(Close).Go();

    protected override void Created() => _btnOk.Runs(Close, Actions);

    private void Show(int count, long xp, List<BankItem> rewards)
    {
        _countText.Text = CampaignEnergyFormat.Times(count);
        // A challenge teaches nothing.
        _xpPanel.Shown = xp > 0;
        _xpText.Text = CampaignEnergyFormat.Amount(xp);
        // Experience has its place above, and so has what he is looking for, with how much of it is still missing.
        var wanted = rewards.Find(static reward => reward.Id == ShortcutPage.TrackingItem?.Id) ?? ShortcutPage.FindMissed(rewards);
        _wantedItem.Object.Shown = wanted is not null;
        if (wanted is not null) _wantedItem.SetItemData(wanted);
        // Experience and the wanted item are left out because they are shown elsewhere. Without a
        // wanted item only experience is dropped.
        var tiles = rewards.Where(reward => reward.Id != BankItemId.XP && reward != wanted).ToList();
        // Three tiles get 3 columns and eight get 5; no tiles still give 1, so the grid never has
        // zero columns.
        _rewardLayout.Columns = Math.Clamp(tiles.Count, 1, MostInRow);
        _rewardLayout.Fill<GameItemView, BankItem>(tiles, static (tile, reward) => tile.SetItemData(reward));
    }

    private async Task Close()
    {
        // Taken before leaving, so that it doesn't depend on what the view holds afterwards. If
        // the navigation returns false, it isn't called.
        var told = Callback;
        if (await NavigationController.Instance.NavigateBackFrom(this)) told?.Invoke(null);
    }
}

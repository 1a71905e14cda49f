using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Pages.Shop.Shortcut;

/// <summary>Every place where something is found that the player lacks, with a way there. It is opened with the thing, and with how many he wants.</summary>
public sealed class ShortcutPage : UIView<BankItem>
{
    /// <summary>Of what nearly every level gives, a long row of locks would help nobody.</summary>
    private const int MostLocked = 5;

    private GameItemView _hudIcon = null!;
    private Label _txtHudTitle = null!, _txtEmpty = null!;
    private Row _centerLayout = null!;

    /// <summary>What the player is looking for, also on the pages to which this one or a lesson has led him.</summary>
    public static BankItem? TrackingItem => NavigationController.FindOpen<ShortcutPage>()?.DataOrDefault ?? TutorialController.TryGetInstance?.Wanted;

    public override void Init()
    {
        _hudIcon.SetItemData(new BankItem(Data.Id, 0));
        _txtHudTitle.Text = DynamicTexts.GetText<BankItem>(Data.Id, "$_Title");
        Clear();
        _txtEmpty.Object.Shown = false;
        Show(Data.Id, Showing).Go();
    }

    protected override void Enabled()
    {
        base.Enabled();
        // It changes stars, tries and what the player has.
        Listen<AutoWinCompleted>(_ => Init());
    }

    private void Clear()
    {
        foreach (var entry in _centerLayout.Object.Children.ToArray()) entry.Destroy();
    }

    private async Task Show(string wanted, CancellationToken showing)
    {
        var isShopOpen = await SupplyController.Instance.RefreshAsync();
        // Others find this page once it is open.
        await Frames.Next(showing);
        if (showing.IsCancellationRequested || wanted != Data.Id) return;
        Clear();
        if (isShopOpen && NavigationController.Instance.CanOpen(UIViewName.SupplyPage))
            foreach (var shelf in SupplyController.Instance.FindItemInSupply(wanted)) Add<SupplyShortcutItem>(item => item.SetItemData(shelf));
        foreach (var orb in OrbDefinition.Instance.FindItemInOrb(wanted).Select(OrbDefinition.Instance.GetOrbData))
            if (orb is { IsLocked: false } && !(orb.SelectedCost?.Id == wanted && orb.AffordableCount < 1)) Add<OrbChamberItem>(item => item.SetItemData(orb));
        if (Door.To(UIViewName.ChallengePage).IsOpen)
            foreach (var challenge in ChallengeCollection.Instance.FindItemInChallenges(wanted)) Add<ChallengeShortcutItem>(item => item.SetItemData(challenge));
        foreach (var door in Door.All)
            if (door.IsOpen && door.Gives(wanted)) Add<DoorShortcutItem>(item => item.SetItemData(door));
        var levels = LevelCollection.Instance.FindItemInCampaign(wanted);
        foreach (var level in levels.Where(static level => level.IsUnlocked)) Add<ChapterUnlockLevelItem>(item => item.SetItemData(level));
        foreach (var level in levels.Where(static level => !level.IsUnlocked).Take(MostLocked)) Add<ChapterLockLevelItem>(item => item.SetItemData(level));
        _txtEmpty.Object.Shown = _centerLayout.Object.Children.Count == 0;
    }

    private void Add<T>(Action<T> set) where T : Component => Stage.Views.Make(_centerLayout.Object, set);
}

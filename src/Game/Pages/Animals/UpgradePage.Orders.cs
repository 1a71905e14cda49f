using System.Globalization;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Animals;

// What its buttons do, and what is told afterwards.
public sealed partial class UpgradePage
{
    private static readonly AudioPlayer _unlockSFX = new(new SoundName("gate"));

    private const double BeforeJoining = 0.4;

    private Label _txtStatsToast = null!;
    private Sequence? _statsTween;

    /// <summary>What a thing that was just put on gives, rising from the animal to above its head.</summary>
    public void ShowEquippedStats(CharacterPrimaryStat? stats)
    {
        if (stats is null) return;
        var text = string.Join('\n', Enum.GetValues<StatType>().Where(type => stats[type] >= 1).Select(type => $"{DynamicTexts.GetText<StatType>(type, "$_Title")} +{stats[type]}"));
        if (text.Length == 0) return;
        _statsTween?.Stop();
        var toast = _txtStatsToast.Object;
        _txtStatsToast.Text = text;
        (toast.Shown, toast.Opacity, toast.Position) = (true, 0, new(0, 120));
        _statsTween = new Sequence(this)
            .FadeTo(0.15, 0.1, toast, 1)
            .MoveTo(0.15, 0.5, toast, new(0, 0), Ease.CubicOut)
            .FadeTo(1.6, 0.85, toast, 0)
            .Mark(2.5, () => toast.Shown = false);
        _statsTween.Play();
    }

    /// <summary>They belong to the animal that the player is leaving.</summary>
    private void HideEquippedStats()
    {
        _statsTween?.Stop();
        _txtStatsToast.Object.Shown = false;
    }

    private void BindOrders()
    {
        _btnUnlock.Runs(UnlockCharacter, Actions);
        _btnRankUpgrade.Runs(UpgradeCharacterRank, Actions);
        _btnGearUpgrade.Runs(UpgradeGearLevel, Actions);
        foreach (var place in _gearItems) place.EquipButton.Runs(() => PutOn(place), Actions);
        _btnPutOn.Runs(() => Array.Find(_gearItems, LiesReady) is { } place ? PutOn(place) : Task.CompletedTask, Actions);
        _btnBulkGearUpgrade.Tapped += OpenBulkGearUpgrade;
        _btnLevelUpgrade.Tapped += () => ShowTrainingPage(isServedMost: false);
        _btnFind.Tapped += OpenShortcutPage;
    }

    /// <summary>After a look at who stands behind the rope. If the server refuses, the button is still there.</summary>
    private async Task LetIn(CancellationToken showing)
    {
        IsLettingIn = true;
        try
        {
            await Frames.Until(() => IsFullyVisible, showing);
            await Clock.Frame.Delay(BeforeJoining, showing);
            await Actions.Run(UnlockCharacter);
        }
        finally { IsLettingIn = false; }
    }

    private async Task UnlockCharacter()
    {
        if (_data is not { RequiresVisualUpdate: false } data) return;
        if (await Orders.Send(RemoteCalls.UnlockCharacter, new CharacterRequest(data.Id), ShardProgress.Of(data, owned: null).Deal.Price) is not { IsSuccessful: true }) return;
        _unlockSFX.Play();
        // The player may have gone on meanwhile.
        if (this.Alive()) NavigationController.Instance.NavigateToView(UIViewName.CharacterUnlockedPage, data);
    }

    private async Task UpgradeCharacterRank()
    {
        var progress = ShardProgress.Of(_data!, _dynamicData);
        if (TakesMost(progress) && !await NoticePopUp.Instance.Ask(DynamicTexts.GetText("StarTakesMost").WithParams(_data!.Name, Write(progress.Fee!.Value), Write(UserWallet.Instance[progress.Fee.Id])), Showing)) return;
        await Upgrade(RemoteCalls.UpgradeCharacterRankLevel, isRank: true, progress.Deal.Price);
    }

    /// <summary>After it he couldn't do much else for a while, and he may not have looked at the price.</summary>
    private static bool TakesMost(ShardProgress star) => star is { Deal.IsOpen: true, Fee: { } fee } && fee.Value * 2 > UserWallet.Instance[fee.Id];

    private static string Write(long amount) => amount.ToString("N0", CultureInfo.InvariantCulture);

    private Task UpgradeGearLevel() => Upgrade(RemoteCalls.UpgradeGearLevel, isRank: false);

    private async Task Upgrade(RemoteCall<CharacterRequest, CharacterResponse> call, bool isRank, params IReadOnlyList<BankItem> price)
    {
        if (_data is not { RequiresVisualUpdate: false } data || _dynamicData is not { } before) return;
        if (await Orders.Send(call, new CharacterRequest(data.Id), price) is not { Result.Character: { } after }) return;
        if (this.Alive()) NavigationController.Instance.NavigateToView(UIViewName.UpgradePopUp, new UpgradePopUpData(data, before, after) { IsRankUpgrade = isRank, IsGearUpgrade = !isRank });
    }

    /// <summary>A piece that lies ready is put on, and all others that do with it: nobody wants to tap six times. One that has yet to be made leads to how.</summary>
    private async Task PutOn(UpgradeGearItem tapped)
    {
        if (_data is not { RequiresVisualUpdate: false } data) return;
        if (!LiesReady(tapped))
        {
            tapped.SelectGearItem();
            return;
        }
        var gains = new CharacterPrimaryStat();
        foreach (var place in _gearItems.OrderByDescending(place => place == tapped))
        {
            if (!LiesReady(place)) continue;
            var gear = place.Gear!;
            var terms = new OrderTerms { Price = [new BankItem(gear.Id, 1)], IsAutomatic = place != tapped };
            if (await Orders.Send(RemoteCalls.EquipGearItem, new EquipGearRequest(data.Id, place.Index), terms) is not { IsSuccessful: true }) break;
            if (!this.Alive()) return;
            CraftPage.EquipSFX.Play();
            gains.Add(gear.Stats);
            // He has gone on to the next animal meanwhile.
            if (_data != data) return;
            Refresh();
        }
        ShowEquippedStats(gains);
    }

    private static bool LiesReady(UpgradeGearItem place) => place.EquipButton.Object.Shown && place.Gear is { } gear && UserWallet.Instance[gear.Id] > 0;

    private void OpenBulkGearUpgrade()
    {
        if (TryGetBulkUpgradePlan(_data, _dynamicData, out _)) NavigationController.Instance.NavigateToView(UIViewName.BulkGearUpgradePopUp, new BulkGearUpgradePopUpData(_data!, _dynamicData!));
    }

    /// <summary>The next in the list whom the food that is left would make a level stronger, or null.</summary>
    public CharacterData? FindNextHungry()
    {
        var place = Data.All.FindIndex(one => one.Id == _data?.Id);
        return Data.All.Skip(place + 1).Concat(Data.All.Take(Math.Max(0, place))).FirstOrDefault(static one =>
            !one.RequiresVisualUpdate && UserCharacterCollection.Instance.GetUserCharacterData(one.Id) is { } own && Growth.CanReachNextLevel(own, UserWallet.Instance));
    }

    /// <summary>Another one's turn at the table.</summary>
    /// <param name="isServedMost">He is served all that he may eat.</param>
    public void Train(CharacterData next, bool isServedMost)
    {
        ShowNextCharacter(next);
        ShowTrainingPage(isServedMost);
    }

    private void ShowTrainingPage(bool isServedMost)
    {
        if (_data is { RequiresVisualUpdate: false } data && _dynamicData is { } owned) NavigationController.Instance.NavigateToView(UIViewName.TrainingPage, new TrainingPageData(data, owned, isServedMost));
    }

    private void OpenShortcutPage()
    {
        if (_data is { RequiresVisualUpdate: false } data) ItemFinder.Find(new BankItem(data.ShardId, ShardProgress.Of(data, _dynamicData).Required));
    }
}

/*
 * Puts the strip above the pages on show with made-up values. Build installs the singletons,
 * writes profile, energy and wallet, goes to the start view, changes that view's HudData and hands
 * the view to HudController. The singletons must come first, since the steps after them go through
 * their Instance. The nested Events component then makes the change for "won" and "spent" a second
 * later. The inbox, level and online scenes call Build with "page" before they open their own
 * views.
 */
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;

namespace Cowbell.Workshop.Gallery;

/// <summary>The strip above the pages, with little, with much, and while something is won or spent.</summary>
internal sealed class HudScene : GalleryScene
{
    public override string Name => "hud";

    public override IReadOnlyList<string> Variants => ["home", "page", "won", "spent", "full-energy", "much"];

    public override double PictureAfter => 1.9;

    public override void Build(SceneObject place, string variant)
    {
        SingletonInstaller.Install(GalleryStage.Content, place.Add<SceneFolder>().Name, place);
        // Nobody greets him: he has been everywhere.
        foreach (var welcome in TutorialType.Houses) UserProfile.Instance.SetViewedTutorial(welcome);
        var much = variant == "much";
        GameContext.Instance.Put<IOwnProfile>(new Player(much ? "بزن‌بهادرِ دشت‌های دور و نزدیک" : "آقا رضا"));
        // Energy is 60 of 60 with nothing on the way for "full-energy", and otherwise 47 of 60
        // with 300 to the next one.
        CampaignEnergyController.Instance.ApplyLevelFinish(new LevelFinishResponse { Energy = new() { Enabled = true, Energy = variant == "full-energy" ? 60 : 47, Cap = 60, NextEnergyTS = variant == "full-energy" ? 0 : 300, RegenIntervalSeconds = 300 } });
        // With "much", Coin and PowerCore rise to ten digits while XP stays at 700.
        foreach (var (id, amount) in new[] { (BankItemId.Coin, 12_450L), (BankItemId.PowerCore, 320), (BankItemId.XP, 700) })
            UserWallet.Instance[id] = much && id != BankItemId.XP ? 9_876_543_210 : amount;

        var navigation = NavigationController.Instance;
        TrialViews.AddTo(navigation);
        navigation.NavigateToStart();
        var page = navigation.CurrentView!;
        // HudData hangs on the current view, so navigation has to come before it, and the changes
        // to it before SetData.
        var hud = page.HudData!;
        hud.BankItemIds = [BankItemId.Coin, BankItemId.PowerCore];
        hud.ShowCampaignEnergy = true;
        (hud.IsProfileActive, hud.IsSettingsActive, hud.IsBackActive) = (variant is "home" or "much", variant is "home" or "much", variant is not ("home" or "much"));
        hud.TitleKey = variant is "home" or "much" ? "" : "SupplyPage_Title";
        HudController.Instance.SetData(page);
        HudController.Instance.SetHudTitle(variant is "home" or "much" ? "" : "تدارکات");
        // Variant is set after Add returns. Play reads it after its one-second wait, so the value
        // is there even if Add enables the component at once.
        place.Add<Events>().Variant = variant;
    }

    /// <summary>Lets something happen after a second.</summary>
    private sealed class Events : Component
    {
        public string Variant { get; set; } = "";

        protected override void Enabled() => Play().Go();

        private async Task Play()
        {
            await Clock.Frame.Delay(1, Showing);
            // Coins fall by 250, from the 12,450 written in Build to 12,200.
            if (Variant == "spent") UserWallet.Instance.SyncWallet(new Dictionary<string, long> { [BankItemId.Coin] = 12_200 });
            if (Variant != "won") return;
            Stage.Messages.Send(new AnimateRewardUpdate(RewardType.Coin, SignalType.Initialize, 1000, 10, ShowToast: true));
            // Ten updates at 0.12 apart match the count of 10 in Initialize and take about 1.2
            // seconds, with Done sent after the last.
            for (var i = 0; i < 10; i++)
            {
                await Clock.Frame.Delay(0.12, Showing);
                Stage.Messages.Send(new AnimateRewardUpdate(RewardType.Coin, SignalType.Update));
            }
            Stage.Messages.Send(new AnimateRewardUpdate(RewardType.Coin, SignalType.Done));
        }
    }

    private sealed record Player(string Name) : IOwnProfile
    {
        public ProfileSnapshot Self => new() { DisplayName = Name, Avatar = new UserAvatarData { CharacterId = "Cow", FrameId = "rug_frame" } };
    }
}

using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Services;
using Cowbell.Game.Services.Orbs;

namespace Cowbell.Workshop.Gallery;

/// <summary>Home, as a new player finds it and as it is when everything is there.</summary>
internal sealed class HomeScene : GalleryScene
{
    private static readonly int[] _laterPages =
    [
        UIViewName.CampaignPage, UIViewName.OnlineBattleHomePage, UIViewName.BlitzHomePage, UIViewName.ArenaHomePage, UIViewName.EventHomePage, UIViewName.ChallengePage,
        UIViewName.SupplyPage, UIViewName.DailyTaskPage, UIViewName.CharactersPage, UIViewName.InboxPage, UIViewName.AchievementPage, UIViewName.OrbChamberPage,
    ];

    public override string Name => "home";

    public override IReadOnlyList<string> Variants => ["new", "full", "full-west", "far"];

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "home");
        // Whatever home asks the server, nobody answers; without a player that would lead back to the entry.
        GameContext.Instance.Put<IConnection>(new GuestBook());
        var navigation = NavigationController.Instance;
        if (variant != "new")
            foreach (var page in _laterPages) navigation.UICollection.Add(new(page, nameof(TrialPage), ViewType.Page));
        if (variant == "new") UserWallet.Instance["TutorialOrb"] = 1;
        if (variant == "new") (UserWallet.Instance[BankItemId.XP], UserWallet.Instance[BankItemId.Coin], UserWallet.Instance[BankItemId.PowerCore]) = (0, 120, 0);
        if (variant == "far") UserWallet.Instance[BankItemId.XP] = 1_000_000;
        UserWallet.Instance[BankItemId.ViewedProfileLevel] = ProfileLevel.Index;
        foreach (var friend in variant == "new" ? ["Onagar", "Dog"] : (string[])["Onagar", "Dog", "Fox", "Goat"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
        if (variant != "new") UserWallet.Instance[LevelCollection.Instance.GetCampaign(0)!.LevelId] = 4;
        if (variant != "new") ShowNews(orbs: variant == "full-west" ? 0 : 1);
        if (variant == "full") UserProfile.Instance.AddChest(new UserChestData("sample", [ChestCollection.Instance.Chests![0].Id!]));
        navigation.StartingViewName = UIViewName.HomePage;
        // One guest comes, the other is lost on the way. All scenes share the content.
        var guests = CharacterPreviewDefinition.Instance;
        var usual = guests.RightPrefabAddress;
        (guests.IsEnabled, guests.RightPrefabAddress) = (variant == "full-west", "previews/nobody");
        navigation.NavigateToStart();
        (guests.IsEnabled, guests.RightPrefabAddress) = (false, usual);
        if (variant == "full-west") place.Stage.Root.Below<HomePage>()!.ScrollToItemAsync(HomePageItem.Arena, animated: true, place.Lifetime).Go();
    }

    private static void ShowNews(int orbs)
    {
        DailyMissionController.ApplySnapshot(new DailyMissionSnapshot { ClaimableCount = 3 });
        OrbController.Instance.ApplyTimed(new TimedOrbStatus { Charges = orbs, MaxCharges = 2, IntervalSeconds = 14400, NextChargeAt = 14182 });
    }

    /// <summary>Knows who visits the village, and nothing else.</summary>
    private sealed class GuestBook : IConnection
    {
        private readonly SampleConnection _silence = new(null);

        public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => _silence.RPC(name, payload);

        public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false) =>
            new ContentPackResponse { Files = [ContentFile.Of(ContentFolder.Baked, "written/views/previews/left.xml")] } is T guests ? Task.FromResult(ApiResponse.Success(guests)) : _silence.RPC<T>(name, payload);

        public Task<bool> EnsureSocket() => _silence.EnsureSocket();
    }
}

/*
 * Fills the shared wallet, profile and animals for a new or an advanced player, then starts
 * navigation at the home page. The GuestBook connection goes in before that, because home asks the
 * server as it opens; it answers the one question about guests and leaves the rest to a silent
 * SampleConnection. Only full-west has guests, and it scrolls to the arena once home exists.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Services;
using Cowbell.Game.Services.Orbs;

namespace Cowbell.Workshop.Gallery;

/// <summary>Home, as a new player finds it and as it is when everything is there.</summary>
internal sealed class HomeScene : GalleryScene
{
    public override string Name => "home";

    public override IReadOnlyList<string> Variants => ["new", "full", "full-west", "far"];

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "home");
        // Whatever home asks the server, nobody answers; without a player that would lead back to the entry.
        GameContext.Instance.Put<IConnection>(new GuestBook());
        // Full and far have one orb charge, full-west none.
        if (variant == "new") BeNew();
        else BeAtHome(orbs: variant == "full-west" ? 0 : 1);
        if (variant == "far") UserWallet.Instance[BankItemId.XP] = 1_000_000;
        if (variant == "full") UserProfile.Instance.AddChest(new UserChestData("sample", [ChestCollection.Instance.Chests![0].Id!]));
        // Follows the last change of XP, so that the level marked as viewed is the one reached;
        // far gets its million just above.
        UserWallet.Instance[BankItemId.ViewedProfileLevel] = ProfileLevel.Index;
        GoHome(hasGuests: variant == "full-west");
        // Only possible after GoHome, since the page is looked up below the stage's root.
        if (variant == "full-west") place.Stage.Root.Below<HomePage>()!.ScrollToItemAsync(HomePageItem.Arena, animated: true, place.Lifetime).Go();
    }

    private static void BeNew()
    {
        // Sets XP and PowerCore to 0 outright instead of relying on the wallet, which may hold
        // other amounts from HudScene.
        var wallet = UserWallet.Instance;
        (wallet[BankItemId.XP], wallet[BankItemId.Coin], wallet[BankItemId.PowerCore], wallet["TutorialOrb"]) = (0, 120, 0, 1);
        Befriend("Onagar", "Dog");
    }

    /// <summary>
    /// Gives five animals, four won levels in the first campaign, three missions to claim and the
    /// timed orbs. With 0 or 1 of 2 charges there is still one to wait for.
    /// </summary>
    private static void BeAtHome(int orbs)
    {
        Befriend("Onagar", "Dog", "Fox", "Goat", "Sheep");
        UserWallet.Instance[LevelCollection.Instance.GetCampaign(0)!.LevelId] = 4;
        DailyMissionController.ApplySnapshot(new DailyMissionSnapshot { ClaimableCount = 3 });
        OrbController.Instance.ApplyTimed(new TimedOrbStatus { Charges = orbs, MaxCharges = 2, IntervalSeconds = 14400, NextChargeAt = 14182 });
    }

    private static void Befriend(params string[] animals)
    {
        foreach (var animal in animals) UserCharacterCollection.Instance.AddCharacter(animal, userInteracted: true);
    }

    /// <summary>Of two guests one comes, the other is lost on the way. All scenes share the content, so it is put back.</summary>
    private static void GoHome(bool hasGuests)
    {
        var guests = CharacterPreviewDefinition.Instance;
        // Read before the address is overwritten; afterwards it could not be put back.
        var usual = guests.RightPrefabAddress;
        (guests.IsEnabled, guests.RightPrefabAddress) = (hasGuests, "previews/nobody");
        // NavigateToStart takes no view, so the start has to be named first.
        NavigationController.Instance.StartingViewName = UIViewName.HomePage;
        NavigationController.Instance.NavigateToStart();
        (guests.IsEnabled, guests.RightPrefabAddress) = (false, usual);
    }

    /// <summary>Knows who visits the village, and nothing else.</summary>
    private sealed class GuestBook : IConnection
    {
        /// <summary>
        /// Made with null as its answer; it receives the calls that GuestBook does not answer
        /// itself.
        /// </summary>
        private readonly SampleConnection _silence = new(null);

        public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => _silence.RPC(name, payload);

        /// <summary>
        /// The type asked for decides, not the name of the call: the pack with the left guest is
        /// returned if it fits T. Another T, such as a leaderboard response, fails the match and
        /// goes on to the silent connection.
        /// </summary>
        public Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false) =>
            new ContentPackResponse { Files = [ContentFile.Of(ContentFolder.Baked, "written/views/previews/left.xml")] } is T guests ? Task.FromResult(ApiResponse.Success(guests)) : _silence.RPC<T>(name, payload);

        public Task<bool> EnsureSocket() => _silence.EnsureSocket();
    }
}

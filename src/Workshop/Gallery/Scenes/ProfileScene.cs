/*
 * Opens the profile page, the cosmetics popup or the ranking, filled with made-up players. Build
 * lays the HUD, restores a session from a token it makes itself and starts the ProfileController
 * with the player's own snapshot as the answer. The ranking variants then open their page and
 * return; the others first get animals and frames. Each call of Answer puts a new connection into
 * the GameContext, so its place among these steps matters.
 */
using System.Buffers.Text;
using System.Text;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Profile;
using Newtonsoft.Json;

namespace Cowbell.Workshop.Gallery;

/// <summary>The player's own page, somebody else's, and the rankings.</summary>
internal sealed class ProfileScene : GalleryScene
{
    /// <summary>
    /// Me is the user id in the session token and in the own snapshots, and Player compares with it
    /// to pick the display name; the three must stay the same.
    /// </summary>
    private const string Me = "me", Somebody = "somebody";
    private const int OwnPlace = 4;

    private static readonly string[] _names = ["پهلوان", "بی‌بی گل", "ژنرال بازنشسته", "ناخدا جعفر", "شب‌تاب", "ملکه کاراکال", "سالار", "حسن کبابی", "باد صبا"];

    /// <summary>
    /// The variants that go on to the cosmetics popup, each with the id of the item chosen there. A
    /// variant that is missing here stays on the profile page.
    /// </summary>
    private static readonly Dictionary<string, string> _choices = new() { ["portraits"] = "Goat", ["frames"] = "rug_frame", ["frame-sold"] = "tile_frame", ["frame-champion"] = "champion_frame" };

    public override string Name => "profile";

    public override IReadOnlyList<string> Variants => ["own", "new", "long", "other", "waiting", "portraits", "frames", "frame-sold", "frame-champion", "ranking", "ranking-waiting", "ranking-failed"];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        // The token is the session as JSON in Base64Url, followed by a dot. The largest possible
        // expiry keeps it from running out, and it must be set before the session is restored.
        UserUtility.AuthToken = Base64Url.EncodeToString(Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(new SessionToken { UserId = Me, ExpiresAt = long.MaxValue }))) + ".";
        GameServerManager.Instance.TryToRestoreSession();
        // The initialisation is started and not awaited, so its answer has to be there beforehand.
        Answer(Player(Me, variant));
        ProfileController.Instance.InitializeAsync(default).Go();
        if (variant.StartsWith("ranking", StringComparison.Ordinal))
        {
            // Null is the answer that does not come and Refusal the one that fails; plain
            // "ranking" gets the full list.
            Answer(variant switch { "ranking-waiting" => null, "ranking-failed" => SampleConnection.Refusal, _ => Ranking() });
            NavigationController.Instance.NavigateToView(UIViewName.ProfileLeaderboardPage);
            return;
        }
        // Takes the first nine animals of the collection, which must have that many. Seven get
        // gear level 4 and the last two level 2. Each is added before its data is looked up,
        // because the gear level is set on the player's own entry.
        for (var i = 0; i < 9; i++)
        {
            var animal = CharacterCollection.Instance.GetUserCharacters()[i].Id;
            UserCharacterCollection.Instance.AddCharacter(animal, userInteracted: true);
            UserCharacterCollection.Instance.GetUserCharacterData(animal)!.GearLevel = i < 7 ? 4 : 2;
        }
        // "frames" chooses rug_frame, which is owned through this line. The frames of "frame-sold"
        // and "frame-champion" get no entry in the wallet here.
        UserWallet.Instance["rug_frame"] = UserWallet.Instance["leather_frame"] = 1;
        // Only now is the other player's snapshot installed, or none for "waiting". The remaining
        // variants keep the player's own answer from above.
        if (variant is "other" or "waiting") Answer(variant == "other" ? Player(Somebody, variant) : null);
        NavigationController.Instance.NavigateToView(UIViewName.ProfilePage, variant is "other" or "waiting" ? Somebody : null);
        if (_choices.TryGetValue(variant, out var choice)) Choose(choice);
    }

    private static void Choose(string id)
    {
        NavigationController.Instance.NavigateToView(UIViewName.ProfileCosmeticsPopUp);
        var popUp = NavigationController.FindOpen<ProfileCosmeticsPopUp>()!.Object;
        // Single throws unless exactly one item has the id, so each id in _choices must occur once
        // in the popup.
        popUp.All<ProfileCosmeticItem>().Single(item => item.Id == id).Choose();
        // For a frame the last toggle of the "cosmetics" group is switched on as well, so that the
        // popup shows the frames and not the portraits.
        if (AvatarAssetData.IsFrameId(id)) popUp.All<Toggle>().Last(static toggle => toggle.Group == "cosmetics").IsOn = true;
    }

    private static void Answer(object? answer) => GameContext.Instance.Put<IConnection>(new SampleConnection(answer));

    /// <summary>
    /// Only "long" and "new" change the figures: "long" has wide names and numbers to test the
    /// layout, "new" a player with one animal. Any other variant gives the ordinary player.
    /// </summary>
    private static ProfileSnapshot Player(string id, string variant)
    {
        var avatar = new UserAvatarData { CharacterId = variant == "long" ? "Sumo" : "Onagar", FrameId = variant == "long" ? "champion_frame" : "wood_frame" };
        return new ProfileSnapshot
        {
            Id = id, Username = variant == "long" ? "gorkhar_dashthaye_door_47" : "gorkhar_47", DisplayName = variant == "long" ? "ژنرالِ باز۱۲" : id == Me ? "آقا رضا" : "بی‌بی گل", Avatar = avatar,
            Profile = variant == "new" ? new UserProfileData { ProfileLevel = 1, TotalCharactersCollected = 1, TotalCollectionPower = 96, StrongestTeamPower = 96, StrongestCharacters = ["Onagar"] } : new UserProfileData
            {
                ProfileLevel = 12, TotalCollectionPower = variant == "long" ? 98_765_432 : 48_210, StrongestTeamPower = variant == "long" ? 12_345_678 : 12_480, TotalCharactersCollected = 14,
                BestArenaRank = 31, CurrentArenaRank = 42, LatestBlitzRank = variant == "long" ? 123_456 : 4, BlitzWins = 1128, TrackingStartTS = 1_727_900_000,
                StrongestCharacters = variant == "long" ? ["Cow", "Sumo", "Aligator", "Kalamari", "Ibis"] : ["Onagar", "Goat", "Sheep", "Fox", "Dog"],
            },
        };
    }

    private static ProfileLeaderboardResponse Ranking()
    {
        // The frames are counted from the end by rank % Count + 1, which stays between 1 and
        // Count; ^0 would be out of range. With 5 frames, rank 5 gets the last and rank 6 the one
        // before it.
        var frames = AvatarAssetCollection.Instance.Frames;
        var animals = CharacterCollection.Instance.GetUserCharacters();
        // The power falls by 137 with each rank, from 52,563 at the first to 39,000 at the
        // hundredth, so the list is in order. The player himself stands at OwnPlace.
        return new ProfileLeaderboardResponse
        {
            Entries = [.. Enumerable.Range(1, 100).Select(rank => new ProfileLeaderboardEntry
            {
                Rank = rank, Power = 52_700 - rank * 137,
                User = rank == OwnPlace ? Player(Me, "own") : new User
                {
                    Id = $"{rank}", DisplayName = _names[rank % _names.Length],
                    Avatar = new UserAvatarData { CharacterId = animals[rank * 7 % animals.Count].Id, FrameId = frames[^(rank % frames.Count + 1)].Id },
                },
            })],
        };
    }
}

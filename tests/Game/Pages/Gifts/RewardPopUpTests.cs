/*
 * Tests the pop-ups that hand out prizes: the level-up, the heroes who join, and the egg.
 * HandConnection keeps each request open until the test sets its answer, so a test can count the
 * requests, tap again in between, or answer late. Each test ends by checking that the player is
 * back on the street and that no errors were logged.
 */
using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tests.App;
using Cowbell.Game.Tests.Economy;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Workshop.Gallery;
using Newtonsoft.Json.Linq;

namespace Cowbell.Game.Tests.Pages;

public sealed class RewardPopUpTests : IDisposable
{
    private readonly Shell _game = new();
    private readonly HandConnection _server = new();

    public RewardPopUpTests() => _game.Do(() => 
    {
        GameContext.Instance.Put<IConnection>(_server);
        StorageApi.Install();
    });

    public void Dispose() => _game.Dispose();

    /// <summary>Prizes are claimed once, a refusal locks nobody in, and the heroes who can join now come one after the other.</summary>
    [Fact]
    public void A_new_level_is_claimed_once_and_then_the_heroes_come()
    {
        _game.Do(() =>
        {
            UserWallet.Instance[BankItemId.XP] = 100;
            Assert.True(LevelUpController.ShowLevelUpPopUp());
            // The second call also reports a pop-up but must not open another: later a single tap
            // on close leads back to the street.
            Assert.True(LevelUpController.ShowLevelUpPopUp());
        }, seconds: 4);
        _game.Back();
        Assert.Equal(UIViewName.LevelUpPopUp, _game.Navigation.CurrentViewName);
        // Two levels at once, and the prizes of both.
        var shown = _game.Ask(() => _game.Navigation.CurrentView!.Object.All<GameItemView>().Where(item => item.Object.Shown).Select(item => $"{item.Data}").ToArray());
        Assert.Equal(["250 Coin", "20 PowerCore", "40 CampaignEnergy", "2 TrainingModule1"], shown);
        // Nor does it keep him in what he reads about a prize.
        _game.Tap(_game.Ask(() => _game.Navigation.CurrentView!.Object.All<GameItemView>().First().Object.ScreenPlace));
        Assert.Equal(UIViewName.GameItemInfoPopUp, _game.Navigation.CurrentViewName);
        _game.Back();
        Assert.Equal(UIViewName.LevelUpPopUp, _game.Navigation.CurrentViewName);

        // After a refusal the prizes stay unclaimed, but now the pop-up can be closed, which the
        // key for back couldn't do before.
        Claim(new HandConnection.Refusal("NetworkError"));
        _game.Tap("_btnClose");
        Assert.Equal(TrialStreet, _game.Navigation.CurrentViewName);

        _game.Do(() =>
        {
            foreach (var (hero, shards) in new[] { ("Fox", 30), ("Goat", 10), ("Cow", 39) })
            {
                // The shards come in two parts with an empty entry between them, which has to be
                // passed over: for the fox 25 and 5 make 30. The wallet is raised only afterwards,
                // as the last argument says, and the heroes wait until the prizes are claimed.
                LevelUpController.SetReadyToUnlockCharacter([new(hero + "_Shard", shards - 5), null, new(hero + "_Shard", 5)], skipPopUp: true, walletAlreadyUpdated: false);
                UserWallet.Instance[hero + "_Shard"] = shards;
            }
            LevelUpController.ShowLevelUpPopUp();
        }, seconds: 4);
        Claim(new LevelUpRewardResponse { Rewards = [new("Coin", 150)], FinalWallet = new() { ["Coin"] = 250, [BankItemId.ViewedProfileLevel] = 2 } });
        // The server's final wallet counts, not the sum of the prizes: 250 coins, though the prize
        // was 150. The viewed level 2 in it settles the pending reward.
        Assert.Equal((250, false), _game.Ask(() => (UserWallet.Instance["Coin"], LevelUpController.HasPendingLevelUpReward)));

        // The cow lacks a shard.
        foreach (var hero in new[] { "Fox", "Goat" })
        {
            Assert.Equal(hero, (_game.Navigation.CurrentView as CharacterUnlockedPopUp)?.CharacterId);
            _game.Tap("_btnClose");
        }
        Assert.Equal(TrialStreet, _game.Navigation.CurrentViewName);
        Assert.Empty(_game.Errors);
    }

    /// <summary>
    /// However often one taps, the egg is opened by a single request. Whether the server gives the
    /// prizes or no longer knows the egg, it must vanish from the profile, and the callback must
    /// run exactly once.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_egg_opens_once_and_is_gone(bool wasOpenedBefore)
    {
        var closed = 0;
        _game.Do(() =>
        {
            var chest = UserProfile.Instance.AddChest(new UserChestData("egg", ["chest-wood"]));
            NavigationController.Instance.NavigateToView(UIViewName.EggChestPopUp, chest, callback: _ => closed++);
        });
        for (var tap = 0; tap < 5; tap++) _game.Tap(new Vector2(960, 600));

        var call = Assert.Single(_server.Of("chest/open"));
        // The good answer also names a character who doesn't exist; the pop-up has to get past him
        // without an error and still hand out the fox and the coins.
        call.Answer.SetResult(wasOpenedBefore
            ? new HandConnection.Refusal(ErrorKeys.ChestNotFound)
            : new ChestResponse { Characters = ["Fox", "Nobody"], Currencies = [new("Coin", 200)], FinalWallet = new() { ["Coin"] = 300 } });
        _game.Advance(0.1);
        // After a refusal the game looks what there is.
        if (wasOpenedBefore) Assert.Single(_server.Of("get_user_profile")).Answer.SetResult(new StorageObjectResponse { Value = new JObject { ["Value"] = new JObject { ["Chests"] = new JArray() } } });
        _game.Advance(5);

        if (!wasOpenedBefore)
        {
            Assert.Equal((300, true), _game.Ask(() => (UserWallet.Instance["Coin"], UserCharacterCollection.Instance.GetUserCharacterData("Fox") is not null)));
            _game.Tap("_btnSkip");
        }
        Assert.False(_game.Ask(() => UserProfile.Instance.IsUserChestExists("egg")));
        Assert.Equal((TrialStreet, 1), (_game.Navigation.CurrentViewName, closed));
        Assert.Empty(_game.Errors);
    }

    /// <summary>Also when its server's answer comes only after the game has begun anew.</summary>
    [Fact]
    public void A_popup_closes_nothing_but_itself()
    {
        _game.Do(() => NavigationController.Instance.NavigateToView(UIViewName.EggChestPopUp, UserProfile.Instance.AddChest(new UserChestData("egg", ["chest-wood"]))));
        for (var tap = 0; tap < 3; tap++) _game.Tap(new Vector2(960, 600));
        // The game goes back to its start while the request is still open, so the refusal reaches
        // a pop-up that is gone. It may neither move the player nor show a notice.
        _game.Do(() => NavigationController.Instance.NavigateToStart());
        Assert.Single(_server.Of("chest/open")).Answer.SetResult(new HandConnection.Refusal("NetworkError"));
        _game.Advance(5);
        Assert.Equal((TrialStreet, false), (_game.Navigation.CurrentViewName, _game.Notices.IsActive));
        Assert.Empty(_game.Errors);
    }

    private static int TrialStreet => TrialViews.Street;

    /// <summary>
    /// Claims the prizes with two taps in quick succession and gives the server's answer. The
    /// requests are counted from those already made, because a test may claim again after a
    /// refusal.
    /// </summary>
    private void Claim(object answer)
    {
        var before = _server.Of("user_profile/claim_levelup_prizes").Length;
        // No game time passes between the taps, so the second arrives before any answer and must
        // not send another request.
        _game.Tap("_btnClaim", 0);
        _game.Tap(new Vector2(1100, 916));
        var claims = _server.Of("user_profile/claim_levelup_prizes");
        Assert.Equal(before + 1, claims.Length);
        claims[^1].Answer.SetResult(answer);
        _game.Advance(5);
    }
}

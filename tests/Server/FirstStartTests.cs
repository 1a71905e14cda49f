/*
 * Plays a new player's first session against a running server: status, sign-in, the loading of
 * records and definitions, the socket, two levels and the first level-up. The order matters, since
 * each step builds on what the one before has left, such as the token, the team or the battle id.
 * The loading goes over HTTP before the socket is opened; the calls after that go over the socket
 * through Succeed. At the end the server is restarted, and the same secret must find the same
 * player with his progress. A smaller test checks that new players are spread over two groups.
 */
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Workshop.Trials;
using Newtonsoft.Json.Linq;

namespace Cowbell.Tests;

/// <summary>The calls that the game makes from its first start to its first prize, in their order, over real connections.</summary>
public sealed class FirstStartTests
{
    [Fact]
    public async Task FromNothingToTheFirstLevelUp()
    {
        await using var test = await TestServer.Start();
        using var guest = test.Stranger();

        // Asked before signing in: the answer tells the game which port to connect to.
        using var resolved = await guest.Send(HttpMethod.Post, Routes.Status, Serialization.Serialize(new GameStatusRequest { Build = 1, Environment = GameEnvironment.Production }));
        var status = Serialization.Deserialize<GameStatusResolution>(await resolved.Content.ReadAsStringAsync())!;
        Assert.Equal(("Normal", GameEnvironment.Production, test.Server.Port), (status.Status, status.Environment, status.Connection!.Port));

        Assert.True((await guest.SignIn()).IsNewUser);
        var account = await guest.Get<AccountResponse>(Routes.Account);
        Assert.Equal(guest.UserId, account.UserId);
        Assert.NotNull(Serialization.Deserialize<UserMetadata>(account.Metadata));

        await ReadEverything(guest);
        Assert.Empty((await guest.Get<NotificationList>(Routes.Notifications + "?limit=100")).Notifications);

        await guest.Connect();
        var profile = await Succeed(guest, RemoteCalls.GetProfile, new ProfileRequest(null));
        // A new player already owns two animals, the two that form the team below.
        Assert.Equal((guest.UserId, 2), (profile.Id, profile.Profile!.TotalCharactersCollected));
        Assert.Single((await Succeed(guest, RemoteCalls.GetDailyTasks, new RequestDTO())).MissionSnapshot!.Missions);
        await Succeed(guest, RemoteCalls.GetActiveBlitzEvents, new BlitzEventsRequest());
        Assert.True((await Succeed(guest, RemoteCalls.GetCampaignEnergy, new GetCampaignEnergyRequest(true, null))).Status!.Enabled);
        Assert.NotEmpty((await Succeed(guest, RemoteCalls.GetSupply, new GetSupplyRequest())).Tabs);
        Assert.Equal(2, (await Succeed(guest, RemoteCalls.GetOrbState, new RequestDTO())).Timed!.Charges);

        List<CharacterPointerId> team = [new() { CharacterId = "Onagar", SlotId = 1 }, new() { CharacterId = "Dog", SlotId = 2 }];
        await Succeed(guest, RemoteCalls.SetCharacters, new SetCharacterDTO("Campaign1", team));
        // Level -1 comes before level 0 and brings no experience; level 0 is the first that does.
        foreach (var level in (int[])[-1, 0])
        {
            var battle = await Succeed(guest, RemoteCalls.SetLevelStarted, new LevelStartRequest("Campaign1", level));
            // The battle names the animals in the order of their slots in the team.
            Assert.Equal(["Onagar", "Dog"], battle.Characters!.Select(pointer => pointer.CharacterId));
            var won = await Succeed(guest, RemoteCalls.SetLevelFinished, new LevelFinishRequest("Campaign1", level, 3, 60, battle.BattleId));
            Assert.Equal(level == 0, won.XP > 0);
            // Holds in both rounds because the first brings nothing: after the second, the whole
            // experience in the wallet is what that level gave.
            Assert.Equal(won.XP, won.FinalWallet!.GetValueOrDefault(BankItemId.XP));
        }
        // Possible just now, since it takes the experience won at level 0.
        var levelUp = await Succeed(guest, RemoteCalls.ClaimLevelUpPrize, new RequestDTO());
        Assert.NotEmpty(levelUp.Rewards);
        Assert.Equal(1, levelUp.FinalWallet![BankItemId.ViewedProfileLevel]);
        // This arrived unasked over the socket during the calls above, so it needs the connection
        // to have been open while the levels were played.
        Assert.Contains(guest.Heard, push => push.Data.ToObject<Notification>()!.Code == NotificationType.DailyTaskUpdate);

        // The second start: another process finds the same player.
        await test.Restart();
        using var again = test.Stranger(guest.Secret);
        Assert.False((await again.SignIn()).IsNewUser);
        Assert.Equal(guest.UserId, again.UserId);
        Assert.True((await again.Call(RemoteCalls.RefreshToken, new RefreshTokenRequest(true))).Successful);
        // Read from the restarted server, so the level was written to disk and not merely kept in
        // memory.
        Assert.Equal(1, (await Wallet(again))["Level"]);
    }

    /// <summary>
    /// With two equal halves, the chance that 40 players all land in one group is 2 × 0.5^40, less
    /// than one in 500 billion, so a failure here is hardly bad luck.
    /// </summary>
    [Fact]
    public async Task WhatIsTriedWithHalfOfThePlayersFindsThem()
    {
        await using var test = await TestServer.Start();
        var groups = new HashSet<Rules.Storage.ABTestGroup>();
        for (var i = 0; i < 40; i++)
        {
            var guest = test.Stranger();
            await guest.SignIn();
            groups.Add(Serialization.Deserialize<UserMetadata>((await guest.Get<AccountResponse>(Routes.Account)).Metadata)!.ABTestGroup);
        }
        Assert.Equal(2, groups.Count);
    }

    /// <summary>As the loading page does it: all at once, over HTTP.</summary>
    private static async Task ReadEverything(Guest guest)
    {
        var catalogue = (await TestServer.Content).Catalogue;
        // The player's own records. Even for somebody who has done nothing yet, each must exist
        // and have content.
        string[] own = ["get_user_profile", "get_user_character_collection", "get_user_level_result", "get_user_death_line", "wallet_get", "bundles_get_all"];
        // The query is lazy: the calls start when WhenAll runs through it, and then all six are
        // under way together.
        var records = own.Select(name => guest.Call<StorageObjectResponse>(name, new GetStorageRequest(0, "")));
        foreach (var record in await Task.WhenAll(records)) Assert.True(record.Payload!.Value!["Value"] is JObject { HasValues: true });

        var definitions = catalogue.Definitions.Concat(catalogue.Characters.Characters).Concat(catalogue.Elixirs.Elixirs).ToList();
        // Whoever has the same needs nothing; whoever has another one, older or newer, gets this.
        Assert.All(await Task.WhenAll(definitions.Select(definition => Ask(definition, definition.Version))), static same => Assert.Null(same.Payload!.Value));
        // One version below and one above the server's own. The sum is made as a signed number
        // because -1 can't be added to an unsigned one; both times the server's version must come
        // back.
        foreach (var change in (int[])[-1, 1])
            foreach (var definition in definitions) Assert.True((await Ask(definition, (ulong)((long)definition.Version + change))).Payload!.Value!["Value"]!["Version"]!.Value<ulong>() == definition.Version, definition.ObjectName);

        // Sends the version that the game claims to have, compressed; the server leaves the value
        // out when it is the same as its own.
        Task<ServerResponse<StorageObjectResponse>> Ask(Rules.Storage.DefinitionObject definition, ulong version) =>
            guest.Call<StorageObjectResponse>(definition.GetEndpoint, new GetStorageRequest(version, definition.Key), compressed: true);
    }

    private static async Task<JToken> Wallet(Guest guest) =>
        (await guest.Call(RemoteCalls.Fetch(new UserWallet()), new GetStorageRequest(0, ""))).Payload!.Value!["Value"]!["Wallet"]!;

    /// <summary>
    /// Puts the call's name and the error into the failure message, since with so many calls in a
    /// row a bare "false" would not tell which one was refused.
    /// </summary>
    private static async Task<TReply> Succeed<TRequest, TReply>(Guest guest, RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : class
    {
        var response = await guest.Ask(call, request);
        Assert.True(response.Successful, $"{call.Name}: {response.Error}");
        return response.Payload!;
    }
}

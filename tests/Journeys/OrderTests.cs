using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Animals.CardAbility;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Journeys.Tests;

/// <summary>Everything that makes animals grow, ordered by impatient taps while something goes wrong.</summary>
public sealed class OrderTests : IDisposable
{
    private const string Hero = "Onagar", Other = "Dog";

    private static readonly Lazy<string> _undisturbed = new(() =>
    {
        using var test = new OrderTests();
        return test.OrderEverything(Trouble.None);
    });

    private static readonly Order[] _orders =
    [
        new("_btnUnlock", UIViewName.UpgradePage, () => new UpgradePageData(Data("Goat"), null), () => UserCharacterCollection.Instance.GetUserCharacterData("Goat") is null ? 0 : 1),
        new("_btnApply", UIViewName.TrainingPage, () => new TrainingPageData(Data(Hero), Record(Hero)), () => Math.Sign(Record(Hero).XP)) { Choose = static _ => TrainingPage.Instance!.SetUpgradeLevel(12) },
        new("_btnRankUpgrade", UIViewName.UpgradePage, () => new UpgradePageData(Data(Hero), Record(Hero)), () => Record(Hero).RankLevel),
        new("_btnUpgrade", UIViewName.CardAbilityPopUp, () => new CardAbilityPopUpData(Data(Hero), Data(Hero).Cards[0]), () => Record(Hero).GetCardLevel(Data(Hero).Cards[0].Id)),
        new("_btnEquip", UIViewName.CraftPage, () => Slot("bell-1_Gear"), () => Record(Hero).IsGearEquipped(0) ? 1 : 0),
        new("_btnConfirm", UIViewName.BulkGearUpgradePopUp, () => new BulkGearUpgradePopUpData(Data(Hero), Record(Hero)), () => Record(Hero).GearLevel),
        new("_btnCraft", UIViewName.CraftPage, () => Slot("bell-2_Gear"), () => UserWallet.Instance["bell-2_Gear"]) { Choose = static game => game.Host.Tap("_gear13Main") },
        new("_btnGearUpgrade", UIViewName.UpgradePage, () => new UpgradePageData(Data(Other), Record(Other)), () => Record(Other).GearLevel) { IsFree = true },
    ];

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-orders-");

    public enum Trouble { None, Refused, ReplyLost, ServerKilled }

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>The player taps until he has what he wants. In the end he has it once, and has paid for it once.</summary>
    [Theory]
    [InlineData(Trouble.Refused)]
    [InlineData(Trouble.ReplyLost)]
    [InlineData(Trouble.ServerKilled)]
    public void Whatever_goes_wrong_the_page_shows_the_truth_and_everything_is_paid_once(Trouble trouble) => Assert.Equal(_undisturbed.Value, OrderEverything(trouble));

    /// <summary>The server fails when a victory is reported. It is asked again as soon as the player says so, and pays.</summary>
    [Fact]
    public void Whoever_says_again_is_heard()
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Start();
        game.Until(() => NavigationController.Instance.CurrentView is HomePage { IsFullyVisible: true });
        List<CharacterPointerId> team = [new() { CharacterId = Hero, SlotId = 1 }, new() { CharacterId = Other, SlotId = 2 }];
        Assert.True(game.Play(() => ServerRPC.SetCharacters(new SetCharacterDTO("Campaign1", team))).IsSuccessful);
        var battle = game.Play(() => CampaignEnergyController.Instance.StartCampaignLevelAsync("Campaign1", 0)).Result!.BattleId;
        var server = game.Ask(() => new Refusing(IConnection.Instance, "level/campaign_level_finished", times: 1));
        using (game.Stage.Enter())
        {
            GameContext.Instance.Put<IConnection>(server);
            NavigationController.Instance.NavigateToView(UIViewName.WinPage, new FinishGamePopUpData { LevelType = LevelType.Campaign, MatchId = "Campaign1", StarCount = 3, BattleId = battle });
        }
        game.Until(() => NoticePopUp.Instance.IsActive);
        game.Stage.Advance(0.5);
        game.Host.Tap("Buttons.0");
        game.Until(() => WinPage.Instance is { AreRewardsShown: true });
        Assert.Equal(2, server.Asked.Count(static call => call == "level/campaign_level_finished"));
        Assert.NotNull(game.Ask(() => WinPage.Instance!.FindPrizeItem(BankItemId.Coin)));
    }

    private string OrderEverything(Trouble trouble)
    {
        using var game = new ConnectedGame(_folder.FullName);
        game.Enter();
        var purse = new ServerPurse(_folder.FullName, game.Ask(() => GameServerManager.Instance.User!.UserId));
        MakeRich(game, purse);
        var line = new BadLine(game.Ask(() => IConnection.Instance), () => game.Server!.Process!.Kill());
        using (game.Stage.Enter()) GameContext.Instance.Put<IConnection>(line);

        foreach (var order in _orders)
        {
            Open(game, order);
            var (before, riches) = (game.Ask(order.Progress), purse.Read());
            if (trouble == Trouble.Refused) TakeAway(game, order, purse);
            line.Trouble = trouble;
            line.Orders = 0;
            var button = game.Host.Seen(order.Button)!.ScreenPlace;
            game.Host.Tap(button);
            game.Host.Tap(button);
            game.Until(() => !Orders.Instance.IsBusy);
            Assert.True(line.Orders == 1, $"{order.Button} has ordered {line.Orders} times.");

            // The line is back, but nobody has asked yet what was done.
            line.Trouble = Trouble.None;
            if (trouble == Trouble.ReplyLost)
            {
                game.Stage.Advance(0.5);
                game.Host.Tap(button);
            }
            Settle(game);
            if (game.Ask(() => NavigationController.Instance.CurrentViewName) == order.View) CompareWithNewPage(game, order);

            if (trouble == Trouble.Refused) purse.Write(riches);
            Reload(game);
            if (game.Ask(order.Progress) == before)
            {
                Assert.NotEqual(Trouble.None, trouble);
                Open(game, order);
                game.Host.Tap(order.Button);
                Settle(game);
            }
            Assert.True(game.Ask(order.Progress) == before + 1, $"{order.Button}: {before} → {game.Ask(order.Progress)}");
        }
        Reload(game);
        return game.Ask(() => string.Join('\n', UserWallet.Instance.Wallet.OrderBy(static item => item.Key, StringComparer.Ordinal)) + Serialization.Serialize(UserCharacterCollection.Instance.Characters!));
    }

    private static void MakeRich(ConnectedGame game, ServerPurse purse)
    {
        string[] gears = ["bell-1_Gear", "collar-1_Gear", "shoe-1_Gear", "belt-1_Gear", "cloak-1_Gear", "charm-1_Gear"];
        purse.Write(new Dictionary<string, long>(gears.Select(static gear => KeyValuePair.Create(gear, 9L)))
        {
            [BankItemId.XP] = 3300, [BankItemId.Coin] = 100_000, ["Goat_Shard"] = 50, [Hero + "_Shard"] = 200, ["TrainingModule3"] = 40,
        });
        // One of them already wears everything.
        Assert.True(game.Play(() => ServerRPC.UpgradeCharacterXPLevel(new UpgradeXPRequest { CharacterId = Other, XPModules = [new("TrainingModule3", 2)] })).IsSuccessful);
        for (var slot = 0; slot < gears.Length; slot++) Assert.True(game.Play(() => ServerRPC.EquipGearItem(new EquipGearRequest(Other, slot))).IsSuccessful);
        Reload(game);
    }

    /// <summary>Lets the server refuse what the page offers.</summary>
    private static void TakeAway(ConnectedGame game, Order order, ServerPurse purse)
    {
        if (order.IsFree) Assert.True(game.Play(() => ServerRPC.UpgradeGearLevel(new CharacterRequest(Other))).IsSuccessful);
        else purse.Write(purse.Read().Where(static item => item.Key != BankItemId.XP).Select(static item => KeyValuePair.Create(item.Key, 0L)));
    }

    private static void Open(ConnectedGame game, Order order)
    {
        Assert.True(game.Play(() =>
        {
            NavigationController.Instance.StartingViewName = UIViewName.CharactersPage;
            return NavigationController.Instance.NavigateToStart();
        }));
        Assert.True(game.Play(() => NavigationController.Instance.NavigateToViewAsync(order.View, order.Data())));
        Settle(game);
        using (game.Stage.Enter()) order.Choose(game);
        game.Stage.Advance(0.2);
    }

    private static void Settle(ConnectedGame game)
    {
        game.Until(() => Orders.Instance.IsSettled && !OverlayScreen.Instance.IsBlockingActive && NavigationController.Instance.CurrentView is { Animator.IsUnderAnimation: false });
        // The last popup is still going, power counts up, and a page may walk to its first missing part.
        game.Stage.Advance(1);
    }

    private static void Reload(ConnectedGame game) =>
        Assert.True(game.Play(() => StorageObjectController.Instance.ReSyncStorageObjects(UserWallet.Instance, UserCharacterCollection.Instance)).IsSuccessful);

    /// <summary>What stands on the page after the trouble is what a new one reads from the server.</summary>
    private static void CompareWithNewPage(ConnectedGame game, Order order)
    {
        var found = game.Ask(Look);
        Reload(game);
        Open(game, order);
        Assert.Equal(game.Ask(Look), found);

        static string[] Look() => [.. Everything(NavigationController.Instance.CurrentView!.Object)
            .SelectMany(static thing => new[] { thing.Get<Label>()?.Text, thing.Get<Button>() is { } button ? $"{thing.Name} {button.Usable}" : null }).OfType<string>()];
    }

    private static IEnumerable<SceneObject> Everything(SceneObject thing) => thing.Active ? thing.Children.SelectMany(Everything).Prepend(thing) : [];

    private static CharacterData Data(string id) => CharacterCollection.Instance.GetCharacter(id)!;

    private static CharacterDynamicData Record(string id) => UserCharacterCollection.Instance.GetUserCharacterData(id)!;

    private static CraftPageData Slot(string gear) => new() { Data = Data(Hero), DynamicData = Record(Hero), Index = 0, GearData = GearCollection.Instance.FindGearData(gear)! };

    /// <summary>A button that orders something from the server.</summary>
    /// <param name="Data">What its page is opened with.</param>
    /// <param name="Progress">One more after each time.</param>
    private sealed record Order(string Button, int View, Func<object> Data, Func<long> Progress)
    {
        public Action<ConnectedGame> Choose { get; init; } = static _ => { };

        /// <summary>Costs nothing, so an empty purse is no reason to refuse it.</summary>
        public bool IsFree { get; init; }
    }

    /// <summary>A line on which orders get lost, or their server does.</summary>
    private sealed class BadLine(IConnection good, Action kill) : IConnection
    {
        public Trouble Trouble { get; set; }

        /// <summary>How many have come this far.</summary>
        public int Orders { get; set; }

        public Task<ApiResponse> RPC(string name, object? payload, bool compress = false, bool encrypt = false) => good.RPC(name, payload, compress, encrypt);

        public async Task<ApiResponse<T>> RPC<T>(string name, object? payload, bool compress = false, bool encrypt = false, bool ignoreSocket = false)
        {
            var isOrder = name.StartsWith("character/", StringComparison.Ordinal);
            if (isOrder) Orders++;
            if (Trouble == Trouble.ReplyLost && !isOrder) return ApiResponse.Error<T>("no line");
            var reply = good.RPC<T>(name, payload, compress, encrypt, ignoreSocket);
            if (Trouble == Trouble.ServerKilled && isOrder) kill();
            await reply;
            return Trouble == Trouble.ReplyLost ? ApiResponse.Error<T>("no line") : await reply;
        }

        public Task<bool> EnsureSocket() => good.EnsureSocket();
    }
}

/*
 * Checks the orb and pachinko machines in two ways. Some tests build a machine view alone with
 * Make and measure its movements in game time. Others open the whole page over a HandConnection,
 * where a request stays open until the test sets its answer, so the moment of each reply is in the
 * test's hands. A page must therefore have sent its request before the test can answer it. Most
 * tests end by looking at Errors, which shows failures in work that nobody awaited.
 */
using System.Numerics;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Orbs;
using Cowbell.Game.Pages.Orbs.Machine;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tests.App;
using Cowbell.Game.Tests.Economy;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;

namespace Cowbell.Game.Tests.Pages;

public sealed class OrbMachineTests : IDisposable
{
    private readonly Shell _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>The clash, the pads and the opening come in the machine's own time, however slow the computer is.</summary>
    [Theory]
    [InlineData(1 / 60.0)]
    [InlineData(0.09)]
    public void It_slams_throws_and_opens_on_the_beat(double frame)
    {
        // Filled by the event handlers and by Watch as things happen, so the order of the entries
        // is itself part of the result.
        var told = new List<(string What, double When)>();
        var machine = _game.Ask(() => Make<OrbMachineView>());
        _game.Advance(1);
        // The start is read in the same step that sets the machine going, so no frame lies between
        // the two.
        var start = _game.Ask(() =>
        {
            machine.Impact += () => told.Add(("slam", Clock.Game.Time));
            machine.Opening += () => told.Add(("open", Clock.Game.Time));
            machine.PlayActive();
            for (var i = 0; i < 3; i++)
            {
                // PlayActive has to come first, because the delay asked for here is that of a
                // machine under way.
                var pad = machine.Pads[i];
                pad.RewardLayout.Fill<GameItemView, BankItem>([new BankItem(BankItemId.Coin, 5)], static (item, gift) => item.SetItemData(gift));
                pad.Reveal(machine.GetPipeDelay(i));
                Watch(pad).Go();
            }
            machine.PlayOpenAsync(machine.Lifetime).Go();
            return Clock.Game.Time;
        });
        _game.Stage.Advance(7, frame);

        (string, double)[] wanted = [("slam", 0.734), ("gift", 3.53), ("gift", 4.16), ("gift", 4.46), ("open", 4.95)];
        // Comparing the names first proves that nothing is missing, since Zip would silently stop
        // at the shorter list. After that each moment may be 0.02 early, or three frames and 0.02
        // late: the slam at 0.734 has until 0.804 with 60 frames a second and until 1.024 with
        // frames of 0.09.
        Assert.Equal(wanted.Select(static moment => moment.Item1), told.Select(static moment => moment.What));
        // A gift that is thrown in one frame is seen in the next.
        Assert.All(wanted.Zip(told), moment => Assert.InRange(moment.Second.When - start, moment.First.Item2 - 0.02, moment.First.Item2 + 3 * frame + 0.02));
        // Once the machine has opened there is nothing left to wait for, so a pad revealed now
        // would show its gift at once.
        Assert.Equal(0, _game.Ask(() => machine.GetPipeDelay(0)));
        Assert.Empty(_game.Errors);

        async Task Watch(OrbMachinePadItem pad)
        {
            // A gift counts as seen when its layout has grown past a tenth of its height. The wait
            // is tied to the pad's lifetime, so it doesn't outlive the pad.
            await Frames.Until(() => pad.RewardLayout.Object.Scale.Y > 0.1f, pad.Lifetime);
            told.Add(("gift", Clock.Game.Time));
        }
    }

    /// <summary>A friend stands in the light in the end, also when the player left in the middle and sees only now what came out.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_new_friend_is_recognized(bool isOpenedNow)
    {
        var machine = _game.Ask(() => Make<OrbMachineView>());
        var fox = _game.Ask(() => CharacterCollection.Instance.GetCharacter("Fox")!);
        _game.Do(() =>
        {
            // The wallet already holds all the shards that Fox requires, so the shards in the pad
            // stand for a friend and not for a mere step towards one.
            UserWallet.Instance[fox.ShardId] = fox.RequiredShard;
            if (isOpenedNow) machine.PlayActive();
            machine.Pads[0].RewardLayout.Fill<GameItemView, BankItem>([new BankItem(fox.ShardId, 5)], static (item, gift) => item.SetItemData(gift));
            machine.Pads[0].Reveal(machine.GetPipeDelay(0));
            // The 4.5 seconds end between the first gift at about 3.5 and the opening at about
            // 4.95. A machine that isn't playing has no such delay, and one second is enough.
            if (isOpenedNow) machine.PlayOpenAsync(machine.Lifetime).Go();
        }, seconds: isOpenedNow ? 4.5 : 1);
        var friend = _game.Ask(() => machine.Pads[0].Object.Below<Figure>()!);
        // At first the friend is there but still under a filter. Two seconds later the filter is
        // gone and the friend has stayed.
        Assert.Equal(("Fox", true, true), (friend.Character, friend.Object.Active, friend.Actor.Filter is not null));
        _game.Advance(2);
        Assert.Equal((true, false), (friend.Object.Active, friend.Actor.Filter is not null));
        _game.Do(() => machine.Pads[0].Clear());
        Assert.False(friend.Object.Active);
        Assert.Empty(_game.Errors);
    }

    /// <summary>Whatever the reels showed before and whatever the others show, each stops on the sign that the server drew.</summary>
    [Fact]
    public void Reels_stop_on_what_was_drawn()
    {
        // The order of this list matters: the check below turns a strip's position into an index
        // in it.
        var signs = PachinkoSigns;
        var machine = _game.Ask(() => Make<PachinkoMachineView>());
        foreach (var last in signs)
        {
            // The first two reels are sent to the same sign in every round, so from the second
            // round on they start on the sign where they must stop, while the third goes through
            // all signs.
            string[] drawn = [signs[2], signs[2], last];
            _game.Play(async () =>
            {
                machine.Pull();
                await Task.WhenAll(drawn.Select((sign, reel) => machine.Roll(reel, sign)));
                return true;
            });
            // Signs are 150 apart and the strip moves towards negative Y, so a strip at -300 shows
            // the sign with index 2. Rounding forgives a small remainder.
            Assert.Equal(drawn, machine.Reels.Select(reel => signs[(int)Math.Round(-reel.Object.Find("strip")!.Position.Y / 150)]));
        }
        Assert.Empty(_game.Errors);
    }

    /// <summary>"Pull the lever", says the monkey.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(120)]
    public void The_lever_is_tapped_or_pulled(float way)
    {
        var server = OpenPachinko();
        var lever = _game.Ask(() => _game.Seen("_lever")!.ScreenPlace);
        // With a way of 0 the drag ends where it began, which makes it a tap.
        _game.Drag(lever, lever + new Vector2(0, way));
        _game.Advance(0.1);
        // One roll and no more: a pull mustn't count once for the press and again for the
        // movement.
        Assert.Single(server.Of("pachinko/roll"));
    }

    [Fact]
    public void Who_sees_what_he_has_won_goes_home_with_one_tap()
    {
        var server = OpenPachinko();
        _game.Tap("_btnRoll");
        var gift = new BankItem("Healer_Elixir", 1);
        var drawn = _game.Ask(static () => PachinkoDefinition.Instance.NormalPrize!.Prizes![0]);
        _game.Do(() => server.Of("pachinko/roll")[^1].Answer.SetResult(new PachinkoResponse { Prize = gift, RawPrize = drawn }));
        while (_game.Ask(static () => !NavigationController.Instance.CurrentView!.Object.Find("_prize")!.Shown)) _game.Advance(0.1);
        _game.Tap("_btnHome");
        Assert.Equal(UIViewName.HomePage, _game.Navigation.CurrentViewName);
        // Lets whatever was still running when the page was left come to its end, so that its
        // failures are in Errors before they are checked.
        _game.Advance(4);
        Assert.Empty(_game.Errors);
    }

    /// <summary>Many orbs go through the popup and the list: however much there is to see on the way, it ends in the player's hands.</summary>
    [Fact]
    public void Many_orbs_burst_and_show_what_was_in_them()
    {
        // The wallet gets 30 fragments, which pay for the 6 orbs in the answer at 5 apiece. The
        // test below has 5 for a single orb.
        var server = new HandConnection();
        _game.Do(() =>
        {
            GameContext.Instance.Put<IConnection>(server);
            GameContext.Instance.Put(new ServerConfig());
            StorageApi.Install();
            (UserWallet.Instance["OrbFragment-bell"], UserWallet.Instance[BankItemId.XP]) = (30, 100_000);
            NavigationController.Instance.NavigateToView(UIViewName.OrbChamberPage, "orb-bell");
        });
        // Both answers carry the version that the game itself has, so the two sides agree on the
        // definition.
        var version = _game.Ask(static () => OrbDefinition.Instance.Version);
        Answer("orb/get_state", new OrbResponse { DefinitionVersion = version });
        _game.Tap("_btnBulk", seconds: 5);
        BankItem[] loot = [new("Onagar_Shard", 12), new("Eskandar_Shard", 3), new(BankItemId.Coin, 900)];
        Answer("orb/open", new OrbResponse { DefinitionVersion = version, Result = new OrbOperationResult { OperationId = "1", OrbId = "orb-bell", Count = 6, Rewards = [.. loot] } });
        _game.Advance(6);
        // If another view is on top, the cast gives null and the comparison fails instead of
        // throwing.
        Assert.Equal(loot, (_game.Navigation.CurrentView as OrbRewardPopUp)?.Data.Rewards);
        Assert.Empty(_game.Errors);

        // Answers the latest call of that name and throws if there was none, so it also proves
        // that the page has asked.
        void Answer(string call, object reply) => _game.Do(() => server.Of(call)[^1].Answer.SetResult(reply), seconds: 0.5);
    }

    /// <summary>The button that takes them comes a moment later.</summary>
    [Fact]
    public void Who_sees_what_was_in_an_orb_goes_home_with_one_tap()
    {
        var server = new HandConnection();
        _game.Do(() =>
        {
            GameContext.Instance.Put<IConnection>(server);
            GameContext.Instance.Put(new ServerConfig());
            StorageApi.Install();
            (UserWallet.Instance["OrbFragment-bell"], UserWallet.Instance[BankItemId.XP]) = (5, 100_000);
            NavigationController.Instance.NavigateToView(UIViewName.OrbChamberPage, "orb-bell");
        });
        var version = _game.Ask(static () => OrbDefinition.Instance.Version);
        Answer("orb/get_state", new OrbResponse { DefinitionVersion = version });
        _game.Tap("_btnOpen");
        List<OrbOutcome> pad = [new() { Id = BankItemId.Coin, Value = 900 }];
        Answer("orb/open", new OrbResponse { DefinitionVersion = version, Result = new OrbOperationResult { OperationId = "1", OrbId = "orb-bell", Count = 1, Rewards = [new(BankItemId.Coin, 900)], Pillars = [pad] } });
        while (_game.Overlay.IsBlockingActive) _game.Advance(0.1);
        // Makes sure that the tap falls into the moment before the button is there; otherwise the
        // test would prove nothing about leaving early.
        Assert.False(_game.Ask(static () => ((OrbChamberPage)NavigationController.Instance.CurrentView!).CollectButton.Active));
        _game.Tap("_btnHome", seconds: 0.1);
        // The tap on home must have sent this acknowledgement, or there would be nothing to
        // answer.
        Answer("orb/ack_result", new NoReply());
        _game.Advance(2);
        // Over his home a new level may greet him.
        Assert.Equal((true, false), _game.Ask(static () => (IsOpen(UIViewName.HomePage), IsOpen(UIViewName.OrbChamberPage))));
        Assert.Empty(_game.Errors);

        // Searches the whole stack, since home may be open without being on top.
        static bool IsOpen(int view) => NavigationController.Instance.FindViewInStack(view) is not null;

        void Answer(string call, object reply) => _game.Do(() => server.Of(call)[^1].Answer.SetResult(reply), seconds: 0.2);
    }

    /// <summary>
    /// Opens the pachinko page with one token, enough for a single roll, and with its tutorial
    /// marked as seen so that it doesn't stand in the way. The page asks to prepare on opening, and
    /// an empty answer is enough to let it go on. The connection is returned so that the test can
    /// answer the roll.
    /// </summary>
    private HandConnection OpenPachinko()
    {
        var server = new HandConnection();
        _game.Do(() =>
        {
            GameContext.Instance.Put<IConnection>(server);
            GameContext.Instance.Put(new ServerConfig());
            StorageApi.Install();
            UserWallet.Instance[BankItemId.PachinkoToken] = 1;
            UserProfile.Instance.SetViewedTutorial(TutorialType.PachinkoTutorial);
            NavigationController.Instance.NavigateToView(UIViewName.PachinkoPage);
        });
        _game.Do(() => server.Of("pachinko/prepare")[^1].Answer.SetResult(null), seconds: 0.5);
        return server;
    }

    private string[] PachinkoSigns => _game.Ask(() => PachinkoDefinition.Instance.Items!.Select(static item => item.Id).ToArray());

    /// <summary>
    /// Gives the view a canvas of its own under the current stage's root. It needs Stage.Current,
    /// so it is called from within Ask.
    /// </summary>
    private static T Make<T>() where T : Component => Stage.Current.Views.Make<T>(new SceneObject("page", Stage.Current.Root).Add<Canvas>().Object);
}

/*
 * Checks what the bar above the pages shows: the coin counter with its toast, the choice of
 * counters for each view, and the title. The tests change the wallet, send reward messages or
 * navigate in a shell, then read the labels and counters that can be seen on the stage. For a
 * prize the order counts: the wallet changes first, then the animation is announced, and only then
 * is the wallet's signal published.
 */
using Cowbell.Game.App.Hud;
using Cowbell.Game.Core;
using Cowbell.Workshop.Gallery;
using Cowbell.Rules.Economy;

namespace Cowbell.Game.Tests.App;

public sealed class HudTests
{
    /// <summary>
    /// Beyond the range of an int, and so large that a float, which moves in steps of 1024 here,
    /// would lose a single coin.
    /// </summary>
    private const long Much = 9_876_543_210;

    [Fact]
    public void What_is_spent_shows_at_once_and_what_is_won_counts_up_to_the_last_coin()
    {
        using var shell = new Shell();
        shell.Do(() => UserWallet.Instance.SyncWallet(new Dictionary<string, long> { [BankItemId.Coin] = Much }));
        Assert.Equal("9,876,543,210", Amount());
        shell.Do(() => UserWallet.Instance.SyncWallet(new Dictionary<string, long> { [BankItemId.Coin] = Much - 1 }), 0.3);
        Assert.Equal(("9,876,543,209", "-1"), (Amount(), Toast()));

        // The wallet has the prize already; the counter follows the coins that fly in.
        shell.Do(() => UserWallet.Instance[BankItemId.Coin] = Much + 999, 0);
        // Announced before the wallet's signal: the counter then holds its old amount when the
        // signal comes, instead of jumping to the new one.
        Tell(SignalType.Initialize, 1000, 3);
        Assert.Equal("9,876,543,209", Amount());
        shell.Do(() => UserWallet.Instance.PublishSignal(), 0.6);
        Assert.Equal(("9,876,543,209", "+1,000"), (Amount(), Toast()));
        Tell(SignalType.Update);
        // 1000 in three pieces: the first brings 333, and after the third all 1000 are there, so
        // nothing is lost by rounding.
        Assert.Equal("9,876,543,542", Amount());
        Tell(SignalType.Update);
        Tell(SignalType.Update);
        Assert.Equal("9,876,544,209", Amount());
        Tell(SignalType.Done);
        Assert.Equal("9,876,544,209", Amount());

        string Amount() => shell.Seen("_txtAmount")!.Get<Label>()!.Text;
        // Null when no toast can be seen, so a missing one fails the comparison rather than
        // throwing.
        string? Toast() => shell.Seen("_txtToast")?.Get<Label>()!.Text;
        void Tell(SignalType step, long amount = 0, int pieces = 1) =>
            shell.Do(() => shell.Stage.Messages.Send(new AnimateRewardUpdate(RewardType.Coin, step, amount, pieces, ShowToast: true)), 0);
    }

    [Fact]
    public void Each_view_says_what_is_shown_above_it()
    {
        using var shell = new Shell();
        shell.Do(() => shell.Navigation.OnNavigatedToView += view =>
        {
            if (view.HudData is { } data && view.ViewName == TrialViews.Shop) (data.BankItems, data.IsSettingsActive) = ("Coin PowerCore", true);
        });
        Assert.Single(Counters());
        Assert.NotNull(shell.Seen("_btnHome"));
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Shop));
        // Hands the data over once more, so that the result doesn't hang on whether the bar read
        // it before the handler above changed it.
        shell.Do(() => HudController.Instance.SetData(shell.Navigation.CurrentView!));
        Assert.Equal(["Coin", "PowerCore"], Counters());
        Assert.NotNull(shell.Seen("_btnSettings"));
        // A popup leaves it as it is.
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Question));
        Assert.Equal(2, Counters().Length);
        // Back from elsewhere it lies over its own page again.
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Fight));
        Assert.Empty(Counters());
        shell.Back();
        Assert.Equal(2, Counters().Length);
        shell.Back();
        shell.Back();
        Assert.Equal(["Coin"], Counters());

        string[] Counters() => shell.Ask(() => HudController.Instance.Object.All<BankItemHud>(inactiveToo: false).Select(counter => counter.ItemId).ToArray());
    }

    [Fact]
    public void A_page_that_names_itself_is_called_so_under_a_letter_too()
    {
        using var shell = new Shell();
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Shop));
        var page = shell.Ask(() => shell.Navigation.CurrentView!);
        // With this key the page gives its title itself, through SetHudTitle. The title must show
        // although a popup is the current view by then, and stay when the popup closes.
        shell.Do(() => page.HudData!.TitleKey = HudData.OwnTitle);
        shell.Do(() => shell.Navigation.NavigateToView(TrialViews.Question));
        shell.Do(() => HudController.Instance.SetHudTitle(page, "Eggs"));
        Assert.Equal("Eggs", shell.Seen("_txtTitle")!.Get<Label>()!.Text);
        shell.Back();
        Assert.Equal("Eggs", shell.Seen("_txtTitle")!.Get<Label>()!.Text);
    }
}

/*
 * Stages the orb chamber, the orb popups, the page of a single orb and the slot machine page as
 * named variants. Build lays the home HUD, fills the wallet, marks the slot machine's tutorial as
 * viewed and then runs the action stored under the variant's name. Actions that open a page go
 * through Show, partly by way of Chamber; it puts a SampleConnection with a prepared answer into
 * the GameContext before it navigates. Where a variant shows something that happens after the page
 * has opened, Later waits and then calls the page itself.
 */
using Cowbell.Game.Net;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Orbs;

namespace Cowbell.Workshop.Gallery;

/// <summary>The pages on which orbs are opened, in all their states, and the slot machine's.</summary>
internal sealed class OrbScenes : GalleryScene
{
    /// <summary>
    /// Three pillars with one outcome each. Result reads the first outcome of each pillar, so no
    /// inner list may be empty.
    /// </summary>
    private static readonly List<List<OrbOutcome>> _gifts = [[Prize("Fox_Shard", 5)], [Prize("bell-3_Gear", 1)], [Prize(BankItemId.Coin, 400)]];

    /// <summary>
    /// Build runs the action after its own settings, so an action may overrule them: "locked" sets
    /// the XP to 0 after Build gave 100,000.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["one"] = () => Chamber("orb-bell", fragments: 7),
        ["some"] = () => Chamber("orb-bell", fragments: 32),
        ["many"] = () => Chamber("orb-leaf", fragments: 574),
        ["bought"] = () => Chamber("orb-flame", fragments: 2),
        ["locked"] = () => { UserWallet.Instance[BankItemId.XP] = 0; Chamber("orb-bell", fragments: 32); },
        ["free"] = () => Chamber("Timed_Orb", fragments: 0, new TimedOrbStatus { OrbId = "Timed_Orb", Charges = 2, MaxCharges = 2 }),
        ["free-later"] = () => Chamber("Timed_Orb", fragments: 0, new TimedOrbStatus { OrbId = "Timed_Orb", MaxCharges = 2, IntervalSeconds = 14400, NextChargeAt = 5000 }),
        ["open"] = () =>
        {
            // The chamber first gets an answer without a result. The connection that carries the
            // result replaces it only after the wait, so the page does not open with the prizes
            // already there.
            Chamber("orb-bell", fragments: 32);
            Later(static () =>
            {
                // The new answer must be in place before OpenOne is called. The view is looked up
                // only now, after the wait, and the cast needs the chamber to be still the current
                // one.
                GameContext.Instance.Put<IConnection>(new SampleConnection(new OrbResponse { DefinitionVersion = OrbDefinition.Instance.Version, Result = Result() }));
                ((OrbChamberPage)NavigationController.Instance.CurrentView!).OpenOne();
                return Task.CompletedTask;
            }).Go();
        },
        ["result"] = () => Chamber("orb-bell", fragments: 32, result: Result()),
        ["summary"] = () => Chamber("orb-bell", fragments: 32, result: new OrbOperationResult { OperationId = "1", OrbId = "orb-bell", Count = 57, Rewards = [.. Many()] }),
        ["refused"] = () => Show(UIViewName.OrbChamberPage, "orb-bell", SampleConnection.Refusal),
        ["count"] = () => Popup(UIViewName.OrbCountPopUp, new OrbCountPopUpData(Orb("orb-bell"), 10, 57, new BankItem("OrbFragment-bell", 5))),
        ["opening"] = () => Popup(UIViewName.OrbOpeningPopUp, new OrbOpeningPopUpData(Orb("orb-bell"), 30, static () => new TaskCompletionSource<bool>().Task)),
        ["gift"] = () => { UserWallet.Instance["TutorialOrb"] = 1; Show(UIViewName.OrbPage, Orb("TutorialOrb"), null); },
        ["gift-open"] = () =>
        {
            // The orb is put into the wallet before the page opens, so that the player owns the
            // one he is about to open.
            UserWallet.Instance["TutorialOrb"] = 1;
            Show(UIViewName.OrbPage, Orb("TutorialOrb"), new ChestResponse { Currencies = [new("Dog_Shard", 10), new("TrainingModule3", 3), new(BankItemId.Coin, 800)] });
            Later(static () => ((OrbPage)NavigationController.Instance.CurrentView!).OpenOrb()).Go();
        },
        ["slots"] = () => Show(UIViewName.PachinkoPage, null, null),
        ["slots-nothing"] = () => { Show(UIViewName.PachinkoPage, null, null); OverlayScreen.Instance.ShowWarning(DynamicTexts.GetText("PachinkoNoPrizeError")); },
        ["slots-info"] = () => { Show(UIViewName.PachinkoPage, null, null); Popup(UIViewName.PachinkoInfoPopUp, null); },
    };

    public override string Name => "orbs";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 2.5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "home");
        UserWallet.Instance[BankItemId.XP] = 100_000;
        UserWallet.Instance[BankItemId.PachinkoToken] = 12;
        UserProfile.Instance.SetViewedTutorial(TutorialType.PachinkoTutorial);
        _scenes[variant]();
    }

    private static OrbData Orb(string id) => OrbDefinition.Instance.GetOrbData(id)!;

    private static OrbOutcome Prize(string id, long value) => new() { Id = id, Value = value, Occurrences = 1 };

    /// <summary>
    /// The rewards are derived from the same gifts as the pillars, so the two cannot disagree: 5
    /// Fox_Shard, 1 bell-3_Gear and 400 coins.
    /// </summary>
    private static OrbOperationResult Result() =>
        new() { OperationId = "1", OrbId = "orb-bell", Count = 1, Pillars = _gifts, Rewards = [.. _gifts.Select(static pillar => new BankItem(pillar[0].Id!, pillar[0].Value))] };

    /// <summary>
    /// Flattens the orb's pillars into their possible rewards, keeps the first of each id and
    /// multiplies its value by its position plus 3: the first is tripled, the second taken four
    /// times, and so on.
    /// </summary>
    private static IEnumerable<BankItem> Many() => Orb("orb-bell").Pillars!.SelectMany(static pillar => pillar!.Items!).SelectMany(static group => group!.PossibleRewards!)
        .DistinctBy(static reward => reward.Id).Select(static (reward, i) => new BankItem(reward.Id, reward.Value * (i + 3)));

    private static void Chamber(string orb, long fragments, TimedOrbStatus? timed = null, OrbOperationResult? result = null)
    {
        // The count goes to all orbs of the definition, not just the one shown, so the others have
        // the same number of fragments.
        foreach (var other in OrbDefinition.Instance.Orbs!) UserWallet.Instance[other.BankItemId] = fragments;
        Show(UIViewName.OrbChamberPage, orb, new OrbResponse { DefinitionVersion = OrbDefinition.Instance.Version, Timed = timed, Result = result });
    }

    private static async Task Later(Func<Task> action)
    {
        // The wait ends with the GameContext's lifetime, not with that of the page.
        await Clock.Frame.Delay(0.8, GameContext.Instance.Lifetime);
        await action();
    }

    private static void Popup(int view, object? data) => NavigationController.Instance.NavigateToView(view, data);

    private static void Show(int view, object? data, object? answer)
    {
        // Config and connection go in before the navigation, so that the page already finds them
        // when it opens.
        GameContext.Instance.Put(new ServerConfig());
        GameContext.Instance.Put<IConnection>(new SampleConnection(answer));
        NavigationController.Instance.NavigateToView(view, data);
    }
}

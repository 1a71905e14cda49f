/*
 * Builds one tile for each level of the challenge, writes how many of today's tries are left, then
 * scrolls to the chosen level and may tell the tutorial. Init has to fill the row before it starts
 * Begin, which centres one of those tiles. Refresh builds nothing anew: it rewrites the tries and
 * lets the tiles kept in _levelItems update themselves. A ChallengeUpdated message leads there at
 * once, a NotifUpdated message only when the day noted by ShowEnergy has passed.
 */
using System.Globalization;
using System.Numerics;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Pages.Shop.Shortcut;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Challenges;

/// <summary>The levels of a challenge, each on its board, and how often one may still try today.</summary>
public sealed class ChallengeLevelPage : UIView<ChallengeData>
{
    private Box _energyPanel = null!;
    private Label _txtEnergy = null!;
    private Scroll _hss = null!;
    private Row _levelLayout = null!;
    private readonly List<ChallengeLevelItem> _levelItems = [];
    private DateTimeOffset _day;

    /// <summary>The one that comes next; for whoever is looking for something, the one that gives it.</summary>
    private int FindChosen() => ShortcutPage.TrackingItem is { } wanted && Data.FindLevelWith(wanted.Id) is { } level ? level : UserWallet.Instance.GetCampaignLevel(Data.LevelId);

    public override void Init()
    {
        HudController.Instance.SetHudTitle(this, Data.Title);
        _levelItems.Clear();
        var chosen = FindChosen();
        _levelLayout.Fill<ChallengeLevelItem, int>(Enumerable.Range(0, Data.Levels?.Count ?? 0), (item, level) =>
        {
            item.SetItemData(Data, level, isChosen: level == chosen);
            _levelItems.Add(item);
        });
        ShowEnergy();
        // The chosen level may lie past the last tile: with 5 levels, 5 becomes 4. An empty row is
        // left out, since Math.Clamp throws when its upper bound is -1 and its lower one 0.
        if (_levelItems.Count > 0) Begin(_levelItems[Math.Clamp(chosen, 0, _levelItems.Count - 1)], Showing).Go();
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<ChallengeUpdated>(_ => Refresh());
        Listen<NotifUpdated>(_ =>
        {
            if (_day != DateTimePro.Today) Refresh();
        });
    }

    private void Refresh()
    {
        ShowEnergy();
        foreach (var item in _levelItems) item.RefreshState();
    }

    private void ShowEnergy()
    {
        _day = DateTimePro.Today;
        // A count below zero is written as 0, so -1 of 3 reads "0/3".
        _txtEnergy.Text = string.Create(CultureInfo.InvariantCulture, $"{Math.Max(0, Data.GetChallengeEnergy())}/{ChallengeCollection.Instance.ChallengePerDay}");
    }

    private async Task Begin(ChallengeLevelItem chosen, CancellationToken showing)
    {
        // Only what is seen has a place.
        await Frames.After(FrameStage.Layout, showing);
        _hss.Center(Element.Of(chosen.Object)!, 0).Finish();
        // On a day on which nothing can be tried here, nobody needs to hear of tries.
        if (Data.IsChallengeActive() && Data.ExistChallengeEnergy()) await Introductions.TellOnce(TutorialType.ChallengeLevelTutorial, this, Tell);

        async Task Tell(CancellationToken token)
        {
            // Both places stay unmasked through both messages and are given back when Tell ends,
            // also when the token cancels it.
            using var level = HighlightController.Instance.UnmaskRect(chosen.TutorialHighlight);
            using var energy = HighlightController.Instance.UnmaskRect(_energyPanel);
            await Say(DynamicTexts.GetText("ChallengeTutorial2"), chosen.TutorialHighlight, new Vector2(-60, 236), token);
            await Say(DynamicTexts.GetText("ChallengeTutorial3"), _energyPanel, new Vector2(60, 44), token);
        }

        // The sign of the sideways offset settles the mirroring: -60 sets ReverseScale, 60 does
        // not.
        static Task Say(string message, Element target, Vector2 beside, CancellationToken token) =>
            DialogController.Instance.TellAsync(new DialogMessageData { Type = DialogType.BubbleDialog, Message = message, Target = target.Object, Position = beside, ReverseScale = beside.X < 0, IsBelow = true }, token);
    }
}

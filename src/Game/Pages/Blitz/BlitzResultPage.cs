/*
 * Reports a finished battle to the server and plays what it changed. Init empties the texts, locks
 * the leave button and starts FinishMatchAsync; ShowResultAsync then paints the values from
 * before, moves the tier and the milestone bar at the same time, and paints the values from after.
 * The leave button is also the gate for going back and for offering tasks, so it has to stay
 * locked until all that is over. The pages for a win and a defeat supply the button and the mood,
 * and the win page also shows the points.
 */
using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Shop.Shortcut;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>After a battle in a tournament: the server settles it, and the player sees how far that moved him, from where he stood to where he stands.</summary>
public abstract class BlitzResultPage : ResultPage<FinishGamePopUpData>
{
    /// <summary>
    /// ProgressDuration is the time for a tier bar from empty to full, and for the milestone bar's
    /// whole way, however many milestones it crosses.
    /// </summary>
    private const double ProgressDuration = 0.8, Pause = 0.35;
    private const int HighestLevel = 4;

    private TierSteps _tierProgress = null!;
    private Slider _milestoneProgress = null!;
    private Label _tierText = null!, _multiplierText = null!, _milestoneText = null!, _milestoneScoreText = null!, _nextMilestoneText = null!;
    private Row _rewardContent = null!;
    private FigureGroup _team = null!;
    private BlitzEventDefinition? _event;
    /// <summary>
    /// Held from Init until the result was shown, then disposed together with unlocking the button.
    /// </summary>
    private IDisposable? _stay;

    /// <summary>It can be used once everything was shown.</summary>
    public abstract Button LeaveButton { get; }

    protected abstract bool IsVictory { get; }

    protected override bool OffersTasks => LeaveButton.Usable;

    /// <summary>
    /// Empty until ShowResultAsync has found the event, and also if it finds none; the methods
    /// below must cope with that.
    /// </summary>
    private IReadOnlyList<BlitzMilestoneDefinition?> Milestones => _event?.Milestones ?? [];

    public override void Init()
    {
        Announce(IsVictory);
        _team.Show(GetTeam(Data), IsVictory ? "Victory" : "Weep");
        foreach (var label in (Label[])[_tierText, _multiplierText, _milestoneText, _milestoneScoreText, _nextMilestoneText]) label.Text = "";
        // Locked before the request starts, because RequestNavigateBack looks at nothing else.
        LeaveButton.Usable = false;
        _stay = NavigationController.Instance.Stay(Showing);
        FinishMatchAsync(Data).Go();
    }

    public override void RequestNavigateBack()
    {
        if (LeaveButton.Usable) Actions.Run(() => MatchKind.Of(Data.LevelType).Leave(Data)).Go();
    }

    public override void RequestNavigateHome() { }

    protected override void Created()
    {
        base.Created();
        LeaveButton.Tapped += RequestNavigateBack;
    }

    protected virtual void ShowPoints(long points) { }

    private async Task FinishMatchAsync(FinishGamePopUpData data)
    {
        var isWon = data.State == GameResultState.Win;
        var response = await BlitzRewardController.Instance.FinishAsync(new BlitzMatchFinishRequest(data.MatchId, isWon, data.BlitzMatchId, data.Moves));
        // The player has left the game.
        if (response is null) return;
        // A response without a result skips the show but still unlocks the page below, so that an
        // error doesn't hold the player here.
        if (response.Result is { } result)
        {
            // The page was chosen by the battle's own outcome, but the server has the last word on
            // whether the win counts.
            if (isWon && !result.Won) OverlayScreen.Instance.ShowError(DynamicTexts.GetText("Blitz_Result_NotCounted"));
            await ShowResultAsync(result);
        }
        _stay?.Dispose();
        LeaveButton.Usable = true;
    }

    private async Task ShowResultAsync(BlitzMatchFinishResponse result)
    {
        // First, because the milestones are read from _event by all that follows.
        _event = BlitzDefinition.Instance.FindEventOf(result.EventID);
        SetTier(result.TierIndexBefore, result.LevelIndexBefore, result.ScoreMultiplierBefore);
        SetMilestone(result.TotalScoreBefore);
        ShowPoints(result.ScoreBefore);
        await Clock.Frame.Delay(Pause, Lifetime);
        ShowPoints(result.ScoreAfter);
        await Task.WhenAll(AnimateTierAsync(result), AnimateMilestoneAsync(result.TotalScoreBefore, result.TotalScoreAfter));
        // The animations may stop early, for instance past the last milestone, so the end values
        // are painted once more from the result.
        SetTier(result.TierIndexAfter, result.LevelIndexAfter, result.ScoreMultiplierAfter);
        SetMilestone(result.TotalScoreAfter);
        // Last, because SetMilestone would replace the milestone that it picks out.
        ShowFound(result.TotalScoreBefore, result.TotalScoreAfter);
    }

    /// <summary>Whoever came for something sees the milestone that has just brought it to him, the last one if there were several, and reads how far he is.</summary>
    private void ShowFound(long before, long after)
    {
        if (ShortcutPage.TrackingItem is not { Value: > 0 } wanted) return;
        // A milestone at the old score was reached earlier and doesn't count, one at the new score
        // does: from 100 to 300, the one at 300 is found and the one at 100 isn't. After a loss
        // none can match.
        var found = Milestones.ToList().FindLastIndex(milestone => milestone is not null && milestone.RequiredScore > before && milestone.RequiredScore <= after && milestone.Rewards?.Exists(reward => reward.Id == wanted.Id) == true);
        if (found < 0) return;
        // With its own required score the milestone is drawn full, whatever the player has beyond
        // it.
        SetMilestone(found, Required(found));
        _rewardContent.Object.All<ShortcutPrizeItem>().FirstOrDefault(static prize => prize.IsWanted)?.Tile.SetActiveHighlight(true);
    }

    /// <summary>Through each tier that lies between, in whichever direction.</summary>
    private async Task AnimateTierAsync(BlitzMatchFinishResponse result)
    {
        var way = Math.Sign(result.TierIndexAfter - result.TierIndexBefore);
        // From tier 1, level 3 to tier 2, level 1 the bar goes 3 to 4, jumps to 0 in tier 2 and
        // goes on to 1. Downwards it empties to 0 and enters the lower tier at 4. Within one tier
        // the loop is skipped and the last tween does it all.
        for (var tier = result.TierIndexBefore; tier != result.TierIndexAfter;)
        {
            await TweenTierAsync(way > 0 ? HighestLevel : 0);
            tier += way;
            var entry = way > 0 ? 0 : HighestLevel;
            SetTier(tier, entry, BlitzDefinition.Instance.GetTierLevel(tier, entry)?.ScoreMultiplier ?? result.ScoreMultiplierAfter);
        }
        await TweenTierAsync(result.LevelIndexAfter);
    }

    private Task TweenTierAsync(int target)
    {
        var way = Math.Abs(target - _tierProgress.Value);
        // Time follows distance, so the bar keeps one pace: one level of four takes 0.2 seconds.
        return way == 0 ? Task.CompletedTask : this.Tween(static (page, level) => page._tierProgress.Value = level, _tierProgress.Value, target, ProgressDuration * way / HighestLevel).With(Lifetime);
    }

    /// <summary>Sweeps over one milestone after the other, in whichever direction; each takes its share of the time.</summary>
    private async Task AnimateMilestoneAsync(long from, long to)
    {
        var way = Math.Abs(to - from);
        // Without milestones there is no bar to move, and the index below would become -1.
        for (var score = from; score != to && Milestones.Count > 0;)
        {
            var index = BlitzMilestoneUtility.GetNextIndex(_event, score);
            if (to > from && index == Milestones.Count) return;
            // Falling from beyond the last milestone begins on the last one's bar.
            index = Math.Min(index, Milestones.Count - 1);
            // Falling, a score right on a milestone has emptied the way above it. The bar changes
            // to that milestone, full, and sinks from there.
            if (to < from && index > 0 && score == Required(index - 1)) SetMilestone(--index, score);

            // One leg ends at the next milestone or at the goal, whichever comes first. With
            // milestones at 100 and 200, going from 50 to 150 makes the legs 50 to 100 and 100 to
            // 150, of 0.4 seconds each.
            var (start, end) = (score, to > from ? Math.Min(to, Required(index)) : Math.Max(to, index > 0 ? Required(index - 1) : 0));
            // Two milestones at the same score would keep it here for ever.
            if (end == start) return;
            await this.Tween((page, share) => page.UpdateMilestoneProgress(index, start + (long)Math.Round((end - start) * share)), 0, 1, ProgressDuration * Math.Abs(end - start) / way, Ease.Line).With(Lifetime);
            score = end;
            // Reached on the way up: the next milestone and its prizes take over before the next
            // leg.
            if (to > from && score == Required(index)) SetMilestone(score);
        }
    }

    private long Required(int milestone) => Milestones[milestone]?.RequiredScore ?? 0;

    private void SetTier(int tier, int level, double multiplier)
    {
        _tierText.Text = DynamicTexts.GetText("Blitz_Result_Tier").WithParam(tier + 1);
        _multiplierText.Text = BlitzBattlePage.FormatMultiplier(multiplier);
        _tierProgress.Value = level;
    }

    /// <summary>The next milestone for a score, with its prizes.</summary>
    private void SetMilestone(long score)
    {
        var index = BlitzMilestoneUtility.GetNextIndex(_event, score);
        if (index < Milestones.Count) SetMilestone(index, score);
        else
        {
            // Here index isn't below the count, so 0 means that there are no milestones at all: an
            // empty bar and no words. Otherwise all are reached and the bar is full.
            _milestoneProgress.Value = index > 0 ? 1 : 0;
            _milestoneText.Text = BlitzMilestoneUtility.GetName(index);
            _milestoneScoreText.Text = index > 0 ? FormatProgress(score, Required(index - 1)) : "";
            _nextMilestoneText.Text = index > 0 ? DynamicTexts.GetText("Blitz_Result_AllMilestonesCompleted") : "";
            RenderRewards([]);
        }
    }

    private void SetMilestone(int index, long score)
    {
        // Indexes start at 0, the names at 1.
        _milestoneText.Text = BlitzMilestoneUtility.GetName(index + 1);
        _nextMilestoneText.Text = BlitzMilestoneUtility.GetNextName(index + 1);
        UpdateMilestoneProgress(index, score);
        RenderRewards(Milestones[index]?.Rewards ?? []);
    }

    private void UpdateMilestoneProgress(int index, long score)
    {
        // A required score of 0, as Required gives for a null milestone, counts as full from a
        // score of 0 on, without dividing by it.
        var required = Required(index);
        // As full as the two numbers on it say, and as on the track's page.
        _milestoneProgress.Value = score < required ? (float)score / required : 1;
        _milestoneScoreText.Text = FormatProgress(score, required);
    }

    private void RenderRewards(IReadOnlyList<BankItem> rewards) => _rewardContent.Fill<ShortcutPrizeItem, BankItem>(Growth.MakeUseful(rewards), static (item, reward) => item.SetItemData(reward));

    /// <summary>
    /// Capped at what is required: 250 of 200 reads "200/200".
    /// </summary>
    private static string FormatProgress(long score, long required) => string.Create(CultureInfo.InvariantCulture, $"{Math.Min(score, required):N0}/{required:N0}");
}

public sealed class BlitzWinPage : BlitzResultPage
{
    private Button _btnNext = null!;
    private Label _scoreDiffText = null!;

    public override Button LeaveButton => _btnNext;

    protected override bool IsVictory => true;

    /// <summary>
    /// The three parts are for gains, losses and nothing: 1200 gives "+1,200", -50 gives "-50" and
    /// 0 gives "0".
    /// </summary>
    protected override void ShowPoints(long points) => _scoreDiffText.Text = points.ToString("+#,0;-#,0;0", CultureInfo.InvariantCulture);
}

/// <summary>
/// Points aren't shown here, as ShowPoints keeps its empty body from the base.
/// </summary>
public sealed class BlitzLosePage : BlitzResultPage
{
    private Button _btnContinue = null!;

    public override Button LeaveButton => _btnContinue;

    protected override bool IsVictory => false;
}

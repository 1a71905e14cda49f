/*
 * Lists a tournament's milestones and scrolls to the one towards which the player is working.
 * Render fills the rows and passes the claim callback down; a tap on a row's button hands the row
 * itself to that callback, which can read Index from it and let PlayClaimAsync show the tick.
 * Neither class claims anything itself.
 */
using System.Globalization;
using System.Numerics;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>All milestones of a tournament: first those that can be claimed, last those that were.</summary>
public sealed class BlitzMilestonesPanel : Component
{
    private Scroll _scrollRect = null!;
    private Column _content = null!;

    /// <param name="claim">Null where nothing can be claimed.</param>
    public void Render(IReadOnlyList<BlitzMilestoneDefinition?> milestones, long score, List<int> claimed, Action<BlitzMilestoneItem>? claim)
    {
        // The index is taken before nulls are dropped and rows sorted, because claimed holds
        // places in the event's own list. If the second of three is null, the others keep 0 and 2.
        var rows = milestones.Select(static (milestone, index) => (Definition: milestone!, Index: index)).Where(static row => row.Definition is not null).OrderBy(row => claimed.Contains(row.Index)).ToList();
        _content.Fill<BlitzMilestoneItem, (BlitzMilestoneDefinition Definition, int Index)>(rows, (item, row) => item.SetItemData(row.Index, row.Definition, score, claimed.Contains(row.Index), claim));
        // Finds the first row whose score isn't reached yet. If all are reached, FindIndex gives
        // -1, and the list goes to its top.
        ScrollToCurrentMilestone(Math.Max(0, rows.FindIndex(row => row.Definition.RequiredScore > score))).Go();
    }

    /// <summary>Once the rows have their places.</summary>
    private async Task ScrollToCurrentMilestone(int row)
    {
        await Frames.Next(Lifetime);
        if (_content.Object.Children.ElementAtOrDefault(row) is { } item) await _scrollRect.Center(Element.Of(item)!, 0);
    }
}

public sealed class BlitzMilestoneItem : Component
{
    private Label _titleText = null!, _progressText = null!;
    private Slider _progressSlider = null!;
    private SceneObject _claimableBackground = null!, _claimedButton = null!;
    private Button _claimButton = null!;
    private GameItemView[] _rewards = null!;
    private Action<BlitzMilestoneItem>? _claimCallback;

    /// <summary>Its place in the event's list.</summary>
    public int Index { get; private set; }

    public void SetItemData(int index, BlitzMilestoneDefinition definition, long score, bool isClaimed, Action<BlitzMilestoneItem>? claimCallback)
    {
        (Index, _claimCallback) = (index, claimCallback);
        var required = Math.Max(0, definition.RequiredScore);
        _titleText.Text = BlitzMilestoneUtility.GetName(index + 1);
        // The score shown stops at the target: 1,200 points for a milestone of 1,000 read as
        // 1,000/1,000.
        _progressText.Text = string.Create(CultureInfo.InvariantCulture, $"{Math.Clamp(score, 0, required):N0}/{required:N0}");
        _progressSlider.Value = required < 1 ? 1 : Math.Clamp((float)score / required, 0, 1);
        _progressSlider.FillTone = Stage.Views.Style.Tones[score >= required ? "leaf" : "turquoise"];
        // Needs the score, a callback and no earlier claim. A row that is merely out of reach
        // still shows its button, but unusable.
        var isClaimable = score >= required && claimCallback is not null && !isClaimed;
        (_claimableBackground.Shown, _claimButton.Usable) = (isClaimable, isClaimable);
        (_claimButton.Object.Shown, _claimedButton.Shown) = (!isClaimed, isClaimed);
        var rewards = Growth.MakeUseful(definition.Rewards);
        for (var slot = 0; slot < _rewards.Length; slot++)
        {
            var reward = rewards.At(slot);
            _rewards[slot].Object.Parent!.Shown = reward is not null;
            if (reward is not null) _rewards[slot].SetItemData(reward);
        }
    }

    /// <summary>The tick is seen here, before the row goes down to the others.</summary>
    public async Task PlayClaimAsync(CancellationToken token)
    {
        (_claimButton.Object.Shown, _claimedButton.Shown) = (false, true);
        // The tick swells to 1.4 times its size in 0.12 seconds and settles back in 0.2. The pause
        // after it keeps the caller waiting another half second, so the tick can be seen before
        // the list is sorted anew.
        await new Sequence(this)
            .ScaleTo(0, 0.12, _claimedButton, new Vector2(1.4f), Ease.CubicOut)
            .ScaleTo(0.12, 0.2, _claimedButton, Vector2.One, Ease.BackOut)
            .Play().With(token);
        await Clock.Frame.Delay(0.5, token);
    }

    protected override void Created() => _claimButton.Tapped += () => _claimCallback?.Invoke(this);
}

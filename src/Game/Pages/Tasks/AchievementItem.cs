/*
 * Shows one achievement as a row of the list and passes its taps on to callbacks. SetStatus fills
 * the row and has to run before KeepFree, which reads the stored Status and alone decides whether
 * «Go» is there and answers. The page calls KeepFree after each filling, and on every update while
 * it still remembers where a claim was tapped. It awaits the two animations before it fills the
 * list again.
 */
using System.Globalization;
using System.Numerics;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>One achievement: how far the player is with its next step, and what that gives.</summary>
public sealed class AchievementItem : Component
{
    private const double PunchTime = 0.16, CollapseTime = 0.3;
    private const float Margin = 12;

    private Box _panel = null!;
    private Label _txtDescription = null!, _txtProgress = null!;
    private Slider _progressBar = null!;
    private GameItemView[] _rewards = null!;
    private Button _btnGo = null!, _btnClaim = null!;
    private Action? _claimCallback, _goCallback;

    public AchievementStatus Status { get; private set; } = null!;

    public Button ClaimButton => _btnClaim;

    /// <summary>
    /// A target below 1 gives 0 instead of a division by zero. 3 of 4 gives 0.75, and 9 of 4 stays
    /// at 1. The page also sorts by this.
    /// </summary>
    public static float RatioOf(AchievementStatus status) => status.Target < 1 ? 0 : Math.Clamp(status.Progress / (float)status.Target, 0, 1);

    public void SetStatus(AchievementStatus status, Action claim, Action go)
    {
        (Status, _claimCallback, _goCallback) = (status, claim, go);
        _txtDescription.Text = DynamicTexts.GetText<AchievementData>(status.Id!, "Achievement_$_Desc").WithParam(Grouped(status.Target));
        // Progress past the target is cut off: 12 of 10 reads "10/10".
        _txtProgress.Text = $"{Grouped(Math.Min(status.Progress, status.Target))}/{Grouped(status.Target)}";
        _progressBar.FillTone = Stage.Views.Style.Tones[status.IsClaimable ? "leaf" : "turquoise"];
        _progressBar.SetSilently(RatioOf(status));
        // The row has a fixed number of places. Those without a reward are hidden with their
        // parent, and rewards beyond the last place aren't shown.
        for (var i = 0; i < _rewards.Length; i++)
        {
            var reward = status.Rewards?.ElementAtOrDefault(i);
            _rewards[i].Object.Parent!.Shown = reward is not null;
            if (reward is not null) _rewards[i].SetItemData(reward);
        }
        _panel.Look = Stage.Views.Style.Looks[status.IsClaimable ? "achievement-ready" : "achievement"];
        _btnClaim.Object.Shown = status.IsClaimable;
    }

    /// <summary>«Go» leads away: where he has just claimed it doesn't come, and what has slid under his finger doesn't answer yet.</summary>
    /// <param name="finger">In pixels; null where nobody has claimed.</param>
    /// <param name="isClaimed">Whether he has taken a step of this one since he came.</param>
    public void KeepFree(Vector2? finger, bool isClaimed)
    {
        _btnGo.Object.Shown = !Status.IsClaimable && !isClaimed && Errands.LeadsSomewhere(Status.Metric);
        // Without a finger it answers. Otherwise the finger must be outside the button, widened by
        // the margin, on at least one axis: at a width of 100, more than 62 from the middle
        // sideways is enough.
        _btnGo.Usable = finger is not { } place || Vector2.Abs(_btnGo.Object.FromScreen(place)) is var way && (way.X > _btnGo.Size.X / 2 + Margin || way.Y > _btnGo.Size.Y / 2 + Margin);
    }

    public async Task PlayClaimAsync(CancellationToken token) => await new Sequence(this)
        .ScaleTo(0, PunchTime, Object, new Vector2(1.05f), Ease.CubicOut)
        .ScaleTo(PunchTime, PunchTime, Object, Vector2.One, Ease.BackOut)
        .Play().With(token);

    /// <summary>It had its last step.</summary>
    public async Task PlayCollapseAsync(CancellationToken token) => await new Sequence(this)
        .FadeTo(0, CollapseTime, Object, 0)
        .ScaleTo(0, CollapseTime, Object, new Vector2(0.9f), Ease.CubicOut)
        .Play().With(token);

    protected override void Created()
    {
        // The callback is looked up at the tap, so wiring once serves every later SetStatus.
        _btnClaim.Tapped += () => _claimCallback?.Invoke();
        _btnGo.Tapped += () => _goCallback?.Invoke();
    }

    private static string Grouped(long number) => number.ToString("N0", CultureInfo.InvariantCulture);
}

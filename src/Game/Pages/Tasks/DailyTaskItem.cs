/*
 * Shows one mission as a slip in the list that DailyTaskPage fills. SetItemData must come first,
 * since State and Task have no value before it; it stores the state and callback, redraws the slip
 * and leaves it unselected. A tap only calls back to the page, which then sets the selection on
 * its slips through SetSelectState.
 */
using System.Globalization;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>A slip on the notice board: what there is to do, how far it is, and what it gives. The chosen one is drawn out a little.</summary>
public sealed class DailyTaskItem : Component
{
    private const double MoveTime = 0.15;
    private const float SelectedXPos = -74, NormalXPos = 0, NearlyDone = 0.5f, Paid = 0.4f;

    private Button _btnSelect = null!;
    private Label _txtTitle = null!, _txtDescription = null!, _txtProgress = null!, _txtNote = null!;
    private Slider _progress = null!;
    private SceneObject _tickObj = null!, _lock = null!, _note = null!;
    private Image _asker = null!;
    private GameItemView[] _rewards = null!;
    private Action? _selectCallback;
    private Tween? _move;

    public DailyMissionItemState State { get; private set; } = null!;

    public Button SelectButton => _btnSelect;

    public DailyTask Task => State.Task!;

    /// <summary>It comes when those are done that are there now.</summary>
    public bool IsAhead { get; private set; }

    public void SetItemData(DailyMissionItemState state, bool isAhead, Action select)
    {
        (State, IsAhead, _selectCallback) = (state, isAhead, select);
        (_txtTitle.Text, _txtDescription.Text) = (Task.Title, Task.Description);
        _asker.Art = Asker.HeadOf(Task.Type);
        ShowProgress();
        ShowRewards();
        SetSelectState(false);
    }

    public void SetSelectState(bool selected)
    {
        // The first match wins: a finished, unclaimed task keeps its done look even when chosen,
        // and a claimed one stays plain, so there only the shift in position shows the choice.
        _btnSelect.Look = Stage.Views.Style.Looks[State switch
        {
            _ when IsAhead => "task-ahead",
            { IsCompleted: true, IsClaimed: false } => "task-done",
            { IsCompleted: false } when selected => "task-chosen",
            _ => "task",
        }];
        // Stopped first so that two tweens don't pull at X; the new one starts from wherever the
        // button is now.
        _move?.Stop();
        _move = this.Tween(static (item, x) => item._btnSelect.X = x, _btnSelect.X, selected ? SelectedXPos : NormalXPos, MoveTime, Ease.CubicOut);
    }

    protected override void Created() => _btnSelect.Tapped += () => _selectCallback?.Invoke();

    /// <summary>A bar, or in words why there is none.</summary>
    private void ShowProgress()
    {
        // An obstacle is named before the wait for other tasks; only a null note lets the bar
        // show.
        var note = State switch
        {
            { IsClaimed: true } => DynamicTexts.GetText("DailyTask_Claimed"),
            { IsCompleted: true } => DynamicTexts.GetText("DailyTask_Done"),
            _ => Errands.FindObstacle(Task.Type) ?? (IsAhead ? DynamicTexts.GetText("DailyTask_Ahead") : null),
        };
        (_note.Shown, _progress.Object.Shown) = (note is not null, note is null);
        (_tickObj.Shown, _lock.Shown) = (State.IsCompleted, !State.IsCompleted);
        _txtNote.Text = note ?? "";
        // At least 1 as divisor, so a target of 0 can't divide by zero. Progress 3 of 5 gives 0.6
        // and saffron, 2 of 5 gives 0.4 and turquoise.
        var share = Math.Clamp((float)State.Progress / Math.Max(1, Task.Value), 0, 1);
        _txtProgress.Text = string.Create(CultureInfo.InvariantCulture, $"{Math.Min(State.Progress, Task.Value):N0}/{Task.Value:N0}");
        _progress.FillTone = Stage.Views.Style.Tones[share >= NearlyDone ? "saffron" : "turquoise"];
        _progress.SetSilently(share);
    }

    /// <summary>The dearest ones, as many as there is room for.</summary>
    private void ShowRewards()
    {
        // False sorts before true, so XP comes last and is the first to drop out when there are
        // more rewards than views.
        var rewards = Growth.MakeUseful(Task.Rewards).OrderBy(static reward => reward.Id == BankItemId.XP).ThenBy(static reward => GameItemView.RankOf(reward.Id)).ToList();
        for (var i = 0; i < _rewards.Length; i++)
        {
            var place = _rewards[i].Object.Parent!;
            (place.Shown, place.Opacity) = (i < rewards.Count, State.IsClaimed ? Paid : 1);
            if (i < rewards.Count) _rewards[i].SetItemData(rewards[i]);
        }
    }
}

namespace Cowbell.Game.Pages.Tasks;

/// <summary>A slip on the notice board: what there is to do. The chosen one is drawn out a little.</summary>
public sealed class DailyTaskItem : Component
{
    private const double MoveTime = 0.15;
    private const float SelectedXPos = -74, NormalXPos = 0;

    private Button _btnSelect = null!;
    private Label _txtTitle = null!, _txtDescription = null!, _txtProgress = null!;
    private SceneObject _tickObj = null!, _lock = null!;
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
        _txtProgress.Text = $"{Math.Min(state.Progress, Task.Value)}/{Task.Value}";
        var isShut = isAhead || !Errands.IsOpen(Task.Type);
        (_txtProgress.Object.Shown, _lock.Shown) = (!state.IsCompleted && !isShut, !state.IsCompleted && isShut);
        _tickObj.Shown = state.IsCompleted;
        SetSelectState(false);
    }

    public void SetSelectState(bool selected)
    {
        _btnSelect.Look = Stage.Views.Style.Looks[State switch
        {
            _ when IsAhead => "task-ahead",
            { IsCompleted: true, IsClaimed: false } => "task-done",
            { IsCompleted: false } when selected => "task-chosen",
            _ => "task",
        }];
        _move?.Stop();
        _move = this.Tween(static (item, x) => item._btnSelect.X = x, _btnSelect.X, selected ? SelectedXPos : NormalXPos, MoveTime, Ease.CubicOut);
    }

    protected override void Created() => _btnSelect.Tapped += () => _selectCallback?.Invoke();
}

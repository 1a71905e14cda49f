using System.Numerics;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Gifts;

/// <summary>A day in a calendar of gifts: taken, to be taken now, or still to come.</summary>
public sealed class RewardItem : Component
{
    private const double TickTime = 0.4, LookTime = 0.2;
    private const float TickStart = 1.5f;

    private GameItemView _item = null!;
    private SceneObject _normalPanel = null!, _activePanel = null!, _passedPanel = null!, _arrowObj = null!, _tickObj = null!;
    private Label _txtDay = null!;

    /// <param name="itemDay">Counted from 1, as the current one is.</param>
    /// <param name="currentDay">The day whose gift waits, or was taken today.</param>
    public void SetItem(BankItem reward, int itemDay, int currentDay, DailyRewardState state)
    {
        _item.SetItemData(reward);
        _arrowObj.Shown = true;
        _txtDay.Text = DynamicTexts.GetText("DayNo_Title").WithParam(itemDay);
        var isToday = itemDay == currentDay;
        Show(isTaken: itemDay < currentDay || (isToday && state == DailyRewardState.AlreadyClaimed), isWaiting: isToday && state == DailyRewardState.Claimable);
    }

    /// <summary>The next day doesn't stand beside it.</summary>
    public void DisableArrow() => _arrowObj.Shown = false;

    /// <summary>Ticks it off.</summary>
    public async Task PlayClaimAnimationAsync(CancellationToken token)
    {
        Show(isTaken: true, isWaiting: false);
        (_tickObj.Scale, _tickObj.Opacity) = (new Vector2(TickStart), 0);
        await new Sequence(this)
            .FadeTo(0, TickTime, _tickObj, 1)
            .ScaleTo(0, TickTime, _tickObj, Vector2.One, Ease.BackOut)
            .Play().With(token);
        await Clock.Frame.Delay(LookTime, token);
    }

    private void Show(bool isTaken, bool isWaiting)
    {
        (_passedPanel.Shown, _activePanel.Shown, _normalPanel.Shown) = (isTaken, isWaiting, !isTaken && !isWaiting);
        _tickObj.Shown = isTaken;
        _item.Object.Opacity = isTaken ? 0.4f : 1;
        _txtDay.Color = isWaiting ? new Hue(TextColors.Plum) : null;
    }
}

/*
 * Show fills the panel from one result and keeps it, while the button is wired once and reads
 * whichever result is kept when it is tapped.
 */
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>How the battle ended, in plain words and stars.</summary>
public sealed class BattleResultPanel : Component
{
    private Label _txtWon = null!, _txtLost = null!;
    private Row _starLayout = null!;
    private Button _btnNext = null!;
    private FinishGamePopUpData? _result;

    public void Show(FinishGamePopUpData result)
    {
        _result = result;
        _txtWon.Object.Shown = result.State == GameResultState.Win;
        _txtLost.Object.Shown = result.State != GameResultState.Win;
        // With a StarCount of 2, a win passes true for stars 0 and 1 and false for 2; any other
        // state passes false for all three.
        _starLayout.Fill<CharacterStarItem, int>(Enumerable.Range(0, 3), (star, index) => star.SetData(result.State == GameResultState.Win && index < result.StarCount));
        Object.Shown = true;
    }

    protected override void Created() => _btnNext.Tapped += () => _result?.BackAction?.Invoke();
}

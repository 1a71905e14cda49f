using System.Globalization;

namespace Cowbell.Game.Pages.Tower;

public sealed record FinishTowerPopUpData(int CollectedStars, int TotalStars);

/// <summary>The player stands on the roof. From there the way leads down to the map.</summary>
public sealed class FinishTowerPopUp : UIView<FinishTowerPopUpData>
{
    private Label _txtStars = null!;
    private Button _btnContinue = null!;

    public override void Init() => _txtStars.Text = string.Create(CultureInfo.InvariantCulture, $"x{Data.CollectedStars}");

    public override void RequestNavigateBack() => Actions.Run(NavigateToMap).Go();

    protected override void Created() => _btnContinue.Runs(NavigateToMap, Actions);

    private static Task NavigateToMap() => NavigationController.Instance.NavigateBack(2);
}

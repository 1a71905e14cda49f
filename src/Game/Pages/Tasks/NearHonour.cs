using System.Globalization;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>On the notice board, below the tasks: the honour that the player has nearly reached, or can claim.</summary>
public sealed class NearHonour : Component
{
    private Button _button = null!;
    private Label _txtDescription = null!, _txtProgress = null!;
    private Slider _bar = null!;

    /// <summary>Shows which one it is, if any was begun.</summary>
    public void Show()
    {
        var nearest = AchievementController.Instance.Achievements.Where(static honour => honour is { IsCompleted: false, Progress: > 0 }).MaxBy(AchievementItem.RatioOf);
        Object.Shown = nearest is not null && Door.To(UIViewName.AchievementPage).IsOpen;
        // It hangs below all tasks.
        Object.Index = int.MaxValue;
        if (nearest is null) return;
        _txtDescription.Text = DynamicTexts.GetText<AchievementData>(nearest.Id!, "Achievement_$_Desc").WithParam(nearest.Target.ToString("N0", CultureInfo.InvariantCulture));
        _txtProgress.Text = string.Create(CultureInfo.InvariantCulture, $"{Math.Min(nearest.Progress, nearest.Target):N0}/{nearest.Target:N0}");
        _bar.FillTone = Stage.Views.Style.Tones[nearest.IsClaimable ? "leaf" : "turquoise"];
        _bar.SetSilently(AchievementItem.RatioOf(nearest));
    }

    protected override void Created() => _button.Tapped += static () => Door.To(UIViewName.AchievementPage).Enter();
}

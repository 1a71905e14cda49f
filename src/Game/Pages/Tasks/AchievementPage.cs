using Cowbell.Game.App.Audio;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The hall of fame: every achievement that still has a step to go. What can be claimed stands first, then what is nearly reached.</summary>
public sealed class AchievementPage : UIView
{
    private readonly AudioPlayer _claimSFX = new(new SoundName("chest-open"));
    private Scroll _scrollRect = null!;
    private Column _itemLayout = null!;
    private SceneObject _emptyPanel = null!;

    public override void Init()
    {
        _emptyPanel.Shown = false;
        Load(Showing).Go();
    }

    private async Task Load(CancellationToken showing)
    {
        var isLoaded = await AchievementController.Instance.RefreshAsync(CallType.ForceRetryCancel);
        if (showing.IsCancellationRequested) return;
        if (!isLoaded)
        {
            await NavigationController.Instance.NavigateBackFrom(this);
            return;
        }
        ShowAchievements();
        _scrollRect.Position = 0;
    }

    private void ShowAchievements()
    {
        var open = AchievementController.Instance.Achievements.Where(static achievement => !achievement.IsCompleted)
            .OrderByDescending(static achievement => achievement.IsClaimable).ThenByDescending(AchievementItem.RatioOf).ToList();
        _itemLayout.Fill<AchievementItem, AchievementStatus>(open, (item, status) => item.SetStatus(status, () => Actions.Run(() => Claim(item)).Go()));
        _emptyPanel.Shown = open.Count == 0;
    }

    private async Task Claim(AchievementItem item)
    {
        var showing = Showing;
        var reply = await AchievementController.Instance.ClaimAsync(item.Status.Id!);
        if (showing.IsCancellationRequested) return;
        if (reply is null)
        {
            // Perhaps it was claimed, and only the answer got lost.
            if (await AchievementController.Instance.RefreshAsync(CallType.NonForceCancel) && !showing.IsCancellationRequested) ShowAchievements();
            return;
        }
        _claimSFX.Play();
        AudioManager.DuckMusic(-6, showing);
        await item.PlayClaimAsync(showing);
        if (reply.Achievement is not { IsCompleted: false }) await item.PlayCollapseAsync(showing);
        ShowAchievements();
        LevelUpController.ShowLevelUpPopUp();
    }
}

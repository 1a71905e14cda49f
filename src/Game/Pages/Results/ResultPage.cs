using Cowbell.Game.App.Audio;
using Cowbell.Game.BattleView;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Pages.Results;

/// <summary>What is seen after a battle, of whatever kind it was.</summary>
public abstract class ResultPage<TData> : UIView<TData> where TData : class
{
    private Button? _btnTasks;

    /// <summary>Whether the player can go now, and nobody leads him elsewhere.</summary>
    protected virtual bool OffersTasks => true;

    /// <summary>From every victory a way leads to the prizes of finished tasks, as long as some wait.</summary>
    protected virtual Task GoToTasks() => NavigationController.Instance.NavigateToViewAsync(UIViewName.DailyTaskPage, clearStack: true);

    protected override void Created()
    {
        base.Created();
        if (_btnTasks is null) return;
        _btnTasks.Text = DynamicTexts.GetText("Victory_ToTasks");
        _btnTasks.Runs(GoToTasks, Actions);
    }

    protected override void Update()
    {
        base.Update();
        if (_btnTasks is not null) _btnTasks.Object.Shown = OffersTasks && DailyMissionController.ClaimableCount > 0;
    }

    /// <summary>Nobody of the battle speaks on, and the music tells how it went.</summary>
    /// <param name="isWon">Null where nobody has.</param>
    /// <param name="isCheered">The player has just seen the victory.</param>
    protected static void Announce(bool? isWon, bool isCheered = false)
    {
        DialogController.TryGetInstance?.DisposeAllDialogs();
        if (isWon is not { } won) return;
        AudioManager.Instance.PlayMusic(won ? "victory" : "defeat");
        if (won && isCheered) Sounds.Instance.Play("cheer", new() { Delay = MusicChanges.BeforeResult });
    }

    /// <summary>Who has fought; his strongest, where nobody knows any more.</summary>
    protected static IEnumerable<CharacterData> GetTeam(FinishGamePopUpData battle) => battle.Team.Count > 0 ? battle.Team : FigureGroup.Strongest;
}

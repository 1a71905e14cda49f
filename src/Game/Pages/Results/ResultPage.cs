using Cowbell.Game.App.Audio;
using Cowbell.Game.BattleView;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Pages.Results;

/// <summary>What is seen after a battle, of whatever kind it was.</summary>
public abstract class ResultPage<TData> : UIView<TData> where TData : class
{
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

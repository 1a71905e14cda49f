using Cowbell.Game.App.Hud;
using Cowbell.Game.Pages.Orbs.Machine;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs;

// From the server's answer until the player has everything in his hands.
public sealed partial class OrbChamberPage
{
    private const int MostColumns = 7;
    private const float PadRevealInterval = 0.3f;
    private const double RewardPopUpDelay = 0.8, PopTime = 0.35;

    private OrbMachineView _machine = null!;
    private SceneObject _resultPanel = null!, _summaryPanel = null!;
    private Label _txtResultTitle = null!;
    private Scroll _rewardArea = null!;
    private Grid _rewardLayout = null!;
    private Button _btnContinue = null!;

    /// <summary>What came out of a gift. The player has it already, so nobody needs to know whether he has seen it.</summary>
    private OrbOperationResult? _gift;

    /// <summary>The opening whose prizes lie on the pads or in the list, and the one that the player is asked to take.</summary>
    private string? _revealedOperation, _shownOperation;

    private OrbOperationResult? Result => _gift ?? Orbs.PendingResult;

    private bool IsResultShown => Result is { } result && result.OperationId == _shownOperation;

    /// <summary>One orb is shown on the machine, many in a list.</summary>
    private static bool IsSingle(OrbOperationResult result) => result is { Count: 1, Pillars.Count: > 0 };

    /// <summary>Everything that came out, in the order of the places from which it came.</summary>
    public static List<BankItem> GetOrderedRewards(OrbOperationResult result)
    {
        var order = result.Pillars.SelectMany(static pillar => pillar).Select(static outcome => outcome.Id).Distinct().ToList();
        return [.. result.Rewards.OrderBy(reward => order.IndexOf(reward.Id) is >= 0 and var place ? place : int.MaxValue)];
    }

    /// <param name="blocks">Let go as soon as all of it lies there: whoever has seen it may leave.</param>
    private async Task PresentSingle(IDisposable blocks, CancellationToken showing)
    {
        var end = RevealRewards(Result!);
        if (!GivesByItself)
        {
            await Clock.Game.Until(Clock.Ticks(end), showing);
            blocks.Dispose();
            _mayLeave = true;
        }
        await _machine.PlayOpenAsync(showing);
        await Clock.Game.Until(Clock.Ticks(end + RewardPopUpDelay), showing);
        _mayLeave = false;
        ShowResult();
    }

    /// <summary>Asks the player to take what came out, once for each opening.</summary>
    private void ShowResult()
    {
        if (Result is not { } result || result.OperationId == _shownOperation) return;
        _shownOperation = result.OperationId;
        _summaryPanel.Shown = !IsSingle(result);
        _txtResultTitle.Text = DynamicTexts.GetText("OrbChamber_ResultCount").WithParams(Number(result.Count));
        if (result.OperationId != _revealedOperation) RevealRewards(result);
        Render();
        _btnContinue.Object.Tween(static (button, scale) => button.Scale = new(scale), 0.6f, 1, PopTime, Ease.BackOut);
    }

    /// <returns>When the last one lies still.</returns>
    private double RevealRewards(OrbOperationResult result)
    {
        ClearRewards();
        _revealedOperation = result.OperationId;
        var end = Clock.Game.Time;
        if (!IsSingle(result))
        {
            var rewards = GetOrderedRewards(result);
            _rewardLayout.Columns = Math.Clamp(rewards.Count, 1, MostColumns);
            _rewardLayout.Fill<GameItemView, BankItem>(rewards, static (item, reward) => item.SetItemData(reward));
            _rewardArea.Position = 0;
            return end;
        }
        var delay = -PadRevealInterval;
        foreach (var (pad, pillar) in _machine.Pads.Zip(result.Pillars))
        {
            pad.RewardLayout.Fill<GameItemView, OrbOutcome>(pillar, static (item, outcome) => item.SetItemData(new BankItem(outcome.Id!, outcome.Value)));
            delay = Math.Max(_machine.GetPipeDelay(_machine.Pads.Index().First(entry => entry.Item == pad).Index), delay + PadRevealInterval);
            pad.Reveal(delay);
            end = Math.Max(end, Clock.Game.Time + delay + pad.RevealDuration);
        }
        return end;
    }

    private async Task Collect(CancellationToken showing)
    {
        if (Result is not { OperationId: { } operation } result) return;
        var isSingle = IsSingle(result);
        if (isSingle) await _machine.GatherAsync(showing);
        HudController.Instance.HideGains(false);
        // What lay on the pads he has seen.
        if (!isSingle) await Navigation.VisitAsync(UIViewName.OrbRewardPopUp, new OrbRewardPopUpData(GetOrderedRewards(result), result.Count > 1), showing);
        // The eye comes back from the pads, and the controls with it.
        _machine.PlayIdle();
        if (_gift is not null) _gift = null;
        else if (!await Insist(() => Orbs.AcknowledgeAsync(operation), showing))
        {
            if (!showing.IsCancellationRequested) ShowError(Orbs.LastError);
            return;
        }
        if (showing.IsCancellationRequested) return;
        (_shownOperation, _revealedOperation) = (null, null);
        ClearRewards();
    }

    private void ClearRewards()
    {
        foreach (var reward in _rewardLayout.Object.Children.ToArray()) reward.Destroy();
        foreach (var pad in _machine.Pads) pad.Clear();
    }
}

/*
 * Takes the player's wish to open orbs through count, checks and price to an order, and then to
 * the prizes or an explanation. OpenBulk settles how many and hands over to RequestOpen, which
 * branches to OpenSingle or OpenMany. Popups and orders are awaited, so the payment method and
 * definition version are noted beforehand, compared again afterwards and sent along with the
 * order. The showing token ends the waiting when the page is left.
 */
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Orbs.Machine;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Orbs;

// From the wish to the server's answer.
public sealed partial class OrbChamberPage
{
    private const double TimeToLook = 1.2;

    /// <summary>
    /// Read afresh at each use, so comparing it with a copy taken earlier tells whether the
    /// definitions have changed.
    /// </summary>
    private static ulong DefinitionVersion => OrbDefinition.Instance.Version;

    /// <summary>Up to ten are opened at once; of more the player says how many.</summary>
    private async Task OpenBulk(CancellationToken showing)
    {
        if (_orb is not { IsAvailableInSupply: true } orb) return;
        var (most, seen) = (orb.AffordableCount, (orb.PaymentMethod, DefinitionVersion));
        if (most > MostWithoutChoice)
        {
            var counts = Services.Orbs.OrbController.GetBatchCounts(most);
            var choice = new TaskCompletionSource<object?>();
            var question = new OrbCountPopUpData(orb, counts[0], counts[^1], orb.SelectedCost!);
            // If the popup doesn't open, nothing would ever complete the choice, so it ends here
            // instead of waiting.
            if (!await Navigation.NavigateToViewAsync(UIViewName.OrbCountPopUp, question, callback: choice.SetResult)) return;
            // An answer that isn't a number counts as no choice, and nothing is ordered.
            if (await choice.Task.WaitAsync(showing) is not int chosen) return;
            most = chosen;
        }
        // The count was worked out for the payment method and version seen at the start. If
        // version 7 became 8 while the popup was open, the player is told and nothing is ordered.
        if (seen != (_orb?.PaymentMethod, DefinitionVersion)) ShowStatus(DynamicTexts.GetText("OrbChamber_Changed"));
        else await RequestOpen(most, showing);
    }

    private async Task RequestOpen(int count, CancellationToken showing)
    {
        // A result that is still there blocks a further opening, and so does a locked orb.
        if (_orb is not { IsLocked: false } orb || Result is not null) return;
        if (count < 1 || count > AffordableCount)
        {
            if (!IsTimed) ShowShortage(orb);
            return;
        }
        var (method, version) = (PaymentMethod, DefinitionVersion);
        // Only payment in currency is asked about; other methods go straight on to the order.
        if (method == OrbPayment.Currency && !await Confirm(orb, count, showing)) return;
        // While he was thinking it may have changed.
        if (method != PaymentMethod || version != DefinitionVersion || count > AffordableCount) ShowStatus(DynamicTexts.GetText("OrbChamber_Changed"));
        else if (count > 1) await OpenMany(orb, count, method, version, showing);
        else await OpenSingle(orb, method, version, showing);
    }

    private static Task<bool> Confirm(OrbData orb, int count, CancellationToken showing)
    {
        var price = orb.SelectedCost!;
        // The question names the whole price: 3 orbs at 250 each are shown as 750.
        return NoticePopUp.Instance.Ask(DynamicTexts.GetText("OrbChamber_ConfirmCost").WithParams(Number(count), orb.Title, Number(count * price.Value), NameOf(price.Id)), showing);
    }

    private async Task OpenSingle(OrbData orb, string method, ulong version, CancellationToken showing)
    {
        var isOpened = false;
        // Input stays blocked through the order and the showing of the prizes, and is given back
        // before collecting or explaining a failure.
        using (var blocks = OverlayScreen.Instance.Block(showing))
        {
            HudController.Instance.HideGains(true);
            _machine.PlayActive();
            // The controls get their time to leave before the server is asked, while the machine
            // is already closing.
            await Clock.Game.Delay(_machine.Effects.ControlsDuration, showing);
            isOpened = await (orb.IsGift ? OpenGift(orb) : Orbs.OpenAsync(orb.Id, 1, method, version));
            showing.ThrowIfCancellationRequested();
            if (isOpened)
            {
                ShowStatus(null);
                await PresentSingle(blocks, showing);
                if (GivesByItself) await Clock.Game.Delay(TimeToLook, showing);
            }
        }
        if (isOpened)
        {
            if (GivesByItself) await Collect(showing);
            return;
        }
        // A failed order takes back what was done ahead of the answer: the hidden gains and the
        // closed machine.
        HudController.Instance.HideGains(false);
        _machine.PlayIdle();
        // The desk has said why a gift stays closed.
        if (!orb.IsGift) await ExplainFailure(orb, showing);
    }

    private async Task<bool> OpenGift(OrbData orb)
    {
        if (await Orders.Send(RemoteCalls.OpenOrb, new ChestRequest(orb.Id), new OrderTerms { Price = [orb.Cost!], IsAutomatic = true }) is not { IsSuccessful: true, Result: { } reply }) return false;
        var prizes = reply.Currencies ?? [];
        // The reply is put into the same form as a bought orb's result, so that it can be
        // presented alike. Each pillar holds one prize and there are no more pillars than pads: of
        // five prizes on three pads, three get a pillar, but Rewards keeps all five.
        _gift = new OrbOperationResult
        {
            OperationId = Guid.NewGuid().ToString(), OrbId = orb.Id, Count = 1, Rewards = prizes,
            Pillars = [.. prizes.Take(_machine.Pads.Count).Select(static prize => new List<OrbOutcome> { new() { Id = prize.Id, Value = prize.Value } })],
        };
        return true;
    }

    /// <summary>The popup counts down, and the player can still change his mind; then it orders.</summary>
    private async Task OpenMany(OrbData orb, int count, string method, ulong version, CancellationToken showing)
    {
        // Completed either by the popup's callback or by a failed order, whichever comes first;
        // TrySetResult lets the later one pass without an exception.
        var outcome = new TaskCompletionSource<object?>();
        var opening = new OrbOpeningPopUpData(orb, count, async () =>
        {
            var isOpened = !showing.IsCancellationRequested && await Orbs.OpenAsync(orb.Id, count, method, version);
            // A failure must complete the outcome itself, or the wait below would last until the
            // popup answers.
            if (!isOpened) outcome.TrySetResult(null);
            return isOpened;
        });
        if (!await Navigation.NavigateToViewAsync(UIViewName.OrbOpeningPopUp, opening, callback: result => outcome.TrySetResult(result))) return;
        var result = await outcome.Task.WaitAsync(showing);
        if (result is OrbOpeningResult.Cancelled) return;
        // The popup may have closed by itself, so it is only left when it is still the current
        // view.
        if (Navigation.CurrentView is OrbOpeningPopUp popUp) await Navigation.NavigateBackFrom(popUp);
        if (showing.IsCancellationRequested) return;
        if (result is not OrbOpeningResult.Completed)
        {
            await ExplainFailure(orb, showing);
            return;
        }
        ShowStatus(null);
        ShowResult();
        await GiftWhirl.Play(_rewardLayout, _machine.Object.ScreenPlace, gift => _machine.Tubes.Any(tube => tube.IsRare(gift.Data!.Id)), showing);
        await Clock.Game.Delay(TimeToLook, showing);
        await Collect(showing);
    }

    private async Task ExplainFailure(OrbData orb, CancellationToken showing)
    {
        // Taken before the refresh below, so that the error shown is the one from this order.
        var failure = Orbs.LastError;
        // Without a refusal it is unclear whether the order went through, so the connection is
        // restored and the outcome settled instead of showing an error. A refusal, or no error at
        // all, goes on to the refresh.
        if (failure is { IsRefusal: false } && !showing.IsCancellationRequested && await SocketManager.Instance.Restore(silent: false, showing))
        {
            // What he ordered may have been done.
            await Settle(showing);
            return;
        }
        await Orbs.RefreshAsync();
        if (showing.IsCancellationRequested) return;
        // The server may have told of new definitions.
        SetOrb(orb.Id);
        ShowError(failure);
        // The shortage is offered only when no result is pending and the page isn't timed, and
        // with the price of the orb as it was just set again.
        if (failure?.RichMessage?.Key == ErrorKeys.NotEnoughCurrency && Orbs.PendingResult is null && !IsTimed) ShowShortage(_orb!);
        ShowResult();
    }

    private static void ShowShortage(OrbData orb)
    {
        var price = orb.SelectedCost;
        NoticePopUp.Instance.NewPopUp().WithContent(DynamicTexts.GetText("OrbChamber_Insufficient"))
            .WithButton(DynamicTexts.GetText("OrbChamber_Cancel"), null, NoticePopUpButtonType.Cancel)
            .WithButton(DynamicTexts.GetText("OrbChamber_Find"), () => ItemFinder.Find(price!), NoticePopUpButtonType.Confirm);
    }
}

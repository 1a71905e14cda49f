using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>The player's letters. Each is there until it expires, and its prizes with it.</summary>
internal static class Inbox
{
    private const int LongestPage = 100;
    private const int AtOnce = 30;

    public static void AddTo(CallTable calls)
    {
        calls.Read(RemoteCalls.GetInbox, Get);
        calls.Change(RemoteCalls.ReadInbox, Read);
        calls.Change(RemoteCalls.ClaimInbox, Claim);
    }

    public static void AddTo(Agenda agenda) => agenda.AtDaysEnd("letters", (store, due, _) => store.Letters.Clear(due, AtOnce) ? 0 : null);

    public static InboxListResponse Get(Player player, InboxListRequest request, IOtherPlayers others)
    {
        var most = Math.Clamp(request.Limit, 1, LongestPage);
        // One more than the page holds tells whether there are others.
        var letters = others.Letters.Before(request.Cursor ?? "", player.Id, DateTimePro.UnixNow, most + 1);
        return new InboxListResponse
        {
            Messages = [.. letters.Take(most).Where(Concerns)], ServerTime = DateTimePro.UnixNow, NextCursor = letters.Count > most ? letters[most - 1].Id : null,
        };
    }

    /// <summary>The village's tale goes on from week to week, counted by the days on which the player was there: whoever was away misses nothing.</summary>
    public static void GoOnWithTale(Player player, IOtherPlayers others)
    {
        var (config, visits) = (InboxConfig.Instance, player.Record.Visits);
        if (visits.TaleLetters >= config.Tale.Count || visits.Days < (visits.TaleLetters == 0 ? config.TaleBegins : visits.TaleDay + config.TaleGoesOn)) return;
        others.Send(player.Id, config.Tale[visits.TaleLetters]);
        (visits.TaleLetters, visits.TaleDay) = (visits.TaleLetters + 1, visits.Days);
    }

    /// <summary>Nobody reads news of a place that is still closed to him.</summary>
    private static bool Concerns(InboxMessageData letter) => letter.Resources is not null || letter.ButtonType switch
    {
        InboxButtonType.Arena => ArenaDefinition.Instance.IsUnlocked(),
        InboxButtonType.Blitz => BlitzDefinition.Instance.IsUnlocked(),
        _ => true,
    };

    /// <summary>One whose prizes still wait stays as it is: nobody shall overlook them.</summary>
    public static InboxMessageData Read(Player player, InboxMessageRequest request, IOtherPlayers others)
    {
        var letter = Find(player, request, others);
        if (letter.ReadAt != 0 || letter.TransactionState == InboxTransactionState.Pending) return letter;
        letter = letter with { ReadAt = DateTimePro.UnixNow };
        others.Letters.Keep(letter, player.Id);
        return letter;
    }

    public static InboxMessageData Claim(Player player, InboxMessageRequest request, IOtherPlayers others)
    {
        var letter = Find(player, request, others);
        if (letter.TransactionState == InboxTransactionState.Claimed) throw new Refusal(ErrorKeys.LetterIsClaimed);
        if (letter.TransactionState != InboxTransactionState.Pending) throw Refusal.Field("MessageId", "a letter with prizes", request.MessageId);
        letter = letter with { ReadAt = DateTimePro.UnixNow, TransactionState = InboxTransactionState.Claimed };
        others.Letters.Keep(letter, player.Id);
        player.Ledger.Give(letter.Resources!);
        return letter;
    }

    private static InboxMessageData Find(Player player, InboxMessageRequest request, IOtherPlayers others) =>
        others.Letters.Find(request.MessageId, player.Id, DateTimePro.UnixNow) ?? throw new Refusal(ErrorKeys.LetterIsExpired);
}

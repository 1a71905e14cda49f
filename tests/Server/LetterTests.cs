/*
 * Runs a real server per test and checks the inbox through the calls a player makes: list, read
 * and claim. Letters get there in two ways: the server writes some by itself (the gift and news
 * for a new player, the village's tale, news of a tournament), and Accounts.Send puts others into
 * the players' file while the server runs. Time moves through test.Clock.Ahead, whereas waits use
 * TimeProvider.System, because the server needs real moments to notice a new letter. The helper
 * List pages through the inbox, and the tests rely on its order, newest first.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Wire;
using Cowbell.Server;
using Cowbell.Workshop.Trials;

namespace Cowbell.Tests;

/// <summary>Letters on a real server, also such as are sent while it runs.</summary>
public sealed class LetterTests
{
    [Fact]
    public async Task ANewPlayerFindsNewsAndAGiftThatIsPaidOnce()
    {
        await using var test = await TestServer.Start();
        var guest = await test.Welcome();
        var letters = await List(guest);
        Assert.Equal([InboxMessageKind.Reward, InboxMessageKind.Announcement], letters.Select(letter => letter.Kind));
        var (gift, news) = (letters[0], letters[1]);

        // Reading alone doesn't settle a reward: its ReadAt stays 0 as long as it is unclaimed,
        // while plain news gets the time of reading.
        Assert.Equal(0, (await Read(guest, gift)).Payload!.ReadAt);
        Assert.NotEqual(0, (await Read(guest, news)).Payload!.ReadAt);
        var coins = gift.Resources!.Find(item => item.Id == BankItemId.Coin)!.Value;
        // Eight claims at once under four operation ids: taps 0 and 1 share "0", taps 2 and 3
        // share "1", and so on to "3". Whichever id wins pays, its twin gets the same answer
        // marked as repeated, and the other six hear that the letter is claimed.
        var claims = await Task.WhenAll(Enumerable.Range(0, 8).Select(tap => guest.Call(RemoteCalls.ClaimInbox, new InboxMessageRequest { MessageId = gift.Id, OperationId = $"{tap / 2}" })));
        var paid = claims.Where(claim => claim.Successful).ToList();
        // One of the four orders, and its repetition.
        Assert.Equal([false, true], paid.Select(claim => claim.Repeated).Order());
        // A new player holds 100 coins. Both successful answers must name the same sum, so the
        // repetition has paid nothing more.
        Assert.All(paid, claim => Assert.Equal(100 + coins, claim.Payload!.FinalWallet![BankItemId.Coin]));
        Assert.All(claims.Where(claim => !claim.Successful), claim => Assert.Equal(ErrorKeys.LetterIsClaimed, claim.Error!.RichMessage!.Key));
        Assert.Equal([InboxTransactionState.Claimed, InboxTransactionState.None], (await List(guest)).Select(letter => letter.TransactionState));

        // The id of one player's letter is of no use to another, who gets the same answer as for a
        // letter past its time.
        var other = await test.Welcome();
        Assert.Equal(ErrorKeys.LetterIsExpired, (await other.Call(RemoteCalls.ClaimInbox, new InboxMessageRequest { MessageId = gift.Id })).Error!.RichMessage!.Key);
    }

    /// <summary>Between two letters lies a week of playing, however long the player was away meanwhile.</summary>
    [Fact]
    public async Task TheVillagesTaleGoesOnForWhoeverPlays()
    {
        await using var test = await TestServer.Start();
        var (guest, tale) = (await test.Welcome(), (await TestServer.Content).Catalogue.InboxConfig);
        var days = new List<int>();
        // One pass is one day of playing but two days of the calendar, so counting calendar days
        // would bring the letters too early. Were TaleBegins 3 and TaleGoesOn 7, ten passes would
        // cover twenty days and the letters would have to come in passes 3 and 10.
        for (var day = 1; day <= tale.TaleBegins + tale.TaleGoesOn; day++)
        {
            await guest.Ask(RemoteCalls.GetAchievements, new RequestDTO());
            // More tale letters than noted days means that a new one has come in this pass.
            if ((await List(guest)).Count(letter => tale.Tale.Exists(part => part.Title == letter.Title!.Key)) > days.Count) days.Add(day);
            test.Clock.Ahead += TimeSpan.FromDays(2);
        }
        Assert.Equal([tale.TaleBegins, tale.TaleBegins + tale.TaleGoesOn], days);
    }

    /// <summary>The computer's clock had forgotten the year when he began, and has learnt it since.</summary>
    [Fact]
    public async Task AGiftFromTheYear1970IsStillThere()
    {
        await using var test = await TestServer.Start();
        // A negative offset: the server's clock starts at the beginning of 1970. It must be set
        // before the restart and the welcome, so that the account and its gift bear that year.
        test.Clock.Ahead = DateTimeOffset.UnixEpoch - TimeProvider.System.GetUtcNow();
        await test.Restart();
        var secret = (await test.Welcome()).Secret;
        test.Clock.Ahead = TimeSpan.Zero;
        await test.Restart();
        // The secret brings back the same account, now seen from today.
        var guest = await test.Welcome(secret);
        // The letters may come a moment after the start, so it asks again for about ten seconds;
        // if there are still none, First fails below.
        for (var tries = 0; (await List(guest)).Count == 0 && tries < 100; tries++) await Task.Delay(TimeSpan.FromSeconds(0.1), TimeProvider.System);
        var gift = (await List(guest)).First(static letter => letter.Kind == InboxMessageKind.Reward);
        Assert.True((await guest.Call(RemoteCalls.ClaimInbox, new InboxMessageRequest { MessageId = gift.Id })).Successful);
    }

    /// <summary>Written into the players' file beside the running server, as the command does it.</summary>
    [Fact]
    public async Task ALetterReachesWhoeverPlaysAndIsGoneWhenItExpires()
    {
        await using var test = await TestServer.Start();
        var content = await TestServer.Content;
        var (guest, other) = (await test.Welcome(), await test.Welcome());
        // The postman has seen what was there before.
        await Task.Delay(TimeSpan.FromSeconds(1.2), TimeProvider.System);
        // Both players' frames for this letter are read before the next is sent, so the guest's
        // next frame can't be mistaken for it.
        Send("For all", null);
        Assert.Contains("\"code\":18", await guest.ReadFrame());
        Assert.Contains("\"code\":18", await other.ReadFrame());
        Send("For one", guest.UserId);
        Assert.Contains("\"code\":18", await guest.ReadFrame());

        Send("Given", guest.UserId, isGranted: true);
        Assert.Equal(["Given", "For one", "For all"], (await List(guest)).Take(3).Select(letter => letter.Title!.GetLocalizedText()));
        var given = (await List(guest))[0];
        // The message is a key whose text is looked up in the entered texts and filled with
        // Values; the titles above are plain words and need none of that.
        using (Current.Enter(content.Texts)) Assert.Contains("2,000", given.Message!.GetLocalizedText());
        var claimed = await guest.Call(RemoteCalls.ClaimInbox, new InboxMessageRequest { MessageId = (await List(guest))[1].Id });
        // 100 from the beginning, 5 from "Given", which was paid on sending, and 5 from "For one",
        // claimed here as the second in the list. "For all" stays unclaimed and adds nothing.
        Assert.Equal(100 + 5 + 5, claimed.Payload!.FinalWallet![BankItemId.Coin]);
        var letter = (await List(other))[0];
        Assert.Equal("For all", letter.Title!.GetLocalizedText());
        // The letters were sent for one day, so after 25 hours "For all" is gone and the two that
        // every newcomer has remain.
        test.Clock.Ahead = TimeSpan.FromHours(25);
        Assert.Equal(2, (await List(other)).Count);
        Assert.Equal(ErrorKeys.LetterIsExpired, (await other.Call(RemoteCalls.ClaimInbox, new InboxMessageRequest { MessageId = letter.Id })).Error!.RichMessage!.Key);

        void Send(string title, string? name, bool isGranted = false) => Accounts.Send(test.Folder, content,
            new Letter { Title = title, Message = "Inbox_ArenaRewardMessage", Values = ["2,000"], Days = 1, Resources = [new BankItem(BankItemId.Coin, 5)], IsGranted = isGranted }, name, test.Clock);
    }

    /// <summary>The last day before a tournament brings news of it, to whoever may take part.</summary>
    [Fact]
    public async Task NewsOfATournamentComeInTimeAndGoWhenItBegins()
    {
        await using var test = await TestServer.Start();
        var (master, beginner) = (await test.Welcome(), await test.Welcome());
        // Granted at once, without a claim, and before the clock moves: the experience is what
        // sets the master apart from the beginner when the news goes out.
        Accounts.Send(test.Folder, await TestServer.Content, new Letter { Title = "…", Message = "…", Resources = [new BankItem(BankItemId.XP, 1_000_000)], IsGranted = true }, master.UserId, test.Clock);
        List<InboxMessageData> news = [];
        // Goes on day by day, as the tournament's date isn't known here, and gives the server
        // three real seconds each time. After five days without news, Assert.Single below fails.
        for (var days = 0; days < 5 && news.Count == 0; days++)
        {
            test.Clock.Ahead += TimeSpan.FromDays(1);
            await Task.Delay(TimeSpan.FromSeconds(3), TimeProvider.System);
            news = (await List(master)).FindAll(letter => letter.Data is not null);
        }
        Assert.DoesNotContain(await List(beginner), letter => letter.Data is not null);
        var events = (await master.Call(RemoteCalls.GetActiveBlitzEvents, new BlitzEventsRequest())).Payload!;
        // The letter's Data names the tournament, and the letter expires when that begins, give or
        // take 1 for rounding.
        Assert.Equal(events.UpcomingEvents.Find(coming => coming.Name == Assert.Single(news).Data)!.StartTime, news[0].ExpiresAt, 1L);
    }

    private static Task<ServerResponse<InboxMessageData>> Read(Guest guest, InboxMessageData letter) => guest.Call(RemoteCalls.ReadInbox, new InboxMessageRequest { MessageId = letter.Id });

    /// <summary>All letters, fetched one by one.</summary>
    private static async Task<List<InboxMessageData>> List(Guest guest)
    {
        var letters = new List<InboxMessageData>();
        string? cursor = null;
        do
        {
            // One letter per page makes each listing a test of the cursor too: null asks for the
            // first page, and a null NextCursor ends the loop.
            var page = (await guest.Call(RemoteCalls.GetInbox, new InboxListRequest { Cursor = cursor, Limit = 1 })).Payload!;
            letters.AddRange(page.Messages);
            cursor = page.NextCursor;
        } while (cursor is not null);
        return letters;
    }
}

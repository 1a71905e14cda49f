using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Cowbell.Rules.Content;
using Cowbell.Rules.Json;

namespace Cowbell.Server.Storage;

/// <summary>A record as it is kept, and what it says. Only one call may change that.</summary>
internal sealed record Draft(string Text, PlayerRecord Record);

/// <summary>Players as rows: what a call loads before it works on one, and keeps afterwards.</summary>
internal sealed class PlayerStore(Database database, GameContent content, GameClock clock)
{
    private const int MostNotifications = 100;

    /// <summary>More than a player gives orders in weeks; a game repeats the last one.</summary>
    private const int MostReplies = 1000;

    private const int RepliesBetweenCounts = 50;

    /// <summary>Player ids are random numbers of this size, written in hexadecimal digits.</summary>
    private const int IdBytes = 6;

    public const long LastKey = (1L << 8 * IdBytes) - 1;

    private readonly List<(string UserId, Notification Notification)> _news = [];
    private int _replies;

    public Rankings Rankings { get; } = new(database);
    public Ladder Ladder { get; } = new(database);
    public LetterBox Letters { get; } = new(database, clock);
    public Tournaments Tournaments { get; } = new(database);

    /// <summary>Null also for those who were banned: their game signs in again, and hears why it can't.</summary>
    /// <param name="draft">His record, if it was read before. Where it has changed since, it is read anew.</param>
    public Player? Find(string id, Draft? draft = null)
    {
        if (ReadRecord(id) is not { } text) return null;
        var record = draft?.Text == text ? draft.Record : Kept.Read<PlayerRecord>(text);
        return Open(id, text, record ?? throw new InvalidDataException($"The record of player {id} can't be read."));
    }

    /// <summary>Reads a player's record beforehand: of all that a call does this takes the longest, and while it changes somebody the others wait.</summary>
    public Draft? Prepare(string id) => ReadRecord(id) is { } text && Kept.Read<PlayerRecord>(text) is { } record ? new Draft(text, record) : null;

    /// <summary>Null also for those whose record is torn: one of many, whom nobody has to wait for.</summary>
    public Player? FindReadable(string id) => ReadRecord(id) is { } text && Kept.Read<PlayerRecord>(text) is { } record ? Open(id, text, record) : null;

    private string? ReadRecord(string id) => Key(id) is { } key ? database.First<string>("select record from player where id = ?1 and banned = 0", key) : null;

    private Player Open(string id, string text, PlayerRecord record)
    {
        record.LeaveFuture(clock.UnixNow);
        return new Player(id, record, Amounts(id), content, clock) { KeptRecord = text };
    }

    /// <summary>What a player holds now; nothing where there is no such player.</summary>
    public IReadOnlyDictionary<string, long> Wallet(string id)
    {
        var account = new Account(content.Catalogue, clock);
        foreach (var (item, amount) in Amounts(id)) account.Wallet[item] = amount;
        if (account.Wallet.Wallet.Count > 0) new Ledger(account).Fill();
        return account.Wallet.Wallet;
    }

    /// <summary>As it was last kept.</summary>
    private List<KeyValuePair<string, long>> Amounts(string id) =>
        database.All("select item, amount from wallet where player = ?1", row => KeyValuePair.Create(row.GetString(0), row.GetInt64(1)), Key(id));

    public UserCharacterCollection? FindAnimals(string id) =>
        database.First<string>($"select {Part("Characters")} from player where id = ?1 and banned = 0", Key(id)) is { } animals ? Kept.Read<UserCharacterCollection>(animals) : null;

    /// <summary>Those of his animals who hold his place in the arena, as they are now.</summary>
    public List<CharacterDynamicData> FindDefense(string id) => database.All(
        $"select {Part("Characters")}, {Part($"Arena.Teams.{ArenaRole.Defense}")} from player where id = ?1 and banned = 0 and {Part($"Arena.Teams.{ArenaRole.Defense}")} is not null",
        row => Kept.Read<UserCharacterCollection>(row.GetString(0)) is { } animals && Kept.Read<List<CharacterPointerId>>(row.GetString(1)) is { } team ? ArenaRecord.Line(animals, team) : [], Key(id)).SingleOrDefault() ?? [];

    /// <summary>A part of the record in SQL; null where that is torn.</summary>
    private static string Part(string path) => $"iif(json_valid(record), record -> '$.{path}', null)";

    public bool IsBanned(string id) => database.Number("select banned from player where id = ?1", Key(id)) != 0;

    /// <summary>Keeps everything that a call changed.</summary>
    public void Save(Player player, string cause)
    {
        var key = Key(player.Id);
        var record = Serialization.Serialize(player.Record);
        if (record != player.KeptRecord)
        {
            database.Run("update player set record = ?2 where id = ?1", key, record);
            KeepFace(player);
        }
        SaveAmounts(player, cause);
        SaveNews(player);
    }

    /// <summary>Pays somebody without opening his record: this can be done for thousands.</summary>
    /// <param name="cause">One of the <see cref="Gifts"/>.</param>
    /// <param name="about">What he is told of it; null where there is nothing to tell.</param>
    public void Pay(string id, List<BankItem> prizes, string cause, NotificationType? about = null, object? news = null)
    {
        var player = new Player(id, new PlayerRecord(), Amounts(id), content, clock);
        using (player.Account.Enter()) player.Ledger.Give(prizes);
        if (about is { } type) player.Tell(type, news!);
        SaveAmounts(player, cause);
        SaveNews(player);
    }

    /// <summary>The rules, where no player's are needed.</summary>
    public Account.Entered EnterRules() => new Account(content.Catalogue, clock, content.Texts).Enter();

    private void SaveNews(Player player)
    {
        var key = Key(player.Id);
        foreach (var news in player.News)
        {
            // A newer state makes the older one idle; gifts and letters stay.
            if (news.Code is NotificationType.DailyTaskUpdate or NotificationType.AchievementUpdate)
                database.Run("delete from notification where player = ?1 and code = ?2", key, (int)news.Code);
            database.Run("insert into notification values(?1, ?2, ?3, ?4)", key, news.Id, (int)news.Code, news.Content);
            _news.Add((player.Id, news));
        }
    }

    /// <summary>What players have to hear of all that was saved since this was last asked.</summary>
    public List<(string UserId, Notification Notification)> TakeNews()
    {
        List<(string, Notification)> news = [.. _news];
        _news.Clear();
        return news;
    }

    /// <summary>Whose installation this is; null when it is new.</summary>
    public string? FindByDevice(string secret) =>
        database.Number("select id from player where device = ?1", Hash(secret)) is not 0 and var key ? Id(key) : null;

    /// <summary>A new player with his first friends. Of the installation's secret only a hash is kept.</summary>
    /// <param name="number">What the shop shows him follows from it; drawn unless somebody wants a certain one.</param>
    public Player Create(string secret, int build, long? number = null)
    {
        var key = number ?? NewKey();
        var player = new Player(Id(key), new PlayerRecord(), [], content, clock);
        using (player.Account.Enter()) NewPlayer.Welcome(player, build);
        database.Run("insert into player(id, device, record) values(?1, ?2, ?3)", key, Hash(secret), Serialization.Serialize(player.Record));
        SaveAmounts(player, "welcome");
        foreach (var letter in content.Catalogue.InboxConfig.Welcome) Letters.Send(player.Id, letter);
        KeepFace(player);
        return player;
    }

    /// <summary>Brings what lists show of the next players up to date, first of all those of the computer; the last one's number, or null when there are no more.</summary>
    public long? KeepFaces(long after, int most)
    {
        if (after == 0)
            using (EnterRules())
                foreach (var face in Residents.Faces) Rankings.Keep(face);
        var next = database.All("select id from player where id > ?1 and banned = 0 order by id limit ?2", row => row.GetInt64(0), after, most);
        foreach (var key in next)
            if (FindReadable(Id(key)) is { } player) KeepFace(player);
        return next.Count == most ? next[^1] : null;
    }

    /// <inheritdoc cref="Schema.DeletePlayer"/>
    public void Delete(string id) => Schema.DeletePlayer(database, Key(id));

    /// <summary>What an operation was answered the first time; null when it is new.</summary>
    public string? FindReply(string id, string call, string operation) =>
        database.First<string>("select reply from operation where player = ?1 and id = ?2", Key(id), OperationKey(call, operation));

    /// <summary>Keeps an answer instead of the player's oldest one: some orders cost nothing, and he could fill the disk with them.</summary>
    public void KeepReply(string id, string call, string operation, string reply)
    {
        var key = Key(id);
        database.Run("insert into operation(player, id, reply, at) values(?1, ?2, ?3, ?4)", key, OperationKey(call, operation), reply, clock.UnixNow);
        // Counting takes its time, so it is done now and then.
        if (++_replies % RepliesBetweenCounts == 0)
            database.Run("delete from operation where rowid in (select rowid from operation where player = ?1 order by rowid desc limit -1 offset ?2)", key, MostReplies);
    }

    /// <summary>Forgets the oldest answers; whether there may be more of them.</summary>
    public bool ForgetReplies(DateTimeOffset before, int most) => database.Run(
        "delete from operation where (player, id) in (select player, id from operation where at < ?1 order by at limit ?2)", before.ToUnixTimeSeconds(), most) == most;

    /// <summary>The midnight for which a duty is done next, in Unix seconds.</summary>
    public long? FindDue(string name) => database.All("select at from agenda where name = ?1", static row => (long?)row.GetInt64(0), name).SingleOrDefault();

    public void KeepDue(string name, long at) => database.Run("insert into agenda(name, at) values(?1, ?2) on conflict do update set at = ?2", name, at);

    /// <summary>How far a duty has been done for a midnight.</summary>
    public long FindServed(string name, long at) => database.Number("select coalesce(max(upto), 0) from served where name = ?1 and at = ?2", name, at);

    public void KeepServed(string name, long at, long upTo) => database.Run("insert into served values(?1, ?2, ?3) on conflict do update set upto = ?3", name, at, upTo);

    public List<Notification> Notifications(string id, int limit) => database.All(
        "select id, code, content from notification where player = ?1 order by rowid limit ?2",
        row => new Notification { Id = row.GetString(0), Code = (NotificationType)row.GetInt32(1), Content = row.GetString(2) },
        Key(id), Math.Min(limit, MostNotifications));

    /// <summary>What <see cref="IOtherPlayers.Send"/> does, where no call is being answered.</summary>
    public bool Send(string? id, Letter letter)
    {
        var company = new Company(this);
        var isSent = company.Send(id, letter);
        company.Save(Gifts.Letter);
        return isSent;
    }

    /// <summary>Keeps a notice until its player has seen it; for null, everybody who is here gets one.</summary>
    public void Announce(string? id, GameNotificationData notice)
    {
        var news = Player.Notice(NotificationType.GameNotification, notice);
        // Its place is never one that a forgotten notice had: whoever looks for newer ones would miss it.
        var place = Math.Max(NewestNotification, clock.UtcNowOffset.ToUnixTimeMilliseconds() * 1000);
        database.Run("insert into notification(rowid, player, id, code, content) select ?5 + row_number() over (), id, ?2, ?3, ?4 from player where banned = 0 and (id = ?1 or ?1 is null)",
            id is null ? null : Key(id), news.Id, (int)news.Code, news.Content, place);
    }

    /// <summary>The place of the newest notification, and the notices behind one.</summary>
    public long NewestNotification => database.Number("select coalesce(max(rowid), 0) from notification");

    public List<(string UserId, Notification Notification)> NoticesAfter(long place) => database.All(
        "select player, id, code, content from notification where rowid > ?1 and code = ?2",
        row => (Id(row.GetInt64(0)), new Notification { Id = row.GetString(1), Code = (NotificationType)row.GetInt32(2), Content = row.GetString(3) }), place, (int)NotificationType.GameNotification);

    public void DeleteNotifications(string id, IEnumerable<string> notifications)
    {
        foreach (var notification in notifications) database.Run("delete from notification where player = ?1 and id = ?2", Key(id), notification);
    }

    /// <summary>A key that only this server knows, drawn when it is first needed.</summary>
    public byte[] ReadSecret(string name)
    {
        if (database.First<byte[]>("select value from secret where name = ?1", name) is { } known) return known;
        var secret = RandomNumberGenerator.GetBytes(SHA256.HashSizeInBytes);
        database.Run("insert into secret values(?1, ?2)", name, secret);
        return secret;
    }

    private void KeepFace(Player player)
    {
        using (player.Account.Enter()) Rankings.Keep(Face.Of(player));
    }

    private void SaveAmounts(Player player, string cause)
    {
        var key = Key(player.Id);
        var now = clock.UnixNow;
        foreach (var (item, change) in player.Ledger.Entries)
        {
            database.Run("insert into ledger values(?1, ?2, ?3, ?4, ?5)", key, now, cause, item, change);
            database.Run("insert into wallet values(?1, ?2, ?3) on conflict do update set amount = amount + ?3", key, item, change);
        }
    }

    private long NewKey()
    {
        while (true)
        {
            var key = Convert.ToInt64(Convert.ToHexString(RandomNumberGenerator.GetBytes(IdBytes)), 16);
            if (key != 0 && database.Number("select count(*) from player where id = ?1", key) == 0) return key;
        }
    }

    public static string Id(long key) => key.ToString("x", CultureInfo.InvariantCulture);

    /// <summary>Null for what no player is called; each has one spelling.</summary>
    public static long? Key(string? id) =>
        long.TryParse(id, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var key) && Id(key) == id ? key : null;

    private static byte[] Hash(string text) => SHA256.HashData(Encoding.UTF8.GetBytes(text));

    // Half a hash is short and still unique. The call belongs to it: no answer can be fetched through another call.
    private static byte[] OperationKey(string call, string operation) => Hash($"{call}\n{operation}")[..16];
}

using Cowbell.Rules.Content;
using Cowbell.Rules.Json;

namespace Cowbell.Server.Players;

/// <summary>A player while a call works on him. The rules change him here; the storage then keeps all of it or nothing.</summary>
public sealed class Player
{
    private readonly List<Notification> _news = [];
    private readonly GameContent _content;
    private Rules.Core.Random? _dice;

    public Player(string id, PlayerRecord record, IEnumerable<KeyValuePair<string, long>> amounts, GameContent content, GameClock clock)
    {
        _content = content;
        Id = id;
        Record = record;
        Account = new Account(content.Catalogue, clock, content.Texts)
        {
            Profile = record.Profile, Characters = record.Characters, LevelResult = record.LevelResult, DeathLine = record.DeathLine,
        };
        foreach (var (item, amount) in amounts) Account.Wallet[item] = amount;
        Ledger = new Ledger(Account);
        Ledger.Fill();
    }

    public string Id { get; }
    public PlayerRecord Record { get; }

    /// <summary>The record's text as it is kept; null for a new player.</summary>
    internal string? KeptRecord { get; init; }

    /// <summary>His records as the game knows them. The rules run while it is entered.</summary>
    public Account Account { get; }

    public UserProfile Profile => Record.Profile;
    public Ledger Ledger { get; }

    /// <summary>For prizes that are drawn. Every call has its own.</summary>
    public Rules.Core.Random Dice => _dice ??= _content.NewDice();

    /// <inheritdoc cref="GameContent.NewName"/>
    public string NameBattle() => _content.NewName().ToString("D");

    /// <summary>What he has to hear of besides the answer.</summary>
    public IReadOnlyList<Notification> News => _news;

    public void Tell(NotificationType about, object news) => _news.Add(Notice(about, news));

    internal static Notification Notice(NotificationType about, object news) => new()
    {
        Id = Guid.NewGuid().ToString("N"),
        Code = about,
        Content = Serialization.Serialize(new Dictionary<string, object> { ["Value"] = news }),
    };
}

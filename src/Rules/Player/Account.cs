using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Player;

/// <summary>
/// One player's records, with the catalogue and the clock that he plays by. While it is entered,
/// <c>UserWallet.Instance</c>, <c>LevelCollection.Instance</c>, <see cref="DateTimePro"/> and the like are his.
/// </summary>
public sealed class Account(Catalogue catalogue, GameClock clock, DynamicTexts? texts = null)
{
    public static Account Instance => Current.Get<Account>();

    public Catalogue Catalogue { get; } = catalogue;
    public GameClock Clock { get; } = clock;
    public DynamicTexts Texts { get; } = texts ?? new DynamicTexts();

    public UserWallet Wallet { get; set; } = new();
    public UserBundleList Bundles { get; set; } = new();
    public UserProfile Profile { get; set; } = new();
    public UserCharacterCollection Characters { get; set; } = new();
    public UserLevelResult LevelResult { get; set; } = new();
    public UserDeathLine DeathLine { get; set; } = new();

    /// <summary>The records that are fetched at sign-in, in their order.</summary>
    public IEnumerable<StorageObject> Records => [Wallet, Profile, Characters, LevelResult, DeathLine];

    public Entered Enter() => new(this);

    /// <summary>The time in which this account is the one in progress.</summary>
    public readonly ref struct Entered : IDisposable
    {
        private readonly Current.Entered<Account> _account;
        private readonly Current.Entered<Catalogue> _catalogue;
        private readonly Current.Entered<GameClock> _clock;
        private readonly Current.Entered<DynamicTexts> _texts;

        internal Entered(Account account)
        {
            _account = Current.Enter(account);
            _catalogue = Current.Enter(account.Catalogue);
            _clock = Current.Enter(account.Clock);
            _texts = Current.Enter(account.Texts);
        }

        public void Dispose()
        {
            _texts.Dispose();
            _clock.Dispose();
            _catalogue.Dispose();
            _account.Dispose();
        }
    }
}

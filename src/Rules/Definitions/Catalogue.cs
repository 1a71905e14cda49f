namespace Cowbell.Rules.Definitions;

/// <summary>
/// All that the game's authors define, one object of each kind. Whoever plays by it enters it, and every
/// <c>Instance</c> of a definition answers from here.
/// </summary>
public sealed class Catalogue
{
    public static Catalogue Instance => Current.Get<Catalogue>();

    /// <summary>The number of the build that runs; newer characters wear a stand-in's looks.</summary>
    public int GameVersion { get; set; } = 1;

    public CharacterCollection Characters { get; set; } = new();
    public DynamicStringTables DynamicTexts { get; set; } = new();
    public StaticStringTables StaticTexts { get; set; } = new();
    public GameConfigs GameConfigs { get; set; } = new();
    public GameplayConfigs GameplayConfigs { get; set; } = new();
    public UpgradeDefinition UpgradeDefinition { get; set; } = new();
    public PushNotificationCollection PushNotificationCollection { get; set; } = new();
    public ABTestCollection ABTestCollection { get; set; } = new();
    public OrbDefinition OrbDefinition { get; set; } = new();
    public TimedOrbDefinition TimedOrbDefinition { get; set; } = new();
    public LevelCollection LevelCollection { get; set; } = new();
    public EventLevelCollection EventLevelCollection { get; set; } = new();
    public MissionCollection MissionCollection { get; set; } = new();
    public GearCollection GearCollection { get; set; } = new();
    public ChallengeCollection ChallengeCollection { get; set; } = new();
    public SupplyDefinition SupplyDefinition { get; set; } = new();
    public BlitzDefinition BlitzDefinition { get; set; } = new();
    public ArenaDefinition ArenaDefinition { get; set; } = new();
    public OnlineBattleDefinition OnlineBattleDefinition { get; set; } = new();
    public BotCollection BotCollection { get; set; } = new();
    public AvatarAssetCollection AvatarAssetCollection { get; set; } = new();
    public ProfileDefinition ProfileDefinition { get; set; } = new();
    public CharacterPreviewDefinition CharacterPreviewDefinition { get; set; } = new();
    public CampaignEnergyDefinition CampaignEnergyDefinition { get; set; } = new();
    public TipCollection TipCollection { get; set; } = new();
    public ShopPackages ShopPackages { get; set; } = new();
    public BankDef BankDef { get; set; } = new();
    public PachinkoDefinition PachinkoDefinition { get; set; } = new();
    public ChestCollection ChestCollection { get; set; } = new();
    public ElixirCollection Elixirs { get; set; } = new();
    public AchievementDefinition AchievementDefinition { get; set; } = new();
    public DeathLineDefinition DeathLineDefinition { get; set; } = new();
    public InboxConfig InboxConfig { get; set; } = new();
    public TutorialCollection TutorialCollection { get; set; } = new();

    /// <summary>Every definition that stands alone. What new players find in their inbox is the server's matter, and lessons are the game's own.</summary>
    public IEnumerable<DefinitionObject> Definitions => [.. Fetched, .. FetchedLast, InboxConfig, TutorialCollection];

    /// <summary>Those that players fetch at each start, in their order.</summary>
    public IEnumerable<DefinitionObject> Fetched =>
    [
        DynamicTexts, StaticTexts, GameConfigs, GameplayConfigs, UpgradeDefinition, PushNotificationCollection,
        ABTestCollection, OrbDefinition, TimedOrbDefinition, LevelCollection, EventLevelCollection, MissionCollection,
        GearCollection, ChallengeCollection, SupplyDefinition, BlitzDefinition, ArenaDefinition, OnlineBattleDefinition,
        BotCollection, AvatarAssetCollection, ProfileDefinition, CharacterPreviewDefinition, CampaignEnergyDefinition,
        TipCollection, ShopPackages,
    ];

    /// <summary>Those that they fetch after all others.</summary>
    public IEnumerable<DefinitionObject> FetchedLast => [BankDef, PachinkoDefinition, ChestCollection, AchievementDefinition, DeathLineDefinition];

    /// <summary>Another one when anything is defined otherwise.</summary>
    public long Revision => Definitions.Concat(Characters.Characters).Concat(Elixirs.Elixirs).Sum(static definition => (long)definition.Version);

    /// <summary>Whether something of this id can lie in a wallet.</summary>
    public bool KnowsItem(string id) =>
        BankDef.Currencies.ContainsKey(id) || BankDef.Items.ContainsKey(id) || BankDef.Bundles.ContainsKey(id)
        || GearCollection.FindGearData(id) is not null || AvatarAssetCollection.FindFrame(id) is not null
        || Characters.Characters.Exists(character => character.ShardId == id) || Elixirs.Elixirs.Exists(elixir => elixir.BankItemId == id)
        || id.StartsWith(BankItemId.InfiniteCurrencyPrefix, StringComparison.Ordinal)
            && BankDef.Currencies.ContainsKey(id[BankItemId.InfiniteCurrencyPrefix.Length..]);
}

/*
 * Checks one player's gifts by setting the ledger in players.db beside his stored record. The
 * constructor opens the database for reading, picks the player and loads him through a
 * PlayerStore; both readings then work on that one player and enter his account first. Read sums
 * up what he has had or could take now, while FindWrongPayments works out from record and rules
 * what should have been paid and compares it with the ledger's sums, cause by cause. Dispose
 * closes the database, so read before that.
 */
using Cowbell.Rules.Content;
using Cowbell.Server;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;

namespace Cowbell.Workshop.Trials;

/// <summary>What a server's player was given once and for all, as its ledger and his record tell it. Where one has signed out and begun anew, it is the new one.</summary>
public sealed class GiftBooks : IDisposable
{
    private const string FirstOrb = "TutorialOrb";

    private readonly Database _books;
    private readonly Player _player;
    private readonly long _id;

    public GiftBooks(string server, string content)
    {
        _books = Database.OpenForReading(Path.Combine(server, "players.db"));
        // The player of the newest ledger row is taken, whichever call wrote it.
        _id = _books.Number("select player from ledger order by rowid desc limit 1");
        _player = new PlayerStore(_books, GameContent.Open(content), new GameClock(TimeProvider.System)).Find(PlayerStore.Id(_id))!;
    }

    private PlayerRecord Record => _player.Record;

    public void Dispose() => _books.Dispose();

    /// <summary>What he has had or can take now, by its name, and how much of it.</summary>
    public Dictionary<string, long> Read()
    {
        using var _ = _player.Account.Enter();
        var gifts = Record.Characters.Characters!.ToDictionary(static animal => animal.Id!, static _ => 1L);
        foreach (var achievement in Achievements.Get(_player).Achievements) gifts[$"honour {achievement.Id}"] = achievement.Tier > 0 || achievement.IsClaimable ? 1 : 0;
        // Past the first phase its tasks are no longer in the snapshot's count, so all of them
        // count as done.
        gifts["first tasks"] = DailyMissions.Snapshot(_player) is { TutorialPhase: 1 } first ? first.Missions.Count(static task => task.IsCompleted) : MissionCollection.Instance.Tutorial1Tasks.Count;
        gifts["won levels"] = _player.Ledger[LevelCollection.Instance.GetCampaign(0)!.LevelId!];
        // One opened chest may write several rows at the same moment, so moments are counted, not
        // rows. Two openings of three rows each and one chest still waiting make 3.
        gifts["eggs"] = _books.Number("select count(distinct at) from ledger where cause = ?1 and player = ?2", RemoteCalls.OpenChest.Name, _id) + (Record.Profile.Chests?.Count ?? 0);
        gifts["first orb"] = Paid(FirstOrb, RemoteCalls.SetLevelFinished.Name);
        // Food counts as given whether it has been eaten, which leaves XP on an animal, or is
        // still in store.
        gifts["meals"] = Record.Characters.Characters!.Exists(static animal => animal.XP > 0) || _player.Ledger["TrainingModule1"] > 0 ? 1 : 0;
        gifts["first offer"] = Record.Shop.TutorialPrepared ? 1 : 0;
        return gifts;
    }

    /// <summary>Where he was paid, or has paid, otherwise than once for each thing that his record says he has.</summary>
    public List<string> FindWrongPayments()
    {
        using var _ = _player.Account.Enter();
        var wrong = new List<string>();
        // Viewed level 3 makes the prizes of levels 1, 2 and 3 due.
        Compare("levels' prizes", Enumerable.Range(1, _player.Account.Wallet.GetViewedProfileLevel()).SelectMany(static level => UpgradeDefinition.Instance.GetLevelUpPrizes(level)?.Items ?? []), RemoteCalls.ClaimLevelUpPrize.Name);
        // A tier's own rewards go before those of the whole honour. Without a record no step
        // counts as paid.
        Compare("honours", AchievementDefinition.Instance.Achievements.SelectMany(honour =>
            honour.Tiers.Take(Record.Achievements.GetValueOrDefault(honour.Id)?.PaidSteps ?? 0).SelectMany(step => step.Rewards ?? honour.Rewards ?? [])), RemoteCalls.ClaimAchievement.Name);
        var missions = MissionCollection.Instance;
        // The order matters: MissionPhase, counted from 1, is the index here plus one.
        List<DailyTask>[] phases = [missions.Tutorial1Tasks, missions.Tutorial2Tasks, missions.DailyTasks];
        // Earlier phases are due in full, the present one only for claimed tasks. In phase 2 that
        // is all of Tutorial1Tasks and the claimed ones of Tutorial2Tasks.
        Compare("tasks", phases.Take(Record.MissionPhase - 1).SelectMany(static tasks => tasks)
            .Concat(phases[Record.MissionPhase - 1].Where(task => Record.Profile.DailyTasks?.Exists(mine => mine.TaskType == task.Type && mine.IsClaimed) == true))
            .SelectMany(static task => task.Rewards), RemoteCalls.ClaimDailyTaskPrize.Name, RemoteCalls.ClaimAllDailyTasks.Name);
        Compare("first offer", Record.Shop.TutorialPrepared ? SupplyDefinition.Instance.Tutorial!.PreparationRewards! : [], RemoteCalls.GetSupply.Name);
        // Unlocking costs shards, so the sum due is negative: 40 required shards must stand in the
        // ledger as -40.
        Compare("animals", Record.Characters.Characters!.Where(static animal => !GameplayConfigs.Instance.UserDefaultCharacters!.Exists(first => first.CharacterId == animal.Id))
            .Select(static animal => animal.GetCharacterData()!).Select(static animal => new BankItem(animal.ShardId, -animal.RequiredShard)), RemoteCalls.UnlockCharacter.Name);
        if (Paid(FirstOrb, RemoteCalls.SetLevelFinished.Name) > 1) wrong.Add("the first orb came twice");
        var won = LevelCollection.Instance.Campaigns!.SelectMany(tale => tale.Levels!.Where((_, level) => Record.Profile.GetLevelStarCount(tale.Id, level) > 0)).ToList();
        // Min and Max below throw on an empty list.
        if (won.Count > 0)
        {
            // What a first win gives besides what every win does.
            var first = won.Sum(static level => (level.FirstTimeRewards ?? []).Sum(Experience));
            var wins = Record.Deeds.GetValueOrDefault($"{AchievementMetric.WinCampaignBattles}");
            // The record counts wins but not where each was won, so only bounds can be given. With
            // 10 XP for first wins, 4 wins and levels that guarantee 10 to 20, between 50 and 90
            // are due.
            var (least, most) = (first + wins * won.Min(static level => Experience(level.GuaranteedRewards)), first + wins * won.Max(static level => Experience(level.GuaranteedRewards)));
            if (Paid(BankItemId.XP, RemoteCalls.SetLevelFinished.Name) is var paid && (paid < least || paid > most)) wrong.Add($"won levels: {least} to {most} XP are due, {paid} were paid");
        }
        return wrong;

        static long Experience(BankItemList? prizes) => prizes?.Items?.Where(static item => item.Id == BankItemId.XP).Sum(static item => item.Value) ?? 0;

        // Takes one or two causes, as the query binds just the first and the last; a single one
        // fills both places.
        void Compare(string what, IEnumerable<BankItem> due, params string[] causes)
        {
            var sums = Aggregator.Aggregate(due).ToDictionary(static item => item.Id, static item => item.Value);
            // The union also finds items that were paid but not due, or due but never paid. Other
            // players' items do no harm here: Paid counts this player alone, so both sides are 0.
            foreach (var item in _books.All("select distinct item from ledger where cause = ?1 or cause = ?2", static row => row.GetString(0), causes[0], causes[^1]).Union(sums.Keys))
                if (!ComesByItself(item) && causes.Sum(cause => Paid(item, cause)) is var paid && paid != sums.GetValueOrDefault(item))
                    wrong.Add($"{what}: {sums.GetValueOrDefault(item)} {item} are due, {paid} were paid");
        }
    }

    /// <summary>
    /// Such items also change without a prize or a price, so their sums prove nothing and aren't
    /// compared.
    /// </summary>
    private static bool ComesByItself(string item) =>
        item is BankItemId.ViewedProfileLevel or BankItemId.CampaignEnergy || Ledger.IsTimer(item) || BankDef.Instance.Currencies.GetValueOrDefault(item) is { IsAutoSource: true };

    /// <summary>
    /// Charges are negative changes and lower the sum; without a matching row it is 0.
    /// </summary>
    private long Paid(string item, string cause) => _books.Number("select coalesce(sum(change), 0) from ledger where item = ?1 and cause = ?2 and player = ?3", item, cause, _id);
}

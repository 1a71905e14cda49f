/*
 * Plays a simulated player through the server's call desk and reports what each day brought him.
 * Visit collects gifts, spends and fights in turns, until the habit's number of battles is reached
 * or Fight finds nothing. Decisions are made in Look, which runs a function on the player as
 * stored; Ask carries them out and drops the cached player, so that the next Look sees the change.
 * EndDay reports the counters that the visits have gathered and resets them, so it belongs after
 * the day's last visit.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using Cowbell.Server;
using Cowbell.Server.Calls;
using Cowbell.Server.Players;
using Cowbell.Server.Storage;
using Cowbell.Workshop.Simulation;

namespace Cowbell.Workshop.Trials;

/// <summary>
/// Somebody who comes every day: takes what waits for him, fights where there is something to win, and gives his animals all that they can use.
/// He knows what a game knows, and does everything by the server's calls.
/// </summary>
internal sealed class Regular(string id, CallDesk desk, Vault vault, Habit habit, int seed, Action<TimeSpan> pass)
{
    private const int Team = StageTeamUtility.SelectableSlots;

    /// <summary>Two teams of his animals come first; the others get what is left.</summary>
    private const int Favourites = 2 * Team;

    /// <summary>Lost as often in one visit, a place is left alone until the next, unless others wait there each time.</summary>
    private const int Patience = 2;

    /// <summary>
    /// Coins above which FindStep looks after the gear and cards of all his animals and not just
    /// the favourites.
    /// </summary>
    private const int Plenty = 10_000;
    private const int MostActions = 1000;
    /// <summary>
    /// Both the name of this way and a mark: Visit compares with it, so that repeated levels don't
    /// make a visit count as busy.
    /// </summary>
    private const string Again = "won levels again";

    /// <summary>What is told in these places once, and never again.</summary>
    private static readonly Dictionary<string, int[]> _talks = new()
    {
        ["event"] = [TutorialType.EventTutorial], ["challenges"] = [TutorialType.ChallengeTutorial, TutorialType.ChallengeLevelTutorial], ["train"] = [TutorialType.DeathLineTutorial],
        ["blitz"] = [TutorialType.BlitzTutorial], ["arena"] = [TutorialType.ArenaTutorial],
    };

    /// <summary>What is explained when it first happens in a battle.</summary>
    private static readonly int[] _hints = [TutorialType.GoatMiniHint, TutorialType.OnagerMiniHint, TutorialType.FoxMiniHint, TutorialType.BellCard, TutorialType.DodgeHint, TutorialType.BlockHint, TutorialType.FeatherHint];

    private static readonly TimeSpan _battle = TimeSpan.FromSeconds(90);

    private readonly Random _dice = new(seed);
    /// <summary>
    /// Lost battles of this visit by the name of the way. Fight leaves a way out after too many,
    /// FightTale tries another team after the first, and FightChallenge goes down one level for
    /// each. The keys must therefore match the names in Fight.
    /// </summary>
    private readonly Dictionary<string, int> _defeats = [];
    /// <summary>
    /// Everything that Notice has reported so far. It is kept when the day ends, so the same news
    /// doesn't come twice.
    /// </summary>
    private readonly HashSet<string> _known = [];
    private readonly HashSet<string> _ways = [];
    private readonly List<string> _news = [];
    private int _battles;
    private int _wins;
    /// <summary>
    /// Visits of this day in which he fought nothing, or only levels that he had won before.
    /// </summary>
    private int _idle;
    /// <summary>
    /// True once any spending of the day has ended with a new level open to him.
    /// </summary>
    private bool _hasGoal;
    /// <summary>
    /// Null means that he has to be read from the vault again. Ask sets it to null after every
    /// call, since a call may have changed him.
    /// </summary>
    private Player? _me;

    /// <summary>As the server keeps him now.</summary>
    private Player Me => _me ??= vault.Read(store => store.Find(id)!);

    /// <summary>
    /// Strongest first. Callers rely on this order when they take the first few as the team or the
    /// favourites.
    /// </summary>
    private static List<CharacterDynamicData> Stable(Player me) => [.. (me.Record.Characters.Characters ?? []).OrderByDescending(PowerOf)];

    /// <param name="isLast">Whether he won't come again today.</param>
    public async Task Visit(bool isLast)
    {
        _defeats.Clear();
        await Ask(RemoteCalls.GetCampaignEnergy, new GetCampaignEnergyRequest(Login: true, Campaign: null));
        await TakeGifts();
        await Spend();
        // _battles runs through the whole day, while the habit's limit is for one visit. With 5
        // fought earlier and 3 allowed, the loop stops at 8.
        var (begun, other) = (_battles, 0);
        while (_battles < begun + habit.Battles && await Fight() is { } way)
        {
            _ways.Add(way);
            // The hints come up after every battle, but each is sent only while it isn't stored as
            // viewed. The dialog about a first loss joins them once something has been lost in
            // this visit.
            foreach (var talk in _talks.GetValueOrDefault(way, []).Concat(_hints).Concat(_defeats.Count > 0 ? [TutorialType.FirstBattleLossDialog] : []))
                if (Look(me => !me.Profile.IsTutorialViewed(talk))) await Ask(RemoteCalls.SetTutorialViewed, new ViewTutorialDTO(talk));
            if (way != Again) other++;
            // Time passes before he collects and spends, so both go by the clock as it stands
            // after the battle.
            pass(_battle);
            await TakeGifts();
            await Spend();
        }
        if (other == 0) _idle++;
        // This uses up energy, so it waits until no later visit of the day can need it for new
        // levels.
        if (isLast) await WinAgain();
        await TakeGifts();
        await Spend();
        Notice();
    }

    /// <summary>
    /// The record is finished before the counters are reset. The spreads copy _ways and _news into
    /// it, so clearing them afterwards doesn't empty the record.
    /// </summary>
    public GrownDay EndDay(int day)
    {
        var today = Look(me =>
        {
            var (stable, wallet) = (Stable(me), me.Ledger);
            // Food is counted by the XP it gives, not by the piece: 10 pieces of 50 and 2 of 200
            // make 900.
            var food = UpgradeDefinition.Instance.TrainingModules.OfType<TrainingModuleData>().Sum(meal => wallet[meal.Name] * meal.XPIncrease);
            return new GrownDay(day, ProfileLevel.Index + 1, stable.Count, stable.Take(Team).Sum(PowerOf), stable.Skip(Team).Take(Team).Sum(PowerOf), string.Join(" ", stable.Select(static animal => animal.XPLevel + 1)),
                (int)(LevelCollection.Instance.Campaigns ?? []).Sum(tale => wallet[tale.LevelId]), _battles, _wins, [.. _ways], [.. _news], FindLacks(me), wallet[BankItemId.Coin], food, _idle, _hasGoal, me.Record.Arena.LastMatch?.RankAfter ?? 0);
        });
        (_battles, _wins, _idle, _hasGoal) = (0, 0, 0, false);
        _ways.Clear();
        _news.Clear();
        return today;
    }

    /// <summary>What he sees for the first time. Power that only grows a little isn't news.</summary>
    private void Notice()
    {
        // Add returns false for a text that is known already, so only first sightings reach _news.
        foreach (var news in Look(ListWhatHeHas))
            if (_known.Add(news)) _news.Add(news);
    }

    /// <summary>
    /// Each entry carries its value in the text, such as "level 7" for index 6. A higher value
    /// therefore makes a new text, which Notice takes for news.
    /// </summary>
    private static List<string> ListWhatHeHas(Player me)
    {
        var all = new List<string> { $"level {ProfileLevel.Index + 1}" };
        foreach (var animal in Stable(me))
        {
            all.Add($"{animal.Id}");
            // Only stars beyond those he came with are named: an animal that starts with 3 and
            // still has 3 adds just its id.
            if (animal.RankLevel > animal.GetCharacterData()!.InitialRank) all.Add($"{animal.Id} {animal.RankLevel} stars");
            if (animal.GearLevel > 0) all.Add($"{animal.Id} gear {animal.GearLevel + 1}");
            all.AddRange((animal.Cards ?? []).Where(static card => card.Level > 0).Select(static card => $"{card.Id} card {card.Level + 1}"));
        }
        foreach (var (place, won) in Ways(me))
            if (won > 0) all.Add($"{place} {won}");
        all.AddRange(me.Record.Achievements.Where(static honour => honour.Value.PaidSteps > 0).Select(static honour => $"honour {honour.Key} {honour.Value.PaidSteps}"));
        if (me.Record.Visits.TaleLetters > 0) all.Add($"letter {me.Record.Visits.TaleLetters} of the village's tale");
        // Names the last rank of the band that holds his best one. With a band from 11 to 50, a
        // rise from 40 to 20 keeps the same text and isn't news; a rank outside all bands adds
        // nothing.
        if (ArenaDefinition.Instance.DailyRewards?.Find(band => band?.From <= me.Record.Arena.BestRank && me.Record.Arena.BestRank <= band.To) is { } top) all.Add($"arena {top.To}");
        return all;
    }

    /// <summary>
    /// The ledger keeps the number of won levels under the LevelId of each place. As levels count
    /// from 0, that number is also the index of the next one to play.
    /// </summary>
    private static IEnumerable<(string Place, long Won)> Ways(Player me) =>
        (LevelCollection.Instance.Campaigns ?? []).Select(static tale => tale.LevelId)
            .Concat((ChallengeCollection.Instance.Challenges ?? []).Select(static challenge => challenge.LevelId))
            .Concat(EventLevelCollection.Instance.Seasons.Select(static season => season.LevelId))
            .Select(place => (place, me.Ledger[place]));

    /// <summary>
    /// Asks only about tales, challenges and events; the train, blitz and arena don't count as
    /// goals. A null from GetLevel, for a tale without a next level, means no.
    /// </summary>
    private static bool HasGoal(Player me) =>
        (LevelCollection.Instance.Campaigns ?? []).Exists(tale => tale.IsUnlocked() && tale.GetLevel((int)me.Ledger[tale.LevelId])?.CanEnter() == true)
        || (ChallengeCollection.Instance.IsUnlocked() && (ChallengeCollection.Instance.Challenges ?? []).Exists(static challenge => challenge.HasNewLevel()))
        || (EventLevelCollection.Instance.IsUnlocked() && EventLevelCollection.Instance.Seasons.Exists(static season => season.CanContinue()));

    /// <summary>
    /// Looks at the first team only. A meal held back by an obstacle is put down to the commander's
    /// level, while a star with an obstacle is passed over, as neither coins nor shards would help.
    /// If coins and shards are both missing, coins are named.
    /// </summary>
    private static List<string> FindLacks(Player me)
    {
        var lacks = new List<string>();
        foreach (var animal in Stable(me).Take(Team))
        {
            if (Growth.CanTrain(animal, me.Ledger) is { IsOpen: false } meal) lacks.Add(meal.Obstacle is null ? "food" : "commander's level");
            if (Growth.CanAddStar(animal, me.Ledger) is { IsOpen: false, Obstacle: null } star) lacks.Add(star.Missing.Any(static item => item.Id == BankItemId.Coin) ? "coins" : "shards");
        }
        return [.. lacks.Distinct()];
    }

    private async Task TakeGifts()
    {
        // ToList ends the query while Look still has the account entered, and before the first
        // claim changes the player whose list is being read.
        foreach (var calendar in Look(static me => me.Profile.GetActiveDailyRewards().Where(me.Profile.IsDailyRewardUnclaimed).Select(static calendar => calendar.Id).ToList()))
            await Ask(RemoteCalls.ClaimDailyRewardPrize, new ClaimDailyRewardRequest(calendar));
        // A letter with a pending transaction has to be claimed; for the others it is enough to
        // mark them as read.
        foreach (var letter in (await Ask(RemoteCalls.GetInbox, new InboxListRequest())).Messages.Where(static letter => letter.ReadAt == 0))
            await Ask(letter.TransactionState == InboxTransactionState.Pending ? RemoteCalls.ClaimInbox : RemoteCalls.ReadInbox, new InboxMessageRequest { MessageId = letter.Id });
        // What he was told he has seen.
        if (vault.Read(store => store.Notifications(id, int.MaxValue)) is { Count: > 0 } news) await vault.Write(store =>
        {
            // Deletes just the ids that were read above, so a notification that arrives between
            // reading and writing is kept.
            store.DeleteNotifications(id, news.Select(static one => one.Id!));
            return true;
        });
        if ((await Ask(RemoteCalls.GetDailyTasks, new RequestDTO())).MissionSnapshot is { ClaimableCount: > 0 }) await Ask(RemoteCalls.ClaimAllDailyTasks, new ClaimAllDailyTasksRequest());
        foreach (var honour in (await Ask(RemoteCalls.GetAchievements, new RequestDTO())).Achievements.Where(static honour => honour.IsClaimable))
            await Ask(RemoteCalls.ClaimAchievement, new ClaimAchievementRequest(honour.Id));
        foreach (var chest in Look(static me => (me.Profile.Chests ?? []).Select(static chest => chest.Id).ToList()))
            await Ask(RemoteCalls.OpenChest, new ChestRequest(chest));
        if (Look(static me => me.Account.Wallet.GetViewedProfileLevel() < ProfileLevel.Index)) await Ask(RemoteCalls.ClaimLevelUpPrize, new RequestDTO());
    }

    /// <summary>Buys one thing after the other, until there is none left that he can pay and use.</summary>
    private async Task Spend()
    {
        // Each opening makes Ask drop the cached player, so FindOrb decides by what is left. The
        // loop ends when charges, fragments and spare currency are used up.
        while (Look(FindOrb) is { } orb)
        {
            // The id is made here because the acknowledgement must name the same operation as the
            // opening.
            var opening = new OpenOrbRequest { OperationId = Guid.NewGuid().ToString("N"), OrbId = orb.Id, Count = orb.Count, PaymentMethod = orb.Payment, DefinitionVersion = Look(static _ => OrbDefinition.Instance.Version) };
            await Ask(RemoteCalls.OpenOrbs, opening);
            await Ask(RemoteCalls.AcknowledgeOrbResult, new OrbOperationRequest { OperationId = opening.OperationId });
        }
        while (Look(static me => PachinkoDefinition.Instance.CanRoll(me.Ledger).IsOpen))
        {
            if (Look(static me => !me.Profile.IsTutorialViewed(TutorialType.PachinkoTutorial))) await Ask(RemoteCalls.SetTutorialViewed, new ViewTutorialDTO(TutorialType.PachinkoTutorial));
            await Ask(RemoteCalls.RollPachinko, new PachinkoRequest());
        }
        // Comes before the steps below, so that what he buys can be used in the same round.
        await Shop();
        while (Look(FindStep) is { } step) await step();
        // Asked after spending, when new animals and levels already count. The |= keeps a yes from
        // earlier in the day.
        _hasGoal |= Look(HasGoal);
    }

    /// <summary>
    /// In order of preference: a free timed charge, an orb that fragments open, and last one for
    /// currency. For that, a price of 100 needs 200 in hand, and of several that fit the last in
    /// the list is taken. Null ends the loop in Spend.
    /// </summary>
    private (string Id, int Count, string Payment)? FindOrb(Player me)
    {
        if (Orbs.State(me).Timed is { Charges: > 0 } free) return (free.OrbId!, 1, OrbPayment.Timer);
        if (OrbDefinition.Instance.GetOpenableOrb() is { } orb) return (orb.Id, orb.OrbCount, OrbPayment.Fragments);
        // With twice the price in hand he treats himself to one.
        return OrbDefinition.Instance.GetSupplyOrbs().FindLast(orb => !orb.IsLocked && orb.HasCurrencyCost && me.Ledger[orb.CurrencyCost!.Id] >= 2 * orb.CurrencyCost.Value) is { } treat ? (treat.Id, 1, OrbPayment.Currency) : null;
    }

    /// <summary>The next thing that makes one of his animals stronger.</summary>
    private Func<Task>? FindStep(Player me)
    {
        // Runs inside Look and sends nothing itself: it returns the step as a function, which
        // Spend calls once Look is over before asking for the next. The checks stand in order of
        // preference: a new animal, a star, food for the favourites, gear, cards, and food for the
        // others.
        var (wallet, stable) = (me.Ledger, Stable(me));
        if (CharacterCollection.Instance.GetUserCharacters().Find(data => !stable.Exists(own => own.Id == data.Id) && Growth.CanJoin(data, wallet).IsOpen) is { } friend)
            return () => Ask(RemoteCalls.UnlockCharacter, new CharacterRequest(friend.Id));
        if (stable.Find(animal => Growth.CanAddStar(animal, wallet).IsOpen) is { } star) return () => Ask(RemoteCalls.UpgradeCharacterRankLevel, new CharacterRequest(star.Id));

        // A meal costs next to nothing, and shows at once.
        if (FindMeal(stable.Take(Favourites).OrderBy(static animal => animal.XP), wallet) is { } meal) return meal;

        // With a full purse he clothes the others, too.
        var favourites = stable.Take(wallet[BankItemId.Coin] > Plenty ? stable.Count : Favourites).ToList();
        foreach (var animal in favourites)
        {
            // Without an upgrade for this gear level there is nothing to put on, but the next
            // animal still gets its turn.
            if (animal.GetCharacterData()!.GetGearUpgrade(animal.GearLevel)?.Gears is not { } gears) continue;
            // With all slots filled, the loop below would find nothing to do, so raising the gear
            // level is asked about first.
            if (animal.IsFullyEquipped()) return () => Ask(RemoteCalls.UpgradeGearLevel, new CharacterRequest(animal.Id));
            for (var slot = 0; slot < gears.Count; slot++)
            {
                // The returned function keeps these copies and not slot, which is one variable for
                // all turns of a for loop.
                var (gear, place) = (gears[slot], slot);
                // XPLevel counts from 0, so an animal with XPLevel 9 is at level 10 and may wear
                // gear that unlocks at 10.
                if (animal.IsGearEquipped(slot) || animal.XPLevel + 1 < gear.UnlockLevel) continue;
                if (wallet[gear.GearId] > 0) return () => Ask(RemoteCalls.EquipGearItem, new EquipGearRequest(animal.Id, place));
                // Only gear with parents is made from other pieces. Crafting doesn't equip it:
                // once the piece is in the wallet, a later FindStep puts it on.
                if (GearCollection.Instance.FindGearData(gear.GearId) is { Parents.Count: > 0 } && GearCollection.Instance.CanCraftGear(gear.GearId, 1).CanCraft)
                    return () => Ask(RemoteCalls.CraftGearItem, new CraftGearRequest(gear.GearId, 1));
            }
        }
        // The cheapest open improvement comes first, compared by the first item of its price, so
        // each open deal must have one.
        var cards = from animal in favourites from card in animal.GetCharacterData()!.Cards let deal = Growth.CanImprove(animal, card, wallet) where deal.IsOpen orderby deal.Price[0].Value select (animal.Id, Card: card.Id);
        // If no improvement is open, FirstOrDefault gives a tuple of nulls, which the pattern on
        // Card turns away.
        if (cards.FirstOrDefault() is { Card: { } better } next) return () => Ask(RemoteCalls.UpgradeCardLevel, new UpgradeCardRequest { CharacterId = next.Id, CardId = better });

        // The others eat only when nothing above was possible, the strongest first.
        return FindMeal(stable.Skip(Favourites), wallet);
    }

    /// <summary>
    /// The order of the animals decides who eats: the first one that Growth lets train with any
    /// food gets it. Null when there is none.
    /// </summary>
    private Func<Task>? FindMeal(IEnumerable<CharacterDynamicData> hungry, IWallet wallet)
    {
        foreach (var animal in hungry)
        foreach (var food in UpgradeDefinition.Instance.TrainingModules.OfType<TrainingModuleData>())
        {
            // The XP still missing to his next level.
            var hunger = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(animal.XPLevel + 1) - animal.XP;
            // Rounds up, so 120 missing XP and food of 50 make 169 / 50 = 3 pieces. With 2 in the
            // wallet he gives 2. With none the count is 1, and CanTrain decides; Max keeps the
            // upper bound from falling below the lower one, for which Clamp throws.
            List<BankItem> meal = [new BankItem(food.Name, Math.Clamp((hunger + food.XPIncrease - 1) / food.XPIncrease, 1, Math.Max(1, wallet[food.Name])))];
            if (Growth.CanTrain(animal, meal, wallet).IsOpen) return () => Ask(RemoteCalls.UpgradeCharacterXPLevel, new UpgradeXPRequest { CharacterId = animal.Id, XPModules = meal });
        }
        return null;
    }

    /// <summary>Takes what he can use, as long as it costs him no more than a part of what he has.</summary>
    private async Task Shop()
    {
        // The offers come from this one answer, but each is judged in a new Look. So earlier
        // purchases already count when he weighs the next.
        var shop = await Ask(RemoteCalls.GetSupply, new GetSupplyRequest { PrepareTutorial = true });
        foreach (var tab in shop.Tabs.Where(static tab => !tab.Locked))
        foreach (var shelf in tab.SubTabs ?? [])
        foreach (var offer in shelf.Offers ?? [])
            if (Look(me => offer.CanBuy(me.Ledger).IsOpen && IsWorthIt(me, offer.Item!, offer.Price!)))
                await Ask(RemoteCalls.PurchaseSupply, new PurchaseSupplyRequest(tab.Id, shelf.Id, offer.Slot, offer.Item!.Id));
    }

    /// <summary>
    /// The first rule that fits decides, so their order matters: most currencies of the price are
    /// looked at before the kind of item. left says how often the price fits into what he may
    /// spend. With 1000 coins, 400 of them saved for a star, and a price of 150, it is 600 / 150 =
    /// 4. The price must not be zero, as it is the divisor.
    /// </summary>
    private static bool IsWorthIt(Player me, BankItem item, BankItem price)
    {
        // Whoever saves for a star of his best doesn't spend it on the way.
        var left = (me.Ledger[price.Id] - (price.Id == BankItemId.Coin ? SavesFor(me) : 0)) / price.Value;
        // Credits need no reserve. Shop has already asked CanBuy, so only the use matters.
        if (price.Id == BankItemId.ShopCredit) return Growth.HasUseFor(item.Id);
        // He sells no food as long as somebody is hungry.
        if (UpgradeDefinition.Instance.GetFood(price.Id) is not null) return left >= 2 && !Stable(me).Any(animal => Growth.CanTrain(animal, me.Ledger).Obstacle is null);
        // Here he keeps a larger reserve, six times the price, and refuses energy whatever he has.
        if (price.Id == BankItemId.PowerCore) return left >= 6 && item.Id != BankItemId.CampaignEnergyRefill;
        // FindLacks looks at the first team, so food is bought only while one of those can't be
        // fed.
        if (UpgradeDefinition.Instance.GetFood(item.Id) is not null) return left >= 4 && FindLacks(me).Contains("food");
        if (GearData.EndsWithGear(item.Id)) return left >= 4 && GearCollection.Instance.FindCharactersNeedsGear(item.Id) is { Count: > 0 };
        return left >= 4 && Growth.HasUseFor(item.Id);
    }

    /// <summary>The coins for the next star of a favourite, once he has its shards.</summary>
    private static long SavesFor(Player me) => Stable(me).Take(Favourites).Select(animal => Growth.CanAddStar(animal, me.Ledger))
        .Where(static star => star.Obstacle is null && star.Missing.All(static item => item.Id == BankItemId.Coin)).SelectMany(static star => star.Price).Where(static item => item.Id == BankItemId.Coin)
        .Select(static item => item.Value).DefaultIfEmpty().Min();

    /// <summary>Fights one battle where there is something to win, first of all where a task of the day sends him; where it was, or null when there is nothing.</summary>
    private async Task<string?> Fight()
    {
        // The kinds of task that are still open today. They decide which ways come first and, in
        // FightAgain, which tale.
        var tasks = Look(static me => DailyMissions.Snapshot(me).Missions.Where(static task => !task.IsCompleted).Select(static task => task.Task!.Type).ToHashSet());
        (string Name, DailyTaskType Task, Func<Task<bool?>> Try)[] ways =
        [
            ("event", default, FightEvent), ("new levels", DailyTaskType.PlayCampaigns, FightTale), ("challenges", DailyTaskType.PlayOrAutoWinChallenges, FightChallenge), ("train", default, RideTrain),
            ("blitz", DailyTaskType.PlayBlitz, FightBlitz), ("arena", DailyTaskType.PlayArena, FightArena), (Again, Look(me => (LevelCollection.Instance.Campaigns ?? []).Find(tale => me.Ledger[tale.LevelId] > 0 && tasks.Contains(tale.TaskType))?.TaskType ?? default), () => FightAgain(tasks)),
        ];
        // The sort is stable, so ways with an open task come first and each group keeps the order
        // of the list above.
        foreach (var (name, _, fight) in ways.OrderByDescending(way => tasks.Contains(way.Task)))
        {
            // Patience is checked first, so a way he has given up isn't even tried. Null from a
            // way means that no battle took place: nothing is counted, and the next one gets its
            // chance.
            if ((name is not ("blitz" or "arena") && _defeats.GetValueOrDefault(name) >= Patience) || await fight() is not { } isWon) continue;
            _battles++;
            if (isWon) _wins++;
            else _defeats[name] = _defeats.GetValueOrDefault(name) + 1;
            return name;
        }
        return null;
    }

    /// <summary>
    /// Like the other ways, gives true for a win, false for a defeat and null when there was
    /// nothing to fight.
    /// </summary>
    private async Task<bool?> FightTale()
    {
        // Takes the first tale whose next level he may enter and has the energy for. If there is
        // none, FirstOrDefault gives a tuple whose Tale is null.
        var next = Look(static me => (LevelCollection.Instance.Campaigns ?? []).Select(tale => (Tale: tale, Level: (int)me.Ledger[tale.LevelId]))
            .FirstOrDefault(next => next.Tale.IsUnlocked() && next.Tale.GetLevel(next.Level) is { } level && level.CanEnter() && level.Energy <= me.Ledger[BankItemId.CampaignEnergy]));
        return next.Tale is null ? null : await FightLevel(next.Tale, next.Level, isBeaten: _defeats.ContainsKey("new levels"));
    }

    /// <summary>
    /// One star is enough to fight a level again, while WinAgain asks for as many as an automatic
    /// win requires.
    /// </summary>
    private async Task<bool?> FightAgain(HashSet<DailyTaskType> tasks) => Look(me => FindUseful(me, leastStars: 1, tasks)) is { } useful ? await FightLevel(useful.Tale, useful.Level) : null;

    /// <summary>A won level that gives shards which he can use, or else the last one.</summary>
    private static (CampaignData Tale, int Level)? FindUseful(Player me, int leastStars, HashSet<DailyTaskType>? tasks = null)
    {
        // The range ends at the smaller of won and existing levels, so the index stays inside
        // Levels even if the ledger holds more. What he can pay for is sorted by the tasks of the
        // day, then by useful shards, then by the higher tale and level. Without tasks the first
        // key is the same for all.
        var won = from tale in LevelCollection.Instance.Campaigns ?? []
            from level in Enumerable.Range(0, (int)Math.Min(me.Ledger[tale.LevelId], tale.Levels!.Count))
            let data = tale.Levels![level]
            where data.Energy <= me.Ledger[BankItemId.CampaignEnergy] && me.Profile.GetLevelStarCount(tale.Id, level) >= leastStars && CampaignEnergy.Status(me, tale, level).Nodes[0].Remaining > 0
            orderby tasks?.Contains(tale.TaskType) descending, data.GuaranteedRewards?.Items?.Any(static prize => prize.Id.EndsWith("_Shard", StringComparison.Ordinal) && Growth.HasUseFor(prize.Id)) == true descending, tale.Id descending, level descending
            select ((CampaignData, int)?)(tale, level);
        // The cast to a nullable tuple above makes this null when nothing fits, and not a tuple
        // with an empty tale.
        return won.FirstOrDefault();
    }

    /// <summary>
    /// The order of calls matters: the team is saved before the battle is built, and the finish
    /// needs the battle id that the start returns. The fight itself takes place here, in Play.
    /// After a defeat no finish is sent.
    /// </summary>
    private async Task<bool> FightLevel(CampaignData tale, int level, bool isBeaten = false)
    {
        // Beaten there, he tries it with others.
        var team = Look(me => isBeaten ? LineUp(Stable(me).Take(Favourites).OrderBy(_ => _dice.Next()), tale.GetLevel(level)) : ChooseTeam(me, tale.GetLevel(level)));
        await Ask(RemoteCalls.SetCharacters, new SetCharacterDTO(tale.Id, team));
        var battle = await Ask(RemoteCalls.SetLevelStarted, new LevelStartRequest(tale.Id, level));
        var stars = Play(Look(_ => GameplayDataBuilder.Build(tale, level, 0)!));
        if (stars > 0) await Ask(RemoteCalls.SetLevelFinished, new LevelFinishRequest(tale.Id, level, stars, 60, battle.BattleId));
        return stars > 0;
    }

    /// <summary>What is left of his energy goes into levels that he needn't fight any more.</summary>
    private async Task WinAgain()
    {
        // Each win costs energy or one of the remaining wins, so FindUseful runs out of levels in
        // the end and the loop stops.
        while (Look(static me => FindUseful(me, CampaignEnergyDefinition.Instance.AutoWinRequiredStars)) is { } useful)
            await Ask(RemoteCalls.CampaignAutoWin, new CampaignAutoWinRequest(useful.Tale.Id, useful.Level, Count: 1));
    }

    private async Task<bool?> FightChallenge()
    {
        if (!Look(static _ => ChallengeCollection.Instance.IsUnlocked())) return null;
        // First of all where there is a level to win, else the last one that he has won.
        var next = Look(static me => (from challenge in ChallengeCollection.Instance.Challenges ?? [] where challenge.CanPlayMore()
            let won = (int)me.Ledger[challenge.LevelId] let isNew = challenge.GetLevel(won)?.IsUnlocked() == true where isNew || won > 0
            orderby isNew descending select (Challenge: challenge, Level: isNew ? won : won - 1)).FirstOrDefault());
        if (next.Challenge is not { } place) return null;
        // Beaten there, he takes the one before.
        var level = Math.Max(0, next.Level - _defeats.GetValueOrDefault("challenges"));
        await Ask(RemoteCalls.SetCharacters, new SetCharacterDTO(place.Id, Look(me => ChooseTeam(me, place.GetLevel(level)))));
        var battle = await Ask(RemoteCalls.SetChallengeLevelStarted, new LevelStartRequest(place.Id, level));
        var stars = Play(Look(_ => GameplayDataBuilder.Build(place, level, 0)!));
        if (stars > 0) await Ask(RemoteCalls.SetChallengeLevelFinished, new LevelFinishRequest(place.Id, level, stars, 60, battle.BattleId));
        return stars > 0;
    }

    private async Task<bool?> FightEvent()
    {
        if (Look(static _ => EventLevelCollection.Instance.IsUnlocked() ? EventLevelCollection.Instance.Seasons.Find(static season => season.CanContinue()) : null) is not { } season) return null;
        // Read once and used for team, start, battle and finish, so that all four speak of the
        // same level.
        var stage = Look(_ => season.CurrentLevel);
        await Ask(RemoteCalls.SetCharacters, new SetCharacterDTO(season.TeamKey, Look(me => ChooseTeam(me, season.Levels![stage]))));
        var battle = await Ask(RemoteCalls.StartEvent, new EventStartRequest { Season = season.Id, Level = stage });
        var stars = Play(Look(_ => GameplayDataBuilder.Build(season, stage, battle.BattleId!)));
        // Sent after a defeat as well, then with 0 stars, unlike in tales, challenges and the
        // train.
        await Ask(RemoteCalls.FinishEvent, new LevelFinishRequest(season.Id, stage, stars, 60, battle.BattleId));
        return stars > 0;
    }

    private async Task<bool?> RideTrain()
    {
        if (!Look(static me => me.Record.DeathLine.IsUnlocked() && me.Record.DeathLine.CanGoOn())) return null;
        // A team is set only while there are no levels yet; after that it isn't sent again. The
        // battle below takes its fighters from the server's answer, not from the team chosen here.
        if (Look(static me => me.Record.DeathLine.GetLevels() is null)) await Ask(RemoteCalls.SetDeathLineCharacters, new DeathLineRequest(Look(static me => ChooseTeam(me, null))));
        var stop = Look(static me => me.Record.DeathLine.CurrentLevel);
        var battle = await Ask(RemoteCalls.SetDeathLineLevelStarted, new LevelStartRequest("", stop));
        var stars = Play(Look(_ => GameplayDataBuilder.Build(battle.Characters, battle.LevelData, stop)!));
        if (stars > 0) await Ask(RemoteCalls.SetDeathLineLevelFinished, new LevelFinishRequest("", stop, stars, 60));
        return stars > 0;
    }

    private async Task<bool?> FightBlitz()
    {
        if (!Look(static me => BlitzDefinition.Instance.IsUnlocked() && Stable(me).Count >= Team)) return null;
        if ((await Ask(RemoteCalls.GetActiveBlitzEvents, new BlitzEventsRequest())).Events.Find(static tournament => !tournament.IsEnded)?.ID is not { } tournament) return null;
        // Every animal of his has to be in this answer, because the lookups below throw on a
        // missing id.
        var usage = (await Ask(RemoteCalls.GetBlitzCharacterUsage, new BlitzCharacterUsageRequest())).Characters.ToDictionary(static use => use.CharacterID!);
        // Whoever goes for nothing goes first.
        var team = Look(me => LineUp(Stable(me).Where(animal => usage[animal.Id!].CooldownEndTime <= DateTimePro.UnixNow).OrderBy(animal => usage[animal.Id!].Cost), null));
        // Animals that are still resting were left out, so the team may be short although he owns
        // enough.
        if (team.Count < StageTeamUtility.SelectableSlots) return null;
        await Ask(RemoteCalls.SaveBlitzTeam, new BlitzSaveTeamRequest(team));
        var state = await Ask(RemoteCalls.GetBlitzState, new BlitzStateRequest(tournament));
        // He pays with blitz charges only; no cost at all is fine, too. Another currency, too few
        // charges or no opponents end the attempt before a match is started.
        if (state.Cost is { } cost && (cost.Id != BankItemId.BlitzCharge || Look(me => me.Ledger[cost.Id] < cost.Value)) || state.Opponents.Count == 0) return null;
        var opponent = state.Opponents[_dice.Next(state.Opponents.Count)];
        var match = (await Ask(RemoteCalls.StartBlitzMatch, new BlitzMatchStartRequest(tournament, opponent.ID))).MatchID!;
        // The seed is made from the match id, so the duel can't be fought before the start call
        // has returned one.
        var (_, moves) = Look(me => Champion.Fight(new Duel(me.Profile.GetGameplayCharactersData(BlitzDefinition.TeamGroup), Duel.Line(opponent.Characters!), Duel.SeedOf(match))));
        // Won goes out as true however the duel ended. What counts for him is the Won in the
        // server's answer.
        var isWon = (await Ask(RemoteCalls.FinishBlitzMatch, new BlitzMatchFinishRequest(tournament, Won: true, match, moves))).Won;
        await ClaimMilestones(tournament);
        return isWon;
    }

    /// <summary>
    /// Asks for the state again, as the match just finished may have changed the score. All
    /// milestones are gone through, because one match may reach several.
    /// </summary>
    private async Task ClaimMilestones(string tournament)
    {
        var state = await Ask(RemoteCalls.GetBlitzState, new BlitzStateRequest(tournament));
        var milestones = Look(_ => BlitzDefinition.Instance.FindEvent(state.EventName))?.Milestones ?? [];
        // A milestone that is null is passed over, since comparing a number with null gives false.
        for (var index = 0; index < milestones.Count; index++)
            if (!state.ClaimedMilestones.Contains(index) && state.Score >= milestones[index]?.RequiredScore) await Ask(RemoteCalls.ClaimBlitzMilestone, new BlitzClaimMilestoneRequest(tournament, index));
    }

    private async Task<bool?> FightArena()
    {
        if (!Look(static me => ArenaDefinition.Instance.IsUnlocked() && Stable(me).Count >= Team && me.Ledger[BankItemId.ArenaCharge] > 0)) return null;
        // ChooseTeam numbers slots from 1 and the arena from 0, so slot 1 becomes 0.
        var team = Look(static me => ChooseTeam(me, null)).ConvertAll(static member => new CharacterPointerId { CharacterId = member.CharacterId, SlotId = member.SlotId - 1 });
        foreach (var role in (string[])[ArenaRole.Attack, ArenaRole.Defense]) await Ask(RemoteCalls.SaveArenaTeam, new ArenaTeamRequest { Role = role, Characters = team });
        var offer = await Ask(RemoteCalls.GetArenaOpponents, new ArenaOpponentsRequest());
        if (offer.Opponents.Count == 0) return null;
        // The best place for which he is strong enough.
        var own = Look(static me => Stable(me).Take(Team).Sum(PowerOf));
        // Among those no stronger than his best team he takes the smallest rank number, and if all
        // are stronger, the weakest. With a power of 500 against rank 3 with 700, rank 8 with 450
        // and rank 12 with 300, he picks rank 8. The list isn't empty here, so the second MinBy
        // finds somebody.
        var rival = offer.Opponents.Where(opponent => opponent.TeamPower <= own).MinBy(static opponent => opponent.Rank) ?? offer.Opponents.MinBy(static opponent => opponent.TeamPower)!;
        var match = (await Ask(RemoteCalls.StartArenaMatch, new ArenaStartRequest { RequestID = Guid.NewGuid().ToString("N"), SelectionVersion = offer.SelectionVersion, OpponentID = rival.User!.Id })).Match!;
        var (_, moves) = Look(_ => Champion.Fight(new Duel(Duel.Line(match.AttackCharacters!), Duel.Line(match.DefenseCharacters!), match.Seed)));
        // As in the blitz, the result is taken from the server's answer and not from what is sent.
        return (await Ask(RemoteCalls.FinishArenaMatch, new ArenaFinishRequest { MatchID = match.ID, Won = true, Moves = moves })).Match!.Won;
    }

    /// <summary>Fights as a decent beginner does; his stars, or 0.</summary>
    private int Play(GameplayData input) => Look(_ => LevelSimulationRunner.RunOnce(input, _dice.Next(), MostActions, new SensiblePolicy(), new BotPolicy())) is { Outcome: LevelSimulationOutcome.Win } won ? Math.Max(1, won.Stars) : 0;

    private static List<CharacterPointerId> ChooseTeam(Player me, LevelData? level) => LineUp(Stable(me), level);

    /// <summary>The strongest who may come, protectors in front.</summary>
    private static List<CharacterPointerId> LineUp(IEnumerable<CharacterDynamicData> strongestFirst, LevelData? level)
    {
        // Slots count from 1, without those that the level reserves: with slot 2 taken, the first
        // two animals get 1 and 3. Only as many animals are picked as there are places, and with
        // fewer animals Zip leaves the last places empty.
        var places = Enumerable.Range(1, StageTeamUtility.SelectableSlots).Where(slot => !StageTeamUtility.IsReserved(level, slot)).ToList();
        return [.. Beginner.LineUp(strongestFirst.Where(animal => !StageTeamUtility.IsGuest(level, animal.Id) && StageTeamUtility.AllowsCharacter(level, animal.GetCharacterData(), animal, null)).Take(places.Count))
            .Zip(places, static (animal, slot) => new CharacterPointerId { CharacterId = animal.Id, SlotId = slot })];
    }

    private static int PowerOf(CharacterDynamicData animal) => CharacterUtility.CalculatePower(animal.GetCharacterData()!, animal);

    /// <summary>Answers by the rules of the game, as this player has them.</summary>
    private T Look<T>(Func<Player, T> look)
    {
        // The account stays entered only until look returns. A lazy query handed out of it would
        // run too late, so callers finish theirs inside, with ToList or FirstOrDefault.
        var me = Me;
        using var _ = me.Account.Enter();
        return look(me);
    }

    /// <summary>He asks for nothing that the game wouldn't offer, so nobody refuses him.</summary>
    private async Task<TReply> Ask<TRequest, TReply>(RemoteCall<TRequest, TReply> call, TRequest request) where TRequest : class
    {
        // Reads his wallet through Look, so it has to happen before the cached player is dropped
        // below.
        if (request is RequestDTO order) order.AtAnyPrice(Look(static me => me.Account.Wallet.Wallet.Keys.ToList()));
        var answer = await desk.Ask(id, call.Name, Serialization.Serialize(request, call.IsCompressed));
        // Stands before the check for errors, so that he is read again even after a call that
        // failed.
        _me = null;
        if (answer.Error is { } error) throw new InvalidOperationException($"{call.Name} {Serialization.Serialize(request)}: {error.StatusCode} {error.ServerErrorMessage}");
        return Serialization.Deserialize<ServerResponse<TReply>>(answer.Text, call.IsCompressed)!.Payload!;
    }
}

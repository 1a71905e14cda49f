/*
 * Asks the content that was read for whatever would spoil a battle, a prize or a level, and
 * answers with faults, many of which carry the action that takes the broken part out.
 * GameContent.Check fills content.Records and enters the catalogue and texts as current before it
 * lists the results, so these lazy finders belong inside that call. Many walk Each, which pairs a
 * record with its place, and Place words the fault. The finders change nothing themselves:
 * RefuseBroken runs the Refuse actions afterwards and asks everything again until nothing new is
 * refused.
 */
using System.Globalization;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Content;

/// <summary>What must hold in the definitions, so that every battle can be fought and every prize be given.</summary>
public static class DefinitionChecks
{
    /// <summary>
    /// Check gathers the answers to all questions before any Refuse runs, so the order here decides
    /// only the order in which faults are told and refused. RefuseBroken knows a fault by its text
    /// and refuses no text twice, which is also what ends its loop.
    /// </summary>
    public static IReadOnlyList<ContentCheck> All { get; } =
    [
        new("everything can be read", content => content.ReadingFaults),
        new("every definition is read", content =>
            from path in Directory.EnumerateFiles(Path.Combine(content.Root, "definitions"), "*.json")
            let file = $"definitions/{Path.GetFileName(path)}"
            where !content.Reads(file)
            select new ContentFault(file, null, "file", "a class with this ObjectName, listed in Catalogue.Fetched", null)),
        new("no id stands twice", DoubledIds),
        new("characters can fight", content => content.Catalogue.Characters.Characters.SelectMany(character => Character(content, character))),
        new("cards can be played", content => Each<CardData>(content).SelectMany(Card)),
        new("nothing is written in vain", content => Each<StatusData>(content).SelectMany(UnreadStatus).Concat(Each<EffectData>(content).SelectMany(UnreadEffect))),
        new("battles can end", content => Each<StatusSacrifice>(content).Where(place => !place.Record.Disposable).Select(Sacrifice)),
        new("gear can be made", Gears),
        new("amounts are of something", content => Each<BankItem>(content).SelectMany(place => Amount(content.Catalogue, place))),
        new("fighters exist", content => Each<CharacterDynamicData>(content).SelectMany(Fighter)),
        new("waves can enter", content => Each<CharacterStageData>(content).SelectMany(Wave)),
        new("levels can be fought", content => Each<LevelData>(content).SelectMany(place => Level(content, place))),
        new("the slot machine can stop and pay", content => Each<PachinkoPrize>(content).SelectMany(place => Turn(content.Catalogue, place))),
        new("the death line can run", DeathLine),
        new("the arena pays every place", ArenaPlaces),
        new("the arena's tickets come as it says", ArenaTickets),
        new("tournaments that run are known", content =>
            from id in content.Catalogue.BlitzDefinition.ActiveEvents.Except(content.Catalogue.BlitzDefinition.GetEventIds().Select(static known => known.Id))
            select new ContentFault(content.FileOf(content.Catalogue.BlitzDefinition), id, "ActiveEvents", "one of its events", null)),
        new("letters can be sent", content => Each<Letter>(content).Where(place => place.Record.FindFault(content.Catalogue) is not null)
            .Select(place => place.Fault(place.Record.Title, "", "a letter that can be sent", place.Record.FindFault(content.Catalogue)))),
        new("reminders have an hour", content => Each<NotificationDefBase>(content).Where(place => place.Record.Hour is < 0 or > 23)
            .Select(place => place.Fault(place.Record.Ids?.FirstOrDefault(), "Hour", "0 to 23", place.Record.Hour))),
        new("events have their days", content => Each<EventSeasonData>(content).Where(place => !HasItsDays(place.Record, content.Catalogue.MissionCollection.CalendarType))
            .Select(static place => place.Fault(place.Record.Id, "FirstDay", "no days, or the first and the last as month/day", $"{place.Record.FirstDay}, {place.Record.LastDay}"))),
        new("locks can be opened", content => Each<LockData>(content).SelectMany(Lock)),
    ];

    /// <summary>Every record of a kind in all definitions.</summary>
    internal static IEnumerable<Place<T>> Each<T>(GameContent content) where T : class =>
        from found in content.Records where found.Record is T select new Place<T>((T)found.Record, found);

    /// <summary>A record and where it stands.</summary>
    internal sealed record Place<T>(T Record, FoundRecord Found)
    {
        /// <summary>
        /// Refuses the record itself unless the caller puts something else into Refuse. An empty
        /// field leaves the record's path without a dot behind it. A null in found becomes an empty
        /// text, which the fault shows as "nothing".
        /// </summary>
        public ContentFault Fault(string? id, string field, string expected, object? found) =>
            new(Found.File, id, field.Length == 0 ? Found.Path : $"{Found.Path}.{field}", expected, $"{found}") { Refuse = Found.Remove };

        /// <summary>For what a battle can't begin without. Its level stays where it is, or those behind it would move, and closed.</summary>
        public ContentFault BattleFault(string? id, string field, string expected, object? found) =>
            Fault(id, field, expected, found) with { Refuse = Found.Find<LevelData>() is { } level ? () => level.Locks = [null] : Found.Remove };
    }

    /// <summary>
    /// Asks each list by itself, so a gear and a chest may share an id. Campaigns are asked twice,
    /// since neither Id nor LevelId may stand twice. Characters stand one to a file, so the fault
    /// names the file of the first; it has no Refuse, and both stay in the catalogue.
    /// </summary>
    private static IEnumerable<ContentFault> DoubledIds(GameContent content)
    {
        var catalogue = content.Catalogue;
        return Twice(content, catalogue.GearCollection, catalogue.GearCollection.Items, gear => gear.Id)
            .Concat(Twice(content, catalogue.OrbDefinition, catalogue.OrbDefinition.Orbs, orb => orb.Id))
            .Concat(Twice(content, catalogue.LevelCollection, catalogue.LevelCollection.Campaigns, campaign => campaign.Id))
            .Concat(Twice(content, catalogue.LevelCollection, catalogue.LevelCollection.Campaigns, campaign => campaign.LevelId))
            .Concat(Twice(content, catalogue.ChallengeCollection, catalogue.ChallengeCollection.Challenges, challenge => challenge.Id))
            .Concat(Twice(content, catalogue.EventLevelCollection, catalogue.EventLevelCollection.Seasons, season => season.Id))
            .Concat(Twice(content, catalogue.ChestCollection, catalogue.ChestCollection.Chests, chest => chest.Id))
            .Concat(Twice(content, catalogue.SupplyDefinition, catalogue.SupplyDefinition.Pools, pool => pool.Id))
            .Concat(Twice(content, catalogue.AchievementDefinition, catalogue.AchievementDefinition.Achievements, achievement => achievement.Id))
            .Concat(catalogue.Characters.Characters.GroupBy(character => character.Id).Where(group => group.Count() > 1)
                .Select(group => new ContentFault(content.FileOf(group.First()), group.Key, "Id", "an id of its own", "a second character")));
    }

    /// <summary>
    /// GroupBy keeps the order of the list, so Skip(1) spares the first record with an id and tells
    /// those behind it. Records without an id share the key null and count as doubles too.
    /// </summary>
    private static IEnumerable<ContentFault> Twice<T>(GameContent content, DefinitionObject definition, List<T>? records, Func<T, string?> id) =>
        (records ?? []).GroupBy(id).SelectMany(group => group.Skip(1).Select(second =>
            new ContentFault(content.FileOf(definition), group.Key, "Id", "an id that stands once", "a second one") { Refuse = () => records!.Remove(second) }));

    /// <summary>
    /// Every fault here refuses the whole character and not the part that is wrong, so one unknown
    /// GearId takes it out of the catalogue. Further faults of the same character find it gone and
    /// remove nothing more.
    /// </summary>
    private static IEnumerable<ContentFault> Character(GameContent content, CharacterData character)
    {
        var stats = character.BaseStats;
        foreach (var (field, value) in new[] { ("PrimaryStat.Health", stats.Health), ("PrimaryStat.Damage", stats.Damage), ("SecondaryStats.Speed", stats.Speed), ("SecondaryStats.Accuracy", stats.Accuracy) })
            if (value <= 0) yield return Fault($"BaseStats.{field}", "more than 0", value);
        if (character.Cards.Length is 0 or > MostCards) yield return Fault("Cards", $"1 to {MostCards} cards", character.Cards.Length);

        // Without GearUpgrades the comparison with null is false and the loop doesn't run, so a
        // character may have none. Indexes in the path count from 0: GearUpgrades[0].Gears[1] is
        // the second piece of the first upgrade.
        for (var level = 0; level < character.GearUpgrades?.Count; level++)
        {
            var gears = character.GearUpgrades[level].Gears ?? [];
            if (gears.Count != CharacterGearUpgrade.SlotCount) yield return Fault($"GearUpgrades[{level}].Gears", $"{CharacterGearUpgrade.SlotCount} pieces", gears.Count);
            for (var slot = 0; slot < gears.Count; slot++)
                if (GearCollection.Instance.FindGearData(gears[slot].GearId) is null)
                    yield return Fault($"GearUpgrades[{level}].Gears[{slot}].GearId", "a gear of gear_collection", gears[slot].GearId);
        }

        ContentFault Fault(string field, string expected, object? found) =>
            new(content.FileOf(character), character.Id, field, expected, $"{found}") { Refuse = () => content.Catalogue.Characters.Characters.Remove(character) };
    }

    private const int MostCards = 3;

    private static ContentFault Sacrifice(Place<StatusSacrifice> place) =>
        place.Fault(null, nameof(StatusSacrifice.Disposable), "true, or its side can't be hurt any more", false);

    // An author who sets what its kind doesn't read means something that the card won't do. It can be played all the same.
    private static IEnumerable<ContentFault> UnreadStatus(Place<StatusData> place)
    {
        var status = place.Record;
        // Scope is held against Character, the other two against a new status of the same kind,
        // and only where the Show flag beside them is false. If such a kind starts with a Value of
        // 1, then 1 passes and 0 is a fault.
        if (!status.ShowScope && status.Scope != StatusScope.Character) yield return Fault(nameof(status.Scope), StatusScope.Character, status.Scope);
        if (!status.ShowValue && status.Value != Plain(status).Value) yield return Fault(nameof(status.Value), Plain(status).Value, status.Value);
        if (!status.ShowLegacyCumulative && status.IsCumulative != Plain(status).IsCumulative)
            yield return Fault(nameof(status.IsCumulative), Plain(status).IsCumulative, status.IsCumulative);

        ContentFault Fault(string field, object expected, object found) =>
            place.Fault(null, field, $"{expected} as for every {status.Type}", found) with { Refuse = null };
    }

    /// <summary>
    /// A new object of the same class carries the defaults of its kind, which needn't be 0 or
    /// false. CreateInstance throws where a class of status has no constructor without parameters.
    /// </summary>
    private static StatusData Plain(StatusData status) => (StatusData)Activator.CreateInstance(status.GetType())!;

    private static IEnumerable<ContentFault> UnreadEffect(Place<EffectData> place)
    {
        // Unlike a status, an effect is held against 0 and not against a new one of its kind.
        if (!place.Record.ShowValue && place.Record.Value != 0)
            yield return place.Fault(null, nameof(EffectData.Value), $"none for a {place.Record.Type}", place.Record.Value) with { Refuse = null };
    }

    private static IEnumerable<ContentFault> Card(Place<CardData> place)
    {
        var card = place.Record;
        if (card.Levels.Length == 0) yield return place.Fault(card.Id, "Levels", "a level", null);
        // A single ConditionSelf, or ConditionAlly with IsAlly true, is enough for a fault,
        // whatever the other conditions say. ConditionAlly with IsAlly false passes.
        if (Array.Exists(card.TargetConditions, condition => condition is ConditionAlly { IsAlly: true } or ConditionSelf))
            yield return place.Fault(card.Id, "TargetConditions", "conditions that an opponent can meet", "none that one can");
        for (var i = 0; i < card.Levels.Length; i++)
        {
            if (card.Levels[i].RequiredMana < 1) yield return place.Fault(card.Id, $"Levels[{i}].RequiredMana", "a cost of at least 1", card.Levels[i].RequiredMana);
            if (card.Levels[i].AbilityChains.Length == 0) yield return place.Fault(card.Id, $"Levels[{i}].AbilityChains", "something that it does", null);
        }
    }

    private static IEnumerable<ContentFault> Gears(GameContent content)
    {
        var gears = content.Catalogue.GearCollection;
        foreach (var place in Each<GearData>(content))
        {
            var gear = place.Record;
            foreach (var part in gear.Parents ?? [])
            {
                if (gears.FindGearData(part.Id) is null) yield return place.Fault(gear.Id, "Parents", "gears of gear_collection", part.Id);
                if (part.Value < 1) yield return place.Fault(gear.Id, "Parents", $"at least 1 {part.Id}", part.Value);
            }
            // The gear is given as both arguments, to ask whether it turns up among its own parts.
            // Such a gear could never be made, as it would be needed first.
            if (gears.IsGearExistsInParents(gear.Id, gear.Id)) yield return place.Fault(gear.Id, "Parents", "parts that don't need it", gear.Id);
            // Only a gear with parts needs a cost; where Parents is missing or empty, 0 passes.
            if (gear.Parents is { Count: > 0 } && gear.Cost <= 0) yield return place.Fault(gear.Id, "Cost", "more than 0", gear.Cost);
        }
    }

    /// <summary>
    /// The place of the item decides what is refused. In a member named like UnlockCost nothing is.
    /// An entry of a list, whose place ends in ']' as in Prizes[2], goes alone. A single member
    /// such as Prize takes the record around it along, or goes itself where nothing is around it.
    /// </summary>
    private static IEnumerable<ContentFault> Amount(Catalogue catalogue, Place<BankItem> place)
    {
        var (item, found) = (place.Record, place.Found);
        if (!catalogue.KnowsItem(item.Id)) yield return Fault("Id", "a currency, gear, shard, potion or frame", item.Id);
        if (item.Value <= 0) yield return Fault("Value", "more than 0", item.Value);

        // Without its price a thing would be free, and of an unknown coin nobody has any. A prize goes, with whatever is nothing without it.
        ContentFault Fault(string field, string expected, object? came) => place.Fault(item.Id, field, expected, came) with
        {
            Refuse = IsPrice(found.Place) ? null : found.Place.EndsWith(']') ? found.Remove : found.Around?.Remove ?? found.Remove,
        };
    }

    /// <summary>
    /// Goes by the member's name alone, and by its case: UnlockCost matches, unlockcost doesn't. A
    /// new member that holds a price needs one of the two words in its name, or a bad amount in it
    /// removes the thing instead of only being told.
    /// </summary>
    private static bool IsPrice(string member) => member.Contains("Cost", StringComparison.Ordinal) || member.Contains("Price", StringComparison.Ordinal);

    private static IEnumerable<ContentFault> Fighter(Place<CharacterDynamicData> place)
    {
        var fighter = place.Record;
        if (fighter.GetCharacterData() is not { } data)
        {
            yield return place.BattleFault(fighter.Id, "Id", "a character of definitions/characters", fighter.Id);
            yield break;
        }
        // A fighter without a list of cards passes. A card without an id is looked up as an empty
        // text, so GetCard never gets a null from here.
        foreach (var card in fighter.Cards ?? [])
            if (data.GetCard(card.Id ?? "") is null) yield return place.BattleFault(fighter.Id, "Cards", $"cards of {fighter.Id}", card.Id);
    }

    private static IEnumerable<ContentFault> Wave(Place<CharacterStageData> place)
    {
        if (place.Record.Characters is not { Count: > 0 } fighters)
        {
            yield return place.BattleFault(null, "Characters", "somebody", null);
            yield break;
        }
        // One group for each slot, so a shared slot is told once, however many stand in it. With
        // fighters in 1, 3 and 3 the last is named as wrong and the first as the one who stands
        // there. Two in slot 8 give both faults.
        foreach (var slot in fighters.GroupBy(fighter => fighter.SlotId))
        {
            if (slot.Key is < 1 or > 7) yield return place.BattleFault(slot.First().Character?.Id, "SlotId", "1 to 7", slot.Key);
            if (slot.Count() > 1)
                yield return place.BattleFault(slot.Last().Character?.Id, "SlotId", "a slot of its own", $"{slot.Key}, where {slot.First().Character?.Id} stands");
        }
    }

    private static IEnumerable<ContentFault> Level(GameContent content, Place<LevelData> place)
    {
        var level = place.Record;
        // A LocationId of Farm needs the text Farm_Name. LacksText answers false when a whole
        // table couldn't be read, so an unreadable file of texts doesn't close every level.
        if (content.LacksText($"{level.LocationId}_Name")) yield return Fault("LocationId", "a place that has a name", level.LocationId);
        if (level.OpponentStages is not { Count: > 0 }) yield return Fault("OpponentStages", "a wave", null);
        // It can be played without a potion, and without a face.
        if (level.OpponentElixir is { } elixir && content.Catalogue.Elixirs.GetElixirData(elixir) is null) yield return Fault("OpponentElixir", "a potion of definitions/elixirs", elixir) with { Refuse = null };
        if (level.ChapterPageCharacterId is { } face && CharacterCollection.Instance.GetCharacter(face) is null)
            yield return Fault("ChapterPageCharacterId", "a character of definitions/characters", face) with { Refuse = null };

        ContentFault Fault(string field, string expected, object? found) => place.BattleFault(null, field, expected, found);
    }

    private static IEnumerable<ContentFault> Turn(Catalogue catalogue, Place<PachinkoPrize> place)
    {
        var (prize, table) = (place.Record, place.Found.Find<PachinkoPrizeData>());
        var signs = prize.Items ?? [];
        // The counts must add up to Reels exactly. With 3 reels, 2 of one sign and 1 of another
        // pass, while 2 alone don't; a missing list adds up to 0.
        if (signs.Sum(static sign => sign.Count) != PachinkoPrize.Reels) yield return Fault("Items", $"a sign for each of {PachinkoPrize.Reels} reels", signs.Sum(static sign => sign.Count));
        // Random is asked for its count, each other sign for its place among the definition's
        // Items. Two Randoms must therefore be two entries of 1, not one of 2. Where Items is
        // missing, each other sign is a fault.
        foreach (var sign in signs)
            if (sign.Id == PachinkoPrizeItem.Random ? sign.Count > 1 : catalogue.PachinkoDefinition.Items?.Exists(item => item.Id == sign.Id) != true)
                yield return Fault("Items", "signs of the reels, or one Random for each other", $"{sign.Count} {sign.Id}");
        // An empty prize passes. Elixirs, chests and characters need a filled list in the table,
        // so without a table they fail, and one unknown chest fails them all. Value must be above
        // 0 for a character or a plain item, but isn't asked for elixirs and chests.
        var isThere = prize.Prize switch
        {
            null or "" => true,
            PachinkoPrize.Elixir => table?.ElixirPrizes is { Count: > 0 },
            PachinkoPrize.Chest => table?.ChestIds is { Count: > 0 } chests && chests.TrueForAll(chest => catalogue.ChestCollection.GetChest(chest) is not null),
            PachinkoPrize.Character => table?.CharacterIds is { Count: > 0 } && prize.Value > 0,
            _ => catalogue.KnowsItem(prize.Prize) && prize.Value > 0,
        };
        if (!isThere) yield return Fault("Prize", "something that there is, and how much of it", $"{prize.Value} {prize.Prize}");

        ContentFault Fault(string field, string expected, object? found) => place.Fault(prize.Prize, field, expected, found);
    }

    private static IEnumerable<ContentFault> DeathLine(GameContent content)
    {
        // Each fault takes out only its own entry, and the death line goes on with the rest. The
        // removals wait until Check has returned, so these lists don't change while they are
        // walked.
        var line = content.Catalogue.DeathLineDefinition;
        foreach (var enemy in line.Enemies.Where(static enemy => CharacterCollection.Instance.GetCharacter(enemy) is null))
            yield return Fault("Enemies", "characters of definitions/characters", enemy, () => line.Enemies.Remove(enemy));
        foreach (var place in line.LocationIds.Where(place => content.LacksText($"{place}_Name")))
            yield return Fault("LocationIds", "places that have a name", place, () => line.LocationIds.Remove(place));
        // The length of EnemyUpgradeOffsets is the number of opponents at a stop, who must all
        // differ. So an enemy refused in one pass can break a pack in the next: a stop of 7 passes
        // with 7 enemies, but with 6 left 7 is too many, and the pack goes.
        foreach (var pack in line.LevelPacks)
            if (pack.Levels.Count == 0 || pack.Levels.Exists(stop => stop.EnemyUpgradeOffsets.Length is < 1 or > 7 || stop.EnemyUpgradeOffsets.Length > line.Enemies.Count))
                yield return Fault("LevelPacks", "stops with 1 to 7 opponents, each another one", pack.Levels.Count, () => line.LevelPacks.Remove(pack));

        ContentFault Fault(string field, string expected, object? found, Action refuse) => new(content.FileOf(line), null, field, expected, $"{found}") { Refuse = refuse };
    }

    /// <summary>The wallet fills them up; the arena's pages say how many there are.</summary>
    private static IEnumerable<ContentFault> ArenaTickets(GameContent content)
    {
        var arena = content.Catalogue.ArenaDefinition;
        // Without a ticket among the currencies there is nothing to compare. The two faults below
        // have no Refuse, so RefuseBroken passes them over and the arena keeps its numbers.
        if (content.Catalogue.BankDef.Currencies.GetValueOrDefault(BankItemId.ArenaCharge) is not { } ticket) yield break;
        if (ticket.AutoSourceInterval != arena.RechargeSeconds) yield return new(content.FileOf(arena), null, nameof(arena.RechargeSeconds), $"the {ticket.AutoSourceInterval} of bank_defs.json", $"{arena.RechargeSeconds}");
        if (ticket.MaxCapacity != arena.DailyCharges) yield return new(content.FileOf(arena), null, nameof(arena.DailyCharges), $"the {ticket.MaxCapacity} of bank_defs.json", $"{arena.DailyCharges}");
    }

    private static IEnumerable<ContentFault> ArenaPlaces(GameContent content)
    {
        var arena = content.Catalogue.ArenaDefinition;
        // The walk below counts on bands that follow each other, so where they don't, that error
        // is the only one told.
        if (arena.DailyRewardRangeError is { } error)
        {
            yield return Fault("bands of ranks that follow each other", error);
            yield break;
        }
        // The lowest rank that no band has covered yet, which needs the bands in order of From.
        // With bands 1 to 10 and 21 to 50 it is 11 after the first; 21 is above that, so "none for
        // 11 to 20" is told.
        var next = 1;
        foreach (var band in (arena.DailyRewards ?? []).OrderBy(static band => band!.From))
        {
            if (band!.From > next) yield return Fault("prizes for every rank from 1 to the last band", string.Create(CultureInfo.InvariantCulture, $"none for {next} to {band.From - 1}"));
            if (band.Rewards.Count == 0) yield return Fault($"prizes for the ranks from {band.From}", null);
            next = band.To + 1;
        }

        ContentFault Fault(string expected, string? found) => new(content.FileOf(arena), null, nameof(arena.DailyRewards), expected, found);
    }

    private static bool HasItsDays(EventSeasonData season, CalendarType calendar)
    {
        if (season.FirstDay is null && season.LastDay is null) return true;
        try
        {
            // Only whether there is a run matters, not which one. The fixed moment keeps the
            // answer the same on whatever day it is asked. A FormatException counts as a fault in
            // the days; any other exception goes through.
            return season.FindRun(DateTimeOffset.UnixEpoch, calendar) is not null;
        }
        catch (FormatException)
        {
            return false;
        }
    }

    private static IEnumerable<ContentFault> Lock(Place<LockData> place)
    {
        if (place.Record is CampaignLevelLock campaign)
        {
            // Null for an unknown campaign as well as for one without a list of levels, and both
            // are told alike. Otherwise Level may reach the number of levels: of 20, level 20
            // passes and 21 doesn't.
            var levels = LevelCollection.Instance.GetCampaign(campaign.CampaignId)?.Levels?.Count;
            if (levels is null) yield return Fault(campaign.CampaignId, "CampaignId", "a campaign", campaign.CampaignId);
            else if (campaign.Level > levels) yield return Fault(campaign.CampaignId, "Level", $"at most {levels}", campaign.Level);
        }
        if (place.Record is EventLevelLock season && EventLevelCollection.Instance.GetSeason(season.SeasonId) is null)
            yield return Fault(season.SeasonId, "SeasonId", "a season", season.SeasonId);

        // A lock that can't be opened keeps its door closed by itself.
        ContentFault Fault(string id, string field, string expected, object? found) => place.Fault(id, field, expected, found) with { Refuse = null };
    }
}

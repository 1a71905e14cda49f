/*
 * Checks the game's content as a whole: that the real files are without faults, survive a round
 * trip through the serializer and give cards truthful texts, and that spoilt content is reported
 * at the right place. Faults are made in two ways: BrokenRecords changes a catalogue after it was
 * read, while the tests of files and texts edit a ContentCopy before reading. GameContent.Read
 * keeps what it could read and leaves the judging to Check with the shared list of checks.
 * GameContent.Open is used where a test wants the catalogue as the game gets it, with broken
 * records taken out or closed. Code that reaches its data through Instance or Current needs an
 * account, catalogue or texts entered first.
 */
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Workshop.Checks;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Tests.Content;

public sealed class ContentTests
{
    /// <summary>
    /// The text checks get the rules' assembly because code asks for texts too; a fault of that
    /// kind starts with "code:" and the class that wants the text.
    /// </summary>
    private static readonly IEnumerable<ContentCheck> _checks = DefinitionChecks.All.Concat(TextChecks.With(typeof(GameContent).Assembly));

    /// <summary>
    /// The faults are joined and compared with an empty text, so a failure prints them instead of a
    /// bare count.
    /// </summary>
    [Fact]
    public void All_content_is_sound() =>
        Assert.Equal("", string.Join("\n", GameContent.Read(Game.ContentFolder).Check(_checks)));

    [Fact]
    public void Whatever_a_file_says_is_written_back()
    {
        var content = GameContent.Read(Game.ContentFolder);
        var catalogue = content.Catalogue;
        // The enum converter is added to this serializer alone, so the shared settings keep
        // writing numbers.
        var named = JsonSerializer.Create(Serialization.Settings);
        named.Converters.Add(new StringEnumConverter());
        foreach (var definition in catalogue.Definitions.Where(static definition => definition is not StringTableStorage).Concat(catalogue.Characters.Characters).Concat(catalogue.Elixirs.Elixirs))
        {
            var file = JObject.Parse(File.ReadAllText(Path.Combine(Game.ContentFolder, content.FileOf(definition))));
            var written = JObject.FromObject(definition, Serialization.Serializer);
            // Files name a kind where the game writes its number; both mean the same.
            var writtenByName = JObject.FromObject(definition, named);
            // The walk goes from the file to the object: a member that the class doesn't know, or
            // that gets lost on the way, has no token at its path and fails. Members that only the
            // written form has are not looked at, nor are empty lists and objects, which hold no
            // values.
            foreach (var value in file.Descendants().OfType<JValue>())
                Assert.True(Same(value, written.SelectToken(value.Path)) || Same(value, writtenByName.SelectToken(value.Path)),
                    $"{definition.ObjectName}: {value.Path} is {value}, written back as {written.SelectToken(value.Path)}");
        }

        // DeepEquals tells an integer from a fraction, so a 5 in the file and a written 5.0 would
        // differ. Numbers are therefore compared once more as floats, which also forgives digits
        // that a float can't hold. A missing token is no JValue and is never the same.
        static bool Same(JValue value, JToken? written) => written is JValue other
            && (JToken.DeepEquals(value, other) || value.Type is JTokenType.Integer or JTokenType.Float && other.Type is JTokenType.Integer or JTokenType.Float && (float)value == (float)other);
    }

    [Theory]
    [InlineData("Fox-1", 0)]
    [InlineData("Fox-1", 2)]
    public void A_card_says_what_it_does(string id, int level)
    {
        // Entering the account makes its catalogue the current one, which
        // CharacterCollection.Instance needs; leaving the test ends that again.
        using var _ = Game.NewAccount().Enter();
        var card = CharacterCollection.Instance.GetCharacter("Fox")!.GetCard(id)!;
        var damage = card.Levels[level].AbilityChains[0].Abilities[0].Effects[0].Value;
        Assert.Contains($"{damage}٪", card.GetDescription(level));
        Assert.Equal(damage, card.GetEffectValue(EffectType.Damage, level));
        // A gain is told from the level before, so level 0 has none to compare. For level 2 the
        // text must name the damage of level 1 first and end with that of level 2.
        if (level > 0) Assert.Matches($@"{card.Levels[level - 1].AbilityChains[0].Abilities[0].Effects[0].Value}% .+ {damage}%$", card.GetGain(level));
        // No text exists for this id, so the title falls back to the id itself.
        Assert.Equal("fox", new CardData { Id = "fox" }.Title);
    }

    [Theory]
    [InlineData("Sheep", "Sheep-3")]
    [InlineData("Kalamari", "Kalamari-2")]
    [InlineData("Pig", "Pig-2")]
    public void A_card_that_strikes_many_tells_what_one_of_them_takes(string animal, string id)
    {
        using var _ = Game.NewAccount().Enter();
        var card = CharacterCollection.Instance.GetCharacter(animal)!.GetCard(id)!;
        // The value for each target must be the card's Damage parameter as it stands. Level 1 is
        // an index here, thus the second level.
        Assert.Equal(card.GetParameterValue("Damage", 1), card.GetEffectValueForEach(EffectType.Damage, 1));
    }

    /// <summary>
    /// Levels are counted from index 1, as the first is not a gain over anything. A card of three
    /// levels is asked for 1 and 2, which a failure prints as levels 2 and 3. The query yields only
    /// the cards without a text, so an empty result is success.
    /// </summary>
    [Fact]
    public void Whoever_pays_for_a_better_card_reads_what_he_gains()
    {
        using var _ = Game.NewAccount().Enter();
        Assert.Empty(
            from animal in CharacterCollection.Instance.Characters
            where !animal.IsBotOnly
            from card in animal.Cards
            from level in Enumerable.Range(1, card.Levels.Length - 1)
            where card.GetGain(level).Length == 0
            select $"{card.Id}, level {level + 1}");
    }

    [Theory]
    [MemberData(nameof(BrokenRecords))]
    public void A_broken_record_is_named_by_file_id_and_field(string expected, Action<Catalogue> breakIt)
    {
        // The content is read anew for each case, because breakIt changes the catalogue in place.
        var content = GameContent.Read(Game.ContentFolder);
        breakIt(content.Catalogue);
        // One change may cause several faults, as a renamed character loses its texts and its
        // references. So the expected line has to be among them, not alone.
        Assert.Contains(expected, content.Check(_checks).Select(fault => fault.ToString()));
    }

    /// <summary>
    /// Pairs the exact line of a fault with the change that causes it. A line holds the file, the
    /// id of the record where there is one, the member's path as the file nests it, what was
    /// expected and what was found. Indexes in paths start at 0, so Cards[1] is Fox-2. Removing the
    /// third band of the arena's daily rewards leaves ranks 4 to 6 without a prize, and the second
    /// enemy put into slot 1 meets the Wolf there.
    /// </summary>
    public static TheoryData<string, Action<Catalogue>> BrokenRecords => new()
    {
        { "definitions/characters/Fox.json: Fox: BaseStats.SecondaryStats.Speed: expected more than 0, found 0", c => Fox(c).BaseStats.Speed = 0 },
        { "definitions/characters/Fox.json: Fox-2: Cards[1].Levels[0].RequiredMana: expected a cost of at least 1, found 0", c => Fox(c).Cards[1].Levels[0].RequiredMana = 0 },
        { "definitions/characters/Fox.json: Fox-1: Cards[0].TargetConditions: expected conditions that an opponent can meet, found none that one can", c => Fox(c).Cards[0].TargetConditions = [new ConditionAlly()] },
        { "definitions/characters/Fox.json: Cards[0].Levels[0].AbilityChains[0].Abilities[0].Statuses[0].Value: expected 0 as for every Stun, found 5", c => Fox(c).Cards[0].Levels[0].AbilityChains[0].Abilities[0].Statuses = [new StatusStun { Value = 5 }] },
        { "definitions/characters/Fox.json: Id: expected a text Fax_Name, found nothing", c => Fox(c).Id = "Fax" },
        { "definitions/characters/Fox.json: Fox-1: Cards[0].Levels[0]: expected an effect or status named Damage, as the card's text asks, found nothing", c => Fox(c).Cards[0].Levels[0].AbilityChains = [] },
        { "definitions/level_collection.json: Wolf: TutorialLevel.OpponentStages[0].SlotId: expected a slot of its own, found 1, where Wolf stands", c => Enemies(c)[1].SlotId = 1 },
        { "definitions/level_collection.json: Unicorn: TutorialLevel.OpponentStages[0].Characters[0].Character.Id: expected a character of definitions/characters, found Unicorn", c => Enemies(c)[0].Character!.Id = "Unicorn" },
        { "definitions/level_collection.json: Gold: TutorialLevel.FirstTimeRewards[0].Items[0].Id: expected a currency, gear, shard, potion or frame, found Gold", c => c.LevelCollection.TutorialLevel!.FirstTimeRewards![0]!.Items![0].Id = "Gold" },
        { "definitions/orb_definition.json: PowerCore: Orbs[2].CurrencyCost.Value: expected more than 0, found 0", c => c.OrbDefinition.Orbs![2].CurrencyCost!.Value = 0 },
        { "definitions/arena_definition.json: DailyRewards: expected prizes for every rank from 1 to the last band, found none for 4 to 6", c => c.ArenaDefinition.DailyRewards!.RemoveAt(2) },
        { "definitions/death_line_definition.json: Enemies: expected characters of definitions/characters, found Unicorn", c => c.DeathLineDefinition.Enemies[0] = "Unicorn" },
        { "definitions/gear_collection.json: bell-2_Gear: Id: expected an id that stands once, found a second one", c => c.GearCollection.Items![0].Id = "bell-2_Gear" },
    };

    [Fact]
    public void A_misspelt_member_is_found_with_its_place_and_the_rest_is_read()
    {
        using var copy = new ContentCopy();
        // A wrong member name costs that member alone, and the fault carries the name as the file
        // spells it.
        copy.Edit("definitions/characters/Fox.json", text => text.Replace("\"InitialRank\"", "\"IntialRank\""));
        // Half a file is no valid JSON, so no member can be blamed and the field is "file".
        copy.Edit("definitions/characters/Pig.json", text => text[..(text.Length / 2)]);

        var content = GameContent.Read(copy.Folder);
        Assert.Equal(
            [("definitions/characters/Fox.json", "IntialRank"), ("definitions/characters/Pig.json", "file")],
            content.ReadingFaults.Select(fault => (fault.File, fault.Field)));
        // The cards of Fox are still there, although the same file has a fault.
        Assert.Equal(3, Fox(content.Catalogue).Cards.Length);
    }

    [Fact]
    public void A_definition_that_nobody_reads_is_named()
    {
        using var copy = new ContentCopy();
        // The object is valid but empty, so the one fault comes from its name, which no class in
        // the catalogue answers to.
        File.WriteAllText(Path.Combine(copy.Folder, "definitions", "unread_definition.json"), "{}");
        Assert.Equal(["definitions/unread_definition.json: file: expected a class with this ObjectName, listed in Catalogue.Fetched, found nothing"],
            GameContent.Read(copy.Folder).Check(_checks).Select(fault => fault.ToString()));
    }

    /// <summary>Each costs one line, however many records want the text, and all other texts are read.</summary>
    [Theory]
    [InlineData("\"Good for the eyes. And", "Good for the eyes. And", "texts/dynamic.csv($): TrainingModule3_Desc: row: expected an end to each quotation, found a quotation mark without another")]
    [InlineData("\nFox_Shard_Title,", "\nFox_Shard_Title,,", "texts/dynamic.csv($): Fox_Shard_Title: row: expected 3 columns, found 4")]
    [InlineData("\nFox_Shard_Title,", "\nFox_Shrad_Title,", "definitions/characters/Fox.json: Id: expected a text Fox_Shard_Title, found nothing")]
    [InlineData("\nTime_Remaining_Day,", "\nTime_Remaining_Dya,", "code: TimeHelper: expected a text Time_Remaining_Day, found nothing")]
    [InlineData("\nStunToast,", "\nWinPage_Title,x,x\nStunToast,", "texts/static.csv: WinPage_Title: key: expected a key that stands once, found one that stands among the run-time texts too")]
    [InlineData("\nStunToast,", "\nStonToast,", "code: BattleLogic: expected a text StunToast, found nothing")]
    [InlineData("\nProfileLevelLock_Desc,", "\n_Desc,", "code: LockData: expected a text ProfileLevelLock_Desc, found nothing")]
    [InlineData("key,fa", "key,fe", "texts/dynamic.csv: header: expected a column fa, found key,fe,en")]
    public void A_text_that_is_spoilt_or_missing_is_named_once(string written, string spoilt, string expected)
    {
        using var copy = new ContentCopy();
        var line = 0;
        copy.Edit("texts/dynamic.csv", text =>
        {
            // Should the wanted piece no longer stand in the file, place is -1 and the slice below
            // throws, so the case can't pass without having spoilt anything.
            var place = text.IndexOf(written, StringComparison.Ordinal);
            line = 1 + text[..(place + 1)].Count(letter => letter == '\n');
            return text[..place] + spoilt + text[(place + written.Length)..];
        });

        // Edit has already run the lambda, so line is set by now. The list must hold this one
        // fault and no more, which proves that a spoilt row doesn't drag others along.
        Assert.Equal([expected.Replace("$", $"{line}")], GameContent.Read(copy.Folder).Check(_checks).Select(fault => fault.ToString()));
    }

    [Fact]
    public void A_misspelt_prize_is_lost_and_a_misspelt_price_can_not_be_paid()
    {
        using var copy = new ContentCopy();
        copy.Edit("definitions/chest_collection.json", text => text.Replace("\"Id\": \"TrainingModule1\"", "\"Id\": \"Tea\""));
        // Only the id of the currency changes; the amount stays and is expected below as 100 Coim.
        copy.Edit("definitions/upgrade_definition.json", text => text.Replace("\"Cost\": [{\"Id\": \"Coin\"", "\"Cost\": [{\"Id\": \"Coim\""));

        var content = GameContent.Open(copy.Folder);

        // Open leaves out the prize with the unknown id, and the coins beside it remain.
        Assert.Equal(["200 Coin"], content.Catalogue.ChestCollection.Chests![0].Fillings![0].Prizes!.Select(prize => $"{((CurrencyItem)prize!).Prize}"));
        using var _ = Current.Enter(content.Catalogue);
        // Experience and coins are plentiful, so nothing but the misspelt currency can be missing.
        // The price is kept rather than dropped, as a dropped one would make the upgrade free.
        var deal = Growth.CanImprove(new CharacterDynamicData("Fox", userInteracted: true) { XP = 100_000 }, Fox(content.Catalogue).Cards[0], new TempWallet(new Dictionary<string, long> { ["Coin"] = 1_000_000 }));
        Assert.Equal(["100 Coim"], deal.Missing.Select(item => $"{item}"));
    }

    /// <summary>A level whose battle couldn't begin as it was written is closed; all others stay open and in their places.</summary>
    [Fact]
    public void Broken_records_stay_out_of_the_game()
    {
        using var copy = new ContentCopy();
        copy.Edit("definitions/level_collection.json", text =>
        {
            var levels = JObject.Parse(text);
            // Paths count from 0, so these are the second and the fifth level of the first
            // campaign. A path that leads nowhere gives null and fails here.
            levels.SelectToken("_campaigns[0]._levels[1].OpponentStages[0].Characters[0].Character.Id")!.Replace("Wlof");
            levels.SelectToken("_campaigns[0]._levels[4].LocationId")!.Replace("nowhere");
            return levels.ToString();
        });
        // The minus makes the speed negative, for which the whole character is left out.
        copy.Edit("definitions/characters/Fox.json", text => text.Replace("\"Speed\": ", "\"Speed\": -"));

        var content = GameContent.Open(copy.Folder);

        using var _ = Current.Enter(content.Catalogue);
        Assert.Null(content.Catalogue.Characters.GetCharacter("Fox"));
        Assert.All(content.Catalogue.LevelCollection.Campaigns!, campaign => Assert.All(campaign.Levels!, (level, index) =>
        {
            // An enemy without character data marks a level as broken, which covers the misspelt
            // Wolf and also any level where Fox would fight. The unknown location doesn't show in
            // the enemies, so that level is named by hand. Comparing by index also proves that
            // closed levels keep their places.
            var isBroken = level.GetAllEnemies().Exists(enemy => enemy?.GetCharacterData() is null) || (campaign.Id, index) == ("Campaign1", 4);
            Assert.Equal(!isBroken, level.Locks.AreOpen());
        }));
        // The reason for the lock is a text, so the texts must be entered besides the catalogue.
        using var texts = Current.Enter(content.Texts);
        Assert.Contains("بسته است", content.Catalogue.LevelCollection.GetLevel("Campaign1", 1)!.GetLockDescription());
    }

    private static CharacterData Fox(Catalogue catalogue) => catalogue.Characters.GetCharacter("Fox")!;

    /// <summary>
    /// Hands out the first stage of the tutorial as the catalogue holds it, so that a change to an
    /// enemy is seen by the checks.
    /// </summary>
    private static List<CharacterPointerData> Enemies(Catalogue catalogue) => catalogue.LevelCollection.TutorialLevel!.OpponentStages![0].Characters!;
}

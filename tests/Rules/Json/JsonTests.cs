/*
 * Fixes the JSON forms that saved and served data rely on: dictionaries, stored pair lists,
 * copies, the wallet and the polymorphic locks. Most tests read a short text with Serialization,
 * change or write the object, and compare the outcome literally. Because whole texts are compared,
 * property order and written defaults are part of what is checked.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Rules.Tests.Json;

public sealed class JsonTests
{
    [Fact]
    public void Dictionaries_are_plain_objects_and_replace_what_was_there()
    {
        var bank = Serialization.Deserialize<BankDef>("""{"Currencies":{"Coin":{"Id":"Coin","InitialCount":5}}}""")!;
        // Json.NET by default adds to a dictionary that is already there, which would leave Coin
        // beside XP. Here the new map has to take the old one's place.
        Serialization.Populate(Newtonsoft.Json.Linq.JObject.Parse("""{"Currencies":{"XP":{"Id":"XP"}}}"""), bank);
        Assert.Equal(["XP"], bank.Currencies.Keys);
        // The splits cut out the text between Prizes and LevelPacks, so this line depends on
        // LevelPacks being written directly after Prizes.
        Assert.Equal("""{"3":[],"7":[]}""", Serialization.Serialize(Serialization.Deserialize<DeathLineDefinition>("""{"Prizes":{"3":[],"7":[]}}""")!).Split("\"Prizes\":")[1].Split(",\"LevelPacks")[0]);
    }

    [Fact]
    public void A_stored_list_keeps_the_first_of_a_doubled_key()
    {
        var dictionary = new SDictionary<string, int>();
        dictionary.Pairs.AddRange([new() { Key = "a", Value = 1 }, new() { Key = "a", Value = 2 }, new() { Key = "b", Value = 3 }]);
        // Reading fills the dictionary from Pairs, where the first "a" wins. Writing rebuilds
        // Pairs from the dictionary, so three pairs shrink to two.
        dictionary.OnAfterDeserialize();
        dictionary.OnBeforeSerialize();
        Assert.Equal("[a:1, b:3]", dictionary.ToString());
        Assert.Equal(2, dictionary.Pairs.Count);
    }

    [Fact]
    public void Copies_share_nothing_and_hold_no_defaults_twice()
    {
        var energy = new CampaignEnergyDefinition { LoginGiftWindowStartHours = [7] };
        var copy = energy.CloneJson();
        // If reading appended to a list that the constructor had filled, the copy would hold the
        // default hours as well as the 7.
        Assert.Equal([7], copy.LoginGiftWindowStartHours);
        Assert.Equal(energy.PurchasePrices, copy.PurchasePrices);
        Assert.NotSame(energy.PurchasePrices, copy.PurchasePrices);
    }

    [Fact]
    public void The_wallet_travels_as_its_three_maps()
    {
        var wallet = new UserWallet { ["Coin"] = 5 };
        Assert.Equal("""{"Wallet":{"Coin":5},"AutoSourceRemTimes":{},"InfiniteCurrencies":{}}""", Serialization.Serialize(wallet));
        // Populating replaces the whole Wallet map, unlike SyncWallet, which keeps unnamed
        // currencies. Coin is gone and reads as 0 rather than failing.
        Serialization.Populate(Newtonsoft.Json.Linq.JObject.Parse("""{"Wallet":{"XP":7}}"""), wallet);
        Assert.Equal((0, 7), (wallet["Coin"], wallet["XP"]));
    }

    [Theory]
    [InlineData("""{"Count":1}""", typeof(JsonSerializationException), "Missing 'LockType' property.")]
    [InlineData("""{"Type":"Padlock"}""", typeof(JsonSerializationException), "Unknown LockType: Padlock")]
    [InlineData("""{"Type":3}""", typeof(ArgumentOutOfRangeException), "No lock has this kind.")]
    public void An_unknown_kind_is_refused(string json, Type error, string message) =>
        Assert.StartsWith(message, Assert.Throws(error, () => Serialization.Deserialize<LockData>(json)).Message);

    [Fact]
    public void A_kind_is_read_by_name_or_number_and_written_as_a_number()
    {
        var locks = Serialization.Deserialize<List<LockData>>("""[{"Type":"Tag","Tag":{"Type":"Role","Tag":"Healer"}},{"Type":0,"Level":3},null]""")!;
        // Names go in and numbers come out, for the lock and for the tag inside it. Count was not
        // given and is written with its default of 1, and the null entry keeps its place.
        Assert.Equal("""[{"Type":2,"Tag":{"Type":3,"Tag":"Healer"},"Count":1},{"Type":0,"Level":3},null]""", Serialization.Serialize(locks));
    }
}

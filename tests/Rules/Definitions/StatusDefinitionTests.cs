/*
 * Pins down how card data is turned from JSON into typed records and back. One test feeds older
 * strength numbers to StatusData and compares the resulting kind and its GetValue; another does
 * the same for duration and expiry. A third runs six record families through one reader and
 * compares the refusals. The last sends the cards of the whole catalogue through Serialization
 * twice and compares the text.
 */
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Policies;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Tests.Definitions;

/// <summary>How cards' statuses, effects and conditions are read, old ones too.</summary>
public sealed class StatusDefinitionTests
{
    /// <summary>
    /// A null value marks a record whose strength fits no known kind: it is still read, but
    /// GetValue then throws. OffenseUp with 100 and 50 stays OffenseUp and gives 50, 25 and 25
    /// becomes MinorOffenseUp, and 40 and 40 keeps its kind without a value. SpeedUp shows that a
    /// written 3 is not handed through, since 50 comes out.
    /// </summary>
    [Theory]
    [InlineData("""{"Type": "OffenseUp", "DamageIncrease": 100, "FocusIncrease": 50}""", StatusType.OffenseUp, 50)]
    [InlineData("""{"Type": "OffenseUp", "DamageIncrease": 25, "FocusIncrease": 25, "TurnCount": 4}""", StatusType.MinorOffenseUp, 25)]
    [InlineData("""{"Type": "OffenseUp", "DamageIncrease": 40, "FocusIncrease": 40}""", StatusType.OffenseUp, null)]
    [InlineData("""{"Type": 81, "Value": 5}""", StatusType.MinorRegeneration, 5)]
    [InlineData("""{"Type": "Regeneration", "Value": 7}""", StatusType.Regeneration, null)]
    [InlineData("""{"Type": "SpeedUp", "Value": 3}""", StatusType.SpeedUp, 50)]
    [InlineData("""{"Type": "Evade", "Value": 5, "MaxStacks": 0, "UseCount": 2}""", StatusType.Evade, 2)]
    [InlineData("""{"Type": "MinorBleeding"}""", StatusType.MinorBleeding, 22)]
    public void Old_strengths_become_the_kind_that_they_mean(string json, StatusType type, int? value)
    {
        var status = Serialization.Deserialize<StatusData>(json)!;
        Assert.Equal(type, status.Type);
        if (value is { } expected) Assert.Equal(expected, status.GetValue());
        else Assert.Contains("requires designer review", Assert.Throws<InvalidOperationException>(() => status.GetValue()).Message, StringComparison.Ordinal);
        // One row carries a TurnCount, and its 4 has to survive the change of kind.
        if (json.Contains("TurnCount", StringComparison.Ordinal)) Assert.Equal(4, status.TurnCount);
    }

    /// <summary>
    /// The written duration gives way to the kind's own: Taunt comes out as Temporary although its
    /// TurnCount is 0, and Evade as Persistent although 10 was written.
    /// </summary>
    [Fact]
    public void A_kind_lasts_as_long_as_its_rules_say()
    {
        var taunt = Serialization.Deserialize<StatusData>("""{"Type": "Taunt", "Duration": 0, "TurnCount": 0, "UseCount": 1, "ExpiryTiming": 1}""")!;
        Assert.Equal((StatusDuration.Temporary, StatusExpiryTiming.TurnStart), (taunt.Duration, taunt.ExpiryTiming));
        var evade = Serialization.Deserialize<StatusData>("""{"Type": "Evade", "Duration": 10}""")!;
        Assert.Equal(StatusDuration.Persistent, evade.Duration);
    }

    /// <summary>
    /// The messages name the property differently from the JSON, where the key is "Type" for all
    /// six families, so they are compared word for word.
    /// </summary>
    [Theory]
    [InlineData(typeof(StatusData), "Missing 'StatusType' property.", "Unknown StatusType: x")]
    [InlineData(typeof(EffectData), "Missing 'EffectType' property.", "Unknown EffectType: x")]
    [InlineData(typeof(ConditionData), "Missing 'conditionType' property.", "Unknown ConditionType: x")]
    [InlineData(typeof(FilterData), "Missing 'FilterType' property.", "Unknown FilterType: x")]
    [InlineData(typeof(CardPolicyData), "Missing 'PolicyType' property.", "Unknown PolicyType: x")]
    [InlineData(typeof(ExecutionData), "Missing 'Execution' property.", "Unknown ExecutionType: x")]
    public void A_record_without_a_kind_is_refused(Type family, string missing, string unknown)
    {
        Assert.Equal(missing, Read("{}").Message);
        Assert.Equal(unknown, Read("""{"Type": "x"}""").Message);
        // A number outside the known kinds fails with another exception than an unknown name does,
        // and a caller that catches JsonSerializationException does not catch this one.
        Assert.Throws<ArgumentOutOfRangeException>(() => JsonConvert.DeserializeObject("""{"Type": 999}""", family, Serialization.Settings));

        JsonSerializationException Read(string json) =>
            Assert.Throws<JsonSerializationException>(() => JsonConvert.DeserializeObject(json, family, Serialization.Settings));
    }

    [Fact]
    public void Every_card_of_the_game_is_written_as_it_was_read()
    {
        foreach (var character in Game.NewAccount().Catalogue.Characters.Characters)
        {
            // The first writing is the yardstick. Reading it and writing it again must give the
            // same text, which finds lost or altered fields without needing equality on CardData.
            var written = JsonConvert.SerializeObject(character.Cards, Serialization.Settings);
            Assert.Equal(written, JsonConvert.SerializeObject(Serialization.Deserialize<CardData[]>(written), Serialization.Settings));
        }
    }
}

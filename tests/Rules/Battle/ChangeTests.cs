/*
 * Proves how changes form a tree and what the tree guarantees: one parent for each child, listing
 * by depth, JSON that restores kinds and parents, stopping, and merging of previews. The tests
 * build small trees by hand with Add and AddRange, or read them from JSON, without a battle.
 * MarkPlaying returns a scope whose disposal completes the change, and the test of stopping
 * depends on which scopes are still open.
 */
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>The trees of changes: how they are built, travel, play and stop.</summary>
public sealed class ChangeTests
{
    [Fact]
    public void A_tree_lists_itself_level_by_level_and_takes_nobody_twice()
    {
        // A holds B with D, and C with E.
        var (a, b, c, d, e) = (new DamageChange(), new HealChange(), new DamageChange(), new DestroyChange(), new DamageChange());
        b.Add(d);
        c.Add(e);
        a.AddRange([b, c]);

        Assert.Equal([b, c, d, e], a.GetAllSubChanges());
        // False looks at direct children only, which leaves C; true goes down the whole tree and
        // finds E as well. A itself is a DamageChange too, but is not counted.
        Assert.Equal([c], a.GetSubChangesOfType<DamageChange>(false));
        Assert.Equal([c, e], a.GetSubChangesOfType<DamageChange>(true));
        Assert.Same(a, d.GetRoot());
        Assert.StartsWith("Change already has parent.", Assert.Throws<InvalidOperationException>(() => a.Add(d)).Message, StringComparison.Ordinal);
        Assert.Equal(
            """
            +- DamageChange (NotPlayed){}
            |  +- HealChange (NotPlayed){}
            |  |  +- DestroyChange (NotPlayed){}
            |  +- DamageChange (NotPlayed){}
            |     +- DamageChange (NotPlayed){}

            """,
            a.PrettyPrint());
    }

    [Theory]
    [InlineData("""{"Type": 6, "Damage": 5, "SubChanges": null}""", null)]
    [InlineData("""{"Type": "Damage", "Damage": 5, "SubChanges": [{"Type": 8}]}""", null)]
    [InlineData("""{"Damage": 5}""", "Missing 'changeType' property.")]
    [InlineData("""{"Type": "damage"}""", "Unknown ChangeType: damage")]
    public void A_kind_is_read_by_name_or_number(string json, string? error)
    {
        if (error is not null)
        {
            Assert.Equal(error, Assert.Throws<JsonSerializationException>(() => Serialization.Deserialize<Change>(json)).Message);
            return;
        }

        var change = Assert.IsType<DamageChange>(Serialization.Deserialize<Change>(json));
        Assert.Equal(5, change.Damage);
        // The JSON holds no parents, so reading must set them. With SubChanges null this also
        // proves that a list is there, because Assert.All throws on null.
        Assert.All(change.SubChanges, child => Assert.Same(change, child.Parent));
    }

    [Fact]
    public void Identifiers_travel_as_bare_numbers()
    {
        var change = new MessageChange(new PlayerId(1), "Hi") { CardId = new CardId(7) };
        var json = JsonConvert.SerializeObject(change, Serialization.Settings);
        Assert.Contains("\"PlayerId\":1,\"TargetId\":null,\"CardId\":7", json, StringComparison.Ordinal);
        // An unset nullable identifier stays null both ways, while a plain CardId read from null
        // becomes -1.
        Assert.Null(((MessageChange)Serialization.Deserialize<Change>(json)!).TargetId);
        Assert.Equal(new CardId(-1), Serialization.Deserialize<CardId>("null"));
        Assert.Equal("Unexpected token String when parsing CardId.", Assert.Throws<JsonSerializationException>(() => Serialization.Deserialize<CardId>("\"7\"")).Message);
    }

    [Fact]
    public void A_soft_stop_lets_what_plays_finish_and_a_forced_one_does_not()
    {
        var (root, playing, waiting) = (new DamageChange(), new HealChange(), new DestroyChange());
        root.AddRange([playing, waiting]);
        using var rootPlays = root.MarkPlaying();
        var plays = playing.MarkPlaying();
        var token = waiting.CancellationToken;
        Assert.True(waiting.WillChangeBePlayed());

        root.CancelTree();
        // The soft stop marks the waiting change as completed but leaves its token alone; only the
        // forced stop below cancels it.
        Assert.False(token.IsCancellationRequested);
        Assert.True(waiting.IsCompleted());
        Assert.False(root.IsCompletedRecursive(out var incomplete));
        // The root is named as the incomplete one because rootPlays stays open until the test
        // ends.
        Assert.Same(root, incomplete);
        Assert.Throws<ChangeAlreadyPlayedException>(() => playing.MarkPlaying());

        plays.Dispose();
        Assert.Equal(PlayStatus.Completed, playing.Status);
        root.ForceCancelTree();
        Assert.True(waiting.CancellationToken.IsCancellationRequested);
    }

    [Fact]
    public void Previews_of_one_target_are_summed_up()
    {
        // One card takes all cases in turn, each building on the last: damage 10 less heal 4
        // leaves damage 6, then heal 12 less damage 6 leaves heal 6. Resurrect 3 replaces what was
        // there rather than adding to it.
        var card = new PreviewCardChange();
        var cases = new[]
        {
            (EffectType.Damage, 10, 10, EffectType.Damage),
            (EffectType.Heal, 4, 6, EffectType.Damage),
            (EffectType.Heal, 12, 6, EffectType.Heal),
            (EffectType.Resurrect, 3, 3, EffectType.Resurrect),
        };
        foreach (var (effect, value, sum, left) in cases)
        {
            card.AddRange([new PreviewChange { Effect = effect, Value = value }]);
            var preview = Assert.Single(card.GetSubChangesOfType<PreviewChange>(false));
            Assert.Equal((left, sum), (preview.Effect, preview.Value));
        }
    }
}

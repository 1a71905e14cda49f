/*
 * Loads the card motions of a content root and reports each name in them that leads nowhere. `All`
 * offers this as one check, whose work is `Faults`: it reads the motions and hands each, with the
 * file it came from, to `FaultsOf`, which calls itself for `Alone`. Loading happens when `Faults`
 * is called, the comparing only as its result is enumerated.
 */
using Cowbell.Rules.Content;
using Newtonsoft.Json;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>What `check` asks of the cards' motions: that everything they name is there.</summary>
public static class CardChecks
{
    public static IReadOnlyList<ContentCheck> All { get; } = [new("cards can be played", Faults)];

    private static IEnumerable<ContentFault> Faults(GameContent content)
    {
        CardMotions motions;
        // Motions that can't be parsed leave nothing to compare, so the broken JSON becomes the
        // only fault; other exceptions pass through.
        try { motions = new CardMotions(Path.Combine(content.Root, "cards")); }
        catch (JsonException broken) { return [new ContentFault("cards", null, "JSON", "a sound file", broken.Message)]; }
        return motions.All.SelectMany(card => FaultsOf(content, motions.Files[card.Key], card.Key, card.Value));
    }

    private static IEnumerable<ContentFault> FaultsOf(GameContent content, string file, string card, CardMotion motion)
    {
        // `plain.json` holds motions for everybody.
        var animal = file == "cards/plain.json" ? null : Path.GetFileNameWithoutExtension(file);
        // Motions for everybody have no animal of their own, so they are measured against the body
        // of `GhostDonkey`, and their ids aren't looked up.
        var species = Bestiary.Default[animal ?? "GhostDonkey"];
        if (animal != null && !card.EndsWith("-answer", StringComparison.Ordinal) && content.Catalogue.Characters.GetCharacter(animal)?.GetCard(card) is null)
            yield return Fault("id", $"a card of {animal}", card);
        // The markers below are read from this motion; without it the steps and `Alone` go
        // unchecked.
        if (!species.Knows(motion.Motion))
        {
            yield return Fault("motion", "one in motions/", motion.Motion);
            yield break;
        }

        if (motion.Aims is { } bone && Skeleton.Find(bone) is null) yield return Fault("aims", "a bone", bone);
        var markers = species[motion.Motion].Markers.Select(static marker => marker.Name).ToArray();
        if (!markers.Contains("End")) yield return Fault("motion", "one with the marker End", motion.Motion);
        foreach (var step in motion.Steps)
        {
            // `Pass` is no marker: it counts only with `ThroughRow`. A step without `At` has
            // `Fire`, so the motion needs that marker.
            if (step.At == CardStep.Pass ? motion.Goes != Course.ThroughRow : !markers.Contains(step.At)) yield return Fault("at", $"one of {string.Join(", ", markers)}", step.At);
            foreach (var (field, effect) in new[] { ("effect", step.Effect), ("burst", step.Burst), ("flight.effect", step.Flight?.Effect) })
                if (effect != null && !EffectData.All.ContainsKey(effect)) yield return Fault(field, "one in places/effects.json", effect);
            foreach (var (field, sound) in new[] { ("sound", step.Sound), ("burstSound", step.BurstSound) })
                if (sound != null && !new SoundName(sound).Exists) yield return Fault(field, "a sound", sound);
            if (step.Flight is not { } flight) continue;
            if (flight.Thing is { } thing && !(thing == "weapon" ? species.SlotNames.Contains(thing) : PictureIndex.Default.Has(thing))) yield return Fault("flight.thing", "weapon or a picture", thing);
            if (flight.From is { } from && species.Anatomy.Anchors.All(anchor => anchor.Name != from)) yield return Fault("flight.from", "a place of the drawing", from);
            // No slot at all is fine; 0 or 8 is a fault.
            if (flight.Slot is < 1 or > 7) yield return Fault("flight.slot", "a slot from 1 to 7", $"{flight.Slot}");
        }
        // Its faults carry the same file and card id as the outer motion's.
        if (motion.Alone is { } alone)
            foreach (var fault in FaultsOf(content, file, card, alone)) yield return fault;

        ContentFault Fault(string field, string expected, string found) => new(file, card, field, expected, found);
    }
}

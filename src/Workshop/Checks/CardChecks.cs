/*
 * Tests the motions of cards against the animals that play them, the card catalogue, the picture
 * index and the lists of effects and sounds. The public Faults goes through the motions, finds the
 * animal by the file's name and its card by the motion's key, and leaves the fields of a motion to
 * the private Faults. Changes then tells what the card does by its data, and Brings whether a step
 * shows it. Nothing stops at the first fault, except that a motion unknown to the animal is not
 * looked at further.
 */
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Content;

namespace Cowbell.Workshop.Checks;

/// <summary>What `check` asks of card motions: that everything they name is there, on the very animal that plays them.</summary>
public static class CardChecks
{
    public static IReadOnlyList<ContentCheck> All { get; } = [new("cards can be played", static content => Faults(new CardMotions(Path.Combine(content.Root, "cards")), content))];

    /// <summary>
    /// Problems from reading the files come first; the motions that could be read are still checked
    /// after them.
    /// </summary>
    public static IEnumerable<ContentFault> Faults(CardMotions motions, GameContent content)
    {
        foreach (var problem in motions.Problems) yield return problem;
        foreach (var (card, motion) in motions.All)
        {
            // The file's name is the animal's id: `cards/GhostDonkey.json` holds the motions of
            // GhostDonkey.
            var file = motions.Files[card];
            // `plain.json` holds motions for everybody.
            var animal = file == "cards/plain.json" ? null : Path.GetFileNameWithoutExtension(file);
            // A key with the mark Late is for the delayed part of a card. Without the mark it must
            // be what OwnWay makes of the animal and one of its cards.
            var played = card.Replace(CardMotions.Late, "", StringComparison.Ordinal);
            // Stays null for `plain.json`, for an animal that the catalogue doesn't know and for a
            // key that fits none of its cards.
            var does = animal is null ? null : content.Catalogue.Characters.GetCharacter(animal)?.Cards.FirstOrDefault(own => CardMotions.OwnWay(animal, own.Id) == played);
            // An animal's `-answer` belongs to no card, so it may go without one.
            if (animal != null && card != $"{animal}-answer" && does is null) yield return new(file, card, "id", $"a card of {animal}", card);
            // A motion can carry a second one in Alone, which has to pass the same questions by
            // itself: a step in one doesn't make up for its lack in the other.
            foreach (var one in motion.Alone is { } alone ? (CardMotion[])[motion, alone] : [motion])
            {
                // Motions for everybody are tried on GhostDonkey, so what they name must be there
                // on that animal.
                foreach (var (field, expected, found) in Faults(one, Bestiary.Default[animal ?? "GhostDonkey"])) yield return new(file, card, field, expected, found);
                // Without a card Changes yields nothing, and so no step is demanded of plain
                // motions and answers.
                foreach (var kind in Changes(does, isLate: card != played).Where(kind => !one.Steps.Any(step => Brings(step, kind)))) yield return new(file, card, "steps", $"one that brings the card's {kind}", null);
            }
        }
    }

    /// <summary>What a card does to people, on any of its levels.</summary>
    private static IEnumerable<ChangeType> Changes(CardData? card, bool isLate)
    {
        // `is` binds before `==`, so this keeps the delayed abilities for a late motion and the
        // others for a usual one. The levels are taken together: a status that comes only on the
        // highest level must still be shown.
        var abilities = (card?.Levels ?? []).SelectMany(static level => level.AbilityChains).SelectMany(static chain => chain.Abilities).Where(ability => ability.ExecutionData is DelayedExecution == isLate).ToArray();
        if (Array.Exists(abilities, static ability => ability.Statuses.Length > 0)) yield return ChangeType.Status;
        // Effects of other types demand no step.
        foreach (var (effect, change) in ((EffectType, ChangeType)[])[(EffectType.Damage, ChangeType.Damage), (EffectType.Heal, ChangeType.Heal), (EffectType.Resurrect, ChangeType.Resurrect)])
            if (Array.Exists(abilities, ability => Array.Exists(ability.Effects, one => one.Type == effect))) yield return change;
    }

    /// <summary>
    /// If Hit is set it alone decides: above 0 the step brings damage and nothing else, at 0
    /// nothing at all. Without Hit an empty Shows stands for all kinds, a filled one only for those
    /// it lists.
    /// </summary>
    private static bool Brings(CardStep step, ChangeType kind) => step.Hit is { } hit ? hit > 0 && kind == ChangeType.Damage : step.Shows.Count == 0 || step.Shows.Contains(kind);

    private static IEnumerable<(string Field, string Expected, string? Found)> Faults(CardMotion motion, Species species)
    {
        // The markers below are asked of this very motion, so there is nothing to go on with if
        // the animal doesn't know it.
        if (!species.Knows(motion.Motion))
        {
            yield return ("motion", "a motion of the library", motion.Motion);
            yield break;
        }
        if (motion.Aims is { } bone && Skeleton.Find(bone) is null) yield return ("aims", "a bone", bone);
        var markers = species[motion.Motion].Markers.Select(static marker => marker.Name).ToArray();
        if (!markers.Contains("End")) yield return ("motion", "one with the marker End", motion.Motion);
        // A slash marks the address of a picture. A name without one must be a slot of the animal
        // or a choice among its weapon drawings.
        if (motion.Holds is { } held && !(held.Contains('/') ? PictureIndex.Default.Has(held) : species.SlotNames.Contains(held) || HasWeapon(held)))
            yield return ("holds", "a drawing of his weapon, a slot of his, or a picture", held);
        if (motion.Steps.Count == 0) yield return ("steps", "at least one", null);
        foreach (var step in motion.Steps)
        {
            // Pass is no marker of the motion but a moment of its own, allowed only where the
            // course is ThroughRow. Any other moment must be among the markers.
            if (step.At == CardStep.Pass ? motion.Goes != Course.ThroughRow : !markers.Contains(step.At))
                yield return ("at", $"a marker of {motion.Motion}: {string.Join(", ", markers)}", step.At);
            if (step.On is { } place && !HasPlace(place)) yield return ("on", "a bone or a place of his drawing", place);
            if (step.Forces is { } forced && !species.Knows(forced)) yield return ("forces", "a motion of the library", forced);
            if (step.Reacts is { } reaction && !species.Knows(reaction)) yield return ("reacts", "a motion of the library", reaction);
            if (step.Looks is { } look && !Glaze.All.ContainsKey(look)) yield return ("looks", string.Join(", ", Glaze.All.Keys), look);
            if (step.Leaves is { } keepsake)
            {
                if (!PictureIndex.Default.Has(keepsake.Thing)) yield return ("leaves.thing", "a picture", keepsake.Thing);
                if (Skeleton.Find(keepsake.On) is null) yield return ("leaves.on", "a bone", keepsake.On);
            }
            foreach (var (field, effect) in ((string, string?)[])[("effect", step.Effect), ("burst", step.Burst), ("guard", step.Guard)])
                if (effect != null && !EffectData.All.ContainsKey(effect)) yield return (field, $"an effect of effects.json: {string.Join(", ", EffectData.All.Keys)}", effect);
            foreach (var (field, sound) in ((string, string?)[])[("sound", step.Sound), ("burstSound", step.BurstSound), ("flight.catchSound", step.Flight?.CatchSound)])
                if (sound != null && !new SoundName(sound).Exists) yield return (field, $"a sound: {string.Join(", ", SoundName.All)}", sound);
            // From here on only steps with a flight are asked.
            if (step.Flight is not { } flight) continue;
            if (flight.Duration <= 0) yield return ("flight.duration", "more than 0 seconds", $"{flight.Duration}");
            if (flight.Slot is < 1 or > 7) yield return ("flight.slot", "a slot from 1 to 7", $"{flight.Slot}");
            if (flight.Most < 1) yield return ("flight.most", "at least 1", $"{flight.Most}");
            // A flight may start at a bone, an anchor of the animal or the sky. It may end at a
            // bone, the ground or the sky, but not at an anchor.
            if (flight.From is { } from && from != "sky" && !HasPlace(from)) yield return ("flight.from", "a bone or a place of his drawing", from);
            if (flight.To is { } to && to is not ("ground" or "sky") && Skeleton.Find(to) is null) yield return ("flight.to", "a bone, ground or sky", to);
            if (flight.Limb is { } limb && !species.SlotNames.Contains(limb)) yield return ("flight.limb", "a slot of his", limb);
            if (flight.Caught is { } caught && !(markers.Contains("Wait") && markers.Contains(caught))) yield return ("flight.caught", $"a marker of {motion.Motion} after Wait", caught);
            // Just one of the two must be set: both null or both given make the two sides equal,
            // which is the fault.
            if (flight.Bolt is null == (flight.Thing is null)) yield return ("flight", "a thing or a bolt", null);
            // The word `weapon` is no address but means what the animal has in hand: either the
            // motion names it in Holds, or the animal has a weapon drawing with an empty choice.
            if (flight.Thing == "weapon" ? motion.Holds is null && !HasWeapon("") : flight.Thing is { } thing && !PictureIndex.Default.Has(thing))
                yield return ("flight.thing", "what he holds, or a picture", flight.Thing);
        }

        // Bones are looked up in the one Skeleton, anchors in the anatomy of this animal, so the
        // same name can pass for one animal and fail for another.
        bool HasPlace(string name) => Skeleton.Find(name) != null || species.Anatomy.Anchors.Any(anchor => anchor.Name == name);
        // A weapon part without a picture doesn't count, for there would be nothing to show.
        bool HasWeapon(string drawing) => species.Anatomy.Parts.Any(part => part.Slot == "weapon" && part.Choice == drawing && part.Picture.Length > 0);
    }
}

/*
 * Checks that places, effects and the machines of the story have the pictures they name, that
 * effects fade in time and that somebody plays them. Most questions are short queries over
 * LocationData, EffectData and the picture index. Unplayed instead gathers the names that cards,
 * code, templates and larger effects use, and reports the effects left over. Score reads one
 * machine's file and turns a failure to read it into a fault.
 */
using System.Xml.Linq;
using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Rules.Content;
using Newtonsoft.Json.Linq;

namespace Cowbell.Workshop.Checks;

/// <summary>Questions about `places/places.json`, `places/effects.json` and the machines in `story`.</summary>
public static class PlaceChecks
{
    /// <summary>
    /// Art of an effect may begin with `-`, which is no part of the address and is cut off before
    /// the lookup. A fade may end together with its part's life: with a life up to 400 ms an end at
    /// 400 passes and one at 401 is a fault.
    /// </summary>
    public static IReadOnlyList<ContentCheck> All { get; } =
    [
        new("places have their layers", _ =>
            from place in LocationData.All
            from layer in place.Layers
            let address = place.Address(layer.Art)
            where !PictureIndex.Default.Has(address)
            select new ContentFault("places/places.json", place.Name, "layers", "groups of its drawing", address)),
        new("whatever passes through places has its picture", _ =>
            from place in LocationData.All
            from passer in place.Passers
            where !PictureIndex.Default.Has(passer.Art)
            select new ContentFault("places/places.json", place.Name, "passers", "a picture", passer.Art)),
        new("effects have their pictures", _ =>
            from effect in EffectData.All
            from part in effect.Value.Parts
            from art in part.Art
            where !PictureIndex.Default.Has(art.TrimStart('-'))
            select new ContentFault("places/effects.json", effect.Key, "art", "a picture", art)),
        new("nothing in an effect goes before it has faded", _ =>
            from effect in EffectData.All
            from part in effect.Value.Parts
            where part.Fade.End > part.Life.To
            select new ContentFault("places/effects.json", effect.Key, "fade", $"an end within its life of {part.Life.To} ms", $"{part.Fade.End} ms")),
        new("every effect is played", Unplayed),
        new("machines can play their scores", content => Directory.EnumerateFiles(Path.Combine(content.Root, "story"), "*.json").SelectMany(Score)),
    ];

    /// <summary>Cards play them, code and templates by their name, or a larger effect of which they are a part.</summary>
    private static IEnumerable<ContentFault> Unplayed(GameContent content)
    {
        const string effects = "places/effects.json";
        var cards = new CardMotions(Path.Combine(content.Root, "cards"));
        // Nobody knows then what the unreadable ones play.
        if (cards.Problems.Count > 0) return [];
        // Parsed as plain JSON, because a part may be just a string there, the name of another
        // effect.
        var written = JObject.Parse(File.ReadAllText(Path.Combine(content.Root, effects)));
        // Names must match whole: a text in the code or an attribute's value counts only if it
        // equals the effect's name. Steps without an effect add null, which matches no name and
        // does no harm. An effect named as a part counts as played, while the larger one needs a
        // player of its own.
        HashSet<string?> played =
        [
            .. from motion in cards.All.Values
               from step in motion.Steps.Concat(motion.Alone?.Steps ?? [])
               from effect in (string?[])[step.Effect, step.Burst, step.Guard]
               select effect,
            .. CodeReader.WordsIn(typeof(PageTemplates).Assembly),
            .. from file in Directory.EnumerateFiles(Path.Combine(content.Root, "views"), "*.xml", SearchOption.AllDirectories)
               from attribute in XDocument.Load(file).Descendants().Attributes()
               select attribute.Value,
            .. from effect in written.PropertyValues()
               from part in effect["parts"] ?? new JArray()
               where part.Type == JTokenType.String
               select (string?)part,
        ];
        // Goes by the names in the file, so the fault points to an entry that can be found there.
        return written.Properties().Where(effect => !played.Contains(effect.Name)).Select(effect => new ContentFault(effects, effect.Name, "effect", "somebody who plays it", null));
    }

    /// <summary>
    /// Parts that begin with `@` need no drawing; the others must be groups in the machine's own,
    /// so part `wheel` of machine `clock` is looked up as `story/clock/wheel`.
    /// </summary>
    private static IEnumerable<ContentFault> Score(string file)
    {
        var machine = Path.GetFileNameWithoutExtension(file);
        try
        {
            // The file is read at once, while the query is being built, and only the filtering
            // waits for the caller. That is why the catch below can still take the error of an
            // unreadable score.
            return from part in ClockworkScore.Read(file).Parts
                   where !part.StartsWith('@') && !PictureIndex.Default.Has($"story/{machine}/{part}")
                   select new ContentFault($"story/{machine}.json", machine, "parts", "groups of its drawing", part);
        }
        catch (MotionException error)
        {
            // A score that can't be read gives this single fault, and the checks of the other
            // machines go on.
            return [new ContentFault(error.Problem.File, machine, $"line {error.Problem.Line}", error.Problem.Expected, error.Problem.Found)];
        }
    }
}

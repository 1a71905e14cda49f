/*
 * Checks that places and effects refer only to pictures the `PictureIndex` has, and that effect
 * parts finish fading within their life. Each check is a query over `LocationData` or `EffectData`
 * that yields one fault per bad entry.
 */
using Cowbell.Rules.Content;

namespace Cowbell.Game.Core;

/// <summary>Questions about `places/places.json` and `places/effects.json`.</summary>
public static class PlaceChecks
{
    /// <summary>
    /// The checks ignore the content passed in, and their queries run only when enumerated. Leading
    /// dashes are stripped from effect art for the lookup, but the fault shows the name as written.
    /// A fade may end exactly with the shortest reading of `Life.To`: at 800 ms, 800 passes and 801
    /// is a fault.
    /// </summary>
    public static IReadOnlyList<ContentCheck> All { get; } =
    [
        new("places have their layers", _ =>
            from place in LocationData.All
            from layer in place.Layers
            let address = $"places/{place.Name}/{layer.Art}"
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
    ];
}

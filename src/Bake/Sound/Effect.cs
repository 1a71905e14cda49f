/*
 * Reads effects from a file and builds any variant of one as a mix of voices. Load checks the
 * layers and puts named bodies in place before converting, and Variant relies on those checks. All
 * chance in a variant comes from one Dice seeded with its number, so the same number gives the
 * same sound as long as the order of rolls stays.
 */
using Newtonsoft.Json.Linq;
using static Cowbell.Bake.Sound.Units;

namespace Cowbell.Bake.Sound;

/// <summary>A short sound of the game, made in several variants so that it never tires the ear.</summary>
sealed class Effect
{
    public double Db { get; init; }
    public int Variants { get; init; } = 1;
    public Variation Vary { get; init; } = new();
    public double Room { get; init; }
    public double? Loop { get; init; }
    public required Layer[] Layers { get; init; }

    /// <summary>All effects of a file, by name.</summary>
    public static Dictionary<string, Effect> Load(string path)
    {
        var file = SoundFile.Load(path);
        var bodies = (JObject)file["bodies"]!;
        // Variant reads Len without a test, so it must be present here. Only noise may go without
        // hz; it then gets 0.
        foreach (var layer in file.SelectTokens("effects.*.layers[*]"))
            if (layer["len"] is null || layer["hz"] is null && (string?)layer["wave"] != "noise") throw layer.Fault("a layer with len and hz");
        // The array is needed because Replace changes the tree being searched.
        foreach (var name in file.SelectTokens("effects..modes").Where(t => t.Type == JTokenType.String).ToArray())
            name.Replace(bodies[(string)name!] ?? throw name.Fault("the name of a body"));
        return ((JObject)file["effects"]!).Properties().ToDictionary(p => p.Name, p => p.Value.As<Effect>());
    }

    /// <summary>One variant: 0 is as written, the others differ by chance.</summary>
    public Mix Variant(int number)
    {
        var dice = new Dice((uint)number * 7919 + 1);
        dice.Next();
        // Variant 0 loses only these spreads; the chance within a layer's Repeat still applies.
        var vary = number == 0 ? new() : Vary;
        var semis = vary.Semis * dice.Swing();
        var db = vary.Db * dice.Swing();
        var pace = 1 + vary.Time * dice.Swing();

        var voices = new List<Voice>();
        foreach (var layer in Layers)
        {
            var mix = vary.Mix * dice.Swing();
            var repeat = layer.Repeat ?? new();
            // The gap grows by Slower after each stroke: Every 0.1 and Slower 1.5 give starts at
            // 0, 0.1 and 0.25 from the first.
            var (at, gap) = (layer.At * pace, repeat.Every * pace);
            for (var stroke = 0; stroke < repeat.Times; stroke++)
            {
                // Jitter moves only this stroke; the beat in `at` stays exact, so strays don't add
                // up.
                var start = Math.Max(0, at + repeat.Jitter * dice.Swing());
                var shift = semis + repeat.Climb * stroke + repeat.Semis * dice.Swing();
                var level = layer.Db + db + mix + repeat.Fade * stroke + repeat.Db * dice.Swing();
                var tone = new Tone(layer, (layer.Hz ?? 0) * Semitones(shift), layer.Len!.Value, 1, 0, dice.Next());
                voices.Add(new(tone, start, level, layer.Pan, Room, 0));
                at += gap;
                gap *= repeat.Slower;
            }
        }
        // With Room, 0.8 s are left after the last voice for it to die away, otherwise 0.02 s.
        var end = voices.Max(v => v.At + v.Tone.Duration);
        return new() { Voices = voices, Db = Db, Length = end + (Room > 0 ? 0.8 : 0.02), Loop = Loop };
    }
}

/// <summary>How far the variants of an effect may differ.</summary>
sealed class Variation
{
    public double Semis { get; init; }
    public double Db { get; init; }
    public double Time { get; init; }
    public double Mix { get; init; }
}

/*
 * Finds the JSON files under the sound folder and makes one job for each but the instruments,
 * which are an input of each piece of music instead. A music job goes from Score through Mix to
 * Recording and saves one file; the effects job renders and saves each variant of each effect.
 */
namespace Cowbell.Bake.Sound;

/// <summary>Makes all effects and music: for each sound a folder with a file for every variant, WAV, or QOA for the long music that begins anew.</summary>
sealed class Sounds : Step
{
    private const string Effects = "sound/effects.json", Instruments = "sound/music/instruments.json";

    public override string Name => "sound";

    public override IReadOnlyList<string> Recipe =>
    [
        "Band.cs", "Curve.cs", "Dice.cs", "Effect.cs", "Layer.cs", "Line.cs", "Link.cs", "Mix.cs", "PackedSide.cs", "PackedSound.cs", "Packer.cs", "Recording.cs", "Room.cs", "Score.cs",
        "Source.cs", "Strings.cs", "Tone.cs", "Units.cs",
    ];

    public override IEnumerable<Job> Jobs(string content)
    {
        // The file system promises no order, so the paths are sorted to keep the jobs in the same
        // one.
        foreach (var file in Directory.GetFiles(Path.Combine(content, "sound"), "*.json", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            // Forward slashes, so that the comparisons with the two constants hold on Windows too.
            var (source, name) = (Path.GetRelativePath(content, file).Replace('\\', '/'), Path.GetFileNameWithoutExtension(file));
            if (source == Effects) yield return new(name, [source], product => MakeEffects(file, product));
            else if (source != Instruments) yield return new(name, [source, Instruments], product =>
            {
                var music = Score.Load(file).Play(name, Instrument.Load(Path.Combine(content, Instruments))).Render();
                if (music.Loops) product.Save($"{name}/0.qoa", Packer.Pack(music));
                else product.Save($"{name}/0.wav", music.ToWav());
            });
        }
    }

    private static void MakeEffects(string file, Product product)
    {
        var variants = Effect.Load(file)
            .SelectMany(effect => Enumerable.Range(0, effect.Value.Variants).Select(number => (Name: $"{effect.Key}/{number}.wav", Mix: effect.Value.Variant(number))))
            .ToList();
        // Rendering runs in parallel, but the results come back in order and are saved one after
        // another on this thread.
        foreach (var (name, wav) in variants.AsParallel().AsOrdered().Select(variant => (variant.Name, variant.Mix.Render().ToWav())))
            product.Save(name, wav);
    }
}

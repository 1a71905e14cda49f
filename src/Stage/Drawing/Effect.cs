using System.Collections.Concurrent;
using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell;

/// <summary>
/// Something that bursts, glows or flies up for a moment: a blow, a fire, a prize. It plays whenever it is switched on;
/// `content/places/effects.json` says how.
/// </summary>
public sealed class Effect : Component
{
    /// <summary>So far an effect is drawn above the body that it happens to.</summary>
    public const int AboveBody = 2;

    /// <summary>Below everything of its layer, also whoever has stepped back in it.</summary>
    private const int Lowest = -100;

    private readonly List<Particles> _parts = [];
    private EffectData _data = null!;

    /// <summary>Which one it is.</summary>
    public required string Name { get; init; }

    /// <summary>The picture of what somebody has won, where the effect scatters it; otherwise it is coins.</summary>
    public ArtName? Prize { get; init; }

    /// <summary>Where things fly, and how far lightning reaches; from its place, in its own units.</summary>
    public Vector2 Target { get; set; } = new(0, -300);

    /// <summary>Where the ground lies, seen from where the blow lands.</summary>
    public Vector2 Feet { get; set; } = new(0, 170);

    /// <summary>Takes its object away when it is over.</summary>
    public bool Once { get; init; }

    /// <summary>How fast its time runs.</summary>
    public float Pace { get; set; } = 1;

    public bool Over { get; private set; } = true;

    /// <summary>When it began, by the clock of the game.</summary>
    public long Since { get; private set; }

    /// <summary>Seconds from its beginning to the moment of contact.</summary>
    public double Early => _data.Early / 1000;

    /// <summary>Plays an effect at a place below an object, and clears it away afterwards.</summary>
    public static Effect Play(string name, SceneObject below, Vector2 place, Vector2? target = null, float scale = 1, ArtName? prize = null)
    {
        var thing = new SceneObject(name) { Position = place, Scale = new Vector2(scale) };
        var effect = thing.Add(new Effect { Name = name, Once = true, Prize = prize });
        if (target is { } there) effect.Target = (there - place) / scale;
        thing.Parent = below;
        return effect;
    }

    /// <summary>Nothing new comes any more; what is there fades.</summary>
    public void FadeOut(double seconds)
    {
        foreach (var part in _parts) part.FadeOut(seconds);
    }

    /// <summary>For the rest of its time it lies below everything of its layer.</summary>
    public void PutBehind()
    {
        if (Object.DrawOrder is not { } order) return;
        Object.DrawOrder = order with { Order = Lowest };
        foreach (var part in _parts)
            if (part.Object.DrawOrder != null) part.Object.DrawOrder = Object.DrawOrder;
    }

    protected override void Created()
    {
        _data = EffectData.Find(Name, Prize);
        foreach (var style in _data.Parts)
            _parts.Add(new SceneObject(style.Art[0], Object).Add(new Particles(style)));
    }

    protected override void Enabled()
    {
        Over = false;
        Since = Clock.Game.Now;
        foreach (var part in _parts)
        {
            (part.Target, part.Feet, part.Pace) = (Target, Feet, Pace);
            if (Object.DrawOrder is { } order && (part.Style.Behind || part.Style.Halo))
                part.Object.DrawOrder = new DrawOrder(order.Layer, part.Style.Behind ? Lowest : order.Order - AboveBody - 1);
            part.Play(_data.Early);
        }
        if (_data.Flash > 0) LightUp().Go();
        if (_data.Shake > 0) Object.Above<Camera>()?.Shake(_data.Shake, _data.ShakeTime / 1000, Early / Pace);
    }

    private async Task LightUp()
    {
        await Clock.Game.Delay(Early / Pace, Showing);
        // Whoever stands there must be seen.
        Object.Above<Camera>()?.Place?.LightUp(TextColors.Cream.WithAlpha(150), _data.Flash / 1000, 0, Ease.QuadIn);
    }

    protected override void LateUpdate()
    {
        if (Over) return;
        foreach (var part in _parts)
            if (!part.Over) return;
        Over = true;
        if (Once) Object.Destroy();
    }
}

/// <summary>How an effect is made up.</summary>
public sealed record EffectData
{
    private static readonly Lazy<Dictionary<string, EffectData>> _all = new(() => Read(File.ReadAllText(Path.Combine(ContentFolder.Written, "places", "effects.json"))));

    private static readonly ConcurrentDictionary<(string Name, ArtName Prize), EffectData> _scattering = new();

    public static IReadOnlyDictionary<string, EffectData> All => _all.Value;

    /// <summary>Drawn in this order. In the file the name of an effect above stands for all of its parts.</summary>
    public IReadOnlyList<ParticleStyle> Parts { get; init; } = [];

    /// <summary>How far the camera is shaken, in units.</summary>
    public float Shake { get; init; }

    public float ShakeTime { get; init; } = 180;

    /// <summary>Milliseconds for which the window lights up at the moment of contact.</summary>
    public float Flash { get; init; }

    /// <summary>Milliseconds that it begins before the moment of contact.</summary>
    [JsonIgnore]
    public float Early => Math.Max(0, -Parts.Min(part => part.At));

    public static EffectData Find(string name) => All.GetValueOrDefault(name)
        ?? throw new ArgumentException($"There is no effect '{name}' in effects.json. There are: {string.Join(", ", All.Keys)}");

    /// <summary>The same, scattering what was won.</summary>
    public static EffectData Find(string name, ArtName? prize) =>
        // Made once for each: its pictures are painted for just this style.
        prize is { } art ? _scattering.GetOrAdd((name, art), static one => Find(one.Name) with { Parts = [.. Find(one.Name).Parts.Select(part => part.Prize ? part with { Art = [one.Prize.Address] } : part)] }) : Find(name);

    private static Dictionary<string, EffectData> Read(string text)
    {
        var all = JObject.Parse(text);
        var above = new Dictionary<string, JToken>();
        foreach (var (name, effect) in all)
        {
            var parts = effect!["parts"] ?? throw new InvalidDataException($"effects.json, {name}: expected parts, found none.");
            foreach (var part in parts.Where(part => part.Type == JTokenType.String).ToArray())
            {
                if (!above.TryGetValue((string)part!, out var others)) throw new InvalidDataException($"effects.json, {name}: expected a part or the name of an effect above, found '{part}'.");
                foreach (var other in others) part.AddBeforeSelf(other);
                part.Remove();
            }
            above[name] = parts;
        }
        return all.ToObject<Dictionary<string, EffectData>>(new JsonSerializer { MissingMemberHandling = MissingMemberHandling.Error })!;
    }
}

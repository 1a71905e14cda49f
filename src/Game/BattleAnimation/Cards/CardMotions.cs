using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions.Statuses;
using Newtonsoft.Json;

namespace Cowbell.Game.BattleAnimation.Cards;

/// <summary>
/// How every card is played, as `content/cards` has it: a file for each animal, and `plain.json` for cards that have no motion of their own.
/// </summary>
public sealed class CardMotions
{
    private static readonly JsonSerializerSettings _settings = new() { MissingMemberHandling = MissingMemberHandling.Error };
    private static readonly Lazy<CardMotions> _default = new(() => new CardMotions(Path.Combine(ContentFolder.Written, "cards")));

    /// <summary>Follows a card's name where the motion is for what it does some turns later.</summary>
    public const string Late = "-late";

    private readonly Dictionary<string, CardMotion> _motions = [];

    public CardMotions(string folder)
    {
        foreach (var file in Directory.GetFiles(folder, "*.json").Order(StringComparer.Ordinal)) Add(file);
    }

    /// <summary>Those of the game's own content.</summary>
    public static CardMotions Default => _default.Value;

    public IReadOnlyDictionary<string, CardMotion> All => _motions;

    /// <summary>The file in which each is written.</summary>
    public Dictionary<string, string> Files { get; } = [];

    /// <summary>Files that can't be read.</summary>
    public List<ContentFault> Problems { get; } = [];

    /// <summary>Takes over the cards of one animal, who may have come later than the others.</summary>
    public void Add(string file)
    {
        var name = $"cards/{Path.GetFileName(file)}";
        try
        {
            foreach (var (card, motion) in JsonConvert.DeserializeObject<Dictionary<string, CardMotion>>(File.ReadAllText(file), _settings) ?? [])
            {
                _motions[card] = motion;
                Files[card] = name;
            }
        }
        catch (JsonException error)
        {
            // Its animal plays the plain motions.
            Problems.Add(new ContentFault(name, null, "content", "card motions", error.Message));
        }
    }

    /// <summary>Lets a fighter play his cards, strike back and fall.</summary>
    public void Teach(GameplayCharacter character)
    {
        foreach (var type in (AnimationType[])[AnimationType.Launch1, AnimationType.Launch2, AnimationType.Launch3, AnimationType.CounterAttack])
            character.AnimationHandlers[type] = new PlayCardAnimationHandler(character, type, this);
        character.AnimationHandlers[AnimationType.Destroy] = new DestroyAnimation(character);
        for (var place = 0; place < character.Data.Cards.Length; place++)
            if (_motions.TryGetValue(character.Data.Cards[place].Id + Late, out var late))
                character.DelayedAnimationHandlers[AnimationType.Launch1 + place] = new LateCardAnimationHandler(character, AnimationType.Launch1 + place, late);
    }

    /// <summary>Somebody is seen first when he has a status already: the pose in which it keeps him, and whatever lies before the others because of it.</summary>
    public void ShowLasting(GameplayCharacter character, StatusType status, int count)
    {
        foreach (var card in character.Data.Cards)
        {
            if ((_motions.GetValueOrDefault(OwnWay(character.Data.Id, card.Id)) ?? _motions.GetValueOrDefault(card.Id)) is not { } motion) continue;
            if (motion.Keeps == status) Pose.Keep(character, motion.Motion, status);
            var laid = motion.Steps.Select(static step => step.Flight).Where(flight => flight?.Lies == status).ToArray();
            for (var i = 0; i < count && laid.Length > 0; i++) Traps.Of(character).Lay(laid[i % laid.Length]!, card);
        }
    }

    /// <summary>The motion of a card; for one without, the plain motion that fits what it does.</summary>
    /// <param name="isAnswer">He plays it in reply to something, quickly.</param>
    public CardMotion Find(string? card, Change change, GameplayCharacter caster, bool isAnswer)
    {
        if (isAnswer) return _motions.GetValueOrDefault($"{caster.Data.Id}-answer") ?? _motions["answer"];
        if (card is null) return _motions[PlainFor(change, caster)];
        return _motions.GetValueOrDefault(OwnWay(caster.Data.Id, card)) ?? _motions.GetValueOrDefault(card) ?? _motions[PlainFor(change, caster)];
    }

    /// <summary>The name of an animal's own way with a card that it shares with another: the scout plays `Wolf-1` as `WolfScout-1`.</summary>
    internal static string OwnWay(string animal, string card) => animal + card[Math.Max(0, card.LastIndexOf('-'))..];

    private static string PlainFor(Change change, GameplayCharacter caster)
    {
        var hits = change.GetSubChangesOfType<DamageChange>(recursive: false).Select(static hit => hit.TargetId).ToArray();
        if (hits.Length > 0) return hits.Distinct().Count() > 1 ? "sweep" : hits.Length > 1 ? "blows" : "blow";
        var touched = CardPlay.TouchedBy(change.SubChanges).ToArray();
        return touched.Any(id => caster.View.GetCharacter(id)?.OwnerId != caster.OwnerId) ? "curse" : touched.Any(id => id != caster.CharacterId) ? "blessing" : "strength";
    }
}

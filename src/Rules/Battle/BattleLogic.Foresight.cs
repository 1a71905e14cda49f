using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Rules.Battle;

// What a player sees of a card before he plays it. Nothing changes here, and no chance is tried.
public sealed partial class BattleLogic
{
    private readonly List<BattleCharacter> _reached = [];

    /// <summary>How a card stands now; null for one that nobody has.</summary>
    public CardSnapshot? GetCardSnapshot(CardId id) => Battle.FindCard(id) is { } card ? Describe(card, card.Owner.Owner.TargetedCharacter) : null;

    CardSnapshot? IGameplayLogic.GetCardSnapshot(CardId id, CharacterId? target) => GetCardSnapshot(id);

    /// <summary>The same with whatever it would take from somebody else.</summary>
    public CardSnapshot Describe(Card card, BattleCharacter? target)
    {
        var course = target is null ? null : FindCourse(card, target, mayStray: true);
        var (cost, isDeadly) = course is null ? default : FindCost(card, target!, course);
        var (revival, riser) = FindRevival(card);
        return new(card.Owner.GetStatus(StatusType.LockCard, card.GetCardStatusScope()) is not null, card.IsUsedUp(this), course?.Damage, course?.Hindrance ?? StatusType.None, isDeadly, cost, revival, riser);
    }

    public Forecast? Foretell(CardId id, CharacterId target) =>
        Battle.FindCard(id) is { } card && Battle.FindCharacter(target) is { } one ? Foretell(card, one) : null;

    /// <summary>What a card would do to somebody, and how likely that is. Null where <see cref="CardSnapshot.Damage"/> is.</summary>
    public Forecast? Foretell(Card card, BattleCharacter target)
    {
        if (FindCourse(card, target, mayStray: true) is not { } course) return null;
        var (cost, isDeadly) = FindCost(card, target, course);
        return new Forecast(course.Damage, ToPercent(course.FindChance()), course.Hindrance, isDeadly, FindSideBlows(card, target), cost);
    }

    /// <summary>What the potion of whoever has the turn would do to somebody: it is as strong as he who throws it. Null where it strikes nobody.</summary>
    public Forecast? ForetellElixir(CharacterId target) =>
        Battle.ActiveCharacter is { Owner.Elixir: { } elixir } thrower && Battle.FindCharacter(target) is { } one && FindCourse(thrower, null, elixir.Abilities, one) is { } course
            ? new Forecast(course.Damage, ToPercent(course.FindChance()), course.Hindrance) : null;

    /// <summary>What a card takes from whoever plays it, and whether he falls by that or by what he gets back, if luck stays out of it.</summary>
    private (int Cost, bool IsDeadly) FindCost(Card card, BattleCharacter aim, BlowCourse course)
    {
        var cost = FindCourse(card, card.Owner, aim: aim)?.Damage ?? 0;
        return (cost, cost >= card.Owner.HP || FallsByAnswers(card.Owner, aim, course.Answers));
    }

    private (int Chance, CharacterId? Who) FindRevival(Card card)
    {
        foreach (var chain in card.GetAbilityChains() ?? [])
            if (FindRisers(card.Owner, card, chain).ToList() is { Count: > 0 } risers)
                return (card.Owner.HasStatus(StatusType.Confused) ? chain.Chance * risers.Count / card.Owner.Owner.Characters.Count : chain.Chance, risers[0].Id);
        return default;
    }

    private static int ToPercent(double chance) => (int)Math.Round(100 * chance, MidpointRounding.AwayFromZero);

    /// <summary>What the card takes from whoever is aimed at, if luck stays out of it.</summary>
    private int? ForetellDamage(Card card, BattleCharacter? target) => target is null ? null : FindCourse(card, target)?.Damage;

    /// <summary>Whether whoever plays it falls by it, if luck stays out of it.</summary>
    private bool IsDeadly(Card card, BattleCharacter target) =>
        FindCourse(card, target, mayStray: true) is { } course && FindCost(card, target, course).IsDeadly;

    /// <summary>Whether somebody falls by what he gets back for his blows, if luck stays out of it.</summary>
    private bool FallsByAnswers(BattleCharacter caster, BattleCharacter holder, int answers)
    {
        if (answers < 1 || holder.GetReactionCard() is not { } answer) return false;
        var targeted = holder.Owner.TargetedCharacter;
        holder.Owner.TargetedCharacter = caster;
        var course = FindCourse(answer, caster, answers);
        holder.Owner.TargetedCharacter = targeted;
        return course?.Damage >= caster.HP;
    }

    private SideBlow[]? FindSideBlows(Card card, BattleCharacter aim)
    {
        List<SideBlow>? beside = null;
        var selected = TargetCharacter;
        TargetCharacter = aim;
        foreach (var chain in card.GetAbilityChains() ?? [])
            foreach (var ability in chain.Abilities)
                if (Array.Exists(ability.Effects, static effect => effect is EffectDamage))
                    foreach (var one in FindReached(card.Owner, ability, out _))
                        if (one != aim && one.Owner == aim.Owner && !one.IsDead() && beside?.Exists(known => known.Target == one.Id) != true && FindCourse(card, one, aim: aim) is { Damage: > 0 } course)
                            (beside ??= []).Add(new SideBlow(one.Id, course.Damage, course.Damage < one.HP ? 0 : ToPercent(course.FindChance())));
        TargetCharacter = selected;
        return beside?.ToArray();
    }

    /// <summary>The blows that a card strikes at somebody. Null when it strikes none, or when the caster is too confused to say at whom: he can't miss only where he strikes a whole side.</summary>
    /// <param name="times">How often it is played.</param>
    /// <param name="aim">Whom it is aimed at, where that is another one.</param>
    /// <param name="mayStray">Whoever is too confused to say at whom strikes him with some luck: then that is a part of the chance.</param>
    private BlowCourse? FindCourse(Card card, BattleCharacter target, int times = 1, BattleCharacter? aim = null, bool mayStray = false) =>
        card.GetAbilityChains() is { } chains ? FindCourse(card.Owner, card, chains.Length == 1 ? chains[0].Abilities : [.. chains.SelectMany(static chain => chain.Abilities)], target, times, aim, mayStray) : null;

    private BlowCourse? FindCourse(BattleCharacter caster, Card? card, IReadOnlyList<AbilityData> abilities, BattleCharacter target, int times = 1, BattleCharacter? aim = null, bool mayStray = false)
    {
        var (selected, opened, isStunned, isMeant, course) = (TargetCharacter, 0, false, false, (BlowCourse?)null);
        var isConfused = caster.HasStatus(StatusType.Confused);
        TargetCharacter = aim ?? target;
        for (var i = 0; i < times * abilities.Count; i++)
        {
            var (time, ability) = (i / abilities.Count, abilities[i % abilities.Count]);
            if (ability is not { ExecutionData: null or ImmediateExecution } || FindReach(caster, ability, target, isConfused, out var isFor) is not (> 0 and var reach) || (reach < 1 && !mayStray)) continue;
            if (reach >= 1)
                foreach (var status in ability.Statuses)
                {
                    if (target.HasStatus(status.Type) || target.HasStatus(StatusType.Immunity) || IsStatusResisted(caster, target)) continue;
                    if (time == 0 && status is { Type: StatusType.DefenseDown or StatusType.MinorDefenseDown }) opened += status.GetValue();
                    isStunned |= status.Type == StatusType.Stun;
                }
            if (target.IsDead()) continue;
            (course ??= new BlowCourse(this, caster, target)).Begin(reach);
            foreach (var effect in ability.Effects)
            {
                if (effect is not EffectDamage blow) continue;
                course.Add(blow, blow.Foretell(card, caster, target, isCritical: false, opened), blow.Foretell(card, caster, target, isCritical: true, opened), isFor, isStunned);
                isMeant |= isFor;
            }
        }

        TargetCharacter = selected;
        return isMeant ? course : null;
    }

    /// <summary>How likely an ability reaches somebody; 0 where chance picks one of several: then nobody knows.</summary>
    /// <param name="isFor">He is among those for whom it is.</param>
    private double FindReach(BattleCharacter caster, AbilityData ability, BattleCharacter target, bool isConfused, out bool isFor)
    {
        var reached = FindReached(caster, ability, out var isRandom, _reached);
        isFor = reached.Contains(target);
        if (isRandom || reached.Count == 0) return 0;
        if (!isConfused) return isFor ? 1 : 0;
        // Confusion picks as many of the same side, the fallen too: only if that is everybody is he surely among them.
        return reached[0].Owner == target.Owner ? Math.Min(1, reached.Count / (double)target.Owner.Characters.Count) : 0;
    }

    /// <param name="reached">Is filled anew, by whoever needs it only until he asks again.</param>
    private List<BattleCharacter> FindReached(BattleCharacter caster, AbilityData ability, out bool isRandom, List<BattleCharacter>? reached = null)
    {
        reached ??= [];
        reached.Clear();
        foreach (var one in Battle.Characters)
            if (ConditionData.IsTargetConditionsMet(this, ability.TargetConditions, caster, one)) reached.Add(one);
        isRandom = false;
        foreach (var filter in ability.TargetFilters)
            if (filter is not FilterRandom some) filter.FilterTargets(this, reached);
            else isRandom |= reached.Count > some.Amount;
        return reached;
    }

    /// <summary>A card is taken in the hand: on which opponents it can be let go, and what it would do to its own side.</summary>
    private SelectCardChange Foresee(Card card)
    {
        var owner = card.Owner.Owner;
        var targets = FindTargets(Battle.GetNextPlayer(owner));
        var root = new SelectCardChange
        {
            CasterId = owner.Id,
            CharacterId = card.Owner.Id,
            CardId = card.Id,
            PossibleTargets = card.Data.Reaches(isOwn: false, card.Level) ? GetIds(targets.FindAll(target => card.IsCardTargetConditionMet(this, target))) : [],
        };
        root.Add(ForeseeOwnSide(card));
        return root;
    }

    /// <summary>What a card would do to those who fight beside its owner, and to himself.</summary>
    public PreviewCardChange ForeseeOwnSide(Card card)
    {
        var (caster, selected) = (card.Owner, TargetCharacter);
        TargetCharacter = caster.Owner.TargetedCharacter;
        var root = new PreviewCardChange { TargetId = TargetCharacter?.Id ?? CharacterId.Null() };
        foreach (var chain in card.GetAbilityChains() ?? [])
            foreach (var ability in chain.Abilities)
            {
                if (ability is not { ExecutionData: null or ImmediateExecution }) continue;
                var reached = FindReached(caster, ability, out var isRandom);
                foreach (var one in reached.FindAll(one => one.Owner == caster.Owner))
                {
                    var previews = ability.Effects.Select(effect => effect.Preview(caster, card, one)).OfType<PreviewChange>().ToList();
                    if (ability.Gives && !one.IsDead()) previews.Add(new PreviewChange { Target = one.Id });
                    foreach (var preview in previews) preview.IsRandom = isRandom || chain.Chance < 100;
                    root.AddRange(previews);
                }
            }

        TargetCharacter = selected;
        return root;
    }
}

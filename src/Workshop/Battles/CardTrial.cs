/*
 * Sets up two teams in a real battle view and plays cards there by building the changes itself,
 * without asking the rules. The constructor makes the view, fills both sides and remembers the
 * caster. MakePlay and MakeLate then each make an empty change and let Fill add to it: Reached
 * picks who is touched, and ChangeFor makes damage or healing for each of them. What can't be
 * shown is gathered in one set along the way, so that set is complete only for cards already
 * built.
 */
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Content;
using Cowbell.Rules.Levels;

namespace Cowbell.Workshop.Battles;

/// <summary>A board without rules: two teams stand there, and any card can be played at any time, to be looked at.</summary>
public sealed class CardTrial
{
    private static readonly PlayerId _left = new(1), _right = new(2);
    /// <summary>
    /// They fill the places beside the caster and opposite him. His own animal is taken out first,
    /// so for a Dog the friends are Sheep and Monkey, and the foes Wolf, Goat and Pig. That leaves
    /// three foes at most, or four if his animal isn't in this list.
    /// </summary>
    private static readonly string[] _others = ["Dog", "Sheep", "Monkey", "Wolf", "Goat", "Pig"];

    private readonly GameplayCharacter _caster;
    private readonly SortedSet<string> _hidden = [];
    /// <summary>
    /// Counts through both teams, so that no two characters share an id.
    /// </summary>
    private int _lastId;

    /// <param name="foes">How many stand on the other side.</param>
    public CardTrial(GameContent content, SceneObject place, string animal, bool fromRight, int foes = 3)
    {
        GameContext.Instance.Put(content.Texts);
        GameContext.Instance.Put(content.Catalogue);
        View = Stage.Current.Views.Make<GameplayView>(place);
        View.SlotController.SetLocation(null);
        View.GameCamera.Stand(View.SlotController.FightView);
        var battle = new CreateBattleChange(foes);
        var others = _others.Where(other => other != animal).ToArray();
        // He stands foremost, where he hides nobody and nobody hides him.
        battle.AddPlayer(Team(fromRight ? _right : _left, [animal, others[0], others[1]]));
        battle.AddPlayer(Team(fromRight ? _left : _right, [.. others.Skip(2).Take(foes)]));
        // The loop below needs the characters at once, so they have to be in the view by the time
        // Go returns.
        View.PlayChange(battle).Go();
        foreach (var character in View.Characters)
        {
            character.ShowImmediately();
            // Gives neighbours different speeds, so that sorting by speed has something to sort:
            // slot 1 gets 730, slot 2 gets 860 and slot 3 gets 600.
            character.UpdateSpeedBar(600 + 130 * (character.Slot.Id % 3), immediate: true);
        }
        // Finds exactly him, because his animal was taken out of the others.
        _caster = View.Characters.First(one => one.Data.Id == animal);
    }

    public GameplayView View { get; }

    public GameplayCharacter Caster => _caster;

    /// <summary>At whom he aims.</summary>
    public GameplayCharacter? Target => Foes.ElementAtOrDefault(1) ?? Foes.FirstOrDefault();

    /// <summary>
    /// The caster counts among his own friends.
    /// </summary>
    private IEnumerable<GameplayCharacter> Friends => View.Characters.Where(one => one.OwnerId == _caster.OwnerId);

    private IEnumerable<GameplayCharacter> Foes => View.Characters.Where(one => one.OwnerId != _caster.OwnerId);

    /// <summary>What the cards played so far do besides, and this board can't show.</summary>
    public IReadOnlyCollection<string> Hidden => _hidden;

    /// <summary>Leaves the last of his friends with less than half of his health, for cards that look for the weakest.</summary>
    public void WoundFriend() => Friends.Last().Hud.SetHP(Friends.Last().Hud.MaxHP * 2 / 5);

    /// <summary>Plays a card with about what its definition says; nothing is drawn by chance.</summary>
    /// <param name="damage">Percent of each victim's health.</param>
    public Task Play(int card, int damage = 18) => View.PlayChange(MakePlay(card, damage));

    /// <summary>Whether everybody gets out of the way of everything.</summary>
    public bool IsDodged { get; set; }

    /// <summary>
    /// The card is an index from 0, into the ids as well as into the definitions. Without foes the
    /// caster aims at himself.
    /// </summary>
    public PlayCardChange MakePlay(int card, int damage = 18)
    {
        var play = new PlayCardChange { CasterId = _caster.CharacterId, CardId = _caster.CardIds[card], TargetId = (Target ?? _caster).CharacterId };
        Fill(play, card, damage, isLate: false);
        return play;
    }

    /// <summary>What the card does some turns later.</summary>
    public DelayedPlayCardChange MakeLate(int card, int damage = 18)
    {
        var late = new DelayedPlayCardChange { CasterId = _caster.CharacterId, CardId = _caster.CardIds[card], TargetId = (Target ?? _caster).CharacterId };
        Fill(late, card, damage, isLate: true);
        return late;
    }

    /// <summary>
    /// Goes through the card's abilities and adds changes for one half of them: the delayed ones if
    /// isLate, the immediate ones if not. Both halves together make up the card, so none is played
    /// twice.
    /// </summary>
    private void Fill(Change play, int card, int damage, bool isLate)
    {
        var target = Target;
        foreach (var ability in _caster.Data.Cards[card].GetAbilityChains(0)!.SelectMany(static chain => chain.Abilities).Where(ability => ability.ExecutionData is DelayedExecution == isLate))
        {
            // Every card fills the bell, so nobody misses that.
            _hidden.UnionWith(ability.Effects.Where(static effect => effect.Type is not (EffectType.Damage or EffectType.Heal or EffectType.Anger)).Select(static effect => $"{effect.Type}"));
            // ToArray settles who is touched once per ability, so its statuses and effects all
            // meet the same characters.
            foreach (var touched in Reached(ability, target).ToArray())
            {
                foreach (var status in ability.Statuses)
                    play.Add(new StatusChange(touched.CharacterId, status.Type, Math.Max(1, status.GetValue())));
                // The amount is a share of each one's own full health, in whole numbers: 18
                // percent of 400 is 7200 / 100 = 72.
                foreach (var effect in ability.Effects)
                    if (ChangeFor(effect.Type, touched, touched.Hud.MaxHP * damage / 100) is { } change) play.Add(change);
            }
        }
    }

    /// <summary>
    /// Gives null for whatever is neither healing nor damage, and Fill then adds nothing. IsDodged
    /// is asked only after healing is dealt with, so it keeps off blows but not cures.
    /// </summary>
    private Change? ChangeFor(EffectType effect, GameplayCharacter touched, int amount)
    {
        if (effect == EffectType.Heal) return new HealChange { TargetId = touched.CharacterId, Heal = amount };
        if (effect != EffectType.Damage) return null;
        if (IsDodged)
        {
            var missed = new DamageChange { TargetId = touched.CharacterId, IsDodged = true };
            missed.Add(new MessageChange(touched.OwnerId, touched.CharacterId, "DodgeToast", "", ToastColor.Orange));
            return missed;
        }
        var hit = new DamageChange { TargetId = touched.CharacterId, Damage = amount };
        // A blow that takes all the health shown carries the fall inside it, as its consequence.
        if (amount >= touched.Hud.HP) hit.Add(new DestroyChange { TargetId = touched.CharacterId });
        return hit;
    }

    /// <summary>
    /// Begins with everybody and lets each condition, then each filter, narrow or reorder what the
    /// one before has left. The order of the filters counts: sorting by health and then taking one
    /// gives the weakest, the other way round merely the first. Conditions about the place before
    /// or behind the target reach nobody when there is no target.
    /// </summary>
    private IEnumerable<GameplayCharacter> Reached(AbilityData ability, GameplayCharacter? target)
    {
        var all = View.Characters.AsEnumerable();
        foreach (var condition in ability.TargetConditions)
            all = condition switch
            {
                ConditionSelf self => all.Where(one => one == _caster == self.IsSelf),
                ConditionAlly ally => all.Where(one => Friends.Contains(one) == ally.IsAlly),
                ConditionCardSelectedTarget aim => all.Where(one => one == target == aim.IsSelectedTarget),
                ConditionFrontCardSelectedTarget => all.Where(one => IsBesideTarget(one) && one.Slot.Id < target!.Slot.Id),
                ConditionBehindCardSelectedTarget => all.Where(one => IsBesideTarget(one) && one.Slot.Id > target!.Slot.Id),
                ConditionAlive => all,
                _ => NobodyWho(condition.Type),
            };
        // Unlike a condition, an unknown filter throws: to leave it out would touch the wrong
        // characters without a word.
        foreach (var filter in ability.TargetFilters)
            all = filter switch
            {
                FilterFirst first => all.Take(first.Amount),
                FilterRandom some => all.Take(some.Amount),
                FilterSortByHP sort => Sort(all, sort, static one => one.Hud.HP),
                FilterSortBySpeed sort => Sort(all, sort, static one => one.Hud.Speed),
                FilterSortByTurn => all.OrderByDescending(static one => one.Hud.Speed),
                _ => throw new InvalidOperationException($"Nobody has taught the trial the filter {filter.Type}."),
            };
        return all;

        // Both sorts are stable, so characters with equal values keep the order they had.
        static IEnumerable<GameplayCharacter> Sort(IEnumerable<GameplayCharacter> all, FilterSort sort, Func<GameplayCharacter, int> value) =>
            sort.Descending ? all.OrderByDescending(value) : all.OrderBy(value);

        // Notes the unknown condition and empties the selection; later conditions and filters can
        // only leave it empty.
        IEnumerable<GameplayCharacter> NobodyWho(ConditionType condition)
        {
            _hidden.Add($"whoever is {condition}");
            return [];
        }

        // Being on the target's side is enough, and the target himself passes too; the comparison
        // of slots at the callers leaves him out. The null check comes first, which is why they
        // may use target! after it.
        bool IsBesideTarget(GameplayCharacter one) => target is not null && Friends.Contains(one) == Friends.Contains(target);
    }

    /// <summary>
    /// Slots are counted from 1 in the order of the animals, so the first named stands in slot 1.
    /// </summary>
    private CreatePlayerData Team(PlayerId owner, IEnumerable<string> animals) => new()
    {
        OwnerId = owner, OwnerStringId = owner == _left ? GameplayDataBuilder.PlayerSide : "Opponent", BehaviorType = PlayerBehaviorType.Replay,
        CharactersData = [.. animals.Select((animal, index) => Make(animal, index + 1))],
    };

    /// <summary>
    /// CharacterId has to stay before CardIds, because it raises _lastId and the card ids are made
    /// from the new number. Character 1 gets the cards 11, 12 and 13, character 2 gets 21, 22 and
    /// 23, so card ids don't collide either.
    /// </summary>
    private CreateCharacterData Make(string animal, int slot) => new()
    {
        CharacterId = new CharacterId(++_lastId), SlotId = slot, HP = 400, DynamicData = new CharacterDynamicData(animal, userInteracted: true),
        CardIds = [.. Enumerable.Range(1, 3).Select(card => new CardId(_lastId * 10 + card))],
    };
}

/*
 * Builds small battles for the tests and offers short ways to act in them. The constructor
 * registers the fighters in a catalogue of its own, makes both sides, and creates and opens the
 * battle, so a test starts at the first turn. The static helpers make fighters and cards for it,
 * while Give and Play act on the running Logic. A ring owns its Logic and must be disposed.
 */
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Conditions;
using Cowbell.Rules.Battle.Effects;
using Cowbell.Rules.Battle.Requests;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Player;

namespace Cowbell.Rules.Tests.Battle;

/// <summary>A battle between plain fighters: 1000 hit points, 100 damage, and no chance in anything unless a test wants one.</summary>
internal sealed class Ring : IDisposable
{
    /// <summary>Not even once in a hundred.</summary>
    public const int Never = -1;

    /// <summary>
    /// MinDamageAfterArmor is what lets a quarter of a hit through however thick the armour: 100
    /// against 90 takes 25, not 10.
    /// </summary>
    private readonly Catalogue _catalogue = new() { GameplayConfigs = new GameplayConfigs { MaxAngerPerTurn = 50, MinDamageAfterArmor = 0.25f } };

    public Ring(CharacterData[][] mine, CharacterData[][] theirs, int seed = 1)
    {
        // Has to come before the battle is created. Distinct keeps a fighter who stands in several
        // places or waves from being added twice.
        foreach (var fighter in mine.Concat(theirs).SelectMany(wave => wave).Distinct()) _catalogue.Characters.Characters.Add(fighter);
        Input = new GameplayData { RandomSeed = seed, PlayerData = Side(mine, PlayerBehaviorType.PlayerInput), OpponentData = Side(theirs, PlayerBehaviorType.AI) };
        // The catalogue is entered only until the constructor ends, which covers both creating and
        // opening the battle. Later calls on Logic run outside this scope.
        using var entered = Current.Enter(_catalogue);
        Logic = new BattleLogic(Input, new HandClock("2024-03-26T12:00Z"));
        Opening = Logic.InitializeBattle();
    }

    public GameplayData Input { get; }
    public BattleLogic Logic { get; }
    public LogicResult Opening { get; }
    /// <summary>
    /// Looked up at each call, as the first in the side's current list.
    /// </summary>
    public BattleCharacter Me => Logic.Battle.Players[0].Characters[0];
    public BattleCharacter Foe => Logic.Battle.Players[1].Characters[0];
    public BattleCharacter Active => Logic.Battle.ActiveCharacter!;

    /// <summary>One against one; I am faster and begin.</summary>
    public static Ring Duel(Action<CharacterData>? me = null, Action<CharacterData>? foe = null) =>
        new([[Fighter("Me", me, speed: 200)]], [[Fighter("Foe", foe)]]);

    /// <summary>
    /// The change runs last, so it can replace any default, the cards included. Focus 100 against
    /// resistance 50 lets negative statuses land, and the chances set to Never keep dodges, blocks
    /// and critical hits out.
    /// </summary>
    public static CharacterData Fighter(string id, Action<CharacterData>? change = null, int speed = 100)
    {
        var fighter = new CharacterData
        {
            Id = id,
            BaseStats = new CharacterStat
            {
                Health = 1000, Damage = 100, Focus = 100, Resistance = 50, Speed = speed,
                Accuracy = 100, CritChance = Never, CritDamage = 150, BlockChance = Never, BlockAmount = 30, DodgeChance = Never,
            },
            Cards = [Card($"{id}-1", Strike(100))],
        };
        change?.Invoke(fighter);
        return fighter;
    }

    /// <summary>
    /// One mana is needed and one is there at the start, so a card can be played on the first turn;
    /// a higher cost makes it wait.
    /// </summary>
    public static CardData Card(string id, params AbilityData[] abilities) => new()
    {
        Id = id,
        Levels = [new CardLevelData { RequiredMana = 1, StartMana = 1, AbilityChains = [new AbilityChainData { Abilities = abilities }] }],
    };

    /// <summary>
    /// The percentage is taken of the striker's damage: 50 with a damage of 25 comes to 12.5.
    /// </summary>
    public static AbilityData Strike(int percent) => OnTarget(new EffectDamage { Value = percent });

    public static AbilityData OnTarget(params EffectData[] effects) => new() { TargetConditions = [new ConditionCardSelectedTarget()], Effects = effects };

    public static AbilityData OnSelf(params StatusData[] statuses) => new() { TargetConditions = [new ConditionSelf()], Statuses = statuses };

    /// <summary>Gives a status as if its holder had cast it with a card of the first level.</summary>
    public Status Give(BattleCharacter holder, StatusData status, int? value = null, BattleCharacter? caster = null)
    {
        // A status that is refused fails the test right here. What is returned is the last in the
        // list, so it is the given one only if that was appended and not merged into an earlier
        // one.
        Assert.True(holder.AddStatus(Logic, caster ?? holder, (caster ?? holder).Cards[0], status, value ?? status.GetCardValue(0)));
        return holder.Statuses[^1];
    }

    /// <summary>The active character plays a card, on somebody else than its side's target if asked to.</summary>
    public LogicResult Play(int card = 0, BattleCharacter? target = null)
    {
        // The aim is set first, and its own result is dropped; the caller sees only what the card
        // brought, be it a change or a refusal.
        var actor = Active;
        if (target is not null) Logic.SelectTarget(new SelectTargetDTO(actor.Owner.Id, actor.Id, target.Id));
        return Logic.SelectCard(new SelectCardDTO(actor.Owner.Id, actor.Id, actor.Cards[card].Id));
    }

    /// <summary>The words of all messages below a change.</summary>
    public static string[] Messages(Change? change) =>
        change is null ? [] : [.. change.GetSubChangesOfType<MessageChange>(true).Select(message => message.Message + message.Value)];

    public void Dispose() => Logic.Dispose();

    /// <summary>
    /// The name of the behaviour serves as id, which keeps the two sides apart. Slots count from 1,
    /// so the fighter at index 0 gets slot 1.
    /// </summary>
    private static PlayerData Side(CharacterData[][] waves, PlayerBehaviorType behavior) => new()
    {
        PlayerId = behavior.ToString(),
        BehaviorType = behavior,
        CharacterStages = [.. waves.Select(wave => new CharacterStageData([.. wave.Select((fighter, place) =>
            new CharacterPointerData { SlotId = place + 1, Character = new CharacterDynamicData(fighter, true) { RankLevel = 1 } })]))],
    };
}

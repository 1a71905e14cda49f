using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleAnimation.Changes;

/// <summary>Somebody is hit, blocks, or gets out of the way.</summary>
public sealed class DamageAnimation : AnimationHandler<DamageChange>
{
    /// <summary>From this share of his health on a blow throws him back.</summary>
    private const float HeavyShare = 0.3f;

    /// <summary>And from this one on a critical blow is called one: beside a three the words were a joke.</summary>
    private const float NotableShare = 0.1f;

    // Only as long as he reels: he doesn't stand up straight before his turn or the end of this one.
    private static readonly CharacterAnimation _light = new("Damage") { DurationRange = (0.24f, 0.24f) }, _heavy = new("HeavyDamage") { DurationRange = (0.38f, 0.38f) };

    public override ChangeType Type => ChangeType.Damage;

    protected override async Task Show(GameplayView view, DamageChange change)
    {
        var character = await FindCharacter(view, change.TargetId, change);
        var falls = Causes<DestroyChange>(change);
        (character.Behind, character.IsInDanger) = (null, false);
        var reaction = React(character, change, falls);
        if (!change.IsDodged && !falls) character.Answer(CharacterDialogTrigger.Hit).Go();
        var isCritical = false;
        foreach (var below in change.SubChanges) isCritical |= below is MessageChange { Message: "CriticalHitToast" } && IsNotable(character, change);
        character.TakeDamage(change.Damage, change.Force, isCritical, isExplained: change.IsBlocked || change.Parent is SwitchTurnChange or StatusChange || IsOneOfSeveral(change), isOwed: change.IsBlocked, card: FindSeries(change).Skip(1).Any() ? change.Parent : null);
        view.UIController.CountBlow(character, Math.Max(change.Damage, change.Force), change.IsDodged);
        // Nobody strikes when a turn begins: that are old wounds.
        if (change is { Damage: > 0, Parent: SwitchTurnChange })
        {
            Spectacle.PlaySound("wound", character.AimTrans);
            view.UIController.TellCause(character, character.Hud.TellCause(view.Stage.Views.Style.HueOf("pomegranate.light"), StatusType.Bleeding, StatusType.MinorBleeding));
        }
        // Half of a blow at a closed guard looks like a weak card.
        else if (change is { Damage: > 0, IsBlocked: false } && !falls && character.Hud.Status.Shown.Any(static status => status.Type == StatusType.DefenseUp))
            character.Hud.TellCause(view.Stage.Views.Style.HueOf("turquoise.light"), StatusType.DefenseUp);
        if (Causes<CounterAttackChange>(change)) await reaction;
    }

    /// <summary>Whether a blow costs somebody enough to speak of it.</summary>
    public static bool IsNotable(GameplayCharacter character, DamageChange change) => Math.Max(change.Damage, change.Force) >= NotableShare * character.Hud.MaxHP;

    /// <summary>Whether it throws him back.</summary>
    public static bool IsHeavy(GameplayCharacter character, DamageChange change) => change.Damage >= HeavyShare * character.Hud.MaxHP;

    /// <summary>What a blow comes from: a card, one that was meant for later, a trap, or the beginning of a turn, when wounds hurt.</summary>
    public static Change? FindCause(DamageChange blow)
    {
        var above = blow.Parent;
        while (above is not (null or PlayCardChange or DelayedPlayCardChange or SwitchTurnChange or StatusChange { StatusType: StatusType.Trap })) above = above.Parent;
        return above;
    }

    /// <summary>All that the same card gives the same one, in order. Wounds and traps stand alone.</summary>
    public static IEnumerable<DamageChange> FindSeries(DamageChange blow) =>
        blow.Parent is PlayCardChange or DelayedPlayCardChange ? blow.Parent.GetSubChangesOfType<DamageChange>(recursive: false).Where(one => one.TargetId == blow.TargetId) : [blow];

    // When the last one is hit one still sees what the first ones got.
    private static bool IsOneOfSeveral(DamageChange blow)
    {
        foreach (var other in blow.Parent?.SubChanges ?? [])
            if (other is DamageChange another && another.TargetId != blow.TargetId) return true;
        return false;
    }

    private static Task React(GameplayCharacter character, DamageChange change, bool falls)
    {
        if (change.IsDodged)
        {
            Spectacle.PlaySound("dodge", character.AimTrans);
            character.View.HoldBreath();
        }
        else if (change.IsBlocked) character.Show("blocked", "block");
        if (!change.IsDodged) character.Figure.Actor.Flash();
        var own = character.Reaction;
        character.Reaction = null;

        var hurt = own != null ? new CharacterAnimation(own) : IsHeavy(character, change) ? _heavy : _light;
        var actor = character.Figure.Actor;
        // Any other motion would put somebody back at once who is on his way; and who falls, falls.
        if (falls || actor.Way > 0)
        {
            // Whoever is struck back at reels where he stands.
            if (!falls && actor.IsInterrupted) actor.Interrupt(change.IsDodged ? "Dodge" : change.IsBlocked ? "Block" : hurt.Motion);
            return Task.CompletedTask;
        }
        character.AnimationController.SetAnimation(AnimationType.Damage, hurt);
        var reaction = character.PlayAnimation(change.IsDodged ? AnimationType.Dodge : change.IsBlocked ? AnimationType.Block : AnimationType.Damage, change.CancellationToken);
        character.IsHurt |= change is { IsDodged: false, IsBlocked: false };
        return reaction;
    }
}

/// <summary>Somebody strikes back.</summary>
public sealed class CounterAttackAnimation : AnimationHandler<CounterAttackChange>
{
    private const double Pause = 1, LongestReading = 1.2, WordsGo = 0.15;

    public override ChangeType Type => ChangeType.CounterAttack;

    protected override async Task Show(GameplayView view, CounterAttackChange change)
    {
        // Who strikes has often struck several: first one reads what became of them, and then it goes, for it would look like a part of the answer.
        var limit = Clock.Game.Now + Clock.Ticks(LongestReading);
        if (!IsBetweenBlows(change)) await WaitForTurn(view, change);
        await Frames.Until(() => Clock.Game.Now > limit || !view.Characters.Exists(one => one.Hud.IsToldOf), view.Lifetime);
        foreach (var one in view.Characters)
            if (one.CharacterId != change.CasterId) one.Hud.Hush(WordsGo, isOver: true);
        view.GetCharacter(change.CasterId)?.Hud.TellAnswer(DynamicTexts.GetText("CounterToast"), view.Stage.Views.Style.HueOf("saffron"));
        // As a rule he plays a card, which has a show of its own.
        if (Causes<PlayCardChange>(change))
        {
            await PlayInParallel(view, change.SubChanges);
            return;
        }
        var character = await FindCharacter(view, change.CasterId, change);
        if (character.GetAnimationHandler(AnimationType.CounterAttack) is { } handler) await handler.Play(view, change);
        else await Clock.Game.Delay(Pause, view.Lifetime);
    }

    /// <summary>Whether he has to answer before the card is over: a later blow of it fells him.</summary>
    public static bool IsBetweenBlows(CounterAttackChange answer)
    {
        foreach (var blow in answer.Parent?.Parent?.SubChanges ?? [])
            if (blow is DamageChange hit && hit.TargetId == answer.CasterId && Causes<DestroyChange>(hit)) return true;
        return false;
    }

    // An answer is a card of its own: whoever has struck is at home again with all that he has thrown, the last of it has been seen, and of several who answer each has his moment.
    private static ValueTask WaitForTurn(GameplayView view, CounterAttackChange change)
    {
        var before = change.Parent?.Parent?.GetSubChangesOfType<CounterAttackChange>(recursive: true).TakeWhile(one => one != change).ToArray() ?? [];
        return Frames.Until(() => !view.Characters.Exists(static one => one.Acts) && Clock.Game.Now >= view.LastSight + Clock.Ticks(Spectacle.LeastSeen) && Array.TrueForAll(before, static one => one.IsTreeCancelled || one.IsCompletedRecursive(out _)), view.Lifetime);
    }
}

/// <summary>Somebody falls.</summary>
public sealed class DestroyAnimation : AnimationHandler<DestroyChange>
{
    public override ChangeType Type => ChangeType.Destroy;

    protected override async Task Show(GameplayView view, DestroyChange change)
    {
        var character = await FindCharacter(view, change.TargetId, change);
        character.FelledBy = FindFeller(view, character, change);
        var isOwn = character.OwnerId == view.PlayerId;
        if (isOwn) view.Linger(change).Go();
        if (view.IsLastFall(character)) view.SlowDown();
        else
        {
            TellWhoFell(view, character, change);
            if (isOwn) FallSign.Leave(character, FindCulprit(view, change)).Go();
        }
        character.Answer(CharacterDialogTrigger.Death).Go();
        if (character.GetAnimationHandler(AnimationType.Destroy) is { } handler) await handler.Play(view, change);
        if (!character.IsDead) character.SetDeadState(true);
        if (character.OwnerId == view.OpponentId) view.UIController.SetRemainingEnemies(view.UIController.RemainingEnemies - 1);
    }

    // In a fast battle his body is gone before one has seen whose it was. Whose blow has felled one of the player's own he reads at any speed.
    private static void TellWhoFell(GameplayView view, GameplayCharacter character, DestroyChange change)
    {
        var isOwn = character.OwnerId == view.PlayerId;
        var together = isOwn ? 1 : CountTogether(view, change);
        if (!isOwn && view.Pace <= 1 && together < 2) return;
        if (together > 1) Spectacle.PlaySound("levelup-slam");
        var word = together > 1 ? DynamicTexts.GetText("FelledTogetherToast").WithParam(together.ToString(CultureInfo.InvariantCulture)) : DynamicTexts.GetText("FallenToast").WithParam(character.Data.Name);
        var blow = isOwn ? NameBlow(view, character, change) : null;
        character.Hud.TellOfFallen(word, view.Stage.Views.Style.HueOf(isOwn ? "pomegranate.light" : "saffron"), isNow: true, blow, isOfSeveral: together > 1);
    }

    /// <summary>How many opponents fall by the same card; told with the last of them, and 1 for all before him.</summary>
    private static int CountTogether(GameplayView view, DestroyChange fall)
    {
        Change? above = fall.Parent;
        while (above is not (null or PlayCardChange)) above = above.Parent;
        if (above is not PlayCardChange card || view.GetCharacter(card.CasterId)?.OwnerId != view.PlayerId) return 1;
        var falls = card.GetSubChangesOfType<DestroyChange>(recursive: true).Where(one => view.GetCharacter(one.TargetId) is { } fallen && fallen.OwnerId != view.PlayerId).ToArray();
        return falls.Length > 1 && falls[^1] == fall ? falls.Length : 1;
    }

    private static Feller? FindFeller(GameplayView view, GameplayCharacter fallen, DestroyChange fall)
    {
        if (fall.Parent is not DamageChange last) return null;
        return DamageAnimation.FindCause(last) switch
        {
            PlayCardChange card => Name(card.CasterId, card.CardId),
            DelayedPlayCardChange late => Name(late.CasterId, late.CardId),
            _ => null,
        };

        Feller? Name(CharacterId id, CardId cardId) =>
            view.GetCharacter(id) is { } striker && striker.OwnerId != fallen.OwnerId && striker.FindCard(cardId) is { } card ? new Feller(striker.Data, card) : null;
    }

    // Whoever it was, also himself; null where an old wound did it.
    private static GameplayCharacter? FindCulprit(GameplayView view, DestroyChange fall) => fall.Parent is not DamageChange last ? null : DamageAnimation.FindCause(last) switch
    {
        PlayCardChange card => view.GetCharacter(card.CasterId),
        DelayedPlayCardChange late => view.GetCharacter(late.CasterId),
        StatusChange trap => view.GetCharacter(trap.TargetId),
        _ => null,
    };

    // A card's blows count together. Wounds and traps have their own names.
    private static string? NameBlow(GameplayView view, GameplayCharacter fallen, DestroyChange fall)
    {
        if (fall.Parent is not DamageChange last) return null;
        return DamageAnimation.FindCause(last) switch
        {
            PlayCardChange card => NameStriker(card.CasterId),
            DelayedPlayCardChange late => NameStriker(late.CasterId),
            StatusChange => NameHarm(StatusType.Trap),
            SwitchTurnChange => NameHarm(StatusType.Bleeding, StatusType.MinorBleeding),
            _ => null,
        };

        string? NameStriker(CharacterId id) => id == fallen.CharacterId || view.GetCharacter(id) is not { } striker ? null
            : Fill(DynamicTexts.GetText("FelledByToast"), striker.Data.Name, last.Parent!.GetSubChangesOfType<DamageChange>(recursive: false).Where(blow => blow.TargetId == fallen.CharacterId).Sum(Force));

        string NameHarm(params StatusType[] causes) => Fill(DynamicTexts.GetText("FelledByHarmToast"), fallen.Hud.NameCause(causes), Force(last));

        static string Fill(string text, string who, int damage) => text.WithParams(who, damage.ToString(CultureInfo.InvariantCulture));

        static int Force(DamageChange blow) => Math.Max(blow.Damage, blow.Force);
    }
}

using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Changes;

namespace Cowbell.Game.BattleAnimation.Changes;

/// <summary>The turn passes on: one fighter gets ready, and the displays are his.</summary>
public sealed class SwitchTurnAnimation : AnimationHandler<SwitchTurnChange>
{
    /// <summary>So long whatever the last turn has left may still be seen.</summary>
    private const double Leftovers = 0.12;

    /// <summary>Many words in a row aren't waited for any longer.</summary>
    private const double LongestRest = 1.5;

    /// <summary>By the clock: in a fast battle, too, one sees what came of a turn before the next one begins.</summary>
    private const double LeastRead = 0.25, LeastTold = 0.4;

    private static readonly TypeQuery _order = TypeQuery.With(ChangeType.Turns);

    public override ChangeType Type => ChangeType.SwitchTurn;

    protected override async Task Play(GameplayView view, SwitchTurnChange change)
    {
        await base.Play(view, change);
        view.GetCharacter(change.TurnCharacterId)?.PlayTurnStartShine();
    }

    protected override async Task Show(GameplayView view, SwitchTurnChange change)
    {
        // The frame in which the turn before it ended has enough to do.
        await Frames.Next(view.Lifetime);
        var displays = view.UIController;
        await EndLastTurn(view);
        DialogController.TryGetInstance?.Hush();
        view.SetCasterPlayer(change.TurnPlayerId, change.TurnCharacterId);
        displays.SetRemainingEnemies(change.RemainingEnemies + CountFalls(view, change));
        if (change.SubChanges.Any(IsBetween))
        {
            // Nor do the corners tell of whoever has acted before.
            displays.HideTarget(view.PlayerId);
            displays.HideTarget(view.OpponentId);
            displays.HideSide();
            await PlayInParallel(view, change.SubChanges.Where(IsBetween).ToArray());
            await EndLastTurn(view);
        }

        // The turn is one's alone, and his at whom he aims; where the player chooses, that may be any opponent.
        var isChosen = change.TurnPlayerId == view.PlayerId && !view.IsAutoPlay(view.PlayerId);
        foreach (var one in view.Characters) one.IsAside = one.CharacterId != change.TurnCharacterId && !(isChosen && one.OwnerId != view.PlayerId);

        // With the turn comes whom it aims at, unless all of them hide.
        if (!change.SubChanges.Any(static below => below is SelectTargetChange)) displays.HideTarget(change.TurnPlayerId);
        var character = await FindCharacter(view, change.TurnCharacterId, change);
        displays.TellTurn(change.TurnPlayerId);
        character.PlayAnimation(AnimationType.Ready).Go();
        character.SetActing(true);
        character.IsFound = true;
        PlayInParallel(view, change.SubChanges, _order).Go();
        // The panels below are work enough for a frame of their own.
        await Frames.Next(view.Lifetime);
        if (change.TurnPlayerId == view.PlayerId)
        {
            displays.SetPlayerTurnCards(character.DataPack, change.CardsMana ?? [], character, showCards: !view.IsAutoPlay(view.PlayerId), change.PreviousCardsMana);
            displays.SetPlayerPanel(character);
            displays.Elixirs.SetMana(change.ElixirMana);
            view.BeginOwnTurn();
        }
        else
        {
            displays.ClearPlayerTurnCards();
            displays.SetUserCharacters(null, null, null);
            displays.SetOpponentPanel(character);
        }

        await Frames.Next(view.Lifetime);
        displays.SwitchTurn(change.TurnPlayerId, change.TurnEndTs);
    }

    /// <summary>Whatever tells who has acted, and on whom, goes as soon as it has been seen.</summary>
    internal static async Task EndLastTurn(GameplayView view)
    {
        await WaitUntilSeen(view);
        // It takes the longest to go, and would stand beside the next one's name.
        view.UIController.PutAwayCard();
        view.ParticleController.FadeOut(Leftovers);
        DialogController.TryGetInstance?.Hush();
        foreach (var one in view.Characters) one.EndLastTurn(Leftovers / 2);
        // Numbers beside whose ring has just lit up would look like his work; and as long as there are any, one sees whose work they are.
        await Clock.Game.Delay(Leftovers / 2, view.Lifetime);
        view.UIController.TurnBar.EndTurn();
        // As long as somebody is in the light one sees whom he felled; and the light goes over to the next one, for nobody acts in the dark.
        foreach (var one in view.Characters) one.Vanish(Leftovers / 2);
        await Clock.Game.Delay(Leftovers / 2, view.Lifetime);
        foreach (var one in view.Characters)
        {
            one.EndPart();
            one.IsAside = true;
        }
    }

    // Old wounds, cures, late cards and turns that were missed belong to nobody's turn. A late card may hit a new wave.
    private static bool IsBetween(Change change) => change is DamageChange or HealChange or DelayedPlayCardChange or CreateCharacterChange or MessageChange { SubChanges.Count: 0 };

    // A heal or a shield at the very end of a turn would look like the work of whoever comes next.
    private static async Task WaitUntilSeen(GameplayView view)
    {
        var limit = Clock.Game.Now + Clock.Ticks(LongestRest);
        // Words take longer than a number; that somebody has fallen is read on.
        var least = view.Said.Exists(static text => text is { IsOwed: true, Lasts: false, Stays: true, Hud.HP: > 0 }) ? LeastTold : LeastRead;
        while (Math.Min(limit, view.LastSight + Clock.Ticks(Math.Max(Spectacle.LeastSeen, least * view.Pace))) - Clock.Game.Now is var left and > 0)
            await Clock.Game.Delay(Clock.Seconds(left), view.Lifetime);
    }

    // Late cards and wounds strike below this turn, and the rules have counted already whom they fell.
    private static int CountFalls(GameplayView view, Change change) => change.SubChanges.Where(static below => below is not SwitchTurnChange).Sum(below =>
        (below is DestroyChange fall && view.GetCharacter(fall.TargetId)?.OwnerId == view.OpponentId ? 1 : 0) + CountFalls(view, below));
}

public sealed class UpdateSpeedAnimation : AnimationHandler<UpdateSpeedChange>
{
    public override ChangeType Type => ChangeType.UpdateSpeed;

    protected override async Task Show(GameplayView view, UpdateSpeedChange change)
    {
        var speeds = change.CharacterSpeeds ?? [];
        await Frames.Next(view.Lifetime);
        await WaitForCharactersToBeReady(view, change, [.. speeds.Select(static entry => entry.CharacterId)]);
        foreach (var (id, speed) in speeds) Find(view, id, change).UpdateSpeedBar(speed, immediate: false);
    }
}

public sealed class UpdateManaAnimation : AnimationHandler<UpdateManaChange>
{
    public override ChangeType Type => ChangeType.UpdateMana;

    protected override Task Show(GameplayView view, UpdateManaChange change)
    {
        view.UIController.UpdateMana(change.Target, change.CardsMana ?? []);
        return Task.CompletedTask;
    }
}

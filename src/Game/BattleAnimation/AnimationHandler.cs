using System.Reflection;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleAnimation;

/// <summary>Shows one kind of change on the board.</summary>
public abstract class AnimationHandler
{
    /// <summary>One of each kind. A new one is a class with a constructor without parameters; nobody has to list it.</summary>
    public static IReadOnlyList<AnimationHandler> MakeAll() =>
        [.. from type in Assembly.GetExecutingAssembly().GetTypes()
            where type.IsSubclassOf(typeof(AnimationHandler)) && !type.IsAbstract && type.GetConstructor([]) != null
            select (AnimationHandler)Activator.CreateInstance(type)!];

    /// <summary>The kind of change that it shows.</summary>
    public abstract ChangeType Type { get; }

    public virtual bool CanHandle(ChangeType type) => type == Type;

    /// <summary>Shows a change and everything below it; ends when all of it has been shown.</summary>
    public abstract Task Play(GameplayView view, Change change);

    /// <summary>The first of several that shows a kind of change, or null.</summary>
    public static AnimationHandler? GetHandler(IReadOnlyList<AnimationHandler> handlers, ChangeType type)
    {
        foreach (var handler in handlers)
            if (handler.CanHandle(type)) return handler;
        return null;
    }

    /// <summary>Starts all of them at once that nobody has shown yet and that fit; ends when the last of them has been shown.</summary>
    public static Task PlayInParallel(GameplayView view, IEnumerable<Change> changes, TypeQuery? query = null)
    {
        List<Task>? playing = null;
        foreach (var change in changes)
            if (change is { Status: PlayStatus.NotPlayed } && query?.IsTargetType(change) != false) (playing ??= []).Add(view.PlayChange(change));
        return playing is null ? Task.CompletedTask : Task.WhenAll(playing);
    }

    /// <summary>Whether something of a kind lies right below a change. Asked with every blow: a loop needs no memory.</summary>
    protected static bool Causes<T>(Change change) where T : Change
    {
        foreach (var below in change.SubChanges)
            if (below is T) return true;
        return false;
    }

    /// <summary>Somebody on the board, or on his way to it.</summary>
    protected static async Task<GameplayCharacter> FindCharacter(GameplayView view, CharacterId id, Change change)
    {
        // Nearly always he is there.
        if (view.GetCharacter(id) is { Ready: true } known) return known;
        await WaitForCharactersToBeReady(view, change, id);
        return Find(view, id, change);
    }

    /// <summary>Somebody who was waited for.</summary>
    protected static GameplayCharacter Find(GameplayView view, CharacterId id, Change change) =>
        view.GetCharacter(id) ?? throw new InvalidOperationException($"{change.GetType().Name}: character {id} is null");

    /// <summary>Waits while the same answer of the rules still brings some of these onto the board.</summary>
    protected static async Task WaitForCharactersToBeReady(GameplayView view, Change change, params IReadOnlyList<CharacterId> characters)
    {
        foreach (var id in characters)
        {
            if (view.GetCharacter(id) is { Ready: true }) continue;
            foreach (var wave in change.GetRoot().GetSubChangesOfType<CreateCharacterChange>(recursive: true))
                if (wave.ContainsCharacter(id)) await Frames.Until(() => wave.Status == PlayStatus.Completed || wave.IsTreeCancelled, view.Lifetime);
        }
    }
}

/// <summary>Shows one kind of change: first what it did itself, then everything that it caused.</summary>
public abstract class AnimationHandler<T> : AnimationHandler where T : Change
{
    public sealed override async Task Play(GameplayView view, Change change)
    {
        if (view.Dead || change.Status != PlayStatus.NotPlayed) return;
        change.SetPending();
        if (change.Delay > 0) await Clock.Game.Delay(change.Delay, view.Lifetime);
        for (var frame = 0; frame < change.DelayFrame; frame++) await Frames.Next(view.Lifetime);
        try
        {
            await Play(view, (T)change);
            view.ExecuteBotTasks(change);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            // The rules have gone on already: whatever couldn't be shown here, the rest can.
            view.Stage.Report(error);
            await PlayInParallel(view, change.SubChanges);
        }
    }

    protected virtual async Task Play(GameplayView view, T change)
    {
        using (change.MarkPlaying()) await Show(view, change);
        await PlayInParallel(view, change.SubChanges);
    }

    /// <summary>Shows what the change itself did.</summary>
    protected virtual Task Show(GameplayView view, T change) => Task.CompletedTask;
}

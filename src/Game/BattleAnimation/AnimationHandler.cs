using System.Reflection;
using Cowbell.Game.BattleView;
using Cowbell.Rules.Battle.Changes;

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
}

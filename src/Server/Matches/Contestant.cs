using Cowbell.Rules.Levels;

namespace Cowbell.Server.Matches;

/// <summary>Somebody with the team with which he goes into a live match, as it was when he asked for one.</summary>
/// <param name="QueueId">His place in the queue; null for the computer's.</param>
internal sealed record Contestant(OnlinePlayerPreview Preview, string? QueueId, int Group = 0)
{
    public string UserId => Preview.UserId!;

    public PlayerData CreateSide() => new()
    {
        PlayerId = UserId,
        BehaviorType = Preview.Bot ? PlayerBehaviorType.AI : PlayerBehaviorType.PlayerInput,
        CharacterStages = [new(Rules.Battle.Duel.Line(Preview.Characters!))],
    };
}

/*
 * Brings a player from a chosen team to a match by way of the lobby, which holds the queue and the
 * matches. Prepare checks the team and enters a contestant, whose QueueId the game sends back to
 * cancel or to settle. Settle asks the lobby for the outcome and offers it a computer opponent,
 * which FindComputer may decline to supply. The resume call finds a match by the player's id
 * alone, so it needs no QueueId.
 */
using Cowbell.Server.Matches;

namespace Cowbell.Server.Calls;

/// <summary>The way into a live match. What is said in it goes over the player's own line, to his <see cref="LiveBattle"/>.</summary>
internal static class LiveMatches
{
    /// <summary>Under this name a player's profile keeps his team.</summary>
    private const string TeamGroup = "OnlineTeam";

    /// <summary>
    /// A team of any other size is refused by Check, both when it is saved and when it enters the
    /// queue.
    /// </summary>
    private const int TeamSize = 5;

    public static void AddTo(CallTable calls)
    {
        calls.Change(RemoteCalls.SaveOnlineTeam, (player, request) => Teams.Keep(player, TeamGroup, Check(player, request)));
        calls.Read(RemoteCalls.PrepareOnlineBattle, (player, request) => Prepare(player, request, calls.Lobby));
        calls.Read(RemoteCalls.GetOnlineFallback, (player, request) => Settle(player, request, calls.Lobby));
        // A player without a match gets an empty response, not a refusal.
        calls.Read(RemoteCalls.ResumeOnlineBattle, (player, _) => calls.Lobby.FindMatch(player.Id) is { } match
            ? new OnlineResumeResponse { MatchId = match.Id, QueueId = match.FindGuest(player.Id)?.Contestant.QueueId }
            : new OnlineResumeResponse());
        calls.Read<OnlineQueueRequest, NoReply>(RemoteCalls.CancelOnlineBattle, (player, request) =>
        {
            // A request without a QueueId cancels nothing and still gets its reply.
            if (request.QueueId is { } queue) calls.Lobby.Cancel(player.Id, queue);
            return null!;
        });
    }

    /// <summary>Who has fought another player has done what the arena's tasks and honours ask for.</summary>
    public static void Count(Player player)
    {
        DailyMissions.Count(player, DailyTaskType.PlayArena);
        Achievements.Count(player, AchievementMetric.CompleteArenaMatches);
    }

    private static OnlineQueueResponse Prepare(Player player, OnlinePrepareRequest request, Lobby lobby)
    {
        var definition = OnlineBattleDefinition.Instance;
        if (!definition.IsUnlocked()) throw new Refusal(ErrorKeys.RequireProfileLevel);
        // Only a match still going on bars the way; one that is over but still found in the lobby
        // does not.
        if (lobby.FindMatch(player.Id) is { IsOver: false }) throw new Refusal(ErrorKeys.OnlineBattleUnavailable);
        // Characters go into the preview in the order of their slots, whatever order the request
        // had.
        var team = Check(player, request).OrderBy(member => member.SlotId).Select(member => player.Record.Characters.GetUserCharacterData(member.CharacterId)!).ToList();
        var settings = new OnlineBattleSettings
        {
            Version = definition.Version,
            MatchmakingSensitiveToABGroups = definition.MatchmakingSensitiveToABGroups,
            MatchmakingSeconds = definition.MatchmakingSeconds,
            MatchSeconds = definition.MatchSeconds,
            TurnSeconds = definition.TurnSeconds,
            FirstTurnExtraSeconds = definition.FirstTurnExtraSeconds,
        };
        // When groups don't matter, each contestant gets group 0, so the group sets nobody apart.
        var contestant = new Contestant(new OnlinePlayerPreview
        {
            UserId = player.Id, Name = player.Record.DisplayName, Avatar = player.Record.Avatar, TeamPower = Face.PowerOf(team), Characters = team,
        }, Guid.NewGuid().ToString("N"), definition.MatchmakingSensitiveToABGroups ? (int)player.Record.ABTestGroup : 0);
        // The lobby says when the fallback is due, and the entry expires one matchmaking span
        // later: a fallback at 1000 with 20 seconds of matchmaking expires at 1020.
        var fallback = lobby.Enter(contestant, settings, player.Account.Catalogue, player.Dice).ToUnixTimeSeconds();
        return new OnlineQueueResponse
        {
            QueueId = contestant.QueueId, Protocol = OnlineInput.CurrentProtocol, ExpiresAt = fallback + definition.MatchmakingSeconds, BalanceGroup = contestant.Group,
            FallbackAt = fallback, ServerTime = DateTimePro.UnixNow, Player = contestant.Preview, Settings = settings,
        };
    }

    private static OnlineQueueResponse Settle(Player player, OnlineQueueRequest request, Lobby lobby)
    {
        // The computer is handed over as a function, so the lobby decides whether one is drawn at
        // all. If no match comes of it, MatchId is null and NoOpponent is true.
        var match = lobby.Settle(player.Id, request.QueueId, () => FindComputer(player));
        return new OnlineQueueResponse { QueueId = request.QueueId, Protocol = OnlineInput.CurrentProtocol, MatchId = match?.Id, NoOpponent = match is null, ServerTime = DateTimePro.UnixNow };
    }

    /// <summary>One of about his own strength. At some hours of the day there may be none.</summary>
    private static Contestant? FindComputer(Player player)
    {
        var definition = OnlineBattleDefinition.Instance;
        var minute = DateTimePro.ZoneNow.TimeOfDay.TotalMinutes;
        // A range includes its first minute and excludes its last: from 60 to 120, minute 60
        // belongs to it and 120 does not. The first range that fits wins, and outside of them the
        // general percentage holds.
        var failure = definition.BotFallbackFailureTimeRanges.Find(range => minute >= range.StartMinute && minute < range.EndMinute)?.FailurePercent ?? definition.BotFallbackFailurePercent;
        // With a failure of 25 percent, a roll of 0.2 gives 20 and no opponent, while 0.3 gives 30
        // and goes on.
        if (player.Dice.NextDouble() * 100 < failure) return null;

        // Strength is measured by the team kept in the profile under TeamGroup; if none is kept,
        // it is that of an empty list.
        var power = Face.PowerOf((player.Profile.GetGroupCharacters(TeamGroup) ?? []).Select(member => player.Record.Characters.GetUserCharacterData(member.CharacterId)!));
        var computer = Challengers.Computer(player.Dice, power, []);
        var known = BotCollection.Instance.Bots.Find(bot => bot.ID == computer.ID)!;
        // The computer's avatar shows the first character of its entry in the bot collection, and
        // it carries no QueueId because it never queued.
        return new Contestant(new OnlinePlayerPreview
        {
            UserId = computer.ID, Name = computer.Name, Avatar = new UserAvatarData { CharacterId = known.Characters[0].Id ?? "", FrameId = AvatarAssetCollection.Instance.DefaultFrame ?? "" },
            TeamPower = computer.TeamPower, Characters = computer.Characters, Bot = true,
        }, null);
    }

    /// <summary>
    /// Saving and queueing share this check, so both keep to the same rules for a team.
    /// </summary>
    private static List<CharacterPointerId> Check(Player player, OnlinePrepareRequest request)
    {
        var team = Teams.Check(player, request.Team);
        return team.Count == TeamSize ? team : throw new Refusal(ErrorKeys.OnlineInvalidTeam);
    }
}

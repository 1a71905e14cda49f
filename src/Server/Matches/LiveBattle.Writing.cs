/*
 * Turns the state of a live battle into what one player is sent. Look supplies the result for
 * somebody who needs the whole board, and Write wraps a result, or none, in an envelope for one
 * side, with snapshots of all characters and their cards. Address first adjusts the result to that
 * side's enemy. Deadlines pass through Tell, which adds the time left by the match's own Now to
 * the clock: 20 seconds left are told as the clock's time plus 20.
 */
using System.Globalization;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Effects;

namespace Cowbell.Server.Matches;

// Each player reads of his own side, and of the other as the enemy.
internal sealed partial class LiveBattle
{
    /// <summary>
    /// Before the start the stored opening is handed out; later the board is described anew. After
    /// the end the outcome is added, so that Write, which goes by IsFinished, includes the team
    /// results for a late look too.
    /// </summary>
    private LogicResult Look()
    {
        if (!_hasBegun && !IsOver) return _opening;
        var result = new LogicResult(Logic.DescribeBoard(), 0);
        if (_last is { IsFinished: true } end) result.SetFinished(end.WinnerPlayerId, end.StarCount);
        return result;
    }

    private OnlineEnvelope Write(LiveSide side, LogicResult? result)
    {
        // This changes the result itself, not a copy: one that serves both sides carries the
        // numbers of the side written last.
        if (result is not null) Address(result, Array.Find(_sides, other => other != side)!);
        return new OnlineEnvelope
        {
            LocationId = _location,
            Protocol = OnlineInput.CurrentProtocol,
            Sequence = Sequence,
            RequestId = side.RequestId,
            PlayerId = side.Player.Id,
            Result = result,
            Characters = Logic.Battle.Characters.ConvertAll(Describe),
            Players = [.. _sides.Select(other => other.Contestant.Preview)],
            TeamResults = result is { IsFinished: true } ? [.. _sides.Select(Sum)] : null,
            ServerTime = _clock.GetUtcNow().ToUnixTimeSeconds(),
            MatchEndTs = _hasBegun ? Tell(_matchEnd) : 0,
            TurnEndTs = _hasBegun ? Tell(_turnEnd) : 0,
            IsAutoPlay = side.IsAutoPlay,
            IsCornered = !IsOver && Logic.IsCornered,
            Settings = _settings,
            Started = _hasBegun,
        };
    }

    /// <summary>By the clock that players see.</summary>
    private long Tell(DateTimeOffset moment) => (_clock.GetUtcNow() + (moment - Now)).ToUnixTimeSeconds();

    /// <summary>The rules take the first side for the player, and know nothing of this match's time.</summary>
    private void Address(LogicResult result, LiveSide enemy)
    {
        result.ActionNo = (int)Sequence;
        Address(result.Root!);
        foreach (var change in result.Root!.GetAllSubChanges()) Address(change);

        void Address(Change change)
        {
            // Only these two kinds of change name the enemy's numbers or the turn's end; all
            // others stay as the rules made them.
            if (change is CreateBattleChange board) board.TotalEnemies = enemy.Player.GetTotalCharacters();
            else if (change is SwitchTurnChange turn) (turn.RemainingEnemies, turn.TurnEndTs) = (enemy.Player.GetRemainingCharacters(), Tell(_turnEnd));
        }
    }

    private OnlineCharacterSnapshot Describe(BattleCharacter character)
    {
        var (isSelectable, isTaunting) = Logic.DescribeAim(character);
        return new()
        {
            OwnerId = character.Owner.Id,
            Id = character.Id,
            Stats = character.GetStatsSnapshot(),
            Statuses = [.. character.Statuses.Select(static status => new StatusInstanceData(status)).Select(static status =>
                new OnlineStatusSnapshot(status.InstanceId, status.Type, status.Duration, status.RemainingTurns, status.RemainingUses))],
            IsSelectable = isSelectable,
            IsTaunting = isTaunting,
            Cards = character.Cards.ToDictionary(static card => Name(card.Id.Id), Describe),
        };
    }

    private OnlineCardSnapshot Describe(Card card)
    {
        var seen = Logic.Describe(card, null);
        // Forecasts for living characters of the other owner. Those without one are left out: with
        // two enemies and one forecast there is one entry.
        var blows = Logic.Battle.Characters.Where(other => other.Owner != card.Owner.Owner && !other.IsDead()).Select(other => (other.Id, Forecast: Logic.Foretell(card, other))).Where(static blow => blow.Forecast is not null)
            .ToDictionary(static blow => Name(blow.Id.Id), static blow => blow.Forecast!);
        // Only direct previews count, and the first for each target decides: false if it is
        // damage, true for any other effect, whatever follows.
        var own = Logic.ForeseeOwnSide(card).GetSubChangesOfType<PreviewChange>(recursive: false).GroupBy(static preview => preview.Target)
            .ToDictionary(static previews => Name(previews.Key.Id), static previews => previews.First().Effect != EffectType.Damage);
        return new OnlineCardSnapshot(card.GetRequiredMana(), seen.IsLocked, seen.IsUsedUp, blows.Count > 0 ? blows : null, own.Count > 0 ? own : null, seen.Revival, seen.Riser);
    }

    /// <summary>
    /// Ids become dictionary keys, written the same under every system language.
    /// </summary>
    private static string Name(int id) => id.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Health never goes out below zero: a character at -30 HP is reported with 0, beside its full
    /// health.
    /// </summary>
    private static OnlineTeamResult Sum(LiveSide side) => new()
    {
        UserId = side.Contestant.UserId,
        TotalDamage = side.TotalDamage,
        HasLeft = side.HasGivenUp,
        Characters = side.Player.Characters.ConvertAll(static character => new OnlineCharacterResult(character.Data.Id, Math.Max(0, character.HP), character.Stats.Health)),
    };
}

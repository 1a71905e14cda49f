using System.Globalization;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Codecs;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Core.Battles;

/// <summary>Whoever shows a battle, as far as a replay needs it: it sends choices to the rules and shows what they bring.</summary>
public interface IBattleChoices
{
    Task<LogicResult?> SelectCard(PlayerId playerId, CharacterId casterCharacterId, CardId cardId, bool bot);
    Task<LogicResult?> SelectTarget(PlayerId casterPlayerId, CharacterId casterId, CharacterId targetId);
}

/// <summary>Keeps the choices of the battle on the screen, saves them, and makes them again in a replay.</summary>
public sealed class GameHistoryController : SceneSingleton<GameHistoryController>
{
    private const double FastCardSeconds = 0.5;
    private const double FastTargetSeconds = 0.3;

    private double _lastActionTime;

    public GameLog? Log { get; private set; }

    /// <summary>The screen on which replays are shown.</summary>
    public IBattleChoices? View { get; set; }

    /// <summary>Doesn't wait as long as the players thought.</summary>
    public bool FastReplay { get; set; }

    /// <summary>Seconds that a replay waits for a choice at most.</summary>
    public double MaxDelay { get; set; } = 3;

    /// <summary>The last choice that a replay makes; −1 and 0 make them all.</summary>
    public int MaxMoveIndex { get; set; } = -1;

    /// <summary>The device's clock, which names the files.</summary>
    public TimeProvider Device { get; set; } = TimeProvider.System;

    public static string LogPath => Path.Combine(Preferences.Instance.Folder, "GameLogs");

    /// <summary>A battle begins. If it is a replay, its choices begin with the next frame.</summary>
    /// <param name="isFirstScreen">The program opened with this battle; then nobody else remembers the opponents.</param>
    public void Initialize(GameplayData data, bool isFirstScreen)
    {
        Log = new GameLog(data, isFirstScreen);
        SetActionDone();
        if (data.IsHistoryReplay) StartReplay().Go();
    }

    public void AddSelectCardAction(PlayerId playerId, CharacterId casterCharacterId, CardId cardId) =>
        Log?.AddSelectCardAction(playerId, casterCharacterId, cardId, TakeDelay());

    public void AddSelectTargetAction(PlayerId playerId, CharacterId casterCharacterId, CharacterId targetId) =>
        Log?.AddSelectTargetAction(playerId, casterCharacterId, targetId, TakeDelay());

    /// <summary>The last choice has been shown; from now on somebody thinks about the next one.</summary>
    public void SetActionDone() => _lastActionTime = Clock.Game.Time;

    public void Save() => SaveLog();

    /// <summary>Writes the log as one file and answers its path.</summary>
    public string SaveLog()
    {
        var text = GameLogFile.Write(Log ?? throw new InvalidOperationException("No battle has begun, so there is nothing to save."));
        Directory.CreateDirectory(LogPath);
        var name = string.Format(CultureInfo.InvariantCulture, "BattleHistory-{0:yy.MM.dd-HH.mm.ss}.log", Device.GetLocalNow());
        var path = Path.Combine(LogPath, name);
        File.WriteAllText(path, text);
        return path;
    }

    /// <summary>Makes all choices of the log again, each when its player would.</summary>
    public async Task ReplayHistory()
    {
        if (Log?.Actions is not { } actions || View is not { } view) return;
        for (var i = 0; i < actions.Count && (MaxMoveIndex <= 0 || i <= MaxMoveIndex); i++)
        {
            var action = actions[i];
            if (!FastReplay) await Clock.Game.Delay(Math.Min(action.Delay, MaxDelay), Lifetime);
            LogManager.Log($"Start Playing Move: {i}");
            switch (action)
            {
                case SelectCardLogAction card:
                    await view.SelectCard(card.CasterId, card.CasterCharacterId, card.CardId, bot: false);
                    if (FastReplay) await Clock.Game.Delay(FastCardSeconds, Lifetime);
                    break;
                case SelectTargetLogAction aim:
                    await view.SelectTarget(aim.CasterId, aim.CasterCharacterId, aim.TargetId);
                    if (FastReplay) await Clock.Game.Delay(FastTargetSeconds, Lifetime);
                    break;
            }
        }
    }

    private async Task StartReplay()
    {
        await Frames.Next(Lifetime);
        await ReplayHistory();
    }

    private float TakeDelay()
    {
        var delay = Clock.Game.Time - _lastActionTime;
        SetActionDone();
        return (float)delay;
    }
}

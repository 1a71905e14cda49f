using System.Globalization;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Codecs;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Core.Battles;

/// <summary>Whoever shows a battle, as far as a replay needs it: it sends choices to the rules and shows what they bring.</summary>
public interface IBattleChoices
{
    Task<LogicResult?> SelectCard(PlayerId playerId, CharacterId casterCharacterId, CardId cardId);
    Task<LogicResult?> SelectTarget(PlayerId casterPlayerId, CharacterId casterId, CharacterId targetId);

    /// <summary>A side played by itself from here on, or no longer: some cards are kept for such sides, and they may aim at any time.</summary>
    void SetAutoPlay(PlayerId playerId, bool isAutoPlay);

    Task PassTurn(CharacterId casterId);

    Task UseElixir(PlayerId playerId);

    /// <summary>All choices are made.</summary>
    void EndRecord();
}

/// <summary>Keeps the choices of the battle on the screen, saves them, and makes them again in a replay.</summary>
public sealed class GameHistoryController : SceneSingleton<GameHistoryController>
{
    /// <summary>So many battles are kept.</summary>
    private const int Most = 20;

    private const string Name = "BattleHistory-";

    /// <summary>Seconds that a replay waits for a choice at most, however long its player thought.</summary>
    private const double LongestThought = 3;

    private string _folder = "";
    private double _lastActionTime;
    private bool _isKept;

    public GameLog? Log { get; private set; }

    /// <summary>The screen on which replays are shown.</summary>
    public IBattleChoices? View { get; set; }

    /// <summary>The device's clock, which names the files.</summary>
    public TimeProvider Device { get; set; } = TimeProvider.System;

    public static string LogPath => Path.Combine(Preferences.Instance.Folder, "GameLogs");

    /// <summary>A battle begins.</summary>
    public void Initialize(GameplayData data)
    {
        Log = new GameLog(data);
        (_folder, _isKept) = (LogPath, data.IsHistoryReplay);
        SetActionDone();
    }

    public void AddSelectCardAction(PlayerId playerId, CharacterId casterCharacterId, CardId cardId) =>
        Log?.AddSelectCardAction(playerId, casterCharacterId, cardId, TakeDelay());

    public void AddSelectTargetAction(PlayerId playerId, CharacterId casterCharacterId, CharacterId targetId) =>
        Log?.AddSelectTargetAction(playerId, casterCharacterId, targetId, TakeDelay());

    public void AddAutoPlayAction(PlayerId playerId, bool isAutoPlay) => Log?.AddAutoPlayAction(playerId, isAutoPlay, TakeDelay());

    public void AddPassTurnAction(CharacterId casterCharacterId) => Log?.AddPassTurnAction(casterCharacterId, TakeDelay());

    public void AddUseElixirAction(PlayerId playerId) => Log?.AddUseElixirAction(playerId, TakeDelay());

    /// <summary>The last choice has been shown; from now on somebody thinks about the next one.</summary>
    public void SetActionDone() => _lastActionTime = Clock.Game.Time;

    /// <summary>Saves the battle, once, when it is over or was left. The oldest one goes.</summary>
    public void Keep()
    {
        if (_isKept || Log?.Actions is null) return;
        _isKept = true;
        try
        {
            SaveLog();
            foreach (var old in Directory.GetFiles(_folder, Name + "*").OrderDescending(StringComparer.Ordinal).Skip(Most)) File.Delete(old);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            LogManager.LogWarning($"The battle wasn't saved: {error.Message}");
        }
    }

    /// <summary>Writes the log as one file and answers its path.</summary>
    public string SaveLog()
    {
        var text = GameLogFile.Write(Log ?? throw new InvalidOperationException("No battle has begun, so there is nothing to save."));
        Directory.CreateDirectory(_folder);
        var name = string.Format(CultureInfo.InvariantCulture, Name + "{0:yy.MM.dd-HH.mm.ss}.log", Device.GetLocalNow());
        var path = Path.Combine(_folder, name);
        File.WriteAllText(path, text);
        return path;
    }

    /// <summary>Makes all choices of the log again, each when its player would.</summary>
    public async Task ReplayHistory()
    {
        if (Log?.Actions is not { } actions || View is not { } view) return;
        foreach (var (move, action) in actions.Index())
        {
            await Clock.Game.Delay(Math.Min(action.Delay, LongestThought), Lifetime);
            // Whoever watched has left.
            if (View != view) return;
            LogManager.Log($"Start Playing Move: {move}");
            switch (action)
            {
                case SelectCardLogAction card:
                    await view.SelectCard(card.CasterId, card.CasterCharacterId, card.CardId);
                    break;
                case SelectTargetLogAction aim:
                    await view.SelectTarget(aim.CasterId, aim.CasterCharacterId, aim.TargetId);
                    break;
                case AutoPlayLogAction switched:
                    view.SetAutoPlay(switched.CasterId, switched.IsOn);
                    break;
                case PassTurnLogAction pass:
                    await view.PassTurn(pass.CasterCharacterId);
                    break;
                case UseElixirLogAction elixir:
                    await view.UseElixir(elixir.CasterId);
                    break;
            }
        }
        if (View == view) view.EndRecord();
    }

    // The game is closed in the middle of a battle.
    protected override void Destroyed()
    {
        Keep();
        base.Destroyed();
    }

    private float TakeDelay()
    {
        var delay = Clock.Game.Time - _lastActionTime;
        SetActionDone();
        return (float)delay;
    }
}

using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Battle.Requests;

namespace Cowbell.Game.BattleView;

// Choices on their way to the rules: a person's, the game's own player's, a replay's.
public sealed partial class GameplayView
{
    private bool _autoPlayEnabled;
    private CharacterId? _selectedOpponentTarget, _wishedTarget;
    private bool _choosing;
    private bool? _isCornered;
    private int _ownCards, _automaticCards;

    /// <summary>It follows from what was thrown, and nobody is asked about it in the middle of a battle.</summary>
    private static readonly OrderTerms _used = new() { IsAutomatic = true, OnFailure = CallType.NonForceRetry };

    /// <summary>A battle that is seen again has its record already, and a live match is the server's.</summary>
    private bool IsRecorded => !GameplayData.IsHistoryReplay && !IsOnline;

    /// <inheritdoc cref="FinishGamePopUpData.Moves"/>
    public string Moves => _levelController.Moves.ToString();

    /// <summary>Plays a card on whoever its side aims at.</summary>
    /// <returns>What the rules answered; null when this was no moment for a card.</returns>
    public Task<LogicResult?> SelectCard(PlayerId playerId, CharacterId casterCharacterId, CardId cardId) =>
        GameplayData.IsHistoryReplay ? Task.FromResult<LogicResult?>(null) : PlayCard(playerId, casterCharacterId, cardId);

    /// <summary>The player takes a card in his hand: whoever it can be let go on is marked, and whoever of his own it is for.</summary>
    public void TakeCard(CharacterId casterCharacterId, CardId cardId)
    {
        if (_levelController.SelectCard(new SelectCardDTO(PlayerId, casterCharacterId, cardId, Preview: true)) is { Root: SelectCardChange taken }) PlayChange(taken).Go();
    }

    /// <summary>It is out of his hand, played or not: he aims where he did before.</summary>
    public void PutCardDown()
    {
        PlayChange(new SelectCardChange { CasterId = PlayerId, CardId = CardId.Null() }).Go();
        ShowAim(IsCurrentPlayerTurn ? AimedAt : null);
    }

    /// <summary>At whom the player has chosen to aim.</summary>
    public GameplayCharacter? AimedAt => _selectedOpponentTarget is { } chosen ? GetCharacter(chosen) : null;

    /// <summary>Lets the cross-hairs lie on one, or on nobody.</summary>
    public void ShowAim(GameplayCharacter? aimedAt)
    {
        foreach (var one in Characters) one.SetAimState(one == aimedAt);
    }

    private Task<LogicResult?> PlayCard(PlayerId playerId, CharacterId casterCharacterId, CardId cardId) => Play(async () =>
    {
        if (playerId == PlayerId) await AimAsWished();
        if (IsOnline && _selectedOpponentTarget is { } aim) Online.SetLocalTarget(aim);
        if (IsRecorded) History.AddSelectCardAction(playerId, casterCharacterId, cardId);
        if (playerId == PlayerId) (_ownCards, _automaticCards) = (_ownCards + 1, _automaticCards + (_autoPlayEnabled ? 1 : 0));
        return _levelController.SelectCard(new SelectCardDTO(playerId, casterCharacterId, cardId));
    });

    /// <summary>Uses the potion that a side carries; its turn goes on.</summary>
    /// <inheritdoc cref="SelectCard" path="/returns"/>
    public async Task<LogicResult?> UseElixir(PlayerId playerId)
    {
        if (GameplayData.IsHistoryReplay) return null;
        var result = await ThrowElixir(playerId);
        if (playerId == PlayerId && result?.Root is PlayElixirChange used && Kind.Counts(GameplayData)) Orders.Send(RemoteCalls.UseElixir, new UseElixirRequest(used.ElixirId), _used with { Price = [new BankItem(ElixirCollection.Instance.GetElixirData(used.ElixirId)!.BankItemId, 1)] }).Go();
        return result;
    }

    /// <inheritdoc cref="BattleLogic.IsTimeForElixir"/>
    public bool IsTimeForElixir(PlayerId playerId) => _levelController.IsTimeForElixir(playerId);

    private Task<LogicResult?> ThrowElixir(PlayerId playerId) => Play(() =>
    {
        if (!GameplayData.IsHistoryReplay) History.AddUseElixirAction(playerId);
        return Task.FromResult(_levelController.UseElixir(new UseElixirDTO(playerId, playerId)));
    });

    /// <summary>Lets the rules answer a choice, and shows what comes of it.</summary>
    private async Task<LogicResult?> Play(Func<Task<LogicResult?>> choose)
    {
        // Nobody plays two cards at once, however fast he taps.
        if (_choosing || GameplayFinished) return null;
        _choosing = true;
        try
        {
            // A quick finger waits until the turn has been shown whole.
            if (UnderAnim) await Frames.Until(() => !UnderAnim, Lifetime);
            if (GameplayFinished) return null;
            var result = await choose();
            if (result?.Root is MessageChange refusal)
            {
                await PlayChange(refusal);
                return result;
            }

            // What the rules worked out is shown a frame later, so that neither is felt. Nobody goes on from it before it is seen.
            using var showing = MarkUnderAnim();
            await Frames.Next(Lifetime);
            await Show(result);
            return result;
        }
        finally
        {
            _choosing = false;
        }
    }

    /// <summary>The player aims at somebody by touch. While others are busy it waits for his next turn, and his latest wish counts.</summary>
    public void SelectTarget(CharacterId targetId)
    {
        _tapped = targetId;
        if (_autoPlayEnabled)
        {
            _wishedTarget = null;
            SelectTarget(PlayerId, _casterId, targetId).Go();
            return;
        }
        var waits = _wishedTarget != null;
        _wishedTarget = targetId;
        if (!waits) Wait().Go();

        async Task Wait()
        {
            await Frames.Until(() => (IsCurrentPlayerTurn && !UnderAnim) || GameplayFinished, Lifetime);
            await AimAsWished();
        }
    }

    private async Task AimAsWished()
    {
        if (_wishedTarget is not { } wished) return;
        _wishedTarget = null;
        // He may have fallen meanwhile.
        if (GetCharacter(wished) is { IsDead: false }) await SelectTarget(PlayerId, _casterId, wished);
    }

    public Task<LogicResult?> SelectTarget(PlayerId casterPlayerId, CharacterId casterId, CharacterId targetId) =>
        GameplayData.IsHistoryReplay ? Task.FromResult<LogicResult?>(null) : Aim(casterPlayerId, casterId, targetId);

    private async Task<LogicResult?> Aim(PlayerId casterPlayerId, CharacterId casterId, CharacterId targetId)
    {
        if (GameplayFinished) return null;
        if (IsRecorded) History.AddSelectTargetAction(casterPlayerId, casterId, targetId);
        var result = _levelController.SelectTarget(new SelectTargetDTO(casterPlayerId, casterId, targetId));
        if (casterPlayerId == PlayerId && result?.Root is SelectTargetChange aim) _selectedOpponentTarget = aim.TargetId;
        if (result?.Root is { } root) await PlayChange(root);
        return result;
    }

    /// <summary>Gives up the turn of a side that plays by itself and has nothing to play.</summary>
    public Task EndUnplayableBotTurn(PlayerId playerId, CharacterId casterId) => ShowPass(casterId, _levelController.EndUnplayableBotTurn(playerId, casterId));

    /// <summary>The player has the turn, and would lose whoever acts by each card.</summary>
    public bool IsCornered => IsCurrentPlayerTurn && !UnderAnim && !GameplayData.IsHistoryReplay && (_isCornered ??= _levelController.IsCornered);

    /// <summary>He waits with his cards until the next turn.</summary>
    public Task Wait() => Play(async () =>
    {
        var passed = _levelController.Wait(_casterId);
        if (passed is not null) History.AddPassTurnAction(_casterId);
        return passed;
    });

    private Task ShowPass(CharacterId casterId, LogicResult? passed)
    {
        if (passed is not null) History.AddPassTurnAction(casterId);
        return Show(passed);
    }

    public SwitchTurnChange? GetBotTurn(PlayerId playerId) => _levelController.GetBotTurn(playerId);

    /// <summary>At whom a side aims.</summary>
    public CharacterId? GetSelectedTarget(PlayerId playerId) => _levelController.GetSelectedTarget(playerId);

    /// <summary>Whom a change of aim shows: the player may have chosen somebody else since the rules answered.</summary>
    public CharacterId GetPresentationTarget(SelectTargetChange change)
    {
        var target = !change.RequiresTargetUpdate && GetSelectedTarget(change.CasterId) is { } chosen ? chosen : KeepOnlineAim(change) ?? change.TargetId;
        if (change.CasterId == PlayerId) _selectedOpponentTarget = target;
        return target;
    }

    public bool IsAutoPlay(PlayerId playerId) => playerId == PlayerId && _autoPlayEnabled;

    /// <summary>Lets the player's team play by itself, or gives it back to him.</summary>
    public void SetAutoPlay(bool isAutoPlay)
    {
        if (GameplayData.IsHistoryReplay) return;
        if (IsRecorded) History.AddAutoPlayAction(PlayerId, isAutoPlay);
        _autoPlayEnabled = isAutoPlay;
        _idle = 0;
        _levelController.SetAutoPlay(PlayerId, isAutoPlay);
        Bots.Find(bot => bot.ControlledPlayerId == PlayerId)?.SetAutoPlay(isAutoPlay);
        UIController.SetAutoPlay(isAutoPlay);
    }
}

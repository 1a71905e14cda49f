/*
 * Plays a tree of battle changes on the board with a single handler for all change types. Play
 * shows one change, lets the view run the bot tasks for it, then sends its sub-changes through the
 * view one by one. Show maps a change to calls on the characters, cards and UI; a change that
 * matches no case shows nothing, yet its sub-changes still play. Creating the battle has to come
 * first, because it stores the player and opponent ids that slots, turns, aims and messages are
 * compared with.
 */
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Bots;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.BattleView.Trial;

/// <summary>Shows every change in the plainest way, one after the other: for work on the board itself.</summary>
internal sealed class PlainHandler : AnimationHandler
{
    private PlainHandler() { }

    public static PlainHandler Instance { get; } = new();

    /// <summary>
    /// One type has to be named here, but CanHandle accepts them all.
    /// </summary>
    public override ChangeType Type => ChangeType.CreateBattle;

    public override bool CanHandle(ChangeType type) => true;

    public override async Task Play(GameplayView view, Change change)
    {
        // A change that is playing or already played is skipped whole, with its bot tasks and
        // sub-changes.
        if (change.Status != PlayStatus.NotPlayed) return;
        // The playing mark is disposed as soon as Show ends, even by an exception, and so before
        // the bot tasks and sub-changes run.
        using (change.MarkPlaying()) await Show(view, change);
        view.ExecuteBotTasks(change);
        foreach (var below in change.SubChanges) await view.PlayChange(below);
    }

    private static async Task Show(GameplayView view, Change change)
    {
        switch (change)
        {
            case CreateBattleChange battle:
                view.UIController.SetTotalEnemies(battle.TotalEnemies);
                foreach (var player in battle.PlayersData!) CreatePlayer(view, player);
                // Waits until all players' characters exist, then lets them enter together.
                await Task.WhenAll(view.Characters.Select(static character => character.PlayEnterAnimation()));
                break;
            case CreateCharacterChange wave:
                // Creates the wave's characters and starts their entrances side by side; the
                // change lasts until the slowest has entered.
                await Task.WhenAll(wave.Characters!.Select(created => Enter(Create(view, wave.OwnerId, created))));
                break;
            // Only the dialog before the battle starts has an effect here: it brings in the UI,
            // then reports the tutorial controller ready.
            case DialogChange { LevelTrigger: LevelDialogTrigger.PreStartBattle }:
                await view.UIController.PlayEnterAnimation();
                view.TutorialController.SetIsReady();
                break;
            case SwitchTurnChange turn: SwitchTurn(view, turn); break;
            case SelectTargetChange aim: Aim(view, aim); break;
            case PlayCardChange play:
                var caster = view.GetCharacter(play.CasterId)!;
                view.UIController.SetUserCharacters(null, null, null);
                // Completed by the "Fire" marker and not by the end of the animation, so
                // sub-changes such as damage begin while the launch is still playing. The launch
                // must reach that marker, as nothing else ends the wait.
                var fired = new TaskCompletionSource();
                caster.PlayAnimation(AnimationType.Launch1, view.GetCharacter(play.TargetId)?.Slot.StrikeTrans, marker =>
                {
                    if (marker == "Fire") fired.TrySetResult();
                }).Go();
                await fired.Task;
                break;
            case DamageChange hit when view.GetCharacter(hit.TargetId) is { } target:
                target.TakeDamage(hit.Damage);
                // A dodge takes precedence over a block if both are set; the animation isn't
                // awaited.
                target.PlayAnimation(hit.IsDodged ? AnimationType.Dodge : hit.IsBlocked ? AnimationType.Block : AnimationType.Damage).Go();
                break;
            // Healing is negative damage: a heal of 30 becomes TakeDamage(-30).
            case HealChange heal: view.GetCharacter(heal.TargetId)?.TakeDamage(-heal.Heal); break;
            case DestroyChange fall when view.GetCharacter(fall.TargetId) is { } fallen:
                fallen.PlayAnimation(AnimationType.Destroy).Go();
                fallen.SetDeadState(true);
                break;
            case ResurrectChange back when view.GetCharacter(back.TargetId) is { } risen:
                // The dead state is lifted before the health returns, again as negative damage.
                risen.SetDeadState(false);
                risen.TakeDamage(-back.HP);
                risen.PlayAnimation(AnimationType.Idle).Go();
                break;
            case StatusChange status: view.GetCharacter(status.TargetId)?.SetStatus(status); break;
            case AngerChange anger: view.UIController.SetAnger(anger); break;
            case LockCardChange card: view.GetCard(card.CardId)?.SetLocked(card.Locked); break;
            case UpdateManaChange mana: view.UIController.UpdateMana(mana.Target, mana.CardsMana ?? []); break;
            case TurnsChange turns: view.UIController.SetTurns(turns); break;
            case UpdateSpeedChange speeds:
                foreach (var entry in speeds.CharacterSpeeds ?? []) view.GetCharacter(entry.CharacterId)?.UpdateSpeedBar(entry.Speed, immediate: false);
                break;
            case MessageChange message: Tell(view, message); break;
        }
    }

    private static void CreatePlayer(GameplayView view, CreatePlayerData player)
    {
        // The id has to be stored before this side's characters are created, because Create
        // compares the owner with the view's PlayerId to choose the side of the slot.
        var isPlayer = player.OwnerStringId == GameplayDataBuilder.PlayerSide;
        if (isPlayer) view.SetPlayerId(player.OwnerId);
        else view.SetOpponentId(player.OwnerId);
        foreach (var created in player.CharactersData ?? []) Create(view, player.OwnerId, created);
        // The player's side gets a controller even when a human plays it; the other side gets one
        // only if its behaviour is AI.
        if (isPlayer || player.BehaviorType == PlayerBehaviorType.AI)
            view.AddBot(new GameplayBotController(view, player.OwnerId, player.BehaviorType == PlayerBehaviorType.AI, player.IsAutoPlay));
    }

    private static GameplayCharacter Create(GameplayView view, PlayerId owner, CreateCharacterData created)
    {
        var slot = view.SlotController.GetCharacterSlot(created.SlotId, owner == view.PlayerId)!;
        // A missing or unknown id takes the definition of the fallback visual, while the created
        // data is passed on unchanged.
        var data = CharacterCollection.Instance.GetCharacter(created.DynamicData?.Id) ?? CharacterCollection.Instance.GetCharacter(CharacterData.FallbackVisualId)!;
        return view.CreateCharacter(slot, new CharacterDataPack(owner, data, created));
    }

    private static async Task Enter(GameplayCharacter character)
    {
        // The HUD follows once the figure has entered, and its own animation isn't waited for.
        await character.PlayEnterAnimation();
        character.PlayHudEnterAnimation().Go();
    }

    private static void SwitchTurn(GameplayView view, SwitchTurnChange turn)
    {
        view.SetCasterPlayer(turn.TurnPlayerId, turn.TurnCharacterId);
        view.UIController.SetRemainingEnemies(turn.RemainingEnemies);
        // Clears the markings before the lookup below, so the previous one goes even if the new
        // character isn't on the board.
        foreach (var one in view.Characters) one.Slot.SetSelectionActive(false);
        if (view.GetCharacter(turn.TurnCharacterId) is not { } character) return;
        character.PlayAnimation(AnimationType.Ready).Go();
        if (turn.TurnPlayerId == view.PlayerId)
        {
            // Under auto play the player's cards are still shown, but their flag is false and the
            // slot isn't marked as selected.
            var byItself = view.IsAutoPlay(view.PlayerId);
            view.UIController.SetPlayerTurnCards(character.DataPack, turn.CardsMana ?? [], character, !byItself, turn.PreviousCardsMana);
            view.UIController.SetPlayerPanel(character);
            character.Slot.SetSelectionActive(!byItself);
        }
        else
        {
            view.UIController.ClearPlayerTurnCards();
            view.UIController.SetUserCharacters(null, null, null);
            view.UIController.SetOpponentPanel(character);
            character.Slot.SetSelectionActive(true);
        }
        view.UIController.SwitchTurn(turn.TurnPlayerId, turn.TurnEndTs);
        character.PlayTurnStartShine();
    }

    private static void Aim(GameplayView view, SelectTargetChange aim)
    {
        // Aims of the opponent aren't shown.
        if (aim.CasterId != view.PlayerId) return;
        foreach (var one in view.Characters) one.HideAim();
        // The old aim marks are already gone here, so an aim without a character on the board
        // leaves none.
        if (view.GetCharacter(view.GetPresentationTarget(aim)) is not { } target) return;
        target.SetAimState(true);
        view.UIController.SetTurnTarget(target.CharacterId);
        view.UIController.SetOpponentPanel(target);
    }

    private static void Tell(GameplayView view, MessageChange message)
    {
        var text = DynamicTexts.GetText(message.Message).WithParam(message.Value);
        // A message with a target appears as a toast over that character; one without a target is
        // shown only if it concerns this player. The two effects below depend on the message key
        // alone.
        if (message.TargetId is { } id) view.GetCharacter(id)?.ShowToast(text);
        else if (message.PlayerId == view.PlayerId) view.UIController.ShowError(text);
        if (message.Message == "NotEnoughManaError") view.GetCard(message.CardId)?.ShowLowManaEffect();
        if (message.Message == "AngerTriggerError") view.UIController.ShowLowAngerEffect(message.PlayerId);
    }
}

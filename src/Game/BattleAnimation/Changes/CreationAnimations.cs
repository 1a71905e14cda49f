using Cowbell.Game.BattleAnimation.Cards;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Bots;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Services.Online;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Identifiers;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.BattleAnimation.Changes;

/// <summary>The battle begins: both teams run onto the empty board, one after the other.</summary>
public sealed class CreateBattleAnimation : AnimationHandler<CreateBattleChange>
{
    private const double DelayBetweenEnterAnim = 0.05;

    // What every battle shows, and how often at once.
    private static readonly (string Effect, int Count)[] _usual =
        [("dust", 6), ("hit", 5), ("blow", 2), ("flash", 2), ("knock-out", 2), ("healing", 3), ("strengthen", 5), ("weaken", 3), ("guard", 3), ("blocked", 2), ("critical", 2), ("daze", 2), ("quake", 1)];

    public override ChangeType Type => ChangeType.CreateBattle;

    protected override async Task Show(GameplayView view, CreateBattleChange change)
    {
        view.UIController.SetTotalEnemies(change.TotalEnemies);
        foreach (var (effect, count) in _usual) view.ParticleController.Prepare(effect, count);
        foreach (var player in change.PlayersData ?? []) CreatePlayer(view, player);
        view.UIController.ShowBells();
        if (view.IsRestoringOnlineSnapshot)
        {
            await view.WaitUntilPainted();
            foreach (var character in view.Characters) character.ShowImmediately();
            view.UIController.ShowImmediately();
            view.TutorialController.SetIsReady();
            return;
        }
        view.UIController.ShowReserves();
        await view.Kind.TellStory(view.GameplayData, view.Lifetime);
        await Task.WhenAll(PlayEnterAnimation(view.GetPlayerCharacters()), PlayEnterAnimation(view.GetOpponentCharacters()));

        async Task PlayEnterAnimation(List<GameplayCharacter> team)
        {
            var entering = new List<Task>();
            foreach (var character in team)
            {
                entering.Add(character.PlayEnterAnimation());
                await Clock.Game.Delay(DelayBetweenEnterAnim, view.Lifetime);
            }
            await Task.WhenAll(entering);
        }
    }

    private static void CreatePlayer(GameplayView view, CreatePlayerData player)
    {
        var isPlayer = view.IsOnline ? player.OwnerId == OnlineBattleService.Instance.Bootstrap?.PlayerId : IsPlayerCharacter(player.OwnerStringId);
        if (isPlayer) view.SetPlayerId(player.OwnerId);
        else view.SetOpponentId(player.OwnerId);
        foreach (var created in player.CharactersData ?? []) Newcomers.CreateCharacter(view, created, player.OwnerId, isPlayer);

        // The player's side gets somebody too: he plays when the player lets the team go.
        var isBot = player.BehaviorType == PlayerBehaviorType.AI;
        if (!view.GameplayData.IsHistoryReplay && !view.IsOnline && (isPlayer || isBot)) view.AddBot(new GameplayBotController(view, player.OwnerId, isBot, player.IsAutoPlay));
    }

    private static bool IsPlayerCharacter(string? ownerId) => ownerId == GameplayDataBuilder.PlayerSide;
}

/// <summary>More fighters enter a running battle: the next wave, or somebody who was called.</summary>
public sealed class CreateCharacterAnimation : AnimationHandler<CreateCharacterChange>
{
    private const double Settles = 0.1;

    public override ChangeType Type => ChangeType.CreateCharacter;

    protected override async Task Show(GameplayView view, CreateCharacterChange change)
    {
        // In a break that has just begun nobody comes.
        await Frames.Until(() => !view.IsPaused, view.Lifetime);
        using var entering = CancellationTokenSource.CreateLinkedTokenSource(view.Lifetime);
        KeepFromTapping(view, entering.Token).Go();
        try
        {
            var isPlayer = change.OwnerId == view.PlayerId;
            await ClearPlaces(view, change, isPlayer);
            await Task.WhenAll((change.Characters ?? []).Select(created => Enter(view, created, change.OwnerId, isPlayer)));
        }
        finally
        {
            entering.Cancel();
        }
    }

    // Where somebody fell whose place is taken, the turn has shown all that it did: without him nobody would see any more who was hit.
    private static async Task ClearPlaces(GameplayView view, CreateCharacterChange change, bool isPlayer)
    {
        var fallen = view.Characters.FindAll(one => one.Object.Shown && one.Slot.IsPlayerSlot == isPlayer && change.Characters?.Exists(created => created.SlotId == one.Slot.Id) == true);
        if (fallen.Count == 0) return;
        await Frames.Until(() => fallen.TrueForAll(static one => one.IsDead), view.Lifetime);
        if (!view.Characters.Exists(static one => one.Acts)) await SwitchTurnAnimation.EndLastTurn(view);
    }

    // Who had his finger on the button still gets his break, and must be able to end it.
    private static async Task KeepFromTapping(GameplayView view, CancellationToken entering)
    {
        while (true)
        {
            using (OverlayScreen.TryGetInstance?.Block(entering)) await Frames.Until(() => view.IsPaused, entering);
            await Frames.Until(() => !view.IsPaused, entering);
        }
    }

    private static async Task Enter(GameplayView view, CreateCharacterData created, PlayerId owner, bool isPlayer)
    {
        // Nobody steps on the fallen.
        if (view.SlotController.GetCharacterSlot(created.SlotId, isPlayer) is { } slot)
        {
            slot.IsWanted = true;
            await Frames.Until(() => !view.Characters.Exists(one => one.Slot == slot && one.Object.Shown), view.Lifetime);
            slot.IsWanted = false;
        }
        if (Newcomers.CreateCharacter(view, created, owner, isPlayer) is not { } character) return;
        // The turn in which they come is still another one's.
        character.IsAside = true;
        view.UIController.RecountMeant(character);
        view.UIController.ShowReserves();
        view.UIController.ShowBells();
        await character.PlayEnterAnimation();
        // What is still read of whoever fell there would be taken for his.
        foreach (var one in view.Characters)
            if (one != character && one.Slot == character.Slot) one.Hud.Hush(Settles, isOver: true);
        character.PlayHudEnterAnimation().Go();
    }
}

/// <summary>Makes fighters out of what the rules say about them.</summary>
internal static class Newcomers
{
    /// <summary>Puts somebody beside the board. Whom this version doesn't know is played by the ghost donkey.</summary>
    public static GameplayCharacter? CreateCharacter(GameplayView view, CreateCharacterData created, PlayerId owner, bool isPlayer)
    {
        var id = created.DynamicData?.Id;
        if (view.SlotController.GetCharacterSlot(created.SlotId, isPlayer) is not { } slot)
        {
            LogManager.LogError($"{id} can't enter: expected a slot from 1 to 7, found {created.SlotId}");
            return null;
        }
        var data = CharacterCollection.Instance.GetCharacter(id);
        if (data is null) LogManager.LogError($"Prefab not assigned for: {id}");
        data ??= CharacterCollection.Instance.GetCharacter(CharacterData.FallbackVisualId)!;

        var character = view.CreateCharacter(slot, new CharacterDataPack(owner, data, created));
        CardMotions.Default.Teach(character);
        character.Object.Add(new CharacterSFXPreloader(character, CardMotions.Default));
        character.Object.Add(new Footfalls(character));
        character.Object.Add(new Album(character));
        character.Object.Add(new ReadySound(character));
        character.Object.Add(new CharacterStealthVisual(character));
        return character;
    }
}

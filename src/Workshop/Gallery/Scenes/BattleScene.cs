/*
 * Starts a real battle and brings it to the moment that a variant names. Build passes Crowd to
 * BattleTrial.Start as the source of the two sides, then lets Play run on by itself; Play waits
 * until the battle is ready and acts through the GameplayView. Crowd picks fighters with whom
 * WaitForCard can come upon the card that a variant is about, and PlayForPlayer puts a bot in the
 * player's place where the fight must go on. Crowd and Play compare the same variant strings, so a
 * renamed variant must change in both.
 */
using System.Numerics;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Bots;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Workshop.Battles;

namespace Cowbell.Workshop.Gallery;

/// <summary>
/// A real battle of seven against seven, as much as a battle ever shows at once, and what can be opened from it.
/// `bench frame` measures the full one.
/// </summary>
internal sealed class BattleScene : GalleryScene
{
    // With the second one somebody soon has several statuses.
    private const int Seed = 5, SeedOfStatuses = 9;

    public override string Name => "battle";

    /// <summary>
    /// Two of these, hand and potion-dry, have no case in Play, which does nothing for them after
    /// its first wait; potion-dry differs by the elixir that Crowd gives it.
    /// </summary>
    public override IReadOnlyList<string> Variants => ["full", "opening", "storm", "hand", "answered", "costly", "reviving", "confused", "cornered", "bell", "card", "pause", "info", "info-values", "info-effects", "won", "lost", "potion", "potion-dry", "potion-aimed", "potion-aimed-fire", "potion-thrown"];

    // In the midst of it, while the player holds his cards.
    public override double PictureAfter => 14;

    public override void Build(SceneObject place, string variant)
    {
        BattleTrial.Start(GalleryStage.Content, place.Add<SceneFolder>().Name, () => Crowd(variant), place);
        // The view is read as soon as Start returns, so it has to exist by then. Play isn't
        // awaited, for some variants loop without an end.
        Play(GameplayView.Instance, variant).Go();
    }

    private static GameplayData Crowd(string variant)
    {
        var battle = UnseenBattle.Crowd(GalleryStage.Content, variant == "info-effects" ? SeedOfStatuses : Seed);
        if (variant == "answered")
        {
            battle.PlayerData!.CharacterStages = [new([.. battle.PlayerData.CharacterStages![0].Characters!.Take(2)])];
            battle.OpponentData!.CharacterStages = [new([new CharacterPointerData { SlotId = 1, Character = Grown("Calf", 40) }])];
        }
        // The right side is worked out before anything is assigned, so the old stage is still
        // there to copy from: Quorvik at level 60 takes slot 1, and the second and third fighters
        // stay with him.
        if (variant == "confused") (battle.OpponentData!.CharacterStages, battle.OpponentData.Anger) = ([new([new CharacterPointerData { SlotId = 1, Character = Grown("Quorvik", 60) }, .. battle.OpponentData.CharacterStages![0].Characters!.Skip(1).Take(2)])], 100);
        // One strikes back, the other has nothing but blows.
        if (variant == "cornered")
            (battle.PlayerData!.CharacterStages, battle.OpponentData!.CharacterStages) = ([new([new CharacterPointerData { SlotId = 1, Character = Grown("Onagar", 30) }])], [new([new CharacterPointerData { SlotId = 1, Character = Grown("Calf", 40) }])]);
        // One card of the first also strikes himself, one of the second calls somebody back.
        if (variant is "costly" or "reviving")
            battle.PlayerData!.CharacterStages = [new([.. new[] { ("Dog", 1), ("Pig", 30), ("Goat", 60) }.Select(static (one, place) => new CharacterPointerData { SlotId = place + 1, Character = Grown(one.Item1, one.Item2) })])];
        if (variant.StartsWith("potion", StringComparison.Ordinal)) battle.PlayerData!.ElixirId = variant is "potion-thrown" or "potion-aimed-fire" ? "Damager" : "Healer";
        return battle;
    }

    private static CharacterDynamicData Grown(string id, int level)
    {
        var animal = CharacterCollection.Instance.GetCharacter(id)!;
        // Level 1 gets rank 1, a higher one rank 6. The XP is looked up for one level less, so 39
        // for a Calf of 40, and each card gets the last index of its Levels.
        return new CharacterDynamicData(animal, userInteracted: true)
        {
            RankLevel = level > 1 ? 6 : 1, XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(level - 1), Cards = [.. animal.Cards.Select(static card => new CardDynamicData { Id = card.Id, Level = card.Levels.Length - 1 })],
        };
    }

    /// <summary>Plays whatever can be played until one of his cards has to say something special.</summary>
    private static async Task WaitForCard(GameplayView view, Predicate<CardSnapshot> isSpecial)
    {
        view.SetGameplaySpeed(3);
        for (;;)
        {
            // A ready card is part of the condition, and nothing is awaited before the card is
            // picked below, so that search finds one.
            await Frames.Until(() => view is { IsCurrentPlayerTurn: true, UnderAnim: false } && view.Cards.Exists(static card => card.IsReady), view.Lifetime);
            // Looks at the whole hand, ready or not, before a card is played, and returns with the
            // special one still held.
            if (view.Cards.Exists(card => view.GetCardSnapshot(card.CardId) is { } seen && isSpecial(seen))) return;
            view.Cards.Find(static card => card.IsReady)!.SelectCard();
            // Lets the selection take hold before the turn is tested again; on the real clock the
            // threefold speed doesn't shorten it.
            await Clock.Real.Delay(0.3, view.Lifetime);
        }
    }

    private static async Task Play(GameplayView view, string variant)
    {
        await Frames.Until(() => view.TutorialController.IsReady && !view.UnderAnim, view.Lifetime);
        var displays = view.UIController;
        switch (variant)
        {
            case "full": PlayForPlayer(view); break;
            case "answered": await WaitForCard(view, static card => card.IsDeadly); break;
            case "costly": await WaitForCard(view, static card => card.Cost > 0); break;
            case "reviving": await WaitForCard(view, static card => card.Revival > 0); break;
            case "confused": await WaitForCard(view, card => card.Damage > 0 && view.GetCharacterStatusEffects(view.UIController.GetPlayerCharacter()!.CharacterId).Any(static status => status.Type == StatusType.Confused)); break;
            case "cornered": await WaitForCard(view, _ => view.IsCornered); break;
            case "storm":
                PlayForPlayer(view);
                Storm(view).Go();
                break;
            case "opening":
                // Awaiting the animation lets frames pass between rounds; the loop has no exit of
                // its own.
                for (;;)
                {
                    displays.Hide();
                    view.GameCamera.Stand(view.SlotController.Location.Rest);
                    await displays.PlayEnterAnimation();
                }
            case "bell":
                for (;;)
                {
                    displays.RingBell();
                    await Clock.Real.Delay(0.75, view.Lifetime);
                }
            case "card": view.Cards[1].ShowCardInfo(); break;
            case "pause": displays.ShowPauseMenu(); break;
            case "info": displays.ShowCharacterInfo(view.Characters[0]); break;
            case "info-values": OpenInfo(view, view.Characters[0], "stats"); break;
            case "info-effects":
                PlayForPlayer(view);
                view.SetGameplaySpeed(3);
                // Once this wait has seen somebody struck, no other await comes before the next
                // call of Struck, so that one isn't null. The bot and the higher speed bring the
                // moment about sooner.
                await Frames.Until(() => !view.UnderAnim && Struck(view) != null, view.Lifetime);
                OpenInfo(view, Struck(view)!, "effects");
                break;
            case "potion": displays.Elixirs.SetMana(7); break;
            case "potion-aimed" or "potion-aimed-fire":
                displays.Elixirs.SetMana(7);
                displays.Elixirs.SetDraggingElixir(true);
                break;
            case "potion-thrown":
                await Clock.Game.Delay(4, view.Lifetime);
                await displays.Elixirs.PlayDroppingElixirItem("Damager", view.OpponentId);
                break;
            case "won": displays.SetGameFinished(GameResultState.Win, 2); break;
            case "lost": displays.SetGameFinished(GameResultState.Lose, 3); break;
        }
    }

    /// <summary>All that is dear to draw, at once: on both sides somebody hides, and lightning and smoke go from one to the other without an end.</summary>
    private static async Task Storm(GameplayView view)
    {
        for (var i = 0; ; i++)
        {
            foreach (var side in new[] { view.PlayerId, view.OpponentId })
                view.Characters.Find(one => !one.IsDead && one.OwnerId == side)?.Object.Get<CharacterStealthVisual>()!.Show(Glaze.Shimmer, 2);
            // With fourteen in the list, steps of five reach each of them before one repeats, as 5
            // and 14 share no factor: 0, 5, 10, 1, 6, 11, 2 and so on.
            var (board, struck) = (view.SlotController.Object, view.Characters[i * 5 % view.Characters.Count]);
            var feet = view.PlaceOf(struck.Slot.Object);
            var bolt = new SceneObject("bolt", board);
            bolt.PutOn(BattleLayer.Fighters, struck.Layer + 1);
            // Grow, Hold and Fade add up to 0.8, the same as the delay below, so one bolt goes as
            // the next comes.
            bolt.Add(new Bolt(new BoltStyle { Width = 60, Jaggedness = 70, Grow = 0.1f, Hold = 0.6f, Fade = 0.1f }, feet - new Vector2(0, 1000), feet));
            foreach (var name in (string[])["thunderbolt", "gun-smoke"]) struck.Show(name);
            await Clock.Game.Delay(0.8, view.Lifetime);
        }
    }

    private static GameplayCharacter? Struck(GameplayView view) => view.Characters.Find(static one => !one.IsDead && one.Hud.Status.Shown.Count > 0);

    private static void OpenInfo(GameplayView view, GameplayCharacter character, string tab)
    {
        view.UIController.ShowCharacterInfo(character);
        // The dialog has to be open first, since the tab's toggle is looked for in the
        // navigation's tree. Toggles that open nothing are passed over by the null check, and
        // First throws when none opens this tab.
        NavigationController.Instance.Object.All<Toggle>().First(toggle => toggle.Opens?.Name == tab).IsOn = true;
    }

    // With the game's own switch for this he would have no cards to look at.
    private static void PlayForPlayer(GameplayView view)
    {
        // The bot is given the player's own id and so plays his side; it is added to the view
        // before it starts.
        var player = new GameplayBotController(view, view.PlayerId, isBot: true, isAutoPlay: false);
        view.AddBot(player);
        player.StartExecution();
    }
}

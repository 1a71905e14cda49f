/*
 * Plays battles on a headless stage and checks what a player sees of them and what his taps do. A
 * test builds a BattleStage, touches the view inside Do or Ask, lets time pass with Advance or
 * Until, and then asserts. Some play by input events or SelectCard; others build a change by hand,
 * usually a PlayCardChange with its consequences nested in it, and give it to PlayChange, so that
 * the outcome is fixed beforehand. Tests that use the hand first wait for the player's turn
 * without animation, because cards are only then there to be chosen. PlayTurn is the step they
 * share when a situation has to be played towards.
 */
using System.Numerics;
using Cowbell.Desktop;
using Cowbell.Game.App;
using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Bots;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Core;
using Cowbell.Game.Core.Battles;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using Cowbell.Rules.Battle;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Battle.Logs;
using Cowbell.Rules.Content;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using Cowbell.Workshop.Battles;

namespace Cowbell.Game.Tests.BattleView;

public sealed class BattleViewTests
{
    /// <summary>
    /// Takes a snapshot behind the pause menu and again 30 seconds later. The action number stands
    /// for the rules and Pose for the drawing, so neither may have gone on unnoticed.
    /// </summary>
    [Fact]
    public void In_a_break_nothing_moves_until_it_is_over()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 5));
        var view = battle.View;
        battle.Do(() => view.SetAutoPlay(true));
        // Waits until the opponent is in the middle of something: with nothing running, a pause
        // that stops nothing would pass, too.
        battle.Until(() => !view.IsCurrentPlayerTurn && view.UnderAnim);

        battle.Press(Key.Escape);
        // The menu gets half a second to arrive before the snapshot is taken, so that only what
        // happens behind the open menu is compared.
        battle.Advance(0.5);
        var (action, poses) = (view.ActionNo, Pose(view));
        battle.Advance(30);
        Assert.Equal(UIViewName.PauseGamePopUp, battle.Stage.Root.Below<NavigationController>()!.CurrentViewName);
        Assert.Equal((action, poses), (view.ActionNo, Pose(view)));

        // Standing still is only half of it: once the menu is closed the same battle has to pass
        // the remembered action number.
        battle.Tap("_btnClose");
        battle.Until(() => view.ActionNo > action);
    }

    /// <summary>Whoever has tapped the first line away taps at the next, too: were it gone by itself, a card would have his tap.</summary>
    [Fact]
    public void All_lines_before_a_battle_wait_for_a_tap_when_the_first_one_does()
    {
        using var battle = new BattleStage(static content => BattleTrial.Level(content, "Campaign1", 2, 1)!);
        for (var line = 0; line < 2; line++)
        {
            // Twelve seconds go by untouched before each of the two taps. A line that went by
            // itself would let the battle become ready meanwhile, and the next assertion would
            // fail.
            battle.Advance(12);
            Assert.False(battle.View.TutorialController.IsReady);
            battle.Tap("_skipButton");
        }
        // After the second tap nothing is left to wait for, so the battle has four seconds to
        // become ready without a further tap.
        battle.Advance(4);
        Assert.True(battle.View.TutorialController.IsReady);
    }

    /// <summary>
    /// One string for everybody: the animation that plays, its time, and after a slash the health
    /// shown. "Idle" at time 2 with 100 health gives "Idle2/100". As the time is part of it, a
    /// single animation that ran on makes two snapshots differ.
    /// </summary>
    private static string Pose(GameplayView view) => string.Join(' ', view.Characters.Select(static character => $"{character.Figure.Actor.Playing}{character.Figure.Actor.Time}/{character.Hud.HP}"));

    /// <summary>Whoever looks up what somebody can do has lost a friend meanwhile, without having seen how.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void Behind_whatever_opens_above_it_a_battle_stands_still_and_then_goes_on(int speed)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 5));
        var view = battle.View;
        battle.Do(() =>
        {
            // Run at speed 1 and at speed 3, since the chosen speed must not carry the battle on
            // behind the panel.
            view.SetGameplaySpeed(speed);
            view.SetAutoPlay(true);
        });
        battle.Until(() => !view.IsCurrentPlayerTurn && view.UnderAnim);
        // Opens the character panel by a direct call, in the middle of the opponent's turn. No
        // pause is asked for here: opening the panel has to be enough.
        battle.Do(() => view.UIController.ShowCharacterInfo(view.GetOpponentCharacters()[0]));
        // One step lets the panel take hold; from then on 30 seconds may change neither the action
        // number nor a pose.
        battle.Advance(0.1);
        var (action, poses) = (view.ActionNo, Pose(view));
        battle.Advance(30);
        Assert.Equal((action, poses), (view.ActionNo, Pose(view)));

        battle.Tap("_btnClose");
        battle.Until(() => view.ActionNo > action);
    }

    /// <summary>He has his finger on a card, or on somebody, and his other hand finds the key.</summary>
    [Fact]
    public void Behind_a_break_no_finger_does_anything()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        // A hand takes no tap just after it has appeared. Only after this wait would a press
        // count, so that it is the break that keeps it from doing anything.
        battle.Advance(1.5);
        var action = view.ActionNo;
        // Both places are read before the first break and used in turn: a card, which a release
        // could play, and an opponent, whom a release could make the target.
        foreach (var place in battle.Ask(() => new[] { view.Cards[0].Object.ScreenPlace, view.GetOpponentCharacters()[0].AimTrans.ScreenPlace }))
        {
            battle.Stage.Input.Add(new InputEvent(InputKind.Press, place));
            battle.Advance(0.1);
            battle.Press(Key.Escape);
            battle.Advance(0.1);
            // The finger rests longer on a place with Y below 800. From press to release that
            // makes 0.1 + 0.1 + 0.5 = 0.7 seconds instead of 0.2, not counting what the key press
            // itself takes.
            if (place.Y < 800) battle.Advance(0.5);
            battle.Stage.Input.Add(new InputEvent(InputKind.Release, place));
            battle.Advance(1);
            // The release must neither close the menu nor open anything else above it.
            Assert.Equal(UIViewName.PauseGamePopUp, battle.Ask(static () => NavigationController.Instance.CurrentViewName));
            battle.Press(Key.Escape);
            battle.Advance(1);
            // Looked at a second after the break has ended, so a press or release that was merely
            // kept back and carried out afterwards would be noticed as well.
            Assert.Equal((action, false), (view.ActionNo, view.UnderAnim));
        }
    }

    /// <summary>A card that a quick hand dragged by a finger's breadth lay there again, and nothing happened.</summary>
    [Fact]
    public void A_tap_that_slips_is_a_tap()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        battle.Advance(1.5);
        var (action, card) = (view.ActionNo, battle.Ask(() => view.Cards[0].Object.ScreenPlace));
        // The slow one comes first because it must leave the card in the hand, at the same place,
        // for the quick one. The other way round the card would be gone.
        Slip(0.6);
        Assert.Equal(action, view.ActionNo);
        // Same way, but only 0.05 + 0.05 = 0.1 seconds from press to release instead of 0.65: how
        // long it is held decides whether the slip is a tap.
        Slip(0.05);
        battle.Until(() => view.ActionNo > action);

        // Moves by (30, 20), about 36 units, and lets go at (35, 20), about 40 units from where it
        // pressed. The distance is the same for both calls; only the time between move and release
        // differs.
        void Slip(double seconds)
        {
            battle.Stage.Input.Add(new InputEvent(InputKind.Press, card));
            battle.Advance(0.05);
            battle.Stage.Input.Add(new InputEvent(InputKind.Move, card + new Vector2(30, 20)));
            battle.Advance(seconds);
            battle.Stage.Input.Add(new InputEvent(InputKind.Release, card + new Vector2(35, 20)));
            battle.Advance(0.5);
        }
    }

    [Fact]
    public void Who_taps_again_and_again_to_go_on_plays_no_card()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        // Waits until the hand would take a tap, so that what follows is refused because of the
        // break and not because the cards are new.
        battle.Advance(1.5);
        var (action, card) = (view.ActionNo, battle.Ask(() => view.Cards[0].Object.ScreenPlace));
        battle.Press(Key.Escape);
        battle.Advance(1);
        // Six taps at the card's place, 0.15 seconds apart. One of them has to end the break, as
        // IsPaused shows below, and those after it fall on the card, which must not be played by
        // them.
        for (var i = 0; i < 6; i++)
        {
            battle.Tap(card);
            battle.Advance(0.15);
        }
        // Half a second without a tap ends the series. The single tap that follows is meant for
        // the card, and it has to play it.
        battle.Advance(0.5);
        Assert.False(view.IsPaused);
        Assert.Equal(action, view.ActionNo);
        battle.Tap(card);
        battle.Until(() => view.ActionNo > action);
    }

    /// <summary>His finger was on the button already when the next wolf came in, and nobody may tap.</summary>
    [Fact]
    public void A_break_that_begins_while_somebody_enters_can_be_ended()
    {
        using var battle = new BattleStage(content => BattleTrial.Level(content, "Campaign1", 8, 5)!);
        var view = battle.View;
        battle.Do(() => view.SetAutoPlay(true));
        // Waits first for a moment without a block, after the first action. Otherwise the next
        // wait could be met by the block from the battle's beginning and not by one that begins
        // later.
        battle.Until(() => view.ActionNo > 0 && !OverlayScreen.Instance.IsBlockingActive);
        battle.Until(static () => OverlayScreen.Instance.IsBlockingActive);

        // The menu is opened by a call, because the overlay is blocking at this moment and a tap
        // on a button might not arrive.
        battle.Do(view.UIController.ShowPauseMenu);
        battle.Advance(1);
        // This tap has to reach the menu although the overlay was blocking when the menu came up;
        // if it doesn't, the battle never gets past the action number read next.
        battle.Tap("_btnClose");
        var action = view.ActionNo;
        battle.Until(() => view.ActionNo > action);
    }

    /// <summary>His window goes in the middle of a sentence: nothing on the stage may fail over it, or this would.</summary>
    [Fact]
    public void A_game_can_be_closed_while_somebody_speaks()
    {
        // Has no using, since closing is itself the last step of the test: whatever it throws
        // makes the test fail.
        var battle = new BattleStage(static content => BattleTrial.Level(content, "Campaign1", 1, 1)!);
        // Makes sure that a dialog is really open; closing a silent stage would prove nothing.
        Assert.True(battle.Ask(static () => DialogController.Instance.IsDialogActive));
        battle.Dispose();
    }

    /// <summary>On another machine, too, where nobody remembers who has heard what.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(9, false)]
    public void Words_are_said_until_the_level_is_won(int reached, bool areSaid)
    {
        using var battle = new BattleStage(content =>
        {
            // Written before the level is built, so that the battle starts with it. With 0
            // reached, level 1 isn't won and its words are said; with 9 it lies behind him and
            // they are left out.
            UserWallet.Instance[LevelCollection.Instance.GetCampaign("Campaign1")!.LevelId] = reached;
            return BattleTrial.Level(content, "Campaign1", 1, 1)!;
        });
        Assert.Equal(areSaid, battle.Ask(static () => DialogController.Instance.IsDialogActive));
    }

    /// <summary>Nobody's turn is lost by it: a server that fights the battle again knows of no pause.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_side_that_has_stopped_playing_by_itself_plays_on_after_ten_seconds(bool isOwn)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Do(() => view.SetAutoPlay(true));
        // Waits for a moment in which the bot of the wanted side has a turn to play and nothing is
        // animated. The bot is then exchanged for one that hasn't been set going, which stops that
        // side.
        battle.Until(() => view.ActionNo > 0 && !view.UnderAnim && view.Bots.Exists(IsIdle));
        // Nothing makes the new one begin.
        battle.Do(() => view.Bots[view.Bots.FindIndex(IsIdle)] = view.Bots.Find(IsIdle)!.Replace());
        // Nine seconds must pass without a move and four more must bring one, so the side is
        // helped on somewhere between 9 and 13 seconds.
        var action = view.ActionNo;
        battle.Advance(9);
        Assert.Equal(action, view.ActionNo);
        battle.Advance(4);
        Assert.True(view.ActionNo > action);
        // The move has to be a real one. A passed turn would raise the action number as well, but
        // it would stand in the log and change the battle for whoever fights it again.
        Assert.DoesNotContain(battle.Ask(() => GameHistoryController.Instance.Log!.Actions!), static move => move is PassTurnLogAction);

        // The comparison goes from left to right: first whether the bot belongs to the player,
        // then whether that equals isOwn. With isOwn false it finds the opponent's bot. A bot
        // without a turn to play isn't idle in this sense.
        bool IsIdle(GameplayBotController bot) => bot.ControlledPlayerId == view.PlayerId == isOwn && view.GetBotTurn(bot.ControlledPlayerId) is not null;
    }

    /// <summary>He has lost here before, the dog falls at once, and three blows are wasted on a single wolf.</summary>
    [Fact]
    public void The_players_animals_say_once_what_they_are_good_for_when_the_moment_has_come()
    {
        using var battle = new BattleStage(static content =>
        {
            // The level is rebuilt so that all three moments come in one battle: the dog is made
            // weak enough to fall early, while the wolf bears many blows and deals little damage.
            var input = BattleTrial.Level(content, "Campaign1", 8, 1)!;
            input.BattleId = "1";
            input.PlayerData!.CharacterStages![0].Characters!.Single(static one => one.Character!.Id == "Dog").Character!.Boost = new() { Health = -99 };
            var wolf = input.OpponentData!.CharacterStages![0].Characters![0];
            wolf.Character!.Boost = new() { Health = 9900, Damage = -90 };
            // Only the one wolf is left, in a single stage, so that no victory and no new opponent
            // ends the situation before the hints have come.
            input.OpponentData.CharacterStages = [new([wolf])];
            return input;
        });
        var view = battle.View;
        // Reports a lost battle of the same kind before the first card is played, which gives the
        // player the defeat that he is supposed to have behind him.
        battle.Do(() => view.Kind.Ended(view.GameplayData, GameResultState.Lose, 0));
        var heard = new List<int>();
        // Runs until three hints are heard or 240 seconds of stage time have gone, in steps of
        // 0.2. The limit ends the loop without an error; a missing hint shows in the last
        // assertion. Action begins at -1, so that the very first turn counts as new.
        for (var (action, end) = (-1, battle.Stage.FrameTime.Time + 240); heard.Count < 3 && battle.Stage.FrameTime.Time < end; battle.Advance(0.2))
        {
            // Acts once for each action number. Without that comparison he would choose a second
            // card while the first one is still on its way.
            if (!view.IsCurrentPlayerTurn || view.UnderAnim || view.ActionNo == action || view.Cards.Count == 0) continue;
            // He thinks for a moment, and hears what is said meanwhile.
            battle.Advance(0.6);
            // A hint counts when the profile first says that it was viewed, and at that moment a
            // dialog must be open, so marking it without saying anything isn't enough.
            foreach (var hint in (int[])[TutorialType.FoxMiniHint, TutorialType.OnagerMiniHint, TutorialType.GoatMiniHint])
                if (!heard.Contains(hint) && battle.Ask(() => UserProfile.Instance.IsTutorialViewed(hint)))
                {
                    Assert.True(battle.Ask(static () => DialogController.Instance.IsDialogActive));
                    heard.Add(hint);
                }
            action = view.ActionNo;
            // Takes the second card if its mana suffices, else the first: 3 of 3 is enough, 2 of 3
            // is not. The choice decides which blows fall, and with them which moments come.
            battle.Do(() => (view.Cards[1] is { } second && second.CurrentMana >= second.RequiredMana ? second : view.Cards[0]).SelectCard());
        }
        // Compares the order, too: fox, onager, goat.
        Assert.Equal([TutorialType.FoxMiniHint, TutorialType.OnagerMiniHint, TutorialType.GoatMiniHint], heard);
    }

    /// <summary>
    /// Calls SelectCard five times inside one Do, so no time passes between the calls and the card
    /// can't yet have left the hand when the later ones arrive.
    /// </summary>
    [Fact]
    public void A_card_is_played_once_however_often_it_is_tapped()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim);
        var (action, card) = (view.ActionNo, view.Cards[0]);
        battle.Do(() =>
        {
            for (var i = 0; i < 5; i++) card.SelectCard();
        });
        // Waits until the animation is over as well, so that a second play that was merely queued
        // could still raise the number before it is compared.
        battle.Until(() => view.ActionNo > action && !view.UnderAnim);
        // Exactly one more: "greater" would also be true if the card had been played twice.
        Assert.Equal(action + 1, view.ActionNo);
    }

    /// <summary>He may still dodge or block: a card that only shines has promised too much.</summary>
    [Fact]
    public void A_card_that_can_fell_somebody_says_how_likely_that_is()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        GameplayCard2? card;
        while ((card = FindDeadly()) is null) PlayTurn(battle);
        battle.Advance(0.1);
        // The same aim and card are asked for the chance that the labels are then searched for, so
        // the view is measured by its own forecast.
        var (aim, chance) = (view.AimedAt!, battle.Ask(() => view.Foretell(card.CardId, view.AimedAt!)!.Chance));
        // Before the card is weighed the odds stand on the card only. Once it is weighed they must
        // stand with the one it is aimed at, too, which the second search shows.
        Assert.Contains(card.Object.All<Label>(), Tells);
        Assert.DoesNotContain(aim.Object.All<Label>(), Tells);
        battle.Do(() => view.Weigh(card.CardId));
        battle.Advance(0.1);
        Assert.Contains(aim.Object.All<Label>(), Tells);

        // Looks for a ready card whose forecast damage at least equals the health of the one aimed
        // at, whose chance is below 100 and which no status hinders. 40 damage against 40 health
        // qualifies. If there is none, the caller plays another turn and asks again.
        GameplayCard2? FindDeadly() => battle.Ask(() => view.Cards.Find(one => one.IsReady && view.Foretell(one.CardId, view.AimedAt!) is { Chance: < 100, Hindrance: StatusType.None } blow && blow.Damage >= view.AimedAt!.Hud.HP));

        // The number may stand inside a longer text; a label that isn't active doesn't count as
        // telling anything.
        bool Tells(Label label) => label.Active && label.Text.Contains($"{chance}", StringComparison.Ordinal);
    }

    /// <summary>The dog's club also hits whoever stands first on its way back, and nobody knew why he was hurt.</summary>
    [Fact]
    public void Whom_a_card_hits_besides_is_marked_before_it_is_played_and_only_he()
    {
        using var battle = new BattleStage(content =>
        {
            var input = BattleTrial.Level(content, "Campaign1", 8, seed: 1)!;
            // Without dialogs no speech has to be tapped away between the turns that follow.
            input.Dialogs = null;
            return input;
        });
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim);
        while (!view.Cards.Exists(static card => card.StringId == "Dog-1")) PlayTurn(battle);
        // The living opponents keep the order of the view. The first of them is the one the club
        // also hits, so this order is what the expectation below rests on.
        var (card, foes) = (view.Cards.Find(static card => card.StringId == "Dog-1")!, view.GetOpponentCharacters().FindAll(static one => !one.IsDead));
        foreach (var aim in foes)
        {
            battle.Do(() => view.SelectTarget(aim.CharacterId));
            battle.Advance(0.3);
            // With nothing weighed only the aim is marked.
            Assert.Equal([aim], FindMarked());
            battle.Do(() => view.Weigh(card.CardId));
            battle.Advance(0.1);
            // With A, B and C standing and C aimed at, A and C are marked; with A aimed at, A
            // alone, not twice. FindMarked filters foes, so its result has their order and A comes
            // first.
            Assert.Equal(aim == foes[0] ? [aim] : [foes[0], aim], FindMarked());
            // Takes the weighing back before the next aim is chosen; otherwise the mark on the
            // first opponent would still be there when only the aim is expected.
            battle.Do(() => view.WeighNoMore(card.CardId));
        }

        // A fighter is marked if a Prop named "_cornerRenderer" below him is active; one that
        // exists but is switched off doesn't count.
        List<GameplayCharacter> FindMarked() => foes.FindAll(static one => one.Object.All<Prop>().Any(static mark => mark is { Active: true, Object.Name: "_cornerRenderer" }));
    }

    /// <summary>Who had learnt to tap the card that shines thought no more, and with several opponents the odds on it could be anybody's.</summary>
    [Theory, InlineData(3, true), InlineData(4, false)]
    public void A_card_shows_whom_it_fells_and_shines_only_in_the_first_levels(int level, bool shines)
    {
        using var battle = new BattleStage(content =>
        {
            var input = BattleTrial.Level(content, "Campaign1", level, seed: 1)!;
            // With the level's own lines left out, PlayTurn can play on without anybody tapping
            // them away.
            input.Dialogs = null;
            return input;
        });
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim);
        while (!view.Cards.Exists(static card => Shows<HeadItem>(card, "_head"))) PlayTurn(battle);
        // By now some card shows a head, in either level. The light is the difference: it must be
        // there in level 3 and missing in level 4, on whatever card.
        Assert.Equal(shines, view.Cards.Exists(static card => Shows<Box>(card, "_light")));

        // A part is found by its type and the name of its object together, and it counts only
        // while it is active.
        static bool Shows<T>(GameplayCard2 card, string name) where T : Component => card.Object.All<T>().Any(part => part.Active && part.Object.Name == name);
    }

    /// <summary>After a victory over one of them the next blow went to whom nobody had touched yet.</summary>
    [Fact]
    public void An_aim_stays_until_it_falls_and_then_goes_to_whom_was_struck_before()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim);
        // Takes the last of the opponents, so that keeping the aim is put to the test on somebody
        // far from the head of the list.
        var chosen = view.GetOpponentCharacters()[^1];
        battle.Do(() => view.SelectTarget(chosen.CharacterId));
        // Compares before each turn and plays only while he lives. The first short wait lets the
        // view take over the new aim before it is read.
        for (battle.Advance(0.2); !chosen.IsDead; PlayTurn(battle)) Assert.Equal(chosen, view.AimedAt);

        var standing = view.GetOpponentCharacters().FindAll(static one => !one.IsDead);
        var (aim, isDeadly) = (view.AimedAt!, battle.Ask(() => standing.Exists(one => view.Cards.Exists(card => card.IsReady && view.Foretell(card.CardId, one)?.Damage >= one.Hud.HP))));
        // Three ways are allowed. A ready card could fell somebody, and then the aim may go by
        // that; or the aim is already wounded; or nobody standing has been touched, so there is no
        // wounded one to prefer. An untouched aim beside a wounded one fails unless a deadly blow
        // is at hand.
        Assert.True(isDeadly || aim.Hud.HP < aim.Hud.MaxHP || standing.TrueForAll(static one => one.Hud.HP == one.Hud.MaxHP));
    }

    /// <summary>Whom he may strike strikes back harder than he can bear. The one who fights it again must believe that he waited.</summary>
    [Fact]
    public void Whose_cards_would_all_cost_him_his_life_may_wait()
    {
        using var battle = new BattleStage(Duel);
        var view = battle.View;
        while (!battle.Ask(() => view.IsCornered)) PlayTurn(battle);
        battle.Advance(0.2);
        // The moves so far are kept as text. What waiting adds is compared with them below.
        var (me, last) = (view.GetPlayerCharacters()[0], view.Moves);
        battle.Tap("_btnWait");
        // "And" binds before "or" here: either the moves have changed and the player has his turn
        // again, or the battle is over, since the opponent's blow may end it.
        battle.Until(() => view.Moves != last && view.IsCurrentPlayerTurn && !view.UnderAnim || view.GameplayFinished);
        // Waiting is recorded as "0 0" behind the earlier moves. The text is compared whole, so
        // nothing else may have been added, even though the opponent has had his turn meanwhile.
        Assert.Equal($"{last} 0 0", view.Moves);
        while (!view.GameplayFinished)
        {
            // The battle can end during the wait, so the end is asked for here and once more
            // before a card is chosen.
            battle.Until(() => view.GameplayFinished || (view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Exists(static card => card.IsReady)));
            if (!view.GameplayFinished) battle.Do(() => view.Cards.First(static card => card.IsReady).SelectCard());
            battle.Advance(0.2);
        }
        // The referee works outside the stage and needs the catalogue entered for itself.
        using var catalogue = Current.Enter(BattleStage.Content.Catalogue);
        // Has the battle decided again from a freshly built duel and the player's moves. As each
        // side has one fighter, the player has won exactly if his own is still alive.
        Assert.Equal(!me.IsDead, Referee.IsWon(Duel(BattleStage.Content), view.Moves));

        // Called once for the stage and once for the referee. Both times it has to build the same
        // battle, or the recorded moves would belong to another one.
        static GameplayData Duel(GameContent content)
        {
            using var catalogue = Current.Enter(content.Catalogue);
            // The crowd supplies everything but the fighters; the stages of both sides are then
            // replaced by one fighter each.
            var input = UnseenBattle.Crowd(content, 5, teamSize: 1);
            (input.PlayerData!.CharacterStages, input.OpponentData!.CharacterStages) = (Alone("Onagar", 30), Alone("Calf", 40));
            return input;
        }

        static List<CharacterStageData> Alone(string id, int level)
        {
            // A level is given by its experience: for level 30 the sum that
            // GetAccumulatedCharacterXPForLevel names for 29.
            var one = new CharacterDynamicData(id, userInteracted: true) { RankLevel = 6, XP = UpgradeDefinition.Instance.GetAccumulatedCharacterXPForLevel(level - 1) };
            foreach (var card in one.Cards!) card.Level = 2;
            return [new([new CharacterPointerData { SlotId = 1, Character = one }])];
        }
    }

    /// <summary>
    /// Plays the first ready card and returns when the player can choose again. The battle mustn't
    /// end in this turn: a finished battle gives no new hand, so the last wait would not be met.
    /// </summary>
    private static void PlayTurn(BattleStage battle)
    {
        // The number is read before anything is played, because the last wait tells by it that the
        // card has counted and that this isn't still the same turn.
        var (view, action) = (battle.View, battle.View.ActionNo);
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        // First throws if no card is ready; there is no passing here.
        battle.Do(() => view.Cards.First(static card => card.IsReady).SelectCard());
        battle.Until(() => view.ActionNo > action && view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
    }

    /// <summary>Also by somebody who has first read what it does, with his finger on it; but not while he reads.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.6)]
    public void A_card_is_played_at_whom_it_is_let_go_over(double reading)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        // Puts the test past the time in which a new hand takes nothing.
        battle.Advance(0.6);
        var (action, card) = (view.ActionNo, view.Cards[0]);
        // Somebody who isn't the target yet. Were he already, a card that ignores where it is let
        // go would hit him as well.
        var wanted = view.GetOpponentCharacters().First(one => one.CharacterId != view.GetSelectedTarget(view.PlayerId));
        var (hand, friend) = (battle.Ask(() => card.Object.ScreenPlace), view.GetPlayerCharacters()[0]);

        // Lets go over an empty place and then over a friend. Neither may play the card, which has
        // to lie where it lay, nor may the panel that explains it stay open.
        Carry(new Vector2(960, 250));
        Carry(battle.Ask(() => friend.AimTrans.ScreenPlace));
        Assert.Equal((action, hand), (view.ActionNo, battle.Ask(() => card.Object.ScreenPlace)));
        Assert.False(view.UIController.IsCardInfoPanelActive);

        // Holds the finger still for 0.6 seconds before it moves, long enough to read, and lets go
        // just above the hand. That puts the card back, too.
        Carry(hand - new Vector2(0, 150), pause: 0.6);
        Assert.Equal((action, hand), (view.ActionNo, battle.Ask(() => card.Object.ScreenPlace)));

        // Whoever has read puts it back by letting go, unless it lies on somebody.
        var beside = battle.Ask(() => view.GetOpponentCharacters().MinBy(static one => one.AimTrans.ScreenPlace.X)!.AimTrans.ScreenPlace) - new Vector2(150, 0);
        // Only for somebody who has read first: 150 units to the left of the leftmost opponent
        // isn't on him, so the card goes back.
        if (reading > 0) Carry(beside, reading);
        Assert.Equal((action, hand), (view.ActionNo, battle.Ask(() => card.Object.ScreenPlace)));

        Carry(battle.Ask(() => wanted.AimTrans.ScreenPlace), reading);
        // Checks three things at once: one action more, this card as the one last played, and the
        // new target. Single also demands that just one fighter has played a card so far.
        Assert.Equal((action + 1, card.CardId, wanted.CharacterId), (view.ActionNo, view.Characters.Single(static one => one.PlayedCardCount > 0).LastPlayedCardId, view.GetSelectedTarget(view.PlayerId)));

        // Presses on the card, waits, moves in ten steps of 0.02 seconds and lets go at the goal.
        // The fifth step is halfway, since i / 10f divides as a fraction. Each call starts from
        // the hand, so the card must have returned there before the next one.
        void Carry(Vector2 to, double pause = 0)
        {
            battle.Stage.Input.Add(new InputEvent(InputKind.Press, hand));
            battle.Advance(pause);
            for (var i = 1; i <= 10; i++)
            {
                battle.Stage.Input.Add(new InputEvent(InputKind.Move, Vector2.Lerp(hand, to, i / 10f)));
                battle.Advance(0.02);
            }
            battle.Stage.Input.Add(new InputEvent(InputKind.Release, to));
            battle.Advance(0.5);
        }
    }

    /// <summary>
    /// Aims while the chosen card is being shown. The card on its way keeps its own target; what is
    /// tapped now has to hold for the turn after.
    /// </summary>
    [Fact]
    public void Whoever_is_tapped_while_a_card_is_shown_is_aimed_at_in_the_next_turn()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim);
        // Not the present target, so that the aim has to change for the test to pass.
        var wanted = view.GetOpponentCharacters().First(one => one.CharacterId != view.GetSelectedTarget(view.PlayerId));
        battle.Do(() => view.Cards[0].SelectCard());
        battle.Until(() => view.UnderAnim);
        battle.Do(() =>
        {
            // Everybody is tapped once and the wanted one again at the end: with several taps in
            // the same moment the last one counts.
            foreach (var other in view.GetOpponentCharacters()) other.OnPointerClick();
            wanted.OnPointerClick();
        });
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        battle.Advance(0.1);
        // A condition for the next line: if he had fallen meanwhile, the aim would have had to go
        // to somebody else.
        Assert.False(wanted.IsDead);
        Assert.Equal(wanted.CharacterId, view.GetSelectedTarget(view.PlayerId));
    }

    /// <summary>They stand so close that hats and snouts lie over each other: the finger means whoever is drawn there, legs too.</summary>
    [Fact]
    public void A_tap_means_the_fighter_who_is_seen_there()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim);
        // Takes only opponents in layer 30 and taps each at head, hip and leg. The places come
        // from the figure as it stands at that moment, since it may move while it rests.
        foreach (var fighter in view.GetOpponentCharacters().Where(static one => one.Slot.CharacterLayer == 30))
            foreach (var part in (Bone[])[Bone.Head, Bone.Hip, Bone.LegNearFoot])
            {
                battle.Tap(battle.Ask(() => fighter.Figure.ScreenPlaceOf(part)));
                battle.Advance(0.2);
                // The part is in both pairs only so that a failure names it; it can't cause one.
                Assert.Equal((part, fighter.CharacterId), (part, view.GetSelectedTarget(view.PlayerId)));
                // Puts the aim back on slot 1, so that the next tap has to move it again and an
                // aim left over from the tap before isn't taken for a success.
                battle.Do(() => view.SelectTarget(view.GetOpponentCharacters().First(one => one.Slot.Id == 1).CharacterId));
                battle.Advance(0.2);
            }
    }

    /// <summary>Whoever is chosen is seen: his eyes, and where the cross-hairs are.</summary>
    [Fact]
    public void Nobodys_bars_and_signs_lie_on_another()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 5));
        var fighters = battle.View.Characters;
        battle.Do(() => fighters.ForEach(static one =>
        {
            // Three statuses for everybody at once, so that a row of signs stands with each of the
            // bars when the distances are measured.
            foreach (var status in (StatusType[])[StatusType.OffenseUp, StatusType.Bleeding, StatusType.DefenseDown]) one.SetStatus(new StatusChange(one.CharacterId, status, 1));
        }));
        battle.Advance(0.1);
        // Compares each sign and the bars of one fighter with the eye and the aiming place of all
        // others, friends as well as opponents. A pair is looked at both ways, because one may
        // hide the other without being hidden himself. More than 50 units must lie between them.
        foreach (var one in fighters)
            foreach (var sign in one.Bars.Object.All<CharacterStatusItem>().Select(static sign => sign.Object.ScreenPlace).Append(one.Bars.Object.ScreenPlace))
                foreach (var other in fighters.Where(other => other != one))
                    foreach (var place in (Vector2[])[other.Figure.ScreenPlaceOf(Bone.Eye), other.AimTrans.ScreenPlace])
                        Assert.True(Vector2.Distance(sign, place) > 50, $"{one.Data.Id} in slot {one.Slot.Id} hides {other.Data.Id} in slot {other.Slot.Id}");
    }

    /// <summary>Fighters chat in many turns, and nobody has to tap that away.</summary>
    [Fact]
    public void What_is_said_in_passing_keeps_no_card_waiting()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        // ManualDispose keeps the line from going by itself, so it is still there when the card is
        // tapped two steps later.
        battle.Do(static () => DialogController.Instance.ShowDialog(new DialogMessageData { Type = DialogType.StoryDialog, Message = "Tea?", ManualDispose = true }));
        PlayTurn(battle);
        var action = view.ActionNo;
        // The hand is new after PlayTurn and takes no tap at first; 0.7 seconds has to be enough,
        // although somebody is speaking.
        battle.Advance(0.7);
        battle.Tap(battle.Ask(() => view.Cards.First(static card => card.IsReady).Object.ScreenPlace));
        battle.Advance(0.3);
        // Either sign will do: shortly after the tap the card may still be on its way, or it may
        // have been counted already.
        Assert.True(view.UnderAnim || view.ActionNo > action);
    }

    /// <summary>Who still reads when words go by themselves taps where they stood; who has tapped them away chooses his card.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Words_that_go_by_themselves_leave_time_to_see_the_hand(bool isTapped)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        // The panel that takes taps for words is switched on and off by hand, so the test decides
        // whether a tap or nothing but time has removed them.
        battle.Do(static () => HighlightController.Instance.SetSkipPanelActive(true));
        battle.Advance(0.6);
        if (isTapped) battle.Tap(new Vector2(960, 300));
        battle.Do(static () => HighlightController.Instance.SetSkipPanelActive(false));
        var action = view.ActionNo;
        // The same 2.4 seconds for both cases. After a tap that is more than enough to open the
        // hand; after words that went by themselves the hand must still refuse.
        battle.Advance(2.4);
        battle.Tap(battle.Ask(() => view.Cards.First(static card => card.IsReady).Object.ScreenPlace));
        battle.Advance(0.6);
        // One comparison for both cases: a card is expected to be played exactly if the words were
        // tapped away.
        Assert.Equal(isTapped, view.UnderAnim || view.ActionNo > action);
    }

    /// <summary>What hung over the heads while the first opponents struck was read by nobody.</summary>
    [Fact]
    public void Words_that_nobody_has_to_tap_away_are_read_before_the_first_turn_however_fast_that_is()
    {
        using var battle = new BattleStage(static content =>
        {
            Pause.Instance.Listen();
            // Set before the level is built, so that the battle opens at triple speed. If the time
            // for reading were divided by it, the lower limit below would be missed.
            GameSettingsUtility.SetGameplaySpeed(3);
            return BattleTrial.Level(content, "Campaign1", 9, seed: 1)!;
        });
        battle.Until(() => battle.View.TutorialController.IsReady);
        // Adds up the reading time of the three lines before the battle. The level asked for as 9
        // has texts whose keys say Level8.
        var words = battle.Ask(static () => ((int[])[1, 2, 3]).Sum(static line => DialogController.TimeToRead(DynamicTexts.Read($"Campaign1_Level8_Before{line}"))));
        // Measured in stage time from its start. If the lines take 3, 4 and 2 seconds, the battle
        // must be ready after 9 seconds at the earliest and 14 at the latest.
        Assert.InRange(battle.Stage.FrameTime.Time, words, words + 5);
    }

    /// <summary>What belongs to the tale is said while the player chooses, and he sees who is well and who isn't.</summary>
    [Fact]
    public void A_line_of_the_tale_hides_nobodys_life()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 5));
        var view = battle.View;
        battle.Until(() => view is { IsCurrentPlayerTurn: true, UnderAnim: false, Cards.Count: > 0 });
        // Everybody speaks once, since where a bubble goes depends on who has it and who stands
        // around him.
        foreach (var speaker in view.Characters)
        {
            battle.Do(() => speaker.ShowTimedBattleDialog(new CharacterDialogData { CharacterId = speaker.Data.Id, Messages = ["Campaign1_Level6_Before2"], DialogDuration = 4 }));
            battle.Advance(0.5);
            var bubble = battle.Ask(() => BattleWords.FrameOf(battle.Stage.Root.All<CharacterDialogPanel>().Single().Bubble));
            // The bubble's frame may not touch a single one of the frames that FindDisplays
            // yields, the speaker's own included.
            Assert.DoesNotContain(battle.Ask(() => BattleWords.FindDisplays(view).ToArray()), display => display.IntersectsWith(bubble));
            // Silences the speaker and waits until his bubble is gone, because Single above allows
            // only one on the stage in the next round.
            battle.Do(static () => DialogController.Instance.Hush());
            battle.Advance(0.5);
        }
    }

    /// <summary>Somebody who is still talking doesn't hide that a blow was dodged.</summary>
    [Fact]
    public void Nobody_talks_over_what_comes_of_a_blow()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 5));
        var view = battle.View;
        var speaker = view.GetPlayerCharacters().Single(static one => one.Slot.Id == 5);
        battle.Do(() => speaker.ShowTimedBattleDialog(new CharacterDialogData { Messages = ["Campaign1_Level6_Before2"], DialogDuration = 4 }));
        battle.Advance(0.5);
        // The frame is kept while the bubble is still there; it is needed after the bubble has
        // gone.
        var bubble = battle.Ask(() => BattleWords.FrameOf(battle.Stage.Root.All<CharacterDialogPanel>().Single().Bubble));
        // Everybody dodges at once, so that some word comes to stand where the bubble is.
        battle.Do(() => view.Characters.ForEach(static one => one.Hud.TellDodge("Dodged!", default)));
        battle.Advance(0.3);
        // Shows that a word really lies where the bubble was. Without this the missing bubble
        // below could have gone for another reason, and nothing would be known about the conflict.
        Assert.Contains(battle.Ask(() => BattleWords.FindWords(view).ToArray()), bubble.IntersectsWith);
        Assert.Empty(battle.Stage.Root.All<CharacterDialogPanel>());
    }

    /// <summary>Whoever still taps words away when his cards appear, or once too often, hasn't chosen one of them.</summary>
    [Fact]
    public void A_hand_takes_no_tap_that_was_meant_for_words_and_explains_nothing_after_its_last()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim && view.Cards.Count > 0);
        var (action, card) = (view.ActionNo, battle.Ask(() => view.Cards[0].Object.ScreenPlace));
        // Two taps straight after the hand has appeared, one on a card and one beside it. Neither
        // counts as a choice.
        battle.Tap(card);
        battle.Tap(new Vector2(960, 620));
        battle.Advance(0.6);
        Assert.Equal(action, view.ActionNo);
        battle.Do(static () => HighlightController.Instance.SetSkipPanelActive(true));
        battle.Advance(0.6);
        // The panel goes without having been tapped, so the hand has to stay closed for longer
        // than after a tap.
        battle.Do(static () => HighlightController.Instance.SetSkipPanelActive(false));
        battle.Advance(1);
        // And once more, as one goes on who has tapped one speech after the other away.
        for (var i = 0; i < 2; i++)
        {
            battle.Tap(card);
            battle.Advance(1);
            Assert.Equal(action, view.ActionNo);
        }
        // The ignored taps came about one and two seconds after the panel had gone. From the last
        // of them 1 + 2.8 + 0.45 = 4.25 seconds pass before the next, and that one has to play the
        // card.
        battle.Advance(2.8);
        // Moves the pointer onto the card and lets it rest, as a mouse would. The explanation that
        // this may call up must not stay when the card has been played.
        battle.Stage.Input.Add(new InputEvent(InputKind.Move, card));
        battle.Advance(0.45);
        battle.Tap(card);
        // The mouse still rests there, but the card is gone, and nobody reads about it.
        battle.Until(() => view.ActionNo > action);
        battle.Advance(0.4);
        Assert.False(view.UIController.IsCardInfoPanelActive);
    }

    [Fact]
    public void What_a_lesson_points_at_is_as_before_when_it_is_over()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var (view, displays) = (battle.View, battle.View.UIController);
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim);
        battle.Advance(1);
        // Lets everything settle for a second first; then the snapshot is what the displays have
        // to come back to.
        var before = Look();
        Point(true);
        // Proves that the lesson changes something Look can see. If it didn't, the equality at the
        // end would be worth nothing.
        Assert.NotEqual(before, Look());
        Point(false);
        Assert.Equal(before, Look());

        // Switches the modes for anger and mana together and leaves 0.3 seconds for the change to
        // be finished in either direction.
        void Point(bool state)
        {
            battle.Do(() =>
            {
                displays.SetAngerTutorialMode(state);
                displays.SetManaTutorialMode(state);
            });
            battle.Advance(0.3);
        }

        // Everything that is drawn of the displays: how large it is, and in which layer.
        string Look() => string.Join(' ', All(displays.Object).Select(static thing => $"{thing.Scale}{thing.DrawOrder}"));

        // The thing itself, then its children with all that is below them. The order is fixed by
        // the tree, so two strings can be compared piece by piece.
        static IEnumerable<SceneObject> All(SceneObject thing) => thing.Children.SelectMany(All).Prepend(thing);
    }

    /// <summary>
    /// Plays a battle with hands and bots by turns, reads its log, and starts a second stage from
    /// the record alone. Nobody touches the second one, yet it must end after the same number of
    /// actions with the same health for everybody.
    /// </summary>
    [Theory]
    [InlineData("Campaign1")]
    // Belongs to no level in which its opponents stand.
    [InlineData(null)]
    public void A_recorded_battle_goes_as_it_went(string? campaign)
    {
        GameplayData record = null!;
        string end;
        // The first stage is closed before the second one opens; only the record and the text of
        // the end outlive it.
        using (var battle = new BattleStage(content => campaign is null ? UnseenBattle.Crowd(content, 7, teamSize: 2) : BattleTrial.Level(content, campaign, 2, seed: 7)!))
        {
            var view = battle.View;
            battle.Do(() => view.SetAutoPlay(true));
            // The player changes his mind all the time, and takes over now and then.
            for (var step = 0; !view.GameplayFinished; step++)
            {
                battle.Advance(0.3);
                battle.Do(() =>
                {
                    // Changes hands every 40 steps, which is 12 seconds: on at step 0, off at 40,
                    // on again at 80. In the steps between, an opponent whose number leaves the
                    // same remainder by 3 as the step is tapped, while the bot plays or when it is
                    // the player's turn.
                    if (step % 40 == 0) view.SetAutoPlay(step % 80 == 0);
                    else if (step % 80 < 40 || view.IsCurrentPlayerTurn) view.GetOpponentCharacters().FirstOrDefault(one => one.CharacterId.Id % 3 == step % 3)?.OnPointerClick();
                    // Only in the half without the bot. The step picks the card: step 47 with
                    // three cards in the hand gives 47 % 3 = 2, the third one. No dice are used
                    // here.
                    if (step % 80 >= 40 && view is { IsCurrentPlayerTurn: true, UnderAnim: false, Cards.Count: > 0 }) view.Cards[step % view.Cards.Count].SelectCard();
                });
            }
            end = End(battle);
            battle.Do(() =>
            {
                // Exactly one log must have been written by the time the battle is finished.
                var saved = Assert.Single(Directory.GetFiles(GameHistoryController.LogPath));
                record = GameLogFile.Read(File.ReadAllText(saved), out _).CreateInput();
            });
        }
        // The record takes the place of the battle's data, so the factory ignores the content it
        // is given.
        using var replay = new BattleStage(_ => record);
        Assert.Equal(end, End(replay));

        static string End(BattleStage battle)
        {
            battle.Until(() => battle.View.GameplayFinished);
            // Such as "31: 0 120 45": the number of actions, then everybody's health in the order
            // of the view. A battle that went another way will hardly end on the same text.
            return $"{battle.View.ActionNo}: {string.Join(' ', battle.View.Characters.Select(character => character.Hud.HP))}";
        }
    }

    [Fact]
    public void Whoever_is_stunned_sways_until_he_is_himself_again()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var fighter = battle.View.Characters[0];
        battle.Advance(2);
        battle.Do(() =>
        {
            // He is hit in the same moment in which he is stunned, so the swaying has to come
            // through after the blow's animation and not be lost to it.
            fighter.PlayAnimation(AnimationType.Damage).Go();
            fighter.SetStatus(new StatusChange(fighter.CharacterId, StatusType.Stun, 1));
        });
        battle.Advance(1);
        Assert.Equal("Dizzy", fighter.Figure.Actor.Playing);
        // The same change without a count takes the stun away, and within a tenth of a second he
        // stands as usual.
        battle.Do(() => fighter.SetStatus(new StatusChange(fighter.CharacterId, StatusType.Stun)));
        battle.Advance(0.1);
        Assert.Equal("Idle", fighter.Figure.Actor.Playing);
    }

    /// <summary>Three blows in half a second: each number can be read, and the last one is where it hurt last.</summary>
    [Fact]
    public void Numbers_make_room_for_those_that_follow()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var fighter = battle.View.Characters[1];
        // The blows come 0.24 seconds apart, so the third falls 0.48 seconds after the first,
        // while the earlier numbers are still to be seen.
        foreach (var damage in (int[])[1, 2, 3])
        {
            battle.Do(() => fighter.TakeDamage(damage));
            battle.Advance(0.24);
        }
        // Only numbers that are still visible count. Sorting by text gives the order in which they
        // were dealt, because the damage rises from 1 to 3.
        var numbers = fighter.Object.All<FloatingText>().Select(static text => text.Words).Where(static label => label.Object.Opacity > 0).OrderBy(static label => label.Text).ToArray();
        Assert.Equal(["-1", "-2", "-3"], numbers.Select(static label => label.Text));
        // Zip pairs neighbours: -1 with -2, and -2 with -3. The newer one must have the greater Y
        // by more than 0.6 of its font size, so by more than 30 at size 50.
        foreach (var (older, newer) in numbers.Zip(numbers.Skip(1))) Assert.True(newer.Y - older.Y > 0.6f * newer.Font.Size, $"{older.Text} at {older.Y}, {newer.Text} at {newer.Y}");
    }

    /// <summary>A number of the turn before would look like the work of whoever acts now, and so would a body at his feet, unless one still reads whose work it was.</summary>
    [Fact]
    public void What_the_last_turn_left_is_gone_when_the_next_one_begins()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Do(() => view.SetAutoPlay(true));
        battle.Until(() => view.ActionNo > 0);
        // These remember whether a number and a body have ever been seen during a turn. The loop
        // goes on until both have, since otherwise their absence at the change of turns would
        // prove nothing.
        var (numbers, bodies) = (false, false);
        while (!numbers || !bodies)
        {
            var turn = view.TurnCharacterId;
            battle.Until(() =>
            {
                // The moment at which the turn changes ends the wait. Until then each look only
                // notes what is visible.
                if (view.TurnCharacterId != turn) return true;
                (numbers, bodies) = (numbers || IsNumberSeen(), bodies || IsBodySeen());
                return false;
            });
            // Checked at the first look that shows the new turn, with no time in between for
            // things to fade.
            Assert.Equal((false, false), (IsNumberSeen(), IsBodySeen()));
        }

        // The text and its words have an opacity each, and a number is seen only if both are above
        // 0.
        bool IsNumberSeen() => view.Said.Exists(static text => text is { Flies: true, Active: true, Object.Opacity: > 0, Words.Object.Opacity: > 0 });

        // A body under which it still stands who did it may lie there, so it doesn't count.
        bool IsBodySeen() => view.Characters.Exists(static one => one is { IsDead: true, Object.Shown: true, Hud.IsToldOf: false });
    }

    /// <summary>Among seven who stand close together one sees who is struck, wherever he stands, and whole, also when he is thrown back. Afterwards everybody is where he was.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void Nobody_stands_in_the_way_of_who_is_struck(int speed)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 7));
        var view = battle.View;
        battle.Do(() => view.SetGameplaySpeed(speed));
        var striker = view.GetPlayerCharacters()[0];
        foreach (var struck in view.GetOpponentCharacters())
        {
            // Each opponent is struck in turn by the same striker with a change made by hand, so
            // nobody dodges or blocks and every place in the row is looked at.
            var card = new PlayCardChange { CasterId = striker.CharacterId, CardId = striker.CardIds[0], TargetId = struck.CharacterId };
            var hit = new DamageChange { TargetId = struck.CharacterId };
            // Half of his full health. As each is struck only once, he lives and can be followed
            // on his way back to his place.
            hit.AddDamage(struck.Hud.MaxHP / 2);
            card.Add(hit);
            var health = struck.Hud.HP;
            battle.Do(() => view.PlayChange(card).Go());
            battle.Until(() => struck.Hud.HP < health);
            // Four looks, 0.05 seconds apart, cover the first 0.2 seconds after his health has
            // gone down.
            for (var moment = 0; moment < 4; moment++)
            {
                battle.Advance(0.05);
                var body = struck.AimTrans.ScreenPlace;
                // The striker is left out because he has to come close; anybody else who covers
                // the place aimed at stands in the way.
                Assert.DoesNotContain(view.Characters, one => one != struck && one != striker && one.Covers(body));
                Assert.All(view.Characters, IsWhole);
            }
            battle.Until(() => card.Status == PlayStatus.Completed);
            // The change was played by itself, without the turn that would follow it, so
            // everybody's part is ended by hand before the places are compared.
            battle.Do(() => view.Characters.ForEach(static one => one.EndPart()));
            battle.Advance(1);
            // Position is each one's distance from his own place, so the default, zero, means that
            // he is back.
            Assert.All(view.Characters, static one => Assert.Equal(default, one.Object.Position));
        }

        // Measures the left and the right edge of the body on the screen and allows one unit
        // beyond it. Height isn't checked.
        void IsWhole(GameplayCharacter one)
        {
            var (body, frame) = (one.Figure.Actor.Bounds, one.Figure.Object.ToScreen);
            foreach (var edge in new[] { body.Left, body.Right }) Assert.InRange(Vector2.Transform(new Vector2(edge, 0), frame).X, -1, battle.Stage.Screen.Width + 1);
        }
    }

    /// <summary>Two at once, one of them falling at the left and one hit at the right: nobody knew whose deed it was.</summary>
    [Fact]
    public void A_trap_goes_off_when_nothing_is_left_to_be_read_of_the_blow()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        var (striker, struck, owner) = (view.GetOpponentCharacters()[0], view.GetPlayerCharacters()[0], view.GetPlayerCharacters()[1]);
        var card = new PlayCardChange { CasterId = striker.CharacterId, CardId = striker.CardIds[0], TargetId = struck.CharacterId };
        var trap = new StatusChange(owner.CharacterId, StatusType.Trap);
        // The card carries the blow and the trap one after the other, and the trap carries the
        // blow that goes back to the striker. That nesting is what makes the second loss of health
        // a consequence of the trap.
        card.Add(Hit(struck));
        card.Add(trap);
        trap.Add(Hit(striker));
        var (health, own) = (struck.Hud.HP, striker.Hud.HP);
        battle.Do(() => view.PlayChange(card).Go());
        // Waits for whichever loss comes first, and the next line demands that the striker hasn't
        // lost anything yet. A wait for the struck one alone would not notice that both came
        // together.
        battle.Until(() => struck.Hud.HP < health || striker.Hud.HP < own);
        Assert.Equal(own, striker.Hud.HP);
        battle.Until(() => striker.Hud.HP < own);
        // At the moment when the trap hurts the striker, no number of the first blow may still be
        // flying.
        Assert.DoesNotContain(struck.Object.All<FloatingText>(), static text => text.Flies);

        static DamageChange Hit(GameplayCharacter target)
        {
            var hit = new DamageChange { TargetId = target.CharacterId };
            hit.AddDamage(3);
            return hit;
        }
    }

    /// <summary>A number, what was blocked of it, who has fallen and by whom: of four lines one read none.</summary>
    [Fact]
    public void Over_a_fallen_friend_stands_only_that_he_fell_and_by_whom()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        var (striker, struck) = (view.GetOpponentCharacters()[0], view.GetPlayerCharacters()[0]);
        var card = new PlayCardChange { CasterId = striker.CharacterId, CardId = striker.CardIds[0], TargetId = struck.CharacterId };
        // Deadly and blocked at once: damage, block and fall would all have something to say over
        // the same body.
        var blow = new DamageChange { TargetId = struck.CharacterId, Damage = struck.Hud.HP, IsBlocked = true };
        card.Add(blow);
        blow.Add(new MessageChange(view.PlayerId, struck.CharacterId, "BlockToast", "30", ToastColor.Green));
        blow.Add(new DestroyChange { TargetId = struck.CharacterId });
        battle.Do(() => view.PlayChange(card).Go());
        battle.Until(() => struck.Hud.IsToldOf);
        battle.Advance(0.6);
        // Of all the texts on the stage exactly one stays, 0.6 seconds after his fall has been
        // told.
        Assert.Single(battle.Stage.Root.All<FloatingText>(), static text => text.Stays);
    }

    /// <summary>What was blocked, what came through and that something was resisted hid him, and didn't say what that was.</summary>
    [Fact]
    public void What_a_blow_has_not_brought_stands_beside_the_bars_and_not_over_the_body()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        var (striker, struck) = (view.GetOpponentCharacters()[0], view.GetPlayerCharacters()[0]);
        var card = new PlayCardChange { CasterId = striker.CharacterId, CardId = striker.CardIds[0], TargetId = struck.CharacterId };
        // Blocked, yet 8 comes through, so both the block and the damage have to be told.
        var blow = new DamageChange { TargetId = struck.CharacterId, Damage = 8, IsBlocked = true };
        card.Add(blow);
        blow.Add(new MessageChange(view.PlayerId, struck.CharacterId, "BlockToast", "18", ToastColor.Green));
        // The parameter is the name of the status that was resisted, here Bleeding, and the sign
        // for it is looked for below.
        var refused = new MessageChange(view.PlayerId, struck.CharacterId, "ResistToast", nameof(StatusType.Bleeding), ToastColor.Orange);
        card.Add(refused);
        battle.Do(() => view.PlayChange(card).Go());
        // The blow need only have begun, but the refusal must be complete, as it is the last of
        // the two and its sign is what is checked.
        battle.Until(() => blow.Status != PlayStatus.NotPlayed && refused.Status == PlayStatus.Completed);
        battle.Advance(0.2);
        // Two texts stay: what was blocked and what was resisted.
        Assert.Equal(2, battle.Stage.Root.All<FloatingText>().Count(static text => text.Stays));
        // Beside the words a picture shows what was refused, and only with the one it was meant
        // for.
        Assert.Equal([struck], view.Characters.Where(static one => one.Hud.Object.All<Image>().Any(static image => image.Object.Name == "_imgRefused" && image.Object.Active)));
    }

    /// <summary>"Dodged!" stood over "-100", and nobody knew whether that was one blow or all of them.</summary>
    [Theory]
    [InlineData(new[] { 0, 10, 20 }, "-30", 2)]
    [InlineData(new[] { 10, 0, 20 }, "-30", 2)]
    [InlineData(new[] { 10, 20, 0 }, "-30", 2)]
    [InlineData(new[] { 0, 0 }, null, 0)]
    public void Several_blows_of_one_card_are_told_as_one_result(int[] blows, string? sum, int landed)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        var (striker, struck) = (view.GetOpponentCharacters()[0], view.GetPlayerCharacters()[0]);
        var card = new PlayCardChange { CasterId = striker.CharacterId, CardId = striker.CardIds[0], TargetId = struck.CharacterId };
        foreach (var damage in blows)
        {
            // A 0 among the blows is a dodge and brings its own message. The three rows with 10
            // and 20 differ only in where the dodge comes, which may not change the result.
            var blow = new DamageChange { TargetId = struck.CharacterId, Damage = damage, IsDodged = damage == 0 };
            if (blow.IsDodged) blow.Add(new MessageChange(view.PlayerId, struck.CharacterId, "DodgeToast", "", ToastColor.Orange));
            card.Add(blow);
        }
        battle.Do(() => view.PlayChange(card).Go());
        // All blows must at least have begun, or a sum would be read that is still growing.
        battle.Until(() => card.SubChanges.All(static blow => blow.Status != PlayStatus.NotPlayed));
        battle.Advance(0.4);
        // However many blows there were, a single text stays.
        var said = Assert.Single(battle.Stage.Root.All<FloatingText>().Where(static text => text.Stays).Select(static text => text.Text));
        // Without a sum everything was dodged, and then only that is said. Otherwise the text
        // begins with the sum, such as "-30 " for 10 and 20, and ends with how many landed, here
        // 2.
        if (sum is null) Assert.Equal(battle.Ask(static () => DynamicTexts.GetText("DodgeToast")), said);
        else
        {
            Assert.StartsWith($"{sum} ", said, StringComparison.Ordinal);
            Assert.EndsWith(battle.Ask(() => DynamicTexts.GetText("BlowsToast").WithParam(landed)), said, StringComparison.Ordinal);
        }
    }

    /// <summary>"454 blocked" didn't say that this was all of it.</summary>
    [Theory]
    [InlineData(0, false, "FullBlockToast")]
    [InlineData(0, true, "BlockToast")]
    [InlineData(8, false, "BlockToast")]
    public void Where_nothing_got_through_the_block_is_called_full(int damage, bool hasShield, string word)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        var (striker, struck) = (view.GetOpponentCharacters()[0], view.GetPlayerCharacters()[0]);
        var card = new PlayCardChange { CasterId = striker.CharacterId, CardId = striker.CardIds[0], TargetId = struck.CharacterId };
        var blow = new DamageChange { TargetId = struck.CharacterId, Damage = damage, IsBlocked = true };
        // The change says "BlockToast" in all three cases. That a block is called full is left to
        // the view, which has to see it from the damage and from what else the blow carries.
        blow.Add(new MessageChange(view.PlayerId, struck.CharacterId, "BlockToast", "18", ToastColor.Orange));
        // Here a shield is lost with the blow. The damage is 0 as well, but the block alone didn't
        // do it, so it isn't called full.
        if (hasShield) blow.Add(new StatusChange(struck.CharacterId, StatusType.Shield));
        card.Add(blow);
        battle.Do(() => view.PlayChange(card).Go());
        battle.Until(() => blow.Status != PlayStatus.NotPlayed);
        battle.Advance(0.2);
        // Looks for the whole text with its 18, so the right word with another number wouldn't do.
        Assert.NotNull(struck.Hud.FindWord(battle.Ask(() => DynamicTexts.Read(word).WithParam("18"))));
    }

    /// <summary>At triple speed a friend lay there, and nobody had seen who did it; nor did anything say so afterwards.</summary>
    [Fact]
    public void A_fast_battle_shows_slowly_how_a_friend_falls_and_his_place_says_who_did_it()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        var (striker, struck, next) = (view.GetOpponentCharacters()[0], view.GetPlayerCharacters()[0], view.GetPlayerCharacters()[1]);
        // Triple speed is set and given a second before the blow, so that the slowing down has
        // something to slow.
        battle.Do(() => view.SetGameplaySpeed(3));
        battle.Advance(1);
        var card = new PlayCardChange { CasterId = striker.CharacterId, CardId = striker.CardIds[0], TargetId = struck.CharacterId };
        var blow = new DamageChange { TargetId = struck.CharacterId, Damage = struck.Hud.HP };
        card.Add(blow);
        blow.Add(new DestroyChange { TargetId = struck.CharacterId });
        battle.Do(() => view.PlayChange(card).Go());
        battle.Until(() => struck.Hud.HP < 1);
        // Read twice, when the health is gone and when he counts as dead. The stage has to run at
        // about 1 both times, although 3 was chosen.
        Assert.InRange(battle.Stage.Speed, 0.9, 1.1);
        battle.Until(() => struck.IsDead);
        Assert.InRange(battle.Stage.Speed, 0.9, 1.1);
        battle.Advance(2);
        // Two seconds later the chosen speed is back; the slowing belongs to the fall alone.
        Assert.Equal(3, battle.Stage.Speed, 0.01);

        // The sign at his place must outlast the opponent's turn and then the player's own, so
        // that he has time to read it. It goes only when an opponent gets the next turn after
        // that.
        battle.Do(() => view.PlayChange(new SwitchTurnChange { TurnPlayerId = view.OpponentId, TurnCharacterId = striker.CharacterId }).Go());
        battle.Advance(6);
        Assert.Single(battle.Stage.Root.All<FallSign>());
        battle.Do(() => view.PlayChange(new SwitchTurnChange { TurnPlayerId = view.PlayerId, TurnCharacterId = next.CharacterId }).Go());
        battle.Advance(4);
        Assert.Single(battle.Stage.Root.All<FallSign>());
        battle.Do(() => view.SetCasterPlayer(view.OpponentId, striker.CharacterId));
        battle.Advance(0.5);
        Assert.Empty(battle.Stage.Root.All<FallSign>());
    }

    /// <summary>His blow had done nothing, and when he could act again nothing said why.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void Why_a_blow_did_nothing_is_read_until_the_player_has_his_turn_again(int speed)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        var (striker, struck) = (view.GetPlayerCharacters()[0], view.GetOpponentCharacters()[0]);
        // At both speeds, because a word that lasted a fixed stretch of battle time would be gone
        // sooner in a fast one.
        battle.Do(() => view.SetGameplaySpeed(speed));
        var card = new PlayCardChange { CasterId = striker.CharacterId, CardId = striker.CardIds[0], TargetId = struck.CharacterId };
        var blow = new DamageChange { TargetId = struck.CharacterId, IsDodged = true };
        card.Add(blow);
        blow.Add(new MessageChange(view.OpponentId, struck.CharacterId, "DodgeToast", "", ToastColor.Orange));
        var word = battle.Ask(static () => DynamicTexts.GetText("DodgeToast"));
        battle.Do(() => view.PlayChange(card).Go());
        battle.Until(() => card.Status == PlayStatus.Completed);
        // Passes the turn to another opponent. The word belongs to the blow before, and four
        // seconds later it must still be found.
        battle.Do(() => view.PlayChange(new SwitchTurnChange { TurnPlayerId = view.OpponentId, TurnCharacterId = view.GetOpponentCharacters()[2].CharacterId }).Go());
        battle.Advance(4);
        Assert.NotNull(struck.Hud.FindWord(word));
        // With the player's own turn it has done its work, and two seconds later it has to be
        // gone.
        battle.Do(() => view.PlayChange(new SwitchTurnChange { TurnPlayerId = view.PlayerId, TurnCharacterId = striker.CharacterId }).Go());
        battle.Advance(2);
        Assert.Null(struck.Hud.FindWord(word));
    }

    /// <summary>One blow, two words on top of each other: nobody could read either.</summary>
    [Fact]
    public void What_is_said_of_several_at_once_can_all_be_read()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 7));
        var view = battle.View;
        var team = view.GetPlayerCharacters();
        battle.Do(() =>
        {
            // Even slots dodge and odd ones take a critical 123, so words and numbers of different
            // widths appear in the same moment.
            foreach (var one in team)
                if (one.Slot.Id % 2 == 0) one.Hud.TellDodge("Dodged!", default);
                else one.TakeDamage(123, isCritical: true);
        });
        battle.Advance(0.2);
        for (var moment = 0; moment < 5; moment++)
        {
            // They also go where they stood.
            if (moment == 4) battle.Do(() => team.ForEach(static one => one.Hud.Hush(0.5, isOver: true)));
            battle.Advance(0.1);
            // Only flying texts that can be seen. There has to be exactly one for each of the
            // team, so none was dropped to make room.
            var words = battle.Stage.Root.All<FloatingText>().Where(static text => text.Flies && text.Words.Object.Opacity > 0).Select(static text => text.Words).ToArray();
            Assert.Equal(team.Count, words.Length);
            // TakeWhile gives those before the present one, so each pair comes once: 21 pairs for
            // seven words.
            foreach (var (one, other) in words.SelectMany(one => words.TakeWhile(other => other != one).Select(other => (one, other))))
            {
                // The places are in screen units and the sizes in those of the canvas; dividing by
                // the scale makes them comparable.
                var apart = Vector2.Abs(one.Object.ScreenPlace - other.Object.ScreenPlace) / Canvas.ScaleOf(battle.Stage.Screen);
                // It is enough to be apart in one direction. Widths of 100 and 80 need more than
                // 86 sideways, heights of 40 and 40 more than 28 up or down.
                Assert.True(apart.X > (one.Size.X + other.Size.X) / 2 - 4 || apart.Y > 0.35f * (one.Size.Y + other.Size.Y), $"'{one.Text}' and '{other.Text}' are {apart} apart after {moment}");
            }
        }
    }

    /// <summary>Below a ring that has just lit up, an old wound would look like the work of whoever stands in it.</summary>
    [Fact]
    public void Old_wounds_hurt_before_the_next_one_is_in_the_light()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        var (next, hurt) = (view.GetOpponentCharacters()[0], view.GetPlayerCharacters()[0]);
        var health = hurt.Hud.HP;
        // The wound hangs below the change of turns itself, so it is played as a part of that
        // change and not of a card.
        var turn = new SwitchTurnChange { TurnPlayerId = view.OpponentId, TurnCharacterId = next.CharacterId };
        var wound = new DamageChange { TargetId = hurt.CharacterId };
        wound.AddDamage(3);
        turn.Add(wound);
        battle.Do(() => view.PlayChange(turn).Go());
        battle.Until(() => hurt.Hud.HP < health);
        battle.Advance(0.1);
        // IsAside tells who is out of the light. While the wound hurts, the one whose turn is
        // coming has to be aside and the wounded one not; when the change is complete it is the
        // other way round.
        Assert.Equal((true, false), (next.IsAside, hurt.IsAside));
        battle.Until(() => turn.Status == PlayStatus.Completed);
        Assert.Equal((false, true), (next.IsAside, hurt.IsAside));
    }

    /// <summary>A bubble is louder than a blow: whoever has one as a turn begins is taken for a part of that turn.</summary>
    [Fact]
    public void Only_who_has_a_part_in_a_turn_speaks_and_is_silent_before_the_next_one()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 5));
        var view = battle.View;
        battle.Do(() => view.SetAutoPlay(true));
        battle.Until(() => view.ActionNo > 0);
        var (speakers, turn) = (new HashSet<GameplayCharacter>(), view.TurnCharacterId);
        // 400 looks, 0.1 seconds apart, make 40 seconds of a battle that plays by itself.
        for (var moment = 0; moment < 400; moment++)
        {
            // Nobody holds his tongue because somebody has just spoken.
            battle.Do(() => view.SilentUntil = 0);
            battle.Advance(0.1);
            // A bubble that is already on its way out no longer counts as speaking.
            var bubbles = battle.Stage.Root.All<CharacterDialogPanel>().Where(static one => !one.Leaving).ToArray();
            // Compares with the turn of the look before. If it has changed since, this is the
            // first look at the new turn, and no bubble may be left over.
            if (turn != view.TurnCharacterId) Assert.Empty(bubbles);
            turn = view.TurnCharacterId;
            foreach (var bubble in bubbles)
            {
                var speaker = view.Characters.Single(one => one.DialogTrans == bubble.Data.Target);
                // Allowed are the one whose turn it is, whoever acts or is struck, and anybody on
                // a side that has somebody without health left.
                Assert.True(speaker.CharacterId == turn || speaker.Acts || speaker.IsStruck || view.Characters.Exists(one => one.OwnerId == speaker.OwnerId && one.Hud.HP <= 0), $"{speaker.Data.Id}: {bubble.Data.Message}");
                speakers.Add(speaker);
            }
        }
        // Without this the test would pass if nobody had ever opened his mouth.
        Assert.NotEmpty(speakers);
    }

    /// <summary>
    /// Lets him begin to talk and has him cheer half a second later. What the talking does when it
    /// ends mustn't take the victory from him, which is looked at after four seconds.
    /// </summary>
    [Fact]
    public void Whoever_has_said_the_last_word_cheers_like_the_others()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var speaker = battle.View.Characters[0];
        battle.Do(() => speaker.PlayAnimation(AnimationType.Talk).Go());
        battle.Advance(0.5);
        battle.Do(() => speaker.Celebrate(won: true));
        battle.Advance(4);
        Assert.Equal("Victory", speaker.Figure.Actor.Playing);
    }

    /// <summary>On either side: two donkeys who kick each other were one riddle.</summary>
    [Fact]
    public void Of_two_of_a_kind_each_has_colours_of_his_own()
    {
        using var battle = new BattleStage(content => BattleTrial.Level(content, "Campaign1", 11, 1)!);
        // Has the stage drawn once before the figures' atlases are compared. The picture itself
        // isn't needed.
        battle.Picture().Dispose();
        // A condition for the rest: only if one kind occurs more than once can its members be
        // mixed up.
        Assert.Contains(battle.View.Characters.GroupBy(static one => one.Data.Id), static kind => kind.Count() > 1);
        var seen = battle.View.Characters.Select(static one => (one.Data.Id, one.Figure.Actor.Atlas)).ToArray();
        Assert.DoesNotContain(seen, static one => one.Atlas is null);
        // The pairs of kind and atlas must all differ. Two of different kinds may share an atlas,
        // two of the same kind may not.
        Assert.Equal(seen.Length, seen.Distinct().Count());
    }

    /// <summary>
    /// Once a card is played the hand is empty. Turning the automatic play on and off again
    /// afterwards must not deal that hand anew.
    /// </summary>
    [Fact]
    public void A_card_that_has_been_played_doesnt_come_back_to_the_hand()
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var view = battle.View;
        battle.Until(() => view.IsCurrentPlayerTurn && !view.UnderAnim);
        battle.Do(() => view.Cards[0].SelectCard());
        battle.Until(() => view.Cards.Count == 0);
        battle.Do(() =>
        {
            // Both calls come in the same moment, so the bot has no time to do anything and only
            // the switching itself is tried.
            view.SetAutoPlay(true);
            view.SetAutoPlay(false);
        });
        Assert.Empty(view.Cards);
    }

    /// <summary>
    /// Asks for other animations while the blow's own is still playing. Resting ones wait until it
    /// is over, and of several the last one asked for is used; a launch breaks in at once.
    /// </summary>
    [Theory]
    // What he is asked for while he is hit, and what he does after it.
    [InlineData(new[] { AnimationType.Idle, AnimationType.Ready }, AnimationType.Damage, AnimationType.Ready)]
    [InlineData(new[] { AnimationType.Ready, AnimationType.Idle }, AnimationType.Damage, AnimationType.Idle)]
    [InlineData(new[] { AnimationType.Idle, AnimationType.Launch1 }, AnimationType.Launch1, AnimationType.Launch1)]
    public void Whoever_is_hit_is_hit_to_the_end_before_he_rests(AnimationType[] asked, AnimationType meanwhile, AnimationType after)
    {
        using var battle = new BattleStage(content => UnseenBattle.Crowd(content, 5, teamSize: 3));
        var controller = battle.View.Characters[0].AnimationController;
        battle.Advance(2);
        battle.Do(() =>
        {
            controller.Play(AnimationType.Damage).Go();
            // Everything is asked for within one moment, directly after the blow, so the order of
            // the calls alone decides.
            foreach (var type in asked) controller.Play(type).Go();
        });
        // After 0.2 seconds the blow would still be playing; after 0.5 it is over, and what was
        // asked for last must have taken its place.
        battle.Advance(0.2);
        Assert.Equal(meanwhile, controller.CurrentState);
        battle.Advance(0.3);
        Assert.Equal(after, controller.CurrentState);
    }
}

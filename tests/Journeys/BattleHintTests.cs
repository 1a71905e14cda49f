/*
 * Plays one battle of the tale in which the first potion, the first dodge and the first block each
 * have something to tell. The player is prepared with the other lessons viewed, luck is raised in
 * the running game, and two taps lead from the chapter through the team page into battle. Follow
 * then carries him from one condition to the next: the block hint, the potion lesson, both hints
 * viewed, and a battle that moves on.
 */
using Cowbell.Game.App;
using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>What somebody who fights a level of the tale is told once, when it happens to him.</summary>
public sealed class BattleHintTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-hints-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void His_first_potion_shows_how_it_is_thrown_and_the_first_dodge_and_block_are_told()
    {
        // One elixir only, so that the wallet's zero further down proves that it was thrown.
        using var game = Return(_folder.FullName, 12, [], new() { ["Healer_Elixir"] = 1, [BankItemId.XP] = 9000, [BankItemId.ViewedProfileLevel] = 99, [BankItemId.CampaignEnergy] = 100 }, static player =>
        {
            foreach (var friend in (string[])["Dog", "Goat"]) player.Characters.AddCharacter(friend, userInteracted: true);
            foreach (var animal in player.Characters.Characters!) animal.XP = 3000;
            // Leaves the elixir lesson as the one of this collection that can still begin; another
            // would step in between and hold up the battle.
            foreach (var lesson in TutorialCollection.Instance.Tutorials) if (lesson.Id != TutorialType.ElixirTutorial) player.Profile.SetViewedTutorial(lesson.Id);
            player.Profile.SetViewedTutorial(TutorialType.PotionTutorial);
            // Seats count from 1 while the index counts from 0: the first animal gets slot 1, the
            // second slot 2.
            player.Profile.SetCharacters("Campaign1", [.. player.Characters.Characters!.Select(static (friend, seat) => new CharacterPointerId { SlotId = seat + 1, CharacterId = friend.Id })]);
        });
        game.Until(static () => NavigationController.Instance.FindViewInStack(UIViewName.HomePage) is not null);
        game.Play(static () => NavigationController.Instance.NavigateToViewAsync(UIViewName.ChapterPage, LevelCollection.Instance.GetCampaign(0), clearStack: true));
        // Where everybody is lucky nobody has to wait for it.
        game.Ask(static () =>
        {
            // Must be done before the fight begins, so that the battle starts with these chances.
            foreach (var animal in CharacterCollection.Instance.Characters) (animal.BaseStats.DodgeChance, animal.BaseStats.BlockChance) = (40, 60);
            ChosenElixir.Current = ElixirCollection.Instance.GetElixirData("Healer");
            return true;
        });
        // Both pages call their button by the same name, so the page is checked as well; otherwise
        // the second tap could hit the chapter's button again.
        foreach (var (page, button) in ((int, string)[])[(UIViewName.ChapterPage, "_btnFight"), (UIViewName.SelectTeamPage, "_btnFight")])
        {
            game.Until(() => NavigationController.Instance.CurrentView is { IsFullyVisible: true } view && view.ViewName == page && game.Seen(button) is not null);
            game.Advance(1);
            game.Tap(button);
        }
        // The bubble hides neither the number of the blow of which it speaks nor anybody.
        Follow(game, static () => FindHint() is not null);
        game.Advance(0.5);
        // The bubble's frame is asked for once, and its IntersectsWith then tests each place; a
        // single overlap fails.
        Assert.DoesNotContain(game.Ask(static () => BattleWords.FindPlaces(GameplayView.Instance).ToList()), game.Ask(static () => BattleWords.FrameOf(FindHint()!.Bubble)).IntersectsWith);
        Follow(game, static () => UserProfile.Instance.IsTutorialViewed(TutorialType.ElixirTutorial));
        game.Until(static () => UserWallet.Instance["Healer_Elixir"] == 0);
        // Follow stopped at the block hint before, but the dodge may come earlier or later; here
        // both must be marked, in whatever order they came.
        Follow(game, static () => ((int[])[TutorialType.DodgeHint, TutorialType.BlockHint]).All(UserProfile.Instance.IsTutorialViewed));
        // The battle has waited for him, and goes on.
        var action = game.Ask(static () => GameplayView.Instance.ActionNo);
        // A higher number shows that the battle goes on. It may also have ended meanwhile, and
        // then there is no view left to ask.
        Follow(game, () => GameplayView.TryGetInstance is not { } view || view.ActionNo > action);

        // Finds the bubble by its text, since other dialogs use the same panel; null means that it
        // isn't there now.
        static CharacterDialogPanel? FindHint() => DialogController.Instance.Object.All<CharacterDialogPanel>().FirstOrDefault(static bubble => bubble.Data.Message == DynamicTexts.GetText("Block_Hint"));
    }
}

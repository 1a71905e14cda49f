using System.Numerics;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Tasks;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Tutorial;

// Ways on which several lessons lead.
public abstract partial class TutorialBase
{
    /// <summary>Seconds for a look at what is done for the player.</summary>
    protected const double SeeingTime = 1;

    /// <summary>Above the headman beside his board, from the page's middle.</summary>
    protected static readonly Vector2 Headman = new(-620, -244);

    /// <summary>Brings a house of the street before the player.</summary>
    protected async Task ShowHouse(HomePageItem house)
    {
        using var stands = OverlayScreen.Instance.Block(Running);
        while (HomePage.Instance is { } home)
            try
            {
                await home.ScrollToItemAsync(house, animated: true, Running);
                return;
            }
            catch (OperationCanceledException) when (!Running.IsCancellationRequested)
            {
                // He was just drawing the street along, or on his way elsewhere.
                await Frames.Next(Running);
            }
    }

    /// <summary>Through the tasks of the day into the tale's next battle. Whoever would rather feed somebody before does, and is shown the way when he is back.</summary>
    /// <param name="atHome">What the headman says at home, if the way begins there.</param>
    /// <param name="onBoard">What the headman says beside his board.</param>
    /// <param name="onMap">What is said on the map.</param>
    protected Task LeadIntoTale(string? atHome = null, string? onBoard = null, string? onMap = null)
    {
        // Whoever comes home from the board knows it, and is shown the gate.
        var hasRead = false;
        return Lead(static () => IsReached(UIViewName.GameplayScreen),
            AtHome(home => hasRead ? null : home.DailyTaskButton, atHome, "Boss"),
            AtHome(static home => home.CampaignButton, null, "Boss"),
            AtPrizes(),
            At<DailyTaskPage>(page =>
            {
                hasRead = true;
                return !page.IsPaying && page.SelectCampaignTask() ? page.GoButton : null;
            }, onBoard, dims: false, mouth: Headman) with { IsFree = true },
            At<ChapterPage>(static page => page.IsReady ? page.FightButton : null, onMap, dims: false, beside: true) with { IsFree = true },
            AtTeam());
    }

    /// <summary>To the map, where the next battle of the first tale waits.</summary>
    protected static Task GoToTale() => Navigation.NavigateToViewAsync(UIViewName.ChapterPage, LevelCollection.Instance.GetCampaign(0), clearStack: true);

    /// <summary>The tasks that are done are paid, in whatever order he likes.</summary>
    /// <param name="words">What the headman says beside his board.</param>
    protected static Signpost AtPrizes(string? words = null) =>
        At<DailyTaskPage>(static page => page.PrizeButton, words, dims: false, mouth: words is null ? null : Headman, others: static page => page.PrizeChoices);

    /// <summary>Something at home that somebody recommends. Whoever would rather do anything else does, and hears it again when he is back.</summary>
    protected static Signpost AtHome(Func<HomePage, Button?> control, string? words, string speaker) => At(control, words, dims: false, speaker: speaker, inPassing: true) with { IsFree = true };

    /// <summary>One of the player's animals among the others, who may be looked at, too.</summary>
    protected static Signpost AtHero(string id) => At<CharactersPage>(page => page.IsReady ? page.GetCharacterItem(id)?.SelectButton : null, dims: false) with { IsFree = true };

    /// <summary>Somebody invites the player through a door at home, and keeps him from nothing else.</summary>
    /// <exception cref="LessonLeftException">He has other things in mind: he is asked another time.</exception>
    protected async Task Invite(Func<HomePage, Button> door, int inside, string words, string speaker)
    {
        await Come(() => IsHome || IsReached(inside), static () => false);
        if (IsReached(inside)) return;
        var (home, isDeclined) = (HomePage.Instance!, false);
        var button = door(home);
        using var arrow = HandController.Instance.ShowArrow(button);
        using var line = DialogController.Instance.ShowDialog(LineBeside(button, speaker, words, inPassing: true), () => isDeclined = true);
        await Wait(() => isDeclined || IsReached(inside) || Navigation.CurrentView != home);
        if (!IsReached(inside)) throw new LessonLeftException("The player has other things in mind.");
    }

    /// <summary>The prizes of a new level, if its popup is there: they are taken before anything else.</summary>
    protected Task TakeLevelPrizes() => Lead(static () => LevelUpPopUp.Instance is null && !LevelUpController.IsWaitingForLevelUpCallback, AtLevelPrizes());

    protected static Signpost AtLevelPrizes() => At<LevelUpPopUp>(static popUp => popUp.IsIntroFinished ? popUp.ClaimButton : null, dims: false);

    /// <summary>On from a victory. Until then he may look at what it has brought.</summary>
    /// <param name="words">What somebody says to its prizes.</param>
    protected static Signpost AtVictory(string? words = null, string? speaker = null) =>
        At<WinPage>(static page => page.AreRewardsShown ? page.TowerButton : null, words, dims: false, speaker: speaker, inPassing: true, others: static page => page.Choices);

    /// <summary>A friend whose shards are complete joins, and is welcomed.</summary>
    /// <param name="words">What the headman says to that.</param>
    /// <param name="isAgreed">Whether the player has agreed to that already: then he only sees where it is done.</param>
    protected async Task LetIn(CharacterData friend, string? words = null, bool isAgreed = false)
    {
        if (!IsAtTheDoor()) return;
        LevelUpController.Announce(friend);
        NavigationController.FindOpen<CharacterUnlockedPopUp>()?.Insist();
        if (isAgreed && await ComeTo<CharacterUnlockedPopUp>() is { } question)
        {
            using (HandController.Instance.ShowHand(question.UnlockButton)) await Clock.Frame.Delay(SeeingTime, Running);
            if (IsViewReady(question)) question.Unlock();
        }
        await Lead(() => CharacterUnlockedPage.Instance is not null || !IsAtTheDoor() && UpgradePage.Instance is not { UnlockButton.Active: true },
            At<CharacterUnlockedPopUp>(static popUp => popUp.UnlockButton, dims: false),
            At<UpgradePage>(page => page.CharacterId == friend.Id && !page.IsLettingIn ? page.UnlockButton : null, dims: false, taps: true));
        await Lead(static () => CharacterUnlockedPage.Instance is null,
            At<CharacterUnlockedPage>(static page => page.CloseButton, words, dims: false, speaker: words is null ? null : "Boss", inPassing: true, taps: true, others: static page => page.Cards));

        bool IsAtTheDoor() => UserCharacterCollection.Instance.GetUserCharacterData(friend.Id) is null && Growth.CanJoin(friend, UserWallet.Instance).IsOpen;
    }

    /// <summary>Into the battle. Nobody stays behind who could fight; whoever would rather feed somebody before may go.</summary>
    protected static Signpost AtTeam() => At<SelectTeamPage>(static page =>
    {
        page.FillCharacterSlotsAutomatically();
        return page.FightButton;
    }, dims: false, taps: true, others: static page => [HudController.Instance.HomeButton, page.CharactersButton]);
}

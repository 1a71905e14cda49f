using System.Globalization;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Campaign.Chapter;
using Cowbell.Game.Pages.Energy;
using Cowbell.Game.Pages.Home;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>What was won once can win itself: the level that has the fox's shards, until he joins. Without him the first chief is out of reach.</summary>
public sealed class AutoWinTutorial : TutorialBase
{
    public const string CampaignId = "Campaign1";
    public const int LevelIndex = 5, BatchSize = 5;

    /// <summary>What the player is collecting now.</summary>
    public BankItem? Wanted { get; private set; }

    private static CharacterData Fox => CharacterCollection.Instance.GetCharacter("Fox") ?? throw new InvalidDataException("The lessons need the fox.");

    private static string LackingShards => $"{Growth.CountLackingShards(Fox, UserWallet.Instance)}";

    private static bool IsHere => UserCharacterCollection.Instance.GetUserCharacterData(Fox.Id) is not null;

    private static bool CanJoin => Growth.CanJoin(Fox, UserWallet.Instance).IsOpen;

    private static CampaignEnergyController Energy => CampaignEnergyController.Instance;

    private static CampaignEnergyNodeStatus? Node => Energy.GetNode(CampaignId, LevelIndex);

    private static bool HasTries => Node?.Remaining >= BatchSize;

    private static bool HasEnergy => Node is { } node && CampaignEnergyRules.HasEnoughEnergy(Energy.Energy, node.EnergyCost, BatchSize);

    private static bool CanFight => Node is { Remaining: > 0 } node && CampaignEnergyRules.HasEnoughEnergy(Energy.Energy, node.EnergyCost, 1);

    private static bool IsAtMap => ChapterPage.Instance is { IsReady: true, CampaignId: CampaignId, IsLevelScrollSettled: true } map && IsViewReady(map);

    private static bool HasStars => UserProfile.Instance.GetLevelStarCount(CampaignId, LevelIndex) >= Energy.Status?.AutoWinRequiredStars;

    /// <summary>Whether he stands before the map, and the level wins itself for him.</summary>
    private static bool IsAtLevel => IsAtMap && HasStars;

    private const string OfferedOn = "FoxOfferedOn", OfferedAs = "FoxOfferedAs";

    /// <summary>How much of it would happen by itself.</summary>
    private enum Offers { Star, Tries, Energy, All }

    private static Offers Worth => !HasStars ? Offers.Star : !HasTries ? Offers.Tries : !HasEnergy ? Offers.Energy : Offers.All;

    private static string Today => string.Create(CultureInfo.InvariantCulture, $"{GameServerManager.Instance.Session?.UserId} {DateTimePro.Today:yyyy-MM-dd}");

    /// <summary>Whoever has said "later" is asked again on another day, or when more of it happens by itself.</summary>
    private static bool IsNews => Preferences.Instance.GetString(OfferedOn) != Today || Preferences.Instance.GetInt(OfferedAs) < (int)Worth;

    private bool _hasAgreed;

    protected override async Task WaitBeforeShowTask()
    {
        var isWanted = false;
        while (!isWanted)
        {
            await Wait(static () => IsHere || (CanJoin ? IsViewReady(HomePage.Instance) || IsViewReady(ChapterPage.Instance) : IsAtMap && IsNews && (HasStars ? Node is not null : CanFight)));
            if (IsHere || CanJoin) return;
            // Where there is nothing yet to say yes to, he only hears of it.
            var news = Worth switch
            {
                Offers.Energy => DynamicTexts.GetText("Tutorial_AutoWin1_Energy").WithParams(StringUtility.GetCampaignLevel(LevelIndex), $"{Node!.EnergyCost * BatchSize}"),
                Offers.Tries when Node is { Remaining: > 0 } => DynamicTexts.GetText("Tutorial_AutoWin1_Refresh").WithParam(StringUtility.GetCampaignLevel(LevelIndex)),
                _ => null,
            };
            if (news is null) isWanted = await Offer();
            else
            {
                NoteOffer();
                await Remark("Boss", news, fromRight: true);
            }
        }
        _hasAgreed = HasStars && HasTries;
        if (!HasStars)
        {
            await ChooseLevel();
            await Lead(static () => IsReached(UIViewName.SelectTeamPage), AtMap(static map => map.FightButton));
            // Whether it goes better this time is his business; the button on the map says what is missing.
            await Wait(static () => IsHere || CanJoin || IsAtLevel && (HasEnergy || !HasTries && Node is not null));
            if (IsHere || CanJoin) return;
        }
        if (HasTries) return;
        // New ones are sold to whoever has none left; whether he wants them is his business.
        if (Node is { Remaining: < 1 }) await Lead(static () => IsReached(UIViewName.AttemptRefreshPopUp), AtMap(static map => map.FightButton));
        await Wait(static () => IsAtLevel && HasTries && HasEnergy);
    }

    protected override async Task ShowTutorialTask()
    {
        if (IsHere) return;
        if (!CanJoin) await CollectShards();
        // With the friend the tale goes on.
        if (ChapterPage.Instance is { CampaignId: CampaignId } map) await map.ScrollToTutorialLevelAsync(HomePage.CurrentCampaignLevel, Running);
        await TakeLevelPrizes();
        await LetIn(Fox, DynamicTexts.GetText("Tutorial_AutoWin1_Complete"), isAgreed: _hasAgreed);
        if (Navigation.CurrentView is not ChapterPage) await GoToTale();
        HomePage.DeferDailyRewardsUntilNextLevel();
    }

    private async Task CollectShards()
    {
        Wanted = new BankItem(Fox.ShardId, Fox.RequiredShard);
        await ChooseLevel();
        if (_hasAgreed && IsAtLevel && HasEnergy) await TapForHim();
        await Lead(static () => IsReached(UIViewName.AutoWinResultPopUp),
            AtMap(static map => HasEnergy ? map.EnergyPanel.AutoWinButton : null),
            At<AutoWinPopUp>(static popUp => HasEnergy ? popUp.VariableButton : null, dims: false));
        await Lead(static () => !IsReached(UIViewName.AutoWinResultPopUp), At<AutoWinResultPopUp>(static popUp => popUp.OkButton, dims: false));
        Wanted = null;
        // Now that popup tells of a new level.
        await Frames.Next(Running);
    }

    /// <summary>He has just agreed: he sees where that is done, and the popup with the price comes by itself.</summary>
    private async Task TapForHim()
    {
        using (OverlayScreen.Instance.Block(Running))
        using (HandController.Instance.ShowHand(ChapterPage.Instance!.EnergyPanel.AutoWinButton)) await Clock.Frame.Delay(SeeingTime, Running);
        CampaignEnergyNavigation.OpenAutoWin(new CampaignMission(LevelCollection.Instance.GetCampaign(CampaignId)!, LevelIndex));
    }

    /// <summary>Shows him the level, and asks whether he wants to do that now.</summary>
    private async Task<bool> Offer()
    {
        var map = ChapterPage.Instance!;
        using (OverlayScreen.Instance.Block(Running)) await map.ScrollToTutorialLevelAsync(LevelIndex, Running);
        var words = !HasStars ? DynamicTexts.GetText("Tutorial_AutoWin1_Stars").WithParam(LackingShards)
            : HasTries ? DynamicTexts.GetText("Tutorial_AutoWin1_Intro").WithParam(LackingShards) : DynamicTexts.GetText("Tutorial_AutoWin1_NoTries").WithParam(StringUtility.GetCampaignLevel(LevelIndex));
        var isWanted = false;
        var question = NoticePopUp.Instance.ImportantConfirmation(Fox.Name, words, () => isWanted = true, cancelButtonType: NoticePopUpButtonType.Later,
            confirmText: DynamicTexts.GetText("AutoWinOffer_Yes"), cancelText: DynamicTexts.GetText("AutoWinOffer_Later"));
        await using var _ = Running.Register(question.Close);
        await question.Closed;
        Running.ThrowIfCancellationRequested();
        if (isWanted) return true;
        NoteOffer();
        if (map.Alive()) map.ScrollToTutorialLevelAsync(HomePage.CurrentCampaignLevel, map.Showing).Go();
        return false;
    }

    private static void NoteOffer()
    {
        Preferences.Instance.Set(OfferedOn, Today);
        Preferences.Instance.Set(OfferedAs, (int)Worth);
    }

    private async Task ChooseLevel()
    {
        if (!IsAtMap) return;
        using var stands = OverlayScreen.Instance.Block(Running);
        await ChapterPage.Instance!.ScrollToTutorialLevelAsync(LevelIndex, Running);
    }

    /// <summary>At something that the map has for this level; first that is chosen.</summary>
    private static Signpost AtMap(Func<ChapterPage, Button?> control) =>
        At<ChapterPage>(map => map.SelectedLevel == LevelIndex ? control(map) : map.GetLevelButton(LevelIndex), dims: false);
}

/// <summary>Any level can do that.</summary>
public sealed class AutoWinInfoTutorial : TutorialBase
{
    protected override Task WaitBeforeShowTask() => Wait(static () => ChapterPage.Instance is { IsReady: true, CampaignId: AutoWinTutorial.CampaignId } map && IsViewReady(map));

    protected override Task ShowTutorialTask() => Remark("Boss", DynamicTexts.GetText("LevelSevenChapterDialog"), fromRight: true);
}

using Cowbell.Game.Economy.Energy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Economy;

/// <summary>
/// Whatever gives rewards tells them here, and asks for the level-up popup when its own show is over. After it come the animals
/// that can join now, one popup at a time; while the player is at the page of one, the others wait.
/// </summary>
public sealed class LevelUpController : SceneSingleton<LevelUpController>, IPlayerService
{
    private const double ReadingTime = 3;

    /// <summary>Those who can join and of whom the player doesn't know yet.</summary>
    private Queue<string> ReadyCharacters { get; } = [];

    private bool _waitingForUpgradePage, _waitingForLevelUpCallback, _isOpening;

    /// <summary>Of whom the player was told last.</summary>
    private string? _told;

    /// <summary>The player is at the page of the animal that a popup has led him to.</summary>
    public static bool IsWaitingForUpgradePage => Instance._waitingForUpgradePage;

    /// <summary>The level-up popup is open, or about to be.</summary>
    public static bool IsWaitingForLevelUpCallback => Instance._waitingForLevelUpCallback;

    /// <summary>The player hears of a new level or of a friend, or is about to.</summary>
    public static bool IsTelling => IsWaitingForLevelUpCallback || IsWaitingForUpgradePage
        || Navigation.FindViewInStack(UIViewName.LevelUpPopUp) is not null || IsTellingOfFriend;

    private static bool IsTellingOfFriend => Instance._isOpening || Navigation.FindViewInStack(UIViewName.CharacterUnlockedPopUp) is not null;

    public static bool HasPendingLevelUpReward => UserWallet.Instance.GetViewedProfileLevel() < GetProfileLevel();

    /// <summary>Whoever has just had a lesson hears of a new level with his next victory, unless he needs its energy for that fight.</summary>
    private static bool IsLeftToVictory => Pause.Instance.HasLearnt && LevelCollection.Instance.GetCampaign(0) is { } tale
        && CampaignEnergyController.Instance.GetStartBlocker(tale.Id, UserWallet.Instance.GetCampaignLevel(tale.LevelId)) == CampaignStartBlocker.None;

    /// <summary>Counted from 0.</summary>
    public static int GetProfileLevel() => ProfileLevel.Index;

    private static NavigationController Navigation => NavigationController.Instance;

    /// <summary>Notes who can join after these rewards.</summary>
    /// <param name="skipPopUp">False to tell the player at once.</param>
    /// <param name="walletAlreadyUpdated">Whether the rewards are in the wallet already.</param>
    public static void SetReadyToUnlockCharacter(IReadOnlyList<BankItem?>? rewards, bool skipPopUp, bool walletAlreadyUpdated)
    {
        if (rewards is null) return;
        var gained = rewards.OfType<BankItem>().ToList();
        var wallet = UserWallet.Instance.GetTempWallet();
        if (!walletAlreadyUpdated) wallet.AddItems(gained);
        var ready = Instance.ReadyCharacters;
        foreach (var character in CharacterCollection.Instance.GetUserCharacters())
        {
            if (IsOwned(character) || ready.Contains(character.Id) || !gained.Exists(item => item.Id == character.ShardId)) continue;
            if (Growth.CanJoin(character, wallet).IsOpen) ready.Enqueue(character.Id);
        }
        if (!skipPopUp) ShowCharacterUnlockedPopUp();
    }

    /// <summary>Tells of an animal that can join, also if the player has heard of it long ago.</summary>
    public static void Announce(CharacterData character)
    {
        if (!(IsTellingOfFriend && Instance._told == character.Id) && !Instance.ReadyCharacters.Contains(character.Id)) Instance.ReadyCharacters.Enqueue(character.Id);
        ShowCharacterUnlockedPopUp();
    }

    /// <summary>Tells of the next animal that can join.</summary>
    public static void ShowCharacterUnlockedPopUp() => Instance.ShowNextCharacter();

    /// <summary>The player goes to the page of an animal now: no further popup until he has left it.</summary>
    public static void WaitForUpgradePage() => Instance.HoldBack();

    /// <summary>Shows the prizes of a new profile level, or else the next animal.</summary>
    /// <returns>Whether the level-up popup is open or on its way.</returns>
    public static bool ShowLevelUpPopUp()
    {
        if (Navigation.RequestedViewName == UIViewName.LevelUpPopUp || Navigation.FindViewInStack(UIViewName.LevelUpPopUp) is not null) return true;
        if (!HasPendingLevelUpReward || IsLeftToVictory)
        {
            if (HasPendingLevelUpReward && DynamicTexts.GetText("LevelUpLaterToast").WithParam(GetProfileLevel() + 1) is var news && OverlayScreen.Instance.IsNews(news)) OverlayScreen.Instance.ShowMessage(news, ReadingTime);
            ShowCharacterUnlockedPopUp();
            return false;
        }
        if (!Navigation.NavigationAvailable) return false;
        Instance.ShowLevelUpPopUpAsync(GetProfileLevel()).Go();
        return true;
    }

    /// <summary>Has the server pay the prizes of a new level, for a page that tells of it itself.</summary>
    /// <returns>What they were, none without a new level; null where the server hasn't paid: then the popup tells of it as soon as somebody asks.</returns>
    public static async Task<List<BankItem>?> TakePrizes(OrderTerms? terms = null)
    {
        var (first, last) = (UserWallet.Instance.GetViewedProfileLevel() + 1, GetProfileLevel());
        if (first > last) return [];
        if (await Orders.Send(RemoteCalls.ClaimLevelUpPrize, new RequestDTO(), terms ?? new OrderTerms()) is not { IsSuccessful: true }) return null;
        // Where no battle brought the level, its energy comes as soon as somebody asks.
        CampaignEnergyController.Instance.RefreshAsync(login: false).Go();
        return LevelUpPopUp.GetRewards(first, last);
    }

    public void ResetSession() => ReadyCharacters.Clear();

    protected override void Disabled() => LetGo();

    private static bool IsOwned(CharacterData character) => UserCharacterCollection.Instance.GetUserCharacterData(character.Id) is not null;

    private void ShowNextCharacter()
    {
        if (_waitingForUpgradePage || IsTellingOfFriend) return;
        while (ReadyCharacters.TryDequeue(out var id))
        {
            if (CharacterCollection.Instance.GetCharacter(id) is not { } character || IsOwned(character)) continue;
            if (!Growth.CanJoin(character, UserWallet.Instance).IsOpen) continue;
            TellOf(character).Go();
            return;
        }
    }

    private async Task TellOf(CharacterData character)
    {
        (_isOpening, _told) = (true, character.Id);
        try { await Navigation.NavigateToViewAsync(UIViewName.CharacterUnlockedPopUp, character); }
        finally { _isOpening = false; }
    }

    private void HoldBack()
    {
        LetGo();
        _waitingForUpgradePage = true;
        Navigation.OnNavigatedToView += OnUpgradeNavigatedToView;
    }

    private void LetGo()
    {
        if (_waitingForUpgradePage && NavigationController.TryGetInstance is { } navigation) navigation.OnNavigatedToView -= OnUpgradeNavigatedToView;
        _waitingForUpgradePage = false;
    }

    private void OnUpgradeNavigatedToView(UIView view) => OnUpgradeNavigationBack().Go();

    // On the way to that page it isn't on the stack yet, so the look comes a moment later.
    private async Task OnUpgradeNavigationBack()
    {
        await Frames.Next(Lifetime);
        if (!_waitingForUpgradePage || Navigation.FindViewInStack(UIViewName.UpgradePage) is not null) return;
        LetGo();
        ShowNextCharacter();
    }

    private async Task ShowLevelUpPopUpAsync(int profileLevel)
    {
        _waitingForLevelUpCallback = true;
        await Navigation.NavigateToViewAsync(UIViewName.LevelUpPopUp, profileLevel, callback: _ => OnLevelUpClosed().Go());
        if (Navigation.FindViewInStack(UIViewName.LevelUpPopUp) is null) _waitingForLevelUpCallback = false;
    }

    private async Task OnLevelUpClosed()
    {
        await Frames.Next(Lifetime);
        ShowNextCharacter();
        _waitingForLevelUpCallback = false;
    }
}

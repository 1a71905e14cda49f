using Cowbell.Game.BattleView;
using Cowbell.Game.Economy;
using Cowbell.Game.Matches;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Levels;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Takes a new player into his first battle before he has seen anything else.</summary>
public sealed class ShowBattleTutorial : TutorialBase
{
    private const int Level = -1;

    [JsonProperty] public string CampaignId { get; set; } = "Campaign1";

    /// <summary>So much faster is the first of his team, in percent: the first turn is his.</summary>
    [JsonProperty] public int OnagerSpeedBoost { get; set; } = 10;

    protected override Task WaitBeforeShowTask() => Come(static () => Navigation is { CurrentViewName: UIViewName.HomePage, NavigationAvailable: true }, static () => false);

    protected override async Task ShowTutorialTask()
    {
        // What can't be fought isn't opened.
        var campaign = LevelCollection.Instance.GetCampaign(CampaignId);
        if (!BattleStart.IsPossible(Build(campaign))) throw new OperationCanceledException("The first battle can't be fought.");
        var reply = await Orders.Send(RemoteCalls.SetLevelStarted, new LevelStartRequest(CampaignId, Level), OrderTerms.Battle with { IsAutomatic = true, OnFailure = CallType.ForceRetry });
        if (reply is not { IsSuccessful: true, Result: { } started }) throw new OperationCanceledException("The server doesn't open the first battle.");
        if (started.Characters is { } team) UserProfile.Instance.SetCharacters(CampaignId, team);
        var input = Build(campaign)!;
        input.BattleId = started.BattleId;
        if (input.PlayerData?.CharacterStages?[0].Characters is [{ Character: { } first }, ..]) first.SpeedBoost = OnagerSpeedBoost;
        await BattleStart.Open(input);
        await Frames.Until(static () => GameplayView.TryGetInstance is { TutorialController.CharactersSpawned: true }, Running);
    }

    private static GameplayData? Build(CampaignData? campaign) => GameplayDataBuilder.Build(campaign, Level, GameplayConfigs.Instance.TutorialRandomSeed);
}

/// <summary>What the drops on the cards mean.</summary>
public sealed class ManaTutorial : BattleStep
{
    private const int Explained = 2;

    protected override async Task ShowTutorialTask()
    {
        if (Battle is not { } view) return;
        var cards = view.Cards.Take(Explained).ToList();
        using var guide = Guide();
        using var light = new Spotlight(view, [], cards);
        foreach (var card in cards) card.SetManaTutorialMode(true);
        try { await TellAt(Element.Of(cards[^1].Object)!, DynamicTexts.GetText("Tutorial_ManaDialog")); }
        finally
        {
            foreach (var card in cards) if (card.Alive()) card.SetManaTutorialMode(false);
        }
    }
}

/// <summary>The first card: a tap is a blow.</summary>
public sealed class Card1Tutorial : BattleStep
{
    protected override Task ShowTutorialTask() => PlayCard(0, DynamicTexts.GetText("Tutorial_DragCardOnEnemy"));
}

/// <summary>The second card strikes them all; then there is something to say about who is left.</summary>
public sealed class Card2Tutorial : BattleStep
{
    protected override async Task ShowTutorialTask()
    {
        await PlayCard(1, DynamicTexts.GetText("Tutorial_DragCard2OnEnemy"));
        // Behind somebody who speaks nobody fights.
        await Until(IsPlayersMove);
        if (Battle is not { } view) return;
        // A bar that is half full shows best what it is.
        if (view.Characters.Where(static one => !one.Slot.IsPlayerSlot && !one.IsDead).MinBy(static one => Math.Abs(one.Hud.HP * 2 - one.Hud.MaxHP)) is not { } wolf) return;
        using var light = new Spotlight(view, [wolf], []);
        // Among all that is lit it is them he speaks of.
        var (bars, size) = (wolf.Bars.Object, wolf.Bars.Object.Scale);
        var beat = wolf.Tween((_, scale) => bars.Scale = size * scale, 1, 1.3f, 0.45, Ease.SineInOut).Loop(andBack: true);
        try { await TellAt(wolf.Bars, DynamicTexts.GetText("Tutorial_HealthBar"), beside: true); }
        finally
        {
            beat.Stop();
            if (bars.Alive()) bars.Scale = size;
        }
    }
}

/// <summary>From here on he plays alone.</summary>
public sealed class BeatOpponentTutorial : BattleStep
{
    [JsonProperty] private readonly string _dialogCharacterId = "Boss";

    protected override Task ShowTutorialTask() => Battle is null ? Task.CompletedTask : Tell(_dialogCharacterId, DynamicTexts.GetText("Tutorial_BeatOpponent"), inPassing: true, fromRight: DialogController.IsReversedFor(onRight: false));
}

/// <summary>Waits for the outcome. Whoever has lost goes home, and the lesson begins again.</summary>
public sealed class WaitForBattleEndsTutorial : BattleStep
{
    protected override async Task WaitBeforeShowTask()
    {
        await Until(static _ => false);
        await Come(static () => WinPage.Instance is { WinPageReady: true } || IsViewReady(LosePage.Instance), static () => GameplayView.TryGetInstance is not null);
    }

    protected override async Task ShowTutorialTask()
    {
        if (LosePage.Instance is null) return;
        await Lead(static () => LosePage.Instance is null, At<LosePage>(static page => page.ContinueButton));
        await Navigation.NavigateToViewAsync(UIViewName.HomePage, clearStack: true);
        TutorialController.Instance.ResetCurrentTutorial();
    }
}

using System.Numerics;
using Cowbell.Game.BattleView;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Elixirs;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Tower;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>A victory has brought a chest with potions in it.</summary>
public sealed class PresentElixirTutorial : TowerStep
{
    protected override async Task ShowTutorialTask()
    {
        if (UserProfile.Instance.GetFirstChest() is not { Rarity: ChestRarity.Elixir }) return;
        await Come(static () => WinPage.Instance is null or { AreRewardsShown: true }, static () => true);
        if (WinPage.Instance is not { } page) return;
        page.ShowChest();
        await Tell(CharacterId, DynamicTexts.GetText("Tutorial_PresentElixir"), dims: false);
    }
}

/// <summary>Lets him open the egg that he has won.</summary>
public sealed class WaitForEggChestTutorial : TowerStep
{
    protected override Task ShowTutorialTask() => Frames.Until(static () => Navigation.CurrentViewName != UIViewName.EggChestPopUp, Running).AsTask();
}

/// <summary>To the cupboard with the potions, beside the basket.</summary>
public sealed class PresentElixirInTowerTutorial : TowerStep
{
    /// <summary>Whether he has potions and takes none along.</summary>
    internal static bool IsMissing => ChosenElixir.IsUnlocked && ChosenElixir.Current is null && ElixirCollection.Instance.GetAllElixirs().Any(static elixir => UserWallet.Instance.GetElixir(elixir.BankItemId) > 0);

    protected override async Task ShowTutorialTask()
    {
        if (!IsMissing) return;
        await Lead(static () => IsAt(UIViewName.ElixirPopUp), At<SelectLevelPage>(static page => page.ElixirButton, DynamicTexts.GetText("Tutorial_PresentElixirInTower")), AtLoom(static page => page.PlayButton));
    }
}

/// <summary>He takes one along.</summary>
public sealed class ElixirPopUpTutorial : TowerStep
{
    private static readonly Vector2 _goat = new(-433, 27);

    protected override async Task ShowTutorialTask()
    {
        if (!PresentElixirInTowerTutorial.IsMissing) return;
        await Lead(static () => ChosenElixir.Current is not null, At<ElixirPopUp>(static popUp => popUp.FirstElixirItem?.SelectButton, DynamicTexts.GetText("Tutorial_ElixirPopUp"), mouth: _goat));
        await Lead(static () => ElixirPopUp.Instance is null, At<ElixirPopUp>(static popUp => popUp.CloseButton, dims: false));
    }
}

/// <summary>The potion is pulled over the field as soon as it can be paid. Until then he may also leave the battle.</summary>
public sealed class ElixirTutorial : BattleStep
{
    public override bool KeepsInBattle => false;

    protected override Task WaitBeforeShowTask() => Until(static view => view.UIController.Elixirs.ElixirItem.ElixirData is null || (IsPlayersMove(view) && view.UIController.Elixirs.IsActive));

    protected override async Task ShowTutorialTask()
    {
        if (Battle is not { UIController: { Elixirs: { ElixirItem: { ElixirData: { } elixir } item } } hud }) return;
        var potion = Element.Of(item.Object)!;
        using var guide = Guide();
        using var light = HighlightController.Instance.UnmaskRect(potion);
        using var hand = HandController.Instance.ShowDrag(potion, (elixir.Scope == ElixirScope.Opponent ? hud.GetOpponentCharacter() : hud.GetPlayerCharacter())!.Object);
        using var words = Say(potion, DynamicTexts.GetText("Tutorial_Elixir"));
        await Until(_ => item.IsOverField || !hud.Elixirs.IsActive);
    }
}

/// <summary>His second card strikes them all, once it is his turn.</summary>
public sealed class OnagerCard2Tutorial : BattleStep
{
    private const string Striker = "Onagar";

    public override bool KeepsInBattle => false;

    protected override Task WaitBeforeShowTask() => Until(static view => IsPlayersMove(view) && view.UIController.GetPlayerCharacter()?.Data.Id == Striker);

    protected override Task ShowTutorialTask() => PlayCard(1, DynamicTexts.GetText("Tutorial_Card2Onagar"));
}

using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Pages.Parts;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>From a victory to the animals: one of them can wear its prize.</summary>
public sealed class WinTutorial : WinStep
{
    protected override string Words => DynamicTexts.GetText("Tutorial_Step6_WinPage");

    protected override bool IsDue => GearUpgradeTutorial.IsWanted(HighlightItemId, "Onagar");

    protected override string Goal => DynamicTexts.GetText("Victory_ToGear");

    protected override Task<bool> GoOn() => Navigation.NavigateToViewAsync(UIViewName.CharactersPage, clearStack: true);
}

/// <summary>An animal puts on its first piece of gear.</summary>
public sealed class GearUpgradeTutorial : TutorialBase
{
    private const double GainTime = 2.3;

    [JsonProperty] private readonly string _gearId = "", _characterId = "Onagar";

    private bool IsDressed => UserCharacterCollection.Instance.GetUserCharacterData(_characterId) is { CurrentGears.Count: > 0 };

    /// <summary>Whether an animal without any gear can put on this piece now.</summary>
    internal static bool IsWanted(string gear, string wearer) =>
        UserWallet.Instance[gear] > 0 && CharacterCollection.Instance.GetCharacter(wearer) is { } data && UserCharacterCollection.Instance.GetUserCharacterData(wearer) is { } owned
        && owned.CurrentGears is not { Count: > 0 } && GearSlot.AllOf(data, owned).Any(slot => !slot.IsTooEarly && slot.Gear?.Id == gear);

    protected override Task WaitBeforeShowTask() => Come(static () => IsHome || IsReached(UIViewName.CharactersPage), static () => false);

    protected override async Task ShowTutorialTask()
    {
        if (!IsWanted(_gearId, _characterId)) return;
        await Lead(() => UpgradePage.Instance?.CharacterId == _characterId,
            AtHome(static page => page.RoosterButton, DynamicTexts.GetText("GearUpgrade_Tutorial0"), "Boss"),
            AtHero(_characterId));
        await ComeTo<UpgradePage>();
        await Lead(() => IsDressed,
            At<CraftPage>(static page => page.EquipButton, DynamicTexts.GetText("GearUpgrade_Tutorial2"), dims: false, mouth: new(-470, -150)),
            At<UpgradePage>(page => page.FindGearItem(_gearId)?.SelectButton, DynamicTexts.GetText("GearUpgrade_Tutorial1"), dims: false, speaker: "Boss", inPassing: true) with { IsFree = true });
        await ComeTo<UpgradePage>();
        // First he sees what it has brought.
        using (OverlayScreen.Instance.Block(Running)) await Clock.Frame.Delay(GainTime, Running);
        // There he can train it as well, or go wherever he likes.
        await RemarkFrom(new(-580, -312), DynamicTexts.GetText("GearUpgrade_Tutorial3"));
    }
}

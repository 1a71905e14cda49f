/*
 * Guides the player through putting an animal on the stage and finding where a hungry one is
 * upgraded, hungry meaning owned with XPLevel 0. The steps share no state but what the game itself
 * holds: each looks up its CharacterId there and returns at once if there is nothing left to do.
 * Otherwise it sets signposts and waits until the page or the ownership it aims at is reached.
 * Only the pull onto the stage runs in a loop, as the player may leave the page halfway.
 */
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.LineUp;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Pages.Tower;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Somebody joins, where he can, and is pulled onto the stage.</summary>
public sealed class DeckTutorial : TowerStep
{
    protected override async Task ShowTutorialTask()
    {
        var id = CharacterId;
        // Somebody not owned yet passes only if he can join now; otherwise the wait for ownership
        // below could not be met by his button.
        if (StandsInBasket(id) || (Owned(id) is null && !Growth.CanJoin(CharacterCollection.Instance.GetCharacter(id)!, UserWallet.Instance).IsOpen)) return;
        await Lead(() => Owned(id) is not null, At<SelectCharacterPage>(page => page.FindCharacterItem(id)?.SelectButton, DynamicTexts.GetText("Tutorial_DeckUnlockCharacterDialog")));
        while (true)
        {
            // Fetched anew each round, because the last one may have ended with the page left.
            var page = await ComeTo<SelectCharacterPage>();
            // This is also the way out after success: once he is dropped, the next round finds his
            // slot and returns. A full stage ends it too.
            if (page.FindCharacterItem(id) is not { } item || page.GetItemSlot(item) is not null || page.FindEmptySlot() is not { } place) return;
            using var guide = Guide();
            (item.IsOnlyPulled, page.OnlyPlace) = (true, place);
            using var light = HighlightController.Instance.UnmaskRect(item.SelectButton);
            using var goal = HighlightController.Instance.UnmaskRect(Element.Of(place.Object)!);
            using var hand = HandController.Instance.ShowDrag(item.SelectButton, place.Object);
            using var words = Say(item.SelectButton, DynamicTexts.GetText("Tutorial_DeckCharacterDialog"));
            try
            {
                // Asked again and again while waiting, so the condition also keeps the dimming in
                // step with the drag.
                await Frames.Until(() =>
                {
                    // Whoever is in the air shall be seen.
                    HighlightController.Instance.SetDimming(page.IsDragging ? Dimming.None : Dimming.Dark);
                    // Leaving the page ends only this round; the loop then waits for his return.
                    return page.GetItemSlot(item) is not null || !IsViewReady(page);
                }, Running);
            }
            finally { (item.IsOnlyPulled, page.OnlyPlace) = (false, null); }
        }
    }
}

/// <summary>Somebody in the line-up is hungry, and a tap on him tells more.</summary>
public sealed class DeckUpgradeTutorial : TowerStep
{
    protected override async Task ShowTutorialTask()
    {
        // Somebody not owned gives null, which fails the pattern as well, so he is skipped like
        // one at level 1.
        if (Owned(CharacterId) is not { XPLevel: 0 }) return;
        // His place on the stage is pointed at first, and his entry in the list only if he has
        // none.
        await Lead(static () => IsAt(UIViewName.CharacterInfoPage),
            At<SelectCharacterPage>(page => page.FindCharacterItem(CharacterId) is { } item ? page.GetItemSlot(item)?.SelectButton ?? item.SelectButton : null, DynamicTexts.GetText("Tutorial_DeckUpgradeCharacterDialog")));
    }
}

/// <summary>From what an animal can do to where it learns more.</summary>
public sealed class UpgradeTutorialOld : TowerStep
{
    protected override async Task ShowTutorialTask()
    {
        if (Owned(CharacterId) is { XPLevel: 0 }) await Lead(static () => IsAt(UIViewName.UpgradePage), At<CharacterInfoPage>(static page => page.UpgradeButton, dims: false));
    }
}

/// <summary>From home to all animals.</summary>
public sealed class NavigateToCharactersTutorial : TowerStep
{
    protected override async Task ShowTutorialTask()
    {
        if (Owned(CharacterId) is not { XPLevel: 0 }) return;
        await Lead(static () => IsAt(UIViewName.CharactersPage),
            AtLoom(static page => page.RoosterButton),
            Back<SelectLevelPage>(),
            AtVictory());
    }
}

/// <summary>Who they are, and one of them who is hungry.</summary>
public sealed class CharactersTutorial : TowerStep
{
    protected override async Task ShowTutorialTask()
    {
        if (Owned(CharacterId) is not { XPLevel: 0 }) return;
        // His item is looked up only after the page reports itself ready and the introduction has
        // been heard.
        await ComeTo<CharactersPage>(static page => page.IsReady);
        await Tell(CharacterId, DynamicTexts.GetText("Tutorial_Characters_Intro"));
        await Lead(static () => IsAt(UIViewName.UpgradePage), At<CharactersPage>(page => page.GetCharacterItem(CharacterId)?.SelectButton));
    }
}

using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Core;
using Newtonsoft.Json;

namespace Cowbell.Game.Tutorial.Lessons;

/// <summary>Somebody whose shards the player has won joins. The next battle needs him.</summary>
public sealed class UnlockCharacterTutorial : TutorialBase
{
    [JsonProperty] private readonly string _characterId = "Dog";

    protected override Task ShowTutorialTask() => LetIn(CharacterCollection.Instance.GetCharacter(_characterId) ?? throw new InvalidDataException($"The lessons need {_characterId}."));
}

/// <summary>The card that wants a full bell. Whoever has found it out by himself plays on as he likes.</summary>
public sealed class AngerTutorial : BattleStep
{
    [JsonProperty] private readonly string _characterId = "Onagar";

    public override bool KeepsInBattle => !IsKnown && base.KeepsInBattle;

    private static bool IsKnown => UserProfile.Instance.IsTutorialViewed(TutorialType.BellCard);

    protected override async Task WaitBeforeShowTask()
    {
        if (IsKnown) return;
        // The card is in the hand only while it is his turn.
        await Until(view => IsKnown || IsPlayersMove(view) && view.UIController.IsPlayerAngerReady && FindCard(view) is not null);
    }

    protected override async Task ShowTutorialTask()
    {
        if (Battle is not { } view) return;
        try
        {
            if (IsKnown) return;
            view.UIController.SetAngerTutorialMode(true);
            await PlayCard(FindCard(view), DynamicTexts.GetText("Tutorial_AngerDialog"), isChoice: true);
        }
        finally
        {
            if (view.Alive()) view.UIController.SetAngerTutorialMode(false);
        }
    }

    private GameplayCard2? FindCard(GameplayView view) => CharacterCollection.Instance.GetCharacter(_characterId) is { } character ? view.GetCard(character.Cards[^1].Id) : null;
}

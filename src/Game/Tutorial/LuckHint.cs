using Cowbell.Game.BattleAnimation;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;
using SkiaSharp;

namespace Cowbell.Game.Tutorial;

/// <summary>
/// Whoever sees a blow dodged or blocked for the first time takes his card for broken. So the battle stands still once for each, and one line
/// tells what the word on the field means.
/// </summary>
public static class LuckHint
{
    /// <summary>Seconds until the word has sprung open, and how long it is read by somebody who doesn't tap.</summary>
    private const double Springs = 0.35, Reading = 7;

    /// <param name="message">What the rules have said about him.</param>
    /// <param name="word">The same as it stands on the field.</param>
    /// <param name="isSure">It was no luck: he had something that one could see.</param>
    public static void TellOnce(GameplayCharacter character, string message, string word, bool isSure)
    {
        var view = character.View;
        var (id, words) = message switch
        {
            "DodgeToast" when isSure => (TutorialType.FeatherHint, DynamicTexts.GetText("Feather_Hint")),
            "DodgeToast" => (TutorialType.DodgeHint, DynamicTexts.GetText("Dodge_Hint")),
            "BlockToast" => (TutorialType.BlockHint, DynamicTexts.GetText("Block_Hint")),
            _ => default,
        };
        if (words is null || view.IsOnline || !view.Kind.Counts(view.GameplayData) || view.IsAutoPlay(view.PlayerId) || !TutorialCollection.Instance.ShowTutorials
            || UserProfile.Instance.IsTutorialViewed(id) || TutorialController.TryGetInstance is { IsTutorialActive: true }) return;
        // Of two at once the other one is told another time.
        if (view.TutorialController.IsExplaining) return;
        Tell(character, word, id, words).Go();
    }

    private static async Task Tell(GameplayCharacter character, string word, int id, string words)
    {
        var view = character.View;
        view.TutorialController.IsExplaining = true;
        try
        {
            await Clock.Game.Delay(Springs, view.Lifetime);
            if (character.Hud.FindWord(word) is not { } sign) return;
            TutorialController.Instance.SetViewed(id);
            await PointAt(sign, words, character);
        }
        finally { view.TutorialController.IsExplaining = false; }
    }

    // The number below belongs to the word: the bubble keeps off both.
    private static SKRect FindWords(GameplayCharacter character, Element sign) =>
        character.View.Said.Where(text => text.Hud == character.Hud && text.Stays).Select(static text => text.PlaceAt(text.Lift)).Aggregate(BattleWords.FrameOf(sign), SKRect.Union);

    private static async Task PointAt(Element sign, string words, GameplayCharacter character)
    {
        var view = character.View;
        // Below somebody's feet there is room under the word, above a head beside it, unless that hides more.
        var isBelow = sign.Object.ScreenPlace.Y > view.Stage.Screen.Height / 2f;
        using var over = CancellationTokenSource.CreateLinkedTokenSource(view.Lifetime);
        using var pause = view.Pause();
        using var bubble = DialogController.Instance.ShowDialog(new DialogMessageData
        {
            Type = DialogType.MiniHintDialog, Message = words, ManualDispose = true, AsksForTap = true, Singleton = true, Target = sign.Object,
            IsBelow = isBelow, IsBeside = !isBelow, ReverseScale = DialogController.ShareOf(sign.Object) > 0.5f,
            Spares = [FindWords(character, sign), .. BattleWords.FindPlaces(view), character.PlaceOnScreen()],
        });
        // Whatever he opens meanwhile comes first.
        var covered = Frames.Until(() => view.UIController.IsCovered, over.Token).AsTask();
        try { await Task.WhenAny(HighlightController.Instance.WaitForTap(over.Token), Clock.Real.Delay(Reading, over.Token).AsTask(), covered); }
        finally { over.Cancel(); }
    }
}

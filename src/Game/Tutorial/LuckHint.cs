using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Characters;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Game.Tutorial;

/// <summary>
/// Whoever sees a blow dodged or blocked for the first time takes his card for broken. So the battle stands still once for each, and one line
/// tells what the word on the field means.
/// </summary>
public static class LuckHint
{
    /// <summary>Seconds until the word has sprung open, and how long it is read by somebody who doesn't tap.</summary>
    private const double Springs = 0.35, Reading = 7;

    /// <summary>The height of the number below a word about it.</summary>
    private const float Number = 62;

    /// <summary>So far into the window reaches, at either end, the panel with the name and health of whoever it is about.</summary>
    private const float Corner = 420;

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
            await PointAt(sign, words, view);
        }
        finally { view.TutorialController.IsExplaining = false; }
    }

    private static async Task PointAt(Element sign, string words, GameplayView view)
    {
        // Below somebody's feet there is room under the word, above a head beside it: whoever it is about stays in sight.
        var (place, share) = (sign.Object.ScreenPlace, DialogController.ShareOf(sign.Object));
        var isRight = share > 0.5f;
        var isBelow = place.Y > view.Stage.Screen.Height / 2f;
        // How much was blocked stands above what was left of the blow.
        var number = sign.Object.Parent?.Get<FloatingText>() is { Explains: true } ? Number : 0;
        var aside = Math.Max(0, Corner + CharacterDialogPanel.Tail - Math.Min(share, 1 - share) * view.Stage.Screen.Width / Canvas.ScaleOf(view.Stage.Screen));
        using var over = CancellationTokenSource.CreateLinkedTokenSource(view.Lifetime);
        using var pause = view.Pause();
        using var bubble = DialogController.Instance.ShowDialog(new DialogMessageData
        {
            Type = DialogType.MiniHintDialog, Message = words, ManualDispose = true, AsksForTap = true, Singleton = true, Target = sign.Object,
            Position = isBelow ? new(isRight ? -aside : aside, sign.Size.Y / 2 + number) : new(isRight ? -sign.Size.X / 2 : sign.Size.X / 2, 0), IsBelow = isBelow, IsBeside = !isBelow, ReverseScale = isRight,
        });
        // Whatever he opens meanwhile comes first.
        var covered = Frames.Until(() => view.UIController.IsCovered, over.Token).AsTask();
        try { await Task.WhenAny(HighlightController.Instance.WaitForTap(over.Token), Clock.Real.Delay(Reading, over.Token).AsTask(), covered); }
        finally { over.Cancel(); }
    }
}

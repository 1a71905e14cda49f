/*
 * Puts one kind of talk before a village yard: a lesson, a line of the story, or two speakers with
 * bubbles. Build first supplies the texts and the catalogue, replaces the DialogController, and
 * sets up camera and location; then the variant's prefix picks one of three ways, of which the
 * first two return early. Lessons go through TellAsync, the rest through ShowDialog.
 */
using System.Numerics;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Game.Tutorial.Highlight;

namespace Cowbell.Workshop.Gallery;

/// <summary>What people say: a line of the story from either side, and bubbles over somebody's head.</summary>
internal sealed class DialogScene : GalleryScene
{
    public override string Name => "dialogs";

    public override IReadOnlyList<string> Variants => ["story", "story-right", "story-compact", "bubbles", "lesson", "lesson-right", "lesson-line", "lesson-bubble"];

    public override void Build(SceneObject place, string variant)
    {
        GameContext.Instance.Put(GalleryStage.Content.Texts);
        GameContext.Instance.Put(GalleryStage.Content.Catalogue);
        // Those that an earlier scene has left behind would stay in the one that comes next.
        DialogController.TryGetInstance?.Object.Destroy();
        // Created after the old one is destroyed, and below the place, so it belongs to this
        // scene.
        var dialogs = new SceneObject("dialogs", place).Add<DialogController>();
        var world = new SceneObject("world", place);
        world.Add<Camera>().Stand(LocationData.Find("village-yard").Battle!);
        new SceneObject("location", world).Add(new Location { Place = LocationData.Find("village-yard"), Still = 1.1f });
        if (variant.StartsWith("lesson", StringComparison.Ordinal))
        {
            // TellAsync is started and not awaited, so Build does not wait for the lesson to end.
            // Only lesson-right has Goat and the mirrored layout; the others let Boss speak.
            dialogs.TellAsync(new DialogMessageData
            {
                Type = variant == "lesson-bubble" ? DialogType.TutorialBubbleDialog : DialogType.TutorialStoryDialog, CharacterId = variant == "lesson-right" ? "Goat" : "Boss",
                ReverseScale = variant == "lesson-right", UseCompactStoryLayout = variant == "lesson-line", Message = DynamicTexts.GetText("GearUpgrade_Tutorial1"),
            }, default).Go();
            return;
        }
        if (variant != "bubbles")
        {
            dialogs.ShowDialog(new DialogMessageData
            {
                Type = DialogType.StoryDialog, CharacterId = variant == "story-right" ? "WolfChief" : "Boss", ManualDispose = true, AsksForTap = true, HighlightBackground = true,
                ReverseScale = variant == "story-right", UseCompactStoryLayout = variant == "story-compact", Message = DynamicTexts.GetText("FirstBattleLossDialog"),
            });
            // Reached by the three story variants alone, after their dialog is shown.
            HighlightController.Instance.SetSkipPanelActive(true);
            return;
        }
        Speak(new Vector2(700, 900), "Onagar", "FirstBattleLossDialog", left: false);
        Speak(new Vector2(1700, 900), "Wolf", "Campaign1_Level-1_After1", left: true);

        // Stands a talking figure on the given feet and hangs a bubble on its mouth. A speaker who
        // looks left is mirrored by a negative horizontal scale, and his bubble is reversed with
        // him; he is also the one whose bubble asks for a tap.
        void Speak(Vector2 feet, string who, string line, bool left)
        {
            var speaker = new SceneObject(who, world) { Position = feet, Scale = new Vector2(left ? -0.6f : 0.6f, 0.6f) };
            speaker.Add(new Figure { Character = who }).Begin("Talk");
            // The target is a child of the speaker, so it shares his scale and mirroring: 30 and
            // -560 at 0.6 put Onagar's bubble at (718, 564) and the Wolf's at (1682, 564).
            dialogs.ShowDialog(new DialogMessageData
            {
                Target = new SceneObject("mouth", speaker) { Position = new Vector2(30, -560) }, ReverseScale = left, ManualDispose = true, AsksForTap = left, Message = DynamicTexts.Read(line),
            });
        }
    }
}

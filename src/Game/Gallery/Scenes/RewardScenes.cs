/*
 * Opens a prize popup over the home HUD. A table maps each variant to an action that navigates to
 * a popup with its data, and the table's keys serve as the list of variants, so a new entry shows
 * up there by itself. Build makes the HUD first and runs the action last.
 */
using Cowbell.Game.App;
using Cowbell.Rules.Economy;

namespace Cowbell.Game.Gallery;

/// <summary>The popups that hand out prizes, over the page from which they come.</summary>
internal sealed class RewardScenes : GalleryScene
{
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["levelup"] = () => LevelUp(4),
        ["levelup-high"] = () => LevelUp(99),
        ["levelup-empty"] = () =>
        {
            // This changes the shared definitions, for all levels and not just for level 1, and
            // has to be done before the popup is opened.
            foreach (var level in Rules.Definitions.UpgradeDefinition.Instance.LevelUpgrades) level!.Rewards = null;
            LevelUp(1);
        },
        ["character-ready"] = () => CharacterReady("Fox"),
        ["character-ready-long"] = () => CharacterReady("Kuala"),
    };

    public override string Name => "rewards";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 4.5;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "home");
        _scenes[variant]();
    }

    private static void LevelUp(int level) => NavigationController.Instance.NavigateToView(UIViewName.LevelUpPopUp, level);

    private static void CharacterReady(string id) =>
        NavigationController.Instance.NavigateToView(UIViewName.CharacterUnlockedPopUp, Rules.Definitions.CharacterCollection.Instance.GetCharacter(id));
}

/*
 * Puts the player's wallet and characters into the state a variant needs, then opens the event
 * home page or the stages of the first season. The state has to be set before the navigation.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Gallery;

/// <summary>The seasons of events and their stages.</summary>
internal sealed class EventScene : GalleryScene
{
    public override string Name => "events";

    public override IReadOnlyList<string> Variants => ["seasons", "new", "none", "stages", "stages-closed", "stages-won"];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        foreach (var friend in (string[])["Onagar", "Dog", "Goat", "Fox"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
        var seasons = EventLevelCollection.Instance.Seasons;
        if (variant is "seasons" or "stages" or "stages-won") UserWallet.Instance[LevelCollection.Instance.GetCampaign(0)!.LevelId] = 12;
        if (variant == "seasons") UserWallet.Instance[seasons[1].LevelId] = seasons[1].Levels!.Count;
        if (!variant.StartsWith("stages", StringComparison.Ordinal))
        {
            // All scenes share the content.
            var usual = seasons.ToArray();
            // This empties the collection's own list, so the copy must go back in as soon as the
            // navigation returns, or later scenes would find no seasons.
            if (variant == "none") seasons.Clear();
            NavigationController.Instance.NavigateToView(UIViewName.EventHomePage);
            if (variant == "none") seasons.AddRange(usual);
            return;
        }
        // "stages-closed" gets 0 here, and it is also left out above where the campaign count
        // becomes 12.
        UserWallet.Instance[seasons[0].LevelId] = variant switch { "stages" => 2, "stages-won" => seasons[0].Levels!.Count, _ => 0 };
        NavigationController.Instance.NavigateToView(UIViewName.EventStagePage, seasons[0]);
    }
}

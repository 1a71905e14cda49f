/*
 * Opens the home page of events or the stages of one season, after writing into the shared wallet
 * how many levels are won. A season, a campaign and a challenge each keep that number under their
 * LevelId, so progress is set by assigning a count. The running season is fetched before the list
 * may be emptied, and the wallet is filled before navigation.
 */
using Cowbell.Rules.Levels;

namespace Cowbell.Workshop.Gallery;

/// <summary>The seasons of events and their stages.</summary>
internal sealed class EventScene : GalleryScene
{
    public override string Name => "events";

    public override IReadOnlyList<string> Variants => ["seasons", "seasons-won", "new", "none", "stages", "stages-closed", "stages-won", "end-Yalda", "end-Sadeh", "end-Nowruz", "end-Golab", "end-Angur", "end-Mehregan"];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        foreach (var friend in (string[])["Onagar", "Dog", "Goat", "Fox"]) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: true);
        var seasons = EventLevelCollection.Instance.Seasons;
        // Sets 12 won levels of the first campaign. The variants new, none and stages-closed go
        // without.
        if (variant is "seasons" or "seasons-won" or "stages" or "stages-won") UserWallet.Instance[LevelCollection.Instance.GetCampaign(0)!.LevelId] = 12;
        var season = EventLevelCollection.Instance.Running.First();
        if (variant == "seasons-won") UserWallet.Instance[season.LevelId] = season.Levels!.Count;
        if (variant.StartsWith("end-", StringComparison.Ordinal))
        {
            // Takes the season from the variant: end-Yalda asks for Yalda. An unknown one gives
            // null and fails on the next line.
            season = EventLevelCollection.Instance.GetSeason(variant["end-".Length..])!;
            UserWallet.Instance[season.LevelId] = season.Levels!.Count;
            // Here the challenges count as finished too, not only the season.
            foreach (var challenge in ChallengeCollection.Instance.Challenges!) UserWallet.Instance[challenge.LevelId] = challenge.Levels!.Count;
            NavigationController.Instance.NavigateToView(UIViewName.EventStagePage, season);
            return;
        }
        if (!variant.StartsWith("stages", StringComparison.Ordinal))
        {
            // All scenes share the content.
            var usual = seasons.ToArray();
            if (variant == "none") seasons.Clear();
            // The list is empty only while the page opens. Clear empties the shared list itself,
            // hence the copy in an array beforehand.
            NavigationController.Instance.NavigateToView(UIViewName.EventHomePage);
            if (variant == "none") seasons.AddRange(usual);
            return;
        }
        // Stages has 2 levels won, stages-won the whole season, and stages-closed none.
        UserWallet.Instance[season.LevelId] = variant switch { "stages" => 2, "stages-won" => season.Levels!.Count, _ => 0 };
        NavigationController.Instance.NavigateToView(UIViewName.EventStagePage, season);
    }
}

/*
 * Opens a campaign's chapter page with a chosen number of levels already won. Each variant maps to
 * a call of Chapter, which writes progress and stars before it navigates, so the page finds them
 * in place.
 */
using Cowbell.Game.App;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Levels;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;

namespace Cowbell.Game.Gallery;

/// <summary>The way through the tales, with little and with much behind one.</summary>
internal sealed class LevelPagesScene : GalleryScene
{
    /// <summary>
    /// The keys are also the list of variants, so a new entry here is all that a new scene needs.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["chapter"] = static () => Chapter(4),
        ["chapter-first"] = static () => Chapter(0),
        ["chapter-second"] = static () => Chapter(12),
        ["chapter-locked"] = static () => Chapter(0, "Campaign2"),
    };

    public override string Name => "levels";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 3;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        // Nothing else to celebrate.
        UserWallet.Instance[BankItemId.ViewedProfileLevel] = 99;
        _scenes[variant]();
    }

    /// <param name="won">How many levels are behind the player.</param>
    private static void Chapter(int won, string id = "Campaign1")
    {
        var campaign = LevelCollection.Instance.GetCampaign(id)!;
        UserWallet.Instance[campaign.LevelId] = won;
        // Stars go round as 2, 3, 1, so with three or more levels won each count appears; with
        // none won the loop does nothing.
        for (var level = 0; level < won; level++) UserProfile.Instance.SetLevelStarCount(id, level, 1 + (level + 1) % 3);
        NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, campaign);
    }
}

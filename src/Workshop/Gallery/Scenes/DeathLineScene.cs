/*
 * Prepares the shared DeathLine state of the player and then opens either the page of the day or
 * the stage for choosing the team. Animals come first, then the team, then the dealt levels with
 * the progress in them, because later steps read what earlier ones have set. Storage and a sample
 * connection are in place before any of it.
 */
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.DeathLine;
using Cowbell.Game.Pages.LineUp;
using Cowbell.Rules.Levels;

namespace Cowbell.Workshop.Gallery;

/// <summary>The train of the day before it leaves, on its way, and when the day is over; and the stage on which its team is put together.</summary>
internal sealed class DeathLineScene : GalleryScene
{
    public override string Name => "death-line";

    public override IReadOnlyList<string> Variants => ["new", "team", "stop", "later-stop", "over", "won", "line-up", "line-up-empty"];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        new HudScene().Build(place, "page");
        StorageApi.Install();
        GameContext.Instance.Put<IConnection>(new SampleConnection(new StorageObjectResponse()));
        string[] names = ["Onagar", "Dog", "Goat", "Fox", "Sheep", "Cow"];
        // Cow is the one added without userInteracted, and is never in the team, which takes the
        // first four or five names.
        foreach (var friend in names) UserCharacterCollection.Instance.AddCharacter(friend, userInteracted: friend != "Cow");
        foreach (var friend in UserCharacterCollection.Instance.Characters!) friend.XP = 900;
        UserWallet.Instance["Fox_Shard"] = UserWallet.Instance["Monkey_Shard"] = 200;

        var line = UserDeathLine.Instance;
        List<CharacterPointerId> team = [.. names.Take(variant == "line-up" ? 4 : 5).Select(static (name, index) => new CharacterPointerId { SlotId = index + 1, CharacterId = name })];
        if (variant is not ("new" or "line-up-empty")) line.SetUserCharacters(team);
        if (variant.StartsWith("line-up", StringComparison.Ordinal))
        {
            NavigationController.Instance.NavigateToView(UIViewName.SelectCharacterPage, new SelectCharacterData { Characters = line.Characters, Source = SelectCharacterSource.DeathLine });
            return;
        }
        if (variant is not ("new" or "team"))
        {
            // Dealt only after the team and XP are set, and with the same last argument on each
            // run. The next lines need the levels, as their count marks the end of the way.
            line.Levels = DeathLineDay.Deal(Catalogue.Instance.DeathLineDefinition, UserCharacterCollection.Instance.Characters, UserCharacterCollection.Instance.Characters, new(5));
            line.LastPlayTS = DateTimePro.UnixNow;
            // A current level equal to the count lies one past the last index, so nothing is left
            // to play; otherwise index 2 is current. Only over sets the time of losing.
            line.SetCurrentLevel(variant == "won" ? line.Levels.Count : 2, setLoseTime: variant == "over");
        }
        NavigationController.Instance.NavigateToView(UIViewName.DeathLinePage);
        // Has to follow the navigation, which creates the page whose stops are searched. Index 4
        // lies beyond the current 2.
        if (variant == "later-stop") DeathLinePage.Instance!.Object.All<DeathLineRoadMapItem>().First(static stop => stop.Index == 4).SelectItem();
    }
}

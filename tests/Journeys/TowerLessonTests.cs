using Cowbell.Game.App;
using Cowbell.Game.Pages.Tower;
using Cowbell.Rules.Content;
using Cowbell.Rules.Player;
using Newtonsoft.Json.Linq;
using static Cowbell.Journeys.Tests.Learner;

namespace Cowbell.Journeys.Tests;

/// <summary>A new player whose server has chosen the game's earlier home.</summary>
public sealed class TowerLessonTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-tower-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void From_the_first_battle_he_is_led_through_the_line_up_into_the_tower()
    {
        using var game = new ConnectedGame(_folder.FullName, learns: true, content: ChooseTower());
        game.Start();
        Follow(game, static () => UserProfile.Instance.IsTutorialViewed(102));
        Assert.Equal(["Dog 1", "Onagar 2"], game.Ask(static () => UserProfile.Instance.GetGroupCharacters(TowerTrack.Campaign.Id)!.OrderBy(static one => one.SlotId).Select(static one => $"{one.CharacterId} {one.SlotId}")));
    }

    /// <summary>The written content, but for the page that players come home to.</summary>
    private string ChooseTower()
    {
        var folder = _folder.CreateSubdirectory("content");
        foreach (var entry in Directory.EnumerateFileSystemEntries(ContentFolder.Written))
            if (Path.GetFileName(entry) != "definitions") Directory.CreateSymbolicLink(Path.Combine(folder.FullName, Path.GetFileName(entry)), entry);
        var definitions = folder.CreateSubdirectory("definitions");
        foreach (var entry in Directory.EnumerateFileSystemEntries(Path.Combine(ContentFolder.Written, "definitions")))
            if (Path.GetFileName(entry) != "game_configs.json") Directory.CreateSymbolicLink(Path.Combine(definitions.FullName, Path.GetFileName(entry)), entry);
        var configs = JObject.Parse(File.ReadAllText(Path.Combine(ContentFolder.Written, "definitions", "game_configs.json")));
        configs["ChosenPages"]!["HomePage"] = nameof(HomePageOld);
        configs["Version"] = 1 + (int)configs["Version"]!;
        File.WriteAllText(Path.Combine(definitions.FullName, "game_configs.json"), configs.ToString());
        return folder.FullName;
    }
}

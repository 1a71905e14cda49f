using Cowbell.Game.App;
using Cowbell.Game.Pages.Home;
using Cowbell.Game.Services;
using Cowbell.Server;

namespace Cowbell.Journeys.Tests;

/// <summary>A game and its server are of different ages. Two animals who aren't out yet show themselves at home: their pictures come from a newer one.</summary>
public sealed class GuestTests : IDisposable
{
    private const string Label = "FutureCharacters", Guest = "Newcomer";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-guests-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>An installed game meets a server with an animal of which it has never heard. It fetches him once.</summary>
    [Fact]
    public async Task A_newer_server_brings_its_guests_along()
    {
        var content = Path.Combine(_folder.FullName, "newer");
        Invite(content);
        using var server = await ServerProcess.Start(ConnectedGame.ServerOf(_folder.FullName), "--content", Path.Combine(content, "written"));
        foreach (var isFirst in (bool[])[true, false])
        {
            using var game = new ConnectedGame(_folder.FullName, server.Port);
            var fetched = 0L;
            game.Ask(() => { CharacterPreviewController.Instance.Changed += () => fetched = Math.Max(fetched, CharacterPreviewController.Instance.DownloadedBytes); return true; });
            game.Start();
            game.Until(() => HomePage.Instance is { } home && home.Object.All<CharacterPreviewSlot>().Any(slot => slot.Object.Find("guest") is not null));
            Assert.Equal(isFirst, fetched > 0);
            Assert.DoesNotContain(game.Ask(() => Bestiary.Default.Problems.ToList()), problem => $"{problem}".Contains(Guest, StringComparison.Ordinal));
            Assert.True(PictureIndex.Default.Has($"characters/{Guest}/head"));
        }
    }

    /// <summary>A friend has an older game, in which one of the animals isn't there yet.</summary>
    [Fact]
    public void An_older_server_keeps_nobody_out()
    {
        var content = Path.Combine(_folder.FullName, "older");
        CopyContent(content);
        File.Delete(Path.Combine(content, "written/definitions/characters/Ibis.json"));
        using var game = new ConnectedGame(_folder.FullName, content: Path.Combine(content, "written"));
        game.Start();
        game.Until(() => HomePage.Instance is not null);
    }

    /// <summary>Content like ours, with a goat who calls himself otherwise.</summary>
    private static void Invite(string folder)
    {
        CopyContent(folder);
        var definition = Path.Combine(folder, "written/definitions/character_preview_definition.json");
        File.WriteAllText(definition, $$"""{"IsEnabled": true, "PackLabel": "{{Label}}", "LeftPrefabAddress": "previews/{{Guest}}", "RightPrefabAddress": "", "LeftCharacterId": "{{Guest}}", "Version": 99}""");

        var goat = Path.Combine(ContentFolder.Baked, "pictures/characters/Goat");
        Write($"characters/{Guest}.body", File.ReadAllBytes(Path.Combine(ContentFolder.Baked, "characters/Goat.body")));
        Write($"pictures/characters/{Guest}.pack", File.ReadAllBytes(goat + ".pack"));
        Write($"pictures/characters/{Guest}.entries", System.Text.Encoding.UTF8.GetBytes(File.ReadAllText(goat + ".entries").Replace("Goat", Guest, StringComparison.Ordinal)));
        Write($"written/views/previews/{Guest}.xml", System.Text.Encoding.UTF8.GetBytes($"""<Box size="220 260"><Box name="guest" with="Figure" Figure.Character="{Guest}"/></Box>"""));
        string[] pack = [$"characters/{Guest}.body", $"pictures/characters/{Guest}.pack", $"pictures/characters/{Guest}.entries", $"written/views/previews/{Guest}.xml"];
        File.WriteAllLines(Path.Combine(folder, "catalog.txt"), pack.Select(file => $"{file}\t0\t{Label}"));

        void Write(string name, byte[] bytes) => GuestTests.Write(folder, name, bytes);
    }

    private static void CopyContent(string folder)
    {
        foreach (var part in (string[])["definitions", "texts"])
            foreach (var file in Directory.EnumerateFiles(Path.Combine(ContentFolder.Written, part), "*", SearchOption.AllDirectories))
                Write(folder, $"written/{Path.GetRelativePath(ContentFolder.Written, file)}", File.ReadAllBytes(file));
    }

    private static void Write(string folder, string name, byte[] bytes)
    {
        var path = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }
}

/*
 * Checks which files of the content catalog must be present before the game starts. The test
 * writes one real file and a catalog of three, then starts the download in a stage and looks at
 * its progress or its error.
 */
using Cowbell.Game.Core;

namespace Cowbell.Game.Tests.Core;

public sealed class StartupDownloadTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("cowbell").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    // What is here needs nothing, what is not out yet isn't asked for, what is lost is an error.
    [InlineData("", "0 of 0", null)]
    [InlineData("previews", null, "'written/views/Fox.xml'")]
    public async Task Only_what_is_needed_must_be_there(string preview, string? progress, string? lost)
    {
        Directory.CreateDirectory(Path.Combine(_folder, "written", "views"));
        File.WriteAllText(Path.Combine(_folder, "written", "views", "Cow.xml"), "<Box/>");
        var missing = preview.Length == 0 ? "FutureCharacters" : "";
        // Each row holds a path, a size and labels, parted by tabs. Cow is on the disk, the others
        // are not. In the first case Fox is labelled FutureCharacters and left alone, so the count
        // is "0 of 0"; in the second it has no label and is required.
        File.WriteAllLines(Path.Combine(_folder, "catalog.txt"), ["written/views/Cow.xml\t6\t", $"written/views/Fox.xml\t7\t{missing}", "written/views/Ibis.xml\t9\tpreviews FutureCharacters"]);

        using var stage = new Stage();
        var told = new List<string>();
        Task download;
        using (stage.Enter())
            download = StartupAddressableDownloader.DownloadAsync(new ContentDelivery(new ContentCatalog(_folder)), preview, (done, all) => told.Add($"{done} of {all}"), CancellationToken.None);
        // Moves the stage on before the await, since the download was started inside it.
        stage.Advance(0.2);
        if (lost is null)
        {
            await download;
            Assert.Equal(progress, Assert.Single(told));
        }
        else Assert.Contains(lost, (await Assert.ThrowsAsync<FileNotFoundException>(() => download)).Message);
    }
}

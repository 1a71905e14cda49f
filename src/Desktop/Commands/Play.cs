using System.Runtime;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Core.Battles;
using Cowbell.Game.Services;
using Cowbell.Rules.Content;
using Cowbell.Rules.Texts;
using Cowbell.Server.Web;

namespace Cowbell.Desktop.Commands;

/// <summary>The game, as a player starts it.</summary>
internal sealed class Play : Command
{
    public override string Name => "";

    public override string About => "[--profile NAME] [--size 1280x720] [--times] [--join INVITATION] [--replay FILE]  plays; --join on the server of a friend, in a profile of its own; --times tells where the start's time goes, --replay opens with a saved battle";

    /// <summary>More than the start needs: until the first page is there, nobody stops to clean up.</summary>
    private const long StartMemory = 96 << 20;

    public override int Run(string[] args)
    {
        Window.SaveMemory();
        GC.TryStartNoGCRegion(StartMemory);
        var options = new Options(args);
        var times = new StartTimes(options.Has("times"));
        string[] server = options.Get("join", "") is { Length: > 0 } friend ? ["--join", $"{Invitation.Parse(friend)}"] : ["--lessons"];
        var profile = options.Get("profile", ProfileFolder.Usual);
        var folder = ProfileFolder.Of(profile);
        using var hold = new ProfileHold(folder);
        // Opening the window takes a while in which this thread only waits for the system.
        PageContent? pages = null;
        var reading = Task.Run(Read);
        var stage = new Stage { Dice = new() };
        // A page that fails is told in the log; the game goes on.
        stage.Failed += error =>
        {
            stage.Log(error.ToString());
            AnalyticsManager.SendError(error.GetType().Name, error.ToString());
        };
        // It gets ready while the window opens.
        using (stage.Enter()) LocalServer.Start(ProfileFolder.ServerOf(profile), hold.Taken, server);
        using var window = new Window(stage, "زنگوله", options.Size("size"));
        times.Note("window");

        MainSceneManager start;
        using (stage.Enter())
        {
            start = new MainSceneManager(folder, () => reading.IsFaulted ? reading = Task.Run(Read) : reading, () => pages);
            start.Done += times.Note;
            new SceneObject("start", stage.Root).Add(start);
        }
        window.Run(() => start.IsReady || start.Trouble is not null);
        times.Note("seen");
        times.End();
        if (GCSettings.LatencyMode == GCLatencyMode.NoGCRegion) GC.EndNoGCRegion();
        using (reading.IsCompletedSuccessfully ? new Rehearsal(reading.Result) : null) window.Run();
        return start.Trouble is null ? 0 : 1;

        GameContent Read()
        {
            hold.Take();
            if (options.Get("replay", "") is { Length: > 0 } log) ReplayStart.Ask(new Preferences(folder), log);
            GameContent? content = null;
            var templates = Task.Run(() => PageContent.Read(ContentFolder.Written, Language.Persian, key => content!.GetLabel(key)));
            content = ReadContent();
            pages = templates.GetAwaiter().GetResult();
            return content;
        }
    }

    private static GameContent ReadContent()
    {
        // The first text and the list of pictures take as long as the rest, so they come beside it.
        var letters = Task.Run(() => new Typesetter().Set("زنگوله 12", new TextStyle()));
        var pictures = Task.Run(() => PictureIndex.Default);
        var content = OpenContent();
        Task.WaitAll(letters, pictures);
        return content;
    }
}

/*
 * Checks a tale's picture over real HTTP on the local machine. Serve answers the first request
 * with an error and the second with a small picture, while the test shows a campaign item in a
 * shell, waits for the offer to try again, taps it and measures what was loaded. The shell closes
 * before the server stops, and the list of requested paths is read only when Serve has ended.
 */
using System.Net;
using Cowbell.Game.App;
using Cowbell.Game.Core;
using Cowbell.Game.Pages.Campaign;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;
using Cowbell.Rules.Levels;
using SkiaSharp;

namespace Cowbell.Game.Tests.Pages;

public sealed class NetPictureTests
{
    /// <summary>The whole way: a definition names the URL, a page shows it, a server serves it, at the second try.</summary>
    [Fact]
    public async Task A_tale_whose_picture_lies_in_the_net_shows_it_and_offers_another_try()
    {
        using var server = new HttpListener();
        var port = FreePort();
        server.Prefixes.Add($"http://127.0.0.1:{port}/");
        server.Start();
        var asked = new List<string>();
        var serving = Serve(server, asked);

        using (var shell = new Shell())
        {
            // Writing the tale out and reading it in again makes a copy, so the new icon doesn't
            // get into the shared collection.
            var tale = shell.Ask(() => Serialization.Deserialize<CampaignData>(Serialization.Serialize(LevelCollection.Instance.GetCampaign(0)!))!);
            tale.Icon = Serialization.Deserialize<ImageAsset>($$"""{"Type": "RemoteAsset", "URL": "http://127.0.0.1:{{port}}/tale.png"}""");
            CampaignItem item = null!;
            shell.Do(() =>
            {
                var canvas = new SceneObject("canvas", Stage.Current.Root) { DrawOrder = new DrawOrder((int)UILayer.Overlay) };
                canvas.Add<Canvas>();
                item = Stage.Current.Views.Make<CampaignItem>(canvas, made => made.SetItemData(tale));
            });
            shell.Until(() => shell.Seen("_retryPanel") is not null);
            shell.Tap("_btnRetry");
            // Both panels must be gone: right after the tap the retry panel may have vanished
            // while the picture is still loading.
            shell.Until(() => shell.Seen("_retryPanel") is null && shell.Seen("_loadingPanel") is null);
            Assert.Equal(7, shell.Ask(() => item.Object.Below<SpriteLoader>()!.Object.Find("_image")!.Get<Image>()!.Sprite!.Size.Width));
        }
        server.Stop();
        // Waiting here lets Serve finish and brings up any error that it met on its way.
        await serving;
        Assert.Equal(["/tale.png", "/tale.png"], asked);
    }

    private static async Task Serve(HttpListener server, List<string> asked)
    {
        // The width of 7 is what the test looks for in the end, to tell this picture from any
        // other.
        using var bitmap = new SKBitmap(7, 5);
        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        while (true)
        {
            HttpListenerContext call;
            // Stopping the listener breaks off the pending wait with one of these exceptions,
            // which is how the endless loop ends.
            try { call = await server.GetContextAsync(); }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { return; }
            asked.Add(call.Request.Url!.AbsolutePath);
            if (asked.Count == 1) call.Response.StatusCode = 503;
            else await call.Response.OutputStream.WriteAsync(png.ToArray());
            call.Response.Close();
        }
    }

    /// <summary>
    /// Port 0 lets the system pick a free one. The probe is closed on return, so that the HTTP
    /// listener can take the port.
    /// </summary>
    private static int FreePort()
    {
        using var probe = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }
}

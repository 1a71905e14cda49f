/*
 * Checks how pictures get from a definition to the screen: ImageAsset is read from JSON,
 * ImageProvider downloads and keeps files, AssetCollection maps ids to the game's own pictures,
 * and SpriteLoader shows the result or a retry button. The constructor puts the providers into the
 * stage's context before it makes the loader from its template. Net stands in for the network and
 * answers by address, so a test can let a download fail and then succeed. Seen and Sprite read
 * what the loader's panels show at the moment.
 */
using System.Net;
using Cowbell.Game.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;
using Newtonsoft.Json;
using SkiaSharp;

namespace Cowbell.Game.Tests.Core;

public sealed class ImageLoaderTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("cowbell-images-");
    private readonly Net _net = new();
    private readonly Headless _host = new();
    private readonly SpriteLoader _loader;

    public ImageLoaderTests()
    {
        using var _ = _stage.Enter();
        _stage.Views = new Views(Path.Combine(ContentFolder.Baked, "written", "views"), "fa", key => null, typeof(SpriteLoader).Assembly);
        GameContext.Instance.Put(new ImageProvider(_folder.FullName, new HttpClient(_net)));
        GameContext.Instance.Put(new AssetCollection(new Dictionary<string, string> { ["Bell"] = "icons/gears/bell-1" }));
        var canvas = new SceneObject("canvas", _stage.Root);
        canvas.Add<Canvas>();
        _loader = _stage.Views.Make<SpriteLoader>(canvas);
    }

    private Stage _stage => _host.Stage;

    public void Dispose()
    {
        // The host and its stage end before the folder that the image provider writes to is
        // deleted.
        _host.Dispose();
        _folder.Delete(recursive: true);
    }

    /// <summary>What a player sees of the loader.</summary>
    private string Seen => string.Join(' ', new[] { "_loadingPanel", "_retryPanel", "_image" }.Where(name => _loader.Object.Find(name)!.Active));

    /// <summary>
    /// One advance has to be enough for the task to finish; if it isn't, the test fails here
    /// instead of hanging.
    /// </summary>
    private T Play<T>(Task<T> task)
    {
        _stage.Advance(0.1);
        return task.IsCompleted ? task.GetAwaiter().GetResult() : throw new InvalidOperationException("It is not over.");
    }

    private Sprite? Sprite => _loader.Object.Find("_image")!.Get<Image>()!.Sprite;

    /// <summary>
    /// The type may be given as a name, a number or a number in quotes, and may come after the
    /// other members. Names are matched by case, so "localAsset" is unknown. A JSON null is no
    /// picture and no error.
    /// </summary>
    [Theory]
    [InlineData("""{"Type": "LocalAsset", "Id": "Bell"}""", typeof(LocalImageAsset), null)]
    [InlineData("""{"Type": 0, "Id": "Bell"}""", typeof(LocalImageAsset), null)]
    [InlineData("""{"URL": "http://a/b.png", "Type": "1"}""", typeof(RemoteImageAsset), null)]
    [InlineData("null", null, null)]
    [InlineData("""{"Id": "Bell"}""", null, "Missing 'Type' property.")]
    [InlineData("""{"Type": "localAsset"}""", null, "Unknown SpriteAssetType: localAsset")]
    public void A_definition_names_a_picture(string json, Type? type, string? error)
    {
        if (error is not null)
        {
            Assert.Equal(error, Assert.Throws<JsonSerializationException>(() => Serialization.Deserialize<ImageAsset>(json)).Message);
            return;
        }
        var asset = Serialization.Deserialize<ImageAsset>(json);
        Assert.Equal(type, asset?.GetType());
        // Compares the text of the asset with the text after one more round of reading and
        // writing, which shows a member lost on the way.
        if (asset is not null) Assert.Equal(Serialization.Serialize(asset), Serialization.Serialize(Serialization.Deserialize<ImageAsset>(Serialization.Serialize(asset))!));
    }

    [Fact]
    public void A_picture_of_the_game_is_shown_at_once_and_shared()
    {
        using var _ = _stage.Enter();
        Assert.True(Play(_loader.Load(new LocalImageAsset { Id = "Bell" }, default)));
        Assert.Equal(("_image", "icons/gears/bell-1"), (Seen, ((Picture)Sprite!).Address));
        // Asking the collection directly gives the very same object that the loader shows, so the
        // picture is not loaded twice.
        Assert.Same(Sprite, Play(AssetCollection.Instance.GetLocalImageAsset("Bell")!.LoadAsset(default)));

        // "Gong" is not in the collection. The load answers false instead of throwing, and the
        // retry panel lies over the image.
        Assert.False(Play(_loader.Load(new LocalImageAsset { Id = "Gong" }, default)));
        Assert.Equal("_retryPanel _image", Seen);
    }

    [Fact]
    public void A_failed_download_is_tried_again_by_the_button_and_kept_for_the_next_run()
    {
        using var _ = _stage.Enter();
        _net.Answers["http://a/b.png?v=1"] = HttpStatusCode.ServiceUnavailable;
        var first = _loader.Load(new RemoteImageAsset { URL = "http://a/b.png?v=1" }, default);
        // GetResult is asked for before the first load ends. It has to stay open through the
        // failure and complete only with the picture that the retry brings.
        var result = _loader.GetResult(default);
        Assert.Equal("_loadingPanel _image", Seen);
        Assert.Equal((false, "_retryPanel _image"), (Play(first), Seen));

        _net.Answers["http://a/b.png?v=1"] = HttpStatusCode.OK;
        _host.Tap("_btnRetry");
        _stage.Advance(0.1);
        // Net's pictures are 3 by 2, so a width of 3 shows that the sprite is the downloaded one.
        Assert.Equal(("_image", 3f), (Seen, Sprite!.Size.Width));
        Assert.Same(Sprite, Play(result));

        var next = new ImageProvider(_folder.FullName, new HttpClient(new Net()));
        Assert.True(Play(next.GetTexture("https://a/b.png?v=1", default)).IsSuccessful);
    }

    [Fact]
    public void A_template_can_name_a_picture_of_the_net()
    {
        using var _ = _stage.Enter();
        // The address is set while the loader is hidden. Showing it again starts the download,
        // without any call of Load.
        _loader.Object.Shown = false;
        _loader.Url = "http://a/b.png";
        _loader.Object.Shown = true;
        _stage.Advance(0.1);
        Assert.Equal(("_image", 3f), (Seen, Sprite!.Size.Width));
    }

    [Fact]
    public void Only_the_latest_load_counts()
    {
        using var _ = _stage.Enter();
        var (slow, quick) = (new TaskCompletionSource<Sprite?>(), new TaskCompletionSource<Sprite?>());
        // Both loads are under way before either has a picture, and the second call makes the
        // first one out of date.
        var (first, second) = (_loader.Load(slow.Task, default), _loader.Load(quick.Task, default));
        var latest = Pictures.Instance.Get("icons/gears/bell-2");
        quick.SetResult(latest);
        slow.SetResult(Pictures.Instance.Get("icons/gears/bell-3"));
        // The slow load ends last, yet it answers false and leaves the newer picture in place.
        Assert.Equal((false, true), (Play(first), Play(second)));
        Assert.Same(latest, Sprite);

        // Whoever wants no picture doesn't get the one before.
        var unwanted = new TaskCompletionSource<Sprite?>();
        var former = _loader.Load(unwanted.Task, default);
        // Loading nothing also counts as the latest load: it answers false, and the picture still
        // on its way must not appear when it arrives.
        Assert.False(Play(_loader.Load((ImageAsset?)null, default)));
        unwanted.SetResult(latest);
        Assert.Equal((false, false), (Play(former), Sprite == latest));

        var late = new TaskCompletionSource<Sprite?>();
        var third = _loader.Load(late.Task, default);
        // A loader destroyed during a load answers false when the picture comes, instead of
        // throwing.
        _loader.Object.Destroy();
        late.SetResult(latest);
        Assert.False(Play(third));
    }

    /// <summary>
    /// The cases are a server that never answers, bytes that are no picture, a text that is no
    /// address, and an address outside the net. For the third only the outcome is checked, not the
    /// message.
    /// </summary>
    [Theory]
    [InlineData("http://a/hangs", "No Progress Change")]
    [InlineData("http://a/text", "Texture is null")]
    [InlineData("nonsense", null)]
    [InlineData("file:///etc/hostname", "Expected the address of a picture in the net, found 'file:///etc/hostname'")]
    public void What_does_not_come_is_an_answer_with_a_clear_picture(string url, string? message)
    {
        using var _ = _stage.Enter();
        // Only what never comes is waited for so shortly: on a busy machine the others may take longer.
        var images = new ImageProvider(_folder.FullName, new HttpClient(_net)) { Patience = TimeSpan.FromSeconds(url.EndsWith("hangs", StringComparison.Ordinal) ? 0.2 : 5) };
        var answer = Play(images.GetSprite(url, default));
        // A failure is an answer with status 400 and a sprite 1 wide, so callers always have
        // something to draw and need not catch anything.
        Assert.Equal((false, 400, 1f), (answer.IsSuccessful, answer.StatusCode, answer.Result!.Size.Width));
        if (message is not null) Assert.Equal(message, answer.ErrorMessage);
    }

    [Fact]
    public void No_address_leads_out_of_the_folder_of_pictures()
    {
        using var _ = _stage.Enter();
        var inside = _folder.CreateSubdirectory("kept");
        Assert.True(Play(new ImageProvider(inside.FullName, new HttpClient(_net)).GetTexture("http://a/../..\\../escaped.png", default)).IsSuccessful);
        // The search begins one level above "kept". A file that got out beside it would have the
        // wrong directory, and one that got out further would leave nothing to find.
        Assert.Equal(inside.FullName, Assert.Single(_folder.GetFiles("*", SearchOption.AllDirectories)).DirectoryName);
    }

    /// <summary>
    /// Answers without a network. The end of the address chooses the behaviour: "hangs" waits until
    /// the request is cancelled, "text" sends three bytes that are no picture, anything else a
    /// small PNG. Answers sets the status for an exact address, with OK for the rest.
    /// </summary>
    private sealed class Net : HttpMessageHandler
    {
        public Dictionary<string, HttpStatusCode> Answers { get; } = [];

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var url = request.RequestUri!.OriginalString;
            if (url.EndsWith("hangs", StringComparison.Ordinal)) await new TaskCompletionSource().Task.WaitAsync(cancellationToken);
            using var bitmap = new SKBitmap(3, 2);
            using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
            return new HttpResponseMessage(Answers.GetValueOrDefault(url, HttpStatusCode.OK))
            {
                Content = new ByteArrayContent(url.EndsWith("text", StringComparison.Ordinal) ? [1, 2, 3] : png.ToArray()),
            };
        }
    }
}

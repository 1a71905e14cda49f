/*
 * Checks the loaders that turn an address into a shared asset. The constructor registers a
 * counting load and discard for Tune in the stage, so tests read from _loads and _discarded what
 * really happened behind the loaders. Every test enters that same stage before it touches a
 * loader, and Play moves the stage's time on before it reads a task.
 */
using Cowbell.Game.Core;
using Cowbell.Rules.Json;

namespace Cowbell.Game.Tests.Core;

public sealed class AddressableLoaderTests : IDisposable
{
    private readonly Stage _stage = new();
    private int _loads, _discarded;

    public AddressableLoaderTests()
    {
        using var _ = _stage.Enter();
        _stage.Views = new Views(ContentFolder.Written + "/views", "fa", key => null, typeof(SpriteLoader).Assembly);
        Assets.Instance.Register(address => { _loads++; return Outside.Run(() => Task.FromResult(new Tune(address))); }, tune => _discarded++);
    }

    private sealed record Tune(string Address);

    public void Dispose() => _stage.Dispose();

    [Fact]
    public void Everybody_gets_the_same_asset_and_a_copy_has_a_hold_of_its_own()
    {
        using var _ = _stage.Enter();
        using var loader = new AddressableAssetLoader<Tune>("sound/menu");
        var (first, second) = (loader.LoadAsset(default), loader.LoadAsset(default));
        // A token cancelled beforehand makes LoadAsset itself throw. Reading IsCompleted keeps the
        // lambda synchronous, so the exception is caught at the call and not inside a task.
        Assert.IsType<OperationCanceledException>(Record.Exception(() => loader.LoadAsset(new CancellationToken(true)).IsCompleted));
        using var impatient = new CancellationTokenSource();
        var third = loader.LoadAsset(impatient.Token);
        impatient.Cancel();
        _stage.Advance(0.1);
        Assert.Same(Play(first), Play(second));
        Assert.True(third.IsCanceled);
        // Three waits led to one load, and the one given up midway did not discard what the others
        // still hold.
        Assert.Equal((1, 0), (_loads, _discarded));
        loader.Dispose();
        Assert.Equal((1, 1), (_loads, _discarded));
        Assert.Equal("sound/menu", Play(loader.LoadAsset(default))!.Address);

        using var portrait = new AddressableSpriteLoader("characters/Fox/head");
        var copy = portrait.CreateCopy();
        Assert.Same(Play(portrait.LoadAsset(default)), Play(copy.LoadAsset(default)));
        // The copy lets go of its own hold only: the picture must stay alive for the loader it
        // came from.
        copy.Dispose();
        Assert.True(Play(portrait.LoadAsset(default))!.Alive);
    }

    [Fact]
    public void Records_name_assets_by_address_and_may_name_none()
    {
        using var _ = _stage.Enter();
        var loaders = Serialization.Deserialize<Dictionary<string, AddressableSpriteLoader>>("""{"Fox": {"AssetReference": "characters/Fox/head"}, "Nobody": {}}""")!;
        Assert.Equal((true, false), (loaders["Fox"].IsValid(), loaders["Nobody"].IsValid()));
        // A record without an address gives a loader that answers null instead of throwing.
        Assert.Null(Play(loaders["Nobody"].LoadAsset(default)));
        Assert.Contains("\"characters/Fox/head\"", Serialization.Serialize(loaders));
    }

    [Fact]
    public void A_template_gives_the_component_that_matters()
    {
        using var _ = _stage.Enter();
        var example = Play(new AddressableObjectLoader<SpriteLoader>("views/SpriteLoader").LoadAsset(default))!;
        Assert.False(example.Active);
        Assert.Null(Play(new AddressableObjectLoader<Camera>("views/SpriteLoader").LoadAsset(default)));
    }

    /// <summary>
    /// An unfinished task throws here instead of blocking the test, and GetResult rethrows a
    /// failure as it was, not wrapped in an AggregateException.
    /// </summary>
    private T Play<T>(Task<T> task)
    {
        _stage.Advance(0.1);
        return task.IsCompleted ? task.GetAwaiter().GetResult() : throw new InvalidOperationException("It is not over.");
    }
}

/*
 * Checks how assets are shared, given back, refused and found. The tests that load enter a Stage
 * of their own before they touch Assets.Instance. Three of them register a loader for the private
 * Bell record, which lets them decide when a load arrives or fails and count how often one is
 * thrown away. Two of these hold the arrival back until they have set up their handles, and a
 * stage frame then carries the news to the listeners.
 */
namespace Cowbell.Tests;

public sealed class AssetsTests
{
    private sealed record Bell(string Address);

    [Fact]
    public void Who_asks_for_the_same_asset_shares_one_load_until_the_last_gives_it_back()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var (loads, discarded) = (0, 0);
        // Keeps the load on its way until SetResult, so that both handles exist before anything
        // has arrived.
        var arrival = new TaskCompletionSource<Bell>();
        Assets.Instance.Register(address => { loads++; return arrival.Task; }, bell => discarded++);
        var (one, other) = (Assets.Instance.Load(new AssetReference<Bell>("bells/old")), Assets.Instance.Load(new AssetReference<Bell>("bells/old")));
        var told = 0;
        other.Completed += handle => told++;
        // One of two holders leaves while the load is still coming. The other must get the bell
        // all the same, so nothing may be cancelled or discarded yet.
        one.Release();
        arrival.SetResult(new Bell("bells/old"));
        // Listeners hear of the arrival in a frame, not in SetResult.
        stage.Frame(0.01);
        Assert.Equal((1, 1, AssetStatus.Succeeded, "bells/old", 0), (loads, told, other.Status, other.Result?.Address, discarded));
        other.Release();
        // With the last holder gone the bell is discarded once and nothing is held.
        Assert.Equal((1, 0), (discarded, Assets.Instance.Held));
    }

    [Fact]
    public void Who_gives_an_asset_back_on_hearing_of_it_gives_it_back_once()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var discarded = new List<string?>();
        var arrival = new TaskCompletionSource<Bell>();
        Assets.Instance.Register(_ => arrival.Task, bell => discarded.Add(bell?.Address));
        var told = 0;
        var (hasty, patient) = (Assets.Instance.Load(new AssetReference<Bell>("bells/old")), Assets.Instance.Load(new AssetReference<Bell>("bells/old")));
        // A listener that throws must not keep the news from the next one; its exception comes out
        // of the frame only after patient has been told.
        hasty.Completed += _ => throw new InvalidOperationException("in the way");
        // Both handles are given back in the middle of the telling. The bell must still be
        // discarded just once, and with its value, not as null.
        patient.Completed += handle => { told++; handle.Release(); hasty.Release(); };
        arrival.SetResult(new Bell("bells/old"));
        Assert.Equal("in the way", Assert.Throws<InvalidOperationException>(() => stage.Frame(0.01)).Message);
        Assert.Equal((1, "bells/old", 0), (told, Assert.Single(discarded), Assets.Instance.Held));
    }

    [Fact]
    public void A_failed_load_says_why_and_the_next_one_tries_again()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var broken = true;
        // The loader throws at once instead of returning a failed task. The handle turns that into
        // a status and an error, and no frame is needed to see it.
        Assets.Instance.Register(address => broken ? throw new IOException("torn") : Task.FromResult(new Bell(address)));
        var first = Assets.Instance.Load(new AssetReference<Bell>("bells/old"));
        Assert.Equal((AssetStatus.Failed, "torn"), (first.Status, first.Error?.Message));
        // The failure isn't remembered for the address: the same reference loads again and
        // succeeds.
        broken = false;
        Assert.Equal(AssetStatus.Succeeded, Assets.Instance.Load(new AssetReference<Bell>("bells/old")).Status);
    }

    /// <summary>
    /// Dots, plus signs and dashes are fine inside a name. A step "..", a leading slash, an empty
    /// part between two slashes, an empty address and null are all refused.
    /// </summary>
    [Theory]
    [InlineData("cards/Dog-1", true)]
    [InlineData("places/bazaar-night/sky+far", true)]
    [InlineData("story/comic-1-1/panel-1.speech-1", true)]
    [InlineData("../secrets", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData("cards/../../x", false)]
    [InlineData("cards//x", false)]
    [InlineData("", false)]
    [InlineData(null, false)]
    public void An_address_never_leads_out_of_the_content(string? address, bool valid) =>
        Assert.Equal(valid, new AssetReference<string>(address).RuntimeKeyIsValid());

    [Fact]
    public void Texts_and_sounds_are_found_by_address_and_what_is_installed_needs_no_download()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var text = Assets.Instance.Load(new AssetReference<string>("definitions/game_configs"));
        stage.Advance(0.1);
        Assert.StartsWith("{", text.Result);
        Assert.Equal("anger", Assets.Instance.Load(new AssetReference<Sound>("sound/anger")).Result?.Name);
        Assert.Equal(AssetStatus.Failed, Assets.Instance.Load(new AssetReference<Sound>("sound/silence")).Status);

        var catalog = ContentCatalog.Own;
        var delivery = new ContentDelivery(catalog);
        var all = catalog.Keys.SelectMany(key => catalog.Locate(key)).ToList();
        // Guards the next check, since an empty list would need no download either.
        Assert.True(all.Count > 500);
        Assert.Equal(0, delivery.GetDownloadSize(all).Result);
        // No such file is installed, so its full size of 12 is still to be fetched, and the failed
        // download has to name it.
        var lost = new ContentLocation("pictures/lost.pack", "installed", typeof(Sprite), 12);
        Assert.Equal(12, delivery.GetDownloadSize([lost]).Result);
        Assert.Contains("pictures/lost.pack", delivery.Download([lost]).Error!.Message);
    }
}

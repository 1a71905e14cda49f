/*
 * Checks two records that travel between game and server: texts that arrive as a key with
 * parameters, and requests that must stay the same when they are sent again. Both lean on
 * something entered through Current, the string table for texts and the stamp for requests, so
 * each test enters its own first.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Json;
using Cowbell.Rules.Storage;
using Cowbell.Rules.Texts;
using Cowbell.Rules.Wire;

namespace Cowbell.Rules.Tests.Wire;

/// <summary>What the game and its server read out of each other's records.</summary>
public sealed class WireTests
{
    /// <summary>
    /// A value is never filled a second time: the "$2" given as a name stays as it is. Names of
    /// fields may begin with a small letter. Decorator 1 adds sign and colour, a parameter with a
    /// key of its own is translated first, and an unknown key falls back to Message, or to null
    /// without one.
    /// </summary>
    [Theory]
    [InlineData("""{"Key":"Welcome","Params":[{"Value":"$2"},{"Value":7}]}""", "Hello $2, you are 7th")]
    [InlineData("""{"key":"Change","params":[{"Value":50,"Decorators":[1]}]}""", "Coins: <color=#65d92b>+50</color>")]
    [InlineData("""{"Key":"Change","Params":[{"Value":-50,"Decorators":[1]}]}""", "Coins: <color=#ff0000>-50</color>")]
    [InlineData("""{"Key":"Change","Params":[{"Key":"Days","Value":3}]}""", "Coins: 3 days")]
    [InlineData("""{"Key":"Change"}""", "Coins: $1")]
    [InlineData("""{"Key":"Unknown","Message":"plain words"}""", "plain words")]
    [InlineData("""{"Key":"Unknown"}""", null)]
    public void TheServersTextsAreReadInThePlayersLanguage(string json, string? expected)
    {
        var texts = new DynamicTexts();
        texts.LoadStringTable(new Dictionary<string, string> { ["Welcome"] = "Hello $1, you are $2th", ["Change"] = "Coins: $1", ["Days"] = "$ days" });
        using var _ = Current.Enter(texts);

        Assert.Equal(expected, Serialization.Deserialize<RichString>(json)!.Text);
    }

    [Fact]
    public void ARequestKeepsWhatNamesItHoweverOftenItIsSent()
    {
        const string battle = "0F8FAD5B-D9CB-469F-A165-70867728950E";
        LevelFinishRequest request;
        // The request takes its stamp while it is constructed, so the stamp may be left right
        // afterwards.
        using (Current.Enter(new RequestStamp("mine", 4, StoreType.Web, ABTestGroup.B))) request = new LevelFinishRequest("Campaign1", 2, 3, 60, battle);
        Assert.DoesNotContain("OperationId", Serialization.Serialize(request));
        // The first ID given is kept, in small letters. The second call finds one and changes
        // nothing.
        request.EnsureOperationId(battle);
        request.EnsureOperationId();
        Assert.Equal("0f8fad5b-d9cb-469f-a165-70867728950e", request.OperationId);

        // Kept on the device and read by a later build, it is still the same request.
        using var _ = Current.Enter(new RequestStamp("mine", 5, StoreType.Web, ABTestGroup.A));
        Assert.Equal(request, Serialization.Deserialize<LevelFinishRequest>(Serialization.Serialize(request)));

        var anew = new RequestDTO();
        // An empty GUID would give many requests the same name, so it is replaced by a new one.
        anew.EnsureOperationId(Guid.Empty.ToString());
        Assert.NotEqual(Guid.Empty, Guid.Parse(anew.OperationId!));
    }
}

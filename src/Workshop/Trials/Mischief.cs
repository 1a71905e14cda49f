/*
 * Builds random requests for the server's remote calls and spoils many of them, all from one
 * seeded generator. Next picks a call, lets Guess fill its request type by walking the JSON
 * contract, has Spoil change the tree, and then may cut or zip the text. Noise, Happens and Cut
 * draw from the same generator, so a seed repeats its requests only if callers make the same calls
 * in the same order. The generator has no lock, so an instance must not be used from several
 * threads at once.
 */
using System.Globalization;
using System.Text;
using Cowbell.Rules.Codecs;
using Cowbell.Rules.Json;
using Cowbell.Server;
using Cowbell.Server.Players;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Cowbell.Workshop.Trials;

/// <summary>Turns good requests into bad ones: a wrong value here, a missing end there, or plain noise.</summary>
internal sealed class Mischief(int seed, IReadOnlyList<string> foreignIds)
{
    /// <summary>All but one: whoever has deleted himself attacks nobody.</summary>
    private static readonly RemoteCall[] _calls =
        [.. RemoteCalls.All.Where(call => call != RemoteCalls.DeleteAccount), RemoteCalls.Fetch(new UserProfile()), RemoteCalls.Fetch(new UserWallet()), RemoteCalls.Fetch(new LevelCollection()), RemoteCalls.Fetch(new CharacterData())];

    /// <summary>What an honest game writes in a field of this name. The rest is guessed, so that some requests get far.</summary>
    private static readonly Dictionary<string, string[]> _usual = new()
    {
        ["Campaign"] = ["Campaign1", "MorningPit", "Yalda"],
        ["Squad"] = ["Campaign1", "MorningPit"],
        ["Season"] = ["Yalda"],
        ["CharacterId"] = ["Onagar", "Dog", "Goat"],
        ["Key"] = ["", "Dog"],
        ["Cursor"] = ["", "500/2a"],
        ["Id"] = ["NewUserReward", "TrainingModule1", "Coin"],
        ["CardId"] = ["Onagar_Card1"],
        ["GearId"] = ["bell-2_Gear"],
        ["OrbId"] = ["Timed_Orb", "orb-leaf"],
        ["PaymentMethod"] = [OrbPayment.Timer, OrbPayment.Currency],
        ["FrameId"] = ["rope_frame", ""],
        ["TabId"] = ["Main"],
        ["SubTabId"] = ["Daily"],
        ["ItemId"] = ["TrainingModule1", "TrainingModule2"],
        ["MessageId"] = ["0000000001", "0000000002"],
        ["AchievementId"] = ["LoginDays", "OrbsOpened"],
        ["Label"] = ["FutureCharacters"],
        ["File"] = ["written/views/previews/left.xml"],
        ["DisplayName"] = ["Reza", "<b>"],
    };

    private readonly Random _dice = new(seed);

    /// <summary>A call's name and its request text, one or both of them spoiled; now and then neither.</summary>
    public (string Call, string Body) Next()
    {
        var remote = _calls[_dice.Next(_calls.Length)];
        // Guess fills the properties that aren't ignored, going down into nested types. Lists get
        // 0 to 3 elements, and a string whose property name isn't in _usual becomes one of the
        // foreign ids.
        var (call, json) = (remote.Name, Guess(remote.Request));
        // Next(3) gives 0, 1 or 2, so about a third of the trees stay whole. A second round can
        // hit what the first one put in.
        for (var spoils = _dice.Next(3); spoils > 0; spoils--) Spoil(json);
        // Escaped, half a character arrives as half a character.
        var body = JsonConvert.SerializeObject(json, new JsonSerializerSettings { StringEscapeHandling = StringEscapeHandling.EscapeNonAscii });
        if (_dice.Next(8) == 0) body = Cut(body);
        // Happens(10) turns the choice round once in ten: a compressed call then gets plain text,
        // and an uncompressed one gets zipped text. Zipping comes after the cut, so a whole
        // archive may hold broken JSON.
        if (Happens(10) != remote.IsCompressed) body = GZip.Zip(Encoding.UTF8.GetBytes(body));
        if (_dice.Next(12) == 0) call = Cut(call);
        return (call, body);
    }

    /// <summary>
    /// From 0 to 199 random bytes; callers have to accept an empty array.
    /// </summary>
    public byte[] Noise()
    {
        var bytes = new byte[_dice.Next(200)];
        _dice.NextBytes(bytes);
        return bytes;
    }

    /// <summary>
    /// True when a draw from 0 to onceIn - 1 gives 0, so Happens(1) is always true. Each call uses
    /// up one draw.
    /// </summary>
    public bool Happens(int onceIn) => _dice.Next(onceIn) == 0;

    /// <summary>
    /// Four ways, equally likely. Half of "abcde" is "ab", as 5 / 2 is rounded down; the zero
    /// character may also land at either end, and an empty text is accepted by all four.
    /// </summary>
    public string Cut(string text) => _dice.Next(4) switch
    {
        0 => text[..(text.Length / 2)],
        1 => text + text,
        2 => text.Insert(_dice.Next(text.Length + 1), "\0"),
        _ => Encoding.Latin1.GetString(Noise()),
    };

    /// <summary>A request as the game might send it.</summary>
    private JToken Guess(Type type, string name = "") => Serialization.Serializer.ContractResolver.ResolveContract(type) switch
    {
        JsonObjectContract record => new JObject(record.Properties.Where(member => !member.Ignored).Select(member => new JProperty(member.PropertyName!, Guess(member.PropertyType!, member.PropertyName!)))),
        JsonArrayContract list => new JArray(Enumerable.Range(0, _dice.Next(4)).Select(_ => Guess(list.CollectionItemType!))),
        JsonDictionaryContract => new JObject(),
        _ when type == typeof(string) && _usual.TryGetValue(name, out var usual) => usual[_dice.Next(usual.Length)],
        _ when type == typeof(string) || type == typeof(byte[]) => foreignIds[_dice.Next(foreignIds.Count)],
        _ when type == typeof(bool) => Happens(2),
        _ => _dice.Next(3),
    };

    /// <summary>
    /// Changes the tree in place, at a member of any depth. A token that isn't an object, or has no
    /// members, stays as it is.
    /// </summary>
    private void Spoil(JToken json)
    {
        var members = (json as JObject ?? []).Descendants().OfType<JProperty>().ToList();
        if (members.Count == 0) return;
        var member = members[_dice.Next(members.Count)];
        if (_dice.Next(10) == 0) member.Remove();
        else member.Value = Nasty();
    }

    private JToken Nasty() => _dice.Next(16) switch
    {
        0 => JValue.CreateNull(),
        1 => -1,
        2 => int.MinValue,
        3 => long.MaxValue,
        4 => 1e300,
        5 => double.NaN,
        6 => "../../players.db",
        7 => "'; drop table player; --",
        8 => new string('x', _dice.Next(30_000)),
        9 => "\u202e\ud800\0",
        10 => new JArray(Enumerable.Repeat(new JObject(), 300)),
        11 => Enumerable.Range(0, 100).Aggregate(new JArray(), (inner, _) => new JArray(inner)),
        12 => new JObject { ["$type"] = "System.IO.FileInfo, System.IO.FileSystem", ["fileName"] = "/etc/passwd" },
        13 => _dice.Next().ToString(CultureInfo.InvariantCulture),
        14 => true,
        _ => foreignIds[_dice.Next(foreignIds.Count)],
    };
}

/*
 * Builds damaged requests for the server's trials. Next picks a sound request from a fixed table,
 * turns it into JSON, lets Spoil put wrong values into up to two places, and may then cut the
 * text, pack it or damage the call's name. Everything random comes from one seeded generator, so
 * the same seed and foreign ids with the same order of calls give the same mischief again. An
 * extra draw anywhere changes all that follows.
 */
using System.Globalization;
using System.Text;
using Cowbell.Rules.Codecs;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;
using Cowbell.Rules.Player;
using Cowbell.Rules.Wire;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Server.Trials;

/// <summary>Turns good requests into bad ones: a wrong value here, a missing end there, or plain noise.</summary>
internal sealed class Mischief(int seed, IReadOnlyList<string> foreignIds)
{
    /// <summary>
    /// These objects are shared and stay whole: Next makes a new JObject from one each time, and
    /// only that copy is spoiled.
    /// </summary>
    private static readonly (string Call, object Request)[] _good =
    [
        ("get_user_profile", new GetStorageRequest(0, "")),
        ("get_level_collection", new GetStorageRequest(0, "")),
        ("get_character_data", new GetStorageRequest(0, "Dog")),
        ("wallet_get", new GetStorageRequest(0, "")),
        ("set_user_profile", new SetStorageRequest<object>(new object(), 3, "")),
        ("refresh_auth_token", new RefreshTokenRequest(true) { Build = 1 }),
        ("profile/get", new ProfileRequest("")),
        ("mission/get_daily_tasks", new RequestDTO()),
        ("mission/claim_daily_reward", new ClaimDailyRewardRequest("NewUserReward")),
        ("mission/claim_daily_task", new ClaimDailyTaskRequest(DailyTaskType.PlayCampaign1)),
        ("energy/get", new GetCampaignEnergyRequest(true, "Campaign1")),
        ("supply/get", new GetSupplyRequest { PrepareTutorial = true }),
        ("supply/purchase", new PurchaseSupplyRequest("Main", "Daily", 0, "TrainingModule1")),
        ("orb/get_state", new RequestDTO()),
        ("blitz/get_active_events", new BlitzEventsRequest()),
        ("user_profile/set_group_characters", new SetCharacterDTO("Campaign1", [new CharacterPointerId { CharacterId = "Onagar", SlotId = 1 }, new CharacterPointerId { CharacterId = "Dog", SlotId = 2 }])),
        ("user_profile/set_tutorial_viewed", new ViewTutorialDTO(3)),
        ("level/campaign_level_started", new LevelStartRequest("Campaign1", 0) { OperationId = "a" }),
        ("level/campaign_level_finished", new LevelFinishRequest("Campaign1", 0, 3, 30, "b")),
        ("challenge/level_started", new LevelStartRequest("MorningPit", 0)),
        ("event/start", new EventStartRequest { Season = "Yalda", RequestId = "d" }),
        ("event/finish", new LevelFinishRequest("Yalda", 0, 0, 30, "e")),
        ("user_profile/claim_levelup_prizes", new RequestDTO { OperationId = "c" }),
        ("character/unlock_character", new CharacterRequest("Goat")),
        ("delete_account", new RequestDTO()),
    ];

    private readonly Random _dice = new(seed);

    /// <summary>A call's name and its request text, one or both of them spoiled; now and then neither.</summary>
    public (string Call, string Body) Next()
    {
        var (call, request) = _good[_dice.Next(_good.Length)];
        var json = JObject.FromObject(request, Serialization.Serializer);
        // Zero, one or two spoils. The second works on the outcome of the first, so it may also
        // land inside a value that was just put in.
        for (var spoils = _dice.Next(3); spoils > 0; spoils--) Spoil(json);
        // Escaped, half a character arrives as half a character.
        var body = JsonConvert.SerializeObject(json, new JsonSerializerSettings { StringEscapeHandling = StringEscapeHandling.EscapeNonAscii });
        // The cut comes before the packing, so a packed body still unpacks, and the damage shows
        // only in the JSON within.
        if (_dice.Next(8) == 0) body = Cut(body);
        // These two calls are packed every time, the others one time in three. The name is tested
        // here while it is still whole; it may be cut below.
        if (_dice.Next(3) == 0 || call is "get_level_collection" or "get_character_data") body = GZip.Zip(Encoding.UTF8.GetBytes(body));
        if (_dice.Next(12) == 0) call = Cut(call);
        return (call, body);
    }

    /// <summary>
    /// From 0 to 199 bytes, so it may be empty.
    /// </summary>
    public byte[] Noise()
    {
        var bytes = new byte[_dice.Next(200)];
        _dice.NextBytes(bytes);
        return bytes;
    }

    /// <summary>
    /// True once in so many draws on average: 1 gives true every time. Each question uses up a
    /// draw.
    /// </summary>
    public bool Happens(int onceIn) => _dice.Next(onceIn) == 0;

    /// <summary>
    /// Half of the text, twice the text, a zero character at any place from start to end, or noise
    /// in its stead. Of "abcde" the half is "ab". Latin-1 turns each byte of noise into one
    /// character, so none is lost.
    /// </summary>
    public string Cut(string text) => _dice.Next(4) switch
    {
        0 => text[..(text.Length / 2)],
        1 => text + text,
        2 => text.Insert(_dice.Next(text.Length + 1), "\0"),
        _ => Encoding.Latin1.GetString(Noise()),
    };

    private void Spoil(JObject json)
    {
        // Descendants reaches nested members too, such as a SlotId within a list of characters.
        var members = json.Descendants().OfType<JProperty>().ToList();
        if (members.Count == 0) return;
        var member = members[_dice.Next(members.Count)];
        if (_dice.Next(10) == 0) member.Remove();
        else member.Value = Nasty();
    }

    /// <summary>
    /// The draw goes from 0 to 15, and 15 falls to the last arm, which needs at least one foreign
    /// id. A new arm needs a higher bound as well.
    /// </summary>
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

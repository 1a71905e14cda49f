using Cowbell.Server;
using Cowbell.Server.Players;
using Newtonsoft.Json.Linq;

namespace Cowbell.Workshop.Trials;

/// <summary>A copy of the game's own rules, which a trial may change for its server.</summary>
public sealed class TrialRules
{
    public const long Plenty = 1_000_000_000;

    public TrialRules(string folder, string content)
    {
        Folder = Path.Combine(folder, "content");
        foreach (var part in (string[])["definitions", "texts"])
            foreach (var file in Directory.EnumerateFiles(Path.Combine(content, part), "*", SearchOption.AllDirectories))
            {
                var copy = Path.Combine(Folder, Path.GetRelativePath(content, file));
                Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                File.Copy(file, copy, overwrite: true);
            }
    }

    public string Folder { get; }

    public void Change(string name, Action<JObject> change)
    {
        var file = Path.Combine(Folder, "definitions", name);
        var json = JObject.Parse(File.ReadAllText(file));
        change(json);
        File.WriteAllText(file, json.ToString());
    }

    /// <summary>Everybody begins with so much.</summary>
    public void Give(long amount, params ReadOnlySpan<string> currencies)
    {
        foreach (var currency in currencies) Change("bank_defs.json", json => json["Currencies"]![currency]!["InitialCount"] = amount);
    }

    /// <summary>The first level can be played as often as anybody likes, and each time is paid for.</summary>
    public void LetEverybodyPlay()
    {
        Change("level_collection.json", static json => json["_campaigns"]![0]!["_levels"]![0]!["DailyAttempts"] = Plenty);
        Give(Plenty, BankItemId.CampaignEnergy);
    }
}

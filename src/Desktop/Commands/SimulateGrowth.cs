using Cowbell.Rules.Battle.Simulation;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Player;

namespace Cowbell.Desktop.Commands;

/// <summary>Follows what the first campaign's prizes buy: a player shall notice every few battles that his animals have grown.</summary>
internal sealed class SimulateGrowth : Simulate
{
    private const int BattlesPerLevel = 2, LongestWait = 4;

    /// <summary>So much more power of a hero, in percent, is felt in a fight.</summary>
    private const double Noticed = 6;

    public override string Name => "simulate growth";
    public override string About => "what a beginner can afford after each level of the first campaign, and how long he waits for the next thing that he notices";

    protected override int Run(Options options, GameContent content)
    {
        var campaign = LevelCollection.Instance.Campaigns![0].Id;
        var known = new Dictionary<string, (int Power, int Cards, int Stars)>();
        var (waited, longest) = (0, 0);
        foreach (var battle in Beginner.PlayCampaigns().Where(battle => battle.Campaign == campaign))
        {
            var gains = battle.Input.PlayerData!.CharacterStages![0].Characters!.Select(pointer => Compare(known, pointer.Character!)).OfType<string>().ToArray();
            waited = gains.Length > 0 ? 0 : waited + BattlesPerLevel;
            longest = Math.Max(longest, waited + BattlesPerLevel);
            Console.WriteLine($"{battle.Campaign} {battle.Level + 1}: {(gains.Length > 0 ? string.Join(", ", gains) : "nothing new")}");
        }
        Print("longest wait", longest, "battles");
        return longest <= LongestWait ? 0 : 1;
    }

    /// <summary>What is new about a hero since it was last noticed; null for nothing worth a word.</summary>
    private static string? Compare(Dictionary<string, (int Power, int Cards, int Stars)> known, CharacterDynamicData hero)
    {
        var now = (Power: CharacterUtility.CalculatePower(hero.GetCharacterData()!, hero), Cards: hero.Cards?.Sum(static card => card.Level) ?? 0, Stars: hero.RankLevel);
        var isNew = !known.TryGetValue(hero.Id!, out var before);
        var percent = isNew ? 0 : 100.0 * (now.Power - before.Power) / before.Power;
        var gain = isNew ? "joins" : now.Stars > before.Stars ? "a star" : now.Cards > before.Cards ? "a better card" : percent >= Noticed ? FormattableString.Invariant($"+{percent:0} %") : null;
        if (gain is null) return null;
        known[hero.Id!] = now;
        return $"{hero.Id} {gain}";
    }
}

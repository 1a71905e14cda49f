namespace Cowbell.Rules.Definitions;

/// <summary>How likely a prize is, in percent: within its group, and all in all at its place.</summary>
public sealed record OrbOdds(BankItem Prize, double InGroup, double Final)
{
    /// <summary>One entry for each prize that can come out of a group. The same prize may be in others too, and counts in the end.</summary>
    public static IEnumerable<OrbOdds> Of(OrbPillarData pillar, OrbPillarItem group)
    {
        var groups = (pillar.Items ?? []).OfType<OrbPillarItem>().ToArray();
        var chances = groups.Sum(other => (double)other.Chance);
        return group.OpenRewards.Where(prize => prize.Chance > 0).GroupBy(prize => (prize.Id, prize.Value)).Select(same => new OrbOdds(
            new BankItem(same.Key.Id, same.Key.Value), same.Sum(prize => (double)prize.Chance) / Weight(group) * 100, groups.Sum(other => Share(other, same.Key))));

        double Share(OrbPillarItem other, (string Id, long Value) wanted) => Weight(other) <= 0 || chances <= 0 ? 0
            : other.OpenRewards.Where(prize => (prize.Id, prize.Value) == wanted).Sum(prize => (double)prize.Chance) * (other.Chance / chances) / Weight(other) * 100;
    }

    private static double Weight(OrbPillarItem group) => group.OpenRewards.Sum(prize => (double)prize.Chance);
}

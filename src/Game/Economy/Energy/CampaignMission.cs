using Cowbell.Rules.Levels;

namespace Cowbell.Game.Economy.Energy;

/// <summary>A level of a campaign, as popups about it are opened with it.</summary>
public sealed record CampaignMission(CampaignData Campaign, int Level)
{
    public string? CampaignId => Campaign.Id;
    public LevelData? LevelData => Campaign.GetLevel(Level);
}

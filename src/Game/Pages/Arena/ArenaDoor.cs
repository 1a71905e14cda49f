namespace Cowbell.Game.Pages.Arena;

/// <summary>The house of strength.</summary>
internal sealed class ArenaDoor : Door
{
    public override int ViewName => UIViewName.ArenaHomePage;

    public override int UnlockLevel => ArenaDefinition.Instance.UnlockLevel;

    public override string Title => DynamicTexts.GetText("Arena_Title");

    public override string Picture => "places/home-street/building-arena";

    public override bool Gives(string item) => ArenaDefinition.Instance.DailyRewards?.Exists(band => band?.Rewards?.Exists(reward => reward.Id == item) == true) == true;
}

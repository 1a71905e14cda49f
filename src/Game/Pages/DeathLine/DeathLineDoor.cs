namespace Cowbell.Game.Pages.DeathLine;

/// <summary>The locomotive that waits in the street. Its badge says that today's train hasn't come to its end.</summary>
internal sealed class DeathLineDoor : Door
{
    public override int ViewName => UIViewName.DeathLinePage;

    public override int UnlockLevel => GameConfigs.Instance.DeathLineUnlockLevel;

    public override string Picture => "death-line/locomotive";

    public override Badge Badge => UserDeathLine.Instance.CanGoOn();

    public override bool Gives(string item) => UserDeathLine.Instance.CanGoOn() && Catalogue.Instance.DeathLineDefinition.Prizes.Values.Any(group => group.Exists(prize => prize.Items?.Any(one => one.Id == item) == true));
}

namespace Cowbell.Game.Pages.Orbs;

/// <summary>The slot machine on the street. It calls as long as there is a token for it.</summary>
internal sealed class PachinkoDoor : Door
{
    public override int ViewName => UIViewName.PachinkoPage;

    public override Badge Badge => PachinkoDefinition.Instance.CanRoll(UserWallet.Instance).IsOpen ? UserWallet.Instance.GetPachinkoToken() : Badge.None;

    public override string Picture => "pachinko/_machine";

    public override bool IsLeftToChance => true;

    public override bool Gives(string item) => PachinkoDefinition.Instance.CanRoll(UserWallet.Instance).IsOpen && PachinkoDefinition.Instance.NormalPrize?.Prizes?.Exists(prize => prize.Prize == item) == true;
}

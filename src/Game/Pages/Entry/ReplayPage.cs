using Cowbell.Game.Net;

namespace Cowbell.Game.Pages.Entry;

/// <summary>Lies below a saved battle with which the program opens: whoever leaves that one comes to the game.</summary>
public sealed class ReplayPage : UIView<GameplayData>
{
    public const int Number = 911;

    public override void Init()
    {
        if (!NavigationController.Instance.IsNavigatingBack)
        {
            // Nobody signs in for a battle that is only seen again.
            GameContext.Instance.Remove<IConnectionScreen>();
            NavigationController.Instance.NavigateToView(UIViewName.GameplayScreen, Data);
            return;
        }
        var screen = new ConnectionScreen();
        GameContext.Instance.Put<IConnectionScreen>(screen);
        screen.OpenLogin(anew: true).Go();
    }
}

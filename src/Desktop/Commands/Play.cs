namespace Cowbell.Desktop.Commands;

/// <summary>The game, as a player starts it.</summary>
internal sealed class Play : Command
{
    public override string Name => "";

    public override string About => "plays the game";

    public override int Run(string[] args)
    {
        var stage = new Stage();
        using var window = new Window(stage, "زنگوله");
        window.Run();
        return 0;
    }
}

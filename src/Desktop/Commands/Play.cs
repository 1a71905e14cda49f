namespace Cowbell.Desktop.Commands;

/// <summary>The game, as a player starts it.</summary>
internal sealed class Play : Command
{
    public override string Name => "";

    public override string About => "plays; --times tells where the start's time goes";

    public override int Run(string[] args) => GalleryWindow.Show("", new Options(args));
}

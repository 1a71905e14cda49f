/*
 * Finds the server's folder from the options, bans or readmits the player named there through
 * Accounts, and succeeds only if exactly one account matches.
 */
using Cowbell.Server;

namespace Cowbell.Desktop.Commands;

/// <summary>Sends a player away for good, or takes him back.</summary>
internal sealed class ServerBan : Command
{
    public override string Name => "server ban";

    public override string About => "NAME [--lift] [--profile NAME | --folder PATH]: closes the account of whoever is called so, or has this id; with --lift it is open again. The server may be running";

    public override int Run(string[] args)
    {
        // Taken out before Options reads the rest, which would otherwise swallow the name in
        // `--lift NAME` as the value of the option.
        var lifts = args.Contains("--lift");
        var options = new Options([.. args.Where(static word => word != "--lift")]);
        if (options.Text is not { Length: > 0 } name) throw new FormatException("server ban: expected a player's name or id, found none.");
        // `--folder` wins over `--profile`, which only serves to work out the usual folder.
        var found = Accounts.SetBanned(options.Get("folder", ProfileFolder.ServerOf(options.Get("profile", ProfileFolder.Usual))), name, !lifts);
        if (found is [var one])
        {
            Console.WriteLine($"{name} ({one}) {(lifts ? "may play again" : "can't play any more")}.");
            return 0;
        }
        // Names needn't be unique: with several matches the ids are listed, so that the command
        // can be repeated with one of them.
        Console.Error.WriteLine(found.Count == 0 ? $"Nobody is called '{name}'." : $"{found.Count} players are called '{name}'. Name one by his id: {string.Join(", ", found)}");
        return 1;
    }
}

/*
 * Reads a letter from a JSON file, checks it and hands it to Accounts.Send, which works on a
 * server's folder. Whatever is wrong with the input ends in a FormatException before anything is
 * sent. After that the exit code tells whether the name after --to led to exactly one player.
 */
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Json;
using Cowbell.Server;
using Newtonsoft.Json;

namespace Cowbell.Desktop.Commands;

/// <summary>Puts a letter into the players' inboxes.</summary>
internal sealed class ServerSend : Command
{
    public override string Name => "server send";

    public override string About => """
        LETTER.json [--to PLAYER] [--profile NAME | --folder PATH]: sends a letter to everybody, or to whoever is called so or has this id. The server may be running. A letter is
          {"Title": "…", "Message": "…", "Days": 7, "Resources": [{"Id": "Coin", "Value": 500}], "Url": "https://…", "ButtonText": "…"}; all but the first two can be left out. With "IsGranted": true a single player has the resources at once, and reads what he got; with "IsNotice": true it is shown once at home instead
        """;

    public override int Run(string[] args)
    {
        var options = new Options(args);
        if (options.Text is not { Length: > 0 } file) throw new FormatException("server send: expected the file of a letter, found none.");
        var letter = Read(file);
        var content = OpenContent();
        if (letter.FindFault(content.Catalogue) is { } fault) throw new FormatException($"{file}: {fault}");

        // Null stands for everybody and comes only from a missing --to. An option without a value
        // still counts for Has, so it doesn't turn into a letter to everybody.
        var name = options.Has("to") ? options.Get("to", "") : null;
        if (letter.GivesAtOnce && name is null) throw new FormatException($"{file}: what is given at once is for one player. Expected --to, found everybody.");
        var found = Accounts.Send(options.Get("folder", ProfileFolder.ServerOf(options.Get("profile", ProfileFolder.Usual))), content, letter, name, TimeProvider.System);
        // For everybody the number found doesn't matter; a name must fit exactly one, and both
        // none and several end with 1.
        if (name is null || found.Count == 1)
        {
            Console.WriteLine($"Sent to {(name is null ? "everybody" : $"{name} ({found[0]})")}: {(letter.IsNotice ? letter.Message : letter.Title)}");
            return 0;
        }
        Console.Error.WriteLine(found.Count == 0 ? $"Nobody is called '{name}'." : $"{found.Count} players are called '{name}'. Name one by his id: {string.Join(", ", found)}");
        return 1;
    }

    private static Letter Read(string file)
    {
        try
        {
            // The shared settings are copied and made stricter here: a misspelt property is an
            // error instead of a part that is silently left out. An empty file gives null, hence
            // the second exception.
            return JsonConvert.DeserializeObject<Letter>(File.ReadAllText(file), new JsonSerializerSettings(Serialization.Settings) { MissingMemberHandling = MissingMemberHandling.Error })
                ?? throw new FormatException($"{file}: expected a letter, found nothing.");
        }
        catch (JsonException error)
        {
            throw new FormatException($"{file}: {error.Message}", error);
        }
    }
}

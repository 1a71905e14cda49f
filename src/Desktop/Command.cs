using System.Reflection;
using Cowbell.Rules.Content;
using Cowbell.Rules.Texts;

namespace Cowbell.Desktop;

/// <summary>
/// Something that a program can be asked to do by name. A new one is a class in its `Commands`; nobody has to list it.
/// </summary>
public abstract class Command
{
    /// <summary>The words that call it, such as `bench frame`; empty for what happens without any.</summary>
    public abstract string Name { get; }

    /// <summary>One line for the list of commands, options included.</summary>
    public abstract string About { get; }

    /// <summary>Does it, with what follows the name. Answers the exit code: 0 only where everything holds.</summary>
    public abstract int Run(string[] args);

    /// <summary>Prints a figure the way that all commands do, one a line.</summary>
    internal static void Print(string name, double value, string unit = "") =>
        Console.WriteLine($"{name}: {Math.Round(value, 3)} {unit}".TrimEnd());

    /// <summary>Opens the content as players get it, and tells what of it is broken.</summary>
    internal static GameContent OpenContent(string? folder = null, Language language = Language.Persian)
    {
        var content = GameContent.Open(folder ?? ContentFolder.Written, language);
        // A folder of its own has it one above, as an installed game does.
        content.Baked = folder is not null && Path.Combine(folder, "..") is var above && File.Exists(Path.Combine(above, "catalog.txt")) ? above : ContentFolder.Baked;
        foreach (var fault in content.ReadingFaults.Concat(content.Refused)) Console.Error.WriteLine($"Left out: {fault}");
        return content;
    }

    /// <summary>Runs the command whose words the arguments begin with. Behind a command, `--help` asks about that one and what else begins with its words.</summary>
    internal static int Start(string[] args)
    {
        // On Windows it would be the country's old signs: no Persian.
        if (OperatingSystem.IsWindows()) Console.OutputEncoding = System.Text.Encoding.UTF8;
        var (all, words) = (All(Assembly.GetEntryAssembly()!), args.Where(static word => word != "--help").ToArray());
        var wanted = Find(all, words);
        if (wanted is null && words.Length > 0)
        {
            var isPlayers = Find(All(typeof(Command).Assembly), words) is not null;
            var near = all.FindAll(command => Words(command).AsSpan().StartsWith(words.AsSpan(0, 1)));
            Console.Error.WriteLine(isPlayers ? $"That is for the players' program: dotnet run --project src/Desktop -- {string.Join(' ', args)}" : $"There is no command '{string.Join(' ', words)}'.");
            Console.Error.WriteLine("Here there are:");
            Tell(Console.Error, near.Count > 0 ? near : all);
            return 2;
        }
        if (wanted is null || words.Length < args.Length)
        {
            Tell(Console.Out, all.Where(command => command.Name.StartsWith(wanted?.Name ?? "", StringComparison.Ordinal)));
            return 0;
        }
        return Run(wanted, words[Words(wanted).Length..]);
    }

    /// <summary>Of several names the longest. Whoever only gives options wants what has no name.</summary>
    private static Command? Find(List<Command> all, string[] words)
    {
        var found = all.Where(command => words.AsSpan().StartsWith(Words(command))).MaxBy(static command => command.Name.Length);
        return found is { Name: "" } && words is [var first, ..] && !first.StartsWith("--", StringComparison.Ordinal) ? null : found;
    }

    private static int Run(Command command, string[] options)
    {
        try
        {
            return command.Run(options);
        }
        catch (FormatException wrong)
        {
            Console.Error.WriteLine(wrong.Message);
            return 2;
        }
        catch (IOException missing) when (missing is FileNotFoundException or DirectoryNotFoundException)
        {
            Console.Error.WriteLine(missing.Message);
            return 1;
        }
        catch (Exception error) when (error.GetBaseException() is DllNotFoundException missing)
        {
            Console.Error.WriteLine($"A library of the system is missing. {missing.Message.Split('\n')[0]}");
            if (OperatingSystem.IsLinux()) Console.Error.WriteLine("On Debian and Ubuntu this brings what the game needs: apt-get install libgl1 libglx-mesa0 libgl1-mesa-dri libfontconfig1");
            return 1;
        }
    }

    private static void Tell(TextWriter to, IEnumerable<Command> commands)
    {
        foreach (var command in commands.OrderBy(command => command.Name, StringComparer.Ordinal))
            to.WriteLine($"  {(command.Name.Length == 0 ? "(nothing)" : command.Name),-12} {command.About}");
    }

    private static string[] Words(Command command) => command.Name.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    private static List<Command> All(Assembly program) =>
        [.. from type in program.GetTypes()
            where type.IsSubclassOf(typeof(Command)) && !type.IsAbstract
            select (Command)Activator.CreateInstance(type)!];
}

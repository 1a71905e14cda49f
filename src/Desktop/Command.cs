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

    /// <summary>Finds the command whose words the arguments begin with, and runs it.</summary>
    internal static int Start(string[] args)
    {
        // On Windows it would be the country's old signs: no Persian.
        if (OperatingSystem.IsWindows()) Console.OutputEncoding = System.Text.Encoding.UTF8;
        var all = All();
        // Behind a command it asks about that one, which then doesn't run.
        var asks = args.Contains("--help");
        if (asks) args = [.. args.Where(static word => word != "--help")];
        var wanted = all.Where(command => Words(command).Length > 0 && args.Take(Words(command).Length).SequenceEqual(Words(command)))
            .MaxBy(command => Words(command).Length);
        wanted ??= args.Length == 0 ? asks ? null : all.Find(command => command.Name.Length == 0) : args[0].StartsWith("--", StringComparison.Ordinal) ? all.Find(command => command.Name.Length == 0) : null;
        if (asks && (wanted is not null || args.Length == 0))
        {
            Tell(Console.Out, wanted is null ? all : all.Where(command => command == wanted || wanted.Name.Length > 0 && command.Name.StartsWith(wanted.Name + ' ', StringComparison.Ordinal)));
            return 0;
        }
        try
        {
            if (wanted != null) return wanted.Run(args[Words(wanted).Length..]);
        }
        catch (FormatException wrong)
        {
            Console.Error.WriteLine(wrong.Message);
            return 2;
        }
        catch (FileNotFoundException missing)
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

        Console.Error.WriteLine($"There is no command '{string.Join(' ', args)}'. There are:");
        Tell(Console.Error, all);
        return 2;
    }

    private static void Tell(TextWriter to, IEnumerable<Command> commands)
    {
        foreach (var command in commands.OrderBy(command => command.Name, StringComparer.Ordinal))
            to.WriteLine($"  {(command.Name.Length == 0 ? "(nothing)" : command.Name),-12} {command.About}");
    }

    private static string[] Words(Command command) => command.Name.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    private static List<Command> All() =>
        [.. from type in Assembly.GetEntryAssembly()!.GetTypes()
            where type.IsSubclassOf(typeof(Command)) && !type.IsAbstract
            select (Command)Activator.CreateInstance(type)!];
}

/*
 * Reads the program's own compiled assemblies to find methods without a user, marks of keeping
 * that are no longer needed, and remote calls that lack a caller or an answer. Of gives out the
 * checks only where the folder has a `src` directory, otherwise an empty list. Unused leaves the
 * search to UnusedCode, then filters its findings and looks up their source lines; HalfCalls
 * compares the fields that the game's and the server's code mention, using CodeReader. FindSource
 * needs the `.pdb` file beside the assembly.
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Runtime.CompilerServices;
using Cowbell.Game.Net;
using Cowbell.Rules.Content;
using Cowbell.Server;

namespace Cowbell.Workshop.Checks;

/// <summary>What must hold in the program itself. Only a working copy can be asked: there lie the sources that a fault names.</summary>
public static class CodeChecks
{
    /// <summary>Of other properties many are there for whoever looks for a fault; these are there to be read.</summary>
    private static readonly string?[] _read = [typeof(CardData).Namespace, typeof(RemoteCall).Namespace];

    /// <param name="folder">The working copy, or where a published game lies.</param>
    public static IReadOnlyList<ContentCheck> Of(Assembly program, string folder) =>
        Directory.Exists(Path.Combine(folder, "src")) ? [new("everything is used", _ => Unused(program, folder)), new("every call is made and answered", _ => HalfCalls())] : [];

    /// <summary>
    /// Takes the program and the Cowbell assemblies that it references directly. Accessors of
    /// properties are special names and are reported only in the namespaces of _read; ordinary
    /// methods are reported wherever they lie.
    /// </summary>
    private static IEnumerable<ContentFault> Unused(Assembly program, string folder)
    {
        var ours = program.GetReferencedAssemblies().Where(static name => name.Name!.StartsWith("Cowbell.", StringComparison.Ordinal)).Select(Assembly.Load).Append(program);
        var code = new UnusedCode(program.EntryPoint!, ours);
        return code.Methods.Where(static method => !method.IsSpecialName || _read.Contains(method.DeclaringType!.Namespace)).Select(method => Fault(method, "somebody who uses it", "nobody"))
            .Concat(code.UsedAfterAll.Select(method => Fault(method, "no reason to stay, for it is used", "one")));

        ContentFault Fault(MethodBase method, string expected, string found) => new(FindSource(method, folder), null, NameOf(method), expected, found);
    }

    /// <summary>Calls that the game makes in vain, and those that the server answers to nobody.</summary>
    private static IEnumerable<ContentFault> HalfCalls()
    {
        // The assembly of ServerRPC stands for the side that calls, that of GameServer for the
        // side that answers.
        var (made, answered) = (FindCalls(typeof(ServerRPC).Assembly), FindCalls(typeof(GameServer).Assembly));
        // A call marked as kept is a fault only once both sides mention it, since the mark is then
        // needless. An unmarked one can bring two faults, one for each side that lacks it.
        foreach (var call in typeof(RemoteCalls).GetFields())
            if (UnusedCode.IsKept(call, null))
            {
                if (made.Contains(call.Name) && answered.Contains(call.Name)) yield return Fault(call, "no reason to stay, for it is made and answered", "one");
            }
            else
            {
                if (!made.Contains(call.Name)) yield return Fault(call, "somebody in src/Game who makes it", null);
                if (!answered.Contains(call.Name)) yield return Fault(call, "a rule in src/Server/Calls that answers it", null);
            }

        static ContentFault Fault(FieldInfo call, string expected, string? found) => new("src/Rules/Wire/RemoteCalls.cs", null, call.Name, expected, found);
    }

    /// <summary>
    /// Collects names of RemoteCalls fields from instructions that name a field. A mention is
    /// enough; whether the call is really sent or answered there isn't looked at.
    /// </summary>
    private static HashSet<string> FindCalls(Assembly side) =>
    [
        .. from type in side.GetTypes()
           from method in CodeReader.MethodsOf(type)
           from step in CodeReader.Read(method)
           where step.Kind == OperandType.InlineField
           let field = CodeReader.FindField(method, step.Number)
           where field.DeclaringType == typeof(RemoteCalls)
           select field.Name,
    ];

    /// <summary>
    /// The cut of four letters fits both accessors: `get_Name` and `set_Name` become `Name`.
    /// </summary>
    private static string NameOf(MethodBase method) => $"{method.DeclaringType}.{(method.IsSpecialName ? method.Name["get_".Length..] : method.Name)}";

    /// <summary>File and line, as the debugger's symbols beside the program tell them.</summary>
    private static string FindSource(MethodBase method, string folder)
    {
        // The body of an async method or an iterator lies in MoveNext of a class that the compiler
        // made, and so do its source lines. The method itself only starts that class.
        var written = method.GetCustomAttribute<StateMachineAttribute>()?.StateMachineType.GetMethod("MoveNext", CodeReader.Everything) ?? method;
        using var symbols = MetadataReaderProvider.FromPortablePdbStream(File.OpenRead(Path.ChangeExtension(method.Module.FullyQualifiedName, ".pdb")));
        var reader = symbols.GetMetadataReader();
        // The upper byte of a token tells the table, the lower three the row, and the handle wants
        // the row alone: 0x06000012 gives row 18.
        var steps = reader.GetMethodDebugInformation(MetadataTokens.MethodDefinitionHandle(written.MetadataToken & 0xFFFFFF)).GetSequencePoints();
        // Hidden points have no line in the source. The first visible one gives the place,
        // relative to the working copy; if there is none, the module's name must do. The query has
        // to end here, before the symbols are disposed.
        return steps.Where(static step => !step.IsHidden).Select(step => $"{Path.GetRelativePath(folder, reader.GetString(reader.GetDocument(step.Document).Name))}:{step.StartLine}")
            .FirstOrDefault(method.Module.Name);
    }
}

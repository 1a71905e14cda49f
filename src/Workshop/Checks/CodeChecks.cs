using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Runtime.CompilerServices;
using Cowbell.Rules.Content;

namespace Cowbell.Workshop.Checks;

/// <summary>What must hold in the program itself. Only a working copy can be asked: there lie the sources that a fault names.</summary>
public static class CodeChecks
{
    /// <summary>Of other properties many are there for whoever looks for a fault; these are there to be read.</summary>
    private static readonly string?[] _read = [typeof(CardData).Namespace, typeof(RemoteCall).Namespace];

    /// <param name="folder">The working copy, or where a published game lies.</param>
    public static IReadOnlyList<ContentCheck> Of(Assembly program, string folder) =>
        Directory.Exists(Path.Combine(folder, "src")) ? [new("everything is used", _ => Unused(program, folder))] : [];

    private static IEnumerable<ContentFault> Unused(Assembly program, string folder)
    {
        var ours = program.GetReferencedAssemblies().Where(static name => name.Name!.StartsWith("Cowbell.", StringComparison.Ordinal)).Select(Assembly.Load).Append(program);
        var code = new UnusedCode(program.EntryPoint!, ours);
        return code.Methods.Where(static method => !method.IsSpecialName || _read.Contains(method.DeclaringType!.Namespace)).Select(method => Fault(method, "somebody who uses it", "nobody"))
            .Concat(code.UsedAfterAll.Select(method => Fault(method, "no reason to stay, for it is used", "one")));

        ContentFault Fault(MethodBase method, string expected, string found) => new(FindSource(method, folder), null, NameOf(method), expected, found);
    }

    private static string NameOf(MethodBase method) => $"{method.DeclaringType}.{(method.IsSpecialName ? method.Name["get_".Length..] : method.Name)}";

    /// <summary>File and line, as the debugger's symbols beside the program tell them.</summary>
    private static string FindSource(MethodBase method, string folder)
    {
        var written = method.GetCustomAttribute<StateMachineAttribute>()?.StateMachineType.GetMethod("MoveNext", CodeReader.Everything) ?? method;
        using var symbols = MetadataReaderProvider.FromPortablePdbStream(File.OpenRead(Path.ChangeExtension(method.Module.FullyQualifiedName, ".pdb")));
        var reader = symbols.GetMetadataReader();
        var steps = reader.GetMethodDebugInformation(MetadataTokens.MethodDefinitionHandle(written.MetadataToken & 0xFFFFFF)).GetSequencePoints();
        return steps.Where(static step => !step.IsHidden).Select(step => $"{Path.GetRelativePath(folder, reader.GetString(reader.GetDocument(step.Document).Name))}:{step.StartLine}")
            .FirstOrDefault(method.Module.Name);
    }
}

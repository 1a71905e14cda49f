using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using System.Reflection.Emit;
using System.Text.RegularExpressions;

namespace Cowbell.Workshop.Checks;

/// <summary>A text that code asks for.</summary>
/// <param name="Kind">Of which things each has such a text, with "$" for its id in the key; null for a single text.</param>
/// <param name="Asker">The class that asks.</param>
internal sealed record CodeText(string Key, Type? Kind, string Asker);

/// <summary>
/// Reads out of compiled code which texts it asks for, so that whoever writes a page needn't list them anywhere. Two marks tell a key:
/// it comes right before a call whose last parameter expects a constant, which the compiler then insists on; or it is called like
/// a message, as refusals (…Error) and what is said over a battle (…Toast) are.
/// </summary>
internal static partial class CodeTexts
{
    /// <summary>Only the log reads it.</summary>
    private const string Logged = "GetUserError";

    public static IEnumerable<CodeText> In(Assembly assembly) =>
        from type in assembly.GetTypes()
        from method in CodeReader.MethodsOf(type)
        from text in In(method)
        select text;

    private static IEnumerable<CodeText> In(MethodBase method)
    {
        var asker = NameOf(method.DeclaringType!);
        string? word = null;
        foreach (var step in CodeReader.Read(method))
        {
            if (word is not null && step.Kind == OperandType.InlineMethod && FindAsked(method, step.Number) is { } asked)
                yield return new CodeText(word, asked.IsGenericMethod ? asked.GetGenericArguments()[0] : null, asker);
            word = step.Kind == OperandType.InlineString ? method.Module.ResolveString(step.Number) : null;
            // A record brings its own name along.
            if (word is not null && Message().IsMatch(word) && word != asker && word != Logged) yield return new CodeText(word, null, asker);
        }
    }

    [GeneratedRegex("^[A-Z][A-Za-z]+(Error|Toast)$")] private static partial Regex Message();

    /// <summary>The called method, if its last parameter is a text's key.</summary>
    private static MethodBase? FindAsked(MethodBase caller, int token)
    {
        var called = CodeReader.FindCalled(caller, token);
        return called.GetParameters() is [.., var last] && last.ParameterType == typeof(string) && last.IsDefined(typeof(ConstantExpectedAttribute)) ? called : null;
    }

    /// <summary>Lambdas and waiting methods lie in classes that the compiler made inside the one that was written.</summary>
    private static string NameOf(Type type) => type.Name.Contains('<', StringComparison.Ordinal) && type.DeclaringType is { } outer ? NameOf(outer) : type.Name;
}

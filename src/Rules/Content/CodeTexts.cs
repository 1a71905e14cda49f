using System.Buffers.Binary;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using System.Reflection.Emit;
using System.Text.RegularExpressions;

namespace Cowbell.Rules.Content;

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

    private const BindingFlags Everything = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    private static readonly Dictionary<short, OpCode> _codes =
        typeof(OpCodes).GetFields().Select(static field => (OpCode)field.GetValue(null)!).ToDictionary(static code => code.Value);

    public static IEnumerable<CodeText> In(Assembly assembly) =>
        from type in assembly.GetTypes()
        from method in type.GetMethods(Everything).Concat<MethodBase>(type.GetConstructors(Everything))
        from text in In(method)
        select text;

    private static IEnumerable<CodeText> In(MethodBase method)
    {
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        var asker = NameOf(method.DeclaringType!);
        string? word = null;
        for (var at = 0; at < code.Length;)
        {
            var instruction = _codes[code[at] == 0xFE ? (short)(0xFE00 | code[at + 1]) : code[at]];
            at += instruction.Size;
            if (word is not null && instruction.OperandType == OperandType.InlineMethod && FindAsked(method, ReadNumber(code, at)) is { } asked)
                yield return new CodeText(word, asked.IsGenericMethod ? asked.GetGenericArguments()[0] : null, asker);
            word = instruction.OperandType == OperandType.InlineString ? method.Module.ResolveString(ReadNumber(code, at)) : null;
            // A record brings its own name along.
            if (word is not null && Message().IsMatch(word) && word != asker && word != Logged) yield return new CodeText(word, null, asker);
            at += SizeOf(instruction.OperandType, code, at);
        }
    }

    [GeneratedRegex("^[A-Z][A-Za-z]+(Error|Toast)$")] private static partial Regex Message();

    /// <summary>The called method, if its last parameter is a text's key.</summary>
    private static MethodBase? FindAsked(MethodBase caller, int token)
    {
        var called = caller.Module.ResolveMethod(token, caller.DeclaringType!.GetGenericArguments(), caller.IsGenericMethod ? caller.GetGenericArguments() : null)!;
        return called.GetParameters() is [.., var last] && last.ParameterType == typeof(string) && last.IsDefined(typeof(ConstantExpectedAttribute)) ? called : null;
    }

    /// <summary>Lambdas and waiting methods lie in classes that the compiler made inside the one that was written.</summary>
    private static string NameOf(Type type) => type.Name.Contains('<', StringComparison.Ordinal) && type.DeclaringType is { } outer ? NameOf(outer) : type.Name;

    private static int SizeOf(OperandType operand, byte[] code, int at) => operand switch
    {
        OperandType.InlineNone => 0,
        OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
        OperandType.InlineVar => 2,
        OperandType.InlineI8 or OperandType.InlineR => 8,
        OperandType.InlineSwitch => 4 + 4 * ReadNumber(code, at),
        _ => 4,
    };

    private static int ReadNumber(byte[] code, int at) => BinaryPrimitives.ReadInt32LittleEndian(code.AsSpan(at));
}

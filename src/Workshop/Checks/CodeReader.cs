/*
 * Decodes the IL bytes of methods into instructions and finds the texts, methods and fields that
 * they name. Read takes the opcode from a table, lets SizeOf measure what follows it and steps on
 * by both. The number it yields for a text, method or field is a token, which only means something
 * in the module of the method it was read from, so callers must pass that same method to
 * FindCalled or FindField.
 */
using System.Buffers.Binary;
using System.Reflection;
using System.Reflection.Emit;

namespace Cowbell.Workshop.Checks;

/// <summary>One step of compiled code, and the number of what it names, if it names something.</summary>
internal readonly record struct Instruction(OperandType Kind, int Number);

/// <summary>Reads the compiled code of a method, step by step.</summary>
internal static class CodeReader
{
    /// <summary>
    /// DeclaredOnly leaves out inherited members; whoever goes through all types of an assembly
    /// would otherwise meet them again in each derived type.
    /// </summary>
    public const BindingFlags Everything = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    /// <summary>
    /// Keyed by the opcode's value as a signed 16-bit number, so those of two bytes have negative
    /// keys: `ceq`, the bytes FE 01, is -511.
    /// </summary>
    private static readonly Dictionary<short, OpCode> _codes =
        typeof(OpCodes).GetFields().Select(static field => (OpCode)field.GetValue(null)!).ToDictionary(static code => code.Value);

    /// <summary>
    /// The static constructor is among them too, so code that sets up static fields is read as
    /// well.
    /// </summary>
    public static IEnumerable<MethodBase> MethodsOf(Type type) => type.GetMethods(Everything).Concat<MethodBase>(type.GetConstructors(Everything));

    public static IEnumerable<Instruction> Read(MethodBase method)
    {
        // Abstract methods have no body and yield no steps.
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (var at = 0; at < code.Length;)
        {
            // The byte FE announces an opcode of two bytes, and the cast brings both into the form
            // of the table's keys.
            var instruction = _codes[code[at] == 0xFE ? (short)(0xFE00 | code[at + 1]) : code[at]];
            at += instruction.Size;
            var size = SizeOf(instruction.OperandType, code, at);
            // Operands below four bytes give 0. Of an eight-byte one this is the lower half, and
            // of a switch the count of its targets.
            yield return new Instruction(instruction.OperandType, size >= 4 ? ReadNumber(code, at) : 0);
            at += size;
        }
    }

    /// <summary>Everything that stands between quotation marks.</summary>
    public static IEnumerable<string> WordsIn(Assembly assembly) =>
        from type in assembly.GetTypes()
        from method in MethodsOf(type)
        from step in Read(method)
        where step.Kind == OperandType.InlineString
        select method.Module.ResolveString(step.Number);

    /// <summary>The method that an instruction names.</summary>
    public static MethodBase FindCalled(MethodBase caller, int token) =>
        caller.Module.ResolveMethod(token, caller.DeclaringType!.GetGenericArguments(), caller.IsGenericMethod ? caller.GetGenericArguments() : null)!;

    /// <summary>The field that an instruction names.</summary>
    public static FieldInfo FindField(MethodBase user, int token) =>
        user.Module.ResolveField(token, user.DeclaringType!.GetGenericArguments(), user.IsGenericMethod ? user.GetGenericArguments() : null)!;

    /// <summary>
    /// These sizes must be exact, for a wrong one makes Read take operand bytes for opcodes from
    /// there on. A switch holds a count and then four bytes for each target: with 3 targets that is
    /// 4 + 4 * 3 = 16. Tokens, long jumps and the remaining kinds take four.
    /// </summary>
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

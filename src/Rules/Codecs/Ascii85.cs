/*
 * Turns each four bytes into one big-endian number and writes it as five base-85 digits; Decode
 * goes the opposite way. No length is stored: a last group of n bytes becomes n + 1 characters,
 * and Decode tells from their count how many bytes to keep. Line breaks and other characters
 * outside the alphabet end in a FormatException.
 */
using System.Buffers.Binary;
using System.Text;

namespace Cowbell.Rules.Codecs;

/// <summary>Bytes as printable text, five characters for every four bytes; "z" stands for four zero bytes.</summary>
public static class Ascii85
{
    private const char First = '!';
    private const char Last = 'u';
    private const char FourZeroBytes = 'z';

    public static string Encode(ReadOnlySpan<byte> bytes)
    {
        var text = new StringBuilder(bytes.Length * 5 / 4 + 5);
        Span<byte> group = stackalloc byte[4];
        Span<char> digits = stackalloc char[5];
        while (!bytes.IsEmpty)
        {
            var count = Math.Min(4, bytes.Length);
            // Clears what the previous group left, so a short last group is filled up with zeros.
            group.Clear();
            bytes[..count].CopyTo(group);
            bytes = bytes[count..];

            var value = BinaryPrimitives.ReadUInt32BigEndian(group);
            // Only a full group may shrink to "z", which decodes to four bytes. A single zero byte
            // at the end becomes "!!" instead.
            if (value == 0 && count == 4)
            {
                text.Append(FourZeroBytes);
                continue;
            }
            // Remainders yield the lowest digit first, so the array fills from the back.
            for (var i = 4; i >= 0; i--, value /= 85) digits[i] = (char)(First + value % 85);
            text.Append(digits[..(count + 1)]);
        }
        return text.ToString();
    }

    /// <param name="isTorn">The last group may be only half there; then nothing is read from it.</param>
    public static byte[] Decode(string text, bool isTorn = false)
    {
        var bytes = new List<byte>(text.Length * 4 / 5 + 4);
        Span<byte> group = stackalloc byte[4];
        for (var at = 0; at < text.Length;)
        {
            if (text[at] == FourZeroBytes)
            {
                bytes.AddRange([0, 0, 0, 0]);
                at++;
                continue;
            }

            var count = Math.Min(5, text.Length - at);
            if (isTorn && count < 5) break;
            if (count == 1) throw new FormatException($"Ascii85: a lone character '{text[at]}' at the end stands for nothing.");
            ulong value = 0;
            for (var i = 0; i < 5; i++)
            {
                // Missing digits count as the highest, to make up for those Encode cut off. The
                // byte 1 is written "!<"; filled with 'u' that gives 17195499, whose top byte is
                // 1, while filling with '!' gives 16581375 and a top byte of 0.
                var digit = i < count ? text[at + i] : Last;
                if (digit is < First or > Last)
                    throw new FormatException($"Ascii85: expected '{First}' to '{Last}' at {at + i}, found '{digit}'.");
                value = value * 85 + (uint)(digit - First);
            }
            // Five digits reach 4437053124, beyond 32 bits, hence the ulong and this check before
            // the cast.
            if (value > uint.MaxValue) throw new FormatException($"Ascii85: the group at {at} is more than four bytes hold.");

            BinaryPrimitives.WriteUInt32BigEndian(group, (uint)value);
            bytes.AddRange(group[..(count - 1)]);
            at += count;
        }
        return [.. bytes];
    }
}

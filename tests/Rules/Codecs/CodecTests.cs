using System.Text;
using Cowbell.Rules.Codecs;
using Cowbell.Rules.Core;
using Cowbell.Rules.Json;

namespace Cowbell.Rules.Tests.Codecs;

public sealed class CodecTests
{
    [Theory]
    [InlineData("4D616E", "9jqo")]
    [InlineData("00000000", "z")]
    [InlineData("00", "!!")]
    [InlineData("0000000000", "z!!")]
    [InlineData("FFFFFFFF", "s8W-!")]
    [InlineData("", "")]
    public void Ascii85_has_one_form_for_all_bytes(string bytes, string text)
    {
        Assert.Equal(text, Ascii85.Encode(Convert.FromHexString(bytes)));
        Assert.Equal(bytes, Convert.ToHexString(Ascii85.Decode(text)));
    }

    [Theory]
    [InlineData("9jq o")]
    [InlineData("9jqo\n")]
    [InlineData("9zqo!")]
    [InlineData("s8W-\"")]
    [InlineData("9jqo!9")]
    [InlineData("9jqv")]
    public void Ascii85_refuses_what_it_never_writes(string text) => Assert.Throws<FormatException>(() => Ascii85.Decode(text));

    [Theory]
    [InlineData("")]
    [InlineData("زنگوله: «جفتک!» 🐐")]
    public void Texts_come_back_from_their_compressed_and_encrypted_forms(string text)
    {
        using var _ = Current.Enter(new CipherKey("0123456789abcdef0123456789abcdef", "fedcba9876543210"));
        Assert.Equal(text, GZip.Unzip(GZip.Zip(text)));
        Assert.Equal(text, TextCipher.Decrypt(TextCipher.Encrypt(text)));
        Assert.Equal(text, Serialization.Deserialize<string>(Serialization.Serialize(text, compress: true, encrypt: true), decrypt: true));
        Assert.Equal(text, Serialization.Deserialize<string>(Encoding.ASCII.GetBytes(GZip.Zip(text)), decompress: true));
    }

    [Fact]
    public void Damaged_texts_say_what_to_look_at()
    {
        var error = Assert.Throws<CompressionException>(() => GZip.Unzip("9jqo"));
        Assert.Equal("Decompression failed. Make sure compression is enabled on the server.", error.Message);
        Assert.Contains("settings", Assert.Throws<InvalidOperationException>(() => TextCipher.Encrypt("secret")).Message);

        string encrypted;
        using (Current.Enter(new CipherKey("0123456789abcdef", "fedcba9876543210"))) encrypted = TextCipher.Encrypt("secret");
        using var _ = Current.Enter(new CipherKey("another key here", "fedcba9876543210"));
        Assert.ThrowsAny<Exception>(() => TextCipher.Decrypt(encrypted));
    }

    [Fact]
    public void Plain_values_travel_without_quotes()
    {
        Assert.Equal(("text", "5"), (Serialization.Serialize("text"), Serialization.Serialize(5)));
        Assert.Equal((42, true), (Serialization.Deserialize<int>("42"), Serialization.Deserialize<bool>("true")));
    }
}

/*
 * Pins down how text tables are parsed and how values, plural words and level labels are put into
 * texts. The methods under test are called without any account or other state, so each row stands
 * alone.
 */
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Tests.Texts;

public sealed class TextTests
{
    /// <summary>
    /// Rows are joined by a slash and fields by a bar. A comma at the very end of the text adds no
    /// field, but one before a line break adds an empty one.
    /// </summary>
    [Theory]
    [InlineData("a,b\r\nc,\"d,e\"", "a|b/c|d,e")]
    [InlineData("\"x\"\"y\"", "x\"y")]
    [InlineData("a,b,", "a|b")]
    [InlineData("a,b,\n", "a|b|")]
    [InlineData("\"two\nlines\",\"\"\rz", "two\nlines|/z")]
    public void Tables_are_read_as_they_are_written(string text, string rows) =>
        Assert.Equal(rows, string.Join("/", CsvReader.Read(text)!.Select(row => string.Join("|", row))));

    /// <summary>
    /// A digit after the dollar is plain text here, so "$1" with 5 gives "51".
    /// </summary>
    [Theory]
    [InlineData("$ of $", "5 of 5")]
    [InlineData("$1", "51")]
    public void A_single_value_fills_every_dollar(string text, string filled) => Assert.Equal(filled, text.WithParam(5));

    [Fact]
    public void A_large_number_is_written_as_everywhere_else() => Assert.Equal("Open 1,250 orbs", "Open $ [orb|orbs]".WithParam(1250));

    [Fact]
    public void Several_values_fill_their_numbers() => Assert.Equal("b a ", "$2 $1 $3".WithParams("a", "b", null));

    /// <summary>
    /// The second value brings its own brackets, so values are filled in before words are chosen.
    /// </summary>
    [Theory]
    [InlineData(1, "Open 1 orb, 1 turn")]
    [InlineData(21, "Open 21 orbs, 21 turns")]
    public void Words_fit_the_number_before_them(int count, string text) => Assert.Equal(text, "Open $1 [orb|orbs], $2".WithParams($"{count}", $"{count} [turn|turns]"));

    /// <summary>
    /// Index 17 is 17 % 9 + 1 = 9 and 17 / 9 + 1 = 2, hence "9-2".
    /// </summary>
    [Theory]
    [InlineData(0, "1-1")]
    [InlineData(8, "9-1")]
    [InlineData(9, "1-2")]
    [InlineData(17, "9-2")]
    public void Levels_are_counted_in_nines(int index, string label) => Assert.Equal(label, StringUtility.GetCampaignLevel(index));
}

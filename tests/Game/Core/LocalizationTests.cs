/*
 * Checks how tables of words sent by the server are laid over the game's own Persian texts. A
 * table becomes effective only when its Data is set and InitializeLocalization is called after
 * that. Dynamic texts are then read by key, and static texts appear on the labels of pages.
 */
using Cowbell.Game.Core;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Content;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.Tests.Core;

public sealed class LocalizationTests
{
    /// <summary>
    /// Holds the awkward cases of the format: a quoted cell with doubled quotes, an empty Persian
    /// cell for No, and a last row with too few cells, which must not spoil the others.
    /// </summary>
    private const string Table = "Key,English(en),Persian(fa)\r\nYes,Yes,\"آری، \"\"حتماً\"\"\"\r\nNo,No,\r\nNewKey,New,تازه\r\nShort,only\r\n";

    /// <summary>
    /// In the second table the space before (fa) keeps the column from being recognised, so Yes
    /// stays the game's own word, just as with an empty table.
    /// </summary>
    [Theory]
    [InlineData(Table, "آری، \"حتماً\"", "تازه")]
    [InlineData("Key,English(en),Persian (fa)\nYes,Yes,x", "بله", null)]
    [InlineData("", "بله", null)]
    public void The_servers_words_hold_until_they_are_taken_back_and_a_missing_one_keeps_the_games_own(string table, string yes, string? added)
    {
        var content = GameContent.Open(ContentFolder.Written);
        using var stage = new Stage();
        using var _ = stage.Enter();
        GameContext.Instance.Put(content);
        GameContext.Instance.Put(content.Texts);
        // Keeps the original data before Speak overwrites it. Putting it back must also remove
        // NewKey, which only the server's table had.
        var own = content.Catalogue.DynamicTexts.Data;
        Assert.Equal((yes, "نه", added), Speak(table));
        Assert.Equal(("بله", "نه", null), Speak(own));

        (string?, string?, string?) Speak(string data)
        {
            content.Catalogue.DynamicTexts.Data = data;
            LocalizationController.InitializeLocalization();
            return (DynamicTexts.Instance["Yes"], DynamicTexts.Instance["No"], DynamicTexts.Instance["NewKey"]);
        }
    }

    [Fact]
    public void Labels_of_pages_take_the_new_words()
    {
        using var shell = new Shell(content: GameContent.Open(ContentFolder.Written));
        shell.Do(() =>
        {
            Rules.Core.Current.Get<GameContent>().Catalogue.StaticTexts.Data = "Key,Persian(fa)\nSettings,پیچ و مهره";
            LocalizationController.InitializeLocalization();
            // The page is opened after the new words are in force, so its labels are made with
            // them.
            shell.Navigation.NavigateToView(Game.App.UIViewName.SettingsPopUp);
        });
        Assert.Contains(shell.Stage.Root.All<Label>(), label => label.Text == "پیچ و مهره");
    }
}

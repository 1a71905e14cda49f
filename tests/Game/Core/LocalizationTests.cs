using Cowbell.Game.Core;
using Cowbell.Game.Tests.App;
using Cowbell.Rules.Content;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.Tests.Core;

public sealed class LocalizationTests
{
    private const string Table = "Key,English(en),Persian(fa)\r\nYes,Yes,\"آری، \"\"حتماً\"\"\"\r\nNo,No,\r\nNewKey,New,تازه\r\nShort,only\r\n";

    [Theory]
    [InlineData(1, Table, "آری، \"حتماً\"", "تازه")]
    [InlineData(0, Table, "بله", null)]
    [InlineData(1, "Key,English(en),Persian (fa)\nYes,Yes,x", "بله", null)]
    [InlineData(1, "", "بله", null)]
    public void Newer_texts_win_and_a_missing_one_keeps_its_last_wording(int newer, string table, string yes, string? added)
    {
        var content = GameContent.Open(ContentFolder.Written);
        using var stage = new Stage();
        using var _ = stage.Enter();
        GameContext.Instance.Put(content);
        GameContext.Instance.Put(content.Texts);
        (content.Catalogue.DynamicTexts.Data, content.Catalogue.DynamicTexts.Version) = (table, content.TextVersions.Dynamic + (ulong)newer);
        LocalizationController.InitializeLocalization();
        Assert.Equal((yes, "نه", added), (DynamicTexts.Instance["Yes"], DynamicTexts.Instance["No"], DynamicTexts.Instance["NewKey"]));
    }

    [Fact]
    public void Labels_of_pages_take_the_new_words()
    {
        using var shell = new Shell(content: GameContent.Open(ContentFolder.Written));
        shell.Do(() =>
        {
            var statics = Rules.Core.Current.Get<GameContent>().Catalogue.StaticTexts;
            (statics.Data, statics.Version) = ("Key,Persian(fa)\nSettings,پیچ و مهره", 99);
            LocalizationController.InitializeLocalization();
            shell.Navigation.NavigateToView(Game.App.UIViewName.SettingsPopUp);
        });
        Assert.Contains(shell.Stage.Root.All<Label>(), label => label.Text == "پیچ و مهره");
    }
}

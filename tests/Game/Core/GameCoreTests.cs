/*
 * Checks the state that belongs to one player or one stage: wallet, preferences, tips, guest names
 * and text that appears bit by bit. The services are reached through static members that answer
 * for whatever stage or preferences are entered at the moment, so each test enters a stage and
 * puts what it needs into the context before it asks. A new Preferences over the same folder plays
 * the part of the next program start.
 */
using Cowbell.Game.Core;
using Cowbell.Rules.Core;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.Tests.Core;

public sealed class GameCoreTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("cowbell").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void Every_stage_has_its_own_account_and_tells_its_own_pages()
    {
        using var first = new Stage();
        using var second = new Stage();
        // ToArray runs the lambda for both stages at once, and each stage is left again when its
        // lambda returns. The first wallet gets 0 coins, the second 1.
        var wallets = new[] { first, second }.Select((stage, i) =>
        {
            using var _ = stage.Enter();
            var account = new Account(new Catalogue(), new GameClock(TimeProvider.System));
            account.Wallet["Coin"] = i;
            GameContext.Instance.Put(account);
            return new SceneObject("wallet", stage.Root).Add<WalletPage>();
        }).ToArray();

        using (second.Enter()) UserWallet.Instance.SyncWallet(new Dictionary<string, long> { ["XP"] = 1 });
        using (first.Enter()) Assert.Equal(0, UserWallet.Instance["Coin"]);
        // The sync named only XP, so the coins that it didn't mention must still be there.
        using (second.Enter()) Assert.Equal(1, UserWallet.Instance["Coin"]);
        // The coins were set before the pages listened and count for nothing. Only the sync in the
        // second stage is told, and only to the page of that stage.
        Assert.Equal([0, 1], wallets.Select(page => page.Told));
    }

    [Fact]
    public void Settings_outlive_the_program_and_nobody_else_can_read_them()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        using (Current.Enter(new Preferences(_folder)))
        {
            Assert.Equal((true, true, 1), (GameSettingsUtility.IsMusicOn, GameSettingsUtility.IsVibrateOn, GameSettingsUtility.GameplaySpeed));
            GameSettingsUtility.SetMusicOn(false);
            GameSettingsUtility.SetGameplaySpeed(3);
            Preferences.Instance.Set("AuthToken", "open sesame");
        }

        using (Current.Enter(new Preferences(_folder)))
        {
            Assert.Equal((false, 3, "open sesame"), (GameSettingsUtility.IsMusicOn, GameSettingsUtility.GameplaySpeed, Preferences.Instance.GetString("AuthToken")));
            // A speed of 3 was kept above, but 7 is not accepted and reads as the default, 1.
            GameSettingsUtility.SetGameplaySpeed(7);
            Assert.Equal(1, GameSettingsUtility.GameplaySpeed);
        }

        // The token could be read back through Preferences, yet no file in the folder may hold it
        // as plain text.
        foreach (var file in Directory.EnumerateFiles(_folder)) Assert.DoesNotContain("sesame", File.ReadAllText(file));
        File.WriteAllText(Path.Combine(_folder, "preferences"), "scribble");
        // A file that can't be read doesn't stop the start: the settings begin empty, and the bad
        // file is kept under another name.
        Assert.Equal("", new Preferences(_folder).GetString("AuthToken"));
        Assert.True(File.Exists(Path.Combine(_folder, "preferences.broken")));
    }

    /// <summary>A full disk, or another program that looks at the file.</summary>
    [Fact]
    public void Settings_that_cannot_be_written_now_are_written_with_the_next()
    {
        var settings = new Preferences(_folder);
        // A directory with the name of the temporary file makes the write fail on any system,
        // without filling a disk or changing permissions.
        var obstacle = Directory.CreateDirectory(Path.Combine(_folder, "preferences.tmp"));
        settings.Set("Music", false);
        Assert.NotNull(settings.Trouble);
        // The default asked for is true, so false can only come from the value that was set, which
        // memory keeps although the write failed.
        Assert.False(settings.GetBool("Music", true));

        obstacle.Delete();
        settings.Set("Sound", false);
        Assert.Null(settings.Trouble);
        // Only Sound was set after the obstacle had gone. Music is in the file too because a write
        // covers all settings, not just the changed one.
        Assert.False(new Preferences(_folder).GetBool("Music", true));
    }

    [Fact]
    public void Tips_come_back_only_after_others()
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var texts = new DynamicTexts();
        texts.LoadStringTable(Enumerable.Range(1, 6).ToDictionary(i => $"Tip_{i}", i => $"tip {i}"));
        var account = new Account(new Catalogue(), new GameClock(TimeProvider.System), texts);
        // Seven tips meet six texts, so Tip_7 has nothing to show. Index 5 is Tip_6, which is
        // barred below from showing everywhere. Tip_1 to Tip_5 remain.
        account.Catalogue.TipCollection.Tips = [.. Enumerable.Range(1, 7).Select(i => new TipData { TextKey = $"Tip_{i}" })];
        account.Catalogue.TipCollection.Tips[5]!.ShowEverywhere = false;
        GameContext.Instance.Put(account);
        GameContext.Instance.Put(new Preferences(_folder));

        // Five have a text and fit here: two rest, three can come.
        var read = Enumerable.Range(0, 60).Select(_ => TipProvider.GetRandomTip(null)).ToList();
        Assert.Equal(5, read.Distinct().Count());
        // Slides a window of three over the sixty tips: no tip may equal either of the two before
        // it.
        for (var i = 2; i < read.Count; i++) Assert.Equal(3, read.GetRange(i - 2, 3).Distinct().Count());
    }

    /// <summary>
    /// The number of a guest is put in place of the $ and its Persian digits become Latin ones. A
    /// name that merely begins with the word for guest has no number and stays as it is, and null
    /// becomes an empty text.
    /// </summary>
    [Theory]
    [InlineData("مهمان ۰۰۴۲", "Guest 0042")]
    [InlineData("مهمان خوانده", "مهمان خوانده")]
    [InlineData(null, "")]
    public void Only_a_guest_without_a_name_is_translated(string? name, string read)
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var texts = new DynamicTexts();
        texts.LoadStringTable(new Dictionary<string, string> { ["GuestName"] = "Guest $" });
        GameContext.Instance.Put(texts);
        Assert.Equal(read, PlayerName.Read(name));
    }

    [Theory]
    [InlineData(true, "a ", "a b ", "a b c")]
    [InlineData(false, "a", "a ", "a b", "a b c")]
    public void A_text_is_spoken_word_by_word_or_letter_by_letter(bool words, params string[] seen)
    {
        using var stage = new Stage();
        using var _ = stage.Enter();
        var label = new SceneObject("text", stage.Root).Add<Label>();
        Assert.Null(label.DoText("", 1, words));
        label.DoText("a b c", 1, words);

        var shown = new List<string>();
        // Seventy frames of a sixtieth of a second make about 1.17 seconds, a little more than the
        // 1 given to DoText, so the text is complete at the end.
        for (var frame = 0; frame < 70; frame++)
        {
            stage.Advance(1 / 60.0);
            if (shown.LastOrDefault() != label.Text) shown.Add(label.Text);
        }
        Assert.Equal("a b c", shown[^1]);
        // Only the listed steps are compared, and their order with them. Other steps, such as "a b
        // " when going letter by letter, are passed over.
        Assert.Equal(seen, shown.Where(seen.Contains));
    }

    private sealed class WalletPage : Component
    {
        public int Told { get; private set; }

        protected override void Enabled() => Listen<StorageObjectUpdated>("wallet_get", _ => Told++);
    }
}

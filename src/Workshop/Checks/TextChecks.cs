/*
 * Builds the content checks that concern texts, among them the one for words that are wanted and
 * missing. With hands out three checks, whose work runs only when a check is given its content.
 * For missing words, the functions in _needs turn records into WantedText, and Asked does the same
 * for what CodeTexts finds in the given assemblies. Both streams are joined with the records
 * first, so a key that a record and code both want is reported at the record. The other two checks
 * compare the keys of both tables and ask every level of every card for names that its text leaves
 * unanswered.
 */
using System.Reflection;
using Cowbell.Rules.Content;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;

namespace Cowbell.Workshop.Checks;

/// <summary>
/// Whatever is told in words must have them: what a definition names, and what code asks for. Each missing text is named once,
/// at the first place that wants it. A record without its words can be played all the same.
/// </summary>
public static class TextChecks
{
    /// <summary>What records say beside that for which code asks by their ids.</summary>
    private static readonly IReadOnlyList<Func<GameContent, IEnumerable<WantedText>>> _needs =
    [
        Needs<CardData>(card => [$"{card.Id}_Name", $"{card.Id}_Description", .. card.Levels.Skip(1).Select((_, i) => $"{card.Id}_Level{i + 2}_Diff")]),
        Needs<CharacterData>(character => character.IsBotOnly ? [] : [$"{character.ShardId}_Title"]),
        Needs<ElixirData>(elixir => [$"{elixir.BankItemId}_Title"]),
        Needs<StatusData>(status => [$"Status_Title_{status.Type}"]),
        Needs<TagData>(tag => [$"{tag.Tag}_TagName"]),
        Needs<CampaignData>(campaign => (campaign.Levels ?? []).SelectMany((_, i) => new[] { $"{campaign.Id}_Level{i}_Title", $"{campaign.Id}_Level{i}_Desc" })),
        Needs<ChallengeData>(challenge => (challenge.Levels ?? []).Select((_, i) => $"{challenge.Id}_Level{i}_Desc")),
        Needs<EventSeasonData>(season => (season.Levels ?? []).Select((_, i) => $"{season.Id}_Level{i}_Desc").Concat([$"{season.Id}_Found", $"{season.Id}_LastScene", $"{season.Id}_End"])),
        Needs<DialogData>(dialog => dialog.Messages.Length == 0 ? ["_messages"] : dialog.Messages),
        Needs<CharacterDialogData>(dialog => [$"{dialog.CharacterId}_Name"]),
        Needs<CurrencyDef>(currency => currency.Operator == BankOperator.Set || currency.Id == "TutorialOrb" ? [] : [$"{currency.Id}_Title", $"{currency.Id}_Desc"]),
        Needs<OrbData>(orb => [orb.TitleKey ?? $"{orb.Id}_Title", orb.DescriptionKey ?? $"{orb.Id}_Desc"]),
        Needs<OrbPillarItem>(group => [$"{group.DescKey}"]),
        Needs<ChestData>(chest => [$"{chest.Id}_Title", $"{chest.Id}_Desc"]),
        Needs<SupplyTabData>(tab => [$"Supply_Tab_{tab.Id}"]),
        Needs<SupplySubTabData>(subTab => [$"Supply_SubTab_{subTab.Id}"]),
        Needs<AchievementData>(achievement => [$"Achievement_{achievement.Id}_Desc"]),
        Needs<DailyReward>(calendar => MissionCollection.TryGetMonthlyRewardMonth(calendar.Id, out var month) ? [$"MonthName_{month}"] : [$"DailyRewardTitle_{calendar.Id}", $"DailyRewardDesc_{calendar.Id}"]),
        Needs<Letter>(letter => [letter.Title, letter.Message]),
        Needs<TipData>(tip => [tip.TextKey]),
        Needs<NotificationDefBase>(reminder => (reminder.Ids ?? []).SelectMany(id => new[] { $"{id}_Notif_Title", $"{id}_Notif_Text" })),
        Needs<BlitzEventDefinition>(tournament => [$"Blitz_Title_{tournament.Id}", $"Blitz_Subtitle_{tournament.Id}", $"Blitz_Description_{tournament.Id}"]),
    ];

    /// <param name="code">Whose texts are asked for.</param>
    public static IReadOnlyList<ContentCheck> With(params IReadOnlyList<Assembly> code) =>
    [
        new("nobody is at a loss for words", content => _needs.SelectMany(need => need(content))
            .Concat(code.SelectMany(CodeTexts.In).SelectMany(text => Asked(content, text)))
            .Where(text => content.LacksText(text.Key)).DistinctBy(static text => text.Key)
            .Select(text => new ContentFault(text.File, null, text.Place, $"a text {text.Key}", content.FindMisplaced(text.Key)))),
        new("no text stands in both tables", content => content.StaticTable.Keys.Where(content.DynamicTable.ContainsKey)
            .Select(static key => new ContentFault("texts/static.csv", key, "key", "a key that stands once", "one that stands among the run-time texts too"))),
        new("cards know the numbers in their texts", content =>
            from place in DefinitionChecks.Each<CardData>(content)
            from level in Enumerable.Range(0, place.Record.Levels.Length)
            from name in place.Record.GetUnansweredNames(level)
            select new ContentFault(place.Found.File, place.Record.Id, $"{place.Found.Path}.Levels[{level}]", $"an effect or status named {name}, as the card's text asks", null)),
    ];

    /// <summary>
    /// A key together with whoever wants it. For a record these are its file and path, for code the
    /// word "code" and the asker. Duplicates are dropped by Key alone, so File and Place are those
    /// of whichever came first.
    /// </summary>
    private sealed record WantedText(string Key, string File, string Place);

    /// <summary>
    /// Hides the record type behind a function over the whole content, so that needs of different
    /// types fit into one list. Each key carries the file and path of its record, and an empty list
    /// of keys means that the record wants nothing. For example, a card "Axe" with three levels
    /// wants Axe_Name, Axe_Description, Axe_Level2_Diff and Axe_Level3_Diff: the first level is
    /// skipped, and i + 2 starts the count at 2. Campaigns, challenges and seasons count their
    /// levels from 0.
    /// </summary>
    private static Func<GameContent, IEnumerable<WantedText>> Needs<T>(Func<T, IEnumerable<string>> keys) where T : class =>
        content => content.FindRecords<T>().SelectMany(found => keys(found.Record).Select(key => new WantedText(key, found.File, found.Path)));

    /// <summary>A single text, or one for each thing of a kind that exists.</summary>
    private static IEnumerable<WantedText> Asked(GameContent content, CodeText text) => text.Kind switch
    {
        null => [new(text.Key, "code", text.Asker)],
        { IsEnum: true } kind => Enum.GetNames(kind).Where(static id => id != "None").Select(id => new WantedText(text.Key.WithParam(id), "code", text.Asker)),
        var kind => content.FindRecords(kind).Select(found => new WantedText(text.Key.WithParam(IdOf(found.Record)), found.File, found.Path)),
    };

    /// <summary>
    /// Asked knows the kind only as a Type at run time, hence the reflection. A public property Id
    /// that is missing, null or not a string ends in the exception and not in a ContentFault, so a
    /// kind that code asks texts for must have a string Id on each of its records.
    /// </summary>
    private static string IdOf(object record) => record.GetType().GetProperty("Id")?.GetValue(record) as string
        ?? throw new InvalidOperationException($"Texts are asked for by the id of a {record.GetType().Name}, which has none.");
}

/*
 * Builds the checks that report every text key a definition calls for but the content's texts
 * don't hold. Most entries pair a record type with a function from one record to its keys; Needs
 * runs that function over the records that DefinitionChecks finds, and Missing turns each unknown
 * key into a fault. Characters and potions come from the catalogue instead and call Missing
 * directly with their own file and id. One check looks at names inside card texts, not at keys.
 */
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Definitions.Statuses;
using Cowbell.Rules.Levels;

namespace Cowbell.Rules.Content;

/// <summary>Whatever a definition names in words must have them. A record without its words can be played all the same.</summary>
public static class TextChecks
{
    /// <summary>
    /// Level keys don't all count alike. A card's first level needs no text of its own, so three
    /// levels ask for _Level2_Diff and _Level3_Diff, while campaigns, challenges and seasons count
    /// from _Level0 and take absent levels as none. A dialog without messages asks for the key
    /// _messages, so that it yields a fault instead of passing unseen, unless a text has that key.
    /// An orb's own key replaces the one built from its id.
    /// </summary>
    public static IReadOnlyList<ContentCheck> All { get; } =
    [
        Needs<CardData>(card => [$"{card.Id}_Name", $"{card.Id}_Description", .. card.Levels.Skip(1).Select((_, i) => $"{card.Id}_Level{i + 2}_Diff")]),
        Needs<StatusData>(status => [$"Status_Title_{status.Type}", $"{status.Type}_Description"]),
        Needs<TagData>(tag => [$"{tag.Tag}_TagName"]),
        Needs<CampaignData>(campaign => [$"{campaign.Id}_Title", $"{campaign.Id}_ShortTitle", $"{campaign.Id}_Desc",
            .. (campaign.Levels ?? []).SelectMany((_, i) => new[] { $"{campaign.Id}_Level{i}_Title", $"{campaign.Id}_Level{i}_Desc" })]),
        Needs<ChallengeData>(challenge => [$"{challenge.Id}_Title", $"{challenge.Id}_Desc", .. (challenge.Levels ?? []).Select((_, i) => $"{challenge.Id}_Level{i}_Desc")]),
        Needs<EventSeasonData>(season => [$"{season.Id}_Title", $"{season.Id}_Subtitle", $"{season.Id}_Desc", .. (season.Levels ?? []).Select((_, i) => $"{season.Id}_Level{i}_Desc")]),
        Needs<DialogData>(dialog => dialog.Messages.Length == 0 ? ["_messages"] : dialog.Messages),
        Needs<CharacterDialogData>(dialog => [$"{dialog.CharacterId}_Name"]),
        Needs<GearData>(gear => [$"{gear.Id}_Title", $"{gear.Id}_Desc"]),
        Needs<CurrencyDef>(currency => currency.Operator == BankOperator.Set || currency.Id == "TutorialOrb" ? [] : [$"{currency.Id}_Title", $"{currency.Id}_Desc"]),
        Needs<OrbData>(orb => [orb.TitleKey ?? $"{orb.Id}_Title", orb.DescriptionKey ?? $"{orb.Id}_Desc"]),
        Needs<OrbPillarItem>(group => [$"{group.DescKey}"]),
        Needs<ChestData>(chest => [$"{chest.Id}_Title", $"{chest.Id}_Desc"]),
        Needs<AvatarAssetData>(frame => [$"{frame.Id}_Title", $"{frame.Id}_Desc"]),
        Needs<SupplyTabData>(tab => [$"Supply_Tab_{tab.Id}"]),
        Needs<SupplySubTabData>(subTab => [$"Supply_SubTab_{subTab.Id}"]),
        Needs<DailyTask>(task => [$"{task.Type}_Title", $"{task.Type}_Desc"]),
        Needs<AchievementData>(achievement => [$"Achievement_{achievement.Id}_Desc"]),
        Needs<TipData>(tip => [tip.TextKey]),
        Needs<NotificationDefBase>(reminder => (reminder.Ids ?? []).SelectMany(id => new[] { $"{id}_Notif_Title", $"{id}_Notif_Text" })),
        Needs<BlitzEventDefinition>(tournament => [$"Blitz_Title_{tournament.Id}", $"Blitz_Subtitle_{tournament.Id}", $"Blitz_Description_{tournament.Id}"]),
        new("cards know the numbers in their texts", content =>
            from place in DefinitionChecks.Each<CardData>(content)
            from level in Enumerable.Range(0, place.Record.Levels.Length)
            from name in place.Record.GetUnansweredNames(level)
            select new ContentFault(place.Found.File, place.Record.Id, $"{place.Found.Path}.Levels[{level}]", $"an effect or status named {name}, as the card's text asks", null)),
        new("characters have names", content => content.Catalogue.Characters.Characters.SelectMany(character =>
            Missing(content, content.FileOf(character), character.Id, "Id", [$"{character.Id}_Name", $"{character.Id}_Description", .. character.IsBotOnly ? [] : new[] { $"{character.ShardId}_Title" }]))),
        new("potions have names", content => content.Catalogue.Elixirs.Elixirs.SelectMany(elixir =>
            Missing(content, content.FileOf(elixir), elixir.Id, "Id", [$"{elixir.Id}_Name", $"{elixir.Id}_Description", $"{elixir.BankItemId}_Title"]))),
    ];

    /// <summary>
    /// The check bears the type's name, as in "GearData: texts", so renaming the type renames the
    /// check. Its faults carry no id; the record's path tells where it lies.
    /// </summary>
    private static ContentCheck Needs<T>(Func<T, IEnumerable<string>> keys) where T : class => new($"{typeof(T).Name}: texts",
        content => DefinitionChecks.Each<T>(content).SelectMany(place => Missing(content, place.Found.File, null, place.Found.Path, keys(place.Record))));

    /// <summary>
    /// Keys are looked up only as the faults are read, and a key listed twice is reported twice.
    /// Gear with the id Hat that lacks only its description gives one fault, "a text Hat_Desc".
    /// </summary>
    private static IEnumerable<ContentFault> Missing(GameContent content, string file, string? id, string field, IEnumerable<string> keys) =>
        keys.Where(key => !content.Texts.IsValidKey(key)).Select(key => new ContentFault(file, id, field, $"a text {key}", null));
}

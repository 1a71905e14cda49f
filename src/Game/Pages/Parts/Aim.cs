using System.Globalization;
using Cowbell.Game.Services;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Parts;

/// <summary>The next thing to want, for whoever has come to the end of something.</summary>
/// <param name="Go">Leads to where it is reached.</param>
public sealed record Aim(string Text, Action Go)
{
    /// <summary>A story that goes on; then the star that is nearest, and the next season's day.</summary>
    public static Aim? Find()
    {
        if (FindFeast() is { } feast) return feast;
        if (ChallengeCollection.Instance.Challenges?.Find(static challenge => challenge.HasNewLevel()) is { } challenge && Behind(UIViewName.ChallengePage) is { } challenges)
            return new Aim(DynamicTexts.GetText("TalesGoOn_Challenge").WithParam(challenge.Title), challenges);
        return FindStar() ?? FindNextFeast();
    }

    /// <summary>What is still told to whoever has won all tales: the village's letters, and the feast that is on or the next one.</summary>
    public static IEnumerable<Aim> FindStories() => new[] { FindLetters(), FindFeast() ?? FindNextFeast() }.OfType<Aim>();

    /// <summary>Until the last one has come. Each lies there for longer than it takes the next to arrive.</summary>
    private static Aim? FindLetters()
    {
        var config = InboxConfig.Instance;
        var told = config.Tale.FindLastIndex(static letter => InboxController.Instance.Messages.Any(message => message.Title?.Key == letter.Title));
        return told < 0 || told == config.Tale.Count - 1 || Behind(UIViewName.InboxPage) is not { } inbox ? null
            : new Aim(DynamicTexts.GetText("TalesGoOn_Letters").WithParam(config.TaleGoesOn), inbox);
    }

    private static Aim? FindFeast() =>
        EventLevelCollection.Instance.Running.FirstOrDefault(static season => season.CanContinue()) is { } season && Behind(UIViewName.EventHomePage) is { } theatre
            ? new Aim(DynamicTexts.GetText("TalesGoOn_Event").WithParam(season.Title), theatre) : null;

    private static Aim? FindNextFeast()
    {
        if (EventLevelCollection.Instance.Next is not { Start: { } start } next || Behind(UIViewName.EventHomePage) is not { } feasts) return null;
        var (day, month) = DateTimeUtility.SayDay(start);
        return new Aim(DynamicTexts.GetText("TalesGoOn_Next").WithParams(next.Title, day, month), feasts);
    }

    private static Action? Behind(int page) => Door.To(page) is { IsOpen: true } door ? () => door.Enter() : null;

    /// <summary>Of his own animals the one who lacks the fewest shards; who has them all waits among the heroes already.</summary>
    private static Aim? FindStar()
    {
        var nearest = (UserCharacterCollection.Instance.Characters ?? [])
            .Select(static owned => (Data: owned.GetCharacterData(), Owned: owned)).Where(static entry => entry.Data is { RequiresVisualUpdate: false })
            .Select(static entry => (Data: entry.Data!, Progress: ShardProgress.Of(entry.Data!, entry.Owned))).Where(static entry => !entry.Progress.IsReady)
            .OrderBy(static entry => entry.Progress.Required - entry.Progress.Shards).FirstOrDefault();
        return nearest is not { Data: { } hero, Progress: { } progress } ? null
            : new Aim((progress.Fee is { Value: > 0 } ? DynamicTexts.GetText("TalesGoOn_StarWithFee") : DynamicTexts.GetText("TalesGoOn_Star"))
                .WithParams(hero.Name, $"{progress.Required - progress.Shards}", string.Create(CultureInfo.InvariantCulture, $"{progress.Fee?.Value:N0}")), () => ItemFinder.Find(new BankItem(hero.ShardId, progress.Required)));
    }
}

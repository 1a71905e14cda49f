using System.Globalization;
using Cowbell.Game.BattleView;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Net.Entry;
using Cowbell.Game.Pages.Team;
using Cowbell.Game.Services;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Matches;

/// <summary>
/// One kind of battle, with everything in which it differs from the others: how its team is chosen, how it begins, what the player
/// may do in it, how he gets out, what it brings, and where he goes then. Pages and displays ask it. A new kind is a class in this
/// folder with a constructor without parameters; nobody has to list it. It keeps nothing: what belongs to one battle comes along.
/// </summary>
public abstract partial class MatchKind
{
    private static readonly Dictionary<LevelType, MatchKind> _kinds = (
        from type in typeof(MatchKind).Assembly.GetTypes()
        where type.IsSubclassOf(typeof(MatchKind)) && !type.IsAbstract
        select (MatchKind)Activator.CreateInstance(type)!).ToDictionary(static kind => kind.Type);

    /// <exception cref="NotSupportedException">Nobody has built it yet.</exception>
    public static MatchKind Of(LevelType type) => _kinds.GetValueOrDefault(type)
        ?? throw new NotSupportedException($"There are no battles of the kind {type} yet: expected a class for them in Game/Matches.");

    /// <summary>Its name in records and on the wire.</summary>
    public abstract LevelType Type { get; }

    /// <summary>Somebody else plays at the same time: nobody can stop the battle, hasten it, or choose for the other side here.</summary>
    public virtual bool IsLive => false;

    /// <summary>Whether lessons belong into it. While one leads the player by the hand there is no break and no way out, and whoever loses for the first time hears a kind word.</summary>
    public virtual bool HasLessons => true;

    /// <summary>Whether the player may take a potion along.</summary>
    public virtual bool TakesElixir => false;

    protected static NavigationController Navigation => NavigationController.Instance;

    /// <summary>The very first battle is a lesson itself: it goes its own way at its own pace, without the player's two switches.</summary>
    public virtual bool IsFirstLesson(GameplayData battle) => false;

    /// <summary>Whether the card that fells most shines: so the player learns to look for it. Afterwards the choice is his.</summary>
    public virtual bool TeachesCards(GameplayData battle) => false;

    /// <summary>The fight against a chief, with whom a chapter ends: it has music of its own.</summary>
    public virtual bool IsAgainstChief(GameplayData battle) => false;

    /// <summary>What the fight button shows as its price; null where it takes nothing.</summary>
    public virtual BankItem? GetPrice(SelectTeamPageData choice) => null;

    /// <summary>Whether its beginning has taken something, which is gone if the battle is left.</summary>
    public virtual bool IsPaidFor(GameplayData battle) => false;

    /// <summary>What the player reads when the game was closed over such a battle.</summary>
    public virtual string BrokenOff => DynamicTexts.GetText("BattleBrokenOff");

    /// <summary>Whether the player has heard already what is said before the battle or at its end, and only wants to try again.</summary>
    public virtual bool KnowsWords(GameplayData battle, LevelDialogTrigger when) => false;

    /// <summary>What is said then was heard to its end.</summary>
    public virtual void WordsHeard(GameplayData battle, LevelDialogTrigger when) { }

    /// <summary>Whether the battle is the player's own; one that is only told again, or tried out, leaves no trace.</summary>
    public bool Counts(GameplayData battle) => !battle.IsHistoryReplay && IsKnownToServer(battle.MatchId, battle.BattleId);

    /// <summary>Tells the story that belongs before the battle, where there is one, and waits until the player has read it.</summary>
    public Task TellStory(GameplayData battle, CancellationToken token) =>
        Counts(battle) ? TellStory(battle.MatchId, battle.LevelId, ComicShowType.LevelStart, token) : Task.CompletedTask;

    /// <summary>The battle is on the screen.</summary>
    public virtual void Begun(GameplayData battle) { }

    /// <summary>How many seconds are left for it, as the player sees them run; null where there is no end to it, or not yet.</summary>
    public virtual long? GetTimeLeft(GameplayData battle) => null;

    /// <summary>Whether there is no time left for it. Then it is lost, also in a break.</summary>
    public virtual bool IsOverdue(GameplayData battle) => false;

    /// <summary>The battle has an outcome, and its result is about to be shown.</summary>
    public virtual void Ended(GameplayData battle, GameResultState state, int stars) { }

    /// <summary>What the battle is about. What has no words of its own borrows those of its kind.</summary>
    public MissionTexts Describe(PauseGameData battle)
    {
        var (title, description) = FindTexts(battle);
        title = FirstOf(title, DynamicTexts.GetText<LevelType>(Type, "PauseMission_$_Title"));
        return new MissionTexts(title.WithParam(GetNumber(battle)), FirstOf(description, DynamicTexts.GetText<LevelType>(Type, "PauseMission_$_Desc")));
    }

    /// <summary>Whether a lesson goes on in the battle. It is heard to its end first.</summary>
    public bool IsLesson => HasLessons && TutorialController.TryGetInstance is { IsTutorialExist: true };

    /// <summary>The player gives the battle up in a break.</summary>
    public async Task GiveUp(PauseGameData battle)
    {
        if (IsLesson) await LeaveLesson();
        else if (await MayGo(battle))
        {
            BattleJournal.Leave();
            await LeaveBreak();
        }
    }

    /// <summary>A lesson is heard to its end before anything else. But whoever learns by mistake, because he plays here already, gets back to the door.</summary>
    public static async Task LeaveLesson()
    {
        if (await NoticePopUp.Instance.Ask(DynamicTexts.GetText("LeaveLesson"), Orders.Instance.Player)) await SignOut.LogOut();
    }

    /// <summary>Whether the server has opened the battle.</summary>
    protected virtual bool IsKnownToServer(string? matchId, string? battleId) => battleId is { Length: > 0 };

    /// <summary>The story that belongs before or after a level, or null.</summary>
    protected virtual ComicData? FindStory(string? matchId, int level, ComicShowType when) => null;

    /// <summary>Whatever must be done before he goes; false keeps him in the break.</summary>
    protected virtual Task<bool> MayGo(PauseGameData battle) => Task.FromResult(true);

    /// <summary>From the break to where the battle was begun.</summary>
    protected virtual Task LeaveBreak() => Navigation.NavigateBack(2);

    /// <summary>The battle's own title and description; empty where it has none.</summary>
    protected virtual MissionTexts FindTexts(PauseGameData battle) => new("", "");

    /// <summary>Which one it is, as the player counts.</summary>
    protected virtual string GetNumber(PauseGameData battle) => (battle.LevelId + 1).ToString(CultureInfo.InvariantCulture);

    private async Task TellStory(string? matchId, int level, ComicShowType when, CancellationToken token)
    {
        if (FindStory(matchId, level, when) is not { } story) return;
        await Navigation.VisitAsync(UIViewName.ComicPage, story, token);
        Pause.Instance.Listen();
    }

    /// <summary>Empty where there is no such text.</summary>
    protected static string Text(string key) => DynamicTexts.Instance.GetText(key, "");

    protected static string FirstOf(params ReadOnlySpan<string> texts)
    {
        foreach (var text in texts)
            if (text.Length > 0) return text;
        return "";
    }
}

/// <summary>What a battle is about, in words.</summary>
public sealed record MissionTexts(string Title, string Description);

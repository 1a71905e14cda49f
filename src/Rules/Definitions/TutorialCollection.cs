using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Cowbell.Rules.Definitions;

/// <summary>The lessons with which the game explains itself, in their order.</summary>
public sealed class TutorialCollection : DefinitionObject
{
    public static TutorialCollection Instance => Catalogue.Instance.TutorialCollection;

    public override string ObjectName => "tutorial_collection";

    /// <summary>Without them a new player begins with what they would have given him.</summary>
    public bool ShowTutorials { get; set; }

    [JsonProperty] private readonly List<TutorialData> _tutorials = [];
    [JsonProperty] private readonly List<TutorialData> _towerTutorials = [];

    /// <summary>Those for the home that is in use.</summary>
    [JsonIgnore] public List<TutorialData> Tutorials => GameConfigs.Instance.HasTower ? _towerTutorials : _tutorials;

    /// <summary>Those for the other home, too.</summary>
    [JsonIgnore] public IEnumerable<TutorialData> All => [.. _tutorials, .. _towerTutorials];

    /// <summary>Each step by its address: the class `Step`, and what its members are.</summary>
    public Dictionary<string, JObject> Templates { get; set; } = [];

    /// <summary>Whether the player's first battle is one of them.</summary>
    public bool BeginsWithBattle => ShowTutorials && Tutorials.Exists(static lesson => lesson.Id == TutorialType.BattleTutorial);

    /// <summary>The next lesson for whoever has come so far in the first tale, and its place; null and -1 when there is none.</summary>
    public (TutorialData? Tutorial, int Index) GetTutorial(int level, int startIndex)
    {
        var index = Tutorials.FindIndex(startIndex, one => !one.StartOnFeatureOpen && (one.Level == level || one.Level < level && one.IsMissed) && !UserProfile.Instance.IsTutorialViewed(one.Id));
        return index < 0 ? (null, -1) : (Tutorials[index], index);
    }

    /// <summary>Whether the tale has no more lessons for whoever has come so far.</summary>
    public bool AreOver(int level) => Tutorials.TrueForAll(one => one.StartOnFeatureOpen || one.Level < level || UserProfile.Instance.IsTutorialViewed(one.Id));

    /// <summary>The lesson of a page that the player opens; null once he has seen it.</summary>
    public TutorialData? GetFeatureTutorial(int tutorialId) =>
        Tutorials.Find(one => one.StartOnFeatureOpen && one.Id == tutorialId && !UserProfile.Instance.IsTutorialViewed(one.Id));
}

public sealed class TutorialData
{
    /// <summary>Stands in the player's profile once he has seen it, beside those of <see cref="TutorialType"/>.</summary>
    public int Id { get; set; }

    /// <summary>How far the player has come in the first tale when it begins.</summary>
    public int Level { get; set; }

    /// <summary>An animal that joins in it, and that the player needs: whoever has come further without it gets the lesson all the same.</summary>
    public string? Friend { get; set; }

    /// <summary>Whoever has fought on without it gets it at his next occasion.</summary>
    public bool IsKept { get; set; }

    public bool IsMissed => IsKept || Friend is not null && UserCharacterCollection.Instance.GetUserCharacterData(Friend) is null;

    /// <summary>It waits until the player opens its page.</summary>
    public bool StartOnFeatureOpen { get; set; }

    public List<TutorialStep> Steps { get; set; } = [];
}

/// <param name="AssetReference">One of <see cref="TutorialCollection.Templates"/>.</param>
public sealed record TutorialStep(string AssetReference);

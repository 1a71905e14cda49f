using Cowbell.Game.Pages.Gifts;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>Before the notice board: whoever of the village asks for the chosen task, and why. Once it is done, he thanks.</summary>
public sealed class Asker : Component
{
    private const string Headman = "Boss";
    private const double PopTime = 0.2, ThanksTime = 2.2;

    private Figure _figure = null!;
    private Element _place = null!, _bubble = null!;
    private Label _txtLine = null!;
    private DailyMissionItemState? _chosen;
    private DailyTaskType? _paid;
    private double _thanksUntil;

    /// <summary>Whether a panel below hides a part of him, which then needn't be drawn.</summary>
    public bool IsCut { set => _place.Clip = value; }

    public static ArtName HeadOf(DailyTaskType task) => new($"characters/{NameOf(task)}/head");

    /// <summary>Whoever has thanked finishes his sentence before the next one comes.</summary>
    public void Show(DailyMissionItemState? chosen) => _chosen = chosen;

    /// <summary>The player wants to hear this one now.</summary>
    public void Interrupt() => _paid = null;

    /// <summary>For what has just been paid.</summary>
    public void Thank(DailyTaskType task)
    {
        (_paid, _thanksUntil) = (task, Clock.Real.Time + ThanksTime);
        Update();
        _figure.Begin("Cheer");
    }

    protected override void Update()
    {
        if (Clock.Real.Time >= _thanksUntil) _paid = null;
        // A new level is told by the headman elsewhere; in lessons he has words of his own.
        _figure.Object.Shown = LevelUpPopUp.Instance is null;
        if (LevelUpPopUp.Instance is not null || TutorialController.TryGetInstance is { IsTutorialActive: true } || DialogController.TryGetInstance is { IsDialogActive: true }) Say(Headman, "");
        else if (_paid is { } paid) Say(NameOf(paid), ThanksFor(paid));
        else if (_chosen is { Task.Type: var task } chosen) Say(NameOf(task), chosen.IsCompleted ? ThanksFor(task) : DynamicTexts.GetText<DailyTaskType>(task, "Task_$_Ask"));
        else Say(Headman, "");
    }

    private void Say(string who, string line)
    {
        if (_figure.Character != who) _figure.Character = who;
        if (_txtLine.Text == line && _bubble.Object.Shown == line.Length > 0) return;
        (_txtLine.Text, _bubble.Object.Shown) = (line, line.Length > 0);
        this.Tween(static (asker, scale) => asker._bubble.Object.Scale = new(scale), 0.85f, 1, PopTime, Ease.BackOut);
    }

    private static string ThanksFor(DailyTaskType task) => DynamicTexts.GetText<DailyTaskType>(task, "Task_$_Thanks");

    /// <summary>Each has his own matters: the orbs are the goat's, who looks for his glasses.</summary>
    private static string NameOf(DailyTaskType task) => task switch
    {
        DailyTaskType.PlayCampaigns => "Onagar",
        DailyTaskType.PlayOrAutoWinCampaigns or DailyTaskType.AutoWinCampaigns => "Fox",
        DailyTaskType.PlayCampaign2 or DailyTaskType.PlayOrAutoWinCampaign2 or DailyTaskType.AutoWinCampaign2 => "Monkey",
        DailyTaskType.PlayCampaign3 or DailyTaskType.PlayOrAutoWinCampaign3 or DailyTaskType.AutoWinCampaign3 => "WildGoat",
        DailyTaskType.PlayChallenge or DailyTaskType.PlayOrAutoWinChallenges or DailyTaskType.AutoWinChallenges => "Musashi",
        DailyTaskType.TrainCharacter => "Sheep",
        DailyTaskType.EquipGear => "Dog",
        DailyTaskType.OpenOrb => "Goat",
        DailyTaskType.PlayBlitz => "Pig",
        DailyTaskType.PlayArena => "Eskandar",
        DailyTaskType.SupplyPurchases => "Cow",
        _ => Headman,
    };
}

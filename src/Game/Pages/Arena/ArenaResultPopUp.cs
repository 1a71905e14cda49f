namespace Cowbell.Game.Pages.Arena;

/// <summary>How a battle ended that the player didn't see to its end. It is opened with the settled match.</summary>
public sealed class ArenaResultPopUp : UIView<ArenaMatchDTO>
{
    private const string Seen = "ArenaResultSeen";

    private Label _title = null!, _rank = null!, _description = null!;
    private Box _accent = null!;
    private Button _continue = null!;

    /// <summary>Tells the player once of a battle that he left and that ran out of time meanwhile.</summary>
    public static void ShowMissed(ArenaMatchDTO? match)
    {
        if (match is not { Settled: true, Reason: "Timeout", ID: { } id } || Preferences.Instance.GetString(Seen) == id) return;
        Note(match);
        NavigationController.Instance.NavigateToView(UIViewName.ArenaResultPopUp, match);
    }

    /// <summary>The player has seen the end of it.</summary>
    public static void Note(ArenaMatchDTO match) => Preferences.Instance.Set(Seen, match.ID ?? "");

    public override void Init()
    {
        var match = Data;
        _title.Text = match.Won ? DynamicTexts.GetText("Arena_Victory") : DynamicTexts.GetText("Arena_Defeat");
        _rank.Text = match.RankAfter == match.AttackerRank ? DynamicTexts.GetText("Arena_RewardRank").WithParams(ArenaUIUtility.Rank(match.RankAfter))
            : DynamicTexts.GetText("Arena_ResultRanks").WithParams(ArenaUIUtility.Rank(match.AttackerRank), ArenaUIUtility.Rank(match.RankAfter));
        _description.Text = match.Reason == "Timeout" ? DynamicTexts.GetText("Arena_Timeout") : DynamicTexts.GetText("Arena_ResultDescription");
        _accent.Tone = Stage.Views.Style.Tones[match.Won ? "sky" : "lilac"];
    }

    protected override void Created()
    {
        base.Created();
        _continue.Tapped += RequestNavigateBack;
    }
}

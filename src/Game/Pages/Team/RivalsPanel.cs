using System.Globalization;
using Cowbell.Game.Core.Battles;
using Cowbell.Game.Matches;
using Cowbell.Game.Pages.Arena;
using Cowbell.Game.Pages.Results;
using Cowbell.Game.Tutorial;
using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Team;

/// <summary>Those who wait where a team is chosen for: how strong they are beside it, how near the player has come, and what would help now.</summary>
public sealed class RivalsPanel : Component
{
    /// <summary>A fiftieth more is no difference.</summary>
    private const int AsGoodAs = 50;

    private Label _txtWho = null!, _txtPower = null!, _txtGap = null!, _txtTry = null!, _txtHelp = null!;
    private SceneObject _board = null!, _header = null!, _strength = null!;
    private Row _team = null!;
    private Image _imgHelp = null!;
    private Button _btnHelp = null!;
    private int? _rivalPower;
    private IReadOnlyList<CharacterData> _own = [];
    private int _power;
    private double? _lost;
    private LostTry? _bestTry;
    private CharacterData? _advised;

    /// <summary>The player wants to do something for him.</summary>
    public event Action<CharacterData>? HelpWanted;

    /// <param name="level">Null where nobody knows them before the battle.</param>
    public void SetRivals(LevelData? level, LostTry? bestTry)
    {
        (_rivalPower, _lost, _bestTry, _header.Shown, _strength.Shown) = (null, null, bestTry, level is not null, false);
    }

    /// <summary>Another player's team: whom one brings along depends on who is in it.</summary>
    public void SetRival(ArenaParticipantDTO rival)
    {
        (_rivalPower, _bestTry, _header.Shown, _strength.Shown) = (rival.TeamPower, null, true, true);
        (_txtWho.Text, _txtPower.Text) = (PlayerName.Read(rival.User?.DisplayName), Write(rival.TeamPower));
        _team.Object.Shown = true;
        ArenaUIUtility.ShowTeam(_team, rival.Characters);
    }

    public void Compare(IReadOnlyList<CharacterData> team, int power)
    {
        (_own, _power) = (team, power);
        if (team.Count == 0) _lost = null;
        Show();
    }

    /// <summary>Nobody reads out of the power of those in a level how the fight against them ends, so he reads this instead.</summary>
    /// <param name="lost">How many of such battles are lost, of one.</param>
    public void Judge(double lost)
    {
        _lost = lost;
        Show();
    }

    private void Show()
    {
        var (team, power) = (_own, _power);
        var isHard = _rivalPower is { } own ? own - power > power / AsGoodAs : _lost is { } lost && Prospects.IsOften(lost);
        if (_rivalPower is { } rival)
        {
            _txtGap.Object.Shown = isHard && team.Count > 0;
            _txtGap.Text = DynamicTexts.GetText("Rivals_Gap").WithParam(Write(rival - power));
        }
        else Prospects.Tell(_lost, _txtGap);
        _txtTry.Object.Shown = _bestTry is not null;
        if (_bestTry is { } best)
            _txtTry.Text = power > best.Power ? DynamicTexts.GetText("Rivals_Nearer").WithParams($"{best.Way}", Write(power - best.Power)) : DynamicTexts.GetText("Rivals_Try").WithParam(best.Way);
        // Whoever is stronger, and hasn't lost here, needs no advice.
        var advice = !_header.Shown ? Advice.ForWeakest(team) : isHard && team.Count > 0 || _bestTry is not null ? Advice.ForGrowth(team) : null;
        _advised = advice?.Animal;
        ShowBoard();
        if (_advised is null) return;
        _txtHelp.Text = advice!.Text;
        _imgHelp.Art = _advised.HeadArtLoader;
    }

    protected override void Created() => _btnHelp.Tapped += () =>
    {
        if (_advised is { } animal) HelpWanted?.Invoke(animal);
    };

    // A lesson may begin or end meanwhile.
    protected override void Update() => ShowBoard();

    /// <summary>Nobody is advised to do what a lesson keeps him from.</summary>
    private void ShowBoard()
    {
        _btnHelp.Object.Shown = _advised is not null && TutorialController.TryGetInstance is not { IsTutorialActive: true };
        _board.Shown = _header.Shown || _btnHelp.Object.Shown;
    }

    private static string Write(int power) => power.ToString("N0", CultureInfo.InvariantCulture);
}

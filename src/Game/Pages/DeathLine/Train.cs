namespace Cowbell.Game.Pages.DeathLine;

/// <summary>It rolls in when the page opens, and off to the next battle. When the day is over, its driver sleeps.</summary>
public sealed class Train : Component
{
    private const float Away = 2400;
    private const double Arrival = 1.1, Departure = 2;

    private static readonly ArtName _steaming = new("death-line/locomotive"), _asleep = new("death-line.over/locomotive");

    private Image _locomotive = null!;
    private SceneObject _steam = null!;
    private bool _isHere;
    private UserTeamItem _trainTeamItem = null!;

    public void SetTeam(IReadOnlyList<CharacterPointerData> team) => _trainTeamItem.SetData(team);

    public void SetAsleep(bool asleep)
    {
        _locomotive.Art = asleep ? _asleep : _steaming;
        _steam.Shown = !asleep;
    }

    /// <summary>Whoever only looked at something else finds it where it was.</summary>
    public void Arrive()
    {
        if (_isHere) return;
        Object.Shown = _isHere = true;
        Roll(Away, 0, Arrival, Ease.CubicOut);
    }

    public async Task Leave(CancellationToken token)
    {
        _isHere = false;
        Sounds.Instance.Play("train");
        await Roll(0, -Away, Departure, Ease.CubicIn).With(token);
        Object.Shown = false;
    }

    // Beside a page that still slides into sight it would be seen before it comes.
    protected override void Created() => Object.Shown = false;

    private Tween Roll(float from, float to, double seconds, Ease ease) =>
        this.Tween(static (train, x) => train.Object.Position = train.Object.Position with { X = x }, from, to, seconds, ease);
}

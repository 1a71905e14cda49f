namespace Cowbell.Game.Services;

/// <summary>
/// The time from the end of a fight to the end of the next. Once the player has tapped a talk away in it, what fighters say goes by
/// itself when he has had time to read it; words before a page wait all the same. Of what home shows by itself, the day's gifts and tours, there is one.
/// </summary>
public sealed class Pause : SceneSingleton<Pause>
{
    /// <summary>Whether he has had his talk.</summary>
    public bool HasListened { get; private set; }

    /// <summary>Whether a lesson has led him. What else has something to say to him waits for another pause.</summary>
    public bool HasLearnt { get; private set; }

    private DateTime? _shownOn;
    private bool _hasInvited, _invitedBefore;

    /// <summary>He has tapped something away that was said to him.</summary>
    public void Listen() => HasListened = true;

    /// <summary>A lesson leads him.</summary>
    public void Learn() => HasLearnt = true;

    /// <summary>A fight is over.</summary>
    public void Begin() => (HasListened, HasLearnt, _shownOn, _invitedBefore, _hasInvited) = (false, false, null, _hasInvited, false);

    /// <summary>Asked by what home shows by itself.</summary>
    /// <returns>False where he has seen something of that since his last fight. With a new day begins a new pause.</returns>
    public bool TryShow()
    {
        var today = DateTimePro.ZoneNow.Date;
        if (_shownOn == today) return false;
        _shownOn = today;
        return true;
    }

    /// <summary>Asked by tours: after one of them the player has a pause without.</summary>
    /// <inheritdoc cref="TryShow"/>
    public bool TryInvite() => !_invitedBefore && TryShow() && (_hasInvited = true);
}

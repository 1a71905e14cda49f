/*
 * Shows the opponents of one stop, each at the place that its SlotId names. DeathLineTeamItem
 * deals the team out to its members, and each member draws strength, lock and colours, or an empty
 * panel. A missing team and a missing opponent differ: without a team all places show empty, while
 * in a known team an unfilled place is hidden. UnlockTeamItem only animates, so SetData has to
 * come first.
 */
using System.Globalization;
using System.Numerics;
using Cowbell.Game.Pages.Animals;

namespace Cowbell.Game.Pages.DeathLine;

/// <summary>Who waits at a stop.</summary>
public sealed class DeathLineTeamItem : Component
{
    private const double UnlockPause = 0.15;

    private DeathLineCharacterItem[] _teamMembers = null!;

    public void SetData(IReadOnlyList<CharacterPointerData>? team, bool isLocked)
    {
        for (var place = 0; place < _teamMembers.Length; place++)
        {
            // Slots count from 1 and the array from 0: the member at index 0 shows slot 1.
            var opponent = team?.FirstOrDefault(one => one.SlotId == place + 1)?.Character;
            _teamMembers[place].SetData(opponent, isLocked);
            // Before the day has begun nobody knows who will come.
            _teamMembers[place].Object.Shown = opponent is not null || team is null;
        }
    }

    /// <summary>They are turned over one after the other.</summary>
    public void UnlockTeamItem()
    {
        // The delays are 0, 0.15, 0.3 and so on; as each turn takes 0.3 seconds, neighbours
        // overlap by half.
        for (var place = 0; place < _teamMembers.Length; place++) _teamMembers[place].PlayUnlockAnim(place * UnlockPause);
    }
}

/// <summary>An opponent: his strength, and a way to his cards. Grey and behind a lock while the player can't get at him.</summary>
public sealed class DeathLineCharacterItem : Component
{
    private const double UnlockTime = 0.3;

    private SceneObject _emptyPanel = null!, _characterPanel = null!, _objLock = null!;
    private Element _ground = null!, _ring = null!;
    private Image _imgIcon = null!;
    private Label _txtLevel = null!, _txtHealth = null!, _txtDamage = null!;
    private Button _btnInfo = null!;
    private CharacterDynamicData? _dynamicData;

    public void SetData(CharacterDynamicData? opponent, bool isLocked)
    {
        _dynamicData = opponent;
        var data = opponent?.GetCharacterData();
        _emptyPanel.Shown = data is null;
        _characterPanel.Shown = data is not null;
        // The panels have to be switched before this, so that an empty place doesn't go on showing
        // the one who stood there before.
        if (data is null) return;
        (_imgIcon.Art, _imgIcon.Grey, _objLock.Shown) = (data.HeadArtLoader, isLocked, isLocked);
        _ground.Tone = _ring.Tone = Stage.Views.Style.Tones[isLocked ? "ash" : "pomegranate"];
        // The level is stored from zero, so 4 reads as 5.
        _txtLevel.Text = $"{opponent!.XPLevel + 1}";
        var stats = CharacterUtility.CalculateStats(data, opponent);
        _txtHealth.Text = stats.Health.ToString("N0", CultureInfo.InvariantCulture);
        _txtDamage.Text = stats.Damage.ToString("N0", CultureInfo.InvariantCulture);
    }

    public void PlayUnlockAnim(double delay)
    {
        // Set at once and not by the tween, or the figure would be seen in full size until its
        // delay is over.
        _characterPanel.Scale = Vector2.Zero;
        this.Tween(static (item, scale) => item._characterPanel.Scale = new Vector2(scale), 0, 1, UnlockTime, Ease.BackOut).After(delay);
    }

    protected override void Created() => _btnInfo.Tapped += () =>
    {
        if (_dynamicData is { } opponent) NavigationController.Instance.NavigateToView(UIViewName.CharacterInfoPage, new CharacterInfoPageData(opponent, IsUserCharacter: false));
    };
}

namespace Cowbell.Game.Pages.Tower;

/// <summary>A line-up of the tower: those who wait on a floor, or the player's own in their basket.</summary>
public sealed class TeamItem : Component
{
    private const double UnlockTime = 0.4;

    /// <summary>So small, and so faint, is a floor that the player isn't at.</summary>
    private const float OffScale = 0.95f, OffOpacity = 0.55f;

    private SelectLevelCharacterItem[] _teamMembers = null!;
    private Image? _floor;
    private float _away, _pop;

    /// <summary>The floor's level, counted from 0.</summary>
    public int Level { get; private set; }

    public void SetData(IEnumerable<CharacterDynamicData?> team, int userLevel, int itemIndex)
    {
        Level = itemIndex;
        var members = team.OfType<CharacterDynamicData>().ToList();
        for (var i = 0; i < _teamMembers.Length; i++) _teamMembers[i].SetData(members.ElementAtOrDefault(i), userLevel < itemIndex);
        if (_floor is not null) _floor.Grey = userLevel < itemIndex;
    }

    /// <summary>The player has come so far: its lights go on.</summary>
    public async Task UnlockTeamItem()
    {
        Sounds.Instance.Play("gate");
        foreach (var member in _teamMembers) member.SetLockState(false);
        if (_floor is not null) _floor.Grey = false;
        await this.Tween(static (item, u) =>
        {
            item._pop = 0.04f * MathF.Sin(u * MathF.PI);
            item.Show();
        }, 0, 1, UnlockTime, Ease.Line);
    }

    /// <summary>The floor before the player is the largest; towards the others it shrinks, and those on it fade.</summary>
    /// <param name="way">How far from there it is, as a share of a floor.</param>
    public void SetAway(float way)
    {
        way = Math.Clamp(way, 0, 1);
        if (way == _away) return;
        _away = way;
        Show();
    }

    private void Show()
    {
        Object.Scale = new System.Numerics.Vector2(1 + (OffScale - 1) * _away + _pop);
        foreach (var member in _teamMembers) member.Object.Opacity = 1 + (OffOpacity - 1) * _away;
    }
}

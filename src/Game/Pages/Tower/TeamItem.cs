namespace Cowbell.Game.Pages.Tower;

/// <summary>A line-up of the tower: those who wait on a floor, or the player's own in their basket.</summary>
public sealed class TeamItem : Component
{
    private const double UnlockTime = 0.4;

    private SelectLevelCharacterItem[] _teamMembers = null!;
    private Image? _floor;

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
        await this.Tween(static (item, u) => item.Object.Scale = new System.Numerics.Vector2(1 + 0.04f * MathF.Sin(u * MathF.PI)), 0, 1, UnlockTime, Ease.Line);
    }
}

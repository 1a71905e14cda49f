namespace Cowbell.Game.Pages.DeathLine;

/// <summary>The player's own, each at his place: on the board, and at the windows of the train.</summary>
public sealed class UserTeamItem : Component
{
    private SceneObject[] _seats = null!;
    private Image[] _faces = null!;

    public void SetData(IReadOnlyList<CharacterPointerData> team)
    {
        for (var seat = 0; seat < _seats.Length; seat++)
        {
            var passenger = team.FirstOrDefault(one => one.SlotId == seat + 1)?.GetCharacterData();
            _seats[seat].Shown = passenger is not null;
            _faces[seat].Art = passenger?.HeadArtLoader;
        }
    }
}

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The head of an opponent who is yet to come.</summary>
public sealed class ReserveItem : Component
{
    private Image _imgHead = null!;

    public void SetData(CharacterData character) => _imgHead.Art = character.HeadArtLoader;

    // He looks at the player's side.
    protected override void Created() => _imgHead.Flip = true;
}

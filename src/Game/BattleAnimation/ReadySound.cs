using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleAnimation;

/// <summary>What a fighter is heard to do while he gets ready for his turn: the calf knocks on his tray. Most are silent.</summary>
public sealed class ReadySound(GameplayCharacter character) : Component
{
    private readonly SoundName _readySFX = new($"{character.Data.Id.ToLowerInvariant()}-ready");
    private bool _isHeard;
    private PlayingSound _readyHandle;

    public void PlayReadySFX()
    {
        StopReadySFX();
        if (_isHeard) _readyHandle = Spectacle.PlaySound(_readySFX.Name, character.AimTrans);
    }

    public void StopReadySFX() => _readyHandle.Stop();

    protected override void Created() => _isHeard = _readySFX.Exists;

    protected override void Enabled() => character.Figure.Actor.Marked += Follow;

    protected override void Disabled()
    {
        character.Figure.Actor.Marked -= Follow;
        StopReadySFX();
    }

    private void Follow(string marker)
    {
        if (marker == "Ready") PlayReadySFX();
    }
}

using System.Numerics;
using Cowbell.Game.BattleView.Characters;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>The face of somebody whose turn comes. A tap on it is a tap on him.</summary>
public sealed class TurnBarItem : Component
{
    private const double MoveDuration = 0.3, RemoveDuration = 0.15, CurrentRemoveDuration = 0.12;
    private const float ActiveScale = 104 / 78f;

    private Box _face = null!, _ring = null!;
    private Image _spriteLoader = null!, _imgAim = null!;
    private Tween? _motion;
    private GameplayCharacter? _character;
    private bool _isPlayer;
    private float _targetScale = 1;
    private (Vector2 Place, float Scale, float Opacity) _from, _to;
    private bool _leaving;

    public void SetData(GameplayCharacter character, bool isPlayer, bool isCurrent, bool isTargeted)
    {
        SetFace(character, isPlayer);
        _targetScale = isCurrent ? ActiveScale : 1;
        SetCurrent(isCurrent);
        SetTarget(isTargeted);
    }

    public void SetFace(GameplayCharacter character, bool isPlayer)
    {
        if (_character != character) (_spriteLoader.Art, _spriteLoader.Filter) = (character.Data.HeadArtLoader, character.Coat);
        (_character, _isPlayer) = (character, isPlayer);
        _spriteLoader.Flip = !isPlayer;
    }

    public void SetTarget(bool isTargeted) => _imgAim.Object.Shown = isTargeted && !_isPlayer;

    /// <summary>Goes to its new place. A new one comes in from the left edge.</summary>
    public void MoveTo(Vector2 place, bool isNew, float entryX)
    {
        if (isNew)
        {
            Object.Position = new Vector2(entryX, place.Y);
            Object.Opacity = 0;
        }
        Travel(place, _targetScale, 1, MoveDuration, leaving: false);
    }

    /// <summary>A turn that won't come sinks away.</summary>
    public Task Remove() => Remove(new Vector2(0, 70), RemoveDuration);

    /// <summary>A turn that is over slides out to the right. Only one is golden: whose turn it is.</summary>
    public Task RemoveCurrent()
    {
        SetCurrent(false);
        return Remove(new Vector2(100, 0), CurrentRemoveDuration);
    }

    protected override void Created() => Element.Of(Object)!.Tapped += () => _character?.OnPointerClick();

    /// <summary>Golden is whose turn it is.</summary>
    public void SetCurrent(bool isCurrent)
    {
        _face.Tone = Stage.Views.Style.Tones[isCurrent ? "saffron" : _isPlayer ? "teal" : "red"];
        _ring.Tone = Stage.Views.Style.Tones[isCurrent ? "saffron" : _isPlayer ? "turquoise" : "pomegranate"];
    }

    /// <summary>Whoever acts is also the largest, be it before his turn has come.</summary>
    public void SetActing(bool acts)
    {
        SetCurrent(acts);
        var scale = acts ? ActiveScale : 1;
        if (scale == _targetScale) return;
        _targetScale = scale;
        Travel(_to.Place, scale, 1, MoveDuration, leaving: false);
    }

    private async Task Remove(Vector2 offset, double duration) => await Travel(Object.Position + offset, 0.8f, 0, duration, leaving: true).With(Lifetime);

    private Tween Travel(Vector2 to, float scale, float opacity, double duration, bool leaving)
    {
        _motion?.Stop();
        (_from, _to, _leaving) = ((Object.Position, Object.Scale.X, Object.Opacity), (to, scale, opacity), leaving);
        return _motion = this.Tween(static (item, u) => item.Go(u), 0, 1, duration, Ease.Line, Clock.Game);
    }

    private void Go(float u)
    {
        var way = _leaving ? Ease.CubicIn.At(u) : Ease.CubicOut.At(u);
        Object.Position = Vector2.Lerp(_from.Place, _to.Place, way);
        Object.Scale = new Vector2(_from.Scale + (_to.Scale - _from.Scale) * (_leaving ? way : Ease.BackOut.At(u)));
        Object.Opacity = _from.Opacity + (_to.Opacity - _from.Opacity) * u;
    }
}

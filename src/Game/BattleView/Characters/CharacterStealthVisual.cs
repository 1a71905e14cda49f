using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>
/// How a fighter's whole body looks while it isn't as usual: only a shimmer, without bars, for as long as he hides behind somebody,
/// and for a moment what a blow makes of him.
/// </summary>
public sealed class CharacterStealthVisual(GameplayCharacter character) : Component
{
    private const double FadeInDuration = 0.6, FadeOutDuration = 0.45, FoundDuration = 0.15;

    private Tween? _fadeTween;
    private float _fade;
    private Glaze? _look;
    private long _lookEnds;
    private bool _isFaded;

    public bool IsStealthed { get; private set; }

    /// <summary>While a card makes him vanish nobody shall see how: he is hidden at once instead of fading.</summary>
    public bool InstantReveal { get; set; }

    /// <summary>Gives him another look for a while.</summary>
    public void Show(Glaze look, double seconds) => (_look, _lookEnds) = (look, Clock.Game.Now + Clock.Ticks(seconds));

    protected override void Enabled() => character.OnStatusChanged += OnStatusChanged;

    protected override void Disabled()
    {
        character.OnStatusChanged -= OnStatusChanged;
        _fadeTween?.Finish();
    }

    protected override void LateUpdate()
    {
        // The fallen hide from nobody.
        if (IsStealthed && character.IsDead) SetStealthed(false);
        Fade(IsStealthed && !character.IsFound && HasCover);
        character.Hud.SetHidden(_isFaded);
        var actor = character.Figure.Actor;
        (actor.Glaze, actor.Glazed) = _look != null && Clock.Game.Now < _lookEnds ? (_look, 1) : (_fade == 0 ? null : character.IsAside ? Glaze.Faint : Glaze.Shimmer, _fade);
    }

    /// <summary>Once nobody else of his side can be seen he is struck like anybody, so he is seen himself.</summary>
    private bool HasCover
    {
        get
        {
            foreach (var one in character.View.Characters)
                if (one != character && one is { IsDead: false } && one.OwnerId == character.OwnerId && one.Object.Get<CharacterStealthVisual>() is not { IsStealthed: true }) return true;
            return false;
        }
    }

    private void OnStatusChanged(StatusChange status)
    {
        if (status.StatusType == StatusType.Stealth) SetStealthed(status.Entries is { } entries ? entries.Length > 0 : !status.RemoveStatus);
    }

    private void SetStealthed(bool isStealthed)
    {
        IsStealthed = isStealthed;
        Fade(isStealthed && HasCover);
    }

    private void Fade(bool isFaded)
    {
        if (_isFaded == isFaded) return;
        _isFaded = isFaded;
        _fadeTween?.Stop();
        if (isFaded && InstantReveal) _fade = 1;
        else _fadeTween = this.Tween(static (look, fade) => look._fade = fade, _fade, isFaded ? 1 : 0, isFaded ? FadeInDuration : IsStealthed ? FoundDuration : FadeOutDuration, isFaded ? Ease.SineOut : Ease.SineIn, Clock.Game);
    }
}

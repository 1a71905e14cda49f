using System.Globalization;
using System.Numerics;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>The icon of one status, with the turns or uses that are left of it. Held, it says what it does; a tap tells of all.</summary>
public sealed class CharacterStatusItem : Component
{
    /// <summary>From its middle to where a bubble points.</summary>
    internal const float Edge = 30;

    private const double BeatTime = 0.5;

    private Image _imgIcon = null!;
    private Box _glow = null!;
    private Label _txtCounter = null!;
    private GameplayCharacter? _character;
    private StatusType _type;
    private StatusInstanceData? _status;
    private Tween? _lit;

    public void SetStatus(StatusInstanceData status, GameplayCharacter? character)
    {
        (_character, _type, _status) = (character, status.Type, status);
        _imgIcon.Art = StatusCollection.GetIcon(status.Type);
        var left = status.Duration == StatusDuration.Temporary ? status.RemainingTurns : status.RemainingUses;
        SetCounter(left, visible: status.Duration == StatusDuration.Temporary ? left > 1 : !StatusRules.IsCharged(status.Type) && left > 0);
    }

    /// <summary>Whoever aims at him sees at once why the next blow won't hurt him.</summary>
    public void SetAimedAt(bool isAimedAt)
    {
        var lit = isAimedAt && _type is (StatusType.Evade or StatusType.Deflect);
        if (lit == _lit is { Running: true }) return;
        _lit?.Stop();
        _imgIcon.Object.Scale = Vector2.One;
        _glow.Object.Shown = lit;
        if (lit) _lit = this.Tween(static (sign, scale) => sign._imgIcon.Object.Scale = sign._glow.Object.Scale = new Vector2(scale), 1, 1.3f, 0.4, Ease.SineInOut).Loop(andBack: true);
    }

    /// <summary>It has just done something to him: one sees that it was this, and nobody's blow.</summary>
    public void Beat()
    {
        if (_type is StatusType.Bleeding or StatusType.MinorBleeding or StatusType.Regeneration or StatusType.MinorRegeneration)
            this.Tween(static (sign, u) => sign._imgIcon.Object.Scale = new Vector2(1 + 0.7f * MathF.Sin(MathF.PI * u)), 0, 1, BeatTime, Ease.Line, Clock.Game);
    }

    /// <summary>What one does, and how long: a line.</summary>
    internal static string Tell(StatusInstanceData status) => StatusCollection.GetMetadata(status.Type) is not { } known ? ""
        : $"{known.Title}: {known.PopupDescription}{(status.Duration == StatusDuration.Temporary ? $" {DynamicTexts.GetText("Status_CharacterInfo_Turns_Remaining").WithParam(status.RemainingTurns)}" : "")}";

    private void SetCounter(int value, bool visible)
    {
        _txtCounter.Object.Shown = visible;
        _txtCounter.Text = value.ToString(CultureInfo.InvariantCulture);
    }

    protected override void Created()
    {
        Element.Of(Object)!.Tapped += () => _character?.ShowEffects();
        Object.Add(new ItemTip(() => _status is { } status ? Tell(status) : null, Edge));
    }
}

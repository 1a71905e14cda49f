using System.Globalization;
using System.Numerics;
using Cowbell.Game.Tutorial.Dialogs;
using Cowbell.Rules.Battle.Changes;
using Cowbell.Rules.Definitions.Statuses;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>The statuses that lie on a fighter: an icon for each as far as there is room, and his shield.</summary>
public sealed class GameplayCharacterStatus : Component
{
    private const float Place = 53, Edge = 14;

    private readonly List<(StatusType Type, StatusInstanceData[] Entries)> _instances = [];
    private readonly List<StatusInstanceData> _shown = [];
    private readonly StatusArcLayout _arc = new();
    private Box _statusLayout = null!;
    private Box _shieldPanel = null!, _ground = null!;
    private Label _txtShield = null!;
    private StatusOverflowItem _overflow = null!;
    private GameplayCharacter? _character;
    private bool _isAimedAt;
    private int _visible;

    public int ShieldAmount { get; private set; }

    /// <summary>How wide all of it is.</summary>
    public float RowWidth { get; private set; }

    /// <summary>Every status that the player could read here if there were room, in order.</summary>
    public IReadOnlyList<StatusInstanceData> Shown => _shown;

    /// <summary>He can't act, or not as he wants to.</summary>
    public bool IsDizzy => _shown.Exists(static entry => entry.Type is StatusType.Stun or StatusType.Confused);

    /// <summary>Nothing lies on him that is shown.</summary>
    public bool IsEmpty => _shown.Count == 0 && ShieldAmount <= 0;

    public void SetCharacter(GameplayCharacter character) => _character = character;

    /// <summary>Takes over what the rules say about one kind of status.</summary>
    public void ApplyStatusChange(StatusChange change)
    {
        var entries = change.Entries ?? (change.RemoveStatus ? [] : [new StatusInstanceData(0, change.StatusType, StatusDuration.Persistent, 0, 0, change.Value)]);
        if (change.StatusType == StatusType.Shield) SetShield(entries.Sum(entry => entry.Value));
        else
        {
            // A kind keeps its place in the row, also while nothing of it is left.
            var place = _instances.FindIndex(known => known.Type == change.StatusType);
            if (place < 0) _instances.Add((change.StatusType, entries));
            else _instances[place] = (change.StatusType, entries);
        }
        RefreshInstances();
    }

    /// <summary>The player aims at him, and thinks about his cards.</summary>
    public void SetAimedAt(bool isAimedAt)
    {
        if (_isAimedAt == isAimedAt) return;
        _isAimedAt = isAimedAt;
        LightSigns();
    }

    /// <summary>Wounds hurt, or something heals, without anybody's card.</summary>
    public void Beat()
    {
        foreach (var icon in _statusLayout.Object.Children) icon.Get<CharacterStatusItem>()?.Beat();
    }

    protected override void Created()
    {
        _shieldPanel.Object.Add(new ItemTip(() => StatusCollection.GetMetadata(StatusType.Shield) is { } shield ? $"{shield.Title}: {shield.PopupDescription}" : null, CharacterStatusItem.Edge));
        _overflow.Object.Add(new ItemTip(() => string.Join("<br>", _shown.Skip(_visible).DistinctBy(static entry => entry.Type).Select(CharacterStatusItem.Tell)), CharacterStatusItem.Edge));
    }

    private void LightSigns()
    {
        foreach (var icon in _statusLayout.Object.Children) icon.Get<CharacterStatusItem>()?.SetAimedAt(_isAimedAt);
    }

    private void SetShield(int amount)
    {
        ShowShieldToast(amount - ShieldAmount);
        ShieldAmount = amount;
        _txtShield.Text = amount.ToString(CultureInfo.InvariantCulture);
    }

    // Only what was lost is worth a word.
    private void ShowShieldToast(int shield)
    {
        if (shield < 0) _character?.Hud.Explain(string.Create(CultureInfo.InvariantCulture, $"{StatusCollection.GetMetadata(StatusType.Shield)!.Title} {shield}"), Stage.Views.Style.HueOf("sky"));
    }

    private void RefreshInstances()
    {
        _shown.Clear();
        foreach (var (type, entries) in _instances)
        {
            if (StatusCollection.GetMetadata(type) is null or { Hidden: true }) continue;
            foreach (var entry in entries)
                // What is used up one by one lies there one by one.
                for (var uses = StatusRules.IsCharged(type) ? Math.Max(1, entry.RemainingUses) : 1; uses > 0; uses--) _shown.Add(entry);
        }

        _shieldPanel.Object.Shown = ShieldAmount > 0;
        var places = StatusArcLayout.Capacity - (ShieldAmount > 0 ? 1 : 0);
        var visible = _visible = _shown.Count <= places ? _shown.Count : places - 1;
        _statusLayout.Fill<CharacterStatusItem, StatusInstanceData>(_shown.Take(visible), (icon, entry) => icon.SetStatus(entry, _character));
        _overflow.Object.Shown = visible < _shown.Count;
        _overflow.SetCount(_shown.Count - visible);
        Arrange(visible);
        LightSigns();
    }

    // From the right: statuses, what has no room, the shield.
    private void Arrange(int visible)
    {
        var count = visible + (_overflow.Object.Shown ? 1 : 0) + (_shieldPanel.Object.Shown ? 1 : 0);
        var frame = _arc.CreateFrame(count);
        var index = 0;
        // Above those in front are the bodies of others: there a ground tells whose they are.
        _ground.Object.Shown = count > 0 && _character?.Slot.CharacterLayer is not GameplayCharacterHud.LastLayer;
        _ground.Width = RowWidth = count * Place + Edge;
        foreach (var icon in _statusLayout.Object.Children)
            if (icon.Shown) Put(Element.Of(icon)!, index++);
        if (_overflow.Object.Shown) Put(Element.Of(_overflow.Object)!, index++);
        if (_shieldPanel.Object.Shown) Put(_shieldPanel, index);

        void Put(Element thing, int place)
        {
            var (at, tilt) = _arc.Evaluate(frame, count, place);
            (thing.X, thing.Y) = (at.X, at.Y);
            thing.Object.Angle = tilt;
        }
    }
}

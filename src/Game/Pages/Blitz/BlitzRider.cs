using System.Globalization;
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.Pages.Blitz;

/// <summary>An animal at a window of its team's waggon.</summary>
public sealed class BlitzRider : Component
{
    private CharacterSummaryView _view = null!;
    private Label _txtLevel = null!;
    private Box _ground = null!, _frame = null!;
    private Image _rests = null!;
    private long _cooldownEndTime;

    /// <summary>Whether it rides against the player.</summary>
    public bool IsFoe { get; set; }

    /// <summary>Nobody looks out of an empty window.</summary>
    public void SetData(CharacterDynamicData? animal)
    {
        var data = animal?.GetCharacterData();
        Object.Shown = data is not null;
        if (data is null) return;
        _view.SetData(data, animal);
        SetCooldown(0);
        _txtLevel.Text = (animal!.XPLevel + 1).ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Until then it can't fight, and has a clock.</summary>
    public void SetCooldown(long endTime)
    {
        _cooldownEndTime = endTime;
        Update();
    }

    /// <summary>For so many seconds.</summary>
    public long Rest => Math.Max(0, _cooldownEndTime - DateTimePro.UnixNow);

    protected override void Update() => _rests.Object.Shown = Rest > 0;

    protected override void Created()
    {
        (_ground.Tone, _frame.Tone) = IsFoe ? (Stage.Views.Style.Tones["red"], Stage.Views.Style.Tones["pomegranate"]) : (Stage.Views.Style.Tones["teal"], Stage.Views.Style.Tones["turquoise"]);
        _view.Object.Below<Image>()!.Flip = IsFoe;
    }
}

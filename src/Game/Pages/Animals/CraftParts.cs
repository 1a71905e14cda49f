using System.Globalization;
using Cowbell.Game.BattleView.Info;

namespace Cowbell.Game.Pages.Animals;

/// <summary>How many steps a recipe has, and on which one the player is.</summary>
public sealed class CraftDepthPanel : Component
{
    private readonly List<CraftDepthDot> _dots = [];
    private Column _dotLayout = null!;

    public void SetDotPanel(int count)
    {
        Object.Shown = count > 2;
        _dots.Clear();
        _dotLayout.Fill<CraftDepthDot, int>(Enumerable.Range(0, count), (dot, _) => _dots.Add(dot));
        SetActiveLayer(0);
    }

    public void SetActiveLayer(int layer)
    {
        for (var i = 0; i < _dots.Count; i++) _dots[i].Show(i == layer);
    }
}

/// <summary>A step of a recipe.</summary>
public sealed class CraftDepthDot : Component
{
    public void Show(bool active) => Element.Of(Object)!.Tone = Stage.Views.Style.Tones[active ? "saffron" : "dry"];
}

/// <summary>What a gear adds to one of its wearer's values.</summary>
public sealed class CraftStatItem : Component
{
    /// <summary>What fills the bar.</summary>
    private const int MaxNumber = 60;

    private static readonly Dictionary<StatType, string> _icons = new()
    {
        [StatType.Health] = "kit/icon-heart", [StatType.Damage] = "kit/icon-sword", [StatType.Armor] = "kit/icon-shield", [StatType.Focus] = "icons/statuses/ExtraFocus", [StatType.Resistance] = "icons/statuses/Immunity",
    };

    private Image _icon = null!;
    private Label _txtTitle = null!, _txtStat = null!;
    private Slider _statBar = null!;

    public void SetItemData(int increase, StatType type)
    {
        _icon.Art = new ArtName(_icons[type]);
        _txtTitle.Text = DynamicTexts.GetText<StatType>(type, "$_Title");
        _txtStat.Text = string.Create(CultureInfo.InvariantCulture, $"+{increase}");
        _statBar.FillTone = Stage.Views.Style.Tones["leaf"];
        _statBar.SetSilently(Math.Clamp(0.08f + 0.92f * increase / MaxNumber, 0, 1));
    }
}

/// <summary>An animal that could use the gear, too. A tap leads to its page.</summary>
public sealed class CraftCharacterItem : Component
{
    private Button _btnSelect = null!;
    private CharacterSummaryView _summaryView = null!;
    private Action<CraftCharacterItem>? _callback;

    public CharacterData Data { get; private set; } = null!;
    public CharacterDynamicData? DynamicData { get; private set; }

    /// <param name="isWearer">The one for whom the workshop was opened.</param>
    public void SetItemData(CharacterData data, bool isWearer, Action<CraftCharacterItem> callback)
    {
        (Data, DynamicData, _callback) = (data, UserCharacterCollection.Instance.GetUserCharacterData(data.Id), callback);
        _summaryView.SetData(data, DynamicData);
        _btnSelect.Tone = Stage.Views.Style.Tones[isWearer ? "saffron" : "aubergine"];
    }

    protected override void Created() => _btnSelect.Tapped += () => _callback?.Invoke(this);
}

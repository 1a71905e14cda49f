using System.Globalization;

namespace Cowbell.Game.Pages.Animals;

/// <summary>One kind of food: how much the player has, and how much of it is on the plate.</summary>
public sealed class ModuleData(TrainingModuleData module, int walletCount)
{
    public TrainingModuleData Module => module;

    /// <summary>On the plate.</summary>
    public int Count { get; set; }

    public int WalletCount { get; set; } = walletCount;

    /// <summary>Still on the table.</summary>
    public int CurrentCount => WalletCount - Count;
}

/// <summary>A kind of food on the table. A tap puts one on the plate.</summary>
public sealed class TrainingModuleItem : Component
{
    private Button _btnSelect = null!;
    private Image _iconLoader = null!;
    private Label _txtCount = null!;
    private ModuleData? _module;
    private Action<ModuleData>? _onClick;

    public Button SelectButton => _btnSelect;

    public void SetData(ModuleData module, Action<ModuleData> onClick)
    {
        (_module, _onClick) = (module, onClick);
        _txtCount.Text = module.CurrentCount.ToString(CultureInfo.InvariantCulture);
        _btnSelect.Usable = module.CurrentCount > 0;
        _btnSelect.Tone = Stage.Views.Style.Tones[module.Count > 0 ? "turquoise" : "common"];
        _iconLoader.Art = CurrencyCollection.GetCurrencyArt(module.Module.Name);
    }

    protected override void Created() => _btnSelect.Tapped += () => _onClick?.Invoke(_module!);
}

/// <summary>Food on the plate. A tap takes one back.</summary>
public sealed class SelectedModuleItem : Component
{
    private Button _btnRemove = null!;
    private Image _iconLoader = null!;
    private Label _txtCount = null!;
    private ModuleData? _data;
    private Action<ModuleData>? _onRemove;

    public void SetData(ModuleData data, Action<ModuleData> onRemove)
    {
        (_data, _onRemove) = (data, onRemove);
        _txtCount.Text = string.Create(CultureInfo.InvariantCulture, $"x{data.Count}");
        _iconLoader.Art = CurrencyCollection.GetCurrencyArt(data.Module.Name);
    }

    protected override void Created() => _btnRemove.Tapped += () => _onRemove?.Invoke(_data!);
}

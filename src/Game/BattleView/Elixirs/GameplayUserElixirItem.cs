using System.Globalization;
using System.Numerics;
using Cowbell.Game.BattleView.Board;

namespace Cowbell.Game.BattleView.Elixirs;

/// <summary>The player's potion beside his cards. It follows his finger, and goes back unless it was used.</summary>
public sealed class GameplayUserElixirItem : Component
{
    private const float ReturnSpeed = 3200;
    private const int AboveAll = 100;

    /// <summary>So far from its place a potion lies over the field.</summary>
    private const float Away = 120;

    private Button _btnElixir = null!;
    private SceneObject _selectBorder = null!, _cost = null!;
    private Label _txtMana = null!;
    private Image _elixirLoader = null!;
    private Tween? _return;
    private bool _isDragging;

    public ElixirData? ElixirData { get; private set; }

    private ElixirController Controller => Object.Above<ElixirController>()!;

    /// <summary>Its picture, wherever that is.</summary>
    public SceneObject PictureTrans => _elixirLoader.Object;

    public bool IsOverField => PictureTrans.Position.Length() > Away;

    public void SetItemData(ElixirData? data)
    {
        ElixirData = data;
        Object.Shown = data is not null;
        if (data is null) return;
        _txtMana.Text = data.Mana.ToString(CultureInfo.InvariantCulture);
        _elixirLoader.Art = CurrencyCollection.GetCurrencyArt(data.BankItemId);
    }

    public void SetActiveVisual(bool active)
    {
        _selectBorder.Shown = active && !_isDragging;
        (_elixirLoader.Grey, _btnElixir.Tone) = (!active, Stage.Views.Style.Tones[active ? "teal" : "aubergine"]);
    }

    protected override void Created()
    {
        _btnElixir.Tapped += () =>
        {
            if (!Controller.IsActive) Controller.ShowLowMana();
            else if (ElixirData is { } elixir) OverlayScreen.Instance.ShowMessage(elixir.Description, 3.5);
        };
        _btnElixir.Dragged += Follow;
    }

    private void Follow(Drag drag)
    {
        switch (drag.Step)
        {
            case DragStep.Begin when !Controller.IsActive:
                Controller.ShowLowMana();
                break;
            case DragStep.Begin:
                _return?.Stop();
                _isDragging = true;
                _cost.Shown = false;
                Controller.SetDraggingElixir(true);
                Controller.UpdateElixir();
                PictureTrans.PutOn(BattleLayer.Raised, AboveAll);
                break;
            case DragStep.Move when _isDragging:
                PictureTrans.Position = drag.Place;
                Controller.SelectArea(PictureTrans.ScreenPlace);
                break;
            case DragStep.End when _isDragging:
                LetGo().Go();
                break;
        }
    }

    private async Task LetGo()
    {
        var isOver = Controller.SelectArea(PictureTrans.ScreenPlace);
        _isDragging = false;
        Controller.SetDraggingElixir(false);
        if ((!isOver || !await Controller.UseElixir()) && this.Alive()) await Return();
    }

    private async Task Return()
    {
        var from = PictureTrans.Position;
        _return = this.Tween((item, share) => item.PictureTrans.Position = from * share, 1, 0, Math.Max(0.05, from.Length() / ReturnSpeed), Ease.QuadOut);
        // Unless he has taken it up again.
        if (!await _return.With(Lifetime)) return;
        PictureTrans.DrawOrder = null;
        _cost.Shown = true;
        Controller.UpdateElixir();
    }
}

/*
 * Tap and drag on the potion's button both end in calls to the controller above it, which knows
 * whose turn it is and what the potion reaches. A drag runs from Follow through LetGo, which
 * either uses the potion or sends the picture back with Return. The drag flag ties these steps
 * together, and the one tween field holds whichever hop or return was started last, so that a new
 * drag can stop it.
 */
using System.Globalization;
using System.Numerics;
using Cowbell.Game.BattleView.Board;

namespace Cowbell.Game.BattleView.Elixirs;

/// <summary>The player's potion beside his cards. It follows his finger, and goes back unless it was used.</summary>
public sealed class GameplayUserElixirItem : Component
{
    private const float ReturnSpeed = 3200;
    private const int AboveAll = 100;
    private const float Hop = 70;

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

    /// <summary>
    /// Measured from the resting place at zero: at (90, 90) the length is about 127, which is over
    /// the field, at (80, 80) about 113, which is not.
    /// </summary>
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
        // The border depends on the drag flag too, so whoever changes the flag must have this run
        // again before it shows.
        _selectBorder.Shown = active && !_isDragging;
        (_elixirLoader.Grey, _btnElixir.Tone) = (!active, Stage.Views.Style.Tones[active ? "teal" : "aubergine"]);
    }

    protected override void Created()
    {
        _btnElixir.Tapped += () =>
        {
            if (!Controller.IsActive) Controller.ShowLowMana();
            else TellHow();
        };
        _btnElixir.Dragged += Follow;
    }

    // A page may come over the battle by itself or by a key: behind it nobody throws anything.
    protected override void Update()
    {
        if (!_isDragging || !Controller.IsCovered) return;
        // Clearing the flag here makes the later end of the same drag do nothing.
        PutDown();
        Return().Go();
    }

    // Most have tapped it to use it: it hops towards the field.
    private void TellHow()
    {
        Controller.TellWhere();
        _return?.Stop();
        // The sine's absolute value gives two hops, the second lower: 52.5 up at a quarter of the
        // time, 17.5 at three quarters, and zero at the end.
        _return = this.Tween(static (item, u) => item.PictureTrans.Position = new Vector2(0, -Hop * (1 - u) * MathF.Abs(MathF.Sin(2 * MathF.PI * u))), 0, 1, 0.9, Ease.Line);
    }

    private void Follow(Drag drag)
    {
        switch (drag.Step)
        {
            // The flag stays false here, so the moves and the end of this drag are ignored.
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
        // Both are read before the await and the way back, which moves the picture.
        var (isOver, isBeside) = (Controller.SelectArea(PictureTrans.ScreenPlace), IsOverField);
        PutDown();
        if (isOver && await Controller.UseElixir() || !this.Alive()) return;
        if (!isOver && isBeside) Controller.TellWhere();
        await Return();
    }

    private void PutDown()
    {
        _isDragging = false;
        Controller.SetDraggingElixir(false);
    }

    private async Task Return()
    {
        var from = PictureTrans.Position;
        // 640 away takes 0.2 seconds; below 160 the minimum of 0.05 holds.
        _return = this.Tween((item, share) => item.PictureTrans.Position = from * share, 1, 0, Math.Max(0.05, from.Length() / ReturnSpeed), Ease.QuadOut);
        // Unless he has taken it up again.
        if (!await _return.With(Lifetime)) return;
        PictureTrans.DrawOrder = null;
        _cost.Shown = true;
        Controller.UpdateElixir();
    }
}

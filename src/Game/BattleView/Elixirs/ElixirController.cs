using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Hud;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Lessons;
using Cowbell.Rules.Battle.Identifiers;

namespace Cowbell.Game.BattleView.Elixirs;

/// <summary>The potion that came along. The player drags it over the field, above which those whom it reaches stand out; whoever uses one, it falls there and breaks.</summary>
public sealed class ElixirController : Component
{
    private const int FallSlot = 2;
    private const double Reading = 4.5, Pointing = 2.4;

    private GameplayUserElixirItem _elixirItem = null!;
    private GameplayDroppingElixirItem _droppingItem = null!;
    private ManaController _manaController = null!;
    private Box _playerArea = null!, _opponentArea = null!, _allArea = null!;
    private ElixirData? _elixirData;
    private bool _isToBeTaught;
    private Tween? _pointing;

    public GameplayUserElixirItem ElixirItem => _elixirItem;

    /// <summary>Whether the player can let it go now.</summary>
    public bool IsActive => _elixirData is { } elixir && View.UIController.IsPlayerTurn && _manaController.RemainingMana >= elixir.Mana;

    /// <summary>Something lies over the battle, and the player sees to that first.</summary>
    public bool IsCovered => View.UIController.IsCovered;

    private Box? CurrentArea => _elixirData?.Scope switch
    {
        ElixirScope.Player => _playerArea,
        ElixirScope.Opponent => _opponentArea,
        ElixirScope.All => _allArea,
        _ => null,
    };

    private GameplayView View => Object.Above<GameplayView>()!;

    public void SetData(string? elixirId)
    {
        _elixirData = ElixirCollection.Instance.GetElixirData(elixirId);
        // The other side may have one too.
        _manaController.Object.Shown = _elixirData is not null;
        _elixirItem.SetItemData(_elixirData);
        _manaController.InitializeMana(0);
        _isToBeTaught = _elixirData is not null && View.Kind.Counts(View.GameplayData) && !UserProfile.Instance.IsTutorialViewed(TutorialType.ElixirTutorial);
    }

    /// <summary>The turn passes on, or the potion has cost something.</summary>
    public void SetMana(int mana)
    {
        _manaController.SetMana(mana);
        UpdateElixir();
    }

    public void UpdateElixir() => _elixirItem.SetActiveVisual(IsActive);

    public void ShowLowMana()
    {
        View.UIController.ShowError(DynamicTexts.GetText("ElixirNotReadyError"));
        _manaController.ShowLowMana();
    }

    /// <summary>Dims the battle but for those whom it would reach.</summary>
    public void SetDraggingElixir(bool state)
    {
        if (CurrentArea is not { } area || _elixirData is not { } elixir) return;
        _pointing?.Stop();
        area.Tone = Stage.Views.Style.Tones[ToneOf(elixir.Type)];
        area.Object.Shown = state;
        View.TutorialController.HighlightPanel.Object.Shown = View.IsElixirWeighed = state;
        foreach (var character in View.Characters)
        {
            var isReached = elixir.Scope == ElixirScope.All || character.Slot.IsPlayerSlot == (elixir.Scope == ElixirScope.Player);
            if (state && isReached && !character.IsDead) character.SetLayerOnTop();
            else character.SetDefaultLayer();
        }
    }

    /// <summary>Lights the place where it would work.</summary>
    public bool SelectArea(Vector2 finger)
    {
        if (CurrentArea is not { } area) return false;
        var place = area.Object.FromScreen(finger);
        var isOver = area.Area.Contains(place.X, place.Y);
        area.Object.Opacity = isOver ? 1 : 0.45f;
        return isOver;
    }

    /// <summary>Says where it is let go, and lights the place for as long as somebody looks for it.</summary>
    public void TellWhere()
    {
        if (CurrentArea is not { } area || _elixirData is not { } elixir) return;
        var where = elixir.Scope switch
        {
            ElixirScope.Player => DynamicTexts.GetText("ElixirReady_Own"),
            ElixirScope.Opponent => DynamicTexts.GetText("ElixirReady_Opponents"),
            _ => DynamicTexts.GetText("ElixirReady_All"),
        };
        OverlayScreen.Instance.ShowMessage($"{where}<br>{elixir.Description}", Reading);
        area.Tone = Stage.Views.Style.Tones[ToneOf(elixir.Type)];
        area.Object.Shown = View.IsElixirWeighed = true;
        _pointing?.Stop();
        _pointing = this.Tween((_, u) =>
        {
            area.Object.Opacity = MathF.Abs(MathF.Sin(2 * MathF.PI * u));
            if (u >= 1) area.Object.Shown = View.IsElixirWeighed = false;
        }, 0, 1, Pointing, Ease.Line);
    }

    /// <returns>False where the battle has gone on meanwhile: then it goes back.</returns>
    public async Task<bool> UseElixir() => IsActive && await View.UseElixir(View.PlayerId) is { Root: Rules.Battle.Changes.PlayElixirChange };

    /// <summary>The player's own falls from where he let it go.</summary>
    public async Task PlayUserDroppingElixirItem(PlayerId targetId)
    {
        if (_elixirData is not { } elixir) return;
        var hand = _elixirItem.IsOverField ? _elixirItem.PictureTrans.ScreenPlace : (Vector2?)null;
        _elixirItem.SetItemData(null);
        _elixirData = null;
        await Fall(elixir, targetId, hand);
        // There is nothing left to save for.
        _manaController.Object.Shown = false;
    }

    public Task PlayDroppingElixirItem(string? elixirId, PlayerId targetId) =>
        ElixirCollection.Instance.GetElixirData(elixirId) is { } elixir ? FallAndTell(elixir, targetId) : Task.CompletedTask;

    protected override void Created()
    {
        foreach (var area in (Box[])[_playerArea, _opponentArea, _allArea]) area.Object.PutOn(BattleLayer.Raised, -2);
        _droppingItem.Object.PutOn(BattleLayer.Raised, 100);
    }

    // Once in a player's life somebody shows how it is thrown.
    protected override void Update()
    {
        if (!_isToBeTaught || !IsActive || !BattleStep.IsPlayersMove(View)) return;
        _isToBeTaught = false;
        TutorialController.Instance.ExecuteFeatureTutorialAsync(TutorialType.ElixirTutorial, View.Lifetime).Go();
    }

    // Nobody has read what the other side's does.
    private Task FallAndTell(ElixirData elixir, PlayerId targetId)
    {
        View.UIController.TellElixir(elixir);
        return Fall(elixir, targetId, null);
    }

    private Task Fall(ElixirData elixir, PlayerId targetId, Vector2? from)
    {
        var slot = View.SlotController.GetCharacterSlot(FallSlot, targetId == View.PlayerId)!;
        return _droppingItem.PlayAnimation(View, elixir, slot, from);
    }

    private static string ToneOf(ElixirType type) => type switch { ElixirType.Damager => "pomegranate", ElixirType.Healer => "leaf", ElixirType.Buffer => "turquoise", _ => "lilac" };
}

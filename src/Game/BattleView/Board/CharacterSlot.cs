using System.Numerics;

namespace Cowbell.Game.BattleView.Board;

/// <summary>A place on the board: somebody's feet stand on its middle, and its scale is that of whoever stands there.</summary>
public sealed class CharacterSlot : Component
{
    /// <summary>Marks whom a card helps.</summary>
    public const string Helped = "marker-helped";

    private const float MarkerScale = 1.25f, MarkerOpacity = 0.6f;

    /// <summary>Behind a body, and how far below it in the drawing order: there is room for the flash of a blow.</summary>
    private const float LightScale = 2.5f;
    private const int BehindBody = 2;

    private SceneObject? _standPanel, _activePanel, _targetPanel, _meantPanel, _light;
    private Prop? _meant, _ray;
    private bool _isHelped;

    /// <summary>1 to 7 on each side.</summary>
    public required int Id { get; init; }

    public required bool IsPlayerSlot { get; init; }

    /// <summary>Where its fighter is drawn among the others; there is room for strikes between two of them.</summary>
    public required int CharacterLayer { get; init; }

    /// <summary>How large fighters are here on the screen during a battle.</summary>
    public required float FighterScale { get; init; }

    /// <summary>Somebody new waits for it: whoever has fallen here makes way.</summary>
    public bool IsWanted { get; set; }

    /// <summary>Out of sight beside the board: from here its fighter comes.</summary>
    public SceneObject OutPosTrans { get; private set; } = null!;

    /// <summary>Where somebody stands who strikes at this slot.</summary>
    public SceneObject StrikeTrans { get; private set; } = null!;

    /// <summary>The mark below whoever stands here.</summary>
    public void SetStanding(bool active) => _standPanel!.Shown = active;

    /// <summary>The mark of whoever acts. It stands still: with him in its light, all of it would be drawn anew in each frame.</summary>
    public void SetSelectionActive(bool active)
    {
        _activePanel!.Shown = active;
        LightUp();
    }

    /// <summary>It goes where he goes: left behind, it would mark nobody. So does the light in which he stands, right behind him.</summary>
    /// <param name="isAway">Also whoever is struck back at before somebody else's place has his ring there.</param>
    public void PutSelection(Vector2 feet, DrawOrder body, bool isAway)
    {
        _meantPanel!.Position = isAway ? feet : Vector2.Zero;
        _activePanel!.Position = _light!.Position = feet;
        var order = body with { Order = body.Order - BehindBody };
        if (_light.DrawOrder != order) _light.DrawOrder = order;
    }

    /// <summary>The mark of whoever can be aimed at; it closes in on him.</summary>
    public void SetTargetActive(bool active)
    {
        if (_targetPanel!.Shown == active) return;
        _targetPanel.Shown = active;
        if (active) this.Tween(static (slot, scale) => slot._targetPanel!.Scale = new Vector2(scale), MarkerScale * 1.3f, MarkerScale, 0.16);
    }

    /// <summary>The mark of whoever a card is for, while it is played; null takes it away. Whom it helps stands in a light of that colour.</summary>
    public void SetMeant(string? art)
    {
        _meantPanel!.Shown = art != null;
        if (art != null) _meant!.Art = $"places/effects/{art}";
        _isHelped = art == Helped;
        LightUp();
    }

    /// <summary>Lifts its marks above the dimmed battle.</summary>
    public void SetTutorialMode(bool state)
    {
        foreach (var panel in (SceneObject[])[_standPanel!, _activePanel!, _targetPanel!, _meantPanel!]) panel.PutOn(state ? BattleLayer.Raised : BattleLayer.Markers, state ? -1 : CharacterLayer);
    }

    protected override void Created()
    {
        _standPanel = Mark(IsPlayerSlot ? "marker-own" : "marker-enemy", MarkerOpacity);
        _activePanel = Mark("marker-acting", 1);
        _targetPanel = Mark("marker-target", 1);
        _meantPanel = Mark(Helped, 1);
        _light = Mark("acting-light", 1);
        _light.Scale = new Vector2(LightScale);
        (_meant, _ray) = (_meantPanel.Get<Prop>(), _light.Get<Prop>());
        OutPosTrans = new SceneObject("out", Object);
        // 330 units before the feet, towards the other side.
        StrikeTrans = new SceneObject("strike", Object) { Position = new Vector2(IsPlayerSlot ? 330 : -330, 0) };
        SetTutorialMode(false);
    }

    private void LightUp()
    {
        _light!.Shown = _activePanel!.Shown || _isHelped;
        if (_light.Shown) _ray!.Art = _activePanel.Shown ? "places/effects/acting-light" : "places/effects/helped-light";
    }

    private SceneObject Mark(string art, float opacity)
    {
        var mark = new SceneObject(art, Object) { Scale = new Vector2(MarkerScale), Opacity = opacity, Shown = false };
        mark.Add(new Prop { Art = $"places/effects/{art}" });
        return mark;
    }
}

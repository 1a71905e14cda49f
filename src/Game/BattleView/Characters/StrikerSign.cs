using System.Numerics;
using Cowbell.Game.BattleView.Board;
using Cowbell.Game.BattleView.Hud;

namespace Cowbell.Game.BattleView.Characters;

/// <summary>In a fast battle a glance aside is enough to miss a blow: the head of whoever struck stays for a moment beside him who lost much by it, or fell.</summary>
internal sealed class StrikerSign(GameplayCharacter victim) : Component
{
    /// <summary>From this share of his health on it is much.</summary>
    private const float Much = 0.3f;

    private const double Stays = 2.6, Comes = 0.12;

    /// <summary>From the middle of his bars, in pixels.</summary>
    private const float BesideBars = 108;

    private static readonly ArtName _sword = new("kit/icon-sword");

    private SceneObject? _place;
    private HeadItem? _head;
    private GameplayCharacter? _striker;
    private Tween? _shown;
    private int _lost;

    public static StrikerSign Of(GameplayCharacter victim) => victim.Object.Get<StrikerSign>() ?? victim.Object.Add(new StrikerSign(victim));

    /// <summary>A blow has landed. What one takes from him in one turn counts together.</summary>
    public void Count(GameplayCharacter striker, int damage)
    {
        _lost = striker == _striker ? _lost + damage : damage;
        _striker = striker;
        if (victim.Hud.HP > 0 && _lost < Much * victim.Hud.MaxHP) return;
        Show(striker);
    }

    /// <summary>The turn is over: the next blow counts by itself.</summary>
    public void EndTurn() => _striker = null;

    protected override void Destroyed() => _place?.Destroy();

    private void Show(GameplayCharacter striker)
    {
        var bars = victim.Bars.Object;
        _place ??= new SceneObject("striker", victim.Slot.Object);
        _head ??= Stage.Views.Make<HeadItem>(new SceneObject("canvas", _place).Add<Canvas>().Object, static head => head.Object.PutOn(BattleLayer.Numbers));
        // Where his bars were, if he has none any more.
        var aside = victim.Hud.HP > 0 ? victim.Slot.IsPlayerSlot ? -BesideBars : BesideBars : 0;
        (_place.Position, _place.Scale) = (bars.Position + new Vector2(aside, 0) * bars.Scale, bars.Scale);
        _head.SetData(striker, _sword);
        _shown?.Stop();
        _place.Shown = true;
        _shown = this.Tween(static (sign, time) => sign.Look(time), 0, (float)Stays, Stays, Ease.Line);
    }

    private void Look(float time)
    {
        _place!.Opacity = (float)Math.Clamp(Math.Min(time, Stays - time) / Comes, 0, 1);
        _place.Shown = time < Stays;
    }
}

using System.Globalization;
using System.Numerics;

namespace Cowbell.Game.BattleView.Hud;

/// <summary>What the player's side has saved for its potion: a row of drops and a number.</summary>
public sealed class ManaController : Component
{
    private const double DelayBetweenDrops = 0.05;

    private Label _txtMana = null!;
    private SceneObject[] _manaBars = null!;
    private CancellationTokenSource? _cts;
    private Tween? _lowManaAnim;

    /// <summary>Below 0 until it is told.</summary>
    public int RemainingMana { get; private set; } = -1;

    public void InitializeMana(int mana)
    {
        RemainingMana = mana;
        Show(mana);
    }

    /// <summary>Counts there drop by drop; who asks has the new value at once.</summary>
    public void SetMana(int mana)
    {
        var before = RemainingMana;
        _cts = _cts.CancelLastLoad();
        InitializeMana(mana);
        if (before < 0 || before == mana) return;
        _cts = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        Count(before, mana, _cts.Token).Go();
    }

    /// <summary>Says that there isn't enough.</summary>
    public void ShowLowMana()
    {
        _lowManaAnim?.Finish();
        _lowManaAnim = this.Tween(static (meter, u) => meter.Object.Position = new Vector2(8 * MathF.Sin(u * MathF.Tau * 3) * (1 - u), 0), 0, 1, 0.3, Ease.Line);
    }

    private async Task Count(int from, int to, CancellationToken token)
    {
        for (var shown = from; shown != to; shown += Math.Sign(to - from))
        {
            Show(shown);
            await Clock.Game.Delay(DelayBetweenDrops, token);
        }
        Show(to);
    }

    private void Show(int mana)
    {
        _txtMana.Text = mana.ToString(CultureInfo.InvariantCulture);
        for (var drop = 0; drop < _manaBars.Length; drop++) _manaBars[drop].Opacity = drop < mana ? 1 : 0;
    }
}

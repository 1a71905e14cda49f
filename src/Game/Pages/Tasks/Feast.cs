using System.Numerics;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>Scraps of paper that fly up where a prize is taken, and flutter down.</summary>
public sealed class Feast : Component
{
    private const double Time = 1.1;
    private const float Width = 330, Rise = 420, Fall = 760, Fade = 0.7f, Turns = 1.6f;

    private Box[] _scraps = null!;
    private Tween? _flight;

    public void Play()
    {
        _flight?.Stop();
        Object.Shown = true;
        _flight = this.Tween(static (feast, time) => feast.Fly(time), 0, 1, Time, Ease.Line);
    }

    private void Fly(float time)
    {
        for (var i = 0; i < _scraps.Length; i++)
        {
            // Each one has its way: some fly far, others high.
            var side = 2f * i / (_scraps.Length - 1) - 1;
            var height = Rise * (1 - 0.45f * ((i * 5) % 7) / 7);
            var scrap = _scraps[i].Object;
            scrap.Position = new Vector2(Width * side * MathF.Sqrt(time), -4 * height * time * (1 - time) + Fall * 0.3f * time * time);
            scrap.Angle = 360 * Turns * time * (side < 0 ? -1 : 1);
            scrap.Opacity = Math.Clamp((1 - time) / (1 - Fade), 0, 1);
        }
        Object.Shown = time < 1;
    }
}

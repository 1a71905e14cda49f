using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Levels;

/// <summary>What a won battle brings: stars, then prizes, then the way on.</summary>
public sealed class WinPage : Component
{
    private Image[] _stars = null!;
    private Row _prizeLayout = null!;
    private Button _btnNext = null!;

    /// <summary>Shows a result; stars that were not won stay away.</summary>
    public void Show(int stars, IReadOnlyList<(string Icon, string Count, string Tone)> prizes)
    {
        for (var i = 0; i < _stars.Length; i++) _stars[i].Object.Opacity = i < stars ? 1 : 0;
        _prizeLayout.Fill<RewardTile, (string Icon, string Count, string Tone)>(prizes, static (tile, prize) => tile.Show(prize.Icon, prize.Count, prize.Tone));
        _btnNext.Usable = true;
    }
}

using System.Globalization;
using Cowbell.Game.Pages.Parts;
using SkiaSharp;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>Whom a beginner's tasks bring to his team: a shadow that fills from the feet up with each of them.</summary>
public sealed class Homecoming : Component
{
    private const double FillTime = 0.9;

    private static readonly SKColorFilter _dark = SKColorFilter.CreateBlendMode(new SKColor(0xFF4A3150), SKBlendMode.SrcIn);

    private Button _button = null!;
    private Image _shadow = null!, _body = null!;
    private Element _filled = null!;
    private Label _txtCount = null!;
    private CharacterData? _friend;
    private float _share;
    private Tween? _filling;

    /// <summary>Done when the shadow has taken what was paid last, if that was all that it lacked.</summary>
    public Task Arrival { get; private set; } = Task.CompletedTask;

    /// <summary>Whether a prize is one of his shards.</summary>
    public bool Wants(BankItem prize) => Object.Shown && _friend?.ShardId == prize.Id;

    /// <param name="tasks">All that he has and will get as a beginner; who comes is the one whose shards they give.</param>
    public void Show(IEnumerable<DailyTask> tasks)
    {
        var friend = tasks.SelectMany(static task => task.Rewards).Select(static reward => CharacterCollection.Instance.Characters.Find(animal => animal.ShardId == reward.Id))
            .FirstOrDefault(static animal => animal is not null && UserCharacterCollection.Instance.GetUserCharacterData(animal.Id) is null);
        // With the last task there are no more of them, but whoever is complete is still to be seen.
        if (friend is null && Object.Shown && _share < 1 && _friend is { } last && ShardProgress.Of(last, owned: null).IsReady) friend = last;
        Object.Shown = friend is not null;
        if (friend is null) return;
        var progress = ShardProgress.Of(friend, owned: null);
        var share = Math.Clamp((float)progress.Shards / Math.Max(1, progress.Required), 0, 1);
        _txtCount.Text = string.Create(CultureInfo.InvariantCulture, $"{progress.Shards}/{progress.Required}");
        if (_friend != friend) (_friend, _shadow.Art, _body.Art, _share) = (friend, friend.FullArtLoader, friend.FullArtLoader, share);
        _filling?.Stop();
        _filling = this.Tween(static (coming, filled) => coming.Fill(filled), _share, share, FillTime, Ease.CubicOut);
        if (_share < 1 && share >= 1) Arrival = _filling.AsTask();
    }

    protected override void Created()
    {
        _shadow.Filter = _dark;
        _button.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.GameItemInfoPopUp, _friend!.ShardId);
    }

    private void Fill(float share)
    {
        _share = share;
        _filled.Height = _body.Size.Y * share;
    }
}

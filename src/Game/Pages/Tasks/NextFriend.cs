using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Parts;
using SkiaSharp;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>On the notice board, below what is still to be done today: who can be had next, as a shadow, and how many of his shards are there.</summary>
public sealed class NextFriend : Component
{
    private static readonly SKColorFilter _dark = SKColorFilter.CreateBlendMode(new SKColor(0xFF4A3150), SKBlendMode.SrcIn);

    private Button _button = null!;
    private Image _shadow = null!;
    private Label _txtName = null!, _txtProgress = null!;
    private Slider _bar = null!;
    private CharacterData? _friend;

    /// <param name="before">Above which part of the board it hangs.</param>
    public void Show(bool isWanted, SceneObject before)
    {
        _friend = !isWanted ? null : CharacterCollection.Instance.GetUserCharactersOrdered().FirstOrDefault(static animal => !animal.RequiresVisualUpdate && UserCharacterCollection.Instance.GetUserCharacterData(animal.Id) is null);
        Object.Shown = _friend is not null;
        if (_friend is null) return;
        Object.Index = int.MaxValue;
        Object.Index = before.Index;
        var progress = ShardProgress.Of(_friend, owned: null);
        progress.Show(_txtProgress, _bar);
        (_shadow.Art, _shadow.Filter) = (_friend.HeadArtLoader, progress.IsReady ? null : _dark);
        _txtName.Text = (progress.IsReady ? DynamicTexts.GetText("NextFriend_Ready") : DynamicTexts.GetText("NextFriend_Name")).WithParam(_friend.Name);
    }

    protected override void Created() => _button.Tapped += () =>
    {
        if (_friend is not { } friend) return;
        var progress = ShardProgress.Of(friend, owned: null);
        if (progress.IsReady) NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(friend, null));
        else ItemFinder.Find(new BankItem(friend.ShardId, progress.Required));
    };
}

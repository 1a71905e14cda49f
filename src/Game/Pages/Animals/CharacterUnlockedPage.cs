using Cowbell.Game.App.Audio;
using Cowbell.Game.BattleView.Info;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Pages.Shop.Shortcut;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Pages.Animals;

/// <summary>Celebrates an animal that has just joined. The player goes on when all of it was shown.</summary>
public sealed class CharacterUnlockedPage : UIView<CharacterData>
{
    private static readonly AudioPlayer _sfx = new(new SoundName("orb-prize"));

    private CharacterFigure _character = null!;
    private SceneObject _characterAuraParticle = null!, _friends = null!;
    private SceneObject[] _contentTransforms = null!;
    private Image[] _guests = null!;
    private Label _txtName = null!;
    private Row _starLayout = null!, _cardLayout = null!;
    private Button _btnClose = null!;
    private CharacterUnlockedPageRevealAnimation? _revealAnimation;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static CharacterUnlockedPage? Instance => NavigationController.FindOpen<CharacterUnlockedPage>();

    public Button CloseButton => _btnClose;

    /// <summary>Each of them tells more about itself.</summary>
    public IReadOnlyList<Element> Cards => [_cardLayout];

    public override void Init()
    {
        var data = Data;
        var owned = UserCharacterCollection.Instance.GetUserCharacterData(data.Id);
        _txtName.Text = data.Name;
        _cardLayout.Fill<CardItem, CardData>(data.Cards, (item, card) => item.SetData(card, data, owned));
        CharacterStarItem.FillRow(_starLayout, data, owned?.RankLevel ?? data.InitialRank);
        // Nobody applauds himself.
        foreach (var guest in _guests) guest.Object.Shown = guest.Art?.Address != $"character-unlocked/friend-{data.Id}";
        _revealAnimation!.Prepare();
        Reveal(data, Showing).Go();
    }

    /// <summary>Whom a popup has led here from elsewhere is there again. But whoever was looked for is found.</summary>
    public override void RequestNavigateBack()
    {
        if (NavigationController.FindOpen<ShortcutPage>()?.DataOrDefault?.Id == Data.ShardId) EndSearch(Data).Go();
        else if (LevelUpController.IsWaitingForUpgradePage) NavigationController.Instance.NavigateBack(2).Go();
        else base.RequestNavigateBack();
    }

    /// <summary>Nobody needs the search any more: his own page waits, where he begins to grow.</summary>
    private static async Task EndSearch(CharacterData found)
    {
        var navigation = NavigationController.Instance;
        if (!await navigation.NavigateBackToViewAsync(UIViewName.ShortcutPage) || !await navigation.NavigateBack()) return;
        navigation.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(found, UserCharacterCollection.Instance.GetUserCharacterData(found.Id)));
    }

    protected override void Created()
    {
        _revealAnimation = new CharacterUnlockedPageRevealAnimation(this)
        {
            Character = _character.Object, CharacterAuraParticle = _characterAuraParticle, ContentTransforms = _contentTransforms,
            AbilityCardContainer = _cardLayout.Object, ContinueButton = _btnClose,
        };
        _btnClose.Tapped += RequestNavigateBack;
    }

    /// <summary>They duck when somebody has something to say.</summary>
    protected override void Update() => _friends.Shown = DialogController.TryGetInstance is not { IsDialogActive: true };

    protected override void Disabled()
    {
        base.Disabled();
        _revealAnimation!.Stop();
    }

    private async Task Reveal(CharacterData data, CancellationToken token)
    {
        if (!await _character.LoadCharacterArt(data, token, cheers: true)) return;
        _sfx.Play();
        _revealAnimation!.RevealCharacterAndContent();
    }
}

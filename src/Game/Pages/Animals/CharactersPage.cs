using Cowbell.Game.Tutorial;

namespace Cowbell.Game.Pages.Animals;

/// <summary>All animals: first those who can join now, then one's own, then those whose shards are still missing.</summary>
public sealed class CharactersPage : UIView<CharactersPageData>
{
    private Scroll _scrollRect = null!;
    private Grid _characterLayout = null!;
    private Button _btnReady = null!;
    private Label _txtReady = null!;
    private CharacterData? _ready;
    private readonly List<CharacterItem> _characters = [];

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static CharactersPage? Instance => NavigationController.FindOpen<CharactersPage>();

    /// <summary>The list stands and shows its beginning.</summary>
    public bool IsReady { get; private set; }

    public override void Init()
    {
        IsReady = false;
        var wanted = DataOrDefault?.CharacterIds;
        _characters.Clear();
        _characterLayout.Fill<CharacterItem, CharacterData>(CharacterCollection.Instance.GetUserCharactersOrdered().Where(character => wanted?.Contains(character.Id) != false), (item, character) =>
        {
            item.SetData(character);
            _characters.Add(item);
        });
        // Whoever comes back from one of them goes on from there.
        if (NavigationController.Instance.IsNavigatingBack) IsReady = true;
        else ShowBeginning(Showing).Go();
        PointAtGreatest();
    }

    public CharacterItem? GetCharacterItem(string id) => _characters.Find(item => item.Data?.Id == id);

    protected override void Created()
    {
        base.Created();
        _btnReady.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(_ready!, UserCharacterCollection.Instance.GetUserCharacterData(_ready!.Id)));
    }

    // While a lesson leads to somebody, one recommendation is enough.
    protected override void Update()
    {
        base.Update();
        _btnReady.Object.Shown = _ready is not null && TutorialController.TryGetInstance is not { IsBusy: true };
    }

    /// <summary>The headman knows who has been forgotten at the list's end.</summary>
    private void PointAtGreatest()
    {
        _ready = Potential.FindGreatest(_characters.Select(static item => item.Data!));
        _btnReady.Object.Shown = false;
        if (_ready is null) return;
        _txtReady.Text = DynamicTexts.GetText("Roster_Ready").WithParam(_ready.Name);
        _characters.Find(item => item.Data == _ready)?.Mark();
    }

    private async Task ShowBeginning(CancellationToken token)
    {
        _scrollRect.Position = 0;
        await Frames.After(FrameStage.Layout, token);
        _scrollRect.Position = 0;
        IsReady = true;
    }
}

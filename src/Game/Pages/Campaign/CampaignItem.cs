using Cowbell.Rules.Levels;

namespace Cowbell.Game.Pages.Campaign;

/// <summary>The banner of a tale. On demand it tells what the tale is about, or who may come along.</summary>
public sealed class CampaignItem : Component
{
    // Each tale has its colour; one that can't be played yet has none.
    private static readonly ArtName _sketch = new("campaign/sketch");
    private static readonly string[] _tones = ["red", "teal", "aubergine"];

    private Box _cloth = null!;
    private Image _iconLoader = null!;
    private SceneObject _wonPanel = null!, _fade = null!, _infoPanel = null!, _heroPanel = null!;
    private Label _txtTitle = null!, _txtInfo = null!, _txtLockDesc = null!;
    private Button _btnInfo = null!, _btnHero = null!, _btnStart = null!, _btnAgain = null!, _btnLock = null!;
    private Column _layoutGroup = null!;
    private CampaignData? _campaign;

    public Button StartButton => IsWon ? _btnAgain : _btnStart;

    private bool IsPlayable => _campaign is { IsPreview: false } campaign && campaign.IsUnlocked();

    private bool IsWon => IsPlayable && Reached >= _campaign!.Levels?.Count;

    private int Reached => UserWallet.Instance.GetCampaignLevel(_campaign!.LevelId);

    public void SetItemData(CampaignData campaign)
    {
        _campaign = campaign;
        _txtTitle.Text = DynamicTexts.GetText<CampaignData>(campaign.Id, "$_Title");
        _txtInfo.Text = DynamicTexts.GetText<CampaignData>(campaign.Id, "$_Desc");
        _txtLockDesc.Text = (campaign.IsPreview ? DynamicTexts.GetText("PreviewCampaignLock") : campaign.GetLockDescription()).Trim();
        // One that isn't written yet is only sketched.
        if (campaign.IsPreview) _iconLoader.Art = _sketch;
        else _iconLoader.ShowPicture(campaign.Icon);
        _cloth.Tone = Stage.Views.Style.Tones[IsPlayable ? _tones[IndexOf(campaign) % _tones.Length] : "dry"];
        // Whoever has won it comes back for its prizes.
        (_btnStart.Object.Shown, _btnAgain.Object.Shown) = (IsPlayable && !IsWon, IsWon);
        if (Reached > 0) _btnStart.Text = DynamicTexts.GetText("TaleGoesOn");
        _txtLockDesc.Object.Shown = !IsPlayable;
        Open(null);
    }

    /// <summary>Opens what the tale is about; asked again, closes it.</summary>
    public void ShowInfoPanel() => Open(_infoPanel.Shown ? null : _infoPanel);

    /// <summary>Opens who may come along; asked again, closes it.</summary>
    public void ShowHeroPanel()
    {
        if (!_heroPanel.Shown) CreateHeroes();
        Open(_heroPanel.Shown ? null : _heroPanel);
    }

    protected override void Created()
    {
        _btnInfo.Tapped += ShowInfoPanel;
        _btnHero.Tapped += ShowHeroPanel;
        _btnStart.Tapped += ShowChapterPage;
        _btnAgain.Tapped += ShowChapterPage;
        _btnLock.Tapped += () => NavigationController.Instance.NavigateToView(UIViewName.CampaignLockedPopUp, new CampaignLockedPopUpData(_campaign?.Locks, CampaignLockSource.Campaign, _campaign?.IsPreview == true));
    }

    private void ShowChapterPage() => NavigationController.Instance.NavigateToView(UIViewName.ChapterPage, _campaign);

    private static int IndexOf(CampaignData campaign) => Math.Max(0, LevelCollection.Instance.Campaigns?.IndexOf(campaign) ?? 0);

    /// <summary>Opens one of the two panels over the picture, or none.</summary>
    private void Open(SceneObject? panel)
    {
        var tones = Stage.Views.Style.Tones;
        foreach (var (button, own) in ((Button, SceneObject)[])[(_btnInfo, _infoPanel), (_btnHero, _heroPanel)])
        {
            own.Shown = own == panel;
            button.Tone = tones[own == panel ? "saffron" : "aubergine"];
        }
        _fade.Shown = panel is not null;
        _wonPanel.Shown = panel is null && IsWon;
        _btnLock.Object.Shown = panel is null && !IsPlayable;
    }

    /// <summary>One's own heroes first, all in the order of the cast.</summary>
    private void CreateHeroes()
    {
        var heroes = CharacterCollection.Instance.GetUserCharacters(_campaign?.CharacterTags)
            .OrderBy(static hero => UserCharacterCollection.Instance.GetUserCharacterData(hero.Id) is null);
        _layoutGroup.Fill<CharacterItem, CharacterData>(heroes, static (item, hero) => item.SetItemData(hero));
    }
}

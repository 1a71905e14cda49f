using System.Globalization;

namespace Cowbell.Game.Pages.Parts;

/// <summary>A tile with anything that a wallet can hold: a currency, a potion, gear in its frame, an animal's shard, a frame for the player's picture.</summary>
public sealed class GameItemView : Component
{
    private const string Frame = "_frame", Gear = "_Gear", Shard = "_Shard", Elixir = "_Elixir";

    private Image _iconLoader = null!, _gearFrameLoader = null!, _gearIconLoader = null!, _shardIconLoader = null!;
    private SceneObject _gearPanel = null!, _shardPanel = null!, _highlight = null!;
    private Label _txtCount = null!;

    /// <summary>What is shown.</summary>
    public BankItem? Data { get; private set; }

    /// <summary>For pages that let their prizes appear one after the other.</summary>
    public RewardRevealItem Reveal => Object.Get<RewardRevealItem>()!;

    /// <summary>Frames it, for whoever speaks of it.</summary>
    public void SetActiveHighlight(bool active) => _highlight.Shown = active;

    /// <param name="isLeftToChance">Whether it comes only sometimes: then that is said instead of how many.</param>
    public void SetItemData(BankItem item, bool isLeftToChance = false)
    {
        Data = item;
        _txtCount.Text = isLeftToChance ? DynamicTexts.GetText("PrizeLeftToChance") : item.Value >= 1 ? string.Create(CultureInfo.InvariantCulture, $"x{item.Value:N0}") : "";
        Element.Of(Object)!.Tone = Stage.Views.Style.Tones[ToneOf(item.Id)];

        var gear = Is(Gear) ? GearCollection.Instance.FindGearData(item.Id) : null;
        _gearPanel.Shown = Is(Gear);
        _gearIconLoader.ShowPicture(GearArt.Icon(gear));
        _gearFrameLoader.ShowPicture(GearArt.Frame(gear));
        _shardPanel.Shown = Is(Shard);
        _shardIconLoader.Art = Is(Shard) ? CharacterCollection.Instance.GetCharacter(item.Id[..^Shard.Length])?.HeadArtLoader : null;
        _iconLoader.Object.Shown = !Is(Gear) && !Is(Shard);
        if (Is(Frame)) _iconLoader.ShowPicture(AvatarAssetCollection.Instance.FindFrame(item.Id)?.Artwork);
        else _iconLoader.Art = CurrencyCollection.GetCurrencyArt(item.Id);

        bool Is(string kind) => item.Id.EndsWith(kind, StringComparison.Ordinal);
    }

    protected override void Created()
    {
        Reveal.Count = _txtCount.Object;
        Element.Of(Object)!.Tapped += ShowInfo;
    }

    private void ShowInfo()
    {
        if (Data is { Id: var id }) NavigationController.Instance.NavigateToView(UIViewName.GameItemInfoPopUp, id);
    }

    /// <summary>The rarest have the lowest; what every battle brings has the highest.</summary>
    public static int RankOf(string id) => ToneOf(id) switch { "saffron" => 0, "turquoise" => 1, _ => id.EndsWith(Gear, StringComparison.Ordinal) ? 2 : 3 };

    /// <summary>How rare a thing is, as the colour of its tile says it.</summary>
    public static string ToneOf(string id) => id switch
    {
        BankItemId.PowerCore => "saffron",
        _ when id.EndsWith(Frame, StringComparison.Ordinal) || id.Contains("Orb", StringComparison.Ordinal) => "saffron",
        BankItemId.CampaignEnergy or BankItemId.PachinkoToken or BankItemId.ShopCredit => "turquoise",
        _ when id.EndsWith(Shard, StringComparison.Ordinal) || id.EndsWith(Elixir, StringComparison.Ordinal) => "turquoise",
        _ => "common",
    };
}

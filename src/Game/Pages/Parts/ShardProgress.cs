using System.Globalization;

namespace Cowbell.Game.Pages.Parts;

/// <summary>How far the player has come with an animal's shards: on the way to its joining, or to its next star.</summary>
/// <param name="Fee">What is paid besides the shards.</param>
/// <param name="Deal">All that it takes.</param>
public sealed record ShardProgress(long Shards, long Required, BankItem? Fee, Deal Deal)
{
    /// <summary>It has all stars, and needs no more shards.</summary>
    public bool IsTop => Deal.Obstacle is not null;

    public bool IsReady => IsTop || Shards >= Required;

    /// <param name="owned">Null while it hasn't joined.</param>
    public static ShardProgress Of(CharacterData character, CharacterDynamicData? owned)
    {
        var wallet = UserWallet.Instance;
        var deal = owned is null ? Growth.CanJoin(character, wallet) : Growth.CanAddStar(owned, wallet);
        return new ShardProgress(wallet[character.ShardId], deal.Price.FirstOrDefault(item => item.Id == character.ShardId)?.Value ?? 0,
            deal.Price.FirstOrDefault(item => item.Id != character.ShardId), deal);
    }

    public void Show(Label text, Slider bar)
    {
        text.Text = IsTop ? DynamicTexts.GetText("TopReached") : string.Create(CultureInfo.InvariantCulture, $"{Shards}/{Required}");
        bar.SetSilently(IsReady ? 1 : (float)Shards / Required);
        bar.FillTone = bar.Object.Stage.Views.Style.Tones[IsReady ? "saffron" : "turquoise"];
    }
}

using System.Globalization;
using Cowbell.Rules.Definitions;
using Cowbell.Rules.Economy;
using Cowbell.Rules.Player;
using Cowbell.Rules.Texts;

namespace Cowbell.Game.Pages.Parts;

/// <summary>How far the player has come with an animal's shards: on the way to its joining, or to its next star.</summary>
/// <param name="Price">What that takes besides the shards.</param>
/// <param name="IsTop">It has all stars, and needs no more shards.</param>
public sealed record ShardProgress(int Shards, int Required, BankItem Price, bool IsTop)
{
    public bool IsReady => IsTop || Shards >= Required;

    /// <param name="owned">Null while it hasn't joined.</param>
    public static ShardProgress Of(CharacterData character, CharacterDynamicData? owned)
    {
        var shards = UserWallet.Instance.GetShard(character.ShardId);
        if (owned is null) return new ShardProgress(shards, character.RequiredShard, new BankItem(BankItemId.Coin, character.UnlockPrice), IsTop: false);
        // Beyond the table its last entry counts.
        var table = UpgradeDefinition.Instance.RankUpgrades;
        var star = table.Count > 0 ? table[Math.Clamp(owned.RankLevel, 0, table.Count - 1)] : null;
        return new ShardProgress(shards, star?.RequiredShard ?? 0, star?.Cost ?? new BankItem(BankItemId.Coin, 0), owned.RankLevel >= (character.RankUpgrades?.Count ?? 0));
    }

    public void Show(Label text, Slider bar)
    {
        text.Text = IsTop ? DynamicTexts.GetText("TopReached") : string.Create(CultureInfo.InvariantCulture, $"{Shards}/{Required}");
        bar.SetSilently(IsReady ? 1 : (float)Shards / Required);
        bar.FillTone = bar.Object.Stage.Views.Style.Tones[IsReady ? "saffron" : "turquoise"];
    }
}

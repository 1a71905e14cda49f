using System.Globalization;
using System.Text;

namespace Cowbell.Server.Calls;

/// <summary>What a player decides about his looks: his name, his portrait and its frame. The game shows what he may choose, but here it is decided.</summary>
internal static class Appearance
{
    /// <summary>What a reader counts as one letter may have marks.</summary>
    private const int LongestLetter = 4;

    private const string NameTooLong = "UsernameTooLongError", NameNotAllowed = "UsernameNotAllowedError";

    public static void AddTo(CallTable calls)
    {
        calls.Read(RemoteCalls.GetProfileCosmetics, (player, _) => Cosmetics.Of(player.Record.Characters, player.Ledger, player.Record.Avatar));
        calls.Change(RemoteCalls.SetProfileCosmetics, (player, request, others) =>
        {
            SetCosmetics(player, request);
            return Profiles.Own(player, others);
        });
        calls.Change(RemoteCalls.BuyAvatarFrame, BuyFrame);
        calls.Change(RemoteCalls.ChangeDisplayName, Rename);
    }

    /// <summary>The first name is a gift.</summary>
    public static BankItem NextRenamePrice(Player player) => ProfileDefinition.Instance.RenamePrice is var price && player.Record.RenameCount > 0 ? price : new BankItem(price.Id, 0);

    public static void SetCosmetics(Player player, ProfileCosmeticsRequest request)
    {
        if (!string.IsNullOrEmpty(request.CharacterId) && !Cosmetics.HasPortrait(player.Record.Characters, request.CharacterId)) throw Refusal.Field("CharacterId", "an own portrait", request.CharacterId);
        if (!string.IsNullOrEmpty(request.FrameId) && !Cosmetics.HasFrame(player.Ledger, request.FrameId)) throw Refusal.Field("FrameId", "an own frame", request.FrameId);
        player.Record.Avatar = new UserAvatarData { CharacterId = request.CharacterId ?? "", FrameId = request.FrameId ?? "" };
    }

    public static AvatarFramePurchaseResponse BuyFrame(Player player, AvatarFramePurchaseRequest request)
    {
        var deal = Cosmetics.CanBuyFrame(player.Ledger, request.FrameId);
        if (deal is not null)
        {
            player.Ledger.Pay(deal);
            player.Ledger.Give(new BankItem(request.FrameId!, 1));
        }
        else if (!Cosmetics.HasFrame(player.Ledger, request.FrameId ?? "")) throw Refusal.Field("FrameId", "a frame that is sold", request.FrameId);
        return new AvatarFramePurchaseResponse { Purchased = deal is not null, FinalWallet = player.Ledger.FinalWallet };
    }

    public static RenameResponse Rename(Player player, ChangeDisplayNameRequest request)
    {
        var definition = ProfileDefinition.Instance;
        var name = request.DisplayName?.Trim() ?? "";
        if (new StringInfo(name).LengthInTextElements > definition.MaxNameLength || name.Length > definition.MaxNameLength * LongestLetter) throw new Refusal(NameTooLong);
        if (!name.EnumerateRunes().Any(IsSeen) || name.Any(SpoilsTexts) || name.EnumerateRunes().Contains(Rune.ReplacementChar) || IsBlocked(name)) throw new Refusal(NameNotAllowed);
        if (name != player.Record.DisplayName)
        {
            player.Ledger.Take(NextRenamePrice(player));
            (player.Record.DisplayName, player.Record.RenameCount) = (name, player.Record.RenameCount + 1);
        }
        return new RenameResponse
        {
            HasViewedProfileTutorial = player.Profile.IsTutorialViewed(TutorialType.ProfileTutorial),
            DisplayName = name,
            RenameCount = player.Record.RenameCount,
            NextRenamePrice = NextRenamePrice(player),
            FinalWallet = player.Ledger.FinalWallet,
        };
    }

    /// <summary>Also a word that is taken apart, or written with the letters of a neighbouring language.</summary>
    private static bool IsBlocked(string name) => Letters(name) is var letters && ProfileDefinition.Instance.BlockedTerms.Exists(term => letters.Contains(Letters(term), StringComparison.Ordinal));

    private static string Letters(string text) => string.Concat(text.Where(sign => char.IsLetterOrDigit(sign) && sign != 'ـ')
        .Select(sign => sign switch { 'ي' or 'ى' => 'ی', 'ك' => 'ک', _ => char.ToLowerInvariant(sign) }));

    private static bool IsSeen(Rune sign) => Rune.IsLetterOrDigit(sign) || Rune.IsSymbol(sign) || Rune.IsPunctuation(sign);

    /// <summary>Others see the name among their own texts: there "<" begins a tag, and some signs break lines or turn round all that follows. Half a character can't even be sent.</summary>
    private static bool SpoilsTexts(char letter) => char.IsControl(letter) || letter is '<' or >= '\u2028' and <= '\u202E' or >= '\u2066' and <= '\u2069';
}

using System.Diagnostics.CodeAnalysis;
using Cowbell.Rules.Wire;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>A letter as somebody writes it. Title, message and button are words, or the keys of texts that each player reads in his own language.</summary>
public sealed class Letter
{
    public string Title { get; [param: ConstantExpected] set; } = "";
    public string Message { get; [param: ConstantExpected] set; } = "";

    /// <summary>What stands in place of $1, $2 and so on in texts that are named by their keys.</summary>
    public List<object> Values { get; set; } = [];

    /// <summary>After how many days it is gone, with its prizes; a part of a day will do.</summary>
    public double Days { get; set; } = 30;

    /// <summary>Prizes that the player takes out of it.</summary>
    public List<BankItem> Resources { get; set; } = [];

    /// <summary>A page in the net that its button opens.</summary>
    public string? Url { get; set; }

    public string? ButtonText { get; set; }

    /// <summary>A button that leads into the game.</summary>
    public InboxButtonType ButtonType { get; set; }

    /// <summary>The blitz event that it announces.</summary>
    public string? Data { get; set; }

    /// <summary>The player has the prizes as soon as it is sent, and reads what he got.</summary>
    public bool IsGranted { get; set; }

    /// <summary>Whether prizes are given when it is sent. Then it is for a single player.</summary>
    [JsonIgnore] public bool GivesAtOnce => IsGranted || IsNotice && Resources.Count > 0;

    public ImageAsset? HeaderImage { get; set; }

    /// <summary>It isn't put into the inbox: the player sees its message once, when he is at home, and has the prizes then. It needs no title.</summary>
    public bool IsNotice { get; set; }

    /// <summary>The same words with somebody's own values.</summary>
    public Letter With(List<object> values)
    {
        var own = (Letter)MemberwiseClone();
        own.Values = values;
        return own;
    }

    /// <summary>What is wrong with it; null when it can be sent.</summary>
    public string? FindFault(Catalogue catalogue)
    {
        if (string.IsNullOrWhiteSpace(Title) && !IsNotice) return "Title: expected some words, found none.";
        if (string.IsNullOrWhiteSpace(Message)) return "Message: expected some words, found none.";
        if (Days is not (> 0 and <= 3650)) return $"Days: expected more than 0 and at most 3650, found {Days}.";
        if (Resources.Find(item => item is null || item.Value <= 0 || !catalogue.KnowsItem(item.Id)) is { } prize) return $"Resources: expected amounts of something that the game knows, found {prize}.";
        if (Url is not null && !WebLink.IsValid(Url)) return $"Url: expected a page that begins with https:// or http://, found {Url}.";
        if (IsGranted && Resources.Count == 0) return "IsGranted: expected Resources that are given, found none.";
        return Url is null == string.IsNullOrWhiteSpace(ButtonText) ? null : "Url and ButtonText: expected both or none.";
    }

    /// <summary>What the player is shown of a notice.</summary>
    public GameNotificationData Announce() => new()
    {
        Type = Resources.Count > 0 ? GameNotificationKind.ResourceReceived : Url is null ? GameNotificationKind.News : GameNotificationKind.LinkedNews,
        Message = Text(Message),
        Rewards = Resources.Count > 0 ? Resources : null,
        Url = Url,
        ButtonText = ButtonText is null ? null : Text(ButtonText),
    };

    /// <summary>What the player finds in his inbox.</summary>
    public InboxMessageData Seal(long now) => new()
    {
        Kind = IsGranted ? InboxMessageKind.RewardReceipt : Resources.Count > 0 ? InboxMessageKind.Reward : Url is null ? InboxMessageKind.Announcement : InboxMessageKind.LinkAnnouncement,
        Title = Text(Title),
        Message = Text(Message),
        SentAt = now,
        ExpiresAt = now + (long)Math.Ceiling(Days * 24 * 60 * 60),
        HeaderImage = HeaderImage,
        ButtonType = Url is null ? ButtonType : InboxButtonType.LinkWithText,
        Url = Url,
        Data = Data,
        ButtonText = ButtonText is null ? null : Text(ButtonText),
        Resources = Resources.Count > 0 ? Resources : null,
        TransactionState = IsGranted ? InboxTransactionState.Granted : Resources.Count > 0 ? InboxTransactionState.Pending : InboxTransactionState.None,
    };

    private RichString Text(string words) => new(words, words, Values.ConvertAll(value => new StringInfoParam { Value = value }));
}

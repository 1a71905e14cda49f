/*
 * Shows the inbox page, its letters and the notice popups with sample data. Build lays the HUD
 * scene down first and then runs the action stored under the variant's name. The actions end in
 * Open, which puts a sample connection in place, logs the inbox in and opens the page; Read and
 * Show go through Open too and then lay a popup over it. The keys of the action table are also the
 * variant names, so a new entry there is a new variant.
 */
using Cowbell.Game.Data;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Inbox;
using Cowbell.Game.Services;

namespace Cowbell.Workshop.Gallery;

/// <summary>The player's letters: the page in each state, and a letter of each kind.</summary>
internal sealed class InboxScene : GalleryScene
{
    private const long Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

    /// <summary>
    /// Letters take slices of this array, so its order counts: the claimed letter has the coins
    /// alone, the granted one coins and energy, and the long one the whole array twice, eight gifts
    /// in all.
    /// </summary>
    private static readonly BankItem[] _gift = [new(BankItemId.Coin, 1000), new(BankItemId.CampaignEnergy, 30), new("Onagar_Shard", 5), new(BankItemId.TrainingModule1, 10)];

    /// <summary>
    /// The actions run in Build and not when the table is made, so the letters get their times at
    /// the moment they are shown.
    /// </summary>
    private static readonly Dictionary<string, Action> _scenes = new()
    {
        ["new"] = () => Open(null),
        ["all"] = () =>
        {
            Open(null);
            // The toggle belongs to the page that Open has just made, so it can't be looked up any
            // earlier.
            Stage.Current.Root.Below<InboxPage>()!.Object.Below<Toggle>()!.IsOn = true;
        },
        ["rewards"] = () => Open(true),
        ["empty"] = () => Open(null, new InboxListResponse()),
        ["loading"] = () => Open(null, null),
        ["failed"] = () => Open(null, SampleConnection.Refusal),
        ["letter"] = () => Read(1),
        ["letter-claimed"] = () => Read(4),
        ["letter-granted"] = () => Read(5),
        ["letter-link"] = () => Read(0),
        ["letter-long"] = () => Read(2),
        ["prizes"] = () => Show(UIViewName.InboxRewardPopUp, new List<InboxMessageData> { Letters()[1], Letters()[5] }),
        ["notice"] = () => Show(UIViewName.GameNotificationPopUp, new GameNotificationData { Type = GameNotificationKind.News, Message = new RichString(null, "فردا صبح نانوایی بسته است. گاو همه‌چیز را خریده.") }),
        ["notice-link"] = () => Show(UIViewName.GameNotificationPopUp, new GameNotificationData { Type = GameNotificationKind.LinkedNews, Message = new RichString(null, "نقشهٔ تازهٔ ده روی دیوار است."), Url = "https://cowbell.example/", ButtonText = new RichString(null, "دیدن") }),
        ["notice-gifts"] = () => Show(UIViewName.GameNotificationPopUp, new GameNotificationData { Type = GameNotificationKind.ResourceReceived, Message = new RichString(null, "ببخشید که دیروز در بسته بود."), Rewards = [.. _gift] }),
    };

    public override string Name => "inbox";

    public override IReadOnlyList<string> Variants { get; } = [.. _scenes.Keys];

    public override double PictureAfter => 2;

    public override void Build(SceneObject place, string variant)
    {
        // Open works through GameContext and NavigationController, which the HUD scene sets up, so
        // this has to run before the action.
        new HudScene().Build(place, "page");
        _scenes[variant]();
    }

    /// <param name="answer">What the server says; nothing for one that takes its time.</param>
    private static void Open(bool? rewards, object? answer)
    {
        // The connection goes in before OnLoggedIn, so that the sample answer is in place by the
        // time the inbox is told of the login.
        GameContext.Instance.Put<IConnection>(new SampleConnection(answer));
        StorageApi.Install();
        InboxController.Instance.OnLoggedIn();
        NavigationController.Instance.NavigateToView(UIViewName.InboxPage, rewards);
    }

    /// <summary>
    /// Answers with the six sample letters and the present time, for the variants that don't bring
    /// an answer of their own.
    /// </summary>
    private static void Open(bool? rewards) => Open(rewards, new InboxListResponse { Messages = Letters(), ServerTime = DateTimePro.UnixNow });

    /// <summary>
    /// The number is a place in the list from Letters, not an Id: Read(1) shows the letter with Id
    /// "8".
    /// </summary>
    private static void Read(int letter) => Show(UIViewName.InboxMessagePopUp, Letters()[letter]);

    private static void Show(int view, object data)
    {
        // The page is opened first, so the popup comes up over a filled inbox. Its data comes from
        // a separate call of Letters, so it is equal in content to a letter on the page but not
        // the same object.
        Open(null);
        NavigationController.Instance.NavigateToView(view, data);
    }

    /// <summary>
    /// Read and the "prizes" variant pick by position: 0 has the link, 1 a pending gift, 2 the long
    /// text, 4 is claimed and 5 granted. Putting a letter in between would shift what those
    /// variants show.
    /// </summary>
    private static List<InboxMessageData> Letters() =>
    [
        Letter(9, "تابلوی خبرهای ده", "نقشهٔ تازهٔ ده روی دیوار است. از نزدیک ببین.", 6 * Hour) with { Kind = InboxMessageKind.LinkAnnouncement, ButtonType = InboxButtonType.LinkWithText, Url = "https://cowbell.example/", ButtonText = new RichString(null, "دیدن") },
        Letter(8, "Inbox_WelcomeTitle", "Inbox_WelcomeMessage", 12 * Day) with { Kind = InboxMessageKind.Reward, TransactionState = InboxTransactionState.Pending, Resources = [.. _gift] },
        Letter(7, "کدخدا دربارهٔ صدای زنگوله‌ها در شب‌های بلند زمستان می‌نویسد", string.Concat(Enumerable.Repeat("کدخدا می‌گوید زنگوله را شب باز کنید. گاو می‌گوید نه. گوسفند خواب است و رأی نمی‌دهد. ", 9)), 59) with { Kind = InboxMessageKind.Reward, TransactionState = InboxTransactionState.Pending, Resources = [.. _gift, .. _gift] },
        Letter(6, "چالش امروز باز شد", "یک سر بزن؛ فردا نوبت یکی دیگر است.", 3 * Day) with { ReadAt = 1 },
        Letter(5, "بار تازه رسید", "قفسه‌های تدارکات از نو چیده شد.", 9 * Day) with { Kind = InboxMessageKind.Reward, ReadAt = 1, TransactionState = InboxTransactionState.Claimed, Resources = [.. _gift[..1]] },
        Letter(4, "Inbox_ArenaRewardTitle", "دیروز در میدان نفر ۴ بودی. سهمت این‌جاست.", 29 * Day) with { Kind = InboxMessageKind.RewardReceipt, ReadAt = 1, TransactionState = InboxTransactionState.Granted, Resources = [.. _gift[..2]] },
    ];

    /// <summary>
    /// The Id also sets the age: 9 was sent now, 4 five days ago. The 30 seconds on top of what is
    /// left keep a letter given 12 days from dropping below 12 whole days while the scene is still
    /// being drawn.
    /// </summary>
    private static InboxMessageData Letter(int id, string title, string message, long left) => new()
    {
        Id = $"{id}", Kind = InboxMessageKind.Announcement, Title = new RichString(title, title), Message = new RichString(message, message),
        SentAt = DateTimePro.UnixNow - (9 - id) * Day, ExpiresAt = DateTimePro.UnixNow + left + 30,
    };
}

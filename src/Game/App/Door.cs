using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Cowbell.Game.App;

/// <summary>
/// A way to a page, with what waits behind it. Houses and buttons at home, the strip above the pages and the mark on the way home read
/// it. A new one is a class `ArenaDoor` beside its page, with a constructor without parameters; nobody has to list it, and templates call it `Arena`.
/// </summary>
public abstract class Door : IParsable<Door>
{
    private const double ReadingTime = 3.5;

    private static readonly Lazy<Door[]> _all = new(static () =>
        [.. Assembly.GetExecutingAssembly().GetTypes().Where(static type => type.IsSubclassOf(typeof(Door))).Select(static type => (Door)Activator.CreateInstance(type)!)]);

    public static IReadOnlyList<Door> All => _all.Value;

    public string Name => GetType().Name[..^nameof(Door).Length];

    /// <summary>The page that it leads to.</summary>
    public abstract int ViewName { get; }

    /// <summary>The commander's level that opens it, counted from 1.</summary>
    public virtual int UnlockLevel => 0;

    /// <summary>What the page is opened with.</summary>
    public virtual object? Data => null;

    /// <summary>Another page, while this one has nothing to offer.</summary>
    public virtual (int ViewName, object? Data)? Detour => null;

    /// <summary>What waits there for the player. Whoever changes it calls <see cref="Refresh"/>.</summary>
    public virtual Badge Badge => Badge.None;

    /// <summary>Whether something waits there for which it is worth going home.</summary>
    public virtual bool CallsHome => false;

    /// <summary>What the place is called: like the strip above its page, or else like the label in its popup.</summary>
    public string Title
    {
        get
        {
            var key = GetTitleKey(NavigationController.Instance.UICollection);
            return DynamicTexts.Instance[key] ?? Stage.Current.Views.FindText(key) ?? key;
        }
    }

    /// <summary>The key of its title, for which `check` asks.</summary>
    public virtual string GetTitleKey(UICollection views) => $"{views.FindUIView(ViewName)?.Name}_Title";

    /// <summary>The picture with which it stands among the places where something is found.</summary>
    public virtual string Picture => "kit/icon-info";

    /// <summary>Whether a thing can be won there now, with what the player has. Whoever lacks it is led there too.</summary>
    public virtual bool Gives(string item) => Holds(item);

    /// <summary>Whether it lies there already, only to be taken: such a place is named before all others.</summary>
    public virtual bool Holds(string item) => false;

    /// <summary>Whether that needs luck: surer places are named first.</summary>
    public virtual bool IsLeftToChance => false;

    /// <summary>False as long as the game has no such page.</summary>
    public bool IsBuilt => NavigationController.Instance.CanOpen(ViewName);

    public bool IsLocked => !ProfileLevel.Reaches(UnlockLevel);

    /// <summary>Whether the player is let in.</summary>
    public bool IsOpen => IsBuilt && !IsLocked;

    public static Door To(int viewName) => All.Single(door => door.ViewName == viewName);

    /// <summary>Lets every place that shows a door look anew.</summary>
    public static void Refresh() => Stage.Current.Messages.Send(new DoorsUpdated());

    /// <summary>Goes through it, or says why not.</summary>
    public void Enter() => Enter(Data);

    /// <param name="data">What the page is opened with this time.</param>
    public void Enter(object? data)
    {
        if (!IsBuilt) OverlayScreen.Instance.ShowMessage(DynamicTexts.GetText("FeatureNotReadyError"), ReadingTime);
        else if (IsLocked) OverlayScreen.Instance.ShowError(DynamicTexts.GetText("RequireProfileLevelError").WithParams($"{UnlockLevel}"), ReadingTime);
        else if (Detour is { } other) NavigationController.Instance.NavigateToView(other.ViewName, other.Data);
        else NavigationController.Instance.NavigateToView(ViewName, data);
    }

    /// <summary>Calls now, and whenever a door may look different, for as long as somebody is switched on.</summary>
    public static void Follow(Component whoever, Action look)
    {
        var messages = Stage.Current.Messages;
        messages.Listen<DoorsUpdated>(whoever, "", _ => look());
        messages.Listen<NotifUpdated>(whoever, "", _ => look());
        // A new level opens doors.
        messages.Listen<StorageObjectUpdated>(whoever, UserWallet.Instance.ObjectName, _ => look());
        look();
    }

    static Door IParsable<Door>.Parse(string text, IFormatProvider? provider) => All.FirstOrDefault(door => door.Name == text)
        ?? throw new FormatException($"there is no door '{text}'; there are {string.Join(", ", All.Select(static door => door.Name).Order())}");

    static bool IParsable<Door>.TryParse([NotNullWhen(true)] string? text, IFormatProvider? provider, [MaybeNullWhen(false)] out Door door) =>
        (door = All.FirstOrDefault(door => door.Name == text)) is not null;
}

/// <summary>A mark that something waits: with how many things it has, or just there.</summary>
public readonly record struct Badge(bool IsShown, int? Count = null)
{
    public static Badge None => default;

    /// <summary>It lies there to be taken; everything else only invites.</summary>
    public bool IsPrize { get; private init; }

    /// <summary>So many things lie there to be taken.</summary>
    public static Badge ToTake(int count) => new(count > 0, count) { IsPrize = true };

    public static implicit operator Badge(bool isShown) => new(isShown);

    public static implicit operator Badge(int count) => new(count > 0, count);
}

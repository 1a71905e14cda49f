/*
 * Describes the reminders as data: what kind each is, its delay or hour, its channel and its text
 * ids. NotificationConverter picks the class by the kind, so that level bounds exist only on the
 * comeback reminder, and all other defined kinds share NotificationDef.
 */
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Definitions;

/// <summary>
/// The numbers are written out, so that adding or moving a name doesn't shift the others.
/// </summary>
public enum PushNotificationType
{
    Default = 0,
    ComebackLevelBased = 1,
    DeathLineNotFinished = 2,
    DeathLineReminder = 3,
    ChallengeNotFinished = 4,
    ChallengeReminder = 5,
}

/// <summary>The reminders that a closed game may show.</summary>
[Kept("Phones sort reminders by it.", nameof(Channel))]
public sealed class PushNotificationCollection : DefinitionObject
{
    public static PushNotificationCollection Instance => Catalogue.Instance.PushNotificationCollection;

    public override string ObjectName => "notification_collection";

    /// <summary>
    /// The array and its entries may both be null, so a reader has to check for each.
    /// </summary>
    public NotificationDefBase?[]? Notifications { get; set; }
    public NotificationChannel? Channel { get; set; }
}

/// <summary>A reminder: when it comes, and which texts it picks from.</summary>
[JsonConverter(typeof(NotificationConverter))]
public abstract class NotificationDefBase
{
    public PushNotificationType Type { get; set; }
    public string[]? Ids { get; set; }
    public string Channel { get; set; } = "Default";
    public int DelaySeconds { get; set; }
    public bool ScheduleAtSpecificHour { get; set; }
    public int Hour { get; set; }
}

/// <summary>
/// Adds nothing to its base, which is abstract and can't be created itself.
/// </summary>
public sealed class NotificationDef : NotificationDefBase;

/// <summary>Calls back players who stopped between two campaign levels.</summary>
public sealed class ComebackNotificationDef : NotificationDefBase
{
    public int MinLevel { get; set; }
    public int MaxLevel { get; set; }
}

public sealed class NotificationConverter : KindConverter<NotificationDefBase, PushNotificationType>
{
    /// <summary>
    /// The comeback arm must stay first: its kind is defined too, and the second arm would give it
    /// a class without level bounds. A new enum member becomes a plain NotificationDef unless it
    /// gets its own arm. A number outside the enum, such as 6, throws.
    /// </summary>
    protected override NotificationDefBase Create(PushNotificationType kind) => kind switch
    {
        PushNotificationType.ComebackLevelBased => new ComebackNotificationDef(),
        _ when Enum.IsDefined(kind) => new NotificationDef(),
        _ => throw new ArgumentOutOfRangeException(nameof(kind), kind, "No reminder has this kind."),
    };
}

/// <summary>The group under which a device lists the game's reminders.</summary>
[Kept("Phones sort reminders by it.")]
public sealed class NotificationChannel
{
    public string? Id { get; set; }
    public string? Name { get; set; }
    public string? Description { get; set; }
}

/*
 * Keeps a player's unopened parcels as one stored object, in a dictionary under each parcel's own
 * Id. Instance hands out the list that belongs to the current account.
 */
using Cowbell.Rules.Json;
using Newtonsoft.Json;

namespace Cowbell.Rules.Economy;

/// <summary>The parcels that a player hasn't opened yet.</summary>
[Kept("A parcel opens after a while; so far nobody gives any.", nameof(Add), nameof(Get), nameof(GetAll))]
public sealed class UserBundleList : StorageObject
{
    [JsonProperty("UserBundles")] private SDictionary<string, UserBundle> _userBundles = [];

    public static UserBundleList Instance => Account.Instance.Bundles;

    public override string ObjectName => "bundles_get_all";
    public override ulong Version => 0;
    [JsonIgnore] public override string? Key { get; set; }
    [JsonIgnore] public override bool ReadOnly { get; set; }

    public IReadOnlyCollection<UserBundle> GetAll() => _userBundles.Values;
    /// <summary>
    /// An unknown id gives null instead of an exception.
    /// </summary>
    public UserBundle? Get(string id) => _userBundles.TryGetValue(id, out var bundle) ? bundle : null;
    /// <summary>
    /// Throws if a parcel with this Id is already there; nothing is replaced.
    /// </summary>
    public void Add(UserBundle bundle) => _userBundles.Add(bundle.Id, bundle);
}

/// <summary>A player's parcel: what it is, when it opens, and what is in it.</summary>
public sealed class UserBundle
{
    /// <summary>
    /// The key in the list, taken when the parcel is added. Changing it later doesn't move the
    /// entry.
    /// </summary>
    public string Id { get; set; } = "";
    public string? BundleId { get; set; }
    public long UnlockDuration { get; set; }
    public long UnlockTs { get; set; }
    public Dictionary<string, long>? Contents { get; set; }
}

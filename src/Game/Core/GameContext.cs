using Cowbell.Rules.Storage;

namespace Cowbell.Game.Core;

/// <summary>
/// What this running game acts for: its account, its services, its settings. Whatever code of the stage asks of
/// <c>UserWallet.Instance</c>, <c>LevelCollection.Instance</c> and the like is answered from here.
/// </summary>
public sealed class GameContext : SceneSingleton<GameContext>, IStorageNews
{
    private readonly Dictionary<Type, object> _services = [];

    static GameContext() => Current.Elsewhere = type =>
        Stage.Playing is not null && TryGetInstance is { } context ? context._services.GetValueOrDefault(type) : null;

    public GameContext() => Put<IStorageNews>(this);

    /// <summary>From now on the stage's answer for this type; a former one is replaced.</summary>
    public void Put<T>(T service) where T : class => _services[typeof(T)] = service;

    /// <summary>From now on nobody answers for this type.</summary>
    public void Remove<T>() where T : class => _services.Remove(typeof(T));

    /// <summary>The account that plays, with its catalogue, clock and texts.</summary>
    public void Put(Account account)
    {
        Put<Account>(account);
        Put(account.Catalogue);
        Put(account.Clock);
        Put(account.Texts);
    }

    /// <summary>Pages listen for <see cref="StorageObjectUpdated"/> under the record's name.</summary>
    void IStorageNews.Updated(StorageObject record) => Stage.Messages.Send(record.ObjectName, new StorageObjectUpdated());
}

namespace Cowbell.Rules.Storage;

/// <summary>Moves stored records between the device and the server.</summary>
public interface IStorageApi
{
    /// <summary>Reads the device's copy.</summary>
    Task<Response> Load(IStorageObject obj);

    /// <summary>Keeps a copy on the device; only definitions are kept.</summary>
    Task<Response> Save(IStorageObject obj);

    /// <summary>Brings the server's version.</summary>
    Task<Response> Get(IStorageObject obj);

    /// <summary>Sends the player's record.</summary>
    Task<Response> Set(IUserStorageObject obj);
}

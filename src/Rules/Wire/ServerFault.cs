namespace Cowbell.Rules.Wire;

public enum ServerTrouble
{
    /// <summary>Only whoever looks after the machine can do something.</summary>
    Other = 0,

    /// <summary>Another game has the saves open.</summary>
    OpenElsewhere = 1,

    DiskFull = 2,

    /// <summary>The file with all players is torn, emptied, or somebody else's.</summary>
    UnreadableSaves = 3,

    /// <summary>A newer game has played with them.</summary>
    NewerSaves = 4,

    /// <summary>The file with all players can only be read.</summary>
    LockedSaves = 5,
}

/// <summary>Why a server can't begin.</summary>
/// <param name="Message">For whoever looks after it.</param>
/// <param name="Folder">Where the saves lie; the file itself where only that is locked.</param>
/// <param name="CopyTS">When the newest copy of them was made that can be read, in Unix seconds; 0 where there is none.</param>
public sealed record ServerFault(ServerTrouble Trouble, string Message, string Folder, long CopyTS = 0);

/// <summary>The same for whoever waits for that server.</summary>
public sealed class ServerFaultException(ServerFault fault, Exception? inner = null) : IOException(fault.Message, inner)
{
    public ServerFault Fault { get; } = fault;
}

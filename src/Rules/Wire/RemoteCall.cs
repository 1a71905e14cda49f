namespace Cowbell.Rules.Wire;

/// <summary>A call that the game makes to its server. <see cref="RemoteCalls"/> lists them all.</summary>
public abstract record RemoteCall(string Name)
{
    /// <summary>Whether request and reply travel packed.</summary>
    public bool IsCompressed { get; init; }

    /// <summary>Whether it must not happen twice: the game names each of these operations before it sends it, and repeats it under that name.</summary>
    public bool IsOrder { get; init; }

    public abstract Type Request { get; }
}

/// <summary>What a call takes and gives. Both sides go through it, so that the compiler compares them.</summary>
public sealed record RemoteCall<TRequest, TReply>(string Name) : RemoteCall(Name) where TRequest : class
{
    public override Type Request => typeof(TRequest);

    /// <summary>What names the operation: under one name the server does it once, and answers every time as it did then. What may well happen twice has no name: it would only fill the disk.</summary>
    public Func<TRequest, string?> Operation
    {
        get => field ?? (IsOrder ? static request => (request as RequestDTO)?.OperationId : static _ => null);
        init;
    }
}

/// <summary>The reply of calls that have no result: it never comes.</summary>
public sealed record NoReply;

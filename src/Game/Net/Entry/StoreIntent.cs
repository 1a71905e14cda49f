using Cowbell.Rules.Core;

namespace Cowbell.Game.Net.Entry;

/// <summary>Opens the game's own page in the shop that it came from.</summary>
public interface IStoreIntent
{
    static IStoreIntent Instance => Current.Find<IStoreIntent>() ?? new UnsupportedStoreIntent();

    /// <summary>False where there is no shop: then nothing shall offer it.</summary>
    bool IsSupported { get; }

    void OpenAppPage();
}

/// <summary>A build that no shop sells.</summary>
public sealed class UnsupportedStoreIntent : IStoreIntent
{
    public bool IsSupported => false;

    public void OpenAppPage() { }
}

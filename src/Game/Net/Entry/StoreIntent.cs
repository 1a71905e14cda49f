namespace Cowbell.Game.Net.Entry;

/// <summary>Opens the game's own page in the shop that it came from.</summary>
public interface IStoreIntent
{
    private static readonly WebPageIntent _web = new();

    static IStoreIntent Instance => Current.Find<IStoreIntent>() ?? _web;

    /// <summary>False where there is no shop: then nothing shall offer it.</summary>
    bool IsSupported { get; }

    void OpenAppPage();
}

using System.ComponentModel;
using System.Diagnostics;

namespace Cowbell.Game.Net.Entry;

/// <summary>A build that no shop sells: newer ones are found at <see cref="GameConfigs.UpdatePage"/>, as long as there is one.</summary>
public sealed class WebPageIntent : IStoreIntent
{
    /// <summary>Definitions come from a server too, and may open nothing but a page.</summary>
    public bool IsSupported => WebLink.IsValid(GameConfigs.Instance.UpdatePage);

    public void OpenAppPage() => Open(GameConfigs.Instance.UpdatePage);

    /// <summary>Shows a page in the player's browser. It is named to the system as one thing: no shell reads it.</summary>
    public static void Open(string? url)
    {
        if (!WebLink.IsValid(url)) return;
        var page = new Uri(url!).AbsoluteUri;
        try
        {
            using var _ = Process.Start(new ProcessStartInfo(page) { UseShellExecute = true });
        }
        catch (Exception error) when (error is Win32Exception or InvalidOperationException)
        {
            // No browser: the player can write it down.
            OverlayScreen.ShowConfirmationAsync(page, GameEntryController.ConnectionToken).Go();
        }
    }
}

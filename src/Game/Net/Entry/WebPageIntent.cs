using System.ComponentModel;
using System.Diagnostics;
using Cowbell.Game.App;
using Cowbell.Rules.Definitions;

namespace Cowbell.Game.Net.Entry;

/// <summary>A build that no shop sells: newer ones are found at <see cref="GameConfigs.UpdatePage"/>, as long as there is one.</summary>
public sealed class WebPageIntent : IStoreIntent
{
    public bool IsSupported => Address is not null;

    /// <summary>Definitions come from a server too, and may open nothing but a page.</summary>
    private static Uri? Address => Uri.TryCreate(GameConfigs.Instance.UpdatePage, UriKind.Absolute, out var page) && page.Scheme == Uri.UriSchemeHttps ? page : null;

    public void OpenAppPage()
    {
        if (Address is not { } page) return;
        try
        {
            using var _ = Process.Start(new ProcessStartInfo(page.AbsoluteUri) { UseShellExecute = true });
        }
        catch (Exception error) when (error is Win32Exception or InvalidOperationException)
        {
            // No browser: the player can write it down.
            OverlayScreen.ShowConfirmationAsync(page.AbsoluteUri, GameEntryController.ConnectionToken).Go();
        }
    }
}

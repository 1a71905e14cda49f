namespace Cowbell.Game.App.Hud;

/// <summary>
/// What the strip above the pages shows while a view is the current one. A template writes it as `HudData.TitleKey="…"`;
/// a page without any has the usual strip, a popup without any leaves it as it is.
/// </summary>
public sealed class HudData : Component
{
    /// <summary>The title that a page sets itself.</summary>
    public const string OwnTitle = "[Ignore]";

    /// <summary>False: the strip stays as the view before left it.</summary>
    public bool ControlHudState { get; set; } = true;

    public bool IsActive { get; set; } = true;

    public bool IsBackActive { get; set; } = true;

    /// <summary>Without one it is the view's own: `InboxPage_Title`.</summary>
    public string? TitleKey { get; set; }

    /// <summary>What such a page is called now; see <see cref="HudController.SetHudTitle(UIView, string)"/>.</summary>
    public string? OwnTitleText { get; set; }

    public bool IsProfileActive { get; set; }

    /// <summary>The settings instead of the way home.</summary>
    public bool IsSettingsActive { get; set; }

    public bool ShowCampaignEnergy { get; set; }

    /// <summary>How far down short messages lie, where one looks at what is right beneath the strip.</summary>
    public float? MessageTop { get; set; }

    /// <summary>So much of the window, at its left, belongs to a board whose title lies where short messages do: they lie beside it.</summary>
    public float MessageBeside { get; set; }

    public List<string> BankItemIds { get; set; } = ["Coin"];

    /// <summary>The same as it is written in a template: "Coin PowerCore".</summary>
    public string BankItems
    {
        get => string.Join(' ', BankItemIds);
        set => BankItemIds = [.. value.Split(' ', StringSplitOptions.RemoveEmptyEntries)];
    }
}

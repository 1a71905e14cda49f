using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Definitions.Statuses;

/// <summary>How a kind of status is shown and explained.</summary>
public sealed class StatusMetadata
{
    public StatusType Type { get; set; }

    /// <summary>Players never see it.</summary>
    public bool Hidden { get; set; }

    /// <summary>Explained when it first appears in a battle.</summary>
    public bool ShowTutorial { get; set; }

    public string Title => DynamicTexts.Instance.GetText($"Status_Title_{Type}", $"{Type}");
    public string Description => DynamicTexts.GetText<StatusType>(Type, "$_Description");
    public string PopupDescription => DynamicTexts.Instance.GetText($"Status_Description_{Type}", Description);
}

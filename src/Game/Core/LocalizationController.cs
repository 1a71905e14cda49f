using Cowbell.Rules.Content;

namespace Cowbell.Game.Core;

/// <summary>Has the game speak with the texts of the server on which it plays.</summary>
public static class LocalizationController
{
    /// <summary>Called when the server's tables have come, before the pages that need them. Pages that are open keep their words.</summary>
    public static void InitializeLocalization()
    {
        var content = Current.Get<GameContent>();
        Speak(content.Catalogue.DynamicTexts);
        // Labels get their words when their page is read.
        if (Speak(content.Catalogue.StaticTexts)) Stage.Current.Views.Reload();

        bool Speak(StringTableStorage texts)
        {
            if (!content.Speak(texts)) return false;
            LogManager.Log($"{texts.ObjectName} Successfully override for {content.Language.GetColumn()}");
            return true;
        }
    }
}

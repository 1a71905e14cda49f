using Cowbell.Rules.Battle.Logs;

namespace Cowbell.Game.Core.Battles;

/// <summary>Lets the program open with a saved battle instead of its first page: once, then it starts as usual again.</summary>
public static class ReplayStart
{
    private const string ReplayMode = "ReplayMode", FileName = "replay.log";

    /// <param name="preferences">Those of the player who will see it.</param>
    public static void Ask(Preferences preferences, string logFile)
    {
        File.Copy(logFile, Path.Combine(preferences.Folder, FileName), overwrite: true);
        preferences.Set(ReplayMode, true);
    }

    /// <summary>The battle that was asked for, or null.</summary>
    public static GameplayData? Take()
    {
        var preferences = Preferences.Instance;
        if (!preferences.GetBool(ReplayMode)) return null;
        preferences.Set(ReplayMode, false);
        try
        {
            return GameLogFile.Read(File.ReadAllText(Path.Combine(preferences.Folder, FileName)), out _).CreateInput();
        }
        catch (Exception error)
        {
            // Whatever is wrong with it, the game itself can be played.
            LogManager.LogError($"The battle can't be seen again: {error.Message}");
            return null;
        }
    }
}

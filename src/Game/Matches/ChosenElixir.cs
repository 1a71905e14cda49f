namespace Cowbell.Game.Matches;

/// <summary>The potion that comes along into battles until the player chooses another one, or has none left.</summary>
public static class ChosenElixir
{
    private const string Key = "ChosenElixir";

    public static bool IsUnlocked => ProfileLevel.Reaches(GameConfigs.Instance.ElixirUnlockLevel);

    public static ElixirData? Current
    {
        get => IsUnlocked && ElixirCollection.Instance.GetElixirData(Preferences.Instance.GetString(Key)) is { } elixir && UserWallet.Instance.GetElixir(elixir.BankItemId) > 0 ? elixir : null;
        set => Preferences.Instance.Set(Key, value?.Id ?? "");
    }
}

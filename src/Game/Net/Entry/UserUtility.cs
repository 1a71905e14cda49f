namespace Cowbell.Game.Net.Entry;

public enum LoginType { None = 0, Email = 2, Gmail = 3, Device = 4, Apple = 5 }

/// <summary>How the player is signed in, kept for the next start; each realm has its own.</summary>
public static class UserUtility
{
    internal const string AuthTokenKey = "AuthToken";
    private const string RefreshTokenKey = "RefreshToken";
    private const string LoginTypeKey = "UserLoginType-v2";
    private const string UserEmailKey = "UserEmail";
    private const string HasLeftKey = "HasLeft";

    internal static readonly string[] Keys = [AuthTokenKey, RefreshTokenKey, LoginTypeKey, UserEmailKey];

    /// <summary>He has logged out, and comes in again when he says so: not by himself, and not at the next start either.</summary>
    public static bool HasLeft
    {
        get => Preferences.Instance.GetBool(HasLeftKey);
        set => Preferences.Instance.Set(HasLeftKey, value);
    }

    public static string AuthToken
    {
        get => Preferences.Instance.GetString(LocalPlayIdentity.SessionKey(AuthTokenKey));
        set => Preferences.Instance.Set(LocalPlayIdentity.SessionKey(AuthTokenKey), value);
    }

    public static string RefreshToken
    {
        get => Preferences.Instance.GetString(LocalPlayIdentity.SessionKey(RefreshTokenKey));
        set => Preferences.Instance.Set(LocalPlayIdentity.SessionKey(RefreshTokenKey), value);
    }

    public static LoginType LoginType
    {
        get => (LoginType)Preferences.Instance.GetInt(LocalPlayIdentity.SessionKey(LoginTypeKey));
        set => Preferences.Instance.Set(LocalPlayIdentity.SessionKey(LoginTypeKey), (int)value);
    }

    public static string UserEmail
    {
        get => Preferences.Instance.GetString(LocalPlayIdentity.SessionKey(UserEmailKey));
        set => Preferences.Instance.Set(LocalPlayIdentity.SessionKey(UserEmailKey), value);
    }

    /// <summary>Signs out; the address of a mail account stays for the next time.</summary>
    internal static void Forget()
    {
        foreach (var key in (string[])[AuthTokenKey, RefreshTokenKey, LoginTypeKey]) Preferences.Instance.Delete(LocalPlayIdentity.SessionKey(key));
    }
}

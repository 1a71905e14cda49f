namespace Cowbell.Game.Net.Entry;

public enum LoginType { None = 0, Email = 2, Gmail = 3, Device = 4, Apple = 5 }

/// <summary>How the player is signed in, kept for the next start; each realm has its own.</summary>
public static class UserUtility
{
    internal const string AuthTokenKey = "AuthToken";
    private const string RefreshTokenKey = "RefreshToken";
    private const string LoginTypeKey = "UserLoginType-v2";
    private const string UserEmailKey = "UserEmail";
    private const string LeftAsKey = "LeftAs";

    internal static readonly string[] Keys = [AuthTokenKey, RefreshTokenKey, LoginTypeKey, UserEmailKey];

    /// <summary>
    /// The name of whoever has logged out. He comes in again when he says so: not by himself, and not at the next start either.
    /// Empty where his account has ended, null while nobody has left.
    /// </summary>
    public static string? LeftAs
    {
        get => Preferences.Instance.Has(LeftAsKey) ? Preferences.Instance.GetString(LeftAsKey) : null;
        set
        {
            if (value is null) Preferences.Instance.Delete(LeftAsKey);
            else Preferences.Instance.Set(LeftAsKey, value);
        }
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

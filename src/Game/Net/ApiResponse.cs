using Cowbell.Game.Net.Entry;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Net;

/// <summary>How a call to the server ended. A failure is an answer, not an exception: its key tells features why, its text tells the player.</summary>
public class ApiResponse : Response
{
    /// <summary>Among the successes: see <see cref="IsRepeated"/>.</summary>
    public const int DoneBefore = 208;

    private const int Done = 200, Failed = 400, EntryEnded = 409, TooOld = 426, TooMany = 429;

    private protected ApiResponse(bool isSuccessful, int statusCode, RichString? richMessage = null, string? serverErrorMessage = null)
    {
        IsSuccessful = isSuccessful;
        StatusCode = statusCode;
        RichMessage = richMessage;
        ErrorMessage = serverErrorMessage ?? "";
    }

    public RichString? RichMessage { get; }

    /// <summary>The server's own words; empty where it said none.</summary>
    public string ServerErrorMessage => ErrorMessage;

    public bool IsEntryRestartRequired => StatusCode == EntryEnded && RichMessage?.Key == ErrorKeys.GameEntryRestartRequired;
    public bool IsUpdateRequired => StatusCode == TooOld && RichMessage?.Key == ErrorKeys.GameUpdateRequired;

    /// <summary>The server had done this before: what came is its answer of then.</summary>
    public bool IsRepeated => StatusCode == DoneBefore;

    /// <summary>
    /// The server has understood and said no: nothing was done, and to ask again wouldn't change its mind. One that was busy, broken or
    /// out of reach has not refused, and may have done it.
    /// </summary>
    public bool IsRefusal => !IsSuccessful && StatusCode is >= Failed and < 500 and not TooMany
        && RichMessage?.Key is { Length: > 0 } and not (ErrorKeys.Network or ErrorKeys.TooManyRequests);

    /// <summary>The connection has ended or must: whoever called drops the matter, the way back to the login page has begun.</summary>
    public bool IsEntryInterrupted => IsUpdateRequired || IsEntryRestartRequired || GameEntryController.IsRestarting;

    public static new ApiResponse Success(int statusCode = Done) => new(true, statusCode);
    public static ApiResponse Error(string? message) => new(false, Failed, new RichString(null, message));
    public static new ApiResponse Error(string message, int statusCode) => new(false, statusCode, new RichString(null, message));
    public static ApiResponse Error(RichString? richMessage, string? serverErrorMessage, int statusCode = Failed) => new(false, statusCode, richMessage, serverErrorMessage);

    /// <summary>The connection for which the call was made is over.</summary>
    public static ApiResponse Interrupted() => new(false, EntryEnded, EntryRestart);

    public static ApiResponse<T> Success<T>(T? result, int statusCode = Done)
    {
        // However the player signs in, he hears of a newer game.
        if (result is TokenResponse token) GameUpdateController.Receive(token.Update);
        return new ApiResponse<T>(true, statusCode, result: result);
    }

    public static ApiResponse<T> Error<T>(string? message, int statusCode = Failed) => new(false, statusCode, new RichString(null, message));
    public static ApiResponse<T> Error<T>(RichString? richMessage, string? serverErrorMessage, int statusCode = Failed) => new(false, statusCode, richMessage, serverErrorMessage);
    public static ApiResponse<T> Interrupted<T>() => new(false, EntryEnded, EntryRestart);

    private static RichString EntryRestart => new(ErrorKeys.GameEntryRestartRequired, "");
}

/// <summary>The same with what was asked for.</summary>
public sealed class ApiResponse<T> : ApiResponse
{
    internal ApiResponse(bool isSuccessful, int statusCode, RichString? richMessage = null, string? serverErrorMessage = null, T? result = default)
        : base(isSuccessful, statusCode, richMessage, serverErrorMessage) => Result = result;

    public T? Result { get; }
}

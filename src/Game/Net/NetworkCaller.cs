using System.Diagnostics.CodeAnalysis;
using Cowbell.Game.Net.Entry;

namespace Cowbell.Game.Net;

/// <summary>What happens when a call fails. "Force" is what the player sees, "NonForce" what happens behind his back.</summary>
public enum CallType
{
    /// <summary>Silence: nobody says a word, and whoever called gets the failure.</summary>
    NonForceCancel = 0,

    /// <summary>It is repeated quietly, up to five times in all.</summary>
    NonForceRetry = 1,

    /// <summary>The player is told, and tries again until it works.</summary>
    ForceRetry = 2,

    /// <summary>The player is told, and that is all.</summary>
    ForceCancel = 3,

    /// <summary>The player is told, and may try again or leave it.</summary>
    ForceRetryCancel = 4,
}

/// <summary>
/// Makes a remote call and deals with its failure as the call's type says. Whoever called always gets an answer.
/// The same input goes into every attempt, so that the server knows a repeated call.
/// </summary>
[SuppressMessage("Design", "CA1068", Justification = "Few callers have a token, fewer still a callback.")]
public static class NetworkCaller
{
    private const int QuietAttempts = 5;
    private const double LongPause = 3, ShortPause = 1;

    public static Task<ApiResponse> Invoke(
        Func<Task<ApiResponse>> networkFunc, CallType callType, CancellationToken token = default, Action<ApiResponse>? errorCallback = null, bool silent = false) =>
        new Call<ApiResponse>(networkFunc, ApiResponse.Interrupted, token, errorCallback, silent).Make(callType);

    /// <param name="isHandledError">Tells failures that the caller explains to the player himself.</param>
    public static Task<ApiResponse<T>> Invoke<T>(
        Func<Task<ApiResponse<T>>> networkFunc, CallType callType, CancellationToken token = default, Action<ApiResponse<T>>? errorCallback = null, bool silent = false,
        Func<ApiResponse<T>, bool>? isHandledError = null) =>
        new Call<ApiResponse<T>>(networkFunc, ApiResponse.Interrupted<T>, token, errorCallback, silent) { Pause = ShortPause, IsHandledError = isHandledError }.Make(callType);

    private sealed class Call<TResponse>(Func<Task<TResponse>> networkFunc, Func<TResponse> interrupted, CancellationToken token, Action<TResponse>? errorCallback, bool silent)
        where TResponse : ApiResponse
    {
        private readonly int _generation = GameEntryController.Generation;

        public double Pause { get; init; } = LongPause;
        public Func<TResponse, bool>? IsHandledError { get; init; }

        private bool IsOver => _generation != GameEntryController.Generation;

        public Task<TResponse> Make(CallType callType) => callType switch
        {
            CallType.NonForceCancel => Try(),
            CallType.NonForceRetry => Repeat(),
            _ => Force(callType),
        };

        private async Task<TResponse> Try()
        {
            if (IsOver) return interrupted();
            var response = await networkFunc();
            return IsOver ? interrupted() : response;
        }

        private async Task<TResponse> Repeat()
        {
            for (var attempt = 1; ; attempt++)
            {
                var response = await Try();
                if (response.IsSuccessful || response.IsEntryInterrupted || attempt == QuietAttempts) return response;
                await Clock.Game.Delay(Pause, CancellationToken.None);
            }
        }

        private async Task<TResponse> Force(CallType callType)
        {
            using var both = CancellationTokenSource.CreateLinkedTokenSource(token, GameEntryController.ConnectionToken);
            for (var attempt = 1; ; attempt++)
            {
                TResponse response;
                using (silent ? null : Neighbour.Screen?.ShowWaiting()) response = await Try();
                if (response.IsSuccessful || response.IsEntryInterrupted) return response;
                if (!response.IsRefusal && attempt < QuietAttempts && SocketManager.TryGetInstance is { } line && await line.Restore(silent, both.Token)) continue;
                if (IsHandledError?.Invoke(response) == true) return response;

                Neighbour.Screen?.ShowError(response.RichMessage?.Text);
                errorCallback?.Invoke(response);
                if (callType == CallType.ForceCancel || both.IsCancellationRequested) return response;
                if (!await RetryQuestion.Instance.Ask(callType == CallType.ForceRetryCancel, both.Token)) return response;
            }
        }
    }
}

using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>What operations were answered is kept, so that a repeated one gets its first answer: longer than any game waits to ask again.</summary>
internal static class KeptReplies
{
    private const int Days = 30;
    private const int AtOnce = 30;

    public static void AddTo(Agenda agenda) => agenda.AtDaysEnd("replies", (store, due, _) => store.ForgetReplies(due.AddDays(-Days), AtOnce) ? 0 : null);
}

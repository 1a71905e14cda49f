using System.Globalization;
using Cowbell.Server.Storage;

namespace Cowbell.Server.Calls;

/// <summary>The strongest players, by all their animals together or by their best team.</summary>
internal static class Leaderboards
{
    private const int LongestPage = 100;

    /// <summary>As many as hold the writer up for a few milliseconds.</summary>
    private const int FacesAtOnce = 10;

    public static void AddTo(CallTable calls) => calls.Read(RemoteCalls.GetProfileLeaderboard, Get);

    /// <summary>By next day the game may reckon power in another way, also that of players who don't come any more.</summary>
    public static void AddTo(Agenda agenda) => agenda.AtDaysEnd("faces", (store, _, upTo) => store.KeepFaces(upTo, FacesAtOnce));

    /// <summary>A page of the list: the first one from the top or around the player, the others from where the last one ended.</summary>
    public static ProfileLeaderboardResponse Get(Player player, ProfileLeaderboardRequest request, IOtherPlayers others)
    {
        var ranking = request.Type switch { 0 => Ranking.Collection, 1 => Ranking.Team, _ => throw Refusal.Field("Type", "0 or 1", request.Type) };
        var most = Math.Clamp(request.Limit, 1, LongestPage);
        var rankings = others.Rankings;

        // One more than the page holds tells whether the list goes on.
        List<Place> places;
        if (!string.IsNullOrEmpty(request.Cursor)) places = rankings.Below(ranking, ReadCursor(request.Cursor), most + 1);
        else if (request.AroundMe && rankings.Find(ranking, player.Id) is { } own)
        {
            var above = rankings.Above(ranking, own, most / 2);
            places = [.. above, own, .. rankings.Below(ranking, own, most - above.Count)];
        }
        else places = rankings.Below(ranking, null, most + 1);

        var first = places.Count > 0 ? rankings.Rank(ranking, places[0]) : 0;
        return new ProfileLeaderboardResponse
        {
            Entries = [.. places.Take(most).Select((place, i) => new ProfileLeaderboardEntry { User = place.User, Rank = first + i, Power = place.Power })],
            NextCursor = places.Count > most ? Cursor(places[most - 1]) : null,
        };
    }

    private static string Cursor(Place last) => string.Create(CultureInfo.InvariantCulture, $"{last.Power}/{last.User.Id}");

    private static Place ReadCursor(string cursor) =>
        cursor.Split('/') is [var power, var id] && long.TryParse(power, NumberStyles.None, CultureInfo.InvariantCulture, out var number) && (Residents.Holder(id) ?? PlayerStore.Key(id)) is not null
            ? new Place(new User { Id = id }, number) : throw Refusal.Field("Cursor", "that of the last page", cursor);
}

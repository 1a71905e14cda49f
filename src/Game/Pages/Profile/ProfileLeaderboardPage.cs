/*
 * Fills a ranking page by page from the server, following the cursor that each answer brings.
 * Reload starts afresh: it empties the list, raises _loadVersion and calls LoadPage, which adds
 * one page to _entries and resizes the list to match. Scrolling near the end calls LoadPage alone,
 * so the rows so far stay. An answer is dropped if the version has changed or the page was left
 * meanwhile.
 */
using System.Globalization;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Profile;

/// <summary>The strongest players, by all their animals or by their best team: from the top, or around the player.</summary>
public sealed class ProfileLeaderboardPage : UIView
{
    private const float NearEnd = 0.95f;

    private readonly List<ProfileLeaderboardEntry> _entries = [];
    private ScrollList _list = null!;
    private Toggle _byCollection = null!, _byTeam = null!;
    private Label _collectionPower = null!, _teamPower = null!, _status = null!;
    private Button _around = null!, _retry = null!;
    private FigureGroup _ownHero = null!;
    /// <summary>
    /// Null asks for the first page; null or empty after an answer means that no page follows.
    /// </summary>
    private string? _cursor;
    private bool _aroundMe, _isLoading;
    private int _loadVersion;

    public override void Init()
    {
        ShowOwn();
        // Who comes back from somebody's page finds his row where it was.
        if (!NavigationController.Instance.IsNavigatingBack) Reload();
        else if (_isLoading) LoadPage().Go();
    }

    protected override void Created()
    {
        // A toggle that goes off reports too, but only the one that goes on reloads.
        _byCollection.Changed += isOn => Reload(when: isOn);
        _byTeam.Changed += isOn => Reload(when: isOn);
        _around.Tapped += () =>
        {
            _aroundMe = !_aroundMe;
            Reload();
        };
        _retry.Tapped += () => Reload();
        _list.Moved += () =>
        {
            // A failed later page leaves the cursor as it was, so further scrolling asks for the
            // same page again.
            if (!_isLoading && _list.Share >= NearEnd && !string.IsNullOrEmpty(_cursor)) LoadPage().Go();
        };
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<ProfileUpdated>(_ => ShowOwn());
    }

    private void ShowOwn()
    {
        var own = ProfileController.Instance.Self?.Profile;
        _collectionPower.Text = (own?.TotalCollectionPower ?? 0).ToString("N0", CultureInfo.InvariantCulture);
        _teamPower.Text = (own?.StrongestTeamPower ?? 0).ToString("N0", CultureInfo.InvariantCulture);
        if (CharacterCollection.Instance.GetCharacter(own?.StrongestCharacters.FirstOrDefault()) is { } strongest) _ownHero.Show([strongest]);
    }

    private void Reload(bool when = true)
    {
        if (!when) return;
        _cursor = null;
        _entries.Clear();
        _list.Fill<LeaderboardItem>(0, (row, index) => row.SetItemData(_entries[index].User, _entries[index].Rank, _entries[index].Power, isPower: true));
        _list.Position = 0;
        // The button names what a tap would do next, not what is shown now.
        _around.Text = _aroundMe ? DynamicTexts.GetText("Arena_Top100") : DynamicTexts.GetText("Arena_FindMe");
        // Must come before LoadPage, which copies the number: older loads then no longer match and
        // drop their answers.
        _loadVersion++;
        LoadPage().Go();
    }

    /// <summary>An empty list says why it is empty.</summary>
    private void ShowTrouble(bool isThere)
    {
        _status.Text = DynamicTexts.GetText("Profile_RankingFailed");
        _status.Object.Shown = _retry.Object.Shown = isThere;
        _around.Object.Shown = !isThere;
    }

    /// <summary>Adds the next page to the list.</summary>
    private async Task LoadPage()
    {
        // Stays true when leaving the page cuts the load off; Init sees that on the way back and
        // asks again with the same cursor.
        _isLoading = true;
        ShowTrouble(false);
        var (version, showing) = (_loadVersion, Showing);
        var request = new ProfileLeaderboardRequest { Type = _byTeam.IsOn ? 1 : 0, Cursor = _cursor, AroundMe = _aroundMe };
        var response = await NetworkCaller.Invoke(() => RemoteCalls.GetProfileLeaderboard.Ask(request), CallType.ForceCancel, showing, isHandledError: _ => _entries.Count == 0);
        // One that was cut off is asked for again when the player is back.
        if (version != _loadVersion || showing.IsCancellationRequested) return;
        _isLoading = false;
        // Retry is offered only when there are no rows at all; a failure further down leaves the
        // list as it is.
        ShowTrouble(_entries.Count == 0 && !response.IsSuccessful);
        if (response.Result is not { } page) return;

        _entries.AddRange(page.Entries);
        _cursor = page.NextCursor;
        _list.Resize(_entries.Count);
        // Asks the request, since _cursor has already moved on. Only the first page around the
        // player is centred, and only if his row is found (FindIndex gives -1 otherwise), so later
        // pages don't make the list jump.
        if (request is { AroundMe: true, Cursor: null } && _entries.FindIndex(static entry => ProfileController.Instance.Self?.Id == entry.User?.Id) is >= 0 and var own) await _list.Center(own, 0);
    }
}

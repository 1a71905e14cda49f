using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Services;

namespace Cowbell.Game.Pages.Tasks;

/// <summary>The hall of fame: every achievement that still has a step to go. What can be claimed stands first, then what is nearly reached.</summary>
public sealed class AchievementPage : UIView
{
    /// <summary>So many pixels further a finger rests no longer where it was.</summary>
    private const float Trembling = 12;

    /// <summary>Whoever hasn't tapped again for so long means what he taps next.</summary>
    private const double Rest = 0.8;

    /// <summary>After so long he taps on purpose: what leads away is back.</summary>
    private const double LongRest = 3;

    private readonly AudioPlayer _claimSFX = new(new SoundName("chest-open"));
    private Scroll _scrollRect = null!;
    private Column _itemLayout = null!;
    private SceneObject _emptyPanel = null!;
    private readonly HashSet<string?> _claimed = [];
    private List<string?> _order = [];
    private Vector2? _claimedAt;
    private double _restsSince;

    /// <summary>Told with its id when one was claimed, and the player has seen it.</summary>
    public event Action<string>? AchievementClaimed;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static AchievementPage? Instance => NavigationController.FindOpen<AchievementPage>();

    /// <summary>The list is there.</summary>
    public bool IsReady { get; private set; }

    /// <summary>The uppermost that can be claimed.</summary>
    public AchievementItem? FirstClaimableItem => _itemLayout.Object.All<AchievementItem>(inactiveToo: false).FirstOrDefault(static item => item.Status.IsClaimable);

    public override void Init()
    {
        IsReady = _emptyPanel.Shown = false;
        (_order, _claimedAt) = ([], null);
        _claimed.Clear();
        Load(Showing).Go();
    }

    private async Task Load(CancellationToken showing)
    {
        var isLoaded = await AchievementController.Instance.RefreshAsync(CallType.ForceRetryCancel);
        if (showing.IsCancellationRequested) return;
        if (!isLoaded)
        {
            await NavigationController.Instance.NavigateBackFrom(this);
            return;
        }
        ShowAchievements();
        _scrollRect.Position = 0;
        IsReady = true;
    }

    private void ShowAchievements()
    {
        // While he looks at them, nobody changes places.
        var open = AchievementController.Instance.Achievements.Where(static achievement => !achievement.IsCompleted)
            .OrderBy(achievement => (uint)_order.IndexOf(achievement.Id))
            .ThenByDescending(static achievement => achievement.IsClaimable).ThenByDescending(AchievementItem.RatioOf).ToList();
        _order = [.. open.Select(static achievement => achievement.Id)];
        _itemLayout.Fill<AchievementItem, AchievementStatus>(open, (item, status) => item.SetStatus(status, () => Actions.Run(() => ClaimAll(item)).Go(), () => Errands.GoTo(status.Metric)));
        KeepFree();
        _emptyPanel.Shown = open.Count == 0;
    }

    protected override void Update()
    {
        base.Update();
        if (_claimed.Count > 0 && !Actions.IsRunning && Clock.Real.Time > _restsSince + LongRest)
        {
            _claimed.Clear();
            KeepFree();
        }
        if (_claimedAt is not { } place) return;
        if (Actions.IsRunning) _restsSince = Clock.Real.Time;
        else if (Vector2.Distance(Stage.Input.Pointer, place) > Trembling || Clock.Real.Time > _restsSince + Rest) _claimedAt = null;
        KeepFree();
    }

    private void KeepFree()
    {
        foreach (var item in _itemLayout.Object.All<AchievementItem>(inactiveToo: false)) item.KeepFree(_claimedAt, _claimed.Contains(item.Status.Id));
    }

    /// <summary>One tap takes all that lies ready, the tapped one first. Whoever leaves meanwhile finds the rest when he is back.</summary>
    private async Task ClaimAll(AchievementItem tapped)
    {
        var goesOn = await Claim(tapped, follows: false);
        while (goesOn && FirstClaimableItem is { } next) goesOn = await Claim(next, follows: true);
        if (this.Alive()) LevelUpController.ShowLevelUpPopUp();
    }

    /// <returns>Whether he has it, and is still there.</returns>
    private async Task<bool> Claim(AchievementItem item, bool follows)
    {
        _claimedAt = Stage.Input.Pointer;
        var showing = Showing;
        using var flight = new PrizeFlight(item);
        var id = item.Status.Id!;
        var reply = await AchievementController.Instance.ClaimAsync(id, follows);
        if (showing.IsCancellationRequested) return false;
        if (reply is null)
        {
            // Perhaps it was claimed, and only the answer got lost.
            if (await AchievementController.Instance.RefreshAsync(CallType.NonForceCancel) && !showing.IsCancellationRequested) ShowAchievements();
            return false;
        }
        _claimed.Add(id);
        _claimSFX.Play();
        flight.Start().Go();
        AudioManager.DuckMusic(-6, showing);
        await item.PlayClaimAsync(showing);
        if (reply.Achievement is not { IsCompleted: false }) await item.PlayCollapseAsync(showing);
        ShowAchievements();
        AchievementClaimed?.Invoke(id);
        return true;
    }
}

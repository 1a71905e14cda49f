/*
 * Shows one animal in the chest row, owned or not, and turns touches into actions. SetItemData
 * must come before any touch, as it provides the animal, the saving callback and the drag
 * controller; SetPanelData then derives the whole look from them. A drag goes to the controller,
 * which calls SetAway when it lifts the animal or lets it go, as a slot does when it takes or
 * releases one. A tap goes through ShowUpgradePage to Open, which picks one of three ways.
 */
using System.Globalization;
using System.Numerics;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Animals;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.LineUp;

/// <summary>An animal in the chest. Upwards it can be pulled out; its place closes while it is away.</summary>
public sealed class CharacterItem : Component
{
    private const double MoveTime = 0.3;

    private Button _btnUpgrade = null!;
    private Image _imgCharacterIcon = null!;
    private SceneObject _levelPanel = null!, _lockPanel = null!, _unlockPanel = null!, _btnUnlock = null!, _notifParticle = null!;
    private Label _txtLevel = null!, _txtHealth = null!, _txtDamage = null!, _txtUpgradeProgress = null!;
    private Slider _upgradeBar = null!;
    private SelectCharacterDragController? _hand;
    private Action _clickFunc = static () => { };
    /// <summary>
    /// Measured once in Created, before SetAway ever shrinks the element; taken later, it could be
    /// a half-closed width.
    /// </summary>
    private float _defaultWidth;
    private readonly OneAtATime _actions = new();

    public Button SelectButton => _btnUpgrade;

    public CharacterData Data { get; private set; } = null!;

    /// <summary>Null for an animal that the player doesn't own.</summary>
    public CharacterDynamicData? DynamicData { get; private set; }

    /// <summary>A lesson pins those whom it needs where they are.</summary>
    public bool DisableVerticalDrag { get; set; }

    /// <summary>A lesson shows how he is pulled; a tap leads nowhere meanwhile.</summary>
    public bool IsOnlyPulled { get; set; }

    /// <summary>
    /// Asked only when a drag begins. An animal that isn't owned can be tapped but not pulled.
    /// </summary>
    private bool CanBeLifted => !DisableVerticalDrag && DynamicData is not null && !Data.RequiresVisualUpdate;

    /// <param name="clickFunc">Keeps the line-up, before a tap leads away from it.</param>
    public void SetItemData(CharacterData data, Action clickFunc, SelectCharacterDragController dragController)
    {
        (Data, _clickFunc, _hand) = (data, clickFunc, dragController);
        SetPanelData();
    }

    /// <summary>Closes the place in the chest while its animal is on the stage, and opens it again.</summary>
    public void SetAway(bool away, bool atOnce = false)
    {
        var element = Element.Of(Object)!;
        // Input changes at once, while width and opacity still move.
        element.Input = !away;
        // Opacity doubles as the share of the width that is open. Reversed at 0.4, the place goes
        // on from 40 percent of its width without a jump.
        var move = this.Tween(static (item, share) =>
        {
            Element.Of(item.Object)!.Width = item._defaultWidth * share;
            item.Object.Opacity = share;
        }, Object.Opacity, away ? 0 : 1, MoveTime);
        // Slots ask for this while the page is still being set up, so that a line-up already
        // chosen doesn't fold away before the player's eyes.
        if (atOnce) move.Finish();
        // The pattern doesn't match null, so only an owned animal is greeted.
        if (away && DynamicData is { UserInteracted: false }) Greet();
    }

    public void ShowUpgradePage()
    {
        // A tap on an animal on the stage comes through here as well, so the lesson's lock holds
        // there too.
        if (!IsOnlyPulled) _actions.Run(Open).Go();
    }

    protected override void Created()
    {
        _defaultWidth = Element.Of(Object)!.Width.Units ?? 0;
        _btnUpgrade.PulledAlong = Axis.Down;
        _btnUpgrade.Tapped += ShowUpgradePage;
        _btnUpgrade.Dragged += drag =>
        {
            // Lift has to come before Follow, which ignores anyone but the lifted animal. That is
            // why Follow may be called for every step, even when nobody was lifted. It expects
            // window coordinates, hence the transform.
            if (drag.Step == DragStep.Begin && CanBeLifted) _hand!.Lift(this);
            _hand!.Follow(this, drag.Step, Vector2.Transform(drag.Place, _btnUpgrade.Object.ToScreen));
        };
    }

    private void SetPanelData()
    {
        // Read anew each time, so that a call after unlocking finds the animal owned.
        DynamicData = UserCharacterCollection.Instance.GetUserCharacterData(Data.Id);
        var (isOwned, joins) = (DynamicData is not null, Team.CharacterItem.Joins(Data, DynamicData) && !Data.RequiresVisualUpdate);
        (_imgCharacterIcon.Art, _imgCharacterIcon.Grey) = (Data.HeadArtLoader, !isOwned && !joins);
        // Being ready to join goes before being owned. An owned animal takes the colour of its
        // gear level, or "common" if there is none for it.
        _btnUpgrade.Tone = Stage.Views.Style.Tones[joins ? "leaf" : isOwned ? ContentCollections.Instance.GetAvatarFrameData(DynamicData!.GearLevel)?.Color ?? "common" : "ash"];
        _unlockPanel.Shown = _levelPanel.Shown = isOwned;
        _lockPanel.Shown = !isOwned;
        _btnUnlock.Shown = joins;
        _notifParticle.Shown = DynamicData is { UserInteracted: false };
        if (isOwned)
        {
            // Levels are stored from 0 and shown from 1.
            _txtLevel.Text = $"{DynamicData!.XPLevel + 1}";
            var stats = CharacterUtility.CalculateStats(Data, DynamicData);
            _txtHealth.Text = stats.Health.ToString("N0", CultureInfo.InvariantCulture);
            _txtDamage.Text = stats.Damage.ToString("N0", CultureInfo.InvariantCulture);
        }
        else ShardProgress.Of(Data, owned: null).Show(_txtUpgradeProgress, _upgradeBar);
    }

    private async Task Open()
    {
        var navigation = NavigationController.Instance;
        // This case goes first, so such an animal is neither unlocked nor greeted by a tap, and
        // the line-up is not saved here.
        if (Data.RequiresVisualUpdate) navigation.NavigateToView(UIViewName.UpgradePage, new UpgradePageData(Data, DynamicData));
        else if (_btnUnlock.Shown)
        {
            // The item may be gone by the time the answer comes, and its panels must not be
            // touched then. After a failed order everything stays as it was.
            if (await Orders.Send(RemoteCalls.UnlockCharacter, new CharacterRequest(Data.Id), Growth.CanJoin(Data, UserWallet.Instance).Price) is not { IsSuccessful: true } || !this.Alive()) return;
            SetPanelData();
        }
        else
        {
            if (DynamicData is { UserInteracted: false }) Greet();
            // Must run before navigating, so that the line-up is stored when the player comes
            // back.
            _clickFunc();
            // An animal that isn't owned gets data made up for the visit, and the flag tells the
            // page so.
            navigation.NavigateToView(UIViewName.CharacterInfoPage, new CharacterInfoPageData(DynamicData ?? new CharacterDynamicData(Data, userInteracted: false), IsUserCharacter: DynamicData is not null));
        }
    }

    /// <summary>The player knows him now.</summary>
    private void Greet()
    {
        // The collection and the mark change first; the server is told without waiting for its
        // answer.
        UserCharacterCollection.Instance.SetUserInteractsWithCharacter(Data.Id);
        _notifParticle.Shown = false;
        Orders.Tell(RemoteCalls.SetCharacterInteracted, new CharacterRequest(Data.Id), CallType.NonForceCancel, Orders.Instance.Player).Go();
    }
}

using System.Globalization;
using Cowbell.Game.Net;

namespace Cowbell.Game.App.Kit;

/// <summary>The player in short: picture, name, level. Who pays him experience calls <see cref="SetProfile"/> when it is time to see it.</summary>
public sealed class ProfilePanel : Component
{
    private UserAvatarView _avatarView = null!;
    private Label _txtPlayerName = null!, _txtPlayerLevel = null!, _txtLevelProgress = null!;
    private Slider _levelSlider = null!;

    /// <summary>Experience that is still flying in.</summary>
    private int _coming;

    /// <summary>Where experience flies to.</summary>
    public SceneObject LevelTrans => _txtPlayerLevel.Object;

    public void SetProfile()
    {
        var xp = UserWallet.Instance.GetXP() - _coming;
        var (level, next) = UpgradeDefinition.Instance.GetProfileLevel(xp);
        _txtPlayerLevel.Text = (level + 1).ToString(CultureInfo.InvariantCulture);
        // What earlier levels took would make the bar look full for ever.
        var begin = UpgradeDefinition.Instance.GetProfileXP(level + 1);
        var (done, span) = level < UpgradeDefinition.Instance.LevelUpgrades.Count ? (Math.Min(xp, next) - begin, next - begin) : (next, next);
        _txtLevelProgress.Text = $"{done}/{span}";
        _levelSlider.SetSilently(span > 0 ? done / (float)span : 0);

        var server = GameServerManager.Instance;
        _txtPlayerName.Text = server.GetDisplayName();
        _avatarView.SetItemData(Current.Find<IOwnProfile>()?.Self?.Avatar ?? server.UserMetadata?.Avatar);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<ProfileUpdated>(news =>
        {
            if (news.UserId == GameServerManager.Instance.Session?.UserId) SetProfile();
        });
        Listen<AnimateRewardUpdate>(news =>
        {
            if (news is not { RewardType: RewardType.XP, SignalType: SignalType.Initialize or SignalType.Done }) return;
            _coming = (int)news.Amount;
            SetProfile();
        });
    }
}

/*
 * Tells the player which profile levels are new, sums up their prizes and keeps the view open
 * until they are claimed. Init takes the newest level from Data, fills texts and prizes, and
 * starts Play, which runs the intro of LevelUpPopUpAnimation, counts the number up and reveals the
 * items. Created has to run before that, as it makes the animation. The claim button and the close
 * button both end in Leave, which closes the view and then tells the caller. Levels are counted
 * from 0 in here and shown plus one.
 */
using System.Globalization;
using Cowbell.Game.App.Audio;
using Cowbell.Game.Economy;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Gifts;

/// <summary>A new profile level and its prizes. It stays until they are claimed; only after a failed claim the player may leave it for later.</summary>
public sealed class LevelUpPopUp : UIView<int>
{
    private const double LongestStep = 0.5, LongestCount = 1.5;

    private SceneObject _panel = null!, _line = null!, _shine = null!, _title = null!, _level = null!, _character = null!, _description = null!, _rewardStrip = null!;
    private Label _txtHeader = null!, _txtDescription = null!;
    private Scroll _rewardScroll = null!;
    private Row _rewardLayout = null!;
    private Button _btnClaim = null!, _btnClose = null!;
    private LevelUpPopUpAnimation? _animation;
    /// <summary>
    /// Taken in Init and given back only when a claim fails. A successful claim doesn't need that,
    /// since it goes straight to Leave and past the check in RequestNavigateBack.
    /// </summary>
    private IDisposable? _stay;

    /// <inheritdoc cref="NavigationController.FindOpen"/>
    public static LevelUpPopUp? Instance => NavigationController.FindOpen<LevelUpPopUp>();

    public Button ClaimButton => _btnClaim;

    /// <summary>Whether everything is there to be looked at.</summary>
    public bool IsIntroFinished { get; private set; }

    /// <summary>What reaching these levels gives.</summary>
    /// <param name="first">Counted from 0, as the last one is.</param>
    public static List<BankItem> GetRewards(int first, int last) => Aggregator.Aggregate(Enumerable.Range(first, last - first + 1).SelectMany(static level => GetRewards(level)));

    private static List<BankItem> GetRewards(int level)
    {
        // A level without prizes gives null here, which MakeUseful has to take as an empty list.
        var rewards = Growth.MakeUseful(UpgradeDefinition.Instance.GetLevelUpPrizes(level)?.Items);
        var energy = UpgradeDefinition.Instance.GetLevelUpEnergyReward(level);
        // Energy counts only while the campaign's energy is enabled, and an amount of 0 gets no
        // tile.
        if (energy > 0 && CampaignEnergyDefinition.Instance.Enabled) rewards.Add(new BankItem(BankItemId.CampaignEnergy, energy));
        return rewards;
    }

    public override void Init()
    {
        var level = Data;
        _stay = NavigationController.Instance.Stay(Showing);
        AudioManager.DuckMusic(-6, Showing);
        IsIntroFinished = _btnClose.Object.Shown = false;
        // Several levels at once are paid together, and counted through, or he would believe that he has missed one.
        var first = Math.Min(UserWallet.Instance.GetViewedProfileLevel() + 1, level);
        // With 4 as the viewed level and 7 as the new one, first is 5: the number starts at 6 and
        // is counted up to 8, and the prizes of 5, 6 and 7 are summed. If the new level was viewed
        // already, Math.Min makes first equal to it, so the range still holds one level.
        WriteLevel(first);
        // The first parameter is deliberately not raised by one: 5 is the shown number of the
        // level before the first new one, so the example gives 5 and 8.
        _txtDescription.Text = first < level ? DynamicTexts.GetText("LevelUpDesc_Several").WithParams($"{first}", $"{level + 1}") : SpeechAt(level).WithParam(level + 1);
        var rewards = GetRewards(first, level);
        _rewardLayout.Fill<GameItemView, BankItem>(rewards, static (item, reward) => item.SetItemData(reward));
        _rewardStrip.Shown = rewards.Count > 0;
        // Has to come after Fill, because Play collects the tiles from the layout. It isn't
        // awaited, and Showing ends it with the view.
        Play(first, Showing).Go();
    }

    /// <summary>The headman has some speeches, and gives them in turn.</summary>
    private static string SpeechAt(int level) => (level % 12) switch
    {
        1 => DynamicTexts.GetText("LevelUpDesc"),
        2 => DynamicTexts.GetText("LevelUpDesc_Speech"),
        3 => DynamicTexts.GetText("LevelUpDesc_Hens"),
        4 => DynamicTexts.GetText("LevelUpDesc_Children"),
        5 => DynamicTexts.GetText("LevelUpDesc_Dishes"),
        6 => DynamicTexts.GetText("LevelUpDesc_Statue"),
        7 => DynamicTexts.GetText("LevelUpDesc_Nod"),
        8 => DynamicTexts.GetText("LevelUpDesc_Bottle"),
        9 => DynamicTexts.GetText("LevelUpDesc_Echo"),
        10 => DynamicTexts.GetText("LevelUpDesc_Tea"),
        11 => DynamicTexts.GetText("LevelUpDesc_Map"),
        _ => DynamicTexts.GetText("LevelUpDesc_Drum"),
    };

    /// <summary>After a failed claim: the prizes wait, and the popup comes again.</summary>
    public override void RequestNavigateBack()
    {
        if (NavigationController.Instance.CanNavigationBack) Actions.Run(Leave).Go();
    }

    protected override void Created()
    {
        _animation = new LevelUpPopUpAnimation(this)
        {
            Panel = _panel, Line = _line, Shine = _shine, Title = _title, Level = _level, Character = _character,
            Description = _description, RewardStrip = _rewardStrip, Button = _btnClaim.Object,
        };
        _btnClaim.Runs(ClaimRewards, Actions);
        _btnClose.Tapped += RequestNavigateBack;
    }

    protected override void Disabled()
    {
        base.Disabled();
        _animation!.ShowAllInstant();
    }

    private async Task Play(int first, CancellationToken token)
    {
        _animation!.PrepareIntro();
        // Hidden tiles are left out, so the reveal spends no time on them. The rest are hidden
        // before the first await, or they would be seen before their turn.
        var items = _rewardLayout.Object.All<RewardRevealItem>().Where(item => item.Object.Shown).ToArray();
        RewardRevealer.HideAll(items);
        await _animation.PlayIntroAsync(token);
        token.ThrowIfCancellationRequested();
        for (var level = first + 1; level <= Data; level++)
        {
            // Waits 0.5 a level at most and 1.5 in all: two further levels take 0.5 each, ten take
            // 0.15 each. With a single new level the loop doesn't run, so the divisor is at least
            // 1.
            await Clock.Frame.Delay(Math.Min(LongestStep, LongestCount / (Data - first)), token);
            WriteLevel(level);
            _animation.Strike(_txtHeader.Object);
        }
        // Not awaited, so the button comes in while the prizes are still being revealed, and a
        // claim may come before IsIntroFinished is true.
        _animation.ShowButtonAsync(token).Go();
        await _rewardScroll.Object.Get<RewardRevealer>()!.RevealAsync(items, token);
        IsIntroFinished = true;
    }

    private void WriteLevel(int level) => _txtHeader.Text = (level + 1).ToString(CultureInfo.InvariantCulture);

    /// <summary>Has the server pay the prizes; then the popup goes.</summary>
    public async Task ClaimRewards()
    {
        // Null means that the claim failed: the view stays, the claim button can be tried again,
        // and the way back opens.
        if (await LevelUpController.TakePrizes() is null)
        {
            _stay?.Dispose();
            _btnClose.Object.Shown = true;
            return;
        }
        await Leave();
    }

    private async Task Leave()
    {
        // Read before the view closes, so that the call doesn't depend on what a closed view still
        // holds. It is made only if the navigation really happened.
        var told = Callback;
        if (await NavigationController.Instance.NavigateBackFrom(this)) told?.Invoke(null);
    }
}

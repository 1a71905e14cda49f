using System.Globalization;
using System.Runtime.InteropServices;
using Cowbell.Game.App.Hud;
using Cowbell.Game.Economy;
using Cowbell.Game.Economy.Rewards;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Orbs.Machine;
using Cowbell.Game.Pages.Parts;
using Cowbell.Game.Tutorial;
using Cowbell.Game.Tutorial.Dialogs;

namespace Cowbell.Game.Pages.Orbs;

/// <summary>The slot machine. The server has drawn when the lever comes down; the reels only spell it out.</summary>
public sealed class PachinkoPage : UIView
{
    private const double ReelDelay = 0.1, ReadingTime = 3, PrizeTime = 3;

    private PachinkoMachineView _machine = null!;
    private Button _btnRoll = null!, _btnInfo = null!;
    private Label _txtPachinkoToken = null!, _txtPrize = null!;
    private SceneObject _pachinkoTokenTrans = null!, _startAnimTrans = null!;
    private GameItemView _prize = null!;
    private BankItemView _price = null!;

    /// <summary>Tokens that are won and not yet seen.</summary>
    private long _coming;

    /// <summary>What the reels have to show: signs that were drawn first, any others beside them, each on a reel of chance.</summary>
    public static List<string> CreateSigns(PachinkoPrize prize, Random dice)
    {
        var pool = (PachinkoDefinition.Instance.Items ?? []).ConvertAll(static sign => sign.Id);
        dice.Shuffle(CollectionsMarshal.AsSpan(pool));
        var signs = new List<string>();
        foreach (var item in (prize.Items ?? []).OrderBy(static item => item.Id == PachinkoPrizeItem.Random))
        {
            var sign = pool.Contains(item.Id) ? item.Id : pool[0];
            pool.Remove(sign);
            signs.AddRange(Enumerable.Repeat(sign, item.Count));
        }
        dice.Shuffle(CollectionsMarshal.AsSpan(signs));
        return signs;
    }

    public override void Init()
    {
        _coming = 0;
        _prize.Object.Shown = _txtPrize.Object.Shown = false;
        ShowTokens();
        Prepare(Showing).Go();
    }

    protected override void Created()
    {
        _btnRoll.Runs(Roll, Actions);
        _machine.Wished += () => Actions.Run(Roll).Go();
        _btnInfo.Tapped += static () => NavigationController.Instance.NavigateToView(UIViewName.PachinkoInfoPopUp);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Listen<StorageObjectUpdated>(UserWallet.Instance.ObjectName, _ => ShowTokens());
    }

    /// <summary>Whoever comes anew finds the machine as it always is.</summary>
    private async Task Prepare(CancellationToken showing)
    {
        if (await Orders.Tell(RemoteCalls.PreparePachinko, new PreparePachinkoRequest(), CallType.ForceRetryCancel, showing) is not { IsSuccessful: true })
        {
            if (!showing.IsCancellationRequested) await NavigationController.Instance.NavigateBackFrom(this);
            return;
        }
        _machine.IsPayout = false;
        await Introductions.TellOnce(TutorialType.PachinkoTutorial, this, async showing =>
        {
            _machine.IsAttended = false;
            try
            {
                await DialogController.Instance.TellAsync("Monkey", DynamicTexts.GetText("Pachinko_FirstVisit"), showing, onRight: true);
            }
            finally
            {
                if (_machine.Alive()) _machine.IsAttended = true;
            }
        });
    }

    private async Task Roll()
    {
        // A tap would be in vain until the prize is his, and so it looks.
        _btnRoll.Usable = false;
        var showing = Showing;
        try
        {
            // Who has seen what he won may go at once.
            if (await Draw(showing) is { } prize) await ShowPrize(prize, showing);
        }
        finally { _btnRoll.Usable = true; }
    }

    /// <returns>What jumps out of the tray; null where nothing does.</returns>
    private async Task<BankItem?> Draw(CancellationToken showing)
    {
        // Whatever happens on the way, both end with this turn.
        using var stays = NavigationController.Instance.Stay(showing);
        using var blocks = OverlayScreen.Instance.Block(showing);
        if (PachinkoDefinition.Instance.RollPrice is not { } price || await Orders.Send(RemoteCalls.RollPachinko, new PachinkoRequest(), price) is not { Result: { } reply }) return null;

        // It is his from now on, even if the game ends in mid-turn; he sees it when the reels have told him.
        var chest = UserProfile.Instance.AddChest(reply.Chest);
        var rewards = RewardController.Instance;
        if (reply.Prize is { Id: BankItemId.Coin } coins) rewards.InitializeRewardAnim(RewardType.Coin, coins.Value);
        if (reply.Prize is { Id: BankItemId.PachinkoToken } tokens) _coming = tokens.Value;
        ShowTokens();
        try
        {
            await Turn(reply.RawPrize, PictureOf(reply.Prize, reply.RawPrize), showing);
        }
        finally
        {
            _coming = 0;
            // Where the game is being closed there is nowhere to fly to.
            if (reply.Prize is { Id: BankItemId.Coin, Value: var won } && HudController.TryGetInstance is { } hud)
                rewards.PlayRewardAnimSecondPhase(RewardType.Coin, won, rewards.PlaceOf(_startAnimTrans), rewards.PlaceOf(hud.GetBankItemTrans(BankItemId.Coin))).Go();
        }
        if (chest is not null) NavigationController.Instance.NavigateToView(UIViewName.EggChestPopUp, chest);
        else if (reply.Prize is null) OverlayScreen.Instance.ShowWarning(DynamicTexts.GetText("PachinkoNoPrizeError"), ReadingTime);
        return chest is null ? reply.Prize : null;
    }

    /// <summary>Null for coins, which turn as they fly. An egg is shown as on the reels.</summary>
    private static ArtName? PictureOf(BankItem? prize, PachinkoPrize? drawn) => prize switch
    {
        { Id: BankItemId.Coin } => null,
        not null => CurrencyCollection.GetCurrencyArt(prize.Id),
        _ => CurrencyCollection.Art(PachinkoDefinition.Instance.Items?.Find(sign => sign.Id == drawn?.Items?.FirstOrDefault()?.Id)?.Icon),
    };

    private async Task Turn(PachinkoPrize? drawn, ArtName? prize, CancellationToken showing)
    {
        if (drawn is null) return;
        _machine.Pull();
        var reels = new List<Task>();
        foreach (var (reel, sign) in CreateSigns(drawn, Stage.Dice).Index())
        {
            reels.Add(_machine.Roll(reel, sign));
            await Clock.Game.Delay(ReelDelay, showing);
        }
        await Task.WhenAll(reels);
        _machine.IsPayout |= drawn.IsJackpot;
        await _machine.Finish(hasWon: !string.IsNullOrEmpty(drawn.Prize), prize);
    }

    /// <summary>It jumps out of the tray, and flies to where it is kept if that can be seen.</summary>
    private async Task ShowPrize(BankItem prize, CancellationToken showing)
    {
        var rewards = RewardController.Instance;
        _prize.SetItemData(prize);
        _prize.Object.Shown = true;
        _prize.Reveal.Hide();
        _txtPrize.Text = DynamicTexts.GetText<BankItem>(prize.Id, "$_Title");
        _txtPrize.Object.Shown = true;
        await _prize.Reveal.PlayAsync(showing);
        // It also ends with the page, and with the game.
        showing.ThrowIfCancellationRequested();
        var (type, target) = prize.Id switch
        {
            BankItemId.PachinkoToken => (RewardType.PachinkoToken, _pachinkoTokenTrans),
            _ when prize.Id.EndsWith("_Elixir", StringComparison.Ordinal) => (RewardType.Elixir, HudController.Instance.BackButton.Object),
            _ => (RewardType.None, null),
        };
        if (target is not null) rewards.PlayFullRewardAnim(type, prize.Value, rewards.PlaceOf(_startAnimTrans), rewards.PlaceOf(target)).Go();
        ShowTokens();
        await Clock.Frame.Delay(PrizeTime, showing);
        _prize.Object.Shown = _txtPrize.Object.Shown = false;
    }

    private void ShowTokens()
    {
        _price.SetItem(PachinkoDefinition.Instance.RollPrice);
        _txtPachinkoToken.Text = string.Create(CultureInfo.InvariantCulture, $"x{UserWallet.Instance.GetPachinkoToken() - _coming}");
        // Grey, but it still answers: who has none left is told where to find some.
        _btnRoll.Tone = Stage.Views.Style.Tones[PachinkoDefinition.Instance.CanRoll(UserWallet.Instance).IsOpen ? "saffron" : "ash"];
    }
}

/// <summary>How the slot machine works.</summary>
public sealed class PachinkoInfoPopUp : UIView
{
    private Button _btnClose = null!;

    protected override void Created() => _btnClose.Tapped += NavigationController.Instance.SendNavigateBackRequest;
}

using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Results;

namespace Cowbell.Game.Pages.Gifts;

/// <summary>A chest that is an egg: after a tap it cracks, and the server says what was in it. Left closed, it waits in the player's profile.</summary>
public sealed class EggChestPopUp : UIView<ChestData>
{
    private const int MostLargeCards = 4;
    private const double BetweenCracks = 0.24, PeepTime = 0.7;

    /// <summary>So long "later" isn't there yet: nobody puts an egg off by a second tap on what has brought it.</summary>
    private const double BeforeLater = 1.2;

    /// <summary>Whoever has just gone on from a victory has tapped for it already: after a look at the egg it opens by itself.</summary>
    private const double LookAtEgg = 1;

    /// <summary>As many would fill the whole width.</summary>
    private const float MostCards = 5.5f;

    private SceneObject _phase1Panel = null!, _phase2Panel = null!, _tap = null!, _light = null!, _shell = null!, _eyes = null!;
    private Image _egg = null!, _lowerShell = null!, _upperShell = null!;
    private SceneObject[] _eggCracks = null!;
    private Button _btnEgg = null!, _btnSkip = null!;
    private Row _rewardParent = null!;
    private ChestData _chestData = null!;
    private Sequence? _shake;
    private bool _isOpening;

    public override void Init()
    {
        _chestData = Data;
        NavigationController.Instance.Stay(Showing);
        AudioManager.DuckMusic(-6, Showing);
        (_phase1Panel.Shown, _phase2Panel.Shown, _btnSkip.Object.Shown) = (true, false, false);
        (_btnSkip.Tone, _btnSkip.Text) = (Stage.Views.Style.Tones["teal"], DynamicTexts.GetText("EggChest_Later"));
        HideCracks();
        foreach (var card in _rewardParent.Object.Children.ToArray()) card.Destroy();
        var kind = KindOf(_chestData.Rarity);
        _egg.Art = ArtOf(_chestData.Rarity);
        _lowerShell.Art = new ArtName($"egg-chest.open/shell-lower-{kind}");
        _upperShell.Art = new ArtName($"egg-chest.open/shell-upper-{kind}");
        // Only what waits for a tap asks for one.
        _tap.Shown = WinPage.Instance is null;
        if (_tap.Shown) OfferLater(Showing).Go();
        else OpenAfterLook(Showing).Go();
    }

    /// <summary>The egg that a chest is, still whole.</summary>
    internal static ArtName ArtOf(ChestRarity rarity) => new($"egg-chest/egg-{KindOf(rarity)}");

    protected override void Created()
    {
        _btnEgg.Tapped += TapOnEgg;
        _btnSkip.Runs(ClosePopUp);
    }

    /// <summary>One tap, and it opens.</summary>
    public void TapOnEgg() => Actions.Run(() => Open(Showing)).Go();

    private static string KindOf(ChestRarity rarity) => rarity switch { ChestRarity.Common => "common", ChestRarity.Elixir => "elixir", _ => "epic" };

    private void HideCracks()
    {
        foreach (var crack in _eggCracks) crack.Shown = false;
        _eyes.Shown = false;
    }

    private async Task Crack(CancellationToken token)
    {
        foreach (var crack in _eggCracks)
        {
            Crack(crack);
            await Clock.Frame.Delay(BetweenCracks, token);
        }
    }

    private void Crack(SceneObject crack)
    {
        crack.Shown = true;
        _shake?.Stop();
        _egg.Object.Parent!.Angle = 0;
        _shake = new Sequence(this).ShakeRotation(0, 0.35, _egg.Object.Parent!, 7);
        _shake.Play();
        new AudioPlayer(new SoundName("egg-crack")).Play();
        Effect.Play("egg-chips", _phase1Panel, _btnEgg.Object.Origin);
        VibrationController.Instance.PlayHeavyVibrate();
    }

    private async Task OpenAfterLook(CancellationToken token)
    {
        await Clock.Frame.Delay(LookAtEgg, token);
        if (!_isOpening) TapOnEgg();
    }

    private async Task OfferLater(CancellationToken token)
    {
        await Clock.Frame.Delay(BeforeLater, token);
        if (!_isOpening) _btnSkip.Object.Shown = true;
    }

    private async Task Open(CancellationToken token)
    {
        // It can't be left for later any more, and the mark of waiting lies there.
        (_isOpening, _btnSkip.Object.Shown) = (true, false);
        try
        {
            var terms = new OrderTerms { OnFailure = CallType.ForceRetryCancel, Until = token };
            var cracking = Crack(token);
            var opened = await Orders.Send(RemoteCalls.OpenChest, new ChestRequest(_chestData.Id), terms);
            await cracking;
            // The finger was too fast: the next tap opens it.
            if (opened is null)
            {
                HideCracks();
                _tap.Shown = true;
                return;
            }
            if (opened.Result is not { } result)
            {
                await ClosePopUp();
                return;
            }
            UserProfile.Instance.RemoveChest(_chestData.Id!);
            await PeepOut(result, token);
            await Burst(token);
            await ShowRewards(result, token);
        }
        finally
        {
            // Whatever went wrong on the way, there is a way out.
            (_isOpening, _btnSkip.Object.Shown) = (false, true);
        }
    }

    /// <summary>Whoever hatches has a look first.</summary>
    private async Task PeepOut(ChestResponse content, CancellationToken token)
    {
        if (content.Characters.Count == 0) return;
        _eyes.Shown = true;
        await Clock.Frame.Delay(PeepTime, token);
    }

    /// <summary>The shell flies apart, and light comes out.</summary>
    private async Task Burst(CancellationToken token)
    {
        new AudioPlayer(new SoundName("egg-burst")).Play();
        VibrationController.Instance.PlayHeavyVibrate();
        var egg = _egg.Object.Parent!;
        await new Sequence(this).ShakeRotation(0, 0.3, egg, 10, vibrato: 14).ScaleTo(0, 0.3, egg, new(1.12f), Ease.QuadIn).Play().With(token);
        egg.Scale = new(1);
        FlyApart();
        await Clock.Frame.Delay(0.35, token);
    }

    private void FlyApart()
    {
        Effect.Play("egg-chips", _phase1Panel.Parent!, _btnEgg.Object.Origin, scale: 1.6f);
        (_phase1Panel.Shown, _phase2Panel.Shown) = (false, true);
        // Before, it left the egg for later; now it is the way on.
        (_btnSkip.Tone, _btnSkip.Text) = (Stage.Views.Style.Tones["saffron"], DynamicTexts.GetText("EggChest_Close"));
        _upperShell.Object.Position = new(-480, -420);
        _light.Scale = new(0.7f);
        new Sequence(this)
            .MoveTo(0, 0.5, _upperShell.Object, new(0, 0), Ease.BounceOut)
            .ScaleTo(0, 0.4, _light, new(1.45f), Ease.BackOut)
            .PunchScale(0, 0.35, _shell, new(0.08f, -0.1f), vibrato: 5).Play();
    }

    private async Task ShowRewards(ChestResponse data, CancellationToken token)
    {
        var count = data.Characters.Count + data.Currencies.Count;
        // From the fifth on they reach over the birds' heads, and there is less room below.
        _rewardParent.Object.Scale = new(count <= MostLargeCards ? 1 : Math.Min(0.84f, MostCards / count));
        var cards = data.Characters.Select(id => Make(card => card.SetCharacter(id))).Concat(data.Currencies.Select(item => Make(card => card.SetItem(item)))).OfType<EggChestItem>().ToArray();
        for (var i = 0; i < cards.Length; i++) cards[i].Fan(i, cards.Length);
        foreach (var card in cards)
        {
            token.ThrowIfCancellationRequested();
            new AudioPlayer(new SoundName("prize")).Play();
            await card.Reveal.PlayAsync(token);
        }
    }

    /// <summary>A card, as far as there is such a thing.</summary>
    private EggChestItem? Make(Func<EggChestItem, bool> set)
    {
        var card = Stage.Views.Make<EggChestItem>(_rewardParent.Object, static made => made.Reveal.Hide());
        if (set(card)) return card;
        card.Object.Destroy();
        return null;
    }

    private async Task ClosePopUp()
    {
        var told = Callback;
        if (await NavigationController.Instance.NavigateBackFrom(this)) told?.Invoke(null);
    }
}

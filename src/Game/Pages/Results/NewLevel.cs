using System.Globalization;
using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.App.Timelines;
using Cowbell.Game.Economy;
using Cowbell.Game.Net;
using Cowbell.Game.Pages.Parts;

namespace Cowbell.Game.Pages.Results;

/// <summary>A victory that has raised the player's level says so itself, with the prizes of that: whoever has just won wants to play on.</summary>
public sealed class NewLevel : Component
{
    private const double SlamTime = 0.2;
    private const float FromAfar = 2.2f, PrizeWidth = 100;

    private static readonly AudioPlayer _slamSFX = new(new SoundName("levelup-slam"));

    private SceneObject _star = null!;
    private Label _txtLevel = null!;
    private Row _prizeLayout = null!;

    /// <summary>Asks the server for them. If they don't come, the popup of a new level does, after this page.</summary>
    public async Task Show(CancellationToken token)
    {
        var level = LevelUpController.GetProfileLevel();
        if (await LevelUpController.TakePrizes(new OrderTerms { IsAutomatic = true, OnFailure = CallType.NonForceCancel }) is not { Count: > 0 } prizes) return;
        token.ThrowIfCancellationRequested();
        _txtLevel.Text = (level + 1).ToString(CultureInfo.InvariantCulture);
        _prizeLayout.Fill<GameItemView, BankItem>(prizes, static (item, prize) =>
        {
            item.SetItemData(prize);
            Element.Of(item.Object)!.Width = PrizeWidth;
            item.Reveal.Hide();
        });
        Object.Shown = true;
        (_star.Scale, _star.Opacity) = (new Vector2(FromAfar), 0);
        await new Sequence(this).FadeTo(0, SlamTime / 2, _star, 1).ScaleTo(0, SlamTime, _star, Vector2.One, Ease.CubicIn).Mark(SlamTime, Slam)
            .PunchScale(SlamTime, 0.35, _star, new Vector2(0.28f), vibrato: 6, elasticity: 0.5f).Play().With(token);
        foreach (var item in _prizeLayout.Object.All<GameItemView>(inactiveToo: false)) await item.Reveal.PlayAsync(token);
    }

    private void Slam()
    {
        _slamSFX.Play();
        Effect.Play("prize", _star.Parent!, _star.Origin, scale: 2);
    }
}

using System.Numerics;
using Cowbell.Game.App.Audio;
using Cowbell.Game.Pages.Parts;
using SkiaSharp;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>Many gifts whirl out of one point to the places that their row or grid gave them. What is rare arrives dark and lights up in the end, one after the other.</summary>
public static class GiftWhirl
{
    private const double Flight = 0.36, Gap = 0.055, Longest = 1.1, Darkness = 0.6, LightGap = 0.42;
    private const int MostLights = 5;

    private static readonly SKColorFilter _dark = SKColorFilter.CreateBlendMode(new SKColor(0xFF1B0F24), SKBlendMode.SrcIn);

    /// <param name="from">Where they come from, in pixels of the window.</param>
    /// <param name="isRare">Tells which ones are worth a second look.</param>
    public static async Task Play(Element container, Vector2 from, Func<GameItemView, bool> isRare, CancellationToken token)
    {
        container.Rebuild();
        var gifts = container.Object.All<GameItemView>(inactiveToo: false).ToArray();
        var rare = gifts.Where(isRare).Take(MostLights).ToArray();
        foreach (var gift in gifts) gift.Object.Scale = Vector2.Zero;
        foreach (var gift in rare) Darken(gift, true);
        for (var i = 0; i < gifts.Length; i++)
        {
            Fly(gifts[i], from, i);
            await Clock.Game.Delay(Math.Min(Gap, Longest / gifts.Length), token);
        }
        await Clock.Game.Delay(Flight, token);
        var glows = rare.Select(gift => MakeGlow(container, gift)).ToArray();
        if (rare.Length > 0) await Clock.Game.Delay(Darkness, token);
        for (var i = 0; i < rare.Length; i++)
        {
            Darken(rare[i], false);
            glows[i].Destroy();
            Effect.Play("orb-star", container.Object, rare[i].Object.Origin + new Vector2(0, 100), scale: 1.2f).Object.Index = 0;
            new AudioPlayer(new SoundName(i % 2 == 0 ? "star-1" : "star-2")).Play();
            await Clock.Game.Delay(LightGap, token);
        }
    }

    private static void Fly(GameItemView gift, Vector2 from, int turn)
    {
        var thing = gift.Object;
        var start = thing.Parent!.FromScreen(from) - thing.Origin;
        // Half of them fly round to the left, half to the right.
        var aside = new Vector2(-start.Y, start.X) * (turn % 2 == 0 ? 0.35f : -0.35f);
        thing.Tween((item, u) =>
        {
            var left = 1 - u;
            item.Position = start * left + aside * 4 * u * left * left;
            item.Angle = (turn % 2 == 0 ? -200 : 200) * left;
            item.Scale = new Vector2(0.3f + 0.7f * u);
        }, 0, 1, Flight, Ease.QuadOut, Clock.Game);
    }

    // Behind all of them.
    private static SceneObject MakeGlow(Element container, GameItemView gift)
    {
        var glow = new SceneObject("glow", container.Object) { Position = gift.Object.Origin, Index = 0 };
        glow.Add(new Prop { Art = "story/machine-light/halo", Tint = OrbMachineLight.Gold });
        return glow;
    }

    private static void Darken(GameItemView gift, bool dark)
    {
        foreach (var picture in gift.Object.All<Image>()) picture.Filter = dark ? _dark : null;
        Element.Of(gift.Object)!.Tone = gift.Stage.Views.Style.Tones[dark ? "plum" : "saffron"];
    }
}

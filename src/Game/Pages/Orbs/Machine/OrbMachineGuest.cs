using System.Numerics;
using Cowbell.Game.App.Audio;
using SkiaSharp;

namespace Cowbell.Game.Pages.Orbs.Machine;

/// <summary>A new friend: he rises on his own gift as on a pedestal, dark at first, then the light goes on.</summary>
public sealed class OrbMachineGuest : Component
{
    private const double RiseTime = 0.3;

    private static readonly SKColorFilter _dark = SKColorFilter.CreateBlendMode(new SKColor(0xFF2A1B2E), SKBlendMode.SrcIn);

    private Figure _figure = null!;

    /// <summary>Whom these shards complete, if there is one who isn't with the player yet.</summary>
    public static CharacterData? Find(BankItem reward)
    {
        var friend = CharacterCollection.Instance.Characters.Find(character => character.ShardId == reward.Id);
        if (friend is null || friend.RequiresVisualUpdate || UserCharacterCollection.Instance.GetUserCharacterData(friend.Id) is not null) return null;
        var held = UserWallet.Instance[reward.Id];
        return held >= friend.RequiredShard && held - reward.Value < friend.RequiredShard ? friend : null;
    }

    /// <summary>Comes up in the dark.</summary>
    /// <param name="looksLeft">Whether the machine is on that side of him.</param>
    public Tween Rise(CharacterData friend, bool looksLeft)
    {
        _figure.SetCharacter(friend);
        _figure.Actor.Filter = _dark;
        Object.Shown = true;
        var side = looksLeft ? -1 : 1;
        return this.Tween((guest, grown) => guest.Object.Scale = new Vector2(side * grown, grown), 0, 1, RiseTime, Ease.BackOut, Clock.Game);
    }

    /// <summary>The light goes on.</summary>
    public void Reveal()
    {
        _figure.Actor.Filter = null;
        _figure.Actor.Flash();
        _figure.Begin("Cheer");
        new AudioPlayer(new SoundName("levelup-shine")).Play();
    }

    public void Leave() => Object.Shown = false;

    protected override void Created() => Leave();
}
